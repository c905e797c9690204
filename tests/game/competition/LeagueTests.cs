using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Competition.Leagues.Master;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Platform;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Tests.Events.Daily;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Competition;

public sealed class LeagueTests : DailyGame
{
    const string League = "/functions/championsLeague_v2";
    static readonly DateTimeOffset start = new(2026, 6, 16, 10, 0, 0, TimeSpan.Zero);
    readonly GlintmoorServices services;
    TimeSpan shift;
    World world = null!;

    public LeagueTests() => services = new(new ServicesOptions { Now = () => world.Clock.Now });

    public override void Dispose()
    {
        world?.Dispose();
        services.Dispose();
        base.Dispose();
    }

    /// A player past the last level, without screens.
    void Start(int missing = 0, TimeZoneInfo? zone = null, bool isHeard = true)
    {
        world = Open("player", net: services.Net, services: services.Settings);
        world.Run(() =>
        {
            if (zone != null) world.Clock.ZoneOverride = zone;
            world.Clock.Shift = shift == default ? start - world.Clock.Now : shift;
            TimerManager.Instance.Initialize(new TimerSources());
            Flow.Run(async () =>
            {
                await DataManager.Instance.InitAsync();
                Clear(DataManager.MaxLevel - missing);
                MasterLeague.KeepSeason();
                await MultiContents.Init();
            });
        });
        if (isHeard) Until(world, static () => MasterLeague.IsInitialized && MasterLeague.MyUserId != null);
    }

    /// With all its screens, and in the league already.
    void StartWhole()
    {
        world = Open("player", isWhole: true, net: services.Net, services: services.Settings);
        Later(world, start - world.Clock.Now);
        Until(world, static () => IsOn("PlayPage"));
        world.Run(static () =>
        {
            Clear(DataManager.MaxLevel);
            PageManager.Change("LevelPage");
        });
        Rest(world);
        Until(world, static () => MasterLeague.IsJoined);
    }

    /// Only what lay on the disk is left.
    void Kill(bool isHeard = true, TimeZoneInfo? zone = null)
    {
        shift = world.Clock.Shift + TimeSpan.FromSeconds(world.Clock.Time);
        var file = Path.Combine(world.Options.DataFolder!, "preferences.json");
        var disk = File.ReadAllText(file);
        world.Dispose();
        File.WriteAllText(file, disk);
        Start(zone: zone, isHeard: isHeard);
    }

    void Win() => world.Run(static () => Preferences.Together(static () =>
    {
        MasterData.LevelIndex++;
        MasterLeague.OnWon(new ClearInfo(DataManager.BaseTheme.levels[30], 0, 3, 1000, 31, true, MasterData.LevelIndex));
    }).Wait());

    void Join()
    {
        Until(world, static () => MasterLeague.NeedJoin);
        world.Run(MasterLeague.Join);
        Assert.True(world.Run(static () => MasterLeague.IsJoined && MasterData.LevelIndex == 0));
    }

    static long Own => MasterLeague.MyInfo?.TrophyCount ?? 0;
    void Refresh()
    {
        var done = world.Run(MasterLeague.CheckTableInfo);
        Until(world, () => done.IsCompleted);
    }

    bool Claim()
    {
        var done = world.Run(MasterLeague.Claim);
        Until(world, () => done.IsCompleted);
        return done.Result;
    }

    string Season => world.Run(static () => MasterLeague.LeagueInfo!.SeasonId);
    void End() => Later(world, world.Run(
        static () => TimeSpan.FromMilliseconds(MasterLeague.LeagueInfo!.EndTimestamp - ServerTime.Instance.GetServerTime().ToTimestamp()))
        + TimeSpan.FromSeconds(2));

    [Fact]
    public void Every_trophy_counts_once_whatever_gets_lost()
    {
        Start();
        Join();
        foreach (var (kind, level) in Enumerable.Range(0, 30).Select(static i => ((Fault)(i % 4), i)))
        {
            if (level % 3 > 0) services.Faults.Next(kind, League, 1 + level % 2);
            Win();
            world.Tick(level % 9);
            if (level % 10 == 9) Kill();
        }
        services.Faults.Clear();
        Refresh();
        Refresh();
        Assert.Equal((30, 30), world.Run(static () => ((int)Own, MasterData.LevelIndex)));
        Assert.Empty(Errors);
    }

    /// While nobody answers, or the game is closed, or for six weeks: each trophy belongs to its
    /// own season, the prize is still there, and the order begins anew only with the new one.
    [Theory, InlineData("Asia/Tokyo", 1), InlineData("America/New_York", 3)]
    public void A_season_may_turn_whenever_it_likes(string zone, int seasons)
    {
        var there = TimeZoneInfo.FindSystemTimeZoneById(zone);
        Start(zone: there);
        Join();
        for (var i = 0; i < 40; i++) Win();
        Refresh();
        // Silence: the last ones aren't heard of before the season is over, and those behind its end don't count.
        services.Faults.Next(Fault.Refused, "/functions", 100000);
        Win();
        var first = Season;
        End();
        Win();
        Win();
        Later(world, TimeSpan.FromDays(14 * (seasons - 1)));
        Assert.Equal(43, world.Run(static () => MasterData.LevelIndex));
        Kill(isHeard: false, there);
        Win();
        services.Faults.Clear();
        Until(world, static () => MasterLeague.IsInitialized);
        // It's asked for now and then until somebody answers.
        for (var minute = 0; minute < 12
            && !world.Run(static () => MasterLeague.HasRewardForClaim && MasterLeague.MyInfo != null); minute++)
            for (var i = 0; i < 60; i++)
            {
                world.Tick(60);
                Thread.Sleep(1);
            }
        Assert.Equal((41, first, false),
            world.Run(static () => ((int)Own, MasterLeague.Manager.TableInfo!.SeasonId, MasterLeague.NeedJoin || MasterLeague.IsJoined)));
        Assert.Equal(44, world.Run(static () => MasterData.LevelIndex));
        Assert.True(Claim());
        var reset = world.Run(MasterLeague.ResetAsync);
        Until(world, () => reset.IsCompleted);
        Assert.Equal(int.Parse(first) + seasons, int.Parse(Season));
        Join();
        Win();
        Refresh();
        Assert.Equal((1, 1), world.Run(static () => ((int)Own, MasterData.LevelIndex)));
        Assert.Empty(Errors);
    }

    /// Nobody is kept out until its date has come, and whatever is won meanwhile, the season's trophies are there again afterwards.
    [Theory, InlineData(60, 1), InlineData(-60, 6)]
    public void A_wrong_clock_neither_locks_the_league_nor_takes_trophies(int days, int expected)
    {
        Start();
        Join();
        for (var i = 0; i < 5; i++) Win();
        Refresh();
        var present = world.Clock.Shift;
        foreach (var wrong in new[] { days, 0 })
        {
            world.Dispose();
            shift = present + TimeSpan.FromDays(wrong);
            Start();
            Refresh();
            if (world.Run(static () => MasterLeague.HasRewardForClaim))
            {
                Assert.True(Claim());
                var reset = world.Run(MasterLeague.ResetAsync);
                Until(world, () => reset.IsCompleted);
            }
            if (!world.Run(static () => MasterLeague.IsJoined)) Join();
            Win();
            Refresh();
            Assert.Equal(wrong == 0 ? expected : 1, world.Run(static () => (int)Own));
            Assert.Equal(world.Run(static () => (int)Own), world.Run(static () => MasterData.LevelIndex));
        }
        Assert.Empty(Errors);
    }

    /// Levels that an update brings wait for the end of the season that the player has joined, and open at once for everybody else.
    [Fact]
    public void New_levels_wait_for_the_end_of_a_season()
    {
        Start();
        Join();
        Win();
        Refresh();
        var all = world.Run(static () => DataManager.MaxLevel);
        // The game was smaller then.
        world.Run(() => DataManager.Config.Set("MasterLeagueWins", new Dictionary<string, object>(Json.Read<Dictionary<string, object>>(
            Json.Write(DataManager.Config.Get<object>("MasterLeagueWins", "")))!) { ["levels"] = all - 20 }));
        world.Run(static () => Preferences.Together(static () => { }).Wait());
        Kill();
        Assert.Equal((all - 20, true), world.Run(static () => (DataManager.PlayableMaxLevel, MasterData.IsMaster)));
        End();
        Until(world, () => world.Run(static () => DataManager.PlayableMaxLevel) == all);
        Assert.Empty(Errors);
    }

    /// Whatever was on the disk doesn't keep the league from starting.
    [Fact]
    public void What_is_damaged_is_asked_for_anew()
    {
        Start();
        Join();
        Win();
        Refresh();
        var file = Path.Combine(world.Options.DataFolder!, "ChampionsLeagueInfo.db");
        shift = world.Clock.Shift + TimeSpan.FromSeconds(world.Clock.Time);
        world.Dispose();
        File.WriteAllBytes(file, [.. File.ReadAllBytes(file).Select(static (b, i) => i % 3 == 0 ? (byte)i : b)]);
        Start();
        Refresh();
        Assert.Equal(1, world.Run(static () => (int)Own));
    }

    /// He plays on undisturbed. What he wins after the end counts for no season, and the lobby tells him the rest.
    [Fact]
    public void A_level_that_outlasts_its_season_brings_no_trophy()
    {
        StartWhole();
        Win();
        Win();
        Refresh();
        world.Run(static () => PageManager.Change("PlayPage", new PlayPage.Parameter(MasterData.CurrentLevel, GameMode.Master)));
        Until(world, static () => IsOn("PlayPage") && GorvUtils.GM.State == GORV_GAMESTATE.PLAY);
        var first = Season;
        End();
        world.Tick(600);
        Assert.NotEqual(first, Season);
        Assert.Equal((2, true, true), world.Run(static () => (MasterData.LevelIndex, PopupManager.CurrentPopup == null, IsOn("PlayPage"))));
        world.Run(static () => GorvUtils.GM.EndGame(GAMEOVER_REASON.NONE, true, 3));
        Until(world, static () => MasterData.LevelIndex == 3);
        Refresh();
        Assert.Equal((2, first), world.Run(static () => ((int)Own, MasterLeague.Manager.TableInfo!.SeasonId)));
        world.Run(static () => PageManager.Change("LevelPage"));
        Rest(world);
        Until(world, static () => MasterLeague.IsJoined);
        Refresh();
        Assert.Equal((0, 0), world.Run(static () => ((int)Own, MasterData.LevelIndex)));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_look_that_is_shorter_than_the_answer_disturbs_nothing()
    {
        StartWhole();
        foreach (var (wins, fault) in new[] { (1, Fault.Failed), (150, Fault.Late) })
        {
            for (var i = 0; i < wins; i++) Win();
            Refresh();
            if (fault == Fault.Late) services.Faults.Next(fault, League, seconds: 3);
            world.Run(static () => { _ = MasterLeagueBoardPopup.Ask(); });
            Until(world, static () => PopupManager.CurrentPopup is MasterLeagueBoardPopup && !PopupManager.IsChanging);
            if (fault != Fault.Late) world.Tick(120);
            Rest(world);
        }
        Assert.Empty(Errors);
    }

    /// Whatever fails once, and also if he doesn't wait for the answer.
    [Theory]
    [InlineData(Fault.Refused, "/functions/exchangeReward_v2/checkRewards")]
    [InlineData(Fault.Damaged, "/functions/exchangeReward_v2/startConsumeReward")]
    [InlineData(Fault.Late, League
        + "/getChampionsLeagueReward")]
    public void What_is_claimed_comes_before_the_game_is_closed(Fault fault, string call)
    {
        StartWhole();
        Later(world, world.Run(static () => MasterLeague.LeagueLeft) - TimeSpan.FromMinutes(1));
        for (var i = 0; i < 200; i++) Win();
        Refresh();
        End();
        Until(world, static () =>
        {
            if (!PopupManager.IsChanging && PopupManager.CurrentPopup is GamePopup other and not MasterLeagueBoardPopup)
                other.OnClickClose();
            return !PopupManager.IsChanging && PopupManager.CurrentPopup is MasterLeagueBoardPopup;
        });
        var coins = world.Run(static () => Wallet.GetItemCount(Goods.Coin));
        services.Faults.Next(fault, call, seconds: 5);
        Press(world, "Continue");
        world.Tick(30);
        Rest(world);
        Until(world, () => Wallet.GetItemCount(Goods.Coin) > coins);
        Rest(world);
        Assert.Equal(coins + 500, world.Run(static () => Wallet.GetItemCount(Goods.Coin)));
        Assert.Empty(Errors);
    }

    /// What a deletion can't reach is still there, and it says so.
    [Fact]
    public void An_account_that_is_deleted_takes_its_league_along()
    {
        Start();
        Join();
        Win();
        Refresh();
        ErrorReason Delete()
        {
            var done = world.Run(UserDataDeleteHelper.DeleteMultiContentsData);
            Until(world, () => done.IsCompleted);
            return done.Result;
        }
        ChampionsLeagueManager.RequestResult Ask()
        {
            var asked = world.Run(
                static () => ChampionsLeagueManager.Instance.RequestGetChampionsLeagueTableByUserId(MasterLeague.MyUserId));
            Until(world, () => asked.IsCompleted);
            return asked.Result;
        }
        services.Faults.Next(Fault.Refused, League + "/deleteUser");
        Assert.Equal((false, "fail to delete champions league userinfo"), (Delete() is var failed && failed.isOk, failed.reason));
        Assert.Equal(ChampionsLeagueManager.RequestResult.Ok, Ask());
        Assert.True(Delete().isOk);
        Assert.Equal(ChampionsLeagueManager.RequestResult.NoTable, Ask());
        Assert.Empty(world.Run(static () => ChampionsLeagueManager.LeagueDatabase.Text(LeagueDatabase.TableInfo,
            "ChampionsLeagueTableData_" + ChampionsLeagueManager.RootRefPath)));
    }

    [Fact]
    public void Nobody_else_hears_of_it()
    {
        Start(missing: 2, isHeard: false);
        Until(world, static () => UserIdManager.Instance.IsUserIdConfirmed);
        world.Tick(600);
        Assert.False(world.Run(static () => MasterLeague.IsInitialized
            || MasterLeague.NeedJoin || MasterLeague.HasRank || DataManager.Config.HasKey("MasterLeagueWins")));
        Assert.False(File.Exists(Path.Combine(world.Options.DataFolder!, "ChampionsLeagueInfo.db")));
    }
}

using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Competition.Leagues.Master;
using Glintmoor.Game.Consent.Popups;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Shell;
using Glintmoor.Services;
using Glintmoor.Services.People;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Competition;

public sealed class LeagueTests : IDisposable
{
    const string League = "/functions/championsLeague_v2";
    static readonly DateTimeOffset start = new(2026, 6, 16, 10, 0, 0, TimeSpan.Zero);
    readonly WholeGame game = new() { IsOnline = true };

    public void Dispose() => game.Dispose();

    // Opens a game without screens, whose player has cleared all levels but the last `missing`.
    void Start(int missing = 0, TimeZoneInfo? zone = null, bool isHeard = true)
    {
        var isNew = !Directory.Exists(game.Folder);
        game.HasScreens = false;
        game.Open();
        if (zone != null) game.World.Clock.ZoneOverride = zone;
        if (isNew) game.World.Clock.Shift = start - game.Now;
        TimerManager.Instance.Initialize(new TimerSources());
        Flow.Run(async () =>
        {
            await DataManager.Instance.InitAsync();
            game.Clear(DataManager.MaxLevel - missing);
            MasterLeague.KeepSeason();
            await MultiContents.Init();
        });
        if (isHeard) game.Until(static () => MasterLeague.IsInitialized && MasterLeague.MyUserId != null);
    }

    // Opens a game with all its screens, whose player is already in the league.
    void StartWhole()
    {
        game.Open();
        game.Later(start - game.Now);
        game.UntilAt(nameof(PlayPage));
        game.Clear(DataManager.MaxLevel);
        PageManager.Change(nameof(LevelPage));
        game.Rest();
        game.Until(static () => MasterLeague.IsJoined);
    }

    void Kill(bool isHeard = true)
    {
        game.Kill();
        Start(isHeard: isHeard);
    }

    void Win() => Preferences.Together(static () =>
    {
        MasterData.LevelIndex++;
        MasterLeague.OnWon(new ClearInfo(DataManager.BaseTheme.levels[30], 0, 3, 1000, 31, true, MasterData.LevelIndex));
    }).Wait();

    void Join()
    {
        game.Until(static () => MasterLeague.NeedJoin);
        MasterLeague.Join();
        Assert.True(MasterLeague.IsJoined && MasterData.LevelIndex == 0);
    }

    static long Own => MasterLeague.MyInfo?.TrophyCount ?? 0;
    void Refresh() => game.Await(MasterLeague.CheckTableInfo);
    bool Claim() => game.Await(MasterLeague.Claim);

    static string Season => MasterLeague.LeagueInfo!.SeasonId;

    void End()
    {
        var left = MasterLeague.LeagueInfo!.EndTimestamp - ServerTime.Instance.GetServerTime().ToTimestamp();
        game.Later(TimeSpan.FromMilliseconds(left) + TimeSpan.FromSeconds(2));
    }

    // Closes other popups until the league's table is in front.
    void ComeToTable() => game.Until(static () =>
    {
        if (!PopupManager.IsChanging && PopupManager.CurrentPopup is GamePopup other and not MasterLeagueBoardPopup)
            other.OnClickClose();
        return !PopupManager.IsChanging && PopupManager.CurrentPopup is MasterLeagueBoardPopup;
    });

    [Fact]
    public void Every_trophy_counts_once_whatever_gets_lost()
    {
        Start();
        Join();
        foreach (var (kind, level) in Enumerable.Range(0, 30).Select(static i => ((Fault)(i % 4), i)))
        {
            if (level % 3 > 0) game.Services.Faults.Next(kind, League, 1 + level % 2);
            Win();
            game.Tick(level % 9);
            if (level % 10 == 9) Kill();
        }
        game.Services.Faults.Clear();
        Refresh();
        Refresh();
        Assert.Equal((30, 30), ((int)Own, MasterData.LevelIndex));
        // The service also finds the table by its id.
        var table = MasterLeague.Manager.TableInfo!.TableId;
        ChampionsLeagueManager.RequestResult Find(string id) =>
            game.Await(() => MasterLeague.Manager.RequestGetChampionsLeagueTableByTableId(id));
        Assert.Equal(
            (ChampionsLeagueManager.RequestResult.NoTable, ChampionsLeagueManager.RequestResult.Ok), (Find("another"), Find(table)));
        Assert.Equal((table, 30), (MasterLeague.Manager.TableInfo.TableId, (int)Own));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// The season ends while the services are silent, the game is closed, or six weeks pass. Each trophy belongs to the season in which it
    /// was won, the prize still waits, and the order of levels changes only with the new season.
    /// </summary>
    [Theory, InlineData("Asia/Tokyo", 1), InlineData("America/New_York", 3)]
    public void A_season_may_turn_whenever_it_likes(string zone, int seasons)
    {
        var there = TimeZoneInfo.FindSystemTimeZoneById(zone);
        Start(zone: there);
        Join();
        for (var i = 0; i < 40; i++) Win();
        Refresh();
        // The services hear of the last trophies only after the season is over, and those that were won after its end don't count.
        game.Services.Faults.Next(Fault.Refused, "/functions", 100000);
        Win();
        var first = Season;
        End();
        Win();
        Win();
        game.Later(TimeSpan.FromDays(14 * (seasons - 1)));
        Assert.Equal(43, MasterData.LevelIndex);
        Kill(isHeard: false);
        Win();
        game.Services.Faults.Clear();
        game.Until(static () => MasterLeague.IsInitialized);
        // The game asks again now and then until the services answer.
        for (var minute = 0; minute < 12 && !(MasterLeague.HasRewardForClaim && MasterLeague.MyInfo != null); minute++)
            for (var i = 0; i < 60; i++)
            {
                game.Tick(60);
                Thread.Sleep(1);
            }
        var (season, isIn) = (MasterLeague.Manager.TableInfo!.SeasonId, MasterLeague.NeedJoin || MasterLeague.IsJoined);
        Assert.Equal((41, first, false), ((int)Own, season, isIn));
        Assert.Equal(44, MasterData.LevelIndex);
        Assert.True(Claim());
        game.Await(MasterLeague.ResetAsync);
        Assert.Equal(int.Parse(first) + seasons, int.Parse(Season));
        Join();
        Win();
        Refresh();
        Assert.Equal((1, 1), ((int)Own, MasterData.LevelIndex));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// A wrong clock must not keep the player out until its date has come. Once
    /// it's right the season's trophies are back, whatever was won meanwhile.
    /// </summary>
    [Theory, InlineData(60, 1), InlineData(-60, 6)]
    public void A_wrong_clock_neither_locks_the_league_nor_takes_trophies(int days, int expected)
    {
        Start();
        Join();
        for (var i = 0; i < 5; i++) Win();
        Refresh();
        foreach (var journey in new[] { days, -days })
        {
            game.Close();
            game.Later(TimeSpan.FromDays(journey));
            Start();
            Refresh();
            if (MasterLeague.HasRewardForClaim)
            {
                Assert.True(Claim());
                game.Await(MasterLeague.ResetAsync);
            }
            if (!MasterLeague.IsJoined) Join();
            Win();
            Refresh();
            Assert.Equal(journey == days ? 1 : expected, (int)Own);
            Assert.Equal((int)Own, MasterData.LevelIndex);
        }
        Assert.Empty(game.Errors);
    }

    /// <summary>Levels that an update brings wait for the end of the season that the player has joined, and open at once for everybody else.</summary>
    [Fact]
    public void New_levels_wait_for_the_end_of_a_season()
    {
        Start();
        Join();
        Win();
        Refresh();
        var all = DataManager.MaxLevel;
        // The game had fewer levels when the player joined the season.
        var kept = Json.Write(DataManager.Config.Get<object>("MasterLeagueWins", ""));
        var wins = Json.Read<Dictionary<string, object>>(kept)!;
        wins["levels"] = all - 20;
        DataManager.Config.Set("MasterLeagueWins", wins);
        Preferences.Together(static () => { }).Wait();
        Kill();
        Assert.Equal((all - 20, true), (DataManager.PlayableMaxLevel, MasterData.IsMaster));
        End();
        game.Until(() => DataManager.PlayableMaxLevel == all);
        Assert.Empty(game.Errors);
    }

    /// <summary>A damaged file doesn't keep the league from starting.</summary>
    [Fact]
    public void What_is_damaged_is_asked_for_anew()
    {
        Start();
        Join();
        Win();
        Refresh();
        var file = Path.Combine(game.Folder, "ChampionsLeagueInfo.db");
        game.Close();
        File.WriteAllBytes(file, [.. File.ReadAllBytes(file).Select(static (b, i) => i % 3 == 0 ? (byte)i : b)]);
        Start();
        Refresh();
        Assert.Equal(1, (int)Own);
    }

    /// <summary>The player isn't disturbed during the level. A win after the season's end counts for no season, and the lobby tells the result later.</summary>
    [Fact]
    public void A_level_that_outlasts_its_season_brings_no_trophy()
    {
        StartWhole();
        Win();
        Win();
        Refresh();
        PageManager.Change(nameof(PlayPage), new PlayPage.Parameter(MasterData.CurrentLevel, GameMode.Master));
        game.UntilPlayersTurn();
        var first = Season;
        End();
        game.Tick(600);
        Assert.NotEqual(first, Season);
        Assert.Equal((2, true, true), (MasterData.LevelIndex, PopupManager.CurrentPopup == null, IsAt(nameof(PlayPage))));
        game.Win();
        game.Until(static () => MasterData.LevelIndex == 3);
        Refresh();
        Assert.Equal((2, first), ((int)Own, MasterLeague.Manager.TableInfo!.SeasonId));
        PageManager.Change(nameof(LevelPage));
        game.Rest();
        game.Until(static () => MasterLeague.IsJoined);
        Refresh();
        Assert.Equal((0, 0), ((int)Own, MasterData.LevelIndex));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// The next season begins as soon as the table closes. Otherwise an impatient player could win a level that counts in neither. This
    /// also holds if the player is asked for a name, and while other popups wait.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Behind_the_table_of_a_season_lies_the_next_one(bool hasName)
    {
        StartWhole();
        Win();
        Refresh();
        if (hasName) game.Await(static () => TeamDBController.Instance.ChangeName(MasterLeague.MyUserId!, "Ada"));
        End();
        game.Close();
        game.Open();
        ComeToTable();
        PopupManager.Queue(nameof(SettingPopup));
        game.Press("Continue");
        game.UntilAt(hasName ? nameof(SettingPopup) : nameof(ChangeNamePopup));
        game.Tick(2);
        Assert.True(MasterLeague.IsJoined && MasterData.LevelIndex == 0);
    }

    /// <summary>The player stays in the lobby all the time.</summary>
    [Fact]
    public void A_season_that_ends_without_a_network_is_told_when_its_back()
    {
        StartWhole();
        Win();
        Refresh();
        Reachability.Current.Override = NetworkKind.None;
        End();
        game.Tick(600);
        game.Rest();
        Assert.True(MasterLeague.HasRewardForClaim);
        Reachability.Current.Override = NetworkKind.Local;
        game.UntilAt(nameof(MasterLeagueBoardPopup));
    }

    [Fact]
    public void A_look_that_is_shorter_than_the_answer_disturbs_nothing()
    {
        StartWhole();
        foreach (var (wins, fault) in new[] { (1, Fault.Failed), (150, Fault.Late) })
        {
            for (var i = 0; i < wins; i++) Win();
            Refresh();
            if (fault == Fault.Late) game.Services.Faults.Next(fault, League, seconds: 3);
            _ = MasterLeagueBoardPopup.Ask();
            game.UntilAt(nameof(MasterLeagueBoardPopup));
            if (fault != Fault.Late) game.Tick(120);
            game.Rest();
        }
        Assert.Empty(game.Errors);
    }

    /// <summary>One call to the services fails or is late, and the player doesn't wait for the answer.</summary>
    [Theory]
    [InlineData(Fault.Refused, "/functions/exchangeReward_v2/checkRewards")]
    [InlineData(Fault.Damaged, "/functions/exchangeReward_v2/startConsumeReward")]
    [InlineData(Fault.Late, League + "/getChampionsLeagueReward")]
    public void What_is_claimed_comes_before_the_game_is_closed(Fault fault, string call)
    {
        StartWhole();
        game.Later(MasterLeague.LeagueLeft - TimeSpan.FromMinutes(1));
        for (var i = 0; i < 200; i++) Win();
        Refresh();
        End();
        ComeToTable();
        var coins = Coins;
        game.Services.Faults.Next(fault, call, seconds: 5);
        game.Press("Continue");
        game.Tick(30);
        game.Rest();
        game.Until(() => Coins > coins);
        game.Rest();
        Assert.Equal(coins + 500, Coins);
        Assert.Empty(game.Errors);
    }

    /// <summary>The services may fail to delete the league's data. Then the deletion says so.</summary>
    [Fact]
    public void An_account_that_is_deleted_takes_its_league_along()
    {
        Start();
        Join();
        Win();
        Refresh();
        ErrorReason Delete() => game.Await(UserDataDeleteHelper.DeleteMultiContentsData);
        ChampionsLeagueManager.RequestResult Ask() =>
            game.Await(static () => ChampionsLeagueManager.Instance.RequestGetChampionsLeagueTableByUserId(MasterLeague.MyUserId));
        game.Services.Faults.Next(Fault.Refused, League + "/deleteUser");
        Assert.Equal((false, "fail to delete champions league userinfo"), (Delete() is var failed && failed.isOk, failed.reason));
        Assert.Equal(ChampionsLeagueManager.RequestResult.Ok, Ask());
        Assert.True(Delete().isOk);
        Assert.Equal(ChampionsLeagueManager.RequestResult.NoTable, Ask());
        var table = "ChampionsLeagueTableData_" + ChampionsLeagueManager.RootRefPath;
        Assert.Empty(ChampionsLeagueManager.LeagueDatabase.Text(LeagueDatabase.TableInfo, table));
    }

    /// <summary>The popups come one after the other, and each alone.</summary>
    [Fact]
    public void Whoever_has_won_the_last_level_hears_of_the_league_how_it_works_and_is_asked_for_his_name()
    {
        using var winner = new WholeGame { Cleared = Rivals.BuiltLevels - 1, IsOnline = true }.Open();
        winner.Rest();
        winner.Enter(Rivals.BuiltLevels);
        winner.Win(3);
        winner.GiveUp();
        static void Escape() => (PopupManager.CurrentPopup as IEscapeListener)?.OnEscape();
        foreach (var popup in new[] { nameof(MasterLeagueNotiPopup), nameof(MasterLeagueTutorialPopup), nameof(ChangeNamePopup) })
        {
            winner.Until(() =>
            {
                if (IsAt(popup)) return true;
                if (!PopupManager.IsChanging) Escape();
                return false;
            });
            winner.Tick(60);
            Assert.Equal(popup, Assert.Single(PopupManager.GetOpenedPopups).GetName());
            Escape();
        }
    }

    [Fact]
    public void Nobody_else_hears_of_it()
    {
        Start(missing: 2, isHeard: false);
        game.Until(static () => UserIdManager.Instance.IsUserIdConfirmed);
        game.Tick(600);
        Assert.False(MasterLeague.IsInitialized || MasterLeague.NeedJoin || MasterLeague.HasRank);
        Assert.False(DataManager.Config.HasKey("MasterLeagueWins"));
        Assert.False(File.Exists(Path.Combine(game.Folder, "ChampionsLeagueInfo.db")));
    }
}

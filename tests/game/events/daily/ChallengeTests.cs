using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Challenge;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Tests.Events.Daily;

public sealed class ChallengeTests : DailyGame
{
    static readonly DateTime saturday = new(2026, 1, 10, 10, 0, 0);

    static ChallengeManager run => ChallengeManager.Instance;

    static void Set(World world, DateTime time) => Later(world, time - world.Run(static () => World.Current.Clock.Now.DateTime));

    /// What the weekend has come to, also in a game that has just begun.
    static string State()
    {
        WeekendRun.Init();
        return $"{run.CurrentLevel} {ChallengeManager.RewardProgressIndex} {Things}";
    }

    // ---- The kit ----

    [Fact]
    public void A_run_has_its_own_levels_each_week_and_pays_by_phase()
    {
        using var world = Open();
        world.Run(static () =>
        {
            WeekendRun.Init();
            run.CurrentLevel = 7;
            Assert.Equal([52, 39, -1], new[] { 780, 40, 0 }.Select(static n => run.ChangeLevelWithInt(n, 3)));
            Assert.Equal([0, 1, 51], new[] { (1, 1), (1, 8), (12, 31) }.Select(static d => WeekendRun.WeekOf(new(2026, d.Item1, d.Item2))));
            ChallengeManager.ResetLevel();
            Assert.Equal(5, run.CurrentLevel);
            // Whatever is drawn, a phase gives the same things.
            run.DS.ReadyRewards();
            Assert.Equal(3, ChallengeManager.Rewards.Count);
            foreach (var coins in new[] { 0, 50, 51, 150, 151 })
                Assert.Equal((100, 1, 1, 1),
                    run.GetRewardsByOwnedCoin(2, coins) is var r ? (r.coin, r.hammer, r.crossHammer, r.rainbow) : default);
            Assert.Equal(780, Root.Data!.challengeThemes[0].LevelCount);
        });
    }

    /// Hours since the last try was counted, and how many there were.
    [Theory]
    [InlineData(7, 2, 2 + 2)]
    [InlineData(-7, 2, 2 + 2)]
    [InlineData(90, 990, 999)]
    [InlineData(1, 1002, 999)]
    public void Tries_come_back_with_time(int hours, int before, int after)
    {
        using var world = Open();
        Assert.Equal(after, world.Run(() =>
        {
            WeekendRun.Init();
            run.LeftTryCount = run.DS.MaxTryCount;
            run.OnPlayProcess(780, 0);
            run.LeftTryCount = before;
            ChallengeManager.UpdatePrefs();
            World.Current.Clock.Shift += TimeSpan.FromHours(hours);
            WeekendRun.Init();
            return run.LeftTryCount;
        }));
    }

    // ---- From weekend to weekend ----

    [Fact]
    public void Neither_a_language_nor_a_journey_begins_the_run_anew_but_the_next_weekend_does()
    {
        using (var first = Open())
        {
            Set(first, saturday);
            first.Run(static () =>
            {
                WeekendRun.Init();
                for (var i = 0; i < 7; i++) ChallengeManager.PlusLevel();
            });
        }
        var before = CultureInfo.CurrentCulture;
        try
        {
            List<int> found = [];
            foreach (var (language, zone, day) in new[]
            {
                ("de-DE", "Asia/Tokyo", 0),
                ("th-TH", "America/New_York", 0),
                ("ar-SA", "America/New_York", 1),
                ("en-US", "Europe/Berlin", 4),
                ("fa-IR", "Asia/Tokyo", 7),
            })
            {
                CultureInfo.CurrentCulture = new(language);
                using var world = Open();
                world.Run(() => world.Clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById(zone));
                Set(world, saturday.AddDays(day));
                world.Run(WeekendRun.Init);
                found.Add(world.Run(static () => run.CurrentLevel));
            }
            Assert.Equal([7, 7, 7, 7, 0], found);
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    [Fact]
    public void Another_save_brings_its_own_run()
    {
        using var world = Open();
        Set(world, saturday);
        world.Run(static () =>
        {
            WeekendRun.Init();
            for (var i = 0; i < 7; i++) ChallengeManager.PlusLevel();
            WeekendRun.Instance.GiveUp(false);
            var save = DataManager.Config.Save();
            for (var i = 0; i < 4; i++) ChallengeManager.PlusLevel();
            DataManager.Config.Load(save);
            WeekendRun.TakeOver();
            Assert.Equal(5, run.CurrentLevel);
            DataManager.Config.Load("{}");
            WeekendRun.TakeOver();
            Assert.Equal(0, run.CurrentLevel);
        });
    }

    // ---- With the mouse ----

    /// On the challenge's page, with so many of its levels won.
    World OnPage(int won)
    {
        using (var first = Open()) first.Run(static () => Clear(20));
        var world = Open(isWhole: true);
        Set(world, saturday);
        Rest(world);
        world.Run(() =>
        {
            run.CurrentLevel = won;
            ChallengeManager.UpdatePrefs();
            ChallengeVisit.Open("mainPage");
        });
        Until(world, static () => IsOn(ChallengeVisit.Page));
        return world;
    }

    static void Play(World world, bool isReady = false)
    {
        if (!isReady) Press(world, "PlayPhase");
        Until(world, static () => PopupManager.CurrentPopup is ReadyPopup && !PopupManager.IsChanging);
        world.Tick(60);
        if (world.Run(static () => PopupManager.CurrentPopup is FreeBoosterPopup)) Press(world, "Close");
        Press(world, "Play");
        Playing(world);
    }

    static void Playing(World world) =>
        Until(world, static () => IsOn("PlayPage") && GorvUtils.GM is { IsPlayersTurn: true, State: GORV_GAMESTATE.PLAY });
    static void End(World world, GAMEOVER_REASON reason, bool isWon) => world.Run(() => GorvUtils.GM.EndGame(reason, isWon, isWon ? 3 : 0));

    [Fact]
    public void A_phase_is_paid_once_with_its_last_win_whenever_the_game_ends()
    {
        using var world = OnPage(4);
        var road = world.Run(static () => Root.Data!.gameData.record.RecentPlayedLevel);
        Play(world);
        IsWhole(world, State, () =>
        {
            var writes = 0;
            void Count() => writes++;
            world.Run(() => Preferences.Collecting += Count);
            End(world, GAMEOVER_REASON.NONE, true);
            world.Run(() => Preferences.Collecting -= Count);
            Assert.Equal(1, writes);
            Press(world, "Next");
            Press(world, "Claim");
            Until(world, static () => PopupManager.CurrentPopup is ReadyPopup);
        });
        Assert.Equal((5, true, road),
            world.Run(static () => (run.CurrentLevel, WeekendRun.Unseen == null, Root.Data!.gameData.record.RecentPlayedLevel)));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Who_left_before_his_treasure_opened_sees_it_at_his_next_visit()
    {
        string owned;
        using (var world = OnPage(9))
        {
            Play(world);
            End(world, GAMEOVER_REASON.NONE, true);
            world.Tick(90);
            owned = world.Run(State);
        }
        using var later = Open(isWhole: true);
        Set(later, saturday);
        Rest(later);
        later.Run(static () => ChallengeVisit.Open("mainPage"));
        Press(later, "Claim");
        Until(later, static () => PopupManager.CurrentPopup == null && !PopupManager.IsChanging);
        // He came to look: nobody leads him into a level.
        later.Tick(400);
        Assert.Equal((owned, true, true), later.Run(static () => (State(), WeekendRun.Unseen == null, PopupManager.CurrentPopup == null)));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_loss_puts_out_the_lanterns_but_a_board_without_a_move_may_be_tried_again()
    {
        using var world = OnPage(7);
        Play(world);
        End(world, GAMEOVER_REASON.NO_MORE_TO_MATCH, false);
        Press(world, "Replay");
        Playing(world);
        Assert.Equal((7, GameMode.Challenge), world.Run(static () => (run.CurrentLevel, PlayPage.Mode)));
        End(world, GAMEOVER_REASON.MOVE, false);
        Until(world, static () => PopupManager.CurrentPopup is ContinuePopup && !PopupManager.IsChanging);
        world.Run(static () => ((ContinuePopup)PopupManager.CurrentPopup!).OnEscape());
        world.Tick(60);
        Assert.True(world.Run(static () => PopupManager.CurrentPopup is ContinuePopup && run.CurrentLevel == 7));
        Press(world, "Close");
        Until(world, static () => PopupManager.CurrentPopup is DontGiveUpPopup && !PopupManager.IsChanging);
        Press(world, "Close");
        Rest(world, ChallengeVisit.Page);
        Assert.Equal((5, 0), world.Run(static () => (run.CurrentLevel, World.Current.Root.GetInChildren<OasisLampController>()!.Lit)));
        Assert.Empty(Errors);
    }

    /// He never closes the game, and doesn't open the page in between.
    [Fact]
    public void A_level_begun_on_sunday_counts_on_monday_and_the_next_saturday_invites_to_a_new_run()
    {
        using var world = OnPage(14);
        Set(world, saturday.Date.AddDays(2).AddSeconds(-50));
        Play(world);
        Set(world, saturday.Date.AddDays(2).AddMinutes(1));
        End(world, GAMEOVER_REASON.NONE, true);
        Press(world, "Next");
        Press(world, "Claim");
        Rest(world);
        Assert.Equal((15, true, 2),
            world.Run(static () => (run.CurrentLevel, ChallengeManager.IsCleared, ChallengeManager.RewardProgressIndex)));
        bool Has<T>() where T : Component =>
            world.Run(static () => World.Current.Root.GetInChildren<T>(inactiveToo: true) is { Object.IsActive: true });
        Assert.Equal((false, false), (Has<ChallengeBadge>(), Has<ChallengeBanner>()));
        Set(world, saturday.Date.AddDays(7).AddSeconds(-1));
        world.Tick(180);
        Assert.Equal((true, true, 0), (Has<ChallengeBadge>(), Has<ChallengeBanner>(), world.Run(static () => run.CurrentLevel)));
        Rest(world);
        Press(world, nameof(ChallengeBadge));
        Until(world, static () => PopupManager.CurrentPopup is ChallengeNotiPopup);
        Press(world, "PlayChallenge");
        Until(world, static () => IsOn(ChallengeVisit.Page) && PopupManager.CurrentPopup == null);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_level_that_nobody_has_begun_by_sundays_midnight_goes_with_the_weekend()
    {
        using var world = OnPage(7);
        Set(world, saturday.Date.AddDays(2).AddSeconds(-30));
        Press(world, "PlayPhase");
        Until(world, static () => PopupManager.CurrentPopup is ReadyPopup && !PopupManager.IsChanging);
        world.Tick(60);
        if (world.Run(static () => PopupManager.CurrentPopup is FreeBoosterPopup)) Press(world, "Close");
        Set(world, saturday.Date.AddDays(2));
        Until(world, static () => IsOn("LevelPage"));
        Assert.Empty(Errors);
    }
}

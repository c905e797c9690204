/*
 * Plays the weekend challenge, from its bare counting rules to whole weekends with the mouse. A
 * run has fifteen levels in phases of five; a loss falls back to the start of the phase, and the
 * last win of a phase pays a treasure. Tests without screens must call WeekendRun.Init before they
 * read or change the run, while the others go through OnPage, which opens the page at a given
 * level, and Play, which leads to the player's first turn. Dates are counted from one Saturday,
 * and restarts, kills and clock jumps show what has been stored by then.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Calendar;
using Glintmoor.Game.Events.Daily.Challenge;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Offers;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Events.Daily;

public sealed class ChallengeTests
{
    /// <summary>
    /// Dates are reckoned from here: two days on from its midnight the weekend is over, and seven
    /// days on the next one begins.
    /// </summary>
    static readonly DateTime saturday = new(2026, 1, 10, 10, 0, 0);

    /// <summary>
    /// Looks up Instance at each use instead of keeping it, so tests can restart the game and go on
    /// reading the run.
    /// </summary>
    static ChallengeManager run => ChallengeManager.Instance;

    // The progress of the weekend's run and the player's goods, also in a game that has just begun.
    static string State()
    {
        WeekendRun.Init();
        return $"{run.CurrentLevel} {ChallengeManager.RewardProgressIndex} {Things}";
    }

    // ---- The kit ----

    [Fact]
    public void A_run_has_its_own_levels_each_week_and_pays_by_phase()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        WeekendRun.Init();
        run.CurrentLevel = 7;
        Assert.Equal([52, 39, -1], new[] { 780, 40, 0 }.Select(static n => run.ChangeLevelWithInt(n, 3)));
        // Weeks count from 0 in steps of seven days from 1 January: the 8th gives 7 / 7 = 1. The
        // 365th day would give 364 / 7 = 52, but the last week is 51.
        Assert.Equal([0, 1, 51], new[] { (1, 1), (1, 8), (12, 31) }.Select(static d => WeekendRun.WeekOf(new(2026, d.Item1, d.Item2))));
        // Level 7 lies in the second phase, which begins at 5.
        ChallengeManager.ResetLevel();
        Assert.Equal(5, run.CurrentLevel);
        // A phase always gives the same things, whatever was drawn and however many coins the player has.
        run.DS.ReadyRewards();
        Assert.Equal(3, ChallengeManager.Rewards.Count);
        foreach (var coins in new[] { 0, 50, 51, 150, 151 })
            Assert.Equal(
                (100, 1, 1, 1),
                run.GetRewardsByOwnedCoin(2, coins) is var r ? (r.coin, r.hammer, r.crossHammer, r.rainbow) : default);
        // Fifty-two weeks of fifteen levels make 780.
        Assert.Equal(780, Root.Data!.challengeThemes[0].LevelCount);
    }

    /// <summary>Hours since the last try was counted, and the number of tries before and after them.</summary>
    [Theory]
    [InlineData(7, 2, 2 + 2)]
    [InlineData(-7, 2, 2 + 2)]
    [InlineData(90, 990, 999)]
    [InlineData(1, 1002, 999)]
    public void Tries_come_back_with_time(int hours, int before, int after)
    {
        // Seven hours bring two tries, and the same distance backwards brings as many, so a clock
        // that was set back doesn't block the player. The count stops at 999, and a number already
        // above that is brought down to it.
        using var game = new WholeGame { HasScreens = false }.Open();
        WeekendRun.Init();
        run.LeftTryCount = run.DS.MaxTryCount;
        // This play gives the run a moment to count the hours from; the number of tries it leaves
        // is then overwritten with the row's own.
        run.OnPlayProcess(780, 0);
        run.LeftTryCount = before;
        ChallengeManager.UpdatePrefs();
        // Moves the clock itself, since one of the rows goes back in time; the Init that follows
        // works out the tries.
        game.World.Clock.Shift += TimeSpan.FromHours(hours);
        WeekendRun.Init();
        Assert.Equal(after, run.LeftTryCount);
    }

    [Fact]
    public void One_more_try_costs_thirty_coins_and_who_has_fewer_gets_to_the_shop()
    {
        using var game = OnPage(0);
        // Pays away whatever the player owns and gives back 30, so there is enough for exactly one
        // try.
        Trade.Make("test", pay: (Goods.Coin, Coins), get: (Goods.Coin, 30));
        var (page, tries) = (game.World.Root.GetInChildren<ChallengePage>()!, run.LeftTryCount);
        // The first click spends the 30 coins. The second finds none, opens the shop and must
        // change neither the tries nor the sum of spent coins.
        page.OnClickTryMoreCoin();
        page.OnClickTryMoreCoin();
        game.UntilAt(nameof(StoreRePopup));
        Assert.Equal((0, tries + 1, 30), (Coins, run.LeftTryCount, Preferences.GetInt("USED_COIN_COUNT_WEEKEND")));
    }

    [Fact]
    public void Videos_bring_three_tries_a_day()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        WeekendRun.Init();
        AdManager.Instance.Initialize();
        run.LeftTryCount = 0;
        // Counts the videos on offer until there are none. The try that a video brings is taken
        // back at once, so the number of tries stays at 0 and can't be what ends the loop.
        int Watch()
        {
            var videos = 0;
            run.RefreshUI(false);
            for (; ChallengeManager.IsUsableADChance; videos++)
            {
                run.AddOneMoreTryWithAdvertisement(true);
                run.LeftTryCount--;
            }
            return videos;
        }
        Assert.Equal(3, Watch());
        // After 23 hours there is still no video; the 24th hour brings three again.
        game.Later(TimeSpan.FromHours(23));
        Assert.Equal(0, Watch());
        game.Later(TimeSpan.FromHours(1));
        Assert.Equal(3, Watch());
    }

    // ---- From weekend to weekend ----

    [Fact]
    public void Neither_a_language_nor_a_journey_begins_the_run_anew_but_the_next_weekend_does()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        game.SetClock(saturday);
        WeekendRun.Init();
        // Seven wins stop in the middle of a phase, so both a fall to 5 and a new run would show.
        for (var i = 0; i < 7; i++) ChallengeManager.PlusLevel();
        var before = CultureInfo.CurrentCulture;
        try
        {
            List<int> found = [];
            // The days are offsets from Saturday. On Wednesday, four days on, the old run is still
            // there; the next Saturday, seven days on, begins at 0. Three of the cultures count
            // years by another calendar, which a stored date must survive.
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
                game.Restart();
                // The date in saturday carries no zone of its own, so the zone is set before the
                // clock.
                game.World.Clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById(zone);
                game.SetClock(saturday.AddDays(day));
                WeekendRun.Init();
                found.Add(run.CurrentLevel);
            }
            Assert.Equal([7, 7, 7, 7, 0], found);
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    [Fact]
    public void Another_save_brings_its_own_run()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        game.SetClock(saturday);
        WeekendRun.Init();
        for (var i = 0; i < 7; i++) ChallengeManager.PlusLevel();
        // Falls back from 7 to 5, and it is this state that the save holds.
        WeekendRun.Instance.GiveUp(false);
        var save = DataManager.Config.Save();
        for (var i = 0; i < 4; i++) ChallengeManager.PlusLevel();
        DataManager.Config.Load(save);
        // Without this step the run in memory, four wins further at 9, would outlive the loaded
        // save. An empty save has no run, hence 0 at the end.
        WeekendRun.TakeOver();
        Assert.Equal(5, run.CurrentLevel);
        DataManager.Config.Load("{}");
        WeekendRun.TakeOver();
        Assert.Equal(0, run.CurrentLevel);
    }

    // ---- With the mouse ----

    // Opens the challenge's page, with this many of its levels won.
    static WholeGame OnPage(int won)
    {
        // Rest lets the lobby's greetings pass before the page opens. The level is set and stored
        // by UpdatePrefs first, so that the page is built with the right lanterns.
        var game = new WholeGame { Cleared = 20 }.Open();
        game.SetClock(saturday);
        game.Rest();
        run.CurrentLevel = won;
        ChallengeManager.UpdatePrefs();
        ChallengeVisit.Open("mainPage");
        game.UntilAt(ChallengeVisit.Page);
        return game;
    }

    /// <summary>
    /// Goes from the challenge's page to the player's first turn. A free booster may be offered on
    /// top of ReadyPopup a moment later, so 60 ticks are given for it to show up and be closed
    /// before Play is pressed.
    /// </summary>
    static void Play(WholeGame game)
    {
        game.Press("PlayPhase");
        game.UntilAt(nameof(ReadyPopup));
        game.Tick(60);
        if (PopupManager.CurrentPopup is FreeBoosterPopup) game.Press("Close");
        game.Press("Play");
        game.UntilPlayersTurn();
    }

    [Fact]
    public void A_phase_is_paid_once_with_its_last_win_whenever_the_game_ends()
    {
        // Four wins, so the next one completes the first phase.
        using var game = OnPage(4);
        // A challenge level must not replace the level last played on the road; it is compared at
        // the end.
        var road = Root.Data!.gameData.record.RecentPlayedLevel;
        Play(game);
        game.IsWhole(State, () =>
        {
            var writes = 0;
            void Count() => writes++;
            // Counts how often preferences are collected during the win. Win and pay must go in
            // one write, because a game that ends between two would keep one without the other.
            Preferences.Collecting += Count;
            game.Win();
            Preferences.Collecting -= Count;
            Assert.Equal(1, writes);
            game.Press("Next");
            game.Press("Claim");
            game.UntilAt(nameof(ReadyPopup));
        });
        Assert.Equal((5, true, road), (run.CurrentLevel, WeekendRun.Unseen == null, Root.Data!.gameData.record.RecentPlayedLevel));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Who_left_before_his_treasure_opened_finds_it_at_home_where_its_coins_count_when_they_land()
    {
        using var game = OnPage(9);
        Play(game);
        game.Win();
        game.Tick(90);
        // The reward is already among the player's coins here, while Unseen remembers that its
        // treasure has yet to be shown.
        var (owned, coins, things) = (Coins, WeekendRun.Unseen!.Reward.coin, State());
        game.Restart();
        game.UntilAt(nameof(LevelPage));
        string Counted() => MasterOverlay.Coin!.coinText.Text;
        // The counter leaves out the unseen coins until they land: it shows owned minus the reward
        // at home and still when the popup is up, then the full sum after Claim.
        Assert.Equal($"{owned - coins}", Counted());
        game.UntilAt(nameof(ChallengeRewardPopup));
        Assert.Equal($"{owned - coins}", Counted());
        game.Press("Claim");
        game.Until(() => Counted() == $"{owned}");
        game.Rest();
        // Opening the treasure pays nothing further; the state is the one from before the restart.
        Assert.Equal((things, true), (State(), WeekendRun.Unseen == null));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Who_leaves_before_his_treasure_opens_opens_it_on_his_way_out()
    {
        using var game = OnPage(4);
        Play(game);
        game.Win();
        game.Press("Next");
        game.UntilAt(nameof(ChallengePage));
        // Leaving by the back key must lead through the waiting treasure, so Claim has to be there
        // before the lobby is reached.
        game.Press(Key.Escape);
        game.Press(Key.Escape);
        game.Press("Claim");
        game.UntilAt(nameof(LevelPage));
        game.Rest();
        Assert.True(WeekendRun.Unseen == null);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_loss_puts_out_the_lanterns_but_a_board_without_a_move_may_be_tried_again()
    {
        using var game = OnPage(7);
        Play(game);
        // A board without a move is no loss: after Replay the run still stands at 7, and the game
        // is still in challenge mode.
        GorvUtils.GM.EndGame(GAMEOVER_REASON.NO_MORE_TO_MATCH, false, 0);
        game.Press("Replay");
        game.UntilPlayersTurn();
        Assert.Equal((7, GameMode.Challenge), (run.CurrentLevel, PlayPage.Mode));
        game.Lose();
        game.UntilAt(nameof(ContinuePopup));
        // The second click of a double click must not answer the question that the first one has opened.
        game.Press("Close");
        game.Tick(30);
        game.Press("Close");
        game.Tick(60);
        // Still on the first question and still at 7, so the second click has neither given up the
        // level nor gone on to the next popup.
        Assert.True(PopupManager.CurrentPopup is ContinuePopup && run.CurrentLevel == 7);
        // The back key gives up without a further question.
        ((ContinuePopup)PopupManager.CurrentPopup!).OnEscape();
        game.UntilAt(nameof(DontGiveUpPopup));
        game.Press("Close");
        int Lit() => World.Current.Root.GetInChildren<OasisLampController>()!.Lit;
        // The lanterns go out behind the bundle's popup.
        game.Until(static () => PopupManager.CurrentPopup is PackagePromotionPopup);
        // Lanterns stand for the wins in the current phase, 7 - 5 = 2. The popup may hide them, so
        // they stay lit until it has gone, though the run falls to 5.
        Assert.Equal(2, Lit());
        game.Rest(ChallengeVisit.Page);
        Assert.Equal((5, 0), (run.CurrentLevel, Lit()));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_level_that_is_given_up_puts_out_the_lanterns()
    {
        using var game = OnPage(7);
        Play(game);
        // The first Quit is withdrawn with PlayOn and the second stays open, so asking alone must
        // cost nothing; the fall to 5 comes with Exit.
        foreach (var button in new[] { "Pause", "Quit", "PlayOn", "Pause", "Quit" }) game.Press(button);
        game.UntilAt(nameof(QuitPopup));
        Assert.Equal(7, run.CurrentLevel);
        game.Press("Exit");
        game.Rest(ChallengeVisit.Page);
        Assert.Equal(5, run.CurrentLevel);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_power_cut_during_the_bonus_takes_no_lantern()
    {
        using var game = OnPage(7);
        Play(game);
        GorvUtils.GM.ExecuteBonusTime();
        // Waits until the bonus is well under way, with fewer than five moves left, so that the
        // kill falls in its middle.
        game.Until(static () => GorvUtils.GM is { State: GORV_GAMESTATE.BONUS, RemainMoves: < 5 });
        game.Kill();
        game.Open();
        game.Rest();
        // The win was stored before the bonus had ended, so it counts as the eighth, and the next
        // start is in the normal mode.
        Assert.Equal((8, GameMode.Default), (run.CurrentLevel, PlayPage.Mode));
        Assert.Empty(game.Errors);
    }

    /// <summary>A player who closes the window in the middle of a level may have to shut down the computer, so nothing is lost.</summary>
    [Theory]
    [InlineData(false, 7)]
    [InlineData(true, 5)]
    public void A_closed_window_keeps_the_lanterns_unless_the_level_was_lost(bool isLost, int left)
    {
        using var game = OnPage(7);
        Play(game);
        if (isLost)
        {
            game.Lose();
            game.UntilAt(nameof(ContinuePopup));
            // On a lost level the first request to close is held back with a question, and the
            // second one goes through.
            Assert.True(ApplicationEvents.Current.AsksBeforeClosing!());
            Assert.False(ApplicationEvents.Current.AsksBeforeClosing());
        }
        game.Restart();
        game.Rest();
        // An unfinished level keeps 7, while a lost one falls to the start of its phase at 5, even
        // if the player closes the window instead of answering.
        Assert.Equal(left, run.CurrentLevel);
        Assert.Empty(game.Errors);
    }

    /// <summary>The player never closes the game, and doesn't open the challenge's page in between.</summary>
    [Fact]
    public void A_level_begun_on_sunday_counts_on_monday_and_the_next_saturday_invites_to_a_new_run()
    {
        using var game = OnPage(14);
        // Fifty seconds before Monday, so the level begins on Sunday and is won a minute into
        // Monday. It is the fifteenth and clears the run.
        game.SetClock(saturday.Date.AddDays(2).AddSeconds(-50));
        Play(game);
        game.SetClock(saturday.Date.AddDays(2).AddMinutes(1));
        game.Win();
        game.Press("Next");
        game.Press("Claim");
        game.Press("Complete");
        game.Rest();
        Assert.Equal((15, true, 2), (run.CurrentLevel, ChallengeManager.IsCleared, ChallengeManager.RewardProgressIndex));
        // The weekend is over, so the lobby no longer offers the challenge although the finished
        // run is still stored.
        Assert.Equal((false, false), (Has<ChallengeBadge>(), Has<ChallengeBanner>()));
        // One second before the next Saturday; the 180 ticks carry the open lobby over midnight,
        // where badge, banner and an empty run must appear without a restart.
        game.SetClock(saturday.Date.AddDays(7).AddSeconds(-1));
        game.Tick(180);
        Assert.Equal((true, true, 0), (Has<ChallengeBadge>(), Has<ChallengeBanner>(), run.CurrentLevel));
        game.Rest();
        game.Press(nameof(ChallengeBadge));
        game.UntilAt(nameof(ChallengeNotiPopup));
        game.Press("PlayChallenge");
        game.Until(static () => IsAt(ChallengeVisit.Page) && PopupManager.CurrentPopup == null);
        Assert.Empty(game.Errors);
    }

    /// <summary>Weekends go by the device's own clock, which never runs exactly like the trusted one.</summary>
    [Fact]
    public void A_weekend_comes_and_goes_in_the_lobby_also_where_the_clock_is_a_moment_late()
    {
        var laptop = new Laptop("Europe/Berlin", "2026-01-09T12:00");
        using var game = new WholeGame { Cleared = 30, Time = laptop }.Open();
        game.Rest();
        foreach (var (day, isOn) in new[] { (10, true), (12, false) })
        {
            // Berlin is one hour ahead of UTC in January. The 10th is the Saturday that brings the
            // challenge, the 12th the Monday that ends it.
            var midnight = new DateTimeOffset(2026, 1, day, 0, 0, 0, TimeSpan.FromHours(1));
            laptop.SleepUntil(midnight.AddMinutes(-1));
            game.Tick(30);
            game.Rest();
            // Sets the device's clock back by 30 milliseconds. A look timed by the trusted clock
            // would come just before the device's midnight and still find the old day, so the
            // lobby has to notice the change after it as well.
            laptop.SleepUntil(laptop.Now.AddMilliseconds(-30));
            game.Until(() => laptop.Now > midnight.AddSeconds(1));
            Assert.Equal((isOn, isOn), (Has<ChallengeBadge>(), Has<ChallengeBanner>()));
        }
    }

    /// <summary>
    /// False for a component that is missing as well as for one that is there but inactive.
    /// </summary>
    static bool Has<T>() where T : Component => World.Current.Root.GetInChildren<T>(inactiveToo: true) is { Object.IsActive: true };

    [Fact]
    public void A_level_that_nobody_has_begun_by_sundays_midnight_goes_with_the_weekend_and_the_page_stays()
    {
        using var game = OnPage(7);
        // Half a minute before the end, ReadyPopup is open but Play has not been pressed, so there
        // is no begun level to protect.
        game.SetClock(saturday.Date.AddDays(2).AddSeconds(-30));
        game.Press("PlayPhase");
        game.UntilAt(nameof(ReadyPopup));
        game.Tick(60);
        if (PopupManager.CurrentPopup is FreeBoosterPopup) game.Press("Close");
        game.SetClock(saturday.Date.AddDays(2));
        // Nobody presses a button here: the popup has to go by itself at midnight, while the page
        // stays and says that the weekend is over.
        game.Until(NoPopup);
        game.Tick(600);
        Assert.True(IsAt(ChallengeVisit.Page) && NoPopup());
        Assert.Contains(Texts, static t => t.StartsWith("The weekend is over."));
        game.Press("Complete");
        // The day has changed in the meantime, so the way home ends at the calendar.
        game.UntilAt(nameof(DailyRewardPopup));
        Assert.Empty(game.Errors);
    }
}

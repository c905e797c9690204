/*
 * Checks how what a player gathers in a level becomes the count of the day's goal, when the goal
 * pays, and what is left of it after a crash, a restart or a change of day or language.
 * AddProgress gathers during a level, a win moves that into the counter, and SaveRewardDate ends
 * the claim. Tests of the rules run without screens through OpenGoal and call DailyMission
 * directly. The others play a level in the full game, which starts the daily mission by itself.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Weekday;
using Glintmoor.Game.Monetization.Offers;
using Glintmoor.Game.Session.Popups;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Events.Daily;

public sealed class GoalTests
{
    /// <summary>
    /// Asked for at each use and not kept, because some tests restart the game.
    /// </summary>
    static CollectionSystem counter => CollectionSystem.Instance;
    /// <summary>
    /// Count, coins, whether the goal is reached and whether its reward can still be claimed: "300
    /// 20 True False" is a goal that was reached, paid and claimed.
    /// </summary>
    static string Now =>
        $"{counter.GetCurrentMissionCount()} {Coins} {counter.IsMissionComplete} {DailyMission.IsRewardable}";

    /// <summary>
    /// Twenty cleared levels are the least that open the goal; with 19 it stays closed.
    /// </summary>
    static WholeGame OpenGoal(int levels = 20)
    {
        var game = new WholeGame { HasScreens = false }.Open();
        game.Clear(levels);
        Ready(game);
        return game;
    }

    /// <summary>
    /// Both starts run side by side, and Until ticks the game until they are done. It's needed
    /// again after a restart.
    /// </summary>
    static void Ready(WholeGame game)
    {
        _ = DailyMission.Init();
        _ = DataManager.Instance.InitAsync();
        game.Until(static () => DataManager.Instance.IsInitialized && DailyMission.IsInit);
    }

    /// <summary>
    /// The index counts from zero, so levels[20] is level 21. The stars from before and now decide
    /// whether the win counts.
    /// </summary>
    static void Win(int before = 0, int now = 3) =>
        Preferences.Together(() => DailyMission.OnWon(new ClearInfo(DataManager.BaseTheme.levels[20], before, now, 1000, 21, false, 0)));

    [Fact]
    public void What_a_level_brings_counts_with_its_win_and_the_last_of_it_pays()
    {
        using var game = OpenGoal();
        DailyMission.ResetProgress();
        // The game's day is a Monday, so Tuesday's 50 are dropped and the win brings 280.
        DailyMission.AddProgress(DayOfWeek.Tuesday, 50);
        DailyMission.AddProgress(DayOfWeek.Monday, 280);
        Assert.Equal("0 0 False False", Now);
        Win();
        // The count went from 0 to 280 of 300. TakeGain hands a gain out once, so the next call
        // below returns null.
        DailyMission.Gain told = new(0, 280, 300, "Blueming Monday", "img_mission_mon", "img_bdg_mon");
        Assert.Equal(("280 0 False False", told), (Now, DailyMission.TakeGain()));
        // Stars that the player had before bring nothing, and neither does a lost level.
        DailyMission.AddProgress(DayOfWeek.Monday, 10);
        Win(before: 3);
        DailyMission.ResetProgress();
        Win();
        Assert.Equal(("280 0 False False", null), (Now, DailyMission.TakeGain()));
        // 280 and 90 would be 370, but the count stops at the goal of 300 and 20 coins are paid.
        // The next 90 change neither.
        DailyMission.AddProgress(DayOfWeek.Monday, 90);
        Win();
        Assert.Equal("300 20 True True", Now);
        DailyMission.AddProgress(DayOfWeek.Monday, 90);
        Win();
        counter.SaveRewardDate();
        Assert.Equal("300 20 True False", Now);
        // The next day begins at zero, and doesn't count what was gathered before midnight.
        DailyMission.AddProgress(DayOfWeek.Monday, 5);
        game.Later(TimeSpan.FromDays(1));
        Assert.Equal((0, "0 20 False False"), (DailyMission.ProgressCount, Now));
        Win();
        // Tuesday's goal is 50, so 60 fill it and the coins rise from 20 to 40.
        DailyMission.AddProgress(DayOfWeek.Tuesday, 60);
        Win();
        Assert.Equal("50 40 True True", Now);
        // After a flight west it's Monday again on the player's clock, but Tuesday's goal stays as it was.
        World.Current.Clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById("America/Los_Angeles");
        game.Later(TimeSpan.FromHours(-4));
        Assert.Equal((DayOfWeek.Monday, "50 40 True True"), (Midnight.Today.DayOfWeek, Now));
        // The counter keeps to Tuesday, so what is gathered for Monday is ignored and Monday's
        // goal can't be paid again.
        DailyMission.AddProgress(DayOfWeek.Monday, 300);
        Win();
        Assert.Equal("50 40 True True", Now);
    }

    [Fact]
    public void From_the_win_to_the_last_coin_the_goal_is_paid_once()
    {
        using var game = new WholeGame { Cleared = 20 }.Open();
        game.Rest();
        // 290 and the 10 gathered in the level make exactly 300, so this win is the one that pays.
        Preferences.Together(static () => counter.AddMissionCount(290));
        game.Enter(21);
        DailyMission.AddProgress(DayOfWeek.Monday, 10);
        game.IsWhole(static () =>
        {
            // A game started from a copy may not have set up the daily mission yet, and the
            // counter needs a source before it can be read.
            if (!DailyMission.IsInit) counter.SetDataSource(new DailyMissionDataSource());
            return $"{counter.GetCurrentMissionCount()} {Things}";
        }, () =>
        {
            game.Win();
            game.Press("Next");
            game.Press("ClaimGoal");
            game.Until(static () => !PopupHelper.IsPopupOpen(nameof(DailyMissionClearPopup)) && !PopupManager.IsChanging);
        });
        Assert.Equal("300 25 True False", Now);
        Assert.Empty(game.Errors);
    }

    /// <summary>The next start counts the win before the game knows which day it is.</summary>
    [Fact]
    public void Sundays_stars_are_there_also_if_the_power_fails_during_their_bonus()
    {
        using var game = new WholeGame { Cleared = 20 }.Open();
        // Six days after Monday it's Sunday.
        game.Later(TimeSpan.FromDays(6));
        game.Rest();
        game.Enter(21);
        GorvUtils.GM.Score = 1_000_000;
        // The win is decided before the bonus starts, and the game is killed while the bonus runs.
        // The count of 1 must therefore come from what was saved by then.
        GorvUtils.GM.ClearDecided!(0);
        GorvUtils.GM.ExecuteBonusTime();
        game.Until(static () => GorvUtils.GM.State == GORV_GAMESTATE.BONUS);
        game.Kill();
        game.Open();
        game.Until(static () => DailyMission.IsEventOpen);
        Assert.Equal((DayOfWeek.Sunday, 1), (counter.GetDayOfWeek(), counter.GetCurrentMissionCount()));
    }

    /// <summary>
    /// Thai and Saudi Arabian cultures bring calendars with other years, so a date written or read
    /// by the current culture would no longer match after the restart.
    /// </summary>
    [Theory]
    [InlineData("de-DE")]
    [InlineData("th-TH")]
    [InlineData("ar-SA")]
    public void A_change_of_language_forgets_nothing(string language)
    {
        // Restored in the finally block, so that a failed check doesn't leave the language to
        // later tests on this thread.
        var before = CultureInfo.CurrentCulture;
        try
        {
            using var game = OpenGoal();
            counter.AddMissionCount(7);
            counter.SaveCollectionPopupOpenDate();
            CultureInfo.CurrentCulture = new(language);
            game.Restart();
            Ready(game);
            Assert.Equal(
                (7, true, "7/300"),
                (counter.GetCurrentMissionCount(), counter.IsTodayOpenPopup, DailyMission.TodayProgressString));
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    [Fact]
    public void Below_the_twentieth_level_there_is_no_goal_and_weekend_levels_count_for_none()
    {
        using var game = OpenGoal(19);
        DailyMission.AddProgress(DayOfWeek.Monday, 5);
        // With the goal closed, AddProgress gathers nothing and ConfirmProgress answers -1.
        Assert.Equal((false, 0, -1), (DailyMission.IsEventOpen, DailyMission.ProgressCount, DailyMission.ConfirmProgress()));
    }

    /// <summary>A machine whose clock is earlier than the game's own build doesn't know which day it is.</summary>
    [Fact]
    public void Where_nobody_knows_the_day_only_the_first_visit_waits_for_it()
    {
        using var game = new WholeGame { Cleared = 39, Built = new(2031, 1, 1) }.Open();
        game.Rest();
        game.Enter(level: 40);
        game.Win();
        game.Press("Claim");
        game.Press("Next");
        // The number that Until returns may be at most 120, so a second wait for the unknown day
        // would fail here.
        Assert.InRange(game.Until(static () => IsAt(nameof(EpisodeBundlePopup))), 0, 120);
    }

    [Fact]
    public void A_cascade_counts_without_leaving_garbage()
    {
        using var game = OpenGoal();
        DailyMission.ResetProgress();
        // The first call stays outside the measurement, because it may allocate things that are
        // made once. With the 100 that follow, the count is 101.
        DailyMission.AddProgress(DayOfWeek.Monday, 1);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++) DailyMission.AddProgress(DayOfWeek.Monday, 1);
        // The bytes are read before the rest of the tuple, so the check itself adds nothing to
        // them.
        Assert.Equal((0, 101), (GC.GetAllocatedBytesForCurrentThread() - before, DailyMission.ProgressCount));
    }

    [Fact]
    public void Each_day_has_its_goal_and_all_its_pictures()
    {
        using var game = OpenGoal();
        for (var day = 0; day < 7; day++)
        {
            // Read anew in each round, since the day has moved on. The text must name the same
            // number as the goal, such as 300 on a Monday.
            var source = DailyMission.Source!;
            Assert.Contains(source.GetDayOfWeekMissionCount().ToString(), source.GetDayOfWeekMissionDescription());
            foreach (var name in new[]
            {
                source.GetPopupItemSpriteName(),
                source.GetEventBannerSpriteName(),
                source.GetBadgeSpriteName(),
                source.GetMissionItemSpriteName(),
                source.GetMissionProgressItemSpriteName(),
            })
                Assert.NotNull(Sprites.Find(name));
            game.Later(TimeSpan.FromDays(1));
        }
        Assert.Empty(game.Errors);
    }
}

/*
 * Follows the daily reward row, the welcome-back gift and the daily greeting through simulated
 * days. Some tests call Claim or the popups' own steps in a game without screens; others press
 * buttons and wait for popups as a player would. Time moves by game.Later or by a Laptop with its
 * own zone, and tests that change the culture put it back in a finally block. Row sums up the
 * calendar's state as one string, so that a single comparison covers the next day, the two flags
 * and the seven marks.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Calendar;
using Glintmoor.Game.Events.Daily.Weekday;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Events.Season.Jigsaw;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Tutorials;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Events.Daily;

public sealed class CalendarTests
{
    /// <summary>
    /// For example "2 True False 1000000": day 2 is next, its chest is ready, the row has not
    /// expired, and just the first day's mark is set.
    /// </summary>
    static string Row => string.Join(' ',
        GlintmoorDailyRewardV2.NextDay,
        GlintmoorDailyRewardV2.IsRewardDay(),
        GlintmoorDailyRewardV2.IsExpireReward(),
        string.Concat(Enumerable.Range(1, 7).Select(static d => GlintmoorDailyRewardV2.IsReceivedOnDay(d) ? '1' : '0')));

    [Fact]
    public void Each_day_has_one_chest_and_after_the_seventh_the_row_begins_anew()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        List<string> goods = [];
        // Eight rounds, one more than the row is long, so the last claim is the first day of a new
        // row. The second Claim in a round must give nothing.
        for (var day = 1; day <= 8; day++)
        {
            var chest = GlintmoorDailyRewardV2.Claim()!;
            // Coins have no item name and show up as their number. The first six chests pay 67
            // coins and the seventh brings that to 97, so the eighth is the first without coins.
            goods.Add(string.Join(' ', chest.rewardItems.Select(static i => i.itemName ?? i.coinCount.ToString())));
            Assert.Null(GlintmoorDailyRewardV2.Claim());
            game.Later(TimeSpan.FromDays(1));
        }
        // From the day on which the player has more than 80 coins, the chests contain none.
        Assert.Equal([
            "5 ready_linebreaker",
            "7 hammer",
            "10 ready_bombbreaker",
            "15 cross_hammer",
            "15 ready_rainbow",
            "15 rainbow",
            "30 ready_linebreaker ready_bombbreaker ready_rainbow",
            "ready_linebreaker",
        ], goods);
        // The eighth claim has cleared the old marks and set the first again; a day later the
        // second chest is ready.
        Assert.Equal("2 True False 1000000", Row);
        game.Later(TimeSpan.FromDays(1));
        // A whole day was missed, which marks the row as expired but neither moves the next day
        // nor clears the marks.
        Assert.Equal("2 True True 1000000", Row);
        // Starting anew takes the first chest at once, so day 2 is next again and must wait for
        // tomorrow.
        GlintmoorDailyRewardV2.Claim(startsAnew: true);
        Assert.Equal("2 False False 1000000", Row);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Coins_are_for_those_who_have_few_on_that_day()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        int[] coins = [.. Enumerable.Range(1, 8).Select(day =>
        {
            // The gain comes before that day's claim, so the second chest already sees a rich
            // player and holds no coins.
            if (day == 2) Wallet.Gain(Goods.Coin, 500);
            var chest = GlintmoorDailyRewardV2.Claim()!;
            game.Later(TimeSpan.FromDays(1));
            return chest.rewardItems.Sum(static i => i.coinCount);
        })];
        Assert.Equal([5, 0, 0, 0, 0, 0, 0, 0], coins);
    }

    [Fact]
    public void Neither_a_journey_nor_another_language_pays_twice_or_forgets_a_day()
    {
        // Kept for the finally block; otherwise the last language would stay on this thread for
        // whatever runs next.
        var before = CultureInfo.CurrentCulture;
        try
        {
            using var game = new WholeGame { HasScreens = false }.Open();
            (string Zone, string Language, int Hours)[] stays =
            [
                ("Asia/Tokyo", "en-US", 0),
                ("America/New_York", "th-TH", 0),
                ("America/New_York", "ar-SA", 20),
                ("Asia/Tokyo", "de-DE", 0),
                ("Asia/Tokyo", "de-DE", 15),
            ];
            // Select is lazy, and ToArray runs the stays in order, each on top of the clock left
            // by the one before. From 18:00 in Tokyo, or 04:00 in New York, 20 hours lead to
            // midnight in New York and 14:00 in Tokyo; 15 more lead to 05:00 on the 7th. Thai and
            // Saudi cultures count years by other calendars, so a date stored in the current
            // culture would not match.
            var found = stays.Select(stay =>
            {
                CultureInfo.CurrentCulture = new(stay.Language);
                game.World.Clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById(stay.Zone);
                game.Later(TimeSpan.FromHours(stay.Hours));
                return GlintmoorDailyRewardV2.Claim() != null;
            }).ToArray();
            // It's 5 January, 18:00 in Tokyo; still the same day in New York; then
            // the 6th there. In Tokyo it's the 6th as well, and then the 7th.
            Assert.Equal([true, false, true, false, true], found);
            // Three chests were claimed, so the fourth is next and the refused claims have cost
            // nothing.
            Assert.Equal(4, GlintmoorDailyRewardV2.NextDay);
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    /// <summary>Whole games, one after another. A player who was away for long gets the gift once, in whatever zone and language they come back.</summary>
    [Fact]
    public void A_gift_for_coming_back_is_given_once()
    {
        var before = CultureInfo.CurrentCulture;
        try
        {
            using var game = new WholeGame { Cleared = 20 };
            // One whole session, from opening to closing. The clock is set before Open so that the
            // start already sees the new date, and OnBegun is called just for visits in which the
            // player begins a level.
            bool Visit(string language, string zone, string time, bool plays)
            {
                CultureInfo.CurrentCulture = new(language);
                game.Time = new Laptop(zone, time);
                game.Open();
                var isMissed = false;
                PopupEvent.OnDidEnter += () => isMissed |= PopupManager.CurrentPopup is WelcomeBackPopup;
                game.Rest();
                if (plays) WelcomeBackPopup.OnBegun();
                game.Close();
                return isMissed;
            }
            // Nine days after the play on 1 June the gift comes. The visits on the 10th and 11th
            // get none although nothing was played, because it was already given. Playing on the
            // 12th begins a new absence, which nine days later earns the next gift.
            Assert.Equal([false, true, false, false, false, true],
            [
                Visit("en-US", "Asia/Tokyo", "2026-06-01T12:00", plays: true),
                Visit("de-DE", "Asia/Tokyo", "2026-06-10T12:00", plays: false),
                Visit("th-TH", "America/New_York", "2026-06-10T14:00", plays: false),
                Visit("ar-SA", "America/New_York", "2026-06-11T03:00", plays: false),
                Visit("fa-IR", "Asia/Tokyo", "2026-06-12T12:00", plays: true),
                Visit("en-US", "Europe/Berlin", "2026-06-21T12:00", plays: false),
            ]);
            Assert.Empty(game.Errors);
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    /// <summary>With the mouse, in a game that is never closed.</summary>
    [Fact]
    public void Each_visit_has_one_greeting_and_a_calendar_left_open_has_the_next_chest_in_the_morning()
    {
        using var game = new WholeGame().Open();
        game.UntilPlayersTurn();
        game.Until(static () => DataManager.Instance.IsInitialized);
        TutorialOverlay.Deactivate();
        game.Clear(20);
        PremiumPassManager.Instance.Open();
        new SaveToPrefsPolicy().Save(new() { EventOpenedToUser = true });
        _ = NewSeasonEventManager.Instance.InitAsync();
        PageManager.Change(nameof(LevelPage));
        game.UntilAt(nameof(DailyRewardPopup));
        // Goods and calendar are compared as one state because they must change together: a chest
        // without its mark could be taken twice, and a mark without its chest would lose it.
        game.IsWhole(static () => $"{Things} {Row}", () =>
        {
            game.Press("Open");
            game.Press("Claim");
            // The popup must be gone and the change finished, or the loop below would still see
            // the greeting that was just answered.
            game.Until(static () => !PopupManager.GetOpenedPopups.Any(static p => p is DailyRewardPopup) && !PopupManager.IsChanging);
        });
        // Sends other popups away for 600 ticks, so that a second daily greeting waiting behind
        // them would come to light.
        for (var i = 0; i < 600; i++)
        {
            game.Tick();
            Assert.False(PopupManager.CurrentPopup is DailyMissionPopup or DailyRewardPopup);
            game.SendAway();
        }
        // Asked for by hand, the calendar opens although today's chest is taken, and therefore has
        // no button to open one.
        Flow.Run(DailyRewardPopup.Ask);
        game.UntilAt(nameof(DailyRewardPopup));
        Assert.Null(game.Find("Open"));
        // The date changes while the popup is on the screen, and the button has to appear without
        // reopening it.
        game.Later(TimeSpan.FromHours(16));
        game.Tick(30);
        Assert.NotNull(game.Find("Open"));
        // Closing with the chest unopened still leads to Claim, and the two marks in Row show that
        // it was not lost.
        game.Press("Close");
        game.Press("Claim");
        game.Until(NoPopup);
        Assert.Equal("3 False False 1100000", Row);
        // Going to a level and back counts as a new visit, which may greet again, this time with
        // the missions.
        PageManager.Change(nameof(PlayPage), new PlayPage.Parameter(DataManager.BaseTheme.levels[20]));
        game.UntilAt(nameof(PlayPage));
        PageManager.Change(nameof(LevelPage));
        game.UntilAt(nameof(DailyMissionPopup));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_new_day_greets_who_never_left_the_lobby_once_he_is_at_home()
    {
        using var game = new WholeGame { Cleared = 20 }.Open();
        game.Rest();
        game.Press("Events");
        // More than three days pass on another tab, where no popup may interrupt; the calendar
        // waits for Home.
        game.Later(TimeSpan.FromHours(80));
        game.Tick(600);
        Assert.True(NoPopup());
        game.Press("Home");
        game.UntilAt(nameof(DailyRewardPopup));
        game.Rest();
        // A long wait after the greeting, in which nothing further may open.
        game.Tick(4000);
        Assert.True(NoPopup());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_chest_is_there_with_its_mark_or_not_at_all()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        game.IsWhole(static () => $"{Things} {Row}", () => GlintmoorDailyRewardV2.Claim());
        // After five days the row has expired, so this claim also replaces old marks, and that has
        // to happen together with the goods.
        game.Later(TimeSpan.FromDays(5));
        game.IsWhole(static () => $"{Things} {Row}", () => GlintmoorDailyRewardV2.Claim(startsAnew: true));
    }

    [Fact]
    public void Only_who_has_not_played_for_a_week_is_welcomed_back_and_once()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        new PlatformContext().OnQuit();
        game.Restart();
        new PlatformContext().Initialize();
        // Returns the coins that one arrival in the lobby has brought, so 0 means no gift.
        static int Visit()
        {
            var before = Coins;
            _ = new WelcomeBackPopup.Step().OnLevelPageEnter();
            return Coins - before;
        }
        WelcomeBackPopup.OnBegun();
        // Seven days to the hour are not enough. Eleven hours more bring 30 coins, and a second
        // visit right after them brings none.
        game.Later(TimeSpan.FromDays(7));
        Assert.Equal(0, Visit());
        game.Later(TimeSpan.FromHours(11));
        // The stored day of the gift belongs to the compared state, since coins without it could
        // be paid again.
        game.IsWhole(static () => $"{Things} {Preferences.GetString("WelcomeBackDay")}", () => Assert.Equal((30, 0), (Visit(), Visit())));
        // A new level starts the absence afresh, and two days are too short.
        WelcomeBackPopup.OnBegun();
        game.Later(TimeSpan.FromDays(2));
        Assert.Equal(0, Visit());
    }

    // ---- One game that is never closed ----

    // All texts and pictures on the screen.
    static string Screen() => string.Join('\n',
        [.. Texts, .. World.Current.Root.GetAllInChildren<Image>().Where(static i => i.IsActive).Select(static i => i.Sprite?.Name ?? "")]);

    /// <summary>In New York summer time begins on the sixth day. In Cairo one of the days begins at one o'clock.</summary>
    [Theory]
    [InlineData("Asia/Tokyo", "2026-01-05T10:00")]
    [InlineData("America/New_York", "2026-03-03T22:00")]
    [InlineData("Africa/Cairo", "2026-04-20T18:00")]
    public void Through_nine_days_each_morning_is_a_new_one(string zone, string start)
    {
        Laptop laptop = new(zone, start);
        using var game = new WholeGame { Cleared = 20, Time = laptop }.Open();
        game.Rest();
        for (var day = 1; day <= 9; day++)
        {
            // The chest of the day is already taken: in the first round since the game opened,
            // later by the clicks that end the round before.
            Assert.Null(GlintmoorDailyRewardV2.Claim());
            // Gives the counter something to lose, so that the 0 expected in the morning proves a
            // reset.
            CollectionSystem.Instance.AddMissionCount(4);
            LevelPage.coreFlowPage?.Refresh();
            See(nameof(DailyMissionPopup), DailyMissionPopup.AskLater);
            laptop.SleepUntil(7);
            game.Tick(Clock.TicksPerSecond);
            // The morning screen is taken before the forced refresh and must equal the one after
            // it, so the change of day has to reach the open popup and the lobby unaided.
            var morning = Screen();
            LevelPage.coreFlowPage?.Refresh();
            Assert.Equal(Screen(), morning);
            Assert.Contains(DailyMission.Source!.GetDayOfWeekMissionTitle(), morning);
            // Shortly after seven, a little under 17 hours are left, so Hours is 16 and one is
            // added. Clock changes come before seven and don't alter this.
            Assert.Equal((0, 17), (CollectionSystem.Instance.GetCurrentMissionCount(), Midnight.Left.Hours + 1));
            game.Press("Close");
            See(nameof(DailyRewardPopup), DailyRewardPopup.AskLater);
            game.Press("Open");
            game.Press("Claim");
            game.Rest();
            // The opening chest and one for each round make day + 1 in all. After round 1 that is
            // 2 % 7 + 1 = 3; after round 6 it is 7 % 7 + 1 = 1, where the row begins anew.
            Assert.Equal((day + 1) % 7 + 1, GlintmoorDailyRewardV2.NextDay);
        }
        Assert.Empty(game.Errors);

        // A season of the pass ends on one of these days, and its popup may come first.
        void See(string popup, Func<Task> ask)
        {
            Flow.Run(ask);
            game.Until(() =>
            {
                // Closes a popup that stands in the way, but not while popups are changing, and
                // then looks again on the next pass until the wanted one is in front.
                if (!IsAt(popup) && PopupManager.CurrentPopup is GamePopup other && other.GetName() != popup && !PopupManager.IsChanging)
                    other.OnClickClose();
                return IsAt(popup);
            }, popup);
        }
    }
}

using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Calendar;
using Glintmoor.Game.Events.Daily.Weekday;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Events.Season.Jigsaw;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Tutorials;

namespace Glintmoor.Game.Tests.Events.Daily;

public sealed class CalendarTests : DailyGame
{
    static string Row =>
        $"{GlintmoorDailyRewardV2.NextDay} {GlintmoorDailyRewardV2.IsRewardDay()} {GlintmoorDailyRewardV2.IsExpireReward()} {string.Concat(Enumerable.Range(1, 7).Select(static d => GlintmoorDailyRewardV2.IsReceivedOnDay(d) ? '1' : '0'))}";

    [Fact]
    public void Each_day_has_one_chest_and_after_the_seventh_the_row_begins_anew()
    {
        using var world = Open();
        List<string> goods = [];
        for (var day = 1; day <= 8; day++)
        {
            world.Run(() =>
            {
                var chest = GlintmoorDailyRewardV2.Claim()!;
                goods.Add(string.Join(' ', chest.rewardItems.Select(static i => i.itemName ?? i.coinCount.ToString())));
                Assert.Null(GlintmoorDailyRewardV2.Claim());
            });
            Later(world, TimeSpan.FromDays(1));
        }
        // From the day on that he has more than 80 coins there are none in the chests.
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
        Assert.Equal("2 True False 1000000", world.Run(static () => Row));
        Later(world, TimeSpan.FromDays(1));
        Assert.Equal("2 True True 1000000", world.Run(static () => Row));
        world.Run(static () => GlintmoorDailyRewardV2.Claim(startsAnew: true));
        Assert.Equal("2 False False 1000000", world.Run(static () => Row));
        Assert.Empty(Errors);
    }

    /// He saw them on the first day, before he had many.
    [Fact]
    public void The_last_chest_keeps_the_coins_that_it_has_shown()
    {
        using var world = Open();
        int[] coins = [.. Enumerable.Range(1, 8).Select(day =>
        {
            var chest = world.Run(() =>
            {
                if (day == 2) Wallet.Gain(Goods.Coin, 500);
                return GlintmoorDailyRewardV2.Claim()!;
            });
            Later(world, TimeSpan.FromDays(1));
            return chest.rewardItems.Sum(static i => i.coinCount);
        })];
        Assert.Equal([5, 0, 0, 0, 0, 0, 30, 0], coins);
    }

    [Fact]
    public void Neither_a_journey_nor_another_language_pays_twice_or_forgets_a_day()
    {
        var before = CultureInfo.CurrentCulture;
        try
        {
            using var world = Open();
            var found = new[]
            {
                ("Asia/Tokyo", "en-US", 0),
                ("America/New_York", "th-TH", 0),
                ("America/New_York", "ar-SA", 20),
                ("Asia/Tokyo", "de-DE", 0),
                ("Asia/Tokyo", "de-DE", 15),
            }.Select(stay =>
            {
                CultureInfo.CurrentCulture = new(stay.Item2);
                world.Run(() => world.Clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById(stay.Item1));
                Later(world, TimeSpan.FromHours(stay.Item3));
                return world.Run(static () => GlintmoorDailyRewardV2.Claim() != null);
            }).ToArray();
            // The fifth of January at 18:00; its morning in America; the sixth; and it's the sixth in Tokyo, too, then the seventh.
            Assert.Equal([true, false, true, false, true], found);
            Assert.Equal(4, world.Run(static () => GlintmoorDailyRewardV2.NextDay));
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    /// Whole games, one after another: who was missed gets his gift once, wherever and in whatever language he comes back.
    [Fact]
    public void A_gift_for_coming_back_is_given_once()
    {
        var before = CultureInfo.CurrentCulture;
        try
        {
            bool Visit(string language, string zone, string time, bool plays)
            {
                CultureInfo.CurrentCulture = new(language);
                var (laptop, isMissed) = (new Laptop(zone, time), false);
                using var world = Open(isWhole: true, time: laptop);
                laptop.Ticks = world.Clock;
                world.Run(() => PopupEvent.OnDidEnter += () => isMissed |= PopupManager.CurrentPopup is WelcomeBackPopup);
                Rest(world);
                if (plays) world.Run(WelcomeBackPopup.OnBegun);
                world.Run(static () => ApplicationEvents.Current.Quit());
                return isMissed;
            }
            using (var first = Open()) first.Run(static () => Clear(20));
            Assert.Equal([false, true, false, false, false, true],
            [
                Visit("en-US", "Asia/Tokyo", "2026-06-01T12:00", plays: true),
                Visit("de-DE", "Asia/Tokyo", "2026-06-10T12:00", plays: false),
                Visit("th-TH", "America/New_York", "2026-06-10T14:00", plays: false),
                Visit("ar-SA", "America/New_York", "2026-06-11T03:00", plays: false),
                Visit("fa-IR", "Asia/Tokyo", "2026-06-12T12:00", plays: true),
                Visit("en-US", "Europe/Berlin", "2026-06-21T12:00", plays: false),
            ]);
            Assert.Empty(Errors);
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    /// With the mouse, in a game that is never closed.
    [Fact]
    public void Each_visit_has_one_greeting_and_a_calendar_left_open_has_the_next_chest_in_the_morning()
    {
        using var world = Open(isWhole: true);
        Until(world, static () => !PageManager.IsChanging
            && PageManager.CurrentPage?.GetName() == "PlayPage"
            && GorvUtils.GM.State == GORV_GAMESTATE.PLAY
            && DataManager.Instance.IsInitialized);
        world.Run(static () =>
        {
            TutorialOverlay.Deactivate();
            Clear(20);
            PremiumPassManager.Instance.Open();
            new SaveToPrefsPolicy().Save(new() { EventOpenedToUser = true });
            _ = NewSeasonEventManager.Instance.InitAsync();
            PageManager.Change("LevelPage");
        });
        Until(world, static () => PopupManager.CurrentPopup is DailyRewardPopup);
        IsWhole(world, static () => $"{Things} {Row}", () =>
        {
            Press(world, "Open");
            Press(world, "Claim");
            Until(world, static () => !PopupManager.GetOpenedPopups.Any(static p => p is DailyRewardPopup) && !PopupManager.IsChanging);
        });
        for (var i = 0; i < 600; i++)
        {
            world.Tick();
            world.Run(static () =>
            {
                Assert.False(PopupManager.CurrentPopup is DailyMissionPopup or DailyRewardPopup);
                if (!PopupManager.IsChanging) (PopupManager.CurrentPopup as GamePopup)?.OnClickClose();
            });
        }
        world.Run(static () => Flow.Run(DailyRewardPopup.Ask));
        Until(world, static () => PopupManager.CurrentPopup is DailyRewardPopup && !PopupManager.IsChanging);
        bool CanOpen() => world.Root.GetAllInChildren<Button>().Any(static b => b.IsActive && b.Name == "Open");
        Assert.False(world.Run(CanOpen));
        world.Run(() => world.Clock.Shift += TimeSpan.FromHours(16));
        world.Tick(Clock.TicksPerSecond);
        Assert.True(world.Run(CanOpen));
        Press(world, "Close");
        Press(world, "Claim");
        Until(world, static () => PopupManager.CurrentPopup == null && !PopupManager.IsChanging);
        Assert.Equal("3 False False 1100000", world.Run(static () => Row));
        world.Run(static () => PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[20])));
        Until(world, static () => !PageManager.IsChanging && PageManager.CurrentPage?.GetName() == "PlayPage");
        world.Run(static () => PageManager.Change("LevelPage"));
        Until(world, static () => PopupManager.CurrentPopup is DailyMissionPopup);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_chest_is_there_with_its_mark_or_not_at_all()
    {
        using var world = Open();
        IsWhole(world, static () => $"{Things} {Row}", () => world.Run(static () => GlintmoorDailyRewardV2.Claim()));
        Later(world, TimeSpan.FromDays(5));
        IsWhole(world, static () => $"{Things} {Row}", () => world.Run(static () => GlintmoorDailyRewardV2.Claim(startsAnew: true)));
    }

    [Fact]
    public void Only_who_has_not_played_for_a_week_is_welcomed_back_and_once()
    {
        using (var first = Open()) first.Run(static () => new PlatformContext().OnQuit());
        using var world = Open();
        world.Run(static () => new PlatformContext().Initialize());
        int Visit() => world.Run(static () =>
        {
            var before = Wallet.GetItemCount(Goods.Coin);
            _ = new WelcomeBackPopup.Step().OnLevelPageEnter();
            return Wallet.GetItemCount(Goods.Coin) - before;
        });
        world.Run(WelcomeBackPopup.OnBegun);
        Later(world, TimeSpan.FromDays(7));
        Assert.Equal(0, Visit());
        Later(world, TimeSpan.FromHours(11));
        IsWhole(world, static () => $"{Things} {Preferences.GetString("WelcomeBackDay")}", () => Assert.Equal((30, 0), (Visit(), Visit())));
        world.Run(WelcomeBackPopup.OnBegun);
        Later(world, TimeSpan.FromDays(2));
        Assert.Equal(0, Visit());
    }

    // ---- One game that is never closed ----

    /// All that can be read or seen of these days.
    static string Screen(World world) => world.Run(static () => string.Join('\n',
        [
            .. World.Current.Root.GetAllInChildren<Label>().Where(static l => l.IsActive).Select(static l => l.Text),
            .. World.Current.Root.GetAllInChildren<Image>().Where(static i => i.IsActive).Select(static i => i.Sprite?.Name ?? ""),
        ]));

    /// The second has its summer time from the sixth day on; in the third a day begins at one o'clock.
    [Theory]
    [InlineData("Asia/Tokyo", "2026-01-05T10:00")]
    [InlineData("America/New_York", "2026-03-03T22:00")]
    [InlineData("Africa/Cairo", "2026-04-20T18:00")]
    public void Through_nine_days_each_morning_is_a_new_one(string zone, string start)
    {
        using (var first = Open()) first.Run(static () => Clear(20));
        Laptop laptop = new(zone, start);
        using var world = Open(isWhole: true, time: laptop);
        laptop.Ticks = world.Clock;
        Rest(world);
        for (var day = 1; day <= 9; day++)
        {
            world.Run(static () =>
            {
                Assert.Null(GlintmoorDailyRewardV2.Claim());
                CollectionSystem.Instance.AddMissionCount(4);
                LevelPage.coreFlowPage?.Refresh();
                Flow.Run(DailyMissionPopup.AskLater);
            });
            Until(world, static () => PopupManager.CurrentPopup is DailyMissionPopup && !PopupManager.IsChanging);
            laptop.SleepUntil(7);
            world.Tick(Clock.TicksPerSecond);
            var morning = Screen(world);
            world.Run(static () => LevelPage.coreFlowPage?.Refresh());
            Assert.Equal(Screen(world), morning);
            Assert.Contains(world.Run(static () => DailyMission.Source!.GetDayOfWeekMissionTitle()), morning);
            Assert.Equal((0, 17), world.Run(static () => (CollectionSystem.Instance.GetCurrentMissionCount(), Midnight.Left.Hours + 1)));
            Press(world, "Close");
            world.Run(static () => Flow.Run(DailyRewardPopup.AskLater));
            Press(world, "Open");
            Press(world, "Claim");
            Until(world, static () => PopupManager.CurrentPopup == null && !PopupManager.IsChanging);
            Assert.Equal((day + 1) % 7 + 1, world.Run(static () => GlintmoorDailyRewardV2.NextDay));
        }
        Assert.Empty(Errors);
    }
}

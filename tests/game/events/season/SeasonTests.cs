using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Analytics.CommonLog;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Offers;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Popups;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Events.Season;

public sealed class SeasonTests
{
    static PremiumPassManager pass => PremiumPassManager.Instance;

    // The pass without any screens.
    static WholeGame Open()
    {
        var game = new WholeGame { HasScreens = false }.Open();
        Begin();
        return game;
    }

    static void Begin()
    {
        pass.Init();
        _ = NewSeasonEventManager.Instance.InitAsync();
    }

    // ---- Seasons ----

    /// <summary>Sets the clock to times in the player's own zone, and checks which season the pass has then.</summary>
    [Theory]
    [InlineData("Asia/Tokyo", "de-DE")]
    [InlineData("America/New_York", "th-TH")]
    public void Seasons_turn_on_time_and_nobody_loses_one_to_his_clock(string zone, string language)
    {
        var before = System.Globalization.CultureInfo.CurrentCulture;
        System.Globalization.CultureInfo.CurrentCulture = new(language);
        try
        {
            using var game = Open();
            game.World.Clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById(zone);
            foreach (var (time, season) in new[]
            {
                ("2026-01-12 07:59:50", 113), ("2026-01-12 08:00:00", 114), ("2026-03-09 07:59:50", 117), ("2026-03-09 08:00:00", 118),
                // The player flies west some hours after the season has changed, and back home.
                ("2026-03-08 20:00:00", 118), ("2026-03-09 09:00:00", 118), ("2027-01-01 00:00:00", 139),
                // A clock that was far ahead is put right.
                ("2026-03-10 09:00:00", 118),
            })
            {
                game.SetClock(DateTime.Parse(time, System.Globalization.CultureInfo.InvariantCulture));
                pass.Init();
                Assert.Equal((time, season), (time, PremiumPassManager.CurrentSeason));
                Assert.InRange(pass.Left.TotalDays, 0, 14.6);
            }
        }
        finally { System.Globalization.CultureInfo.CurrentCulture = before; }
    }

    [Fact]
    public void A_machine_that_lives_before_its_game_was_made_turns_nothing()
    {
        using var game = Open();
        pass.Open();
        game.Close();
        game.Built = new(2030, 1, 1);
        game.Open();
        Begin();
        game.World.Clock.Shift = TimeSpan.FromDays(100);
        pass.Init();
        game.Tick(400);
        pass.Init();
        Assert.Equal((113, true), (PremiumPassManager.CurrentSeason, pass.IsOpen()));
    }

    /// <summary>The game was left open with the pass's track or the store on the screen.</summary>
    [Fact]
    public void A_ticket_that_is_bought_after_a_seasons_end_is_the_new_ones()
    {
        using var game = Open();
        var card = Templates.Make(nameof(StoreTicketItem))!;
        pass.Open();
        game.World.Add(card);
        game.Tick(2);
        Assert.Contains(card.GetAllInChildren<Label>(), static l => l.Text == "Season 113");
        game.Later(TimeSpan.FromDays(14));
        Assert.Contains(card.GetAllInChildren<Label>(), static l => l.Text == "Season 114");
        var isOutdated = false;
        card.Require<StoreTicketItem>().OnOutdated = () => isOutdated = true;
        pass.BuyPremium();
        Assert.True(pass.IsOver);
        pass.Init();
        Assert.Equal(
            (114, true, false, "ready_rainbow"),
            (PremiumPassManager.CurrentSeason, pass.IsPremium, pass.IsOver, pass.PreviousRewards.Single().Key));
        game.Tick();
        Assert.True(isOutdated);
    }

    [Theory]
    [InlineData(0, "Earn season_premiumpass ready_rainbow 1")]
    [InlineData(3, "Earn season_premiumpass ready_linebreaker_timer 30")]
    public void The_economy_log_names_the_pass_as_the_place_of_its_single_gifts(int step, string line)
    {
        using var game = Open();
        pass.Open();
        pass.AddProgress(20);
        var log = new MockAnalytics();
        LogHelper.analyticsTemplate = log;
        Assert.NotNull(pass.ClaimFree(step));
        Assert.Equal(line, string.Join(' ', log.lastLog!.Value.parameters.Where(static (_, i) => i is 1 or 2 or 4 or 5)));
    }

    [Fact]
    public void What_a_season_leaves_is_kept_with_the_tickets_gifts_and_the_last_one()
    {
        using var game = Open();
        pass.Open();
        pass.BuyPremium();
        pass.AddProgress(3);
        // The player has closed the won level's popup, and has seen the new step in the lobby. An old level then brings nothing new.
        pass.AddProgress(0);
        Assert.False(pass.UpdateNewStep());
        pass.AddProgress(297);
        Assert.True(pass.UpdateNewStep());
        Assert.False(pass.UpdateNewStep());
        foreach (var step in Enumerable.Range(0, 30))
        {
            Assert.NotNull(pass.ClaimFree(step));
            Assert.Null(pass.ClaimFree(step));
            if (step != 4) pass.ClaimPremium(step);
        }
        // The coins of the free boxes, and of those that the ticket adds.
        Assert.Equal(10 + 10 + 10 + 20 + 60 + 60 + 70 + 80 + 90 + 120, Coins);
        game.Later(TimeSpan.FromDays(14));
        pass.Init();
        Assert.Equal((114, false, PremiumPassState.NONE), (PremiumPassManager.CurrentSeason, pass.IsPremium, pass.GetState()));
        Assert.Equal(
            ["coin 200", "ready_bombbreaker 1030", "ready_linebreaker 1030", "hammer 2", "ready_rainbow 1"],
            pass.LeftRewards.Select(static r => $"{r.id} {r.count}"));
        // Nobody has opened the pass of this season. The player gets its first gift all the same, together with what still waits.
        game.Later(TimeSpan.FromDays(14));
        pass.Init();
        Assert.Equal(2, pass.PreviousRewards["ready_rainbow"]);
        var coins = Coins;
        pass.TakePreviousRewards();
        pass.TakePreviousRewards();
        Assert.Equal((coins + 200, 0), (Coins, pass.PreviousRewards.Count));
        Assert.Empty(game.Errors);
    }

    /// <summary>The game is started once or twice while its clock is two months off.</summary>
    [Theory, InlineData(60), InlineData(-60)]
    public void A_season_that_a_wrong_clock_has_ended_goes_on_with_its_stars_and_gives_nothing_twice(int days)
    {
        using var game = Open();
        void Travel(int days)
        {
            game.Later(TimeSpan.FromDays(days));
            pass.Init();
        }
        Travel(100);
        pass.Open();
        pass.BuyPremium();
        pass.AddProgress(40);
        Assert.True(pass.ClaimFree(0) != null && pass.ClaimPremium(2) != null);
        Travel(days);
        Assert.Equal(1, pass.TotalProgress);
        pass.TakePreviousRewards();
        Travel(-days);
        Assert.Equal((41, true, true, 0), (pass.TotalProgress, pass.IsOpen(), pass.IsPremium, pass.Waiting));
    }

    [Fact]
    public void The_pass_is_over_with_its_very_last_gift()
    {
        using var game = Open();
        pass.Open();
        pass.AddProgress(300);
        pass.BuyPremium();
        foreach (var step in Enumerable.Range(0, 30)) Assert.True(pass.ClaimFree(step) != null && pass.ClaimPremium(step) != null);
        Assert.Equal((1, PremiumPassState.OPEN), (pass.Waiting, pass.GetState()));
        Assert.NotNull(pass.ClaimPremium(PremiumPassManager.LastRewardStep));
        Assert.Equal((0, PremiumPassState.DONE), (pass.Waiting, pass.GetState()));
    }

    // ---- Whenever the game ends ----

    // Everything that the pass gives or takes, and the stars of all levels.
    static string Owned() => string.Join(' ',
        Things,
        Goods.Ready.Count(static id => Preferences.HasKey("Infinite" + id)),
        PremiumPassManager.CurrentSeason,
        pass.GetState(),
        pass.TotalProgress,
        pass.IsPremium,
        pass.Waiting,
        string.Join(',', pass.PreviousRewards),
        DataManager.BaseTheme.levels.Sum(static l => l.record.Grade));

    [Fact]
    public void Stars_gifts_and_the_ticket_are_there_once_or_not_at_all_whenever_the_game_ends()
    {
        using var game = new WholeGame { Cleared = 12 }.Open();
        // The new stars take a while to fly in, unless the player presses a key.
        void SeeNews()
        {
            game.Until(static () => IsAt(nameof(PremiumPassProgressPopup)) && ScreenMultiLock.IsLock);
            game.Press(Key.Space);
            game.Tick(2);
            Assert.False(IsAt(nameof(PremiumPassProgressPopup)) && ScreenMultiLock.IsLock);
            game.Until(static () => IsAt(nameof(PremiumPassProgressPopup)) && !ScreenMultiLock.IsLock);
        }
        game.Rest();
        Assert.True(pass.IsOpen());
        IsWhole(() =>
        {
            game.Enter(12);
            game.Win();
            game.Rest();
        });
        Preferences.Together(static () => pass.AddProgress(14));
        game.Press("PassStatus");
        SeeNews();
        game.Scroll(100);
        IsWhole(() => game.Press("ClaimFree1"));
        IsWhole(() =>
        {
            game.Press("ClaimFree5");
            game.Press("Claim");
        });
        game.Press("BuyTicket");
        game.Press("BuyPass");
        IsWhole(() =>
        {
            game.Press("Buy");
            game.Tick(600);
        });
        IsWhole(() => game.Press("ClaimPremium1"));
        game.Rest();
        pass.AddProgress(300);
        game.Press("PassStatus");
        SeeNews();
        game.Scroll(-100);
        IsWhole(() =>
        {
            game.Press("ClaimLast");
            game.Press("Claim");
        });
        game.Rest();
        // The season ends while the player watches, and they take what it has left.
        var found = game.KillDuring(() =>
        {
            game.Later(TimeSpan.FromDays(14));
            game.Press("Collect");
            game.Tick(130);
        }, static _ =>
        {
            Begin();
            pass.TakePreviousRewards();
            return Things;
        });
        Assert.Equal([Things], found);
        // The next ticket is offered in a level, together with moves.
        game.Rest();
        DataManager.Config.Set("OneTimeFreeContinue", false);
        game.Enter(13);
        OfferTicketNext();
        game.Lose();
        game.Press("BuyBanner");
        game.Press("BuyPass");
        IsWhole(() =>
        {
            game.Press("Buy");
            game.Until(NoPopup);
        });
        Assert.Equal((true, 7), (pass.IsPremium, GorvUtils.GM.ExtraMoves));
        Assert.Empty(game.Errors);

        void IsWhole(Action act) => game.IsWhole(Owned, act, first: Begin);
    }

    /// <summary>The ticket is offered neither in its own popup nor in the `ContinuePopup` behind that.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void A_ticket_bought_in_the_shop_isnt_offered_behind_it(bool isInWindow)
    {
        using var game = new WholeGame { Cleared = 14 }.Open();
        game.Rest();
        DataManager.Config.Set("OneTimeFreeContinue", false);
        game.Enter(14);
        OfferTicketNext();
        game.Lose();
        static bool IsOffered() =>
            World.Current.Root.GetAllInChildren<TierBundleBanner>().Single().GetAllInChildren<Label>().Any(static l => l.Text == "Activate");
        game.UntilAt(nameof(ContinuePopup));
        Assert.True(IsOffered());
        if (isInWindow)
        {
            game.Press("BuyBanner");
            game.UntilAt(nameof(PremiumPassPurchaseWith5MovePopup));
        }
        game.Press("Plus");
        game.Press("magicticketvol2");
        game.Press("Buy");
        game.Until(() => pass.IsPremium);
        game.UntilAt(nameof(StoreRePopup));
        game.Tick(90);
        Assert.False(game.Await(static () => InAppPurchaseEx.PurchaseAsync("magicticketvol2", "shop")));
        game.Press(Key.Escape);
        game.UntilAt(nameof(ContinuePopup));
        Assert.False(IsOffered());
        Assert.Empty(game.Errors);
    }

    // The banner offers the ticket first or second, depending on the player's tier.
    static void OfferTicketNext()
    {
        Preferences.SetInt("TierBundleBannerIndexKey", UserTierInfo.Instance.GetUserTier() == USER_TIER.ROOKIE ? -1 : 0);
        Preferences.SetString("PrevUserTierKey", UserTierInfo.Instance.GetUserTier().ToString());
    }

    // ---- What the player sees ----

    /// <summary>If there's a new gift, the player sees it in the lobby first, once.</summary>
    [Theory, InlineData(20, false), InlineData(23, true)]
    public void Three_stars_fly_in_and_the_next_level_waits_soon_after(int starsBefore, bool isNewGift)
    {
        using var game = new WholeGame { Cleared = 14 }.Open();
        game.Rest();
        pass.AddProgress(starsBefore - pass.TotalProgress);
        pass.Unseen = 0;
        _ = pass.UpdateNewStep();
        game.Enter(14);
        game.Win();
        game.Until(() => game.Find("Next") != null);
        var stars = pass.TotalProgress;
        game.Press("Next");
        if (isNewGift)
        {
            // The new gift is counted when the stars arrive, not before.
            game.UntilAt(nameof(PremiumPassGainStarPopup));
            Assert.Equal($"{pass.Waiting - 1}", Gifts());
            game.Rest();
            Assert.Equal($"{pass.Waiting}", Gifts());
            game.Press("PlayLevel");
        }
        Assert.InRange(game.Until(static () => IsAt("ReadyPopup")), 1, 2 * Clock.TicksPerSecond);
        Assert.Equal((stars, 0), (pass.TotalProgress, pass.Unseen));
        Assert.Empty(game.Errors);

        string Gifts() => game.Find("PassStatus")!.Parent!.GetAllInChildren<NoticeDot>().Single().Text;
    }

    /// <summary>In the lobby the pass stands where "Next" was a moment ago.</summary>
    [Fact]
    public void Who_presses_next_twice_comes_to_the_next_level_all_the_same()
    {
        using var game = new WholeGame { Cleared = 14 }.Open();
        game.Rest();
        pass.AddProgress(20 - pass.TotalProgress);
        pass.Unseen = 0;
        _ = pass.UpdateNewStep();
        game.Enter(14);
        game.Win();
        game.Until(() => game.Find("Next") != null);
        game.Press("Next");
        game.Until(static () => PageManager.CurrentPage is LevelPage && !PageManager.IsChanging);
        var place = game.Find("PassStatus")!.Bounds.Center;
        game.Until(() =>
        {
            foreach (var kind in (InputKind[])[InputKind.PointerMove, InputKind.PointerDown, InputKind.PointerUp])
                Input.Current.Report(new InputEvent(kind, place, Button: 1));
            Assert.IsNotType<PremiumPassProgressPopup>(PopupManager.CurrentPopup);
            return IsAt("ReadyPopup");
        });
        game.SendAway();
        game.Until(NoPopup);
        game.Press("PassStatus");
        game.UntilAt(nameof(PremiumPassProgressPopup));
    }

    [Fact]
    public void Fifty_openings_of_the_track_leave_as_much_as_the_first()
    {
        using var game = new WholeGame { Cleared = 12 }.Open();
        game.Rest();
        int Visit()
        {
            game.Press("PassStatus");
            game.Until(static () => IsAt(nameof(PremiumPassProgressPopup)) && !ScreenMultiLock.IsLock);
            game.Scroll(-100);
            game.Press("Close");
            game.Until(NoPopup);
            return game.World.Root.GetAllInChildren<SceneObject>(inactiveToo: true).Count;
        }
        Visit();
        var first = Visit();
        for (var i = 0; i < 48; i++) Visit();
        Assert.Equal(first, Visit());
    }

    /// <summary>Another save has come from the account while the player rests in the lobby.</summary>
    [Fact]
    public void A_pass_that_nobody_has_opened_yet_opens_at_a_press()
    {
        using var game = new WholeGame { Cleared = 12 }.Open();
        game.Rest();
        DataManager.Config.Set("PREMIUM_PASS_STATE" + PremiumPassManager.CurrentSeason, 0);
        game.Press("PassStatus");
        game.Until(static () => pass.IsOpen() && PopupManager.CurrentPopup is PremiumPassProgressPopup);
    }

    /// <summary>The player is at level 11, and opens the events before the lobby has greeted them.</summary>
    [Fact]
    public void Who_finds_the_pass_in_the_events_before_it_has_greeted_him_is_led_to_it()
    {
        using var game = new WholeGame { Cleared = 9 }.Open();
        game.Rest();
        game.Enter(10);
        game.Win();
        foreach (var button in new[] { "Close", "Events" }) game.Press(button);
        game.Tick(60);
        Assert.False(pass.IsOpen());
        game.Press(nameof(PremiumPassBanner));
        game.Until(static () => PopupManager.GetOpenedPopups.Any(static p => p is PremiumPassProgressPopup));
    }

    /// <summary>A click on a box's picture shows its content for a moment. The box is still there to be taken.</summary>
    [Fact]
    public void A_box_tells_what_it_holds()
    {
        using var game = new WholeGame { Cleared = 12 }.Open();
        game.Rest();
        pass.AddProgress(20);
        game.Press("PassStatus");
        game.Until(() => !ScreenMultiLock.IsLock && game.Find("ClaimFree5") != null);
        string Shown() => string.Join(' ', game.World.Root.GetAllInChildren<RewardBubble>()
            .Where(static b => b.Object.IsActive)
            .SelectMany(static b => b.counts)
            .Where(static c => c.IsActive)
            .Select(static c => c.Text));
        var boxes = game.Find("ClaimFree5")!.Parent!.Parent!.GetAllInChildren<PremiumPassRewardView>();
        foreach (var (box, content) in boxes.Zip(["1 1", "30M 30M 1"]))
        {
            var picture = box.Bounds.Center - new Vector2(box.Width / 4, 0);
            foreach (var kind in (InputKind[])[InputKind.PointerMove, InputKind.PointerDown, InputKind.PointerUp])
                Input.Current.Report(new(kind, picture, Button: 1));
            game.Tick(20);
            Assert.Equal(content, Shown());
        }
        game.Tick(90);
        Assert.Equal("", Shown());
        Assert.NotNull(game.Find("ClaimFree5"));
    }

    /// <summary>The gift's button appears only after the new step was presented, so no popup covers it right away.</summary>
    [Fact]
    public void A_new_gift_can_be_taken_when_it_has_been_presented()
    {
        using var game = new WholeGame { Cleared = 12 }.Open();
        game.Rest();
        pass.AddProgress(20);
        game.Press("PassStatus");
        Button? Gift() => game.Find($"ClaimFree{pass.CurrentStep}");
        game.Until(() =>
        {
            Assert.Null(Gift());
            return PopupManager.CurrentPopup is PremiumPassUnlockPopup;
        });
        game.Until(() => Gift() != null);
        Assert.IsType<PremiumPassProgressPopup>(PopupManager.CurrentPopup);
    }

    /// <summary>The end is also told to a player who looks at the pass's track, or is about to open it.</summary>
    [Theory]
    [InlineData("Home", false)]
    [InlineData("PremiumPassBanner", false)]
    [InlineData("PremiumPassBanner", true)]
    public void A_season_that_ends_while_the_player_is_at_another_tab_is_told_at_home(string pressed, bool isOpen)
    {
        using var game = new WholeGame { Cleared = 12 }.Open();
        game.Rest();
        pass.AddProgress(20);
        game.Press("Events");
        if (isOpen)
        {
            game.Press(pressed);
            game.Until(static () => IsAt(nameof(PremiumPassProgressPopup)) && !ScreenMultiLock.IsLock);
        }
        game.Later(pass.Left + TimeSpan.FromSeconds(5));
        if (!isOpen)
        {
            game.Tick(300);
            Assert.Equal((true, null), (pass.IsOver, PopupManager.CurrentPopup));
            game.Press(pressed);
        }
        game.UntilAt(nameof(PremiumPassSeasonIsOverPopup));
    }

    /// <summary>The player only passes through the shop on the way to the rankings.</summary>
    [Fact]
    public void Who_leaves_the_shop_is_reminded_of_the_daily_gift_at_home()
    {
        using var game = new WholeGame { Cleared = 12 }.Open();
        game.Rest();
        foreach (var tab in new[] { "Shop", "Ranks" }) game.Press(tab);
        game.Tick(60);
        Assert.Null(PopupManager.CurrentPopup);
        game.Press("Home");
        // The reminder waits until the mouse button is released.
        Input.Current.Report(new(InputKind.PointerDown, Camera.Stage / 2, Button: 1));
        game.Tick(120);
        Assert.Null(PopupManager.CurrentPopup);
        Input.Current.Report(new(InputKind.PointerUp, Camera.Stage / 2, Button: 1));
        game.UntilAt(nameof(DailyRewardBoxPopup));
    }

    /// <summary>No reminder comes, even while the bought coins still fly.</summary>
    [Fact]
    public void Who_has_bought_something_is_reminded_of_no_gift()
    {
        using var game = new WholeGame { Cleared = 12 }.Open();
        game.Rest();
        foreach (var button in new[] { "Shop", "70coins", "Buy", "Home" }) game.Press(button);
        game.Tick(120);
        Assert.Null(PopupManager.CurrentPopup);
    }

    /// <summary>The tab has a dot before anybody has opened it, and a banner that is still closed answers a click.</summary>
    [Fact]
    public void The_events_tab_calls_the_player_and_tells_when_a_banner_opens()
    {
        using var game = new WholeGame { Cleared = 5 }.Open();
        game.Rest();
        Assert.True(World.Current.Root.GetAllInChildren<NoticeDot>().Exists(static d => d.IsActive && d.Parent?.Parent?.Name == "Events"));
        Assert.Contains("Unlock at level 11", Texts);
        game.Press("Events");
        game.Tick(40);
        // Each press shows the message anew, in place of the last one.
        for (var press = 0; press < 2; press++)
        {
            game.Press(nameof(PremiumPassBanner));
            Assert.Single(Texts, "Open at level 11");
            game.Tick(30);
        }
        for (var i = 0; i < 3; i++) RewardVideoAds.AddDailyFreeCoinCount();
        game.Press(nameof(DailyGiftBanner));
        Assert.Contains("Please try again tomorrow", Texts);
    }
}

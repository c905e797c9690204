using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Tests.Events.Season;

public sealed class SeasonTests : SeasonGame
{
    static PremiumPassManager pass => PremiumPassManager.Instance;

    // ---- Seasons ----

    /// A clock face in the player's own zone, and what the pass makes of it.
    [Theory]
    [InlineData("Asia/Tokyo", "de-DE")]
    [InlineData("America/New_York", "th-TH")]
    public void Seasons_turn_on_time_and_nobody_loses_one_to_his_clock(string zone, string language)
    {
        var before = System.Globalization.CultureInfo.CurrentCulture;
        System.Globalization.CultureInfo.CurrentCulture = new(language);
        try
        {
            using var world = Open("player", false);
            world.Run(() => world.Clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById(zone));
            foreach (var (time, season) in new[]
            {
                ("2026-01-12 07:59:50", 113), ("2026-01-12 08:00:00", 114), ("2026-03-09 07:59:50", 117), ("2026-03-09 08:00:00", 118),
                // A flight west, some hours after the turn, and back home.
                ("2026-03-08 20:00:00", 118), ("2026-03-09 09:00:00", 118), ("2027-01-01 00:00:00", 139),
                // A clock that was far ahead is put right.
                ("2026-03-10 09:00:00", 118),
            })
            {
                world.Run(() =>
                {
                    var face = DateTime.Parse(time, System.Globalization.CultureInfo.InvariantCulture);
                    world.Clock.Shift += new DateTimeOffset(face, world.Clock.Zone.GetUtcOffset(face)) - world.Clock.Now;
                });
                // The trusted clock notices and asks anew.
                world.Tick(30);
                world.Run(static () => pass.Init());
                Assert.Equal((time, season), (time, world.Run(static () => PremiumPassManager.CurrentSeason)));
                Assert.InRange(world.Run(static () => pass.Left).TotalDays, 0, 14.6);
            }
        }
        finally { System.Globalization.CultureInfo.CurrentCulture = before; }
    }

    [Fact]
    public void A_machine_that_lives_before_its_game_was_made_turns_nothing()
    {
        using (var right = Open("player", false)) right.Run(static () => pass.Open());
        using var world = Open("player", false, built: new(2030, 1, 1));
        world.Run(static () =>
        {
            World.Current.Clock.Shift = TimeSpan.FromDays(100);
            pass.Init();
        });
        world.Tick(400);
        world.Run(static () => pass.Init());
        Assert.Equal((113, true), world.Run(static () => (PremiumPassManager.CurrentSeason, pass.IsOpen())));
    }

    /// The game was left open, with its track or its store on the screen.
    [Fact]
    public void A_ticket_that_is_bought_after_a_seasons_end_is_the_new_ones()
    {
        using var world = Open("player", false);
        var card = world.Run(static () => Templates.Make(nameof(StoreTicketItem))!);
        world.Run(() =>
        {
            pass.Open();
            world.Add(card);
        });
        world.Tick(2);
        Assert.Contains(card.GetAllInChildren<Label>(), static l => l.Text == "Season 113");
        world.Run(static () => World.Current.Clock.Shift += TimeSpan.FromDays(14));
        world.Tick(30);
        Assert.Contains(card.GetAllInChildren<Label>(), static l => l.Text == "Season 114");
        var isOutdated = false;
        card.Require<StoreTicketItem>().OnOutdated = () => isOutdated = true;
        world.Run(static () =>
        {
            pass.BuyPremium();
            Assert.True(pass.IsOver);
            pass.Init();
            Assert.Equal(
                (114, true, false, "ready_rainbow"),
                (PremiumPassManager.CurrentSeason, pass.IsPremium, pass.IsOver, pass.PreviousRewards.Single().Key));
        });
        world.Tick();
        Assert.True(isOutdated);
    }

    [Fact]
    public void What_a_season_leaves_is_kept_with_the_tickets_gifts_and_the_last_one()
    {
        using var world = Open("player", false);
        world.Run(static () =>
        {
            pass.Open();
            pass.BuyPremium();
            pass.AddProgress(300);
            Assert.True(pass.UpdateNewStep());
            Assert.False(pass.UpdateNewStep());
            foreach (var step in Enumerable.Range(0, 30))
            {
                Assert.NotNull(pass.ClaimFree(step));
                Assert.Null(pass.ClaimFree(step));
                if (step != 4) pass.ClaimPremium(step);
            }
            // 10 and more coins of the free boxes, and those of the ticket's.
            Assert.Equal(10 + 10 + 10 + 20 + 60 + 60 + 70 + 80 + 90 + 120, Wallet.GetItemCount("coin"));
            World.Current.Clock.Shift += TimeSpan.FromDays(14);
        });
        world.Tick(30);
        world.Run(static () =>
        {
            pass.Init();
            Assert.Equal((114, false, PremiumPassState.NONE), (PremiumPassManager.CurrentSeason, pass.IsPremium, pass.GetState()));
            Assert.Equal(
                ["coin 200", "ready_bombbreaker 1030", "ready_linebreaker 1030", "hammer 2", "ready_rainbow 1"],
                pass.LeftRewards.Select(static r => $"{r.id} {r.count}"));
            // Nobody has opened this one: its first gift is his all the same, on top of what still waits.
            World.Current.Clock.Shift += TimeSpan.FromDays(14);
        });
        world.Tick(30);
        world.Run(static () =>
        {
            pass.Init();
            Assert.Equal(2, pass.PreviousRewards["ready_rainbow"]);
            var coins = Wallet.GetItemCount("coin");
            pass.TakePreviousRewards();
            pass.TakePreviousRewards();
            Assert.Equal((coins + 200, 0), (Wallet.GetItemCount("coin"), pass.PreviousRewards.Count));
        });
        Assert.Empty(errors);
    }

    /// A start or two with the year's wrong month.
    [Theory, InlineData(60), InlineData(-60)]
    public void A_season_that_a_wrong_clock_has_ended_goes_on_with_its_stars_and_gives_nothing_twice(int days)
    {
        using var world = Open("player", false);
        void Travel(int days)
        {
            world.Run(() => World.Current.Clock.Shift += TimeSpan.FromDays(days));
            world.Tick(30);
            world.Run(static () => pass.Init());
        }
        Travel(100);
        world.Run(static () =>
        {
            pass.Open();
            pass.BuyPremium();
            pass.AddProgress(40);
            Assert.True(pass.ClaimFree(0) != null && pass.ClaimPremium(2) != null);
        });
        Travel(days);
        Assert.Equal(1, world.Run(static () => pass.TotalProgress));
        world.Run(static () => pass.TakePreviousRewards());
        Travel(-days);
        Assert.Equal((41, true, true, 0), world.Run(static () => (pass.TotalProgress, pass.IsOpen(), pass.IsPremium, pass.Waiting)));
    }

    [Fact]
    public void The_pass_is_over_with_its_very_last_gift()
    {
        using var world = Open("player", false);
        world.Run(static () =>
        {
            pass.Open();
            pass.AddProgress(300);
            pass.BuyPremium();
            foreach (var step in Enumerable.Range(0, 30)) Assert.True(pass.ClaimFree(step) != null && pass.ClaimPremium(step) != null);
            Assert.Equal((1, PremiumPassState.OPEN), (pass.Waiting, pass.GetState()));
            Assert.NotNull(pass.ClaimPremium(PremiumPassManager.LastRewardStep));
            Assert.Equal((0, PremiumPassState.DONE), (pass.Waiting, pass.GetState()));
        });
    }

    // ---- Whenever the game ends ----

    /// Everything that the pass gives or takes, and the level's own stars.
    static string Owned(World world) => world.Run(static () => string.Join(' ', Goods.All.Select(static g => Wallet.GetItemCount(g.Id)))
        + $" {Goods.Ready.Count(static id => Preferences.HasKey("Infinite" + id))} {PremiumPassManager.CurrentSeason} {pass.GetState()} {pass.TotalProgress} {pass.IsPremium} {pass.Waiting} {string.Join(',', pass.PreviousRewards)}"
        + $" {DataManager.BaseTheme.levels.Sum(static l => l.record.Grade)}");

    [Fact]
    public void Stars_gifts_and_the_ticket_are_there_once_or_not_at_all_whenever_the_game_ends()
    {
        using var world = InLobby(12);
        Func<World, string>? settle = null;
        Assert.True(world.Run(static () => pass.IsOpen()));
        Watch(() => Win(world, 12), () => Resting(world));
        world.Run(static () => Preferences.Together(static () => pass.AddProgress(14)));
        Press(world, "PassStatus");
        Until(world, static () => !ScreenMultiLock.IsLock && PopupManager.CurrentPopup is PremiumPassProgressPopup);
        world.Tick(400);
        world.Run(static () => World.Current.Root.GetAllInChildren<ScrollView>().Last(static s => s.Name == "Track").Offset = default);
        Watch(() => Press(world, "ClaimFree1"), () => world.Tick(150));
        Watch(() => Press(world, "ClaimFree5"), () => Press(world, "Claim"), () => world.Tick(150));
        Press(world, "BuyTicket");
        Press(world, "BuyPass");
        Watch(() => Press(world, "Buy"), () => world.Tick(700));
        Watch(() => Press(world, "ClaimPremium1"), () => world.Tick(150));
        Resting(world);
        world.Run(static () => pass.AddProgress(300));
        Press(world, "PassStatus");
        Until(world,
            static () => !ScreenMultiLock.IsLock && PopupManager.CurrentPopup is PremiumPassProgressPopup && !PopupManager.IsChanging);
        world.Run(static () => World.Current.Root.GetAllInChildren<ScrollView>().Last(static s => s.Name == "Track") is var track
            ? track.Offset = track.MaxOffset
            : default);
        Watch(() => Press(world, "ClaimLast"), () => Press(world, "Claim"), () => world.Tick(150));
        Resting(world);
        // The season turns before his eyes, and he takes what it left.
        static string Things() => string.Join(' ', Goods.All.Select(static g => Wallet.GetItemCount(g.Id)));
        settle = static later =>
        {
            later.Run(static () => World.Current.Clock.Shift = TimeSpan.FromDays(14));
            later.Tick(30);
            return later.Run(static () =>
            {
                pass.Init();
                pass.TakePreviousRewards();
                return Things();
            });
        };
        Watch(
            () => world.Run(static () => World.Current.Clock.Shift += TimeSpan.FromDays(14)), () => Press(world, "Collect"),
            () => world.Tick(200));
        // The next ticket is sold to him in a level, with moves.
        settle = null;
        Resting(world);
        world.Run(static () =>
        {
            DataManager.Config.Set("OneTimeFreeContinue", false);
            PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[12]));
        });
        Until(world, static () => !PageManager.IsChanging && GorvUtils.GM is { IsPlayersTurn: true, State: GORV_GAMESTATE.PLAY });
        world.Run(static () =>
        {
            // The ticket is the first or the second offer.
            Preferences.SetInt("TierBundleBannerIndexKey", UserTierInfo.Instance.GetUserTier() == USER_TIER.ROOKIE ? -1 : 0);
            Preferences.SetString("PrevUserTierKey", UserTierInfo.Instance.GetUserTier().ToString());
            GorvUtils.GM.EndGame(GAMEOVER_REASON.MOVE, false, 0);
        });
        Press(world, "BuyBanner");
        Press(world, "BuyPass");
        Watch(() => Press(world, "Buy"), () => Until(world, static () => PopupManager.CurrentPopup == null && !PopupManager.IsChanging));
        Assert.Equal((true, 7), world.Run(static () => (pass.IsPremium, GorvUtils.GM.ExtraMoves)));
        Assert.Empty(errors);

        void Watch(params Action[] steps) => base.Watch(world, Owned, settle == null ? null : (settle, Things), steps);
    }

    // ---- What the player sees ----

    /// A new gift shows itself in between.
    [Theory, InlineData(20, 2), InlineData(23, 3)]
    public void Three_stars_fly_in_and_the_next_level_waits_soon_after(int starsBefore, double seconds)
    {
        using var world = InLobby(14);
        world.Run(() => pass.AddProgress(starsBefore - pass.TotalProgress));
        world.Run(static () => pass.Unseen = 0);
        world.Run(static () => _ = pass.UpdateNewStep());
        Win(world, 14);
        Until(world, () => Find(world, "Next") != null);
        var stars = world.Run(static () => pass.TotalProgress);
        Press(world, "Next");
        Assert.InRange(
            Until(world, static () => PopupManager.CurrentPopup?.GetName() == "ReadyPopup" && !PopupManager.IsChanging), 1,
            seconds * Clock.TicksPerSecond);
        Assert.Equal((stars, 0), world.Run(static () => (pass.TotalProgress, pass.Unseen)));
        Assert.Empty(errors);
    }

    [Fact]
    public void Fifty_openings_of_the_track_leave_as_much_as_the_first()
    {
        using var world = InLobby(12);
        int Visit()
        {
            Press(world, "PassStatus");
            Until(world,
                static () => PopupManager.CurrentPopup is PremiumPassProgressPopup && !ScreenMultiLock.IsLock && !PopupManager.IsChanging);
            world.Run(static () => World.Current.Root.GetAllInChildren<ScrollView>().Last(static s => s.Name == "Track")
                .ScrollTo(new(0, 9000)));
            world.Tick(25);
            Press(world, "Close");
            Until(world, static () => PopupManager.CurrentPopup == null && !PopupManager.IsChanging);
            return world.Run(() => world.Root.GetAllInChildren<SceneObject>(inactiveToo: true).Count);
        }
        Visit();
        var first = Visit();
        for (var i = 0; i < 48; i++) Visit();
        Assert.Equal(first, Visit());
    }

    /// Another save has come from the account while the player rests in the lobby.
    [Fact]
    public void A_pass_that_nobody_has_opened_yet_opens_at_a_press()
    {
        using var world = InLobby(12);
        world.Run(static () => DataManager.Config.Set("PREMIUM_PASS_STATE" + PremiumPassManager.CurrentSeason, 0));
        Press(world, "PassStatus");
        Until(world, static () => pass.IsOpen() && PopupManager.CurrentPopup is PremiumPassProgressPopup);
    }

    /// What can be pressed isn't covered the moment after.
    [Fact]
    public void A_new_gift_can_be_taken_when_it_has_been_presented()
    {
        using var world = InLobby(12);
        world.Run(static () => pass.AddProgress(20));
        Press(world, "PassStatus");
        Until(world, static () => PopupManager.CurrentPopup is PremiumPassUnlockPopup,
            () => Assert.Null(Find(world, $"ClaimFree{world.Run(static () => pass.CurrentStep)}")));
        Until(world, () => Find(world, $"ClaimFree{world.Run(static () => pass.CurrentStep)}") != null);
        Assert.IsType<PremiumPassProgressPopup>(world.Run(static () => PopupManager.CurrentPopup));
    }

    /// He came for the rankings.
    [Fact]
    public void Who_leaves_the_shop_is_reminded_of_the_daily_gift_at_home()
    {
        using var world = InLobby(12);
        foreach (var tab in new[] { "Shop", "Ranks" }) Press(world, tab);
        world.Tick(60);
        Assert.Null(world.Run(static () => PopupManager.CurrentPopup));
        Press(world, "Home");
        Until(world, static () => PopupManager.CurrentPopup is DailyRewardBoxPopup);
    }

    /// The tab's dot is there before anybody has opened it, and a closed banner answers.
    [Fact]
    public void The_events_tab_calls_the_player_and_tells_when_a_banner_opens()
    {
        using var world = InLobby(5);
        Assert.True(world.Run(static () => World.Current.Root.GetAllInChildren<NoticeDot>()
            .Exists(static d => d.IsActive && d.Parent?.Parent?.Name == "Events")));
        IEnumerable<string> Texts() =>
            world.Run(static () => World.Current.Root.GetAllInChildren<Label>().Where(static l => l.IsActive).Select(static l => l.Text));
        Assert.Contains("Unlock at level 11", Texts());
        Press(world, "Events");
        world.Tick(40);
        Press(world, nameof(PremiumPassBanner));
        Assert.Contains("Open at level 11", Texts());
        for (var i = 0; i < 3; i++) world.Run(RewardVideoAds.AddDailyFreeCoinCount);
        Press(world, nameof(DailyGiftBanner));
        Assert.Contains("Please try again tomorrow", Texts());
    }
}

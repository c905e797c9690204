/*
 * Checks the lobby: its badges, its tabs, its list of episodes and the way from a won level to the
 * next. Some tests build single parts in the bare world that the constructor prepares, and let
 * their listeners write into the shared list of calls, whose order is then compared. The others
 * open a whole game with a number of cleared levels, let it come to rest in the lobby, and then
 * press buttons and wait for pages or popups.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Monetization.Offers;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests.Lobby;

public sealed class LobbyTests : IDisposable
{
    /// <summary>
    /// The test framework makes a new instance for each test, so the world and the list of calls
    /// always begin fresh.
    /// </summary>
    readonly World world = new();
    readonly List<string> calls = [];

    public LobbyTests() => world.Run(Startup.Prepare);
    public void Dispose() => world.Dispose();

    /// <summary>
    /// The count steers the badge: below zero the update throws, 0 hides it, 1 shows it without a
    /// notice, and 2 shows it with the notice "2".
    /// </summary>
    sealed class Offer(int count) : BadgeHandler("img_RedChest_small", "Gift")
    {
        public int Count { get; set; } = count;
        protected override void OnClickBadge() => throw new InvalidOperationException("on purpose");
        public override void UpdateActivation()
        {
            if (Count < 0) throw new InvalidOperationException("on purpose");
            IsShown = Count > 0;
            Notice = Count > 1 ? Count.ToString() : null;
        }
    }

    sealed class Tab(CoreFlowPageType type, List<string> calls) : Component, ICoreFlowPage
    {
        public CoreFlowPageType PageType => type;
        public void Init(CoreFlowPages pages) { }
        public void OnEnter() => calls.Add($"{type} in");
        public void OnExit() => calls.Add($"{type} out");
    }

    [Fact]
    public void Three_badges_a_side_are_seen_and_one_without_an_offer_or_with_a_fault_makes_room()
    {
        world.Run(() =>
        {
            Offer[] offers = [new(1), new(0), new(2), new(-1), new(1), new(1)];
            world.Add(new Canvas { Children = [MainFlowPage.Make(offers, [new Offer(1)], new PremiumPassStatus()).Into(out var page)] });
            var badges = page.Require<MainFlowPage>().badgeController;
            badges.UpdateBadge();
            // Of the counts 1, 0, 2, -1, 1, 1 the first, third and fifth are shown. The sixth has
            // an offer too, but the three places are taken.
            Assert.Equal([true, false, true, false, true, false], offers.Select(static o => o.Object.Active));
            // The third offer stands in the second place now. The next step swaps which of the
            // first two has an offer, so one badge still stands before it and its height must not
            // change.
            var second = offers[2].Object.WorldPosition.Y;
            (offers[0].Count, offers[1].Count) = (0, 1);
            badges.UpdateBadge();
            Assert.Equal(second, offers[2].Object.WorldPosition.Y);
            // Now nothing stands before the third offer. It moves up to the first place, and the
            // sixth gets the place that becomes free at the end.
            offers[1].Count = 0;
            badges.UpdateBadge();
            world.Tick(20);
            Assert.True(offers[2].Object.WorldPosition.Y > second && offers[5].Object.Active);
        });
    }

    /// <summary>"Next" and "Play" come one after the other in the same place, and an offer may come between.</summary>
    [Fact]
    public void Nothing_is_sold_where_players_press_by_habit() => world.Run(() =>
    {
        Box Place(string screen, string button)
        {
            var made = Templates.Make(screen)!;
            world.Add(made);
            return made.GetAllInChildren<Button>().First(b => b.Name == button).Bounds;
        }
        // Each of the two price buttons is held against each of the two habitual ones. The lower
        // edge of the price must not lie below the top of the other.
        foreach (var price in new[] { Place(nameof(PackagePromotionPopup), "BuyOffer"), Place(nameof(PiggyPopup), "BuyBank") })
            foreach (var habit in new[] { Place(nameof(ClearPopup), "Next"), Place(nameof(ReadyPopup), "Play") })
                Assert.True(price.Y >= habit.Top, $"{price} lies on {habit}");
    });

    [Fact]
    public void Each_lobby_visit_begins_at_home_and_tabs_follow_in_their_places()
    {
        world.Run(() =>
        {
            LobbyTab Make(CoreFlowPageType type) =>
                new("tab-home", type.ToString(), () => new Element { Stretch = true }.With(new Tab(type, calls)));
            world.Add(new Canvas { Children =
            [
                CoreFlowPages.Make([Make(CoreFlowPageType.Store), Make(CoreFlowPageType.Main), Make(CoreFlowPageType.Team)], out var pages),
            ] });
            // Init enters the Main tab, though Store comes first in the row.
            pages.Init();
            pages.OnClickTab(CoreFlowPageType.Team);
            // A second click on the open tab and a click on Events, which has no tab here, must
            // leave no trace in the calls.
            pages.OnClickTab(CoreFlowPageType.Team);
            pages.OnClickTab(CoreFlowPageType.Events);
            // The first button in the tree belongs to the Store tab, because the tabs were made in
            // that order.
            world.Root.GetAllInChildren<Button>().First().Click();
            // Setting None leaves Store without a call of OnExit, which is why "Store in" is
            // followed directly by "Main in" when Init runs again.
            pages.Current = CoreFlowPageType.None;
            pages.Init();
        });
        Assert.Equal("Main in, Main out, Team in, Team out, Store in, Main in", string.Join(", ", calls));
    }

    /// <summary>The lobby's tabs take no clicks while it greets a player on the way to the next level. The bar above them does.</summary>
    [Fact]
    public void Whoever_wants_coins_on_his_way_to_the_next_level_finds_home_from_the_shop()
    {
        using var game = new WholeGame { Cleared = 20 }.Open();
        game.Rest();
        ((Element)LevelPage.coreFlowPage!.Object).IsInteractable = false;
        game.Press("Plus");
        game.Until(static () => LevelPage.coreFlowPage!.Current == CoreFlowPageType.Store);
        game.Press("Home");
        game.Until(static () => LevelPage.coreFlowPage!.Current == CoreFlowPageType.Main);
    }

    /// <summary>An episode that the player hasn't reached stays closed.</summary>
    [Fact]
    public void One_episode_at_a_time_shows_its_levels()
    {
        using var game = new WholeGame { Cleared = 65 }.Open();
        game.Rest();
        game.Press("Package");
        game.UntilAt(nameof(PackagePopup));
        // Names the episodes that have level items below them. The result is empty if all are
        // closed.
        string Open() => string.Join(' ', game.World.Root.GetAllInChildren<EpisodeItem>()
            .Where(static e => e.Object.GetInChildren<LevelItem>() != null)
            .Select(static e => e.Object.Name));
        Assert.Equal("Episode_4", Open());
        // The second press on 4 would prove nothing without the first: 4 closes itself, 5 stays
        // closed, 4 opens again, and 3 opens and closes 4.
        foreach (var (pressed, open) in new[] { (4, ""), (5, ""), (4, "Episode_4"), (3, "Episode_3") })
        {
            if (pressed == 3) game.Scroll(2);
            game.Press($"Episode_{pressed}/");
            game.Tick(30);
            Assert.Equal(open, Open());
        }
    }

    /// <summary>Glint stands behind the tabs. If the page is left in the middle of a jump, Glint has landed when it comes back.</summary>
    [Fact]
    public void Glint_is_glad_of_a_click_in_the_lobby_and_stands_in_his_place_when_one_comes_back()
    {
        using var game = new WholeGame { Cleared = 12 }.Open();
        game.Rest();
        var host = World.Current.Root.GetInChildren<LevelPage>()!.host;
        var body = host.Children[0];
        var home = body.Position;
        // The click is sent as three raw input events at the middle of the host, since no button
        // is pressed here by name.
        foreach (var kind in (InputKind[])[InputKind.PointerMove, InputKind.PointerDown, InputKind.PointerUp])
            Input.Current.Report(new(kind, host.Bounds.Center, Button: 1));
        // After 14 ticks the body is still in the air. Entering a level at this point leaves the
        // page in the middle of the jump.
        game.Tick(14);
        Assert.True(body.Position.Y > home.Y);
        game.Enter(1);
        game.GiveUp();
        Assert.Equal(home, body.Position);
    }

    /// <summary>One of the greetings asks a service first, which takes a while.</summary>
    [Fact]
    public void Whoever_waits_in_the_lobby_for_the_next_level_can_look_round_there()
    {
        using var game = new WholeGame { Cleared = 17 }.Open();
        game.Rest();
        game.Run(static () =>
        {
            // This task never completes, so the lobby keeps waiting for as long as the test needs
            // it to.
            ReadyPopup.BeforeNext = static _ => new TaskCompletionSource().Task;
            PageManager.Change(nameof(LevelPage), new LevelPage.Parameter(1, DataManager.BaseTheme.levels[16], true));
        });
        game.Tick(150);
        game.Press("Shop");
        game.Until(static () => LevelPage.coreFlowPage!.Current == CoreFlowPageType.Store);
    }

    /// <summary>
    /// Has nothing to do when the lobby opens, but asks to come before the next level once level 6
    /// is won, which forces a visit to the lobby.
    /// </summary>
    sealed class WordAfterLevelSix : IPopupFlow
    {
        public Task<FlowResult> OnLevelPageEnter() => Task.FromResult(FlowResult.WorkNothing);
        public bool ComesBeforeNext(LevelPage.Parameter won) => won.currentLevel.GlobalIndex == 6;
    }

    /// <summary>
    /// The first visit is the one at the start. Winning level 6 adds a second, while after level 7
    /// the next level is offered without one.
    /// </summary>
    [Theory, InlineData(6, 2), InlineData(7, 1)]
    public void The_next_level_comes_at_once_unless_somebody_in_the_lobby_has_a_word_before(int level, int visits)
    {
        using var game = new WholeGame { Cleared = 6 }.Open();
        game.Rest();
        World.Current.Root.GetInChildren<LevelPage>()!.AddPopupFlow(new WordAfterLevelSix());
        game.Enter(level);
        game.Win();
        game.Press("Next");
        game.UntilAt(nameof(ReadyPopup));
        Assert.Equal(visits, LevelPage.Visits);
    }

    [Fact]
    public void A_listener_that_fails_keeps_no_other_from_hearing_of_a_win()
    {
        world.Run(() =>
        {
            // The failing listener is added first. If the event were raised as a plain delegate,
            // its exception would keep the second listener from being called.
            LevelEvents.Won += static _ => throw new InvalidOperationException("on purpose");
            LevelEvents.Won += win => calls.Add($"won {win.levelNumber}");
            LevelEvents.TellWon(new ClearInfo { levelNumber = 7 });
        });
        Assert.Equal(["won 7"], calls);
    }
}

/*
 * Checks the seasonal jigsaw event: its calendar, its pictures and offers, the rules of the
 * puzzle, and how the board, the shop and the lobby behave around it. Tests of rules use Open,
 * which has no screens and starts the event manager by hand; the others open a game with 16 levels
 * cleared, let it come to rest and press buttons by name. Both kinds read their results from the
 * manager and the jigsaw content. Most dates lie around 1 April 2026, when Frost gives way to
 * Blossom.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Events.Season.Jigsaw;
using Glintmoor.Game.Monetization.Store;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Events.Season;

public sealed class SeasonEventTests
{
    /// <summary>
    /// Looked up anew at each use, as is the content below, so no test holds on to an instance from
    /// a game that was closed.
    /// </summary>
    static NewSeasonEventManager manager => NewSeasonEventManager.Instance;
    static JigsawContentManager content => JigsawContentManager.Instance;

    // The event without any screens.
    static WholeGame Open()
    {
        var game = new WholeGame { HasScreens = false }.Open();
        Begin();
        return game;
    }

    /// <summary>
    /// The task isn't awaited, and the tests without screens read the manager straight afterwards,
    /// so what they need must be ready when the call returns. IsWhole also takes this method as its
    /// first step.
    /// </summary>
    static void Begin() => _ = manager.InitAsync();

    // ---- The calendar ----

    [Theory]
    [InlineData("Asia/Tokyo", "de-DE")]
    [InlineData("America/New_York", "th-TH")]
    public void Events_turn_at_the_players_midnight_and_keep_what_he_has(string zone, string language)
    {
        var before = CultureInfo.CurrentCulture;
        // Under th-TH the year 2026 is written 2569, so a season name or a saved key built with
        // the current culture would miss the expected ones.
        CultureInfo.CurrentCulture = new(language);
        try
        {
            using var game = Open();
            game.World.Clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById(zone);
            // The last column is the currency after this row's increase of 30. A season seen for
            // the first time shows 30 and one seen before shows 60, which proves that seasons keep
            // separate balances. The final row returns to the 30 that Frost got in the first row
            // and makes it 60.
            foreach (var (time, season, currency) in new[]
            {
                ("2026-03-31 23:59:50", "2026_Frost", 30), ("2026-04-01 00:00:00", "2026_Blossom", 30),
                ("2026-06-30 23:59:50", "2026_Blossom", 60), ("2026-07-01 00:00:00", "2026_Harvest", 30),
                ("2026-10-01 00:00:00", "2026_Lantern", 30),
                // In 2026 this event still lasts until the year's end. A separate one for December comes only in 2027.
                ("2026-12-30 23:59:50", "2026_Lantern", 60), ("2026-12-31 00:00:00", "", 0), ("2027-01-01 00:00:00", "2027_Frost", 30),
                ("2027-11-30 23:59:50", "2027_Lantern", 30), ("2027-12-01 00:00:00", "2027_Yule", 30),
                // A clock that was ahead is put right: last year's event is as it was.
                ("2026-03-01 12:00:00", "2026_Frost", 60),
            })
            {
                // The invariant culture is needed because the test has just changed the current
                // one, whose calendar may read the year differently.
                game.SetClock(DateTime.Parse(time, CultureInfo.InvariantCulture));
                manager.CheckSeasonChangedAsync();
                if (manager.ExistSeasonEvent()) content.IncreaseCurrencyRuntime();
                // On 31 December 2026 no event runs, and the content is then left alone: the row
                // expects an empty name and 0.
                var (found, owned) = manager.ExistSeasonEvent() ? (manager.SeasonInfo, content.Currency) : ("", 0);
                Assert.Equal((time, season, currency), (time, found, owned));
                // July, August and September have 31 + 31 + 30 = 92 days, so the row at midnight
                // on 1 July may reach the upper bound exactly.
                if (season.Length > 0) Assert.InRange(manager.RemainTime.TotalDays, 0, 92);
            }
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    /// <summary>All events are checked today, also those that are still to come.</summary>
    [Fact]
    public void Every_event_has_all_its_pictures_its_board_and_its_offers()
    {
        using var game = Open();
        // Reflection collects the picture names, so a new constant is checked without a change
        // here. Each public field of Defines must be a string constant, or GetRawConstantValue or
        // the cast throws.
        string[] pictures = [.. typeof(Defines).GetFields().Select(static f => (string)f.GetRawConstantValue()!)];
        // Pins the number of names, since an empty list would let the picture check below pass for
        // nothing. It has to change when a constant is added or removed.
        Assert.Equal(22 + 5, pictures.Length);
        var events = SeasonEventScriptable.Load();
        Assert.Equal(["Frost", "Blossom", "Harvest", "Lantern", "Yule"], events.Select(static e => e.Name));
        foreach (var season in events)
        {
            var theme = new SeasonEventThemeController();
            theme.Init(season);
            // Missing pictures are listed as season/name and compared with an empty list, so a
            // failure says which ones to add.
            Assert.Equal([], pictures.Where(p => !theme.TryGetSprite(p, out _)).Select(p => $"{season.Name}/{p}"));
            Assert.True(Templates.Has($"Jigsaw/{season.Name}_Jigsaw"));
            Assert.Single(season.StoreItemArray, static i => i.type == SeasonStoreItem.Type.BUNDLE);
            var serial = season.StoreItemArray.Where(static i => i.type == SeasonStoreItem.Type.SERIAL);
            ShopItem[] chain = [.. serial.Select(SeasonEventIAPController.GetShopItem)];
            var worth = chain.Select(WorthForPrice).ToArray();
            Assert.Equal(3, chain.Length);
            // Sorting must change nothing: along the chain a later offer gives at least as much
            // worth for its price as the one before. Equal worth passes.
            Assert.Equal(worth.Order(), worth);
        }

        // Adds up count times worth over the rewards and divides by the price. Rewards worth 100
        // and 50 at a price of 2.00 give 75.
        static double WorthForPrice(ShopItem item)
        {
            var price = double.Parse(item.price, CultureInfo.InvariantCulture);
            return item.rewards.Sum(static r => r.count * Goods.Of(r.itemId).Worth) / price;
        }
    }

    // ---- The puzzle ----

    [Fact]
    public void Fifteen_pieces_open_three_chests_and_the_heart_comes_last()
    {
        using var game = Open();
        Assert.True(manager.IsFirstParticipation);
        // Piece 0 is the one that is due first, yet it is refused until StartContents has run.
        Assert.False(content.CompletePiece(0));
        content.StartContents();
        // Two increases of 30 pay for the whole picture: a piece costs three, so 60 − 15 × 3
        // leaves the 15 that is checked at the end.
        content.IncreaseCurrencyRuntime();
        content.IncreaseCurrencyRuntime();
        static int Things() => Goods.Boosters.Sum(Wallet.GetItemCount);
        var (coins, things) = (Coins, Things());
        for (var laid = 1; laid <= 15; laid++)
        {
            var next = content.CurrentTaskIndex;
            if (laid is 1 or 15) Assert.Equal(laid == 1 ? 0 : 7, next);
            // Only the piece that is due can be laid. Its neighbour is refused before, and the
            // same piece is refused a second time after; the remainder turns index 14 into
            // neighbour 0.
            Assert.False(content.CompletePiece((next + 1) % 15));
            Assert.True(content.CompletePiece(next));
            Assert.False(content.CompletePiece(next));
            // The count starts again at each chest: eight pieces are three past the chest at five,
            // and the next one needs five.
            if (laid == 8) Assert.Equal((3, 5), (content.CurrentCountForReward, content.TotalCountForNextReward));
            // The sums are running totals. The chests at 5, 10 and 15 pieces add 10, 20 and 30
            // coins, and between them nothing may change.
            Assert.Equal(laid switch { < 5 => 0, < 10 => 10, < 15 => 30, _ => 60 }, Coins - coins);
        }
        Assert.Equal((15, 7, -1, true), (content.Currency, Things() - things, content.CurrentTaskIndex, content.FinishEvent));
        Assert.Equal(Enumerable.Range(0, 15), content.FinishedJigsawIndexList.Order());
        // After the last chest the count stays at five of five instead of going back to zero.
        Assert.Equal((5, 5), (content.CurrentCountForReward, content.TotalCountForNextReward));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// One string holds all that must change together. The sum of the grades is in it so that a win
    /// saved without its currency, or the other way round, shows up as a mixed state.
    /// </summary>
    static string Owned() => string.Join(' ',
        Things,
        content.Currency,
        string.Join(',', content.FinishedJigsawIndexList),
        content.CurrentRewardIndex,
        manager.Store.BundlePurchased,
        manager.Store.CurrentPurchasableSerialIndex,
        DataManager.BaseTheme.levels.Sum(static l => l.record.Grade));

    [Fact]
    public void Currency_pieces_chests_and_bundles_are_there_once_or_not_at_all_whenever_the_game_ends()
    {
        using var game = new WholeGame { Cleared = 16 }.Open();
        game.Rest();
        Assert.False(manager.IsFirstParticipation);
        IsWhole(() =>
        {
            game.Enter(18);
            game.Win();
            game.Rest();
        });
        Assert.Equal(1, content.Currency);
        // The win gave 1, and this makes 31, enough for the five pieces below at three each.
        content.IncreaseCurrencyRuntime();
        game.Press(nameof(SeasonEventBadge));
        // Four pieces are laid outside the check, so that the one laid inside it is the fifth,
        // which brings a chest.
        for (var piece = 1; piece <= 4; piece++) Lay();
        IsWhole(() =>
        {
            Lay();
            game.Press("Claim");
            game.Tick(130);
        });
        game.Rest();
        game.Press(nameof(SeasonEventBundleBanner));
        game.Press("BuyOffer");
        game.Tick(2);
        // The question is only read here. Its Buy button is left for the checked step, so that the
        // whole purchase lies inside it.
        Assert.Contains(manager.SeasonEventName + " Bundle", Alert().Select(static l => l.Text));
        IsWhole(Buy);
        game.Rest();
        manager.OpenSerialBundlePopup(false);
        game.Press("seasonalserial1");
        IsWhole(Buy);
        Assert.Equal((true, 2), (manager.Store.BundlePurchased, manager.Store.CurrentPurchasableSerialIndex));
        Assert.Empty(game.Errors);

        void IsWhole(Action act) => game.IsWhole(Owned, act, first: Begin);

        IEnumerable<Label> Alert() => game.World.Root.Find("Alert")!.GetAllInChildren<Label>();

        // The ticks belong to the step: what the purchase still does after the press must fall
        // within the span that IsWhole looks at.
        void Buy()
        {
            game.Press("Buy");
            game.Tick(230);
        }

        void Lay()
        {
            game.Press("LayPiece");
            game.Tick(30);
        }
    }

    /// <summary>A player who closes the board before a chest has come finds it the next time. Its content was given once.</summary>
    [Fact]
    public void A_board_that_was_closed_too_early_shows_the_rest_later()
    {
        using var game = new WholeGame { Cleared = 16 }.Open();
        game.Rest();
        content.IncreaseCurrencyRuntime();
        // The pieces are laid in the content while no board is open, so the fifth has already paid
        // out its chest. The coins are read after that, and the later Claim must add none.
        for (var i = 0; i < 5; i++) content.CompletePiece(content.CurrentTaskIndex);
        var coins = Coins;
        game.Press(nameof(SeasonEventBadge));
        game.Press("Claim");
        game.UntilAt(nameof(JigsawContentEventPopup));
        game.Press("LayPiece");
        Assert.Equal((6, coins), (content.CompleteCount, Coins));
        game.Until(static () => !PopupManager.IsChanging);
        game.Tick(240);
        // Brings the count from six to nine, so that the next press lays the tenth piece and with
        // it the second chest. The 30 currency pays for just these ten.
        for (var i = 0; i < 3; i++) content.CompletePiece(content.CurrentTaskIndex);
        game.Tick(600);
        // If the player lays the piece that brings a chest, the chest opens even if they close the board at once.
        game.Press("LayPiece");
        game.Press("Close");
        game.Press("Claim");
        game.UntilAt(nameof(LevelPage));
        Assert.Empty(game.Errors);
    }

    /// <summary>The player may still lay the pieces that they have earned, but nothing of the event is offered any more.</summary>
    [Fact]
    public void A_board_that_stays_open_goes_after_its_event()
    {
        using var game = new WholeGame { Cleared = 16 }.Open();
        game.Rest();
        // Ten minutes before Frost ends, so that the board is opened while its event still runs.
        game.SetClock(new(2026, 3, 31, 23, 50, 0));
        game.Rest();
        game.Press(nameof(SeasonEventBadge));
        game.UntilAt(nameof(JigsawContentEventPopup));
        // While the trusted time isn't known, no event ends.
        ServerTime.Instance.State = ServerTimeState.Invalid;
        game.Tick(120);
        // Gives 60, more than the 45 that fifteen pieces cost, so the currency can't be what stops
        // the loop.
        for (var i = 0; i < 2; i++) content.IncreaseCurrencyRuntime();
        game.SetClock(new(2026, 4, 1, 0, 0, 1));
        game.Tick(120);
        static bool IsOpen() => PopupManager.GetOpenedPopups.OfType<JigsawContentEventPopup>().Any();
        var pieces = 0;
        // Runs until the board has gone by itself. A chest is claimed before another piece is
        // laid, and a round with neither only lets time pass.
        for (; IsOpen(); game.Tick(240))
            if (game.Find("Claim") != null) game.Press("Claim");
            else if (game.Run(static () => content.CanOpenPuzzle))
            {
                game.Press("LayPiece");
                pieces++;
            }
        Assert.Equal(15, pieces);
        Assert.IsNotType<SeasonEventSerialBundlePopup>(PopupManager.CurrentPopup);
    }

    /// <summary>
    /// The manager notices the new event while the shop is open, but the greeting has to wait. 300
    /// ticks without a popup show that it is held back, and going home releases it.
    /// </summary>
    [Fact]
    public void An_event_that_begins_while_the_player_is_in_the_shop_greets_him_at_home()
    {
        using var game = new WholeGame { Cleared = 16 }.Open();
        game.Rest();
        game.Press("Shop");
        game.SetClock(new(2026, 4, 1, 0, 0, 0));
        game.Until(static () => manager.SeasonEventName == "Blossom");
        game.Tick(300);
        Assert.Null(PopupManager.CurrentPopup);
        game.Press("Home");
        game.Until(static () => PopupManager.CurrentPopup is JigsawOpeningPopup);
        Assert.True(LevelPage.coreFlowPage!.IsHome);
    }

    /// <summary>The offer comes once a day from the third visit on, until it's bought. A late delivery belongs to the event in which it was paid.</summary>
    [Fact]
    public void The_bundle_is_offered_once_a_day_and_bought_once_in_each_event()
    {
        using var game = new WholeGame { Cleared = 16 }.Open();
        game.Rest();
        LevelPage.Visits = 2;
        Offer(false);
        LevelPage.Visits = 3;
        Offer(true);
        Offer(false);
        // A new day within the same event, so the offer is due again although it was shown the day
        // before.
        game.SetClock(new(2026, 3, 31, 12, 0, 0));
        game.Until(static () => manager.IsAvailable);
        Offer(true);
        game.SetClock(new(2026, 4, 1, 0, 0, 0));
        game.Rest();
        // BeginPurchase hasn't been called here since Blossom began, so this delivery is filed
        // under Frost's key and Blossom's bundle stays for sale. After BeginPurchase the same call
        // counts for Blossom.
        SeasonEventIAPController.OnBoughtBundle("recovery");
        Assert.Equal((false, 1), (manager.Store.BundlePurchased, Preferences.GetInt("2026_Frost_Bundle_Purchased")));
        SeasonEventIAPController.BeginPurchase();
        SeasonEventIAPController.OnBoughtBundle("recovery");
        Assert.True(manager.Store.BundlePurchased);
        Offer(false);

        // Runs the popup's lobby step by hand instead of going to another page and back, and
        // closes whatever it opened, so that the next call starts from an empty lobby.
        void Offer(bool isDue)
        {
            Flow.Run(new SeasonEventBundlePopup.Step().OnLevelPageEnter);
            game.Tick(40);
            Assert.Equal(isDue, PopupManager.CurrentPopup is SeasonEventBundlePopup);
            game.Rest();
        }
    }

    [Fact]
    public void The_event_comes_back_when_the_clock_knows_the_time_again()
    {
        using var game = new WholeGame { Cleared = 16 }.Open();
        game.Rest();
        foreach (var state in new[] { ServerTimeState.Updating, ServerTimeState.Valid })
        {
            ServerTime.Instance.State = state;
            // The lobby is refreshed by hand only when the time becomes unknown. When it is valid
            // again, the badge must return without that help.
            if (state == ServerTimeState.Updating) LevelPage.coreFlowPage!.Refresh();
            Assert.Equal(state == ServerTimeState.Valid, game.Find(nameof(SeasonEventBadge)) != null);
        }
    }

    [Fact]
    public void Developers_see_the_lobby_of_another_day()
    {
        using var game = new WholeGame { Cleared = 16 }.Open();
        game.Rest();
        ServerTime.Instance.IsCheater = true;
        // The jumps add up. 30 and 60 days stay within Frost, and 90 pass 31 March into Blossom.
        foreach (var season in new[] { "Frost", "Frost", "Blossom" })
        {
            LobbyOperations.Jump30Days();
            game.Rest();
            Assert.Equal(season, manager.SeasonEventName);
        }
        LobbyOperations.IncreaseSeasonalCurrency();
        Assert.Equal(30, content.Currency);
        Assert.Empty(game.Errors);
    }

    /// <summary>These decorations belong to the store's own seasons, not to the events.</summary>
    [Fact]
    public void Decorations_follow_the_season_whose_offers_run()
    {
        using var game = Open();
        // Without a usual sprite the image is hidden outside its season; with one it stays visible
        // and shows that sprite.
        Image Dress(string season, string? usual = null)
        {
            var image = new Image();
            World.Current.Add(image.With(new SeasonEventDecoration
            {
                currentSeasonEventName = season,
                defaultSprite = usual,
                seasonEventSprite = "icon_event",
            }));
            image.Require<SeasonEventDecoration>().Initialize();
            return image;
        }
        SceneObject[] parts = [new(), new(), new()];
        // Names and objects belong together by position: Fair shows the first part and Feast the
        // second. The third stands in while neither runs.
        var item = new SeasonEventItem { eventName = ["Fair", "Feast"], eventObj = parts[..2], defaultObj = parts[2] };
        World.Current.Add(new SceneObject { Children = parts }.With(item));
        item.CheckSeasonItem();
        Assert.Equal([false, false, true], parts.Select(static p => p.Active));
        Assert.Equal((false, "icon"), (Dress("Feast").Active, Dress("Feast", "icon").Sprite!.Name));
        // The data has to be replaced before Init, which reads it. From then on Feast runs and
        // Fair doesn't.
        Resources.Replace(
            "Sorvik/SeasonEvent",
            """[{ "name": "Feast", "startDate": "2026-01-01", "endDate": "2026-02-01", "serialBundleID": ["a"] }]""");
        _ = SeasonManager.Instance.Init();
        item.CheckSeasonItem();
        Assert.Equal([false, true, false], parts.Select(static p => p.Active));
        Assert.Equal(("icon_event", "icon"), (Dress("Feast").Sprite!.Name, Dress("Fair", "icon").Sprite!.Name));
    }

    [Fact]
    public void Fifty_openings_of_the_board_leave_as_much_as_the_first()
    {
        using var game = new WholeGame { Cleared = 16 }.Open();
        game.Rest();
        int Visit()
        {
            game.Press(nameof(SeasonEventBadge));
            game.UntilAt(nameof(JigsawContentEventPopup));
            game.Tick(20);
            game.Press("Close");
            game.Until(NoPopup);
            // Inactive objects are counted too, otherwise a popup that was only hidden on closing
            // would go unnoticed.
            return game.World.Root.GetAllInChildren<SceneObject>(inactiveToo: true).Count;
        }
        // The count of this visit is dropped, so that things which the first opening creates once
        // and keeps don't pass for growth.
        Visit();
        var first = Visit();
        for (var i = 0; i < 48; i++) Visit();
        Assert.Equal(first, Visit());
    }

    /// <summary>The tune plays from the first picture on, and goes on in the lobby.</summary>
    [Theory]
    [InlineData("2026-11-30T23:50", "intro_bgm")]
    [InlineData("2026-12-01T00:00", "bgm_ingame_brindel")]
    [InlineData("2035-12-31T23:50", "bgm_ingame_brindel")]
    [InlineData("2027-01-01T00:00", "intro_bgm")]
    public void December_has_a_waltz(string date, string tune)
    {
        // The dates stand on both sides of each end of December. The waltz follows the month and
        // not the Yule event: it plays in December 2026, when Lantern still runs.
        using var game = new WholeGame { Arguments = $"--date={date}" }.Open();
        Assert.True(VoskSoundHelper.IsPlaying(tune));
        game.Until(static () => !PageManager.IsChanging && PageManager.CurrentPage != null);
        PageManager.Change(nameof(LevelPage));
        game.UntilAt(nameof(LevelPage));
        Assert.True(VoskSoundHelper.IsPlaying(tune));
    }
}

using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Events.Season.Jigsaw;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests.Events.Season;

public sealed class SeasonEventTests : SeasonGame
{
    static NewSeasonEventManager manager => NewSeasonEventManager.Instance;
    static JigsawContentManager content => JigsawContentManager.Instance;

    static void SetClock(World world, string time)
    {
        world.Run(() =>
        {
            var face = DateTime.Parse(time, CultureInfo.InvariantCulture);
            world.Clock.Shift += new DateTimeOffset(face, world.Clock.Zone.GetUtcOffset(face)) - world.Clock.Now;
        });
        // The trusted clock notices and asks anew.
        world.Tick(30);
    }

    // ---- The calendar ----

    [Theory]
    [InlineData("Asia/Tokyo", "de-DE")]
    [InlineData("America/New_York", "th-TH")]
    public void Events_turn_at_the_players_midnight_and_keep_what_he_has(string zone, string language)
    {
        var before = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = new(language);
        try
        {
            using var world = Open("player", false);
            world.Run(() => world.Clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById(zone));
            foreach (var (time, season, currency) in new[]
            {
                ("2026-03-31 23:59:50", "2026_Frost", 30), ("2026-04-01 00:00:00", "2026_Blossom", 30),
                ("2026-06-30 23:59:50", "2026_Blossom", 60), ("2026-07-01 00:00:00", "2026_Harvest", 30),
                ("2026-10-01 00:00:00", "2026_Lantern", 30),
                // Begun when it still ended with the year.
                ("2026-12-30 23:59:50", "2026_Lantern", 60), ("2026-12-31 00:00:00", "", 0), ("2027-01-01 00:00:00", "2027_Frost", 30),
                ("2027-11-30 23:59:50", "2027_Lantern", 30), ("2027-12-01 00:00:00", "2027_Yule", 30),
                // A clock that was ahead is put right: last year's event is as it was.
                ("2026-03-01 12:00:00", "2026_Frost", 60),
            })
            {
                SetClock(world, time);
                var found = world.Run(() =>
                {
                    manager.CheckSeasonChangedAsync();
                    if (manager.ExistSeasonEvent()) content.IncreaseCurrencyRuntime();
                    return manager.ExistSeasonEvent() ? (manager.SeasonInfo, content.Currency) : ("", 0);
                });
                Assert.Equal((time, season, currency), (time, found.Item1, found.Item2));
                if (season.Length > 0) Assert.InRange(world.Run(static () => manager.RemainTime).TotalDays, 0, 92);
            }
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    /// Of each event that will ever come, today.
    [Fact]
    public void Every_event_has_all_its_pictures_its_board_and_its_offers()
    {
        using var world = Open("player", false);
        world.Run(static () =>
        {
            string[] pictures = [.. typeof(Defines).GetFields().Select(static f => (string)f.GetRawConstantValue()!)];
            Assert.Equal(22 + 5, pictures.Length);
            var events = SeasonEventScriptable.Load();
            Assert.Equal(["Frost", "Blossom", "Harvest", "Lantern", "Yule"], events.Select(static e => e.Name));
            foreach (var season in events)
            {
                var theme = new SeasonEventThemeController();
                theme.Init(season);
                Assert.Equal([], pictures.Where(p => !theme.TryGetSprite(p, out _)).Select(p => $"{season.Name}/{p}"));
                Assert.True(Templates.Has($"Jigsaw/{season.Name}_Jigsaw"));
                Assert.Single(season.StoreItemArray, static i => i.type == SeasonStoreItem.Type.BUNDLE);
                ShopItem[] chain = [.. season.StoreItemArray.Where(static i => i.type == SeasonStoreItem.Type.SERIAL)
                    .Select(SeasonEventIAPController.GetShopItem)];
                var worth = chain.Select(static i => i.rewards.Sum(static r => r.count * Goods.Of(r.itemId).Worth) / double.Parse(
                    i.price, CultureInfo.InvariantCulture)).ToArray();
                Assert.Equal(3, chain.Length);
                Assert.Equal(worth.Order(), worth);
            }
        });
    }

    // ---- The puzzle ----

    [Fact]
    public void Fifteen_pieces_open_three_chests_and_the_heart_comes_last()
    {
        using var world = Open("player", false);
        world.Run(static () =>
        {
            Assert.True(manager.IsFirstParticipation);
            Assert.False(content.CompletePiece(0));
            content.StartContents();
            content.IncreaseCurrencyRuntime();
            content.IncreaseCurrencyRuntime();
            static int Things() => Goods.Boosters.Sum(Wallet.GetItemCount);
            var (coins, things) = (Wallet.GetItemCount(Goods.Coin), Things());
            for (var laid = 1; laid <= 15; laid++)
            {
                var next = content.CurrentTaskIndex;
                if (laid is 1 or 15) Assert.Equal(laid == 1 ? 0 : 7, next);
                Assert.False(content.CompletePiece((next + 1) % 15));
                Assert.True(content.CompletePiece(next));
                Assert.False(content.CompletePiece(next));
                if (laid == 8) Assert.Equal((3, 5), (content.CurrentCountForReward, content.TotalCountForNextReward));
                Assert.Equal(laid switch { < 5 => 0, < 10 => 10, < 15 => 30, _ => 60 }, Wallet.GetItemCount(Goods.Coin) - coins);
            }
            Assert.Equal((15, 7, -1, true), (content.Currency, Things() - things, content.CurrentTaskIndex, content.FinishEvent));
            Assert.Equal(Enumerable.Range(0, 15), content.FinishedJigsawIndexList.Order());
            Assert.Equal((5, 5), (content.CurrentCountForReward, content.TotalCountForNextReward));
        });
        Assert.Empty(errors);
    }

    static string Owned(World world) => world.Run(static () => string.Join(' ', Goods.All.Select(static g => Wallet.GetItemCount(g.Id)))
        + $" {content.Currency} {string.Join(',', content.FinishedJigsawIndexList)} {content.CurrentRewardIndex} {manager.Store.BundlePurchased} {manager.Store.CurrentPurchasableSerialIndex}"
        + $" {DataManager.BaseTheme.levels.Sum(static l => l.record.Grade)}");

    [Fact]
    public void Currency_pieces_chests_and_bundles_are_there_once_or_not_at_all_whenever_the_game_ends()
    {
        using var world = InLobby(16);
        Assert.False(world.Run(static () => manager.IsFirstParticipation));
        Watch(world, Owned, null, () => Win(world, 18), () => Resting(world));
        Assert.Equal(1, world.Run(static () => content.Currency));
        world.Run(static () => content.IncreaseCurrencyRuntime());
        Press(world, nameof(SeasonEventBadge));
        for (var piece = 1; piece <= 4; piece++) Lay();
        Watch(world, Owned, null, Lay, () => Press(world, "Claim"), () => world.Tick(200));
        Resting(world);
        Press(world, nameof(SeasonEventBundleBanner));
        Press(world, "BuyOffer");
        Watch(world, Owned, null, () => Press(world, "Buy"), () => world.Tick(300));
        Resting(world);
        world.Run(static () => manager.OpenSerialBundlePopup(false));
        Press(world, "seasonalserial1");
        Watch(world, Owned, null, () => Press(world, "Buy"), () => world.Tick(300));
        Assert.Equal((true, 2), world.Run(static () => (manager.Store.BundlePurchased, manager.Store.CurrentPurchasableSerialIndex)));
        Assert.Empty(errors);

        void Lay()
        {
            Press(world, "LayPiece");
            world.Tick(30);
        }
    }

    /// Who closes the board before a chest has come finds it the next time, and its content only once.
    [Fact]
    public void A_board_that_was_closed_too_early_shows_the_rest_later()
    {
        using var world = InLobby(16);
        world.Run(static () =>
        {
            content.IncreaseCurrencyRuntime();
            for (var i = 0; i < 5; i++) content.CompletePiece(content.CurrentTaskIndex);
        });
        var coins = world.Run(static () => Wallet.GetItemCount(Goods.Coin));
        Press(world, nameof(SeasonEventBadge));
        Press(world, "Claim");
        Until(world, static () => PopupManager.CurrentPopup is JigsawContentEventPopup && !PopupManager.IsChanging);
        Press(world, "LayPiece");
        Assert.Equal((6, coins), world.Run(static () => (content.CompleteCount, Wallet.GetItemCount(Goods.Coin))));
        Assert.Empty(errors);
    }

    /// Once a day, from the third visit on, until it's bought; and what is delivered late belongs to the event in which it was paid.
    [Fact]
    public void The_bundle_is_offered_once_a_day_and_bought_once_in_each_event()
    {
        using var world = InLobby(16);
        world.Run(static () => LevelPage.Visits = 2);
        Offer(false);
        world.Run(static () => LevelPage.Visits = 3);
        Offer(true);
        Offer(false);
        SetClock(world, "2026-03-31 12:00");
        Until(world, static () => manager.IsAvailable);
        Offer(true);
        SetClock(world, "2026-04-01 00:00");
        Resting(world);
        world.Run(static () =>
        {
            SeasonEventIAPController.OnBoughtBundle("recovery");
            Assert.Equal((false, 1), (manager.Store.BundlePurchased, Preferences.GetInt("2026_Frost_Bundle_Purchased")));
            SeasonEventIAPController.BeginPurchase();
            SeasonEventIAPController.OnBoughtBundle("recovery");
            Assert.True(manager.Store.BundlePurchased);
        });
        Offer(false);

        void Offer(bool isDue)
        {
            world.Run(static () => Flow.Run(new SeasonEventBundlePopup.Step().OnLevelPageEnter));
            world.Tick(40);
            Assert.Equal(isDue, world.Run(static () => PopupManager.CurrentPopup is SeasonEventBundlePopup));
            Resting(world);
        }
    }

    [Fact]
    public void The_event_comes_back_when_the_clock_knows_the_time_again()
    {
        using var world = InLobby(16);
        bool IsShown() => Find(world, nameof(SeasonEventBadge)) != null;
        foreach (var state in new[] { ServerTimeState.Updating, ServerTimeState.Valid })
        {
            world.Run(() => ServerTime.Instance.State = state);
            if (state == ServerTimeState.Updating) world.Run(static () => LevelPage.coreFlowPage!.Refresh());
            Assert.Equal(state == ServerTimeState.Valid, IsShown());
        }
    }

    [Fact]
    public void Developers_see_the_lobby_of_another_day()
    {
        using var world = InLobby(16);
        world.Run(static () => ServerTime.Instance.IsCheater = true);
        foreach (var season in new[] { "Frost", "Frost", "Blossom" })
        {
            world.Run(LobbyOperations.Jump30Days);
            Resting(world);
            Assert.Equal(season, world.Run(static () => manager.SeasonEventName));
        }
        world.Run(LobbyOperations.IncreaseSeasonalCurrency);
        Assert.Equal(30, world.Run(static () => content.Currency));
        Assert.Empty(errors);
    }

    /// Those of the store's own seasons.
    [Fact]
    public void Decorations_follow_the_season_whose_offers_run()
    {
        using var world = Open("player", false);
        world.Run(static () =>
        {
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
            var item = new SeasonEventItem { eventName = ["Fair", "Feast"], eventObj = parts[..2], defaultObj = parts[2] };
            World.Current.Add(new SceneObject { Children = parts }.With(item));
            item.CheckSeasonItem();
            Assert.Equal([false, false, true], parts.Select(static p => p.Active));
            Assert.Equal((false, "icon"), (Dress("Feast").Active, Dress("Feast", "icon").Sprite!.Name));
            Resources.Replace("Sorvik/SeasonEvent",
                """[{ "name": "Feast", "startDate": "2026-01-01", "endDate": "2026-02-01", "serialBundleID": ["a"] }]""");
            _ = SeasonManager.Instance.Init();
            item.CheckSeasonItem();
            Assert.Equal([false, true, false], parts.Select(static p => p.Active));
            Assert.Equal(("icon_event", "icon"), (Dress("Feast").Sprite!.Name, Dress("Fair", "icon").Sprite!.Name));
        });
    }

    [Fact]
    public void Fifty_openings_of_the_board_leave_as_much_as_the_first()
    {
        using var world = InLobby(16);
        int Visit()
        {
            Press(world, nameof(SeasonEventBadge));
            Until(world, static () => PopupManager.CurrentPopup is JigsawContentEventPopup && !PopupManager.IsChanging);
            world.Tick(20);
            Press(world, "Close");
            Until(world, static () => PopupManager.CurrentPopup == null && !PopupManager.IsChanging);
            return world.Run(() => world.Root.GetAllInChildren<SceneObject>(inactiveToo: true).Count);
        }
        Visit();
        var first = Visit();
        for (var i = 0; i < 48; i++) Visit();
        Assert.Equal(first, Visit());
    }

    /// From the first picture on, and the lobby goes on with it.
    [Theory]
    [InlineData("2026-11-30T23:50", "intro_bgm")]
    [InlineData("2026-12-01T00:00", "bgm_ingame_brindel")]
    [InlineData("2035-12-31T23:50", "bgm_ingame_brindel")]
    [InlineData("2027-01-01T00:00", "intro_bgm")]
    public void December_has_a_waltz(string date, string tune)
    {
        using var world = new World(new WorldOptions { Arguments = [$"--date={date}"] });
        world.Run(static () =>
        {
            Startup.Prepare();
            Startup.Begin();
        });
        Assert.True(world.Run(() => VoskSoundHelper.IsPlaying(tune)));
        Until(world, static () => !PageManager.IsChanging && PageManager.CurrentPage != null);
        world.Run(static () => PageManager.Change("LevelPage"));
        Until(world, static () => !PageManager.IsChanging && LevelPage.IsCurrent);
        Assert.True(world.Run(() => VoskSoundHelper.IsPlaying(tune)));
    }
}

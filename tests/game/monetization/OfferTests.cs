using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Offers;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Game.Shell;
using Google.FlatBuffers;

namespace Glintmoor.Game.Tests.Monetization;

public sealed class OfferTests : IDisposable
{
    readonly string home = Directory.CreateTempSubdirectory("glintmoor-offers").FullName;

    public void Dispose() => Directory.Delete(home, true);

    const string Season = """
        [{"name":"Blossom","startDate":"2026-01-01","endDate":"2026-02-20","normalBundleTitle":"Blossom Bundle","normalBundleID":"brightemeraldbundle","normalBundleHarrowby":"season",
          "serialBundleID":["brightcrystalbundle","brightamethystbundle","brightrubybundle"],"serialBundleHarrowby":"chain"}]
        """;

    /// From now on these seasons have their offers.
    static void Sell(string seasons)
    {
        Resources.Replace("Sorvik/SeasonEvent", seasons);
        SorvikManager.Instance.Reset();
        _ = SeasonManager.Instance.Init();
    }

    World Open(string folder, bool isWhole)
    {
        var world = new World(new WorldOptions { DataFolder = Path.Combine(home, folder) });
        world.Run(() =>
        {
            Startup.Prepare();
            if (isWhole) Startup.Begin();
            else
            {
                World.Current.Clock.Shift = TimeSpan.FromHours(1);
                new HarrowbyInstance().Initialize();
                Features.Listen();
                Sell(Season);
                Flow.Run(Harrowby.InitHarrowby);
            }
        });
        world.Tick(3);
        return world;
    }

    static void Until(World world, Func<bool> condition, Action? each = null)
    {
        for (var i = 0; i < 3000 && !world.Run(condition); i++)
        {
            world.Tick();
            each?.Invoke();
            if (i % 4 == 0) Thread.Sleep(1);
        }
        Assert.True(
            world.Run(condition),
            string.Join(" ", world.Run(static () => PopupManager.GetOpenedPopups.Select(static p => p.GetName()).ToArray())));
    }

    static Button? Find(World world, string name) => world.Run(() => world.Root.GetAllInChildren<Button>()
        .LastOrDefault(b => b.IsActive && (b.Name == name || $"{b.Parent?.Name}/{b.Name}" == name)));

    static void Press(World world, string name)
    {
        Until(world, () => Find(world, name) != null && !PopupManager.IsChanging);
        world.Run(Find(world, name)!.Click);
    }

    /// Everything that a purchase, a win or a video brings, and what marks that it has been given.
    static string Owned(World world) => world.Run(static () => string.Join(' ', Goods.All.Select(static g => Wallet.GetItemCount(g.Id)))
        + $" {Goods.Ready.Count(static id => Preferences.HasKey("Infinite" + id))} {PackSaleHelper.IsStarterBundleBought} {PiggyBankInfo.GetSumCoin} {SeasonManager.Instance.HasBoughtNormalBundle} {EpisodeBundleSystem.CanShowBundle}"
        + $" {RewardVideoAds.GetDailyFreeCoinCount()} {Preferences.GetInt("SHOW_FAIL_REWARD_KEY")} {DataManager.BaseTheme.levels.Count(static l => l.record.Cleared)}");

    static readonly (string Button, Func<Task> Ask)[] screens =
    [
        ("BuyOffer", static () => PackagePromotionPopup.AskStarter()),
        ("BuyOffer", PackagePromotionPopup.AskWeekend),
        ("BuyOffer", static () => EpisodeBundlePopup.Ask()),
        ("BuyOffer", MegaSaleBundlePopup.Ask),
        ("BuyOffer", StarterPackPopup.Ask),
        ("BuyOffer", SeasonNormalBundlePurchasePopup.Ask),
        ("brightcrystalbundle", SeasonSerialBundlePurchasePopup.Ask),
        ("BuyOffer", DontGiveUpPopup.Ask),
        ("BuyOffer", HardLevelBundlePopup.Ask),
        ("BuyOffer", SuperHardLevelBundlePopup.Ask),
        ("BuyBank", static () => PiggyPopup.Ask(false)),
        ("new700coins", StoreRePopup.Ask),
    ];

    [Fact]
    public void Whatever_is_sold_or_earned_is_there_once_or_not_at_all_whenever_the_game_ends()
    {
        var copies = 0;
        using var world = Open("player", true);
        Until(world, static () => !PageManager.IsChanging
            && PageManager.CurrentPage?.GetName() == "PlayPage"
            && GorvUtils.GM.State == GORV_GAMESTATE.PLAY);
        world.Run(static () =>
        {
            DataManager.Config.Set("OneTimeFreeContinue", false);
            PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[12]));
            Sell(Season);
        });
        Until(world, static () => !PageManager.IsChanging && GorvUtils.GM is { IsPlayersTurn: true, State: GORV_GAMESTATE.PLAY });
        // Whoever is in a hurry doesn't lose the moves that he has just paid for.
        Give(static () => GorvUtils.GM.EndGame(GAMEOVER_REASON.MOVE, false, 0), 400, "BuyBanner", "Buy", "Close");
        Until(world, static () => PopupManager.CurrentPopup == null && GorvUtils.GM.IsPlayersTurn);
        Give(static () => GorvUtils.GM.EndGame(GAMEOVER_REASON.NONE, true, 3), 400);
        CloseAll(world);
        CountVisits(world);
        Give(static () => Flow.Run(DailyRewardBoxPopup.Ask), 900, "Watch");
        CloseAll(world);
        Give(static () => Flow.Run(static () => FreeBoosterPopup.Ask("ready_rainbow")), 720, "Watch");
        world.Run(static () => Preferences.Together(static () => Preferences.SetInt("SHOW_FAIL_REWARD_KEY", 2)));
        Give(static () => Flow.Run(static () => VideoShowFailRewardPopup.Ask("test")), 150, "Get");
        foreach (var (button, ask) in screens)
        {
            world.Run(static () => Preferences.Together(static () =>
            {
                EpisodeBundleSystem.StartToShowBundle(1);
                Preferences.SetInt(PiggyBankInfo.PiggyBankSumCoinKey, 250);
            }));
            Give(() => Flow.Run(ask), 180, button, "Buy");
            CloseAll(world);
        }

        // Looks at what each tick would leave behind.
        void Give(Action begin, int ticks, params string[] buttons)
        {
            var (before, left) = (Owned(world), new Queue<string>(buttons));
            HashSet<(string, string)> states = [(Read("preferences.json"), Read("purchases.json"))];
            world.Run(begin);
            for (var i = 0; i < ticks; i++)
            {
                if (left.Count > 0 && !world.Run(static () => PopupManager.IsChanging) && Find(world, left.Peek()) is { } button)
                {
                    left.Dequeue();
                    world.Run(button.Click);
                }
                states.Add((Read("preferences.json"), Read("purchases.json")));
                world.Tick();
            }
            Assert.Empty(left);
            var after = Owned(world);
            Assert.NotEqual(before, after);
            HashSet<string> found = [];
            foreach (var (preferences, purchases) in states)
            {
                var copy = Directory.CreateDirectory(Path.Combine(home, $"copy{copies++}")).FullName;
                File.WriteAllText(Path.Combine(copy, "preferences.json"), preferences);
                if (purchases.Length > 0) File.WriteAllText(Path.Combine(copy, "purchases.json"), purchases);
                using var later = Open(copy, false);
                later.Tick(5);
                found.Add(Owned(later));
            }
            Assert.Equal([before, after], found);
        }

        string Read(string file) => Path.Combine(home, "player", file) is var path && File.Exists(path) ? File.ReadAllText(path) : "";
    }

    /// Back in the lobby, with nothing in front of it.
    static void CloseAll(World world) =>
        Until(world, static () => LevelPage.IsCurrent && PopupManager.CurrentPopup == null && !PopupManager.IsChanging, () =>
            world.Run(static () =>
            {
                if (!PopupManager.IsChanging) (PopupManager.CurrentPopup as GamePopup)?.OnClickClose();
            }));

    static void Escape(World world)
    {
        foreach (var kind in new[] { InputKind.KeyDown, InputKind.KeyUp })
            world.Run(() => Input.Current.Report(new InputEvent(kind, default, Key: Key.Escape)));
        world.Tick(30);
    }

    /// Second thoughts change nothing; then the coins fly within half a second, and the player is where he was.
    static void BuyCoins(World world, string item = "new700coins", int count = 700)
    {
        var (coins, popup) = world.Run(static () => (Wallet.GetItemCount(Goods.Coin), PopupManager.CurrentPopup));
        Press(world, item);
        Press(world, "Cancel");
        world.Tick(30);
        Press(world, "OK");
        Press(world, item);
        world.Tick(10);
        Escape(world);
        Press(world, "OK");
        Until(world, static () => !PopupManager.IsChanging);
        Assert.Equal((coins, popup), world.Run(static () => (Wallet.GetItemCount(Goods.Coin), PopupManager.CurrentPopup)));
        Press(world, item);
        Press(world, "Buy");
        for (var i = 0; i < 30 && world.Run(static () => World.Current.Root.GetAllInChildren<MoveItemUi>().Count == 0); i++) world.Tick();
        Assert.NotEmpty(world.Run(static () => World.Current.Root.GetAllInChildren<MoveItemUi>()));
        Assert.Equal((coins + count, popup), world.Run(static () => (Wallet.GetItemCount(Goods.Coin), PopupManager.CurrentPopup)));
        world.Tick(120);
    }

    [Fact]
    public void Coins_can_be_bought_wherever_they_run_out()
    {
        using var world = Open("player", true);
        Until(world, static () => !PageManager.IsChanging
            && PageManager.CurrentPage?.GetName() == "PlayPage"
            && GorvUtils.GM.State == GORV_GAMESTATE.PLAY);
        world.Run(static () =>
        {
            Trade.Make("test", pay: (Goods.Coin, Wallet.GetItemCount(Goods.Coin)));
            PageManager.Change("LevelPage");
        });
        Until(world, static () => !PageManager.IsChanging && LevelPage.IsCurrent);
        Press(world, "Plus");
        world.Tick(60);
        BuyCoins(world, "70coins", 70);
        world.Run(static () =>
        {
            Trade.Make("test", pay: (Goods.Coin, Wallet.GetItemCount(Goods.Coin)));
            DataManager.Config.Set("OneTimeFreeContinue", false);
            PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[20]));
        });
        Until(world, static () => GorvUtils.GM is { IsPlayersTurn: true, State: GORV_GAMESTATE.PLAY });
        world.Run(TutorialOverlay.Deactivate);
        // Whoever only looks goes on with his level.
        Press(world, "CoinShop");
        Until(world, static () => !PopupManager.IsChanging && PopupManager.CurrentPopup != null);
        Press(world, "Close");
        Until(world, static () => PopupManager.CurrentPopup == null && GorvUtils.GM.IsPlayersTurn);
        // The first tap is answered with a video's offer, the second with the boosters' prices.
        Press(world, "item_hammer/Button");
        Press(world, "NoThanks");
        Until(world, static () => PopupManager.CurrentPopup == null);
        Press(world, "item_hammer/Button");
        Press(world, "Buy1");
        Until(world, static () => !PopupManager.IsChanging);
        BuyCoins(world);
        Press(world, "Close");
        Press(world, "Buy1");
        Until(world, static () => PopupManager.CurrentPopup == null && GorvUtils.GM.IsPlayersTurn);
        world.Run(static () => Assert.Equal(1, Wallet.GetItemCount("hammer")));
        world.Run(static () =>
        {
            Trade.Make("test", pay: (Goods.Coin, Wallet.GetItemCount(Goods.Coin)));
            GorvUtils.GM.EndGame(GAMEOVER_REASON.MOVE, false, 0);
        });
        Press(world, "Continue");
        Until(world, static () => !PopupManager.IsChanging);
        BuyCoins(world);
        Press(world, "Close");
        Press(world, "Continue");
        Until(world, static () => PopupManager.CurrentPopup == null && GorvUtils.GM.IsPlayersTurn);
    }

    /// Until then he could go on for a video only.
    [Fact]
    public void Who_buys_coins_before_giving_up_can_go_on_with_them()
    {
        using var world = Open("player", true);
        Until(world, static () => !PageManager.IsChanging
            && PageManager.CurrentPage?.GetName() == "PlayPage"
            && GorvUtils.GM.State == GORV_GAMESTATE.PLAY);
        world.Run(static () =>
        {
            DataManager.Config.Set("OneTimeFreeContinue", false);
            PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[20]));
        });
        Until(world, static () => GorvUtils.GM is { IsPlayersTurn: true, State: GORV_GAMESTATE.PLAY });
        world.Run(static () => GorvUtils.GM.EndGame(GAMEOVER_REASON.MOVE, false, 0));
        foreach (var button in new[] { "Watch", "Close", "BuyOffer", "Buy", "Continue" })
            if (button == "Watch") Until(world, () => Find(world, button) != null);
            else Press(world, button);
        Until(world, static () => PopupManager.CurrentPopup == null && GorvUtils.GM.IsPlayersTurn);
    }

    [Fact]
    public void Gifts_fill_and_empty_the_coin_bank_and_make_nobody_a_buyer()
    {
        using var world = Open("player", true);
        Until(world, static () => PageManager.CurrentPage?.GetName() == "PlayPage");
        world.Run(static () =>
        {
            foreach (var (gift, coins) in new[] { ("piggybank_charge", 400), ("piggybank_reset", 0) })
            {
                Trade.Make("gift", get: (gift, 1));
                Assert.Equal((coins, 0, false), (PiggyBankInfo.GetSumCoin, Wallet.GetItemCount(gift), DataManager.IsRich));
            }
        });
    }

    /// Fifty visits to the shop leave as much behind as the first, and it looks the same, also to those who hurry.
    static void CountVisits(World world)
    {
        string Look() => world.Run(static () => string.Join(' ', World.Current.Root.GetAllInChildren<StoreRePopup>()[0].Object
            .GetAllInChildren<Button>()
            .Select(static b => $"{b.Name} {b.Bounds} {b.Parent!.Opacity}")));
        string Popup(int ticks)
        {
            world.Run(() => Flow.Run(StoreRePopup.Ask));
            world.Tick(ticks);
            var look = Look();
            Press(world, "Close");
            Until(world, static () => PopupManager.CurrentPopup == null && !PopupManager.IsChanging);
            return look;
        }
        int Visit()
        {
            foreach (var tab in new[] { CoreFlowPageType.Store, CoreFlowPageType.Main })
            {
                world.Run(() => LevelPage.coreFlowPage!.OnClickTab(tab));
                world.Tick(70);
                if (world.Run(static () => PopupManager.CurrentPopup != null)) Press(world, "Close");
            }
            world.Tick(60);
            return world.Run(() => world.Root.GetAllInChildren<SceneObject>(inactiveToo: true).Count);
        }
        Visit();
        var first = Visit();
        for (var i = 0; i < 48; i++) Visit();
        Assert.Equal(first, Visit());
        var seen = Popup(120);
        foreach (var ticks in new[] { 3, 9, 16, 22 }) Popup(ticks);
        Assert.Equal(seen, Popup(120));
    }

    /// One visit to the lobby that lasts for two months.
    [Theory]
    [InlineData("Asia/Tokyo")]
    [InlineData("America/New_York")]
    public void Offers_follow_the_players_clock(string zone)
    {
        using var world = Open("player", true);
        Until(world, static () => !PageManager.IsChanging
            && PageManager.CurrentPage?.GetName() == "PlayPage"
            && GorvUtils.GM.State == GORV_GAMESTATE.PLAY);
        world.Run(() =>
        {
            World.Current.Clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById(zone);
            Profile.InstallTime = World.Current.Clock.Now.DateTime;
            Preferences.SetFloat("Accumulated3DayAmountKey", 5);
            Preferences.SetFloat("Accumulated3DayCountKey", 1);
            foreach (var level in DataManager.BaseTheme.levels.Take(PackSaleHelper.BEGINNER_BUNDLE_SHOW_LEV)) level.record.Cleared = true;
            Sell("""
                [{"name":"Snow","startDate":"2026-02-03","endDate":"2026-02-20 18:00","normalBundleID":"brightemeraldbundle"},
                 {"name":"Thaw","startDate":"2026-02-24","endDate":"2026-03-01","normalBundleID":"brightrubybundle"}]
                """);
            PageManager.Change("LevelPage");
        });
        CloseAll(world);

        bool Shows<T>() where T : BadgeHandler => world.Root.GetAllInChildren<T>(inactiveToo: true)[0].Object.Active;
        Func<bool> weekend = Shows<WeekendBundleBadge>;
        Func<bool> episode = Shows<EpisodeBundleBadge>;
        Func<bool> season = Shows<SeasonNormalBundleBadge>;
        Func<bool> box = Shows<DailyRewardBoxBadge>;
        Func<bool> starter = PackSaleHelper.IsStarterBundlePopupShowTime;
        Func<bool> special = static () => PackSaleHelper.SelectWeekendBundle() == "weekendbundle2";
        Func<bool> help = PackSaleHelper.IsDontGiveupPopupShowTime;
        Func<bool> hard = HardLevelOffer.IsShowTime;
        Func<bool> gifts = static () => DailyRewardBoxPopup.Left > 0;
        static void OpenAll() { for (var i = 0; i < DailyRewardBoxPopup.WatchLimit; i++) RewardVideoAds.AddDailyFreeCoinCount(); }
        (string Time, Func<bool> IsOpen, bool Expected, Action? Then)[] moments =
        [
            ("01-06 10:00", starter, true, PackSaleHelper.SaveStarterBundlePopupShowTime),
            ("01-06 23:59", starter, false, null),
            ("01-07 00:00", starter, true, null),
            ("01-12 00:00", starter, true, null),
            ("01-14 00:00", starter, false, null),
            ("01-30 23:59", weekend, false, null),
            ("01-31 00:00", weekend, true, static () => DataManager.IsRich = true),
            ("02-01 10:00", special, true, PackSaleHelper.CountWeekendView),
            ("02-01 11:00", special, true, PackSaleHelper.CountWeekendView),
            ("02-01 12:00", special, false, null),
            ("02-01 23:59", weekend, true, null),
            ("02-02 00:00", weekend, false, null),
            ("02-02 10:00", help, true, static () => PackSaleHelper.EndDontGiveup(false)),
            ("02-02 10:01", hard, true, static () => HardLevelOffer.SaveNextShowTime(false)),
            ("02-02 10:14", help, false, null),
            ("02-02 10:17", help, true, null),
            ("02-02 10:18", hard, true, null),
            ("02-02 22:00", episode, false, static () => EpisodeBundleSystem.StartToShowBundle(3)),
            ("02-02 23:50", box, true, OpenAll),
            ("02-02 23:59", box, false, null),
            ("02-02 23:59", season, false, null),
            ("02-03 00:00", box, true, null),
            ("02-03 00:00", season, true, null),
            ("02-03 00:59", episode, true, null),
            ("02-03 01:01", episode, false, null),
            ("02-20 17:59", season, true, null),
            ("02-20 18:01", season, false, null),
            ("02-23 23:59", season, false, null),
            ("02-24 00:00", season, true, null),
            ("02-28 10:00", special, true, null),
            // A clock that ran ahead and is put right takes nothing away.
            ("12-31 10:00", gifts, true, OpenAll), ("12-31 10:01", gifts, false, null), ("03-02 10:00", gifts, true, null),
        ];
        foreach (var (time, isOpen, expected, then) in moments)
        {
            // The player sees it happen.
            world.Run(() => world.Clock.Shift += DateTime.Parse($"2026-{time}") - TimeSpan.FromSeconds(2) - world.Clock.Now.DateTime);
            world.Tick(4 * Clock.TicksPerSecond);
            Assert.Equal((time, expected), (time, world.Run(isOpen)));
            world.Run(() =>
            {
                then?.Invoke();
                if (then != null) world.Root.GetAllInChildren<BadgeController>()[0].UpdateBadge();
            });
        }
    }

    sealed class Service(string answer) : HttpMessageHandler
    {
        public string? Asked;
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken token)
        {
            Asked = request.RequestUri!.ToString();
            return Task.FromResult(new HttpResponseMessage { Content = new StringContent(answer) });
        }
    }

    [Theory]
    [InlineData("VIP", USER_TIER.VIP)]
    [InlineData("vip", USER_TIER.NON_PU)]
    [InlineData(null, USER_TIER.NEWBIE)]
    public void The_service_knows_the_players_tier_and_rubbish_changes_nothing(string? tier, USER_TIER expected)
    {
        var key = "0123456789abcdef"u8.ToArray();
        var answer = "AAAA";
        if (tier != null)
        {
            var builder = new FlatBufferBuilder(16);
            var text = builder.CreateString(tier);
            builder.StartTable(1);
            builder.AddOffset(0, text.Value, 0);
            builder.Finish(builder.EndTable());
            using var machine = new World();
            answer = machine.Run(() =>
            {
                Crypto.SetKeyIV(key);
                return Crypto.EncryptWithAES(builder.SizedByteArray());
            });
        }
        var service = new Service(answer);
        using var world = new World(new WorldOptions { Net = service });
        var asked = world.Run(() =>
        {
            Startup.Prepare();
            Crypto.SetKeyIV(key);
            DataManager.IsRich = true;
            return UserTierInfo.Instance.RequestUserTier("https://example.com/userTierInfo", "id", "");
        });
        Until(world, () => asked.IsCompleted);
        Assert.Equal(
            (expected, "https://example.com/userTierInfo/getUserTier"),
            (world.Run(static () => UserTierInfo.Instance.GetUserTier()), service.Asked));
    }

    [Fact]
    public void The_banner_offers_another_bundle_each_time_and_begins_anew_for_another_tier()
    {
        using var world = Open("player", false);
        string Next() => world.Run(TierBundleBannerManager.GetTierBundleId);
        Assert.Equal(["70coins", "brightcrystalbundle", "70coins"], new[] { Next(), Next(), Next() });
        world.Run(static () => DataManager.IsRich = true);
        Assert.Equal("70coins", Next());
    }
}

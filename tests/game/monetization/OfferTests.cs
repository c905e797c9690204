using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Frame;
using Glintmoor.Game.Lobby;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Monetization.Offers;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Platform;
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

    World Open(string folder, bool isWhole)
    {
        var world = new World(new WorldOptions { DataFolder = Path.Combine(home, folder) });
        world.Run(() =>
        {
            Startup.Prepare();
            Resources.Replace("Sorvik/SeasonEvent", Season);
            if (isWhole) Startup.Begin();
            else
            {
                World.Current.Clock.Shift = TimeSpan.FromHours(1);
                new HarrowbyInstance().Initialize();
                Features.Listen();
                _ = SeasonManager.Instance.Init();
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
        Assert.True(world.Run(condition), string.Join(" ", world.Run(static () => PopupManager.GetOpenedPopups.Select(static p => p.GetName()).ToArray())));
    }

    static Button? Find(World world, string name) => world.Run(() => world.Root.GetAllInChildren<Button>().LastOrDefault(b => b.IsActive && (b.Name == name || $"{b.Parent?.Name}/{b.Name}" == name)));

    static void Press(World world, string name)
    {
        Until(world, () => Find(world, name) != null && !PopupManager.IsChanging);
        world.Run(Find(world, name)!.Click);
    }

    /// Everything that a purchase brings.
    static string Owned(World world) => world.Run(static () => string.Join(' ', Goods.All.Select(static g => Wallet.GetItemCount(g.Id)))
        + $" {Goods.Ready.Count(static id => Preferences.HasKey("Infinite" + id))} {PackSaleHelper.IsStarterBundleBought} {PiggyBankInfo.GetSumCoin} {SeasonManager.Instance.HasBoughtNormalBundle} {EpisodeBundleSystem.CanShowBundle}");

    static readonly (string Button, Func<Task> Ask)[] screens =
    [
        ("BuyOffer", static () => PackagePromotionPopup.AskStarter()), ("BuyOffer", PackagePromotionPopup.AskWeekend), ("BuyOffer", static () => EpisodeBundlePopup.Ask()),
        ("BuyOffer", MegaSaleBundlePopup.Ask), ("BuyOffer", StarterPackPopup.Ask), ("BuyOffer", SeasonNormalBundlePurchasePopup.Ask), ("brightcrystalbundle", SeasonSerialBundlePurchasePopup.Ask),
        ("BuyOffer", DontGiveUpPopup.Ask), ("BuyOffer", HardLevelBundlePopup.Ask), ("BuyOffer", SuperHardLevelBundlePopup.Ask), ("BuyBank", static () => PiggyPopup.Ask(false)), ("new700coins", StoreRePopup.Ask),
    ];

    [Fact]
    public void Whatever_is_sold_is_there_once_or_not_at_all_whenever_the_game_ends()
    {
        using var world = Open("player", true);
        Until(world, static () => !PageManager.IsChanging && PageManager.CurrentPage?.GetName() == "PlayPage" && GorvUtils.GM.State == GORV_GAMESTATE.PLAY);
        world.Run(static () =>
        {
            PageManager.Change("LevelPage");
            _ = SeasonManager.Instance.Init();
        });
        Until(world, static () => !PageManager.IsChanging && LevelPage.IsCurrent);
        CountVisits(world);
        var copies = 0;
        foreach (var (button, ask) in screens)
        {
            world.Run(static () =>
            {
                EpisodeBundleSystem.StartToShowBundle(1);
                Preferences.SetInt(PiggyBankInfo.PiggyBankSumCoinKey, 250);
            });
            var before = Owned(world);
            var asked = world.Run(() => Flow.Run(ask));
            Press(world, button);
            Press(world, "Buy");
            HashSet<string> states = [];
            var calm = 0;
            Until(world, () => ++calm > 150, () => states.Add(string.Join('\n', new[] { "preferences.json", "purchases.json" }.Select(f => Path.Combine(home, "player", f)).Select(static f => File.Exists(f) ? File.ReadAllText(f) : ""))));
            var after = Owned(world);
            Assert.NotEqual(before, after);
            foreach (var state in states)
            {
                var copy = Directory.CreateDirectory(Path.Combine(home, $"copy{copies++}")).FullName;
                var files = state.Split('\n');
                File.WriteAllText(Path.Combine(copy, "preferences.json"), files[0]);
                if (files[1].Length > 0) File.WriteAllText(Path.Combine(copy, "purchases.json"), files[1]);
                using var later = Open(copy, false);
                later.Tick(5);
                Assert.Contains(Owned(later), new[] { before, after });
            }
            if (!asked.IsCompleted) Press(world, "Close");
            Until(world, () => asked.IsCompleted);
        }
    }

    static void Escape(World world)
    {
        foreach (var kind in new[] { InputKind.KeyDown, InputKind.KeyUp }) world.Run(() => Input.Current.Report(new InputEvent(kind, default, Key: Key.Escape)));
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
        Until(world, static () => !PageManager.IsChanging && PageManager.CurrentPage?.GetName() == "PlayPage" && GorvUtils.GM.State == GORV_GAMESTATE.PLAY);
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

    /// Fifty visits to the shop leave as much behind as the first, and it looks the same, also to those who hurry.
    static void CountVisits(World world)
    {
        string Look() => world.Run(static () => string.Join(' ', World.Current.Root.GetAllInChildren<StoreRePopup>()[0].Object.GetAllInChildren<Button>().Select(static b => $"{b.Name} {b.Bounds} {b.Parent!.Opacity}")));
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

    /// Each column is a moment in a game that was never closed.
    [Theory]
    [InlineData("Asia/Tokyo")]
    [InlineData("America/New_York")]
    public void Offers_follow_the_players_clock(string zone)
    {
        using var world = new World();
        void At(string local) => world.Run(() =>
        {
            var clock = World.Current.Clock;
            clock.Shift += DateTime.Parse(local) - clock.Now.DateTime;
        });
        world.Run(() =>
        {
            Startup.Prepare();
            World.Current.Clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById(zone);
        });
        foreach (var (time, isWeekend, left) in new[] { ("2026-01-30 23:59", false, 0.0), ("2026-01-31 00:00", true, 48), ("2026-02-01 23:30", true, .5), ("2026-02-02 00:00", false, 0) })
        {
            At(time);
            world.Run(() => Assert.Equal((isWeekend, left), (PackSaleHelper.IsWeekendDay, Math.Round(PackSaleHelper.WeekendBundleSaleLeft.TotalHours, 2))));
        }
        (string Time, Func<bool> IsOpen, bool Expected)[] moments =
        [
            ("2026-02-02 10:00", PackSaleHelper.IsDontGiveupPopupShowTime, true), ("2026-02-02 10:01", HardLevelOffer.IsShowTime, true), ("2026-02-02 10:14", PackSaleHelper.IsDontGiveupPopupShowTime, false),
            ("2026-02-02 10:16", PackSaleHelper.IsDontGiveupPopupShowTime, true), ("2026-02-02 10:17", HardLevelOffer.IsShowTime, true), ("2026-02-02 10:20", static () => EpisodeBundleSystem.CanShowBundle, true),
            ("2026-02-02 23:50", DailyRewardBoxPopup.IsFreeCoinPopupShowTime, true),
        ];
        foreach (var (time, isOpen, expected) in moments)
        {
            At(time);
            world.Run(() =>
            {
                if (time.EndsWith("10:20")) EpisodeBundleSystem.StartToShowBundle(3);
                Assert.Equal((time, expected), (time, isOpen()));
                if (time.EndsWith("10:00")) PackSaleHelper.EndDontGiveup(false);
                if (time.EndsWith("10:01")) HardLevelOffer.SaveNextShowTime(false);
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
        Assert.Equal((expected, "https://example.com/userTierInfo/getUserTier"), (world.Run(static () => UserTierInfo.Instance.GetUserTier()), service.Asked));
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

using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests.Monetization;

public sealed class PurchaseTests : IDisposable
{
    readonly string home = Directory.CreateTempSubdirectory("glintmoor-purchase").FullName;

    public void Dispose() => Directory.Delete(home, true);

    static World Open(string folder, IStore? store = null)
    {
        var world = new World(new WorldOptions { DataFolder = folder });
        world.Run(() =>
        {
            Startup.Prepare();
            if (store != null) OutsideServices.Current.Store = store;
            new HarrowbyInstance().Initialize();
            InAppPurchaseEx.Extras["70coins"] = static _ => Preferences.SetInt("bonus", Preferences.GetInt("bonus") + 1);
            Flow.Run(Harrowby.InitHarrowby);
        });
        world.Tick(3);
        return world;
    }

    static void Press(World world, string button) =>
        world.Run(() => world.Root.GetAllInChildren<Button>().Last(b => b.IsActive && b.Text == button).Click());
    static (int, int) Owned(World world) => world.Run(static () => (Wallet.GetItemCount("coin"), Preferences.GetInt("bonus")));

    [Fact]
    public void What_was_bought_is_there_once_whenever_the_game_ends()
    {
        var folder = Path.Combine(home, "player");
        using var world = Open(folder);
        var bought = world.Run(static () => InAppPurchaseEx.PurchaseAsync("70coins", "shop"));
        world.Tick(2);
        Press(world, "Buy");
        List<string> copies = [];
        for (var i = 0; i < 5; i++)
        {
            var copy = Path.Combine(home, $"copy{i}");
            Directory.CreateDirectory(copy);
            foreach (var file in Directory.GetFiles(folder).Where(static f => f.EndsWith(".json")))
                File.Copy(file, Path.Combine(copy, Path.GetFileName(file)));
            copies.Add(copy);
            world.Tick();
        }
        Assert.True(bought.Result);
        Assert.Equal((70, 1), Owned(world));
        // The store's book without the game's: killed between the two.
        File.Delete(Path.Combine(copies[0], "preferences.json"));
        File.WriteAllText(Path.Combine(copies[0], "purchases.json"), """{"int":{},"float":{},"text":{"a1b2":"70coins"}}""");
        foreach (var copy in copies)
            for (var start = 0; start < 2; start++)
            {
                using var later = Open(copy);
                Assert.Equal((70, 1), Owned(later));
            }
    }

    /// The store's small book still finds room where the player's save doesn't.
    [Fact]
    public void What_does_not_reach_a_full_disk_is_delivered_at_the_next_start()
    {
        string folder = Path.Combine(home, "player"), copy = Path.Combine(home, "copy");
        string obstacle = Path.Combine(folder, "preferences.json.next");
        using var world = Open(folder);
        Directory.CreateDirectory(obstacle);
        var bought = world.Run(static () => InAppPurchaseEx.PurchaseAsync("70coins", "shop"));
        world.Tick(2);
        Press(world, "Buy");
        world.Tick(5);
        Assert.True(bought.Result);
        Directory.CreateDirectory(copy);
        foreach (var file in Directory.GetFiles(folder)) File.Copy(file, Path.Combine(copy, Path.GetFileName(file)));
        Directory.Delete(obstacle);
        using var later = Open(copy);
        Assert.Equal((70, 1), Owned(later));
    }

    [Fact]
    public void What_lasts_comes_back_and_is_no_purchase_of_today()
    {
        File.WriteAllText(Path.Combine(home, "purchases.json"), """{"int":{},"float":{},"text":{"lasting adsfree2":"a1b2"}}""");
        using var world = Open(home);
        Assert.Equal((1, true, int.MaxValue),
            world.Run(static () => (Wallet.GetItemCount("adsfree"), Harrowby.IsRich, InAppPurchaseEx.IsDayAfterInAppPurchase())));
    }

    sealed class Scripted(string? reason, string? closed = null) : IStore
    {
        public IReadOnlyList<StoreProduct> Products { get; private set; } = [];
        public event Action<StorePurchase>? Delivered { add { } remove { } }
        public event Action<string, string>? Failed;
        public Task<string?> Open(IReadOnlyList<StoreProduct> products)
        {
            Products = products;
            return Task.FromResult(closed);
        }
        public void Buy(string productId)
        {
            if (reason == null) throw new InvalidOperationException("on purpose");
            Failed?.Invoke(productId, reason);
        }
        public void Confirm(string transactionId) { }
        public Task<bool> Restore() => Task.FromResult(false);
    }

    [Theory]
    [InlineData("UserCancelled", null, Reason.UserCancelled)]
    [InlineData("PaymentDeclined", null, Reason.PaymentDeclined)]
    [InlineData("something else", null, Reason.Unknown)]
    [InlineData(null, null, Reason.Unknown)]
    [InlineData("", "NoProductsAvailable", Reason.Uninitialized)]
    public void A_purchase_that_fails_changes_nothing_and_says_why(string? reason, string? closed, Reason expected)
    {
        using var world = Open(Path.Combine(home, "player"), new Scripted(reason, closed));
        for (var i = 0; i < 2; i++)
        {
            var output = world.Run(static () => Harrowby.Purchase("glintmoor.70coins", "shop"));
            world.Tick(2);
            Assert.Equal((false, expected), (output.Result.ok, output.Result.reason));
        }
        Assert.Equal((0, 0), Owned(world));
        Assert.False(world.Run(static () => Harrowby.IsPurchasing || Harrowby.IsRich));
    }
}

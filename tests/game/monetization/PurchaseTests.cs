/*
 * Checks that bought goods reach the player exactly once, and that failed purchases bring nothing.
 * Most tests run a whole game, buy the smallest bag of coins and compare Owned, which pairs the
 * coins with a bonus counted in the preferences. Interruptions are staged by killing the game,
 * filling its disk or writing the store's file beforehand. Refusals come from Scripted, a store
 * put in place before the game starts.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Monetization.Store;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Monetization;

public sealed class PurchaseTests
{
    // A game without screens, with a bonus for each purchase of the smallest bag of coins.
    static WholeGame Make(IStore? store = null) => new()
    {
        HasScreens = false,
        BeforeStart = () =>
        {
            if (store != null) OutsideServices.Current.Store = store;
            InAppPurchaseEx.Extras["70coins"] = static _ => Preferences.SetInt("bonus", Preferences.GetInt("bonus") + 1);
        },
    };

    static (int, int) Owned => (Coins, Preferences.GetInt("bonus"));

    [Fact]
    public void What_was_bought_is_there_once_whenever_the_game_ends()
    {
        using var game = Make().Open();
        var bought = InAppPurchaseEx.PurchaseAsync("70coins", "shop");
        game.Until(() => game.Find("Buy") != null);
        game.Find("Buy")!.Click();
        var found = game.KillDuring(() => game.Tick(5), static next =>
        {
            // Read before and after one more restart, because goods delivered again at the later
            // start would show only in the second pair.
            var first = Owned;
            next.Restart();
            return $"{first}, then {Owned}";
        });
        Assert.True(bought.Result);
        Assert.Equal(["(70, 1), then (70, 1)"], found);

        // The store's file knows of the purchase, but the player's save doesn't: the game was killed between the two.
        using var other = Make();
        // Written before the first start, so this file is the sole trace of the purchase and the
        // coins can come from nowhere else.
        Write(other, """{"int":{},"float":{},"text":{"a1b2":"70coins"}}""");
        // The first start has to deliver and the second has to leave it at that. A repeated
        // delivery would give (140, 2).
        for (var start = 0; start < 2; start++)
        {
            other.Open();
            Assert.Equal((70, 1), Owned);
            other.Close();
        }
    }

    /// <summary>A slip in the catalogue would sell nothing for money, or show no price.</summary>
    [Fact]
    public void Whatever_is_on_sale_has_a_price_and_brings_goods_that_exist()
    {
        using var game = Make().Open();
        var catalogue = HarrowbyInstance.Instance!;
        Assert.All(catalogue.shopItems, item =>
        {
            // Two decimals are required, so 0.99 passes while 1.9 or an empty price fails.
            Assert.Matches(@"^\d+\.\d\d$", item.price);
            // The pass and the coin bank bring what the player has collected.
            if (item.id is "magicticketvol2" or "coinbank") return;
            Assert.NotEmpty(item.rewards);
            // An item id missing from the catalogue fails here, and the id is given as the message
            // so that the faulty reward can be found.
            Assert.All(item.rewards, r => Assert.True(r.count > 0 && catalogue.GetInventoryItemByID(r.itemId) != null, r.itemId));
        });
    }

    /// <summary>The first click was on a price that lies where the question now has its answers.</summary>
    [Fact]
    public void A_double_click_on_a_price_buys_nothing()
    {
        using var game = Make().Open();
        var bought = InAppPurchaseEx.PurchaseAsync("70coins", "shop");
        game.Until(() => game.Find("Buy") != null);
        // The place is taken from the answer itself, and both pointer events follow before the
        // game ticks again, so the click falls on Buy as soon as it is there.
        var place = game.Find("Buy")!.Bounds.Center;
        Input.Current.Report(new(InputKind.PointerDown, place, 1));
        Input.Current.Report(new(InputKind.PointerUp, place, 1));
        game.Tick(5);
        // The click must not have answered the question at all. A later press on the same button
        // still buys, which shows that only the early click was ignored.
        Assert.False(bought.IsCompleted);
        game.Press("Buy");
        game.Tick(5);
        Assert.True(bought.Result);
    }

    /// <summary>
    /// Creates the folder itself, since the game may not have been opened yet. Call it before Open,
    /// so that the start finds the purchases.
    /// </summary>
    static void Write(WholeGame game, string purchases)
    {
        Directory.CreateDirectory(game.Folder);
        File.WriteAllText(Path.Combine(game.Folder, "purchases.json"), purchases);
    }

    /// <summary>The disk still has room for the store's small file, but not for the player's save.</summary>
    [Fact]
    public void What_does_not_reach_a_full_disk_is_delivered_at_the_next_start()
    {
        using var game = Make().Open();
        var obstacle = game.FillDisk();
        var bought = InAppPurchaseEx.PurchaseAsync("70coins", "shop");
        game.Press("Buy");
        game.Tick(5);
        Assert.True(bought.Result);
        // Killed while the disk is still full, so the goods are in no save. Only after that is
        // room made, and the next start has to deliver them from the store's file.
        game.Kill();
        obstacle.Delete();
        game.Open();
        Assert.Equal((70, 1), Owned);
    }

    [Fact]
    public void What_lasts_comes_back_and_is_no_purchase_of_today()
    {
        using var game = Make();
        Write(game, """{"int":{},"float":{},"text":{"lasting adsfree2":"a1b2"}}""");
        game.Open();
        // The lasting purchase restores the item and counts the player as rich, but int.MaxValue
        // shows that no day of purchase is known.
        Assert.Equal((1, true, int.MaxValue), (Wallet.GetItemCount("adsfree"), Harrowby.IsRich, InAppPurchaseEx.IsDayAfterInAppPurchase()));
    }

    /// <summary>
    /// Never delivers anything. Buy reports the given reason at once or, when it is null, throws,
    /// while closed is what Open answers.
    /// </summary>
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
        public void Buy(string productId, string title)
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
        using var game = Make(new Scripted(reason, closed)).Open();
        // The second round would fail if the first left a purchase under way.
        for (var i = 0; i < 2; i++)
        {
            var output = Harrowby.Purchase("glintmoor.70coins", "shop");
            game.Tick(2);
            Assert.Equal((false, expected), (output.Result.ok, output.Result.reason));
        }
        Assert.Equal((0, 0), Owned);
        Assert.False(Harrowby.IsPurchasing || Harrowby.IsRich);
    }
}

/*
 * Checks the wallet's counts, what it stores, and the trades built on it. Open starts the
 * catalogue inside the world and collects each reported change as text, so that tests can compare
 * amounts as well as the order of events. Stored contents are put into the preferences before
 * Open, which reads them.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Tests.Monetization;

public sealed class WalletTests : IDisposable
{
    readonly World world = new();
    readonly List<string> changes = [];

    public void Dispose() => world.Dispose();

    void Open() => world.Run(() =>
    {
        // Gives the item, the signed change and the new count, as in coin-30=70.
        Wallet.itemChangedCallback += (item, delta) => changes.Add($"{item.id}{delta:+0;-0}={item.count}");
        new HarrowbyInstance().Initialize();
        // Loading may report changes too. The list is emptied so that it holds only what the test
        // does.
        changes.Clear();
    });

    [Fact]
    public void It_counts_what_comes_and_goes()
    {
        Open();
        world.Run(() =>
        {
            Wallet.Gain("coin", 100);
            Assert.True(Wallet.Use("coin", 30));
            // Only 70 coins are left, yet this succeeds: the count stops at 0 while the full 500
            // is reported. The next use fails because nothing is left.
            Assert.True(Wallet.Use("coin", 500));
            Assert.False(Wallet.Use("coin", 1));
            Wallet.Gain("hammer", int.MaxValue);
            // A count of int.MaxValue is not used up, so this use succeeds without a reported
            // change.
            Assert.True(Wallet.Use("hammer", 3));
            Assert.False(Wallet.Use("nothing", 1));
        });
        Assert.Equal(["coin+100=100", "coin-30=70", "coin-500=0", $"hammer+{int.MaxValue}={int.MaxValue}"], changes);
    }

    [Fact]
    public void A_refund_takes_what_is_left_of_the_purchase()
    {
        Open();
        world.Run(() =>
        {
            var bundle = new ShopItem
            {
                rewards = [new() { itemId = "coin", count = 30 }, new() { itemId = "hammer", count = 5 }, new() { itemId = "rainbow", count = -1 }],
            };
            Wallet.Gain("coin", 20);
            Wallet.Gain(bundle, "iap");
            Wallet.Use("hammer", 3);
            Wallet.Refund(bundle);
            // The coins go from 50 back to 20. Only 2 of the 5 hammers are left, and the refund
            // stops at 0 instead of going to -3.
            Assert.Equal((20, 0, 0), (Wallet.GetItemCount("coin"), Wallet.GetItemCount("hammer"), Wallet.GetItemCount("rainbow")));
        });
    }

    /// <summary>
    /// The text is a flat list of ids and counts. A bad or missing count loses only its own item,
    /// but text cut off in the middle yields nothing and is kept whole under another key, because
    /// the next Save overwrites the first.
    /// </summary>
    [Theory]
    [InlineData("""["coin", 120, "hammer", 3, "unknown", 4, "rainbow"]""", 120, 3, false)]
    [InlineData("""["coin", "many", "hammer", 3]""", 0, 3, false)]
    [InlineData("""["coin", 120, "ham""", 0, 0, true)]
    public void What_was_stored_is_read_as_far_as_it_can_be_and_never_lost(string stored, int coins, int hammers, bool isDamaged)
    {
        world.Run(() => Preferences.SetString("wallet_inventory", stored));
        Open();
        world.Run(() =>
        {
            Assert.Equal((coins, hammers), (Wallet.GetItemCount("coin"), Wallet.GetItemCount("hammer")));
            Wallet.Save();
            Assert.Equal(isDamaged ? stored : "", Preferences.GetString("wallet_inventory_unreadable"));
            // Items that only a newer version knows stay in the wallet.
            Assert.Equal(stored.Contains("unknown"), Preferences.GetString("wallet_inventory").Contains("\"unknown\", 4"));
        });
    }

    [Fact]
    public void It_is_saved_when_the_game_is_put_aside()
    {
        world.Run(ApplicationEventHelper.Initialize);
        Open();
        world.Run(() =>
        {
            Wallet.Gain("coin", 5);
            ApplicationEvents.Current.Pause(true);
            // Nothing here calls Save, so the stored text can only come from the pause.
            Assert.StartsWith("""["coin", 5, """, Preferences.GetString("wallet_inventory"));
        });
    }

    [Fact]
    public void A_trade_happens_whole_or_not_at_all()
    {
        Open();
        world.Run(() =>
        {
            Wallet.Gain("coin", 60);
            var isNoted = false;
            // One coin short. Wallet.Use alone would take the 60 that are there, so the trade has
            // to compare the price first, and a refused trade must not run its callback.
            Assert.False(Trade.Make("shop", pay: ("coin", 61), get: ("hammer", 3), with: () => isNoted = true));
            Assert.Equal((60, 0, false), (Wallet.GetItemCount("coin"), Wallet.GetItemCount("hammer"), isNoted));
            Assert.True(Trade.Make("shop", pay: ("coin", 60), get: ("hammer", 3), with: () => isNoted = true));
            Assert.Equal((0, 3, true), (Wallet.GetItemCount("coin"), Wallet.GetItemCount("hammer"), isNoted));

            Trade.Give([new(25) { Where = "test" }, new() { itemName = "ready_rainbow", itemCount = 1010 }], isDoubledByAd: true);
            // The advertisement doubles 25 coins to 50. The rainbow adds nothing to its count, but
            // starts a timer of 10 minutes.
            Assert.Equal((50, 0), (Wallet.GetItemCount("coin"), Wallet.GetItemCount("ready_rainbow")));
            var timer = TimeManager.GetTimer("Infiniteready_rainbow")!;
            Assert.Equal(10, (timer.endTime - timer.startTime).TotalMinutes, 1);
        });
    }
}

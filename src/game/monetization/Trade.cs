using Glintmoor.Engine;

namespace Glintmoor.Game.Monetization;

/// <summary>The only place where goods change hands. It checks, takes, gives and reports, and all of it reaches the disk in one write.</summary>
/// <example><code>if (!Trade.Make("Continue", pay: (Goods.Coin, price))) return;</code></example>
public static class Trade
{
    /// <summary>Returns false, and changes nothing, if the player has too little.</summary>
    /// <param name="where">tells the statistics which part of the game trades</param>
    /// <param name="place">the place that the economy log names, if it isn't `where`</param>
    /// <param name="with">changes that are saved together with the trade: a record, a flag, a counter</param>
    public static bool Make(
        string where, Amount? pay = null, Amount? get = null,
        string? place = null, HarrowbyStatus? earned = null, Action? with = null)
    {
        if (pay is { Count: > 0 } price && Wallet.GetItemCount(price.Id) < price.Count) return false;
        Preferences.Together(() =>
        {
            var logger = new HarrowbyTransactionLogger();
            if (pay is { } paid) Take(paid, where, place ?? where, logger);
            if (get is { } gained) Give(gained, pay?.Id ?? where, place ?? where, logger, earned);
            with?.Invoke();
        });
        return true;
    }

    static void Take(Amount paid, string where, string place, HarrowbyTransactionLogger logger)
    {
        if (paid.Count > 0) Wallet.Use(paid.Id, paid.Count, where);
        HarrowbyLogHelper.InventoryLog(logger, HarrowbyStatus.USE, place, paid.Id, paid.Count, true);
    }

    static void Give(Amount gained, string where, string place, HarrowbyTransactionLogger logger, HarrowbyStatus? status = null)
    {
        Wallet.Gain(gained.Id, gained.Count, where);
        HarrowbyLogHelper.InventoryLog(logger, status ?? HarrowbyStatus.EARN, place, gained.Id, gained.Count, true);
    }

    /// <summary>Grants rewards. Calls that belong to the same claim share a `logger`.</summary>
    public static void Give(
        IEnumerable<RewardData.Item> rewards, HarrowbyStatus? status = null, bool isDoubledByAd = false,
        Action? with = null, HarrowbyTransactionLogger? logger = null) =>
        Preferences.Together(() =>
        {
            logger ??= new();
            foreach (var item in rewards)
            {
                var (where, coins) = (item.Where ?? "", item.coinCount);
                if (item.itemCount > RewardData.Item.TimerBase)
                    GiveTime(item.itemName!, item.itemCount - RewardData.Item.TimerBase, logger);
                else if (item.itemCount > 0) Give((item.itemName!, item.itemCount), where, where, logger, status);
                if (coins < 1) continue;
                Wallet.Gain(Goods.Coin, isDoubledByAd ? coins * 2 : coins, isDoubledByAd ? "ads" : where);
                HarrowbyLogHelper.InventoryLog(logger, status ?? HarrowbyStatus.EARN, where, Goods.Coin, coins, true);
                if (isDoubledByAd) HarrowbyLogHelper.InventoryLog(logger, HarrowbyStatus.EARN_AD, where, Goods.Coin, coins, true);
            }
            with?.Invoke();
        });

    /// <summary>Grants goods that a service names, such as the prize of a race. Those that this game doesn't know are left out.</summary>
    public static void Give(IReadOnlyCollection<Amount> goods, string where, Action? with = null) => Preferences.Together(() =>
    {
        var logger = new HarrowbyTransactionLogger();
        foreach (var amount in goods)
            if (Wallet.Get(amount.Id) != null) Give(amount, where, where, logger);
            else Debugger.Error($"Trade : {amount.Id} is in no wallet");
        with?.Invoke();
    });

    static void GiveTime(string id, int minutes, HarrowbyTransactionLogger logger)
    {
        TimeManager.Prolong(TimeManager.InfiniteKey(id), minutes);
        var worth = Goods.Of(id).PassWorth * minutes / 5;
        HarrowbyLogHelper.SendLog(logger, HarrowbyStatus.EARN, "SEASON_PREMIUMPASS", id, minutes, worth, minutes);
    }

    /// <summary>Grants the unlimited use of a booster for some minutes.</summary>
    public static void GiveTime(string id, int minutes, string place) => Preferences.Together(() =>
    {
        TimeManager.Prolong(TimeManager.InfiniteKey(id), minutes);
        var timer = id + "_timer";
        var worth = HarrowbyLogHelper.GetInfiniteItemPrice(timer, minutes);
        HarrowbyLogHelper.SendLog(new(), HarrowbyStatus.EARN, place, timer, minutes, worth, minutes);
    });

    /// <summary>Grants what was bought for money.</summary>
    public static void Receive(ShopItem item, string where) => Preferences.Together(() => Wallet.Gain(item, where));

    /// <summary>Timed goods turn into time at once and leave the wallet again.</summary>
    public static void TurnIntoTime(InventoryItem item, int minutes)
    {
        if (minutes < 1 || Goods.Find(item.id)?.TimeOf is not { } booster) return;
        TimeManager.Prolong(TimeManager.InfiniteKey(booster), minutes);
        Wallet.Use(item.id, minutes);
    }

    /// <summary>Takes used goods out of the wallet. They were reported already when the player chose to use them.</summary>
    public static void Settle(IEnumerable<Amount> used) => Preferences.Together(() =>
    {
        foreach (var (id, count) in used) Wallet.Use(id, count);
    });
}

using Glintmoor.Engine;
using Glintmoor.Game.Analytics.CommonLog;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using AnalyticsHelper = Glintmoor.Game.Analytics.AnalyticsHelper;

namespace Glintmoor.Game.Monetization;

/// <summary>Prices the game's items and adds up what the player spends and earns.</summary>
public static class HarrowbyLogHelper
{
    const int FirstDays = 3, LongTimer = 60;

    public static void SendIapLog(string where, string shopItemId) => HarrowbyLogger.SendIapLog(where, shopItemId);

    public static void InventoryLog(HarrowbyStatus status, string where, string itemId, int count) =>
        InventoryLog(new HarrowbyTransactionLogger(), status, where, itemId, count, true);

    public static void InventoryLog(
        HarrowbyTransactionLogger logger, HarrowbyStatus status, string where, string itemId, int count, bool isCounting)
    {
        SaveAccumulateData(status, itemId, count, isCounting);
        logger.SendInventoryLog(status, where, itemId, count);
    }

    public static void SendLog(
        HarrowbyTransactionLogger logger, HarrowbyStatus status, string where,
        string itemId, int count, float totalPrice, int totalCount) =>
        logger.SendLog(status, where, itemId, count, totalPrice, totalCount);

    public static void SendBuyLog(HarrowbyTransactionLogger logger, string where, string shopItemId, string shopItemPriceString) =>
        logger.SendBuyLog(where, shopItemId, shopItemPriceString);

    public static void SetStageName(string stageName) => HarrowbyStage.SetStageName(stageName);
    public static void SetNormalValues() => Load(static g => g.Worth);
    public static void SetSpecialValues() => Load(static g => g.LongWorth);

    static void Load(Func<Goods, float> worth)
    {
        foreach (var goods in Goods.All) HarrowbyLogger.SetValue(goods.Id, worth(goods));
    }

    /// <summary>Whole days.</summary>
    public static int GetInstalledTimeSpan() => (World.Current.Clock.Now.DateTime - Profile.InstallTime).Days;

    public static bool IsExpensiveInfinityItem(string itemId, int itemCount) =>
        itemId.EndsWith("_timer", StringComparison.Ordinal) && itemCount > LongTimer;
    public static float GetInfiniteItemPrice(string itemId, int time)
    {
        if (Goods.Find(itemId) is not { } goods) return 0;
        return (time < LongTimer ? goods.Worth : goods.LongWorth) * time;
    }

    static void SaveAccumulateData(HarrowbyStatus status, string itemId, int count, bool isCounting)
    {
        var isSpending = status == HarrowbyStatus.USE && itemId == "coin";
        if (count < 1 || !isSpending && status != HarrowbyStatus.EARN_AD || Goods.Find(itemId)?.Worth is not { } value) return;
        var kind = isSpending ? "" : "RewardEarn";
        Add(isSpending ? "Amount" : kind, value * count);
        if (isCounting) Add(kind + "Count", 1);
        var tier = UserTierInfo.Instance;
        AnalyticsHelper.LogEvent(
            "NonPU_segment_status",
            tier.GetNonPUUserTier().ToString(),
            tier.GetNonPUScore(),
            tier.ScoresText,
            DataManager.IsRich,
            GetInstalledTimeSpan());
    }

    static void Add(string kind, float more)
    {
        string first = $"Accumulated3Day{kind}Key", whole = $"Accumulated{kind}Key";
        var isNew = GetInstalledTimeSpan() <= FirstDays;
        var sum = Preferences.GetFloat(isNew ? first : whole) + more;
        if (isNew) Preferences.SetFloat(first, sum);
        Preferences.SetFloat(whole, sum);
    }
}

/// <summary>The older log of what was given and why.</summary>
public static class EconomyLog
{
    public enum LOG_ITEM { NONE, COIN, CROSS_HAMMER, HAMMER, RAINBOW }
    public enum LOG_FROM
    {
        BOOSTER_BUYNG, FIRST_OPEN, TUTORIAL, STAGE_CLEAR, CONTINUE, DAILY_REWARD,
        ON_PLAYING, FOR_STARTER, FREE_DAILY, NOTIFICATION, DAILY_MISSION, NONE,
    }

    static readonly Dictionary<LOG_ITEM, float> price = new()
    {
        [LOG_ITEM.COIN] = 1.98f, [LOG_ITEM.CROSS_HAMMER] = 69.3f, [LOG_ITEM.HAMMER] = 46.2f, [LOG_ITEM.RAINBOW] = 92.4f,
    };

    public static void SendEconomyLog(LOG_FROM from, int logType, string item, int quantity)
    {
        var value = GetItem(item) is var kind && price.TryGetValue(kind, out var worth) ? worth * quantity : -quantity;
        AnalyticsHelper.LogEvent("Economy", from.ToString(), item, logType, value, GorvUtils.GM.OrNone()?.CurrentLevel?.GlobalIndex ?? -1);
    }

    public static LOG_ITEM GetItem(string value) => value.ToLowerInvariant() switch
    {
        var v when v.Contains("coin") => LOG_ITEM.COIN,
        var v when v.Contains("cross_hammer") => LOG_ITEM.CROSS_HAMMER,
        var v when v.Contains("hammer") => LOG_ITEM.HAMMER,
        var v when v.Contains("rainbow") => LOG_ITEM.RAINBOW,
        _ => LOG_ITEM.NONE,
    };

    public static LOG_FROM ToEconomyFromParam(string value) =>
        Enum.TryParse<LOG_FROM>(value, ignoreCase: true, out var from) && Enum.IsDefined(from) ? from
            : value.Contains("clear") ? LOG_FROM.STAGE_CLEAR
            : LOG_FROM.NONE;
}

using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Rewards;

namespace Glintmoor.Game.Events.Daily.Calendar;

/// <summary>A chest for each day, seven of them in a row. After a missed day the player starts over, or watches a video to go on.</summary>
public static class GlintmoorDailyRewardV2
{
    public const int Days = 7;
    const string DateKey = "DailyRewardV2DateTime", DayKey = "DailyRewardV2", CoinSuffix = "CoinReward", Where = "DAILY_REWARD";
    const int FirstLevel = 20, FewCoins = 80;

    sealed record Day(int Coins, string Items, string Chest);

    static readonly Day[] days =
    [
        new(5, "ready_linebreaker", "BlueChest"), new(7, "hammer", "BlueChest"), new(10, "ready_bombbreaker", "BlueChest"),
        new(15, "cross_hammer", "StarChest"), new(15, "ready_rainbow", "StarChest"), new(15, "rainbow", "StarChest"),
        new(30, "ready_linebreaker,ready_bombbreaker,ready_rainbow", "GoldChest"),
    ];

    static PlayerConfig config => DataManager.Config;
    static Day? Of(int day) => days.ElementAtOrDefault(day - 1);

    public static DateTime Today => Midnight.Today;
    public static bool IsAvailableLevel => DataManager.PlayedMaxLevel >= FirstLevel;

    // ---- What is kept, in two places ----

    public static string GetCountPrefixKey(int count) => DayKey + count.ToString(CultureInfo.InvariantCulture);

    static bool IsSet(string key) => Preferences.GetInt(key) == 1 || config.HasKey(key) && config.Get(key, 0) == 1;

    static void Set(string key, bool value)
    {
        config.Set(key, value ? 1 : 0);
        Preferences.SetInt(key, value ? 1 : 0);
    }

    public static string DateTimeString
    {
        get => config.HasKey(DateKey) ? config.Get(DateKey, "") : Preferences.GetString(DateKey);
        set
        {
            config.Set(DateKey, value);
            Preferences.SetString(DateKey, value);
        }
    }

    /// <summary>Reads the date as it was written, without converting it to the time zone where the player is now.</summary>
    public static bool TryParseDatetime(string text, out DateTime date)
    {
        var isRead = DateTimeOffset.TryParseExact(text, "o", CultureInfo.InvariantCulture, DateTimeStyles.None, out var written)
            || DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out written);
        date = isRead ? written.DateTime : DateTime.MinValue;
        return isRead;
    }

    static DateTime? LastDay => TryParseDatetime(DateTimeString, out var date) ? date.Date : null;

    public static bool IsReceivedOnDay(int day) => IsSet(GetCountPrefixKey(day));
    public static bool IsReceivedOnDayCoinReward(int day) => IsSet(GetCountPrefixKey(day) + CoinSuffix);

    public static void SetReceivedOnDay(int day, bool isReceived, bool isCoinReward)
    {
        Set(GetCountPrefixKey(day), isReceived);
        Set(GetCountPrefixKey(day) + CoinSuffix, isCoinReward);
    }

    // ---- Where the player stands ----

    /// <summary>
    /// Whether there's a chest to open today. Not if the last one was opened "tomorrow", as after a journey west.
    /// If it was opened even later, the clock was wrong then, and there's one today.
    /// </summary>
    public static bool IsRewardDay() =>
        ServerTime.Instance.IsValidServerTime && (LastDay is not { } last || (Today - last).Days is > 0 or < -1);

    /// <summary>Whether the player has missed at least one day since the last chest.</summary>
    public static bool IsExpireReward() => ServerTime.Instance.IsValidServerTime && LastDay is { } last && (Today - last).Days > 1;

    /// <summary>The next chest to open, from 1 on. After the seventh this starts a new row; <see cref="NextDay"/> changes nothing.</summary>
    public static int GetRewardDay()
    {
        if (LastDay != null && IsReceivedOnDay(Days)) ResetRewardDays(false);
        return NextDay;
    }

    public static int NextDay =>
        LastDay == null || IsReceivedOnDay(Days) ? 1 : Enumerable.Range(1, Days - 1).LastOrDefault(IsReceivedOnDay) + 1;

    public static void ResetRewardDays(bool isDeleteDateTime) => Preferences.Together(() =>
    {
        for (var day = 1; day <= Days; day++) SetReceivedOnDay(day, false, false);
        if (isDeleteDateTime) DateTimeString = "";
    });

    public static void MarkTodayReward(int rewardDay, bool isCoinReward) => Preferences.Together(() =>
    {
        var today = DateTime.SpecifyKind(Today, DateTimeKind.Unspecified);
        var midnight = new DateTimeOffset(today, World.Current.Clock.Zone.GetUtcOffset(today));
        DateTimeString = midnight.ToString("o", CultureInfo.InvariantCulture);
        SetReceivedOnDay(rewardDay, true, isCoinReward);
    });

    // ---- What's in the chests ----

    public static string GetRewardItem(int day) => Of(day)?.Items ?? "";
    public static int GetCoinCount(int day) => Of(day)?.Coins ?? 0;
    public static string ChestOf(int day) => Of(day)?.Chest ?? "RedChest";

    /// <summary>Only players with few coins get some.</summary>
    public static int GetDailyRewardCoin(int day) => Wallet.GetItemCount(Goods.Coin) <= FewCoins ? GetCoinCount(day) : 0;

    public static ChestContent GenerateRewardExParameter(int day)
    {
        List<RewardData.Item> items = [];
        if (GetDailyRewardCoin(day) is > 0 and var coins) items.Add(new(coins) { Where = Where });
        var boosters = GetRewardItem(day).Split(',', StringSplitOptions.RemoveEmptyEntries);
        items.AddRange(boosters.Select(static id => new RewardData.Item(0, id) { Where = Where }));
        return new(items, "Daily Reward", ChestOf(day)) { TitleImage = "txt_dailyreward" };
    }

    /// <summary>Gives the player today's chest and marks the day as received, in one write. Returns null if today has no chest.</summary>
    public static ChestContent? Claim(bool startsAnew = false)
    {
        if (!IsRewardDay()) return null;
        ChestContent? chest = null;
        Preferences.Together(() =>
        {
            if (startsAnew) ResetRewardDays(true);
            var day = GetRewardDay();
            chest = GenerateRewardExParameter(day);
            var hasCoins = GetDailyRewardCoin(day) > 0;
            Trade.Give(chest.rewardItems, with: () => MarkTodayReward(day, hasCoins));
        });
        return chest;
    }
}

/*
 * Keeps daily counts, the cap on rewarded videos and the waits between free booster offers, nearly
 * all in Preferences. Nothing is cleared by a timer at midnight: a stored day or time is compared
 * with the present one when someone asks. The clocks differ: day counters use Midnight, the cap
 * uses the World's clock and booster offers use the server's time. The cap works only through its
 * callers, who must ask CanShowAdMore before a video and report it with CountAdView afterwards.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Monetization.Ads;

/// <summary>What the player watched and bought today.</summary>
public static class RewardVideoAds
{
    public const string NotifyKey = "DailyFreeNotify";
    const string PlayBoosterDateKey = "PlayBoosterRewardWatchDate", TotalKey = "IapPurchase_TotalCount", DayForm = "yyyy-MM-dd";

    /// <summary>
    /// The names are parts of the saved keys, such as "DailyFreeCoin_Count" and
    /// "IapPurchase_TodayCount"; renaming one loses the saved count.
    /// </summary>
    static readonly DayCounter freeCoins = new("DailyFreeCoin"), purchases = new("IapPurchase", "IapPurchase_TodayCount");

    static string today => Midnight.Today.ToString(DayForm, CultureInfo.InvariantCulture);

    public static bool IsAvailableRewardVideoAds() => Reachability.Current.IsReachable && AdManager.Instance.IsPossibleToShowVideo();

    public static void WriteRewardVideoCustomLog(string zone, Video.Result result) =>
        AnalyticsHelper.LogEvent("RewardVideoAdAllowedStatus", zone, "ALL", result.ToString(), Device.Phone.Current.MemoryMegabytes);

    public static void SavePlayBoosterRewardWatchDate() => Preferences.SetString(PlayBoosterDateKey, today);
    /// <summary>
    /// With nothing saved the texts differ, so the offer is open. It opens again at midnight, not
    /// after 24 hours.
    /// </summary>
    public static bool IsAvailablePlayBoosterRewardAds() => Preferences.GetString(PlayBoosterDateKey) != today;

    // ---- The daily box ----

    public static int GetDailyFreeCoinCount() => freeCoins.Count;

    /// <summary>Counts one of today's chests as opened, and sets `IsNotified`.</summary>
    public static void AddDailyFreeCoinCount()
    {
        freeCoins.Add();
        SetNotify();
    }

    /// <summary>
    /// Leaves the notify flag alone; that needs ResetNotify.
    /// </summary>
    public static void ResetDailyFreeCoin() => freeCoins.Reset();

    public static bool IsNotified => DataManager.Config.Get(NotifyKey, 0) == 1;
    public static void SetNotify() => DataManager.Config.Set(NotifyKey, 1);
    public static void ResetNotify() => DataManager.Config.Set(NotifyKey, 0);

    // ---- Purchases ----

    public static void AddIapPurchaseCount()
    {
        purchases.Add();
        // This total never goes back, so IsIapPurchase stays true after one purchase while
        // IsTodayIapPurchase turns false at midnight.
        Preferences.SetInt(TotalKey, Preferences.GetInt(TotalKey) + 1);
    }

    public static bool IsTodayIapPurchase() => purchases.Count > 0;
    public static bool IsIapPurchase() => Preferences.GetInt(TotalKey) > 0;
}

/// <summary>Counts until the next local midnight. What was counted on a day that's still to come, by a clock that ran ahead, is forgotten.</summary>
sealed class DayCounter(string name, string? countKey = null)
{
    readonly string reset = name + "_ResetTime", count = countKey ?? name + "_Count";

    /// <summary>
    /// The next midnight serves as the name of the current day: it is the same number all day long
    /// and changes with the date.
    /// </summary>
    static int Tomorrow => (int)(Midnight.Today.AddDays(1).ToTimestamp() / 1000);

    /// <summary>
    /// A count of 3 with yesterday's stamp reads as 0, although the 3 is still stored.
    /// </summary>
    public int Count => Preferences.GetInt(reset) == Tomorrow ? Preferences.GetInt(count) : 0;

    public void Add()
    {
        // The count must be written before the stamp. With yesterday's 3 stored, Count is 0 and
        // this writes 1; with the stamp renewed first, it would write 4.
        Preferences.SetInt(count, Count + 1);
        Preferences.SetInt(reset, Tomorrow);
    }

    public void Reset() => Preferences.SetInt(count, 0);
}

/// <summary>No player sees more rewarded videos a day than the cap allows.</summary>
public static class RewardCapHelper
{
    const string CountKey = "FIRB_REWARD_AD_COUNT", DateKey = "LATEST_DATE", CapKey = "FIRB_REMOTE_CONFIG_reward_cap";
    const string ContinueKey = "AD_CONTINUE_WATCHED", TimeForm = "yyyyMMddHHmmss";

    static DateTime now => World.Current.Clock.Now.DateTime;

    /// <summary>Raised for each video that was watched, with their number today.</summary>
    public static event Action<int> Counted
    {
        // Handlers are held in the current World's State, so remove them while the same World is
        // current.
        add => World.Current.Get<State>().Counted += value;
        remove => World.Current.Get<State>().Counted -= value;
    }

    public static void ResetADCount()
    {
        var today = now.ToString("yyyyMMdd", CultureInfo.InvariantCulture);
        // Any other date clears the count, an earlier one included.
        if (Preferences.GetString(DateKey) == today) return;
        Preferences.SetString(DateKey, today);
        Preferences.SetInt(CountKey, 0);
    }

    public static void CountAdView()
    {
        // Without this the first video after midnight would be added to yesterday's count.
        ResetADCount();
        Preferences.SetInt(CountKey, Preferences.GetInt(CountKey) + 1);
        World.Current.Get<State>().Counted?.Invoke(Preferences.GetInt(CountKey));
    }

    public static bool CanShowAdMore()
    {
        ResetADCount();
        // No stored cap reads as -1, which means no limit. A cap of 0 allows none, and a cap of 5
        // allows a video at a count of 4 but not at 5.
        return Preferences.GetInt(CapKey, -1) is var cap && (cap < 0 || Preferences.GetInt(CountKey) < cap);
    }

    /// <summary>Notes that a video has earned the player a continue today.</summary>
    public static void MarkToday() => Preferences.SetString(ContinueKey, now.ToString(TimeForm, CultureInfo.InvariantCulture));

    /// <summary>
    /// Missing or unreadable text counts as passed. Otherwise a full 24 hours must go by: marked at
    /// 20:00, it stays false until 20:00 the next day.
    /// </summary>
    public static bool IsPassedADaySinceADContinue() =>
        !DateTime.TryParseExact(
            Preferences.GetString(ContinueKey), TimeForm, CultureInfo.InvariantCulture, DateTimeStyles.None, out var last)
            || now - last >= TimeSpan.FromDays(1);

    sealed class State { public Action<int>? Counted; }
}

/// <summary>When an offer of a free booster may come again.</summary>
public sealed class FreeBoosterConditionChecker(string boosterKey, int noThanksLimit, TimeSpan timeWhenShow, TimeSpan timeWhenSkip)
{
    /// <summary>
    /// Checkers made with the same boosterKey share their saved state.
    /// </summary>
    readonly string timeKey = "TimeToShow" + boosterKey, skipKey = "readyBoosterNoThanksCount" + boosterKey;
    readonly string skipDateKey = "NoThanksDate" + boosterKey;

    static DateTime now => ServerTime.Instance.GetServerTime();

    public int NoThanksLimit => noThanksLimit;
    /// <summary>
    /// CanShowFreeBooster doesn't look at this count. Callers who want the limit compare it with
    /// NoThanksLimit themselves.
    /// </summary>
    public int NoThanksCount { get => Preferences.GetInt(skipKey); set => Preferences.SetInt(skipKey, value); }

    public DateTime TimeToShow { get => GetDate(timeKey); set => SetDate(timeKey, value); }

    /// <summary>Kept on the disk, but no rule reads or sets this date.</summary>
    public DateTime NoThanksDate { get => GetDate(skipDateKey); set => SetDate(skipDateKey, value); }

    /// <summary>
    /// The "o" form and RoundtripKind bring back the same time and kind. Nothing saved gives the
    /// earliest date, so a first offer is due at once.
    /// </summary>
    static DateTime GetDate(string key) =>
        DateTime.TryParse(Preferences.GetString(key), CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var time)
            ? time
            : DateTime.MinValue;

    static void SetDate(string key, DateTime date) => Preferences.SetString(key, date.ToString("o", CultureInfo.InvariantCulture));

    public bool CheckForBasicFlow() => TimeToShow <= now;
    /// <summary>
    /// Asking can write: CanShowAdMore clears the count when the day has changed.
    /// </summary>
    public bool CanShowFreeBooster() =>
        CheckForBasicFlow() && RewardCapHelper.CanShowAdMore() && AdManager.Instance.IsPossibleToShowVideo();
    /// <summary>
    /// Shows nothing itself. It only starts the wait until the next offer; playing the video and
    /// counting it are up to the caller.
    /// </summary>
    public void ShowAd() => TimeToShow = now + timeWhenShow;

    public void Skip()
    {
        TimeToShow = now + timeWhenSkip;
        NoThanksCount++;
    }
}

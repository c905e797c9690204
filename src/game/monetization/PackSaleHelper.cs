using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Monetization;

/// <summary>When the timed offers are open. All of it by the device's own clock.</summary>
public static class PackSaleHelper
{
    public const string BEGINNER_BUNDLE_BUY = "BEGINNER_BUNDLE_BUY", DONT_GIVEUP_SHOW = "DGU_BUNDLE_SHOW",
        DONT_GIVEUP_PREMIUM_TIMING = "DONT_GIVEUP_PREMIUM_TIMING", DONT_GIVEUP_PURCHASE_TIMING = "DONT_GIVEUP_PURCHASE_TIMING";
    public const int BEGINNER_BUNDLE_SHOW_LEV = 9;
    const string StarterShownKey = "StarterBundlePopupShowTime", WeekendViewsKey = "weekend2ViewCount";
    const string WeekendKey = "lastWeekendTime", DayForm = "yyyyMMdd", TimeForm = "yyyyMMddHHmmss";
    const int FewCoins = 300;

    static DateTime now => World.Current.Clock.Now.DateTime;
    static string Text(DateTime time, string form) => time.ToString(form, CultureInfo.InvariantCulture);

    // ---- Weekend ----

    public static bool IsWeekendDay => now.DayOfWeek is DayOfWeek.Saturday or DayOfWeek.Sunday;

    /// <summary>The midnight after Sunday; on other days the sale is over.</summary>
    public static DateTime WeekendBundleSaleEndTime =>
        now.DayOfWeek switch { DayOfWeek.Saturday => now.Date.AddDays(2), DayOfWeek.Sunday => now.Date.AddDays(1), _ => now };

    public static TimeSpan WeekendBundleSaleLeft => World.Current.Clock.Until(WeekendBundleSaleEndTime);

    /// <summary>The weekend's bundle. Players who have bought something before see the larger one, twice a weekend.</summary>
    public static string SelectWeekendBundle() => WeekendViews < 2 && DataManager.IsRich ? "weekendbundle2" : "weekendbundle1";

    public static void CountWeekendView()
    {
        Preferences.SetInt(WeekendViewsKey, WeekendViews + 1);
        Preferences.SetInt(WeekendKey, thisWeekend);
    }

    public static void ForgetWeekendViews() => Preferences.SetInt(WeekendViewsKey, 0);

    // Each weekend counts anew. Its whole date is kept, as the first Mondays of February and March may have the same number.
    static int WeekendViews => Preferences.GetInt(WeekendKey) == thisWeekend ? Preferences.GetInt(WeekendViewsKey) : 0;
    static int thisWeekend => int.Parse(Text(WeekendBundleSaleEndTime, DayForm), CultureInfo.InvariantCulture);

    // ---- Starter ----

    public static DateTime StarterBundleSpecialOfferEndTime => now.Date.AddDays(7);
    public static TimeSpan StarterBundleSpecialOfferLeft => World.Current.Clock.Until(StarterBundleSpecialOfferEndTime);
    public static bool IsStarterBundleBought => DataManager.Config.Get(BEGINNER_BUNDLE_BUY, 0) == 1;

    /// <summary>Once a day, for players who have looked around and paid nothing yet.</summary>
    public static bool IsStarterBundlePopupShowTime() =>
        Root.Data!.TotalClearedLevelCount >= BEGINNER_BUNDLE_SHOW_LEV
            && !IsStarterBundleBought
            && Preferences.GetString(StarterShownKey) != Text(now, DayForm)
            && UserTierInfo.Instance.IsNonPUTargetUser();

    /// <summary>Additional coins in the starter bundle for the players at whom it's aimed.</summary>
    public static int StarterBonus => UserTierInfo.Instance.IsNonPUTargetUser() ? 30 : 0;

    /// <summary>Grants the bonus of the starter bundle, which can only be bought once.</summary>
    public static void TakeStarterBundle()
    {
        if (StarterBonus > 0) Trade.Give([new(StarterBonus) { Where = "iap" }]);
        DataManager.Config.Set(BEGINNER_BUNDLE_BUY, 1);
    }

    public static void SaveStarterBundlePopupShowTime() => Preferences.SetString(StarterShownKey, Text(now, DayForm));

    // ---- For a day ----

    public static DateTime PackSaleEndTime => now.Date.AddDays(1);
    public static TimeSpan PackSaleRemianTime => PackSaleEndTime - now;

    /// <summary>The farthest level that's cleared, as reports name it.</summary>
    public static string HighStageInfo => Root.Data!.GetLevel(Root.Data.TotalClearedLevelCount - 1) is { theme: { } theme } level
        ? $"000_NORMAL/{theme.Index:D3}_{theme.id}/{level.GlobalIndex}"
        : "000_NORMAL/None";

    // ---- After a lost level ----

    public static bool IsDontGiveupPopupShowTime()
    {
        var (time, next) = (Text(now, TimeForm), Preferences.GetString(DONT_GIVEUP_SHOW));
        if (next.Length == 0) return true;
        Debugger.Debug($"Help with a lost level comes after {next}, and it's {time}");
        if (string.CompareOrdinal(time, next) > 0) return true;
        var last = Preferences.GetString(DONT_GIVEUP_PURCHASE_TIMING);
        return DateTime.TryParseExact(last, TimeForm, CultureInfo.InvariantCulture, DateTimeStyles.None, out var bought)
            && Wallet.GetItemCount(Goods.Coin) < FewCoins
            && (now - bought).TotalMinutes >= 15;
    }

    /// <summary>A purchase makes the next offer the larger one.</summary>
    public static void EndDontGiveup(bool isPurchased)
    {
        Preferences.SetString(DONT_GIVEUP_SHOW, GetNextDontGiveupPopupShowTime(isPurchased));
        Preferences.SetInt(DONT_GIVEUP_PREMIUM_TIMING, isPurchased ? 1 : 0);
        if (isPurchased) Preferences.SetString(DONT_GIVEUP_PURCHASE_TIMING, Text(now, TimeForm));
    }

    /// <summary>For developers: lets the offer come again from the next second on.</summary>
    public static void ForceDontGiveup(bool isPremium)
    {
        Preferences.SetString(DONT_GIVEUP_SHOW, Text(now, TimeForm));
        Preferences.SetInt(DONT_GIVEUP_PREMIUM_TIMING, isPremium ? 1 : 0);
    }

    public static string GetNextDontGiveupPopupShowTime(bool isPurchased) =>
        Text(isPurchased ? now.AddHours(6) : now.AddMinutes(15), TimeForm);
}

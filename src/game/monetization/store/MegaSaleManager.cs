using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Monetization.Store;

/// <summary>A day's sale of one great bundle. It is switched off: its badge stays hidden, and the store doesn't list it.</summary>
public static class MegaSaleManager
{
    public const string BundleID = "megasalebundle", PurchaseTimeKey = "MegaSalePurchaseTime", PromotionTimeKey = "MegaSalePromotionTime";
    const string TimeForm = "yyyyMMddHHmmss";
    const int Hours = 24, PauseDays = 4, DaysAfterPurchase = 3;

    static DateTime now => World.Current.Clock.Now.DateTime;
    static void Store(string key) => Preferences.SetString(key, now.ToString(TimeForm, CultureInfo.InvariantCulture));

    public static bool IsMegaSalePromotionTime() => false;

    /// <summary>When the last sale ends or has ended. A time long ago if there was none.</summary>
    public static DateTime GetPromotionEndTime()
    {
        var text = Preferences.GetString(PromotionTimeKey);
        _ = DateTime.TryParseExact(text, TimeForm, CultureInfo.InvariantCulture, DateTimeStyles.None, out var start);
        return start.AddHours(Hours);
    }

    public static TimeSpan Left => World.Current.Clock.Until(GetPromotionEndTime());

    /// <summary>Whether the sale runs. Four days after the last one, the call begins a new one.</summary>
    public static bool IsPromotionTime()
    {
        if (now <= GetPromotionEndTime()) return true;
        if ((now - GetPromotionEndTime()).Days < PauseDays) return false;
        SetMegaSalePromotionStartTime();
        return true;
    }

    public static void SetMegaSalePromotionStartTime() => Store(PromotionTimeKey);
    public static void SetMegaSalePurchaseTime() => Store(PurchaseTimeKey);
    public static bool IsPurchased() => !string.IsNullOrWhiteSpace(Preferences.GetString(PurchaseTimeKey));
    public static bool Is24HoursAfterInstallation() => (now - Profile.InstallTime).Days >= 1;
    public static bool Is4DayAfterInAppPurchase() => InAppPurchaseEx.IsDayAfterInAppPurchase() > DaysAfterPurchase;
}

using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Platform;
using Glintmoor.Game.Toolkit;

namespace Glintmoor.Game.Monetization.Store;

public static class SeasonEventEx
{
    public static bool HasUnlock(this SeasonEvent season) => DataManager.PlayedMaxLevel >= season.unlockLevel;
    public static DateTime GetStartTime(this SeasonEvent season) => Read(season.startDate);
    public static DateTime GetEndTime(this SeasonEvent season) => Read(season.endDate);
    public static TimeSpan GetTimeLeft(this SeasonEvent season) => season.GetEndTime() - DatePrefsUtils.GetStandardTime();
    static DateTime Read(string date) => DateTime.TryParse(date, CultureInfo.InvariantCulture, out var time) ? time : DateTime.MinValue;
}

/// Which season's offers are open, and what the player has seen and bought of them. Nothing is open before <see cref="Init"/>.
public sealed class SeasonManager : Singleton<SeasonManager>
{
    public const string BundleTimeFormat = "yyyy-MM-dd";
    const string SeenNormal = "HasSeenNormalBundleToday", SeenSerial = "HasSeenSerialBundleToday", SeenClosing = "HasSeenNormalBundleClosePopupToday";

    public SeasonEvent? NormalBundleEvent { get; private set; }
    public SeasonEvent? SerialBundleEvent { get; private set; }
    public SeasonEvent? SpecialSeasonEvent { get; private set; }
    public bool HasNormalBundle { get; private set; }
    public bool HasSerialBundle { get; private set; }
    public bool HasSpecialEvent { get; private set; }
    public SeasonEventType CurrentSpecialEvent { get; private set; }

    /// Chooses the first of each kind in the table's order.
    public async Task Init()
    {
        var now = DatePrefsUtils.GetStandardTime();
        var live = (await SorvikManager.Instance.GetDataAsync<SeasonEvent>()).Where(s => s.GetStartTime() <= now && now <= s.GetEndTime()).ToArray();
        HasNormalBundle = Take(live.FirstOrDefault(static s => s.normalBundleID.Length > 0), s => NormalBundleEvent = s);
        HasSerialBundle = Take(live.FirstOrDefault(static s => s.serialBundleID.Count > 0), s => SerialBundleEvent = s);
        HasSpecialEvent = Take(live.FirstOrDefault(static s => s.eventType != SeasonEventType.None), s => (SpecialSeasonEvent, CurrentSpecialEvent) = (s, s.eventType));
        if (HasNormalBundle) InAppPurchaseEx.Extras[NormalBundleEvent!.normalBundleID] = static _ => Instance.HasBoughtNormalBundle = true;
        foreach (var id in HasSerialBundle ? SerialBundleEvent!.serialBundleID : []) InAppPurchaseEx.Extras[id] = _ => DataManager.Config.Set(id, 1);
    }

    static bool Take(SeasonEvent? season, Action<SeasonEvent> keep)
    {
        if (season != null) keep(season);
        return season != null;
    }

    // ---- By event ----

    static bool Has(string key) => Preferences.GetInt(key) == 1;
    static void Set(string key, bool value) => Preferences.SetInt(key, value ? 1 : 0);

    public bool HasBoughtNormalBundle { get => Has("AlreadyBuyNormalBundle_" + NormalBundleEvent?.name); set => Set("AlreadyBuyNormalBundle_" + NormalBundleEvent?.name, value); }
    public bool HasBoughtSerialBundle { get => Has("AlreadyBuySerialBundle_" + SerialBundleEvent?.name); set => Set("AlreadyBuySerialBundle_" + SerialBundleEvent?.name, value); }
    public bool HasSeenNewsPopup { get => Has("AlreadySeenNewsPopup_" + NormalBundleEvent?.name); set => Set("AlreadySeenNewsPopup_" + NormalBundleEvent?.name, value); }

    /// What the store lists.
    public string? NormalBundleOnSale => HasNormalBundle && NormalBundleEvent!.HasUnlock() && !HasBoughtNormalBundle ? NormalBundleEvent!.normalBundleID : null;

    // ---- By day ----

    static string today => Midnight.Today.ToString(BundleTimeFormat, CultureInfo.InvariantCulture);

    public static bool HasSeenNormalBundleToday => Preferences.GetString(SeenNormal) == today;
    public static bool HasSeenSerialBundleToday => Preferences.GetString(SeenSerial) == today;
    public static bool HasSeenNormalBundleClosePopupToday => Preferences.GetString(SeenClosing) == today;
    public static void MarkNormalBundleToday() => Preferences.SetString(SeenNormal, today);
    public static void MarkSerialBundleToday() => Preferences.SetString(SeenSerial, today);
    public static void MarkNormalBundleClosePopupToday() => Preferences.SetString(SeenClosing, today);

    /// They wait in the lobby for the player.
    public bool IsNormalBundleDue => HasNormalBundle && !HasSeenNormalBundleToday && NormalBundleEvent!.HasUnlock();
    public bool IsSerialBundleDue => HasSerialBundle && !HasSeenSerialBundleToday && SerialBundleEvent!.HasUnlock();
}

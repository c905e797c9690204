using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Monetization.Store;

public static class SeasonEventEx
{
    /// <summary>Part of the bundles' ids in chains that end with a gift. These bundles are sold in two variants, one of them `ForPayers`.</summary>
    public const string BonusChain = "birthdaya";
    public static string ForPayers(string id) => id.Replace(BonusChain, "birthdayb");

    public static bool HasUnlock(this SeasonEvent season) => DataManager.PlayedMaxLevel >= season.unlockLevel;
    public static DateTime GetStartTime(this SeasonEvent season) => Read(season.startDate);
    public static DateTime GetEndTime(this SeasonEvent season) => Read(season.endDate);
    public static TimeSpan GetTimeLeft(this SeasonEvent season) => Midnight.Until(season.GetEndTime());
    static DateTime Read(string date) => DateTime.TryParse(date, CultureInfo.InvariantCulture, out var time) ? time : DateTime.MinValue;
}

/// <summary>Which season's offers are open, and what the player has seen and bought of them. Nothing is open before <see cref="Init"/>.</summary>
public sealed class SeasonManager : Singleton<SeasonManager>
{
    public const string BundleTimeFormat = "yyyy-MM-dd";
    const string SeenNormal = "HasSeenNormalBundleToday", SeenSerial = "HasSeenSerialBundleToday";
    const string SeenClosing = "HasSeenNormalBundleClosePopupToday";

    static readonly Func<SeasonEvent, bool> isNormal = static s => s.normalBundleID.Length > 0;
    static readonly Func<SeasonEvent, bool> isSerial = static s => s.serialBundleID.Count > 0;
    static readonly Func<SeasonEvent, bool> isSpecial = static s => s.eventType != SeasonEventType.None;
    SeasonEvent[] seasons = [];
    SeasonEvent? normal, serial, special;

    /// <summary>An event that's over stays until the next one begins: its popup may still be open.</summary>
    public SeasonEvent? NormalBundleEvent => normal = Running(isNormal) ?? normal;
    public SeasonEvent? SerialBundleEvent => serial = Running(isSerial) ?? serial;
    public SeasonEvent? SpecialSeasonEvent => special = Running(isSpecial) ?? special;
    public SeasonEventType CurrentSpecialEvent => SpecialSeasonEvent?.eventType ?? SeasonEventType.None;
    public bool HasNormalBundle => Running(isNormal) != null;
    public bool HasSerialBundle => Running(isSerial) != null;
    public bool HasSpecialEvent => Running(isSpecial) != null;
    public bool IsChristmas => Running(isSpecial)?.name?.Contains("Christmas") == true;

    // The first in the table's order.
    SeasonEvent? Running(Func<SeasonEvent, bool> isWanted)
    {
        var now = DatePrefsUtils.GetStandardTime();
        return Array.Find(seasons, s => isWanted(s) && s.GetStartTime() <= now && now <= s.GetEndTime());
    }

    /// <summary>Loads the seasons. From then on they begin and end by themselves.</summary>
    public Task Init()
    {
        seasons = [.. SorvikManager.Instance.GetData<SeasonEvent>()];
        var extras = InAppPurchaseEx.Extras;
        foreach (var id in seasons.Where(isNormal).Select(static s => s.normalBundleID))
            extras[id] = _ => HasBoughtNormalBundle |= NormalBundleEvent?.normalBundleID == id;
        foreach (var id in seasons.SelectMany(static s => s.serialBundleID))
            foreach (var sold in new[] { id, SeasonEventEx.ForPayers(id) })
                extras[sold] = _ =>
                {
                    if (SerialBundleEvent?.serialBundleID.Contains(id) == true) DataManager.Config.Set(sold, 1);
                };
        return Task.CompletedTask;
    }

    // ---- By event ----

    static bool Has(string key) => Preferences.GetInt(key) == 1;
    static void Set(string key, bool value) => Preferences.SetInt(key, value ? 1 : 0);

    public bool HasBoughtNormalBundle
    {
        get => Has("AlreadyBuyNormalBundle_" + NormalBundleEvent?.name);
        set => Set("AlreadyBuyNormalBundle_" + NormalBundleEvent?.name, value);
    }
    public bool HasBoughtSerialBundle
    {
        get => Has("AlreadyBuySerialBundle_" + SerialBundleEvent?.name);
        set => Set("AlreadyBuySerialBundle_" + SerialBundleEvent?.name, value);
    }
    public bool HasSeenNewsPopup
    {
        get => Has("AlreadySeenNewsPopup_" + NormalBundleEvent?.name);
        set => Set("AlreadySeenNewsPopup_" + NormalBundleEvent?.name, value);
    }

    /// <summary>The id of the season's bundle, if the store lists it now.</summary>
    public string? NormalBundleOnSale =>
        HasNormalBundle && NormalBundleEvent!.HasUnlock() && !HasBoughtNormalBundle ? NormalBundleEvent!.normalBundleID : null;

    // ---- By day ----

    static string today => Midnight.Today.ToString(BundleTimeFormat, CultureInfo.InvariantCulture);

    public static bool HasSeenNormalBundleToday => Preferences.GetString(SeenNormal) == today;
    public static bool HasSeenSerialBundleToday => Preferences.GetString(SeenSerial) == today;
    public static bool HasSeenNormalBundleClosePopupToday => Preferences.GetString(SeenClosing) == today;
    public static void MarkNormalBundleToday() => Preferences.SetString(SeenNormal, today);
    public static void MarkSerialBundleToday() => Preferences.SetString(SeenSerial, today);
    public static void MarkNormalBundleClosePopupToday() => Preferences.SetString(SeenClosing, today);

    /// <summary>Whether the season's bundle opens by itself in the lobby. `IsSerialBundleDue` tells the same of the chain of bundles.</summary>
    public bool IsNormalBundleDue =>
        HasNormalBundle && !HasBoughtNormalBundle && !HasSeenNormalBundleToday && NormalBundleEvent!.HasUnlock();
    public bool IsSerialBundleDue => HasSerialBundle && !HasSeenSerialBundleToday && SerialBundleEvent!.HasUnlock();
}

/*
 * Answers questions about the target store and platform, and translates stores to and from text.
 * The store questions compare `PlatformContext.storeType` on each call, while the platform answers
 * are constants that make this an Android build. The `IsRuntime...Store` properties need both to
 * agree. `StoreTypeExtensions` keeps one table, from which it builds a dictionary for each kind of
 * name, and searches the same dictionaries backwards to turn a text into a store.
 */
using StoreType = Glintmoor.Game.Platform.PlatformContext.StoreType;

namespace Glintmoor.Game.Platform;

/// <summary>For which store the game was built, and on what it runs.</summary>
public static class ApplicationUtil
{
    static StoreType store => PlatformContext.storeType;

    public static bool IsGoogleStore => store == StoreType.GoogleStore;
    public static bool IsAmazonStore => store == StoreType.AmazonStore;
    public static bool IsAppleStore => store == StoreType.AppleStore;
    public static bool IsMacAppStore => store == StoreType.MacAppStore;
    public static bool IsWindowsStore => store == StoreType.WindowsStore;
    public static bool IsWindowsStandAlone => store == StoreType.WindowsStandAlone;
    public static bool IsLinuxStandAlone => store == StoreType.LinuxStandAlone;
    /// <summary>
    /// The stand-alone builds have their own `StoreType` values, so they don't count as having no
    /// store.
    /// </summary>
    public static bool HasNotStore => store == StoreType.None;

    public static bool IsAndroid => true;
    public static bool IsIOS => false;
    public static bool IsOSX => false;
    public static bool IsWindows => false;
    public static bool IsLinux => false;

    public static bool IsRuntimeAndroid => IsAndroid;
    public static bool IsRuntimeIOS => IsIOS;
    public static bool IsRuntimeOSX => IsOSX;
    public static bool IsRuntimeLinux => IsLinux;
    public static bool IsRuntimeWindows => IsWindows;
    /// <summary>
    /// With the constants above, this is true exactly when the store is `GoogleStore`; a store that
    /// belongs to another platform gives false in its own property below.
    /// </summary>
    public static bool IsRuntimeGoogleStore => IsRuntimeAndroid && IsGoogleStore;
    public static bool IsRuntimeAmazonStore => IsRuntimeAndroid && IsAmazonStore;
    public static bool IsRuntimeAppleStore => IsRuntimeIOS && IsAppleStore;
    public static bool IsRuntimeMacAppStore => IsRuntimeOSX && IsMacAppStore;
    public static bool IsRuntimeWindowsStore => IsRuntimeWindows && IsWindowsStore;
}

/// <summary>Fixed names of the stores.</summary>
public static class StoreTypeExtensions
{
    /// <summary>
    /// Must stay above the two dictionaries: static initialisers run from top to bottom, and
    /// `ToDictionary` would throw on a null table. A store may have only one row, as a second one
    /// would be a duplicate key.
    /// </summary>
    static readonly (StoreType Store, string Label, string Abbr)[] names =
    [
        (StoreType.None, "none", "none"),
        (StoreType.AppleStore, "ios", "ap"),
        (StoreType.GoogleStore, "android", "go"),
        (StoreType.AmazonStore, "amazon", "am"),
        (StoreType.MacAppStore, "macosx", "ma"),
        (StoreType.WindowsStore, "windows", "ms"),
        (StoreType.WindowsStandAlone, "windowsstandalone", "windowsstandalone"),
        (StoreType.LinuxStandAlone, "linux", "linux"),
    ];

    public static IReadOnlyDictionary<StoreType, string> storeLabels { get; } = names.ToDictionary(n => n.Store, n => n.Label);
    public static IReadOnlyDictionary<StoreType, string> storeAbbr { get; } = names.ToDictionary(n => n.Store, n => n.Abbr);

    /// <summary>
    /// A store without a row in the table gives an empty text instead of an exception.
    /// </summary>
    public static string ToLabel(this StoreType storeType) => storeLabels.GetValueOrDefault(storeType, "");
    public static string ToAbbr(this StoreType storeType) => storeAbbr.GetValueOrDefault(storeType, "");
    public static StoreType FromLabel(string argLabel) => Find(storeLabels, argLabel, "StoreLabel");
    public static StoreType FromAbbr(string argAbbr) => Find(storeAbbr, argAbbr, "StoreAbbr");

    /// <summary>
    /// Compares without regard to capitals, so "Android" as a label gives `GoogleStore`. An
    /// unknown, empty or null text is reported and becomes `None`, while "none" gives `None`
    /// without a report.
    /// </summary>
    static StoreType Find(IReadOnlyDictionary<StoreType, string> column, string text, string name)
    {
        foreach (var (store, own) in column)
            if (own.Equals(text, StringComparison.OrdinalIgnoreCase)) return store;
        Debugger.Assert(false, $"Unknown {name}: {text}. It may perform actions that are not appropriate for the current store");
        return StoreType.None;
    }
}

using Glintmoor.Engine;

namespace Glintmoor.Game.Data.Bundles;

/// <summary>One version of one bundle, and the oldest game that may use it.</summary>
public sealed record AssetBundleVersion
{
    public int version;
    public string minAppVersion = "";

    /// <summary>Offered only to testers.</summary>
    public bool isTestVersion;

    public AssetBundleVersion() { }
    public AssetBundleVersion(int version, string minAppVersion) =>
        (this.version, this.minAppVersion, isTestVersion) = (version, minAppVersion, true);

    public static bool operator <(AssetBundleVersion a, AssetBundleVersion b) => a.version < b.version;
    public static bool operator >(AssetBundleVersion a, AssetBundleVersion b) => a.version > b.version;
    public static bool operator <=(AssetBundleVersion a, AssetBundleVersion b) => a.version <= b.version;
    public static bool operator >=(AssetBundleVersion a, AssetBundleVersion b) => a.version >= b.version;

    public override string ToString() => $"Version: {version}, MinAppVer: {minAppVersion}, isTestVer: {isTestVersion}";

    /// <summary>Whether the game `app` may use the version. In version numbers a missing part is lower than 0: 1.2 is older than 1.2.0.</summary>
    internal bool IsAllowed(bool includeTestVersion, Version app) =>
        (includeTestVersion || !isTestVersion) && Version.TryParse(minAppVersion, out var needed) && needed <= app;
}

/// <summary>All versions of each bundle.</summary>
public sealed class AssetBundleVersionCatalog
{
    public Dictionary<string, List<AssetBundleVersion>> versionDict = [];

    /// <summary>The highest version that this game may use; 0 for none.</summary>
    public int GetHighestAvailableVersion(string bundleName, bool includeTestVersion)
    {
        if (!versionDict.TryGetValue(bundleName, out var versions) || versions.Count == 0) return 0;
        var app = Version.Parse(Profile.CurrentVersion);
        return versions.Where(v => v.IsAllowed(includeTestVersion, app)).Select(v => v.version).DefaultIfEmpty(0).Max();
    }

    public List<string> GetBundleNames() => [.. versionDict.Keys];

    public void OnBeforeSerialize() { }

    /// <summary>Turns "|" in the keys back into "/", which the database doesn't allow there.</summary>
    public void OnAfterDeserialize()
    {
        foreach (var (key, versions) in versionDict.Where(v => v.Key.Contains('|')).ToList())
        {
            var name = key.Replace('|', '/');
            versionDict.Remove(key);
            versionDict[name] = versions;
            Log.Info($"Deserialized Key converted: {key} -> {name}");
        }
    }

    public override bool Equals(object? other) => other is AssetBundleVersionCatalog catalogue && catalogue.versionDict == versionDict;
    public override int GetHashCode() => versionDict.GetHashCode();
}

public static class StringExtension
{
    public static string ChangeForbiddenChar(this string text) => text.Replace('/', '|');
}

/*
 * Looks up asset bundle versions in three places: a number per bundle in Preferences, a catalogue
 * shipped as a text resource, and a catalogue in the database. The path methods build the keys
 * that the two loaders use. Both loaders turn a missing catalogue into an empty one, so null from
 * DownloadVersionAsync means only that the time ran out.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Data.Bundles;

/// <summary>Reads the bundles' versions: those on this device, in the package and in the backend.</summary>
public static class AssetBundleVersionHelper
{
    public static string GetUserVersionKey(string bundleName) => "user_asset_bundle_version_key_" + bundleName;
    public static int GetUserVersion(string bundleName) => Preferences.GetInt(GetUserVersionKey(bundleName));
    public static void SetUserVersion(string bundleName, int version) => Preferences.SetInt(GetUserVersionKey(bundleName), version);

    public static string GetResourcePath(string platformString) => $"AssetBundle/{AssetBundleHelper.FolderOf(platformString)}/version";
    public static string GetRemoteVersionPath(string platformString) => "version_data/" + platformString;
    public static string GetRemoteVersionPath(string platformString, string bundleName) =>
        $"version_data/{platformString}/versionDict/{bundleName}";

    public static AssetBundleVersionCatalog LoadLocalVersionData(string platformString)
    {
        var path = GetResourcePath(platformString);
        if (!Resources.Has(path))
        {
            Log.Info("No version data file in the resources folder: " + path);
            return new();
        }
        // Text that can't be parsed also ends as an empty catalogue, since Deserialize logs the
        // error and returns null.
        return SerializeHelper.Deserialize<AssetBundleVersionCatalog>(Resources.Text(path)!) ?? new();
    }

    /// <summary>Returns null if the backend doesn't answer in time.</summary>
    public static async Task<AssetBundleVersionCatalog?> DownloadVersionAsync(string platformString, float timeout)
    {
        // Rounds to whole seconds first, halves to the even number: 2.5 gives 2000 ms, 3.5 gives
        // 4000.
        using var limit = new CancellationTokenSource((int)Math.Round(timeout, MidpointRounding.ToEven) * 1000);
        try
        {
            var catalogue = await AssetBundleHelper.Database.GetValueAsync<AssetBundleVersionCatalog>(
                GetRemoteVersionPath(platformString), limit.Token);
            if (catalogue == null)
            {
                Log.Info("No version data is stored in the DB.: " + platformString);
                return new();
            }
            catalogue.OnAfterDeserialize();
            return catalogue;
        }
        catch (OperationCanceledException) when (limit.IsCancellationRequested)
        {
            // Reached only once the limit has run out. A cancellation that comes earlier goes on
            // to the caller.
            Log.Error("Get version data timeout!!");
            return null;
        }
    }
}

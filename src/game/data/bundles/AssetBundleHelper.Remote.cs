using Glintmoor.Engine;

namespace Glintmoor.Game.Data.Bundles;

public static partial class AssetBundleHelper
{
    const int StorageStartMilliseconds = 3000;

    public static string GetRemotePath(string platformString, string bundleName, int version) =>
        $"Assets/AssetBundle/{FolderOf(platformString)}/{bundleName.ChangeForbiddenChar()}/ver_{version}";

    public static Task<bool> DownloadAssetBundleAsync(
        IStorage storage, string bundleName, int version, float timeout, Action<DownloadInfo>? progressHandler)
    {
        var source = GetRemotePath(GetCurrentRuntimePlatformString(), bundleName, version);
        return storage.DownloadFileAsync(source, GetCachePath(bundleName), timeout, progressHandler);
    }

    /// <summary>Downloads all bundles that have a newer version which this game may use. Returns the names of the downloaded ones.</summary>
    public static async Task<List<string>> InitializeAsync(
        IStorage storage, bool isTest, Action<DownloadInfo>? progressHandler, float timeout)
    {
        var downloaded = new List<string>();
        var platform = GetCurrentRuntimePlatformString();
        if (!Reachability.Current.IsReachable || !await Start(storage)
            || await AssetBundleVersionHelper.DownloadVersionAsync(platform, timeout) is not { } remote)
        {
            InitializeOffline();
            return downloaded;
        }
        localVersionCatalog = AssetBundleVersionHelper.LoadLocalVersionData(platform);
        try
        {
            foreach (var name in localVersionCatalog.GetBundleNames())
                if (await Update(storage, name, remote.GetHighestAvailableVersion(name, isTest), timeout, progressHandler))
                    downloaded.Add(name);
        }
        catch (Exception e) when (e is not OperationCanceledException) { Log.Exception(e); }
        return downloaded;
    }

    static async Task<bool> Start(IStorage storage)
    {
        using var limit = new CancellationTokenSource(StorageStartMilliseconds);
        try { return await storage.InitializeAsync(limit.Token); }
        catch (OperationCanceledException) when (limit.IsCancellationRequested)
        {
            Log.Error("The start of the file storage timed out.");
            return false;
        }
    }

    static async Task<bool> Update(IStorage storage, string name, int remote, float timeout, Action<DownloadInfo>? progressHandler)
    {
        var local = localVersionCatalog!.GetHighestAvailableVersion(name, true);
        if (AssetBundleVersionHelper.GetUserVersion(name) >= remote || local >= remote) return false;
        var succeeded = await DownloadAssetBundleAsync(storage, name, remote, timeout, progressHandler);
        if (succeeded) AssetBundleVersionHelper.SetUserVersion(name, remote);
        Log.Info((succeeded ? "Download Success!!: " : "Download Failed...: ") + name);
        return succeeded;
    }
}

using Glintmoor.Engine;

namespace Glintmoor.Game.Data.Bundles;

/// <summary>Loads bundles from the package, or from the folder of downloaded ones if the version there is newer.</summary>
public static partial class AssetBundleHelper
{
    const string CacheFolder = "AssetBundleCaches";
    static State state => World.Current.Get<State>();

    // Names of the platforms' folders, in the package and in the backend.
    static readonly Dictionary<string, string> folders = new()
    {
        ["Android"] = "Android", ["IPhonePlayer"] = "iOS", ["OSXPlayer"] = "StandaloneOSX",
        ["WindowsPlayer"] = "StandaloneWindows64", ["LinuxPlayer"] = "StandaloneLinux64", ["WSAPlayer"] = "WSAPlayer",
    };

    [ReceiveInterface(ReceiveInterfaceLoadType.InitializeOnLoad, ReceiveInterfaceLoadType.AfterSceneLoad)]
    public static IStorage Storage { get => state.Storage; set => state.Storage = value; }
    [ReceiveInterface(ReceiveInterfaceLoadType.InitializeOnLoad, ReceiveInterfaceLoadType.AfterSceneLoad)]
    public static IDatabase Database { get => state.Database; set => state.Database = value; }
    public static AssetBundleVersionCatalog? localVersionCatalog { get => state.Catalogue; private set => state.Catalogue = value; }
    public static char sep => Path.DirectorySeparatorChar;

    /// <summary>Always the platform of phones, as desktops use the same bundles.</summary>
    public static string GetCurrentRuntimePlatformString() => "Android";

    public static void InitializeOffline()
    {
        Log.Info("Initialize Offline");
        localVersionCatalog ??= AssetBundleVersionHelper.LoadLocalVersionData(GetCurrentRuntimePlatformString());
    }

    internal static string FolderOf(string platformString) =>
        folders.TryGetValue(platformString, out var folder)
            ? folder
            : throw new ArgumentOutOfRangeException(nameof(platformString), "platformString=" + platformString);

    public static string GetLocalPath(string platformString, string bundleName) =>
        $"{Assets.Folder("built")}/AssetBundle/{FolderOf(platformString)}/{bundleName}";

    public static string GetCachePath(string bundleName) =>
        $"{World.Current.Options.DataFolder ?? Path.Combine(Path.GetTempPath(), "Glintmoor")}{sep}{CacheFolder}{sep}{bundleName}";

    public static int GetAssetBundleVersion(string bundleName) => state.Versions.GetValueOrDefault(bundleName);

    // ---- Bundles ----

    /// <summary>A bundle that couldn't be loaded isn't tried again in this run.</summary>
    public static AssetBundle? GetOrLoadAssetBundle(string bundleName)
    {
        if (state.Bundles.TryGetValue(bundleName, out var known)) return known;
        var newer = IsCacheNewer(bundleName) ? Whole(bundleName, LoadCachedAssetBundle(bundleName)) : null;
        return state.Bundles[bundleName] = newer ?? LoadLocalAssetBundle(bundleName);
    }

    public static async Task<AssetBundle?> LoadAssetBundleAsync(string bundleName)
    {
        var newer = IsCacheNewer(bundleName) ? Whole(bundleName, await LoadCachedAssetBundleAsync(bundleName)) : null;
        return newer ?? await LoadLocalAssetBundleAsync(bundleName);
    }

    // Returns a downloaded bundle if all its files can be read. If not, returns null, so that the package's bundle is used, and forgets
    // the version, so that the bundle is downloaded again.
    static AssetBundle? Whole(string bundleName, AssetBundle? bundle)
    {
        try
        {
            foreach (var file in bundle?.Names ?? []) bundle!.Read(file);
            if (bundle != null) return bundle;
        }
        catch (InvalidDataException e) { Log.Error($"Asset bundle {bundleName}: {e.Message}"); }
        AssetBundleVersionHelper.SetUserVersion(bundleName, 0);
        state.Versions[bundleName] = localVersionCatalog!.GetHighestAvailableVersion(bundleName, true);
        return null;
    }

    static bool IsCacheNewer(string bundleName)
    {
        if (localVersionCatalog == null) InitializeOffline();
        var installed = AssetBundleVersionHelper.GetUserVersion(bundleName);
        var offered = localVersionCatalog!.GetHighestAvailableVersion(bundleName, true);
        state.Versions[bundleName] = Math.Max(installed, offered);
        return offered < installed;
    }

    public static AssetBundle? LoadCachedAssetBundle(string bundleName) => LoadAssetBundleFromFile(GetCachePath(bundleName));
    public static AssetBundle? LoadLocalAssetBundle(string bundleName) =>
        LoadAssetBundleFromFile(GetLocalPath(GetCurrentRuntimePlatformString(), bundleName));
    public static Task<AssetBundle?> LoadCachedAssetBundleAsync(string bundleName) =>
        LoadAssetBundleFromFileAsync(GetCachePath(bundleName));
    public static Task<AssetBundle?> LoadLocalAssetBundleAsync(string bundleName) =>
        LoadAssetBundleFromFileAsync(GetLocalPath(GetCurrentRuntimePlatformString(), bundleName));

    public static AssetBundle? LoadAssetBundleFromFile(string path)
    {
        Log.Info("Load asset bundle from file: " + path);
        try { return AssetBundle.Load(path); }
        catch (Exception e) when (e is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Log.Error($"Asset bundle load error: {path}, {e.Message}");
            return null;
        }
    }

    public static async Task<AssetBundle?> LoadAssetBundleFromFileAsync(string path)
    {
        Log.Info("Load asset bundle from file async: " + path);
        try { return await AssetBundle.LoadAsync(path); }
        catch (Exception e) when (e is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Log.Error($"LoadLocalAssetBundleAsync({path}) error: {e.Message}");
            return null;
        }
    }

    // ---- Assets: bytes or text ----

    public static T? LoadAsset<T>(string bundleName, string path, bool autoUnload) where T : class =>
        Take<T>(GetOrLoadAssetBundle(bundleName), bundleName, path, autoUnload);

    public static async Task<T?> LoadAssetAsync<T>(string bundleName, string path, bool autoUnload) where T : class
    {
        if (!state.Bundles.TryGetValue(bundleName, out var bundle))
            state.Bundles[bundleName] = bundle = await LoadAssetBundleAsync(bundleName);
        if (bundle == null) throw new FileNotFoundException("The loaded asset bundle is null!!: " + bundleName);
        return Take<T>(bundle, bundleName, path, autoUnload);
    }

    static T? Take<T>(AssetBundle? bundle, string bundleName, string path, bool autoUnload) where T : class
    {
        object? asset = null;
        try
        {
            var bytes = bundle?.Read(path);
            asset = bytes == null ? null : typeof(T) == typeof(string) ? System.Text.Encoding.UTF8.GetString(bytes) : bytes;
        }
        catch (Exception e) when (e is IOException or InvalidDataException)
        {
            Log.Error($"{typeof(T).Name}, {bundleName}, {path}: {e.Message}");
        }
        if (asset == null) Log.Error($"loaded asset is null!!: asset bundle name: {bundleName}, path: {path}");
        if (autoUnload) UnloadAssetBundleIfLoaded(bundleName);
        return asset as T;
    }

    public static void UnloadAssetBundleIfLoaded(string bundleName) => state.Bundles.Remove(bundleName);

    public static void RemoveCache()
    {
        InitializeOffline();
        foreach (var name in localVersionCatalog!.GetBundleNames())
        {
            var file = GetCachePath(name);
            if (File.Exists(file)) File.Delete(file);
            AssetBundleVersionHelper.SetUserVersion(name, 0);
        }
    }

    sealed class State
    {
        public IStorage Storage = new DummyStorage();
        public IDatabase Database = new DummyDatabase();
        public AssetBundleVersionCatalog? Catalogue;
        public readonly Dictionary<string, AssetBundle?> Bundles = [];
        public readonly Dictionary<string, int> Versions = [];
    }
}

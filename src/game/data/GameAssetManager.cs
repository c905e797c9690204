using Glintmoor.Engine;
using Glintmoor.Game.Data.Bundles;

namespace Glintmoor.Game.Data;

/// <summary>Tells when the bundles can be read.</summary>
public sealed class GameAssetManager : Singleton<GameAssetManager>
{
    static State state => World.Current.Get<State>();

    public static bool FinishToDownLoadAssetBundle => state.IsReadable;

    /// <summary>A step that the game awaits when it starts. It gets whether there's a network.</summary>
    public static Func<bool, Task>? OnAssetBundleDownloaded { get => state.Downloaded; set => state.Downloaded = value; }
    public static int LocalLevelVersion => AssetBundleVersionHelper.GetUserVersion(LevelDataLoader.Bundle);

    public bool IsAllAssetReady { get; private set; }

    public static Task InitializeOffline()
    {
        AssetBundleHelper.InitializeOffline();
        state.IsReadable = true;
        return Task.CompletedTask;
    }

    public async Task<bool> InitAsync()
    {
        Debugger.Verbose("Called GameAssetManager:InitAsync().Start");
        if (OnAssetBundleDownloaded is { } step) await step(DataManager.Services.IsNetworkOK);
        Debugger.Verbose("Called GameAssetManager:InitAsync().End");
        return IsAllAssetReady = true;
    }

    sealed class State
    {
        public bool IsReadable;
        public Func<bool, Task>? Downloaded;
    }
}

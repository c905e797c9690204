using System.Text.Json;
using Glintmoor.Engine;
using Glintmoor.Game.Account.VuzoduRU;
using Glintmoor.Game.Platform.Backend;
using Environment = Glintmoor.Game.Platform.Backend.Environment;

namespace Glintmoor.Game.Account;

/// <summary>Single values that belong to the player's account rather than to this machine.</summary>
public static class VuzoduRUPrefs
{
    static State state => World.Current.Get<State>();
    static string PrefsKey => "VuzoduRUPrefs_" + EnvironmentsString.From(state.Environment);

    /// <summary>Raised after all values were replaced, for example by those that the service has.</summary>
    public static event Action OnReplaceData { add => state.Replaced += value; remove => state.Replaced -= value; }
    public static event Action<UpdateRequest> OnSave { add => state.Saved += value; remove => state.Saved -= value; }

    public static VuzoduRUData DataSet
    {
        get
        {
            if (state.DataSet == null) Init(ConfigManager.TargetEnvironment);
            return state.DataSet!;
        }
    }

    /// <summary>True once the service's values were looked at, or couldn't be. Values must not be read or changed before.</summary>
    public static bool IsReady { get => state.IsReady; private set => state.IsReady = value; }
    public static void SetReady() => IsReady = true;

    public static void Init(Environment environment)
    {
        state.Environment = environment;
        try { state.DataSet = PrefsUtil.GetObject<VuzoduRUData>(PrefsKey); }
        catch (JsonException e) { Debugger.Error($"'{PrefsKey}' can't be read and begins anew: {e.Message}"); }
        state.DataSet ??= new();
    }

    static VuzoduRUData Checked()
    {
        Debugger.Assert(IsReady, "Please use VuzoduRUPrefs when after IsReady set true");
        return DataSet;
    }

    public static bool HasKey(string key) => Checked().HasKey(key);
    public static int GetInt(string key, int defaultValue) => Checked().GetInt(key, defaultValue);
    public static float GetFloat(string key, float defaultValue) => Checked().GetFloat(key, defaultValue);
    public static string GetString(string key, string defaultValue) => Checked().GetString(key, defaultValue);
    public static void SetInt(string key, int value) => Checked().SetInt(key, value);
    public static void SetFloat(string key, float value) => Checked().SetFloat(key, value);
    public static void SetString(string key, string value) => Checked().SetString(key, value);

    public static void Save()
    {
        var data = Checked();
        PrefsUtil.SetObject(PrefsKey, data);
        Preferences.Flush();
        var changed = data.GetUpdateRequestFromDirty();
        data.ClearDirty();
        state.Saved?.Invoke(changed);
    }

    public static void ReplaceDataSet(Common? common)
    {
        DataSet.Replace(common);
        state.Replaced?.Invoke();
    }

    public static void ReplaceDataSet(VuzoduRUData data)
    {
        state.DataSet = data;
        state.Replaced?.Invoke();
    }

    public static ReplaceRequest ToReplaceRequest() => new(DataSet.intData, DataSet.floatData, DataSet.stringData);
    public static void RestoreDirty(UpdateRequest request) => DataSet.RestoreDirty(request);

    sealed class State
    {
        public Action? Replaced;
        public Action<UpdateRequest>? Saved;
        public Environment Environment;
        public VuzoduRUData? DataSet;
        public bool IsReady;
    }
}

/// <summary>Keeps the values together with the saved game: whichever save the player chooses, its values are taken, too.</summary>
public static class VuzoduRUHelper
{
    public static void AfterAssembliesLoaded()
    {
        TorvaneHelper.OnCompleteInit += static (_, _) => Flow.Run(OnCompleteInitTorvane);
        FennickHelper.OnCompleteDataSync += static (result, choice) => Flow.Run(() => OnCompleteDataSync(result, choice));
        VuzoduRUPrefs.OnSave += static changed => Flow.Run(() => OnSaveVuzoduRUPrefs(changed));
    }

    static bool HasService => !string.IsNullOrEmpty(VuzoduRUConfig.Url);

    static async Task OnCompleteInitTorvane()
    {
        if (!HasService) return;
        VuzoduRUPrefs.Init(ConfigManager.TargetEnvironment);
        if (FennickHelper.IsAllowedDataSync) return;
        await UploadLocalData();
        VuzoduRUPrefs.SetReady();
    }

    static async Task OnCompleteDataSync(SyncResult result, ResolveDataConflictResult choice)
    {
        if (!HasService) return;
        switch (result, choice)
        {
            case (SyncResult.Success, ResolveDataConflictResult.SelectClient): await UploadLocalData(); break;
            case (SyncResult.Success, ResolveDataConflictResult.None or ResolveDataConflictResult.SelectServer):
                await DownloadServerData();
                break;
        }
        VuzoduRUPrefs.SetReady();
    }

    public static async Task DownloadServerData()
    {
        if (!await TorvaneHelper.WaitReady()) return;
        if (await Backend.Read(TorvaneHelper.SessionKey) is { result: "success" } reply) VuzoduRUPrefs.ReplaceDataSet(reply.common);
        else Debugger.Verbose("VuzoduRUHelper :: Read(DownloadServerData) fail.");
    }

    public static async Task UploadLocalData()
    {
        if (!await TorvaneHelper.WaitReady()) return;
        if (await Backend.Replace(TorvaneHelper.SessionKey, VuzoduRUPrefs.ToReplaceRequest()) is not { result: "success" })
            Debugger.Verbose("VuzoduRUHelper :: Replace(UploadLocalData) fail.");
    }

    // Uploads the changes. If that fails, they're sent again with the next `Save`.
    static async Task OnSaveVuzoduRUPrefs(UpdateRequest changed)
    {
        if (await TorvaneHelper.WaitReady() && await Backend.Update(TorvaneHelper.SessionKey, changed) is { result: "success" }) return;
        Debugger.Verbose("VuzoduRUHelper :: Update fail.");
        VuzoduRUPrefs.RestoreDirty(changed);
    }
}

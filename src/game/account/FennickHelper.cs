using Glintmoor.Engine;
using Glintmoor.Game.Account.Fennick;
using Glintmoor.Game.Platform.Backend;

namespace Glintmoor.Game.Account;

public enum SyncResult { Success, Fail, NotAllowed }

/// <summary>Which save the player keeps. `None`: there was nothing to choose, or they closed the popup.</summary>
public enum ResolveDataConflictResult { None, SelectClient, SelectServer, Error }

public readonly record struct UploadClientDataParam(string dataConverterKey, int index);

/// <summary>Decides between two saves of the same player.</summary>
public interface IDataConflictResolver
{
    bool IsReadyToResolve { get; }

    /// <summary>True while a level is being played. There's no time limit for `IsReadyToResolve` then.</summary>
    bool IsPlayerBusy { get; }

    Task<ResolveDataConflictResult> Execute(
        string clientLastUpdatedAt, IReadOnlyDictionary<string, DataObjectBase> clientDatas,
        string? serverLastUpdatedAt, IReadOnlyDictionary<string, DataObjectBase> serverDatas);
}

/// <summary>
/// Keeps a second save with the player's account. After each login it's compared with this device's in the background;
/// from then on every change is uploaded. Nothing is uploaded before a comparison has succeeded,
/// so a save that the player hasn't decided about is never overwritten.
/// </summary>
public static partial class FennickHelper
{
    const string None = "NONE", DeviceKey = "DSH_DEVICE_ID", StampKey = "FENNICK_LAST_UPDATED_AT", AlwaysKey = "FENNICK_USE_ALWAYS_SYNC";
    const int ReadySeconds = 15;

    static State state => World.Current.Get<State>();

    public static event Action OnSuccessDataSync { add => state.Succeeded += value; remove => state.Succeeded -= value; }
    public static event Action<UploadFailReason> OnFailUploadData
    {
        add => state.UploadFailed += value;
        remove => state.UploadFailed -= value;
    }
    public static event Action<SyncResult, ResolveDataConflictResult> OnCompleteDataSync
    {
        add => state.Completed += value;
        remove => state.Completed -= value;
    }

    /// <summary>Identifies this device to the service. The races use the same id.</summary>
    public static string DeviceId { get => Preferences.GetString(DeviceKey, None); set => Preferences.SetString(DeviceKey, value); }

    public static void PrepareDeviceId()
    {
        if (DeviceId == None) DeviceId = $"{Guid.NewGuid()}_DEVICEID";
    }

    /// <summary>
    /// The service's stamp for this device's last upload. If the game is killed before it's stored, no harm is done:
    /// the service also knows which device has written last.
    /// </summary>
    public static string LastUpdatedAt { get => Preferences.GetString(StampKey, None); set => Preferences.SetString(StampKey, value); }
    public static bool UseAlwaysSync { get => PrefsUtil.GetBool(AlwaysKey); set => PrefsUtil.SetBool(AlwaysKey, value); }

    public static bool IsAllowedDataSync => UseAlwaysSync || FennickConfig.UseAnonymousSync || TorvaneHelper.IsSocialLoggedIn;
    public static bool IsDataObjectReady => state.Converters.Values.All(static c => c.IsReadyToSync);
    public static bool IsReadyToSync => TorvaneHelper.IsReady && IsDataObjectReady;

    /// <summary>A comparison has succeeded in this run, so that changes may be sent.</summary>
    public static bool IsSyncInitialized => state.IsSyncInitialized;

    /// <summary>Must be called before the first login.</summary>
    public static void Init()
    {
        PrepareDeviceId();
        TorvaneHelper.OnCompleteResolveDuplicateLogin += OnCompleteResolveDuplicateLoginFromTorvane;
    }

    [ReceiveInterfaceMethod(ReceiveInterfaceLoadType.AfterAssembliesLoaded)]
    public static void AddDataConverter(DataConverterBase dataConverter) => state.Converters.Add(dataConverter.Key, dataConverter);
    [ReceiveInterfaceMethod(ReceiveInterfaceLoadType.AfterAssembliesLoaded)]
    public static void SetDataConflictResolver(IDataConflictResolver resolver) => state.Resolver = resolver;

    // ---- Waiting until everybody is ready ----

    static Task<bool> WaitUntilReadyToSync() => WaitUntil(static () => IsReadyToSync, static () => false);

    static Task<bool> WaitUntilReadyToResolveConflict()
    {
        Debugger.Assert(state.Resolver != null, "FennickHelper.WaitUntilReadyToResolveConflict dataConflictResolver is null");
        return state.Resolver is { } resolver
            ? WaitUntil(() => resolver.IsReadyToResolve, () => resolver.IsPlayerBusy)
            : Task.FromResult(false);
    }

    static async Task<bool> WaitUntil(Func<bool> isReady, Func<bool> isPlayerBusy)
    {
        for (var second = 0; second < ReadySeconds; await Wait.Seconds(1))
        {
            if (isReady()) return true;
            if (!isPlayerBusy()) second++;
        }
        Debugger.Verbose("--------------------- Fennick :: WaitUntilReady : timeout !!");
        return false;
    }

    // ---- Records ----

    public static Dictionary<string, DataObjectBase> GetAllClientDataObjects() =>
        state.Converters.Values
            .SelectMany(static c => c.GetAllClientDataIndices().Select(c.LoadFromClientWithSetAdditionalInfo))
            .ToDictionary(static d => d.Key);

    static Task<Dictionary<string, string>> Serialize(IReadOnlyCollection<DataObjectBase> records) =>
        Wait.Worker(() => records.ToDictionary(static d => d.Key, static d => d.ToJsonStr()));

    static int GetAllDataKeyCounts() => state.Converters.Values.Sum(static c => c.GetAllClientDataIndices().Count);

    /// <summary>Reads the records of a save. Leaves out those that are damaged or come from a newer version.</summary>
    public static Dictionary<string, DataObjectBase>? DeserializeWithDataObjects(IReadOnlyDictionary<string, string>? jsonDatas)
    {
        if (jsonDatas == null) return null;
        var records = new Dictionary<string, DataObjectBase>();
        foreach (var (key, json) in jsonDatas)
            if (ConvertJsonDataToDataObject(key, json) is { } record) records[key] = record;
        return records;
    }

    static DataObjectBase? ConvertJsonDataToDataObject(string dataKey, string jsonData)
    {
        var (name, index) = dataKey.Split('@') is [var front, var number]
            ? (front, int.TryParse(number, out var i) ? i : -2)
            : (dataKey, -1);
        if (index < -1 || !state.Converters.TryGetValue(name, out var converter)) return null;
        try { return converter.LoadFromJsonStrWithSetAdditionalInfo(jsonData, index); }
        catch (Exception e)
        {
            Debugger.Error($"FennickHelper : ConvertJsonDataToDataObject exception {e.Message}");
            return null;
        }
    }

    // Replaces this device's save and its stamp in one write. No uploads start meanwhile,
    // as they would mix this save with the other.
    static async Task SaveToClient(IReadOnlyDictionary<string, DataObjectBase> records, string? stamp)
    {
        var isLocked = ScreenLock.IsLock;
        if (!isLocked) ScreenLock.Lock(true);
        state.IsRestoring = true;
        try
        {
            await Preferences.Together(() =>
            {
                foreach (var converter in state.Converters.Values) converter.ClearDataBeforeSaveToClient(records);
                foreach (var record in records.Values) state.Converters[record.ConverterKey].SaveToClient(record);
                LastUpdatedAt = stamp ?? None;
            });
        }
        finally
        {
            state.IsRestoring = false;
            if (!isLocked) ScreenLock.Unlock();
        }
    }

    // ---- The comparison ----

    static Task<LoadDataIfNotEqualResult?> LoadDataIfNotEqual(string? sessionKey) =>
        Backend.LoadDataIfNotEqual(sessionKey, new(DeviceId, LastUpdatedAt, GetAllDataKeyCounts()));

    static async Task<bool> UpdateDeviceId(string? sessionKey)
    {
        var reply = await Backend.UpdateDeviceId(sessionKey, new(DeviceId));
        if (reply is { result: "success" }) return true;
        Debugger.Verbose($"Fennick :: UpdateDeviceId fail !! : result : {reply?.result} / reason : {reply?.reason}");
        return false;
    }

    /// <summary>Whether the account has a save that this device doesn't know of, with at least one cleared level.</summary>
    public static async Task<bool> HasOtherSave()
    {
        if (!await TorvaneHelper.WaitReady() || !IsAllowedDataSync || !await WaitUntilReadyToSync()) return false;
        if (await LoadDataIfNotEqual(TorvaneHelper.SessionKey) is not { result: "success", isEqual: false } reply) return false;
        var game = DeserializeWithDataObjects(reply.serverData)?.GetValueOrDefault(UserGameDataConverter.Name);
        return game is UserGameData { TotalClearedLevelCount: > 0 };
    }

    static async Task<(SyncResult, ResolveDataConflictResult)> Sync()
    {
        if (!await WaitUntilReadyToSync()) return (SyncResult.Fail, ResolveDataConflictResult.None);
        var reply = await LoadDataIfNotEqual(TorvaneHelper.SessionKey);
        Debugger.Verbose($"FennickHelper :: Sync : {reply?.result} / {reply?.reason} / {LastUpdatedAt}");
        switch (reply)
        {
            case { result: "success", isEqual: true } when !HasMoreLevels(reply.serverData):
                return (SyncResult.Success, ResolveDataConflictResult.None);
            case { result: "success" }: return await Resolve(reply);
            case { result: "firstSync" }:
                return (await ReplaceDataIfNotEqual() ? SyncResult.Success : SyncResult.Fail, ResolveDataConflictResult.None);
            default: return (SyncResult.Fail, ResolveDataConflictResult.None);
        }
    }

    // Whether the account's save has more levels, although the stamps agree. This device's save is then an old copy,
    // or its last changes hadn't reached the disk when the power failed.
    static bool HasMoreLevels(IReadOnlyDictionary<string, string>? serverData) =>
        DeserializeWithDataObjects(serverData)?.GetValueOrDefault(UserGameDataConverter.Name) is UserGameData theirs
        && GetAllClientDataObjects().GetValueOrDefault(UserGameDataConverter.Name) is UserGameData ours
        && theirs.TotalClearedLevelCount > ours.TotalClearedLevelCount;

    static async Task<(SyncResult, ResolveDataConflictResult)> Resolve(LoadDataIfNotEqualResult reply)
    {
        if (DeserializeWithDataObjects(reply.serverData) is not { } serverDatas || !await WaitUntilReadyToResolveConflict())
            return (SyncResult.Fail, ResolveDataConflictResult.None);
        var choice = await state.Resolver!.Execute(LastUpdatedAt, GetAllClientDataObjects(), reply.lastUpdatedAt, serverDatas);
        var isDone = choice switch
        {
            ResolveDataConflictResult.SelectClient => await UpdateDeviceId(TorvaneHelper.SessionKey) && await ReplaceDataIfNotEqual(),
            ResolveDataConflictResult.SelectServer => await UpdateDeviceId(TorvaneHelper.SessionKey),
            _ => false,
        };
        if (isDone && choice == ResolveDataConflictResult.SelectServer) await SaveToClient(serverDatas, reply.lastUpdatedAt);
        return (isDone ? SyncResult.Success : SyncResult.Fail, choice);
    }

    // Replaces the account's save with this device's.
    static async Task<bool> ReplaceDataIfNotEqual()
    {
        if (!IsDataObjectReady) return false;
        var param = new ReplaceDataIfNotEqualParam(DeviceId, LastUpdatedAt, await Serialize(GetAllClientDataObjects().Values));
        var reply = await Backend.ReplaceDataIfNotEqual(TorvaneHelper.SessionKey, param);
        if (reply is { result: "success", lastUpdatedAt: { } stamp }) LastUpdatedAt = stamp;
        return reply is { result: "success" or "No Need for Data Sync" };
    }

    public static Task<SyncResult> SyncWithInitLoginResult(LoginResult result, LoginBridge.TYPE type) => SyncWithLoginResult(result);
    public static Task<SyncResult> SyncWithSocialLoginResult(LoginResult result, LoginBridge.TYPE type) => SyncWithLoginResult(result);

    static async Task<SyncResult> SyncWithLoginResult(LoginResult login)
    {
        var (result, choice) = (SyncResult.Fail, ResolveDataConflictResult.None);
        try
        {
            if (!IsAllowedDataSync) result = SyncResult.NotAllowed;
            else if (login == LoginResult.SuccessWithResolveDuplicateLogin) (result, choice) = TakeResolved();
            else if (login == LoginResult.Success) (result, choice) = await Sync();
        }
        catch (Exception e) when (e is not OperationCanceledException) { Log.Exception(e); }
        if (result == SyncResult.Success)
        {
            UseAlwaysSync = true;
            // The next upload then also contains what has changed since the last one.
            ChangeAll();
            state.IsSyncInitialized = true;
            state.Succeeded?.Invoke();
        }
        state.Completed?.Invoke(result, choice);
        return result;
    }

    // ---- Uploads ----

    /// <summary>
    /// Starts an upload and returns at once. Changes of one tick are sent together, and only one request at a time.
    /// What doesn't arrive is sent again with the next change.
    /// </summary>
    public static void UploadClientDatas(params ReadOnlySpan<UploadClientDataParam> paramArr)
    {
        if (state.IsRestoring || !IsSyncInitialized || !IsReadyToSync || !IsAllowedDataSync) return;
        foreach (var (key, index) in paramArr)
        {
            if (!state.Converters.TryGetValue(key, out var converter)) continue;
            var all = converter.GetAllClientDataIndices();
            state.Changed.Add((converter, all.Contains(index) ? index : all[0]));
        }
        if (!state.IsUploading) Flow.Run(UploadChanges);
    }

    public static void UploadClientData(string dataConverterKey, int index) =>
        UploadClientDatas(new UploadClientDataParam(dataConverterKey, index));
    public static void UploadClientData(UploadClientDataParam param) => UploadClientDatas(param);

    static void ChangeAll()
    {
        foreach (var converter in state.Converters.Values)
            foreach (var index in converter.GetAllClientDataIndices()) state.Changed.Add((converter, index));
    }

    static async Task UploadChanges()
    {
        state.IsUploading = true;
        try
        {
            while (state.Changed.Count > 0 && IsReadyToSync)
            {
                await Wait.Tick();
                var changed = state.Changed.ToArray();
                state.Changed.Clear();
                if (await Upload([.. changed.Select(static c => c.Converter.LoadFromClientWithSetAdditionalInfo(c.Index))])) continue;
                state.Changed.UnionWith(changed);
                return;
            }
        }
        finally { state.IsUploading = false; }
    }

    static async Task<bool> Upload(DataObjectBase[] records)
    {
        var reply = await Backend.UpdateData(TorvaneHelper.SessionKey, new(DeviceId, await Serialize(records)));
        if (reply is { result: "success", lastUpdatedAt: { } stamp }) LastUpdatedAt = stamp;
        else if (reply is { result: "failure" }) state.UploadFailed?.Invoke(Constants.ReasonStrToUploadFailReason(reply.reason));
        return reply is { result: "success" };
    }

    sealed class State
    {
        public readonly OrderedDictionary<string, DataConverterBase> Converters = [];
        public readonly HashSet<(DataConverterBase Converter, int Index)> Changed = [];
        public IDataConflictResolver? Resolver;
        public Action? Succeeded;
        public Action<UploadFailReason>? UploadFailed;
        public Action<SyncResult, ResolveDataConflictResult>? Completed;
        public bool IsSyncInitialized, IsUploading, IsRestoring;

        /// <summary>The save of the account that a social login has led to, until this device has taken it over.</summary>
        public (IReadOnlyDictionary<string, DataObjectBase> Records, string? Stamp)? ServerSave;
        public ResolveDuplicateLoginResult Resolved = ResolveDuplicateLoginResult.Error;
    }
}

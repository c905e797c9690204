using Glintmoor.Engine;
using Glintmoor.Game.Platform.Backend;

namespace Glintmoor.Game.Account.VuzoduRU;

public sealed record Common(
    string? userId,
    Dictionary<string, int>? intDataMap, Dictionary<string, float>? floatDataMap, Dictionary<string, string>? stringDataMap);
public sealed record UpdateRequest(
    Dictionary<string, int> intDataMap, Dictionary<string, float> floatDataMap, Dictionary<string, string> stringDataMap);
public sealed record ReplaceRequest(
    Dictionary<string, int> intDataMap, Dictionary<string, float> floatDataMap, Dictionary<string, string> stringDataMap);
public sealed record CreateResponse(string? result, string? reason, Common? common);
public sealed record ReadResponse(string? result, string? reason, Common? common);
public sealed record UpdateResponse(string? result, string? reason, Common? common);
public sealed record ReplaceResponse(string? result, string? reason, Common? common);

/// <summary>The service that keeps single values of an account.</summary>
public static class Backend
{
    static State state => World.Current.Get<State>();

    public static Task<CreateResponse?> Create(string? apiKey) => Ask<CreateResponse>(apiKey, "/Create", "");
    public static Task<ReadResponse?> Read(string? apiKey) => Ask<ReadResponse>(apiKey, "/Read", "");
    public static Task<UpdateResponse?> Update(string? apiKey, UpdateRequest request) =>
        Ask<UpdateResponse>(apiKey, "/Update", SimpleJsonConverter.Serialize(request));
    public static Task<ReplaceResponse?> Replace(string? apiKey, ReplaceRequest request) =>
        Ask<ReplaceResponse>(apiKey, "/Replace", SimpleJsonConverter.Serialize(request));

    public static void SetHeader(string name, string? value)
    {
        Debugger.Assert(!string.IsNullOrEmpty(name), "VuzoduRU :: Backend :: SetHeader : name is null or empty");
        Debugger.Assert(!string.IsNullOrEmpty(value), "VuzoduRU :: Backend :: SetHeader : value is null or empty");
        state.headers[name] = value ?? "";
    }

    static Task<T?> Ask<T>(string? apiKey, string path, string text) where T : class
    {
        SetHeader("apiKey", apiKey);
        return CallRestApi<T>(state.apiRootUrl + path, text);
    }

    public static Task<T?> CallRestApi<T>(string apiUrl, string requestJsonStr) where T : class =>
        ServiceCall.Post<T>("VuzoduRU", apiUrl, requestJsonStr, state.timeOutSec, state.headers);

    sealed class State
    {
        public readonly float timeOutSec = VuzoduRUConfig.TimeOutSec;
        public readonly string? apiRootUrl = VuzoduRUConfig.Url;
        public readonly Dictionary<string, string> headers = new() { ["Content-Type"] = "application/json" };
    }
}

/// <summary>Values of one kind by key, and which of them have changed since they were last sent.</summary>
sealed class Values<T> where T : notnull
{
    readonly HashSet<string> dirty = [];
    public Dictionary<string, T> All { get; private set; } = [];

    public Values(Dictionary<string, T>? all = null) => All = all ?? [];

    /// <summary>If the value is missing, stores `otherwise` without marking it as changed.</summary>
    public T Get(string key, T otherwise) => All.TryGetValue(key, out var value) ? value : All[key] = otherwise;

    public void Set(string key, T value)
    {
        All[key] = value;
        dirty.Add(key);
    }

    public void Replace(Dictionary<string, T>? all)
    {
        All = all ?? [];
        dirty.Clear();
    }

    /// <summary>The changed values. Leaves out keys that a download has removed meanwhile.</summary>
    public Dictionary<string, T> Changed => dirty.Where(All.ContainsKey).ToDictionary(static k => k, k => All[k]);
    public void ClearDirty() => dirty.Clear();
    public void RestoreDirty(Dictionary<string, T> sent) => dirty.UnionWith(sent.Keys);
}

/// <summary>All single values of one player.</summary>
public sealed class VuzoduRUData
{
    readonly Values<int> ints;
    readonly Values<float> floats;
    readonly Values<string> strings;

    public VuzoduRUData() : this(null, null, null) { }
    VuzoduRUData(Dictionary<string, int>? ints, Dictionary<string, float>? floats, Dictionary<string, string>? strings) =>
        (this.ints, this.floats, this.strings) = (new(ints), new(floats), new(strings));

    public Dictionary<string, int> intData { get => ints.All; set => ints.Replace(value); }
    public Dictionary<string, float> floatData { get => floats.All; set => floats.Replace(value); }
    public Dictionary<string, string> stringData { get => strings.All; set => strings.Replace(value); }

    public static VuzoduRUData Create(
        Dictionary<string, int>? ints = null,
        Dictionary<string, float>? floats = null,
        Dictionary<string, string>? strings = null) => new(ints, floats, strings);

    public bool HasKey(string key) => HasKeyInString(key) || HasKeyInInt(key) || HasKeyInFloat(key);
    public bool HasKeyInInt(string key) => intData.ContainsKey(key);
    public bool HasKeyInFloat(string key) => floatData.ContainsKey(key);
    public bool HasKeyInString(string key) => stringData.ContainsKey(key);

    public int GetInt(string key, int defaultValue) => ints.Get(key, defaultValue);
    public float GetFloat(string key, float defaultValue) => floats.Get(key, defaultValue);
    public string GetString(string key, string defaultValue) => strings.Get(key, defaultValue);
    public void SetInt(string key, int value) => ints.Set(key, value);
    public void SetFloat(string key, float value) => floats.Set(key, value);
    public void SetString(string key, string value) => strings.Set(key, value);

    public UpdateRequest GetUpdateRequestFromDirty() => new(ints.Changed, floats.Changed, strings.Changed);

    public void ClearDirty()
    {
        ints.ClearDirty();
        floats.ClearDirty();
        strings.ClearDirty();
    }

    public void RestoreDirty(UpdateRequest request)
    {
        ints.RestoreDirty(request.intDataMap);
        floats.RestoreDirty(request.floatDataMap);
        strings.RestoreDirty(request.stringDataMap);
    }

    public void Replace(Common? common)
    {
        intData = common?.intDataMap!;
        floatData = common?.floatDataMap!;
        stringData = common?.stringDataMap!;
    }
}

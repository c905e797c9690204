using System.Runtime.CompilerServices;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Glintmoor.Engine;

namespace Glintmoor.Game.Data;

public interface IContextHolder
{
    bool LoadContext();
    void SaveContext(bool ignoreOnSaveContext = false);
}

/// <summary>Base of everything whose progress is saved. `record` is read at its first use, and written only by `SaveContext`.</summary>
public abstract class ContextHolder<T> : IContextHolder where T : class, new()
{
    // Ending of the key under which a document that can't be read is kept.
    const string DamagedMark = ".damaged";
    T? _cntx;

    /// <summary>Raised after each save, with the saved text.</summary>
    public event Action<string>? OnSaveContext;

    protected ContextHolder() => ContextPool.Add(this);

    public abstract string? GetKey();

    public T record
    {
        get
        {
            if (_cntx == null) LoadContext();
            return _cntx!;
        }
        set => _cntx = value;
    }

    /// <summary>Returns false if there was no document that could be read.</summary>
    public bool LoadContext()
    {
        if (GetKey() is { Length: > 0 } key) return LoadContextFromJson(JsonFileSystem.LoadContext(key));
        Log.Warning("ContextHolder key is null for Type : " + typeof(T).FullName);
        _cntx = new T();
        return true;
    }

    public bool LoadContextFromJson(string? json)
    {
        _cntx = null;
        try
        {
            if (!string.IsNullOrEmpty(json)) _cntx = JsonSerializer.Deserialize<T>(json, ContextJson.Options);
        }
        catch (JsonException e)
        {
            Log.Error($"The record '{GetKey()}' can't be read, so a new one begins and the old text is kept: {e.Message}");
            if (GetKey() is { Length: > 0 } key) JsonFileSystem.SaveContext(key + DamagedMark, json!);
        }
        if (_cntx != null) return true;
        _cntx = new T();
        return false;
    }

    public string ContextToJson() => JsonSerializer.Serialize(record, ContextJson.Options);

    public void SaveContext(bool ignoreOnSaveContext = false)
    {
        if (_cntx == null || GetKey() is not { Length: > 0 } key) return;
        var text = ContextToJson();
        JsonFileSystem.SaveContext(key, text);
        if (!ignoreOnSaveContext) OnSaveContext?.Invoke(text);
    }
}

/// <summary>How records are written: properties in their order, without empty texts. Members that only a newer version of the game knows are kept.</summary>
static class ContextJson
{
    public static JsonSerializerOptions Options { get; } = new(Json.Options)
    {
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { LeaveOutEmptyTexts, KeepForeignMembers } },
    };

    static readonly ConditionalWeakTable<object, Dictionary<string, JsonElement>> foreign = [];

    static void KeepForeignMembers(JsonTypeInfo type)
    {
        if (type.Kind != JsonTypeInfoKind.Object) return;
        var rest = type.CreateJsonPropertyInfo(typeof(Dictionary<string, JsonElement>), "");
        rest.IsExtensionData = true;
        rest.Get = static record => foreign.TryGetValue(record, out var members) ? members : null;
        rest.Set = static (record, members) => foreign.AddOrUpdate(record, (Dictionary<string, JsonElement>)members!);
        type.Properties.Add(rest);
    }

    static void LeaveOutEmptyTexts(JsonTypeInfo type)
    {
        foreach (var property in type.Properties)
            if (property.PropertyType == typeof(string)) property.ShouldSerialize = static (_, value) => value is string { Length: > 0 };
    }
}

/// <summary>Every `ContextHolder` of the loaded catalogue.</summary>
public static class ContextPool
{
    static State state => World.Current.Get<State>();

    public static IReadOnlyList<IContextHolder> list => state.Instances;
    public static void Reset() => state.Instances.Clear();
    public static void Add(IContextHolder holder) => state.Instances.Add(holder);

    public static void LoadAllContext()
    {
        Log.Info("LoadAllContext");
        foreach (var holder in state.Instances) holder.LoadContext();
    }

    public static void SaveAllContext()
    {
        Log.Info("SaveAllContext");
        foreach (var holder in state.Instances) holder.SaveContext();
    }

    sealed class State { public readonly List<IContextHolder> Instances = []; }
}

/*
 * Keeps values by key, either as objects in memory or as entries in the preferences, behind one
 * interface. The document variants also track their keys and a version that `SaveAll` raises by
 * one. `DocumentJsonSerializer` copies a whole document to JSON and back through `Get` and `Set`.
 * `RecordBase` sits on top: it loads one object from its recorder at first use and writes it back
 * on `Save`.
 */
using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>Stores values by key, for example in memory or in the preferences.</summary>
public interface IRecorder
{
    T? Get<T>(string key, T? defaultValue);
    bool Set<T>(string key, T? value);
    bool HasKey(string key);
    void DeleteKey(string key);
    void SaveAll();
    void DeleteAll();
}

/// <summary>A recorder that lists its keys and counts its saves.</summary>
public interface IDocument
{
    int Version { get; }
    IEnumerable<string> GetKeys();
}

public class MemoryRecorder : IRecorder
{
    protected Dictionary<string, object?> records { get; } = [];

    public virtual T? Get<T>(string key, T? defaultValue)
    {
        if (!records.TryGetValue(key, out var value)) return defaultValue;
        // Numbers are converted rather than cast, so a stored long 5 read with the default 0 gives
        // the int 5. Other types must match exactly, or the cast throws and the default is
        // returned. A stored null comes back as null for a class, but as the default for an int or
        // a bool.
        try { return defaultValue is int or float ? (T)Convert.ChangeType(value!, typeof(T), CultureInfo.InvariantCulture) : (T?)value; }
        catch (Exception e) when (e is InvalidCastException or FormatException or OverflowException or NullReferenceException)
        {
            Debugger.Verbose($"MemoryRecorder.Get: Invalid Type: {key}, {e.Message}");
            return defaultValue;
        }
    }

    public virtual bool Set<T>(string key, T? value)
    {
        records[key] = value;
        return true;
    }

    public virtual bool HasKey(string key) => records.ContainsKey(key);
    public virtual void DeleteKey(string key) => records.Remove(key);
    public virtual void SaveAll() { }
    public virtual void DeleteAll() => records.Clear();
}

public class MemoryDocument : MemoryRecorder, IDocument
{
    /// <summary>
    /// The version is an ordinary record among the others, so `GetKeys` lists it after the first
    /// save, `Clear` resets it to 0, and serializing carries it along.
    /// </summary>
    const string versionKey = "MemoryDocument_Version";

    public int Version => Get(versionKey, 0);
    public IEnumerable<string> GetKeys() => records.Keys;
    public override void SaveAll() => Set(versionKey, Version + 1);
}

/// <summary>Stores values in the preferences. Numbers, texts, truth values and dates have forms of their own, everything else is JSON.</summary>
public class PrefsRecorder : IRecorder
{
    public virtual T? Get<T>(string key, T? defaultValue)
    {
        if (!Preferences.HasKey(key)) return defaultValue;
        try
        {
            // The default's runtime type decides how the entry is read, so it must be of the type
            // that was passed to `Set`. A null default matches none of the type patterns and is
            // read as JSON, which is how `RecordBase` and the key list load.
            object? value = defaultValue switch
            {
                int => Preferences.GetInt(key),
                bool => Preferences.GetInt(key) == 1,
                float => Preferences.GetFloat(key),
                string => Preferences.GetString(key),
                DateTime => SafeConvertUtil.StringToDateTime(Preferences.GetString(key)),
                _ => Json.Read<T>(Preferences.GetString(key)),
            };
            return (T?)value;
        }
        catch (Exception e) when (e is FormatException or System.Text.Json.JsonException or InvalidCastException or NotSupportedException)
        {
            // A malformed date or broken JSON ends here. The stored entry stays as it is.
            Debugger.Verbose($"PrefsRecorder.Get: Invalid Type. {typeof(T).Name}");
            return defaultValue;
        }
    }

    public virtual bool Set<T>(string key, T? value)
    {
        try
        {
            // These forms mirror the ones in `Get` and must change together with them: true is
            // stored as 1, and `Get` takes only 1 for true. A null value goes to the default case
            // and is written as JSON.
            switch (value)
            {
                case int number: Preferences.SetInt(key, number); break;
                case bool truth: Preferences.SetInt(key, truth ? 1 : 0); break;
                case float number: Preferences.SetFloat(key, number); break;
                case string text: Preferences.SetString(key, text); break;
                case DateTime date: Preferences.SetString(key, SafeConvertUtil.DateTimeToString(date)); break;
                default: Preferences.SetString(key, Json.Write(value)); break;
            }
            return true;
        }
        catch (Exception e) when (e is System.Text.Json.JsonException or NotSupportedException)
        {
            Debugger.Verbose($"PrefsRecorder.Set: Invalid Type. {typeof(T).Name}");
            return false;
        }
    }

    public virtual bool HasKey(string key) => Preferences.HasKey(key);
    public virtual void DeleteKey(string key) => Preferences.DeleteKey(key);
    public virtual void SaveAll() => Preferences.Flush();

    /// <summary>Deletes all preferences of the game, not only this recorder's values.</summary>
    public virtual void DeleteAll() => Preferences.DeleteAll();
}

public class PrefsDocument(string prefix) : PrefsRecorder, IDocument
{
    /// <summary>
    /// Only these two bookkeeping entries carry the prefix, such as "a_PrefsDocument_Keys" for
    /// "a_". Records are stored under their bare keys.
    /// </summary>
    readonly string keysKey = prefix + "PrefsDocument_Keys", versionKey = prefix + "PrefsDocument_Version";
    /// <summary>
    /// Read from the preferences once and then kept in memory, so new keys reach the preferences
    /// only with `SaveAll`.
    /// </summary>
    HashSet<string> keys => field ??= base.Get<HashSet<string>>(keysKey, null) ?? [];

    public int Version => Preferences.GetInt(versionKey);
    public IEnumerable<string> GetKeys() => keys;

    public override bool Set<T>(string key, T? value) where T : default
    {
        // `DeleteAll` removes only keys found in this set, so a value written without this step
        // would outlive it.
        keys.Add(key);
        return base.Set(key, value);
    }

    public override void SaveAll()
    {
        Preferences.SetInt(versionKey, Version + 1);
        // Written directly, because this class's `Set` would add the list's own key to the list.
        Preferences.SetString(keysKey, Json.Write(keys));
        Preferences.Flush();
    }

    public override void DeleteAll()
    {
        // Unlike the base method, this spares preferences outside the document. The keys must be
        // walked before the set is cleared.
        foreach (var key in keys) Preferences.DeleteKey(key);
        keys.Clear();
        Preferences.DeleteKey(versionKey);
        Preferences.DeleteKey(keysKey);
        Preferences.Flush();
    }
}

public static class DocumentJsonSerializer
{
    public static string Serialize(IDocument previousDocument)
    {
        // The document must also be an `IRecorder`, otherwise this cast throws.
        var recorder = (IRecorder)previousDocument;
        return Json.Write(previousDocument.GetKeys().ToDictionary(k => k, k => recorder.Get<object>(k, null)));
    }

    public static T? Deserialize<T>(string json) where T : class, IRecorder, new()
    {
        // JSON that reads as null gives null, not an empty document.
        if (Json.Read<Dictionary<string, object?>>(json) is not { } members) return null;
        var document = new T();
        foreach (var (key, value) in members) document.Set(key, value);
        return document;
    }
}

/// <summary>One record under one key, read when it's first needed.</summary>
public abstract class RecordBase<T>(IRecorder recorder) where T : class, new()
{
    T? record;

    /// <summary>
    /// Replacing the recorder doesn't reload a record that was already read: `Save` then writes
    /// that same object to the new recorder.
    /// </summary>
    public IRecorder Recorder { get; set; } = recorder;
    public abstract string Key { get; }
    public T Record => record ??= Load();

    /// <summary>
    /// Only hands the record to the recorder, loading it first if nobody has read it. With a
    /// `PrefsRecorder`, `SaveAll` must follow to flush it.
    /// </summary>
    public virtual void Save() => Recorder.Set(Key, Record);
    /// <summary>
    /// Called directly, this returns its result without replacing the cached `Record`.
    /// </summary>
    public virtual T Load() => Recorder.Get<T>(Key, null) ?? new T();
}

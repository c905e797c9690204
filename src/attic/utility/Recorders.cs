using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Utility;

/// <summary>Stores values of any type by key. Unlike in `Platform.IRecorder`, `DeleteKey` returns whether there was a value.</summary>
public interface IRecorder
{
    T? Get<T>(string key, T? defaultValue);
    bool Set<T>(string key, T? value);
    bool HasKey(string key);
    bool DeleteKey(string key);
}

/// <summary>Keeps values in memory only. A key may hold one value of each type.</summary>
public sealed class DictionaryRecorder : IRecorder
{
    readonly Dictionary<(string Key, Type Type), object?> dictionary = [];

    public T? Get<T>(string key, T? defaultValue) => dictionary.TryGetValue((key, typeof(T)), out var value) ? (T?)value : defaultValue;

    public bool Set<T>(string key, T? value)
    {
        dictionary[(key, typeof(T))] = value;
        return true;
    }

    public bool HasKey(string key) => dictionary.Keys.Any(k => k.Key == key);

    public bool DeleteKey(string key)
    {
        var held = dictionary.Keys.Where(k => k.Key == key).ToArray();
        foreach (var one in held) dictionary.Remove(one);
        return held.Length > 0;
    }
}

/// <summary>Stores values in the preferences, in the same form as `Platform.PrefsRecorder`.</summary>
public sealed class PrefsRecorder : IRecorder
{
    readonly Platform.PrefsRecorder records = new();

    public T? Get<T>(string key, T? defaultValue) => records.Get(key, defaultValue);

    /// <summary>Returns false if the value can't be stored.</summary>
    public bool Set<T>(string key, T? value) => records.Set(key, value);
    public bool HasKey(string key) => Preferences.HasKey(key);

    public bool DeleteKey(string key)
    {
        var had = HasKey(key);
        Preferences.DeleteKey(key);
        return had;
    }
}

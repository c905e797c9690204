/*
 * Reads build settings from a JSON resource into one dictionary, kept in the world's state, and
 * hands them out converted to the type the caller asks for. The first `Get`, `GetAsync` or `Set`
 * loads the dictionary; later calls use what is in memory. `Set` changes only that copy and writes
 * nothing back.
 */
using System.Globalization;
using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>Settings that are chosen when the game is built. A setting that's missing has the caller's default value.</summary>
public static class Configuration
{
    public const string FileName = "qarnmodule.configuration";
    static State state => World.Current.Get<State>();

    public static T Get<T>(string key, T defaultValue) where T : notnull
    {
        if (!CheckType<T>()) return defaultValue;
        if (state.Values == null) LoadOrCreate();
        return GetValueFromDictionary(key, defaultValue);
    }

    public static async Task<T> GetAsync<T>(string key, T defaultValue) where T : notnull
    {
        if (!CheckType<T>()) return defaultValue;
        var start = World.Current.Clock.RealTime;
        // A missing resource counts as an empty object, so callers get their defaults.
        if (state.Values == null) SetDictionaryFromJson(await Resources.TextAsync(FileName) ?? "{}");
        Debugger.Verbose($"Configuration LoadTime : {World.Current.Clock.RealTime - start}");
        return GetValueFromDictionary(key, defaultValue);
    }

    /// <summary>Changes a setting until the game ends.</summary>
    public static void Set<T>(string key, T value) where T : notnull
    {
        if (!CheckType<T>()) return;
        if (state.Values == null) LoadOrCreate();
        state.Values![key] = value;
    }

    public static bool IsTypeValid(Type type) =>
        type == typeof(bool) || type == typeof(int) || type == typeof(float) || type == typeof(string);

    static bool CheckType<T>()
    {
        if (IsTypeValid(typeof(T))) return true;
        Log.Error($"{typeof(T).Name} is not supported! Only the basic types of the dictionary can be used");
        return false;
    }

    public static void LoadOrCreate() => SetDictionaryFromJson((Resources.Has(FileName) ? Resources.Text(FileName) : null) ?? "{}");

    /// <summary>
    /// Replaces the whole dictionary, including values from `Set`. If the text is no valid JSON, or
    /// is the JSON word null, the error is logged and rethrown, and the former dictionary stays.
    /// </summary>
    public static void SetDictionaryFromJson(string json)
    {
        try { state.Values = Json.Read<Dictionary<string, object?>>(json) ?? throw new JsonException("No object"); }
        catch (JsonException)
        {
            Log.Error(json + " cannot be deserialized as json.");
            throw;
        }
    }

    static T GetValueFromDictionary<T>(string key, T defaultValue) where T : notnull
    {
        if (!state.Values!.TryGetValue(key, out var value))
        {
            // The first default is remembered: after `Get("a", 1)` for a missing key, `Get("a",
            // 5)` also gives 1.
            state.Values[key] = defaultValue;
            return defaultValue;
        }
        // A value of the right type is returned as it is. Others are converted without regard to
        // the system's language: " 12 " read as int is trimmed to 12, and "1.5" read as float
        // needs the point. A text that can't be converted throws; a null value gives the default.
        if (value is T own) return own;
        if (value is IConvertible plain)
            return (T)Convert.ChangeType(value is string text ? text.Trim() : plain, typeof(T), CultureInfo.InvariantCulture);
        Log.Info($"Casting to {typeof(T).Name} failed >> key : {key}, value : {value}");
        return defaultValue;
    }

    sealed class State { public Dictionary<string, object?>? Values; }
}

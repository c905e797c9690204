using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Game.Data;

/// <summary>
/// Flags and small values of the player's progress, by key. A change is
/// saved with the next tick, or with the next write if that comes first.
/// </summary>
public sealed class PlayerConfig
{
    public const string key = "PLAYER_CONFIG";
    const string DamagedKey = key + ".damaged";

    Dictionary<string, object?> data = [];

    public PlayerConfig()
    {
        Load();
        ExtractBinaryData();
        Flow.Run(SaveAsync);
        Preferences.Collecting += SaveChanges;
    }

    /// <summary>Raised after each save, with the saved text.</summary>
    public static event Action<string> OnConfigUpdated
    {
        add => World.Current.Get<Listeners>().Updated += value;
        remove => World.Current.Get<Listeners>().Updated -= value;
    }

    public bool IsDirty { get; private set; }

    // ---- The saved text ----

    public void Load() => Load(Preferences.GetString(key));

    /// <summary>Replaces everything, as a restored cloud save does. A text that can't be read changes nothing.</summary>
    public void Load(string dataString)
    {
        if (dataString.Length == 0) return;
        try
        {
            if (Json.Read<Dictionary<string, object?>>(dataString) is not { } loaded) return;
            data = loaded.ToDictionary(e => e.Key, e => Plain(e.Value));
            Preferences.SetString(key, dataString);
        }
        catch (JsonException e)
        {
            Log.Error($"The player's configuration can't be read and is kept aside: {e.Message}");
            Preferences.SetString(DamagedKey, dataString);
        }
    }

    public string GetDataString() => Preferences.GetString(key);

    public string Save()
    {
        data.Remove("");
        var text = Json.Write(data);
        Preferences.SetString(key, text);
        World.Current.Get<Listeners>().Updated?.Invoke(text);
        return text;
    }

    public async Task SaveAsync()
    {
        while (true)
        {
            await Wait.Until(() => IsDirty);
            SaveChanges();
        }
    }

    void SaveChanges()
    {
        if (!IsDirty) return;
        IsDirty = false;
        try { Save(); }
        catch (Exception e) { Log.Exception(e); }
    }

    // ---- Values ----

    public bool HasKey(string key) => data.ContainsKey(key);

    /// <summary>Returns a value. If it's missing, saves and returns the one that older versions kept in the preferences, or else `startValue`.</summary>
    public T Get<T>(string key, T startValue) where T : notnull
    {
        if (string.IsNullOrEmpty(key)) return startValue;
        if (!data.TryGetValue(key, out var value))
        {
            data[key] = value = Preferences.HasKey(key) ? FromPreferences(key, startValue) : startValue;
            IsDirty = true;
        }
        return value is T own ? own : Converted(key, value, startValue);
    }

    public void Set<T>(string key, T value) where T : notnull
    {
        if (!typeof(T).IsValueType && data.TryGetValue(key, out var old) && ReferenceEquals(old, value)) return;
        data[key] = value;
        IsDirty = true;
    }

    static object FromPreferences<T>(string key, T startValue) where T : notnull => startValue switch
    {
        int whole => Preferences.GetInt(key, whole),
        float number => Preferences.GetFloat(key, number),
        string text => Preferences.GetString(key, text),
        _ => startValue,
    };

    // Converts a value from the saved text, where types are lost, to `T`: a list of numbers, for example, is read as a list of objects.
    T Converted<T>(string key, object? value, T startValue) where T : notnull
    {
        try
        {
            if (Json.Read<T>(Json.Write(value)) is { } found)
            {
                data[key] = found;
                return found;
            }
        }
        catch (JsonException) { }
        Log.Error($"The player's '{key}' is no {typeof(T).Name}: {value}");
        return startValue;
    }

    static object? Plain(object? value) => value is long and >= int.MinValue and <= int.MaxValue ? Convert.ToInt32(value) : value;

    // ---- Older versions ----

    void ExtractBinaryData()
    {
        const string legacyKey = "PlayerConfigData";
        if (!Preferences.HasKey(legacyKey)) return;
        try
        {
            var old = Convert.FromBase64String(Preferences.GetString(legacyKey));
            foreach (var (name, value) in LegacyDictionary.Read(old)) data[name] = value;
            Preferences.DeleteKey(legacyKey);
            IsDirty = true;
        }
        catch (Exception e) when (LegacyDictionary.IsDamage(e))
        {
            Log.Error($"'{legacyKey}' can't be read and stays as it is: {e.Message}");
        }
    }

    sealed class Listeners { public Action<string>? Updated; }
}

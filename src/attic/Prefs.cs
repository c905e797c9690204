using System.Globalization;
using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>One typed value of the preferences. `Set` doesn't flush them to the disk.</summary>
public sealed class IntPrefs(string key)
{
    public int Get(int defaultValue = 0) => Preferences.GetInt(key, defaultValue);
    public void Set(int value) => Preferences.SetInt(key, value);
}

public sealed class FloatPrefs(string key)
{
    public float Get(float defaultValue = 0) => Preferences.GetFloat(key, defaultValue);
    public void Set(float value) => Preferences.SetFloat(key, value);
}

public sealed class StringPrefs(string key)
{
    public string Get(string defaultValue = "") => Preferences.GetString(key, defaultValue);
    public void Set(string value) => Preferences.SetString(key, value);
}

/// <summary>A date and time. Whether it was local or UTC isn't stored.</summary>
public sealed class DateTimePrefs(string key, DateTime defaultValue)
{
    public DateTime Get() =>
        DateTime.TryParse(Preferences.GetString(key, ""), CultureInfo.InvariantCulture, DateTimeStyles.None, out var date)
            ? date
            : defaultValue;

    public void Set(DateTime date) => Preferences.SetString(key, date.ToString(CultureInfo.InvariantCulture));
    public void SetNow() => Set(World.Current.Clock.Now.DateTime);
}

/// <summary>Any object, stored as JSON. Once it was read or set, `Get` always returns the same object.</summary>
public sealed class JsonPrefs<T>(string key) where T : class
{
    static readonly JsonSerializerOptions json = new() { IncludeFields = true };
    T? cache;

    public T? Get(T? defaultValue = null)
    {
        if (cache != null) return cache;
        var text = Preferences.GetString(key, "");
        return text.Length == 0 ? defaultValue : cache = JsonSerializer.Deserialize<T>(text, json) ?? defaultValue;
    }

    public void Set(T value)
    {
        Preferences.SetString(key, JsonSerializer.Serialize(value, json));
        cache = value;
    }
}

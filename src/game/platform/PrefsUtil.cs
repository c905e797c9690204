using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>Saves dates, truth values and whole objects in the preferences.</summary>
public static class PrefsUtil
{
    static void AssertKey(string key, string operation) =>
        Debugger.Assert(!string.IsNullOrEmpty(key), $"PrefsUtil.{operation} key instance is null or empty");

    public static void SetDateTime(string key, DateTime value)
    {
        AssertKey(key, nameof(SetDateTime));
        Preferences.SetString(key, SafeConvertUtil.DateTimeToString(value));
    }

    public static DateTime GetDateTime(string key)
    {
        AssertKey(key, nameof(GetDateTime));
        return SafeConvertUtil.StringToDateTime(Preferences.GetString(key));
    }

    public static DateTime GetDateTime(string key, DateTime defaultValue)
    {
        AssertKey(key, nameof(GetDateTime));
        return Preferences.HasKey(key) && SafeConvertUtil.TryStringToDateTime(Preferences.GetString(key), out var date)
            ? date
            : defaultValue;
    }

    public static void SetBool(string key, bool value)
    {
        AssertKey(key, nameof(SetBool));
        Preferences.SetInt(key, value ? 1 : 0);
    }

    public static bool GetBool(string key, bool defaultValue = false)
    {
        AssertKey(key, nameof(GetBool));
        return Preferences.HasKey(key) ? Preferences.GetInt(key) != 0 : defaultValue;
    }

    public static void SetObject(string key, object value)
    {
        AssertKey(key, nameof(SetObject));
        Debugger.Assert(value != null, "PrefsUtil.SetObject value instance is null");
        Preferences.SetString(key, SimpleJsonConverter.Serialize(value));
    }

    public static T? GetObject<T>(string key)
    {
        var text = Preferences.GetString(key);
        return text.Length == 0 ? default : SimpleJsonConverter.Deserialize<T>(text);
    }

    public static T? GetObject<T>(string key, T? defaultValue) => Preferences.HasKey(key) ? GetObject<T>(key) : defaultValue;
}

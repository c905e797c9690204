/*
 * Puts a memory cache in front of `Preferences`, with one dictionary per value type, held by the
 * current `World`. A read goes to `Preferences` only for a key the cache lacks, while a write goes
 * to both. The small classes at the end bind a key to these calls and hold no value themselves, so
 * two objects with the same key and type see the same value.
 */
using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Utility;

/// <summary>Preferences that are read once and then remembered. If a key has no value, the first `defaultValue` is remembered for it.</summary>
public static class PrefsCacher
{
    static State state => World.Current.Get<State>();

    public static int GetInt(string key, int defaultValue) => Get(state.CachedInts, key, defaultValue, Preferences.GetInt);
    public static float GetFloat(string key, float defaultValue) => Get(state.CachedFloats, key, defaultValue, Preferences.GetFloat);
    public static string GetString(string key, string defaultValue) => Get(state.CachedStrings, key, defaultValue, Preferences.GetString);

    /// <summary>
    /// The inner assignment yields the value, so cache and preferences get the same one. Only this
    /// type's dictionary changes: a float cached under the same key stays as it was.
    /// </summary>
    public static void SetInt(string key, int value) => Preferences.SetInt(key, state.CachedInts[key] = value);
    public static void SetFloat(string key, float value) => Preferences.SetFloat(key, state.CachedFloats[key] = value);
    public static void SetString(string key, string value) => Preferences.SetString(key, state.CachedStrings[key] = value);

    /// <summary>
    /// What `read` returns is cached even if it's just the default: with nothing stored, asking
    /// with 5 and then with 7 gives 5 both times.
    /// </summary>
    static T Get<T>(Dictionary<string, T> cache, string key, T defaultValue, Func<string, T, T> read) =>
        cache.TryGetValue(key, out var known) ? known : cache[key] = read(key, defaultValue);

    /// <summary>Forgets what was read. The preferences themselves stay.</summary>
    public static void Clear()
    {
        state.CachedInts.Clear();
        state.CachedFloats.Clear();
        state.CachedStrings.Clear();
    }

    sealed class State
    {
        public readonly Dictionary<string, int> CachedInts = [];
        public readonly Dictionary<string, float> CachedFloats = [];
        public readonly Dictionary<string, string> CachedStrings = [];
    }
}

public sealed class CachedIntPrefs(string key)
{
    public int Get(int defaultValue) => PrefsCacher.GetInt(key, defaultValue);
    public void Set(int value) => PrefsCacher.SetInt(key, value);
}

public sealed class CachedFloatPrefs(string key)
{
    public float Get(float defaultValue) => PrefsCacher.GetFloat(key, defaultValue);
    public void Set(float value) => PrefsCacher.SetFloat(key, value);
}

public sealed class CachedStringPrefs(string key)
{
    public string Get(string defaultValue) => PrefsCacher.GetString(key, defaultValue);
    public void Set(string value) => PrefsCacher.SetString(key, value);
}

/// <summary>A date and time, stored in a form that doesn't depend on the device's language.</summary>
public sealed class CachedDateTimePrefs(string key, DateTime defaultValue)
{
    /// <summary>
    /// Month first, as the invariant culture used by `Get` reads it. Fractions of a second are
    /// dropped, so a stored time can read back up to a second earlier.
    /// </summary>
    const string Form = "MM/dd/yyyy HH:mm:ss";

    /// <summary>
    /// Text that doesn't parse gives `defaultValue`, which is returned but not stored.
    /// </summary>
    public DateTime Get() =>
        DateTime.TryParse(PrefsCacher.GetString(key, ""), CultureInfo.InvariantCulture, DateTimeStyles.None, out var date)
            ? date
            : defaultValue;
    public void Set(DateTime date) => PrefsCacher.SetString(key, date.ToString(Form, CultureInfo.InvariantCulture));
    public void SetNow() => Set(World.Current.Clock.Now.DateTime);
}

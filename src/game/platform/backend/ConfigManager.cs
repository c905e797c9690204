/*
 * Finds the address and settings of each backend service for the environment in use. The first
 * read of `ConfigManager.Config` loads the JSON resource, lets `Complete` add services that it
 * leaves out, and keeps the result in the `State` of the current world. `GetConfig` goes from
 * there to the environment's entry and on to the service's, which it reads as the wanted type, or
 * gives null if there's none. Setting `TargetEnvironment` calls the listeners, among them
 * `ConfigHolder`, which then fetches its record again.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform.Backend;

/// <summary>The environments in which the maker's services run.</summary>
public enum Environment { Staging, Production, Development }

/// <summary>Names of the environments. They're also part of saved keys.</summary>
public static class EnvironmentsString
{
    /// <summary>
    /// Indexed by the value of `Environment`, so both must keep the same order: `Development` is 2
    /// and gives "dev".
    /// </summary>
    static readonly string[] names = ["staging", "production", "dev"];

    public static IEnumerable<string> All => names;
    public static string From(Environment environment) => names.ElementAtOrDefault((int)environment) ?? "";
    /// <summary>
    /// An unknown or null text has index -1, which is raised to 0, so it counts as `Staging`.
    /// </summary>
    public static Environment ToEnv(string? text) => (Environment)Math.Max(0, Array.IndexOf(names, text));
}

/// <summary>Names of the services in the configuration. `docs/services.md` tells what most of them are for.</summary>
public static class ConfigKey
{
    /// <summary>
    /// `ConfigHolder&lt;T&gt;` makes its key from the type's name, without "Config" and in lower
    /// case: `VantleChestConfig` looks for "vantlechest". A service with such a type needs the same
    /// text here, or its added record isn't found.
    /// </summary>
    public const string Torvane = "torvane";
    public const string Fennick = "fennick";
    public const string Brindel = "brindel";
    public const string Talmor = "talmor";
    public const string Vantle = "vantle";
    public const string VantleChest = "vantlechest";
    public const string VantleBattle = "vantlebattle";
    public const string Keldor = "keldor";
    public const string LevelPatch = "levelpatch";
    public const string VuzoduRU = "vuzoduru";
    public const string Dovrik = "dovrik";
    public const string RemoteConfig = "remoteconfig";
}

/// <summary>Addresses and settings of each service, for each environment.</summary>
public sealed class Config
{
    public string? TargetEnv;
    public Dictionary<string, object?> configs = [];

    public Dictionary<string, object?>? GetEnvironmentConfig(Environment environment)
    {
        var name = EnvironmentsString.From(environment);
        // Goes through JSON text even if the entry is already an object, so that both forms are
        // read in one way.
        if (configs.TryGetValue(name, out var entry)) return Json.Read<Dictionary<string, object?>>(AsText(entry));
        Debugger.Error("------- not contains env key : " + name);
        return null;
    }

    /// <summary>
    /// Null means that the environment or the service is missing, or that reading failed. The catch
    /// reports a failure with both names.
    /// </summary>
    public T? GetConfig<T>(Environment environment, string key) where T : class
    {
        var name = EnvironmentsString.From(environment);
        try
        {
            var services = GetEnvironmentConfig(environment);
            Debugger.Assert(services != null, "------- envConfig is null " + name);
            if (services == null) return null;
            if (services.TryGetValue(key, out var entry)) return Json.Read<T>(AsText(entry));
            Debugger.Verbose("------- not contains config key : " + key);
        }
        catch (Exception e) { Debugger.Assert(false, $"fail load config // env : {name}, key : {key}\n{e.Message}"); }
        return null;
    }

    public IEnumerable<string>? GetConfigKeys(Environment environment) => GetEnvironmentConfig(environment)?.Keys;

    // Returns an entry as JSON. It's an object in the configuration, or a text with the JSON of one.
    static string AsText(object? entry) => entry as string ?? Json.Write(entry);
}

public static class ConfigManager
{
    const string Resource = "qbvx.configuration";
    static State state => World.Current.Get<State>();

    /// <summary>
    /// A failed load leaves null here, so the next access tries again.
    /// </summary>
    public static Config? Config => state.Config ??= LoadConfig();
    public static string? ResourceJson => Resources.Text(Resource);
    public static event Action<Environment> OnChangeTargetEnvironment { add => state.Changed += value; remove => state.Changed -= value; }

    public static Environment TargetEnvironment
    {
        // Until something sets a target, the configuration's own decides. With no configuration
        // either, `ToEnv(null)` gives `Staging`.
        get => state.Target ?? EnvironmentsString.ToEnv(Config?.TargetEnv);
        set
        {
            // Stored before the listeners are called, so one that reads `TargetEnvironment`
            // already sees the new value.
            state.Target = value;
            state.Changed?.Invoke(value);
        }
    }

    public static IEnumerable<string>? TargetServices => Config?.GetConfigKeys(TargetEnvironment);
    public static T? GetConfig<T>(string key) where T : class => GetConfig<T>(TargetEnvironment, key);
    public static T? GetConfig<T>(Environment environment, string key) where T : class => Config?.GetConfig<T>(environment, key);

    public static Config? LoadConfig()
    {
        try
        {
            // Malformed JSON passes through the empty catch to the error and the null at the end,
            // where a missing resource ends up, too.
            if (ResourceJson is { } text) return Complete(Json.Read<Config>(text));
            Debugger.Error("qbvx.configuration not found - " + Resource);
        }
        catch (System.Text.Json.JsonException) { }
        Debugger.Error("load qbvx.configuration fail");
        return null;
    }

    // Adds the services that an environment leaves out. Each has a path with its own name below `ServiceSettings.Home`.
    static Config? Complete(Config? config)
    {
        if (config == null || ServiceSettings.Home is not { } home) return config;
        // `TryAdd` keeps what the configuration already says about a service. An environment
        // that's missing or held as text is passed over.
        foreach (var name in EnvironmentsString.All)
            if (config.configs.TryGetValue(name, out var entry) && entry is Dictionary<string, object?> services)
                foreach (var (key, record) in Records(home)) services.TryAdd(key, record);
        return config;
    }

    /// <summary>
    /// Settings that aren't named here keep the default of their class: Torvane's timeout stays 15,
    /// while Vantle's is raised from 3 to 5.
    /// </summary>
    static IEnumerable<(string, object)> Records(string home) =>
    [
        (ConfigKey.Torvane, new TorvaneConfig { loginUrl = $"{home}/{ConfigKey.Torvane}", socialUrl = $"{home}/{ConfigKey.Torvane}" }),
        (ConfigKey.Fennick, new FennickConfig { url = $"{home}/{ConfigKey.Fennick}", useAnonymousSync = true }),
        (ConfigKey.VuzoduRU, new VuzoduRUConfig { url = $"{home}/{ConfigKey.VuzoduRU}" }),
        (ConfigKey.Keldor, new KeldorConfig { url = $"{home}/{ConfigKey.Keldor}", timeOutSec = 10, usePreInit = true }),
        (ConfigKey.Talmor, new TalmorConfig { url = $"{home}/{ConfigKey.Talmor}", timeOutSec = 10 }),
        (ConfigKey.Vantle, Vantle($"{home}/{ConfigKey.Vantle}")),
        (ConfigKey.Brindel, new BrindelConfig { url = $"{home}/{ConfigKey.Brindel}" }),
        (ConfigKey.VantleChest, new VantleChestConfig { url = $"{home}/{ConfigKey.VantleChest}" }),
        ("signin", new { url = $"{home}/signin", timeOutSec = 15 }),
    ];

    // Teams and their chat have the same address.
    static VantleConfig Vantle(string url) => new() { vantleUrl = url, chatUrl = url, timeOutSec = 5 };

    sealed class State
    {
        public Config? Config;
        public Environment? Target;
        public Action<Environment>? Changed;
    }
}

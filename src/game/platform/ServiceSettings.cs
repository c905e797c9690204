using System.Text;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// Addresses and keys of the services around the game. None is built in: they stand in "services" of the configuration,
/// or in the machine's variables named GLINTMOOR_ and the setting's name. What neither names is as the world's own services say.
public static class ServiceSettings
{
    /// What lies on one host with the services, unless it has an address of its own.
    static readonly Dictionary<string, string> paths = new()
    {
        ["cloud_functions_url"] = "/functions",
        ["FirebaseDatabaseURL"] = "/realtime",
        ["profile_url"] = "/profile/",
        ["sheets_url"] = "/macros/s/glintmoor/exec",
        ["solver_log_url"] = "/log",
    };

    /// Where the services live that the configuration leaves out. None: nobody is there, and nobody is asked.
    public static string? Home => Get("services_url");

    public static string? Get(string name)
    {
        if (System.Environment.GetEnvironmentVariable("GLINTMOOR_" + name.ToUpperInvariant()) is { Length: > 0 } value) return value;
        if (World.Current.Get<Texts>().Values.GetValueOrDefault(name) is { Length: > 0 } set) return set;
        return World.Current.Options.Services.GetValueOrDefault(name)
            ?? (paths.TryGetValue(name, out var path) && Home is { } home ? home + path : null);
    }

    /// Whether the game talks to anybody beyond this machine. With services here it plays on without the others.
    public static bool NeedsNetwork => Home is { } home
        ? !IsHere(home)
        : World.Current.Get<Texts>().Values.Keys.Any(static name => name.EndsWith("_host", StringComparison.Ordinal) && Get(name) != null);

    static bool IsHere(string address) => Uri.TryCreate(address, UriKind.Absolute, out var found)
        && (found.IsLoopback || found.Host.EndsWith(".example", StringComparison.Ordinal));

    /// Sixteen letters that serve as key.
    public static byte[]? Key(string name) => Get(name) is { } text ? Encoding.UTF8.GetBytes(text) : null;

    sealed class Texts
    {
        public readonly Dictionary<string, string?> Values = Resources.Has("services")
            ? Json.Read<Dictionary<string, string?>>(Resources.Text("services")!) ?? []
            : [];
    }
}

using System.Text;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>
/// Addresses and keys of the services around the game, by name. None is built in: they come from environment variables, such as
/// GLINTMOOR_SERVICES_URL, from the resource "services", or from the world's options, in this order.
/// </summary>
public static class ServiceSettings
{
    // Paths below `Home` of the services that have no address of their own.
    static readonly Dictionary<string, string> paths = new()
    {
        ["cloud_functions_url"] = "/functions",
        ["FirebaseDatabaseURL"] = "/realtime",
        ["profile_url"] = "/profile/",
        ["sheets_url"] = "/macros/s/glintmoor/exec",
        ["solver_log_url"] = "/log",
    };

    /// <summary>Address below which all services lie that have none of their own. Null without services.</summary>
    public static string? Home => Get("services_url");

    public static string? Get(string name)
    {
        if (System.Environment.GetEnvironmentVariable("GLINTMOOR_" + name.ToUpperInvariant()) is { Length: > 0 } value) return value;
        if (World.Current.Get<Texts>().Values.GetValueOrDefault(name) is { Length: > 0 } set) return set;
        return World.Current.Options.Services.GetValueOrDefault(name)
            ?? (paths.TryGetValue(name, out var path) && Home is { } home ? home + path : null);
    }

    /// <summary>Whether the game needs a network. If its services run on this machine, it plays on without all others.</summary>
    public static bool NeedsNetwork => Home is { } home
        ? !IsHere(home)
        : World.Current.Get<Texts>().Values.Keys.Any(static name => name.EndsWith("_host", StringComparison.Ordinal) && Get(name) != null);

    static bool IsHere(string address) => Uri.TryCreate(address, UriKind.Absolute, out var found)
        && (found.IsLoopback || found.Host.EndsWith(".example", StringComparison.Ordinal));

    /// <summary>A setting of sixteen letters as the bytes of a key.</summary>
    public static byte[]? Key(string name) => Get(name) is { } text ? Encoding.UTF8.GetBytes(text) : null;

    sealed class Texts
    {
        public readonly Dictionary<string, string?> Values = Resources.Has("services")
            ? Json.Read<Dictionary<string, string?>>(Resources.Text("services")!) ?? []
            : [];
    }
}

using System.Text;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// Addresses and keys of the services around the game. None is built in: they stand in "services" of the configuration,
/// or in the machine's variables named GLINTMOOR_ and the setting's name.
public static class ServiceSettings
{
    public static string? Get(string name)
    {
        if (System.Environment.GetEnvironmentVariable("GLINTMOOR_" + name.ToUpperInvariant()) is { Length: > 0 } value) return value;
        return World.Current.Get<Texts>().Values.GetValueOrDefault(name) is { Length: > 0 } set ? set : null;
    }

    /// Whether the game talks to anybody at all.
    public static bool HasHosts => World.Current.Get<Texts>().Values.Keys.Any(static name => name.EndsWith("_host", StringComparison.Ordinal) && Get(name) != null);

    /// Sixteen letters that serve as key.
    public static byte[]? Key(string name) => Get(name) is { } text ? Encoding.UTF8.GetBytes(text) : null;

    sealed class Texts
    {
        public readonly Dictionary<string, string?> Values = Resources.Has("services") ? Json.Read<Dictionary<string, string?>>(Resources.Text("services")!) ?? [] : [];
    }
}

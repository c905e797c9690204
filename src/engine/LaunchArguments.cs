namespace Glintmoor.Engine;

/// <summary>Words given at the start: "--name" or "--name=value".</summary>
public static class LaunchArguments
{
    public static bool Has(string name) => World.Current.Options.Arguments.Contains($"--{name}");

    public static string? Value(string name)
    {
        var start = $"--{name}=";
        return World.Current.Options.Arguments.FirstOrDefault(a => a.StartsWith(start, StringComparison.Ordinal))?[start.Length..];
    }

    /// <summary>"name=value", without dashes, starts a tool instead of the game.</summary>
    public static bool IsTool(string name) =>
        World.Current.Options.Arguments.Any(a => a.StartsWith(name + "=", StringComparison.OrdinalIgnoreCase));

    /// <summary>Whether an argument is a link. The system passes one when the player opens a link that belongs to the game.</summary>
    public static bool IsLink(string argument) => !argument.StartsWith('-') && argument.Contains("://", StringComparison.Ordinal);
}

using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit.Utility;

public enum DebugColor { Cyan, Lime, Yellow, White, Orange, Purple, Red }

/// <summary>Logs lines that a developer looks for. `Prefix` makes them stand out among the others.</summary>
public static class ColoredDebug
{
    const string EnableKey = "ColoredDebug_EnablePrefix", PrefixKey = "ColoredDebug_Prefix";
    static readonly string[] codes = ["00FFFF", "00FF22", "FFFF00", "FFFFFF", "FAD656", "C99BFF", "D77265"];

    public static bool EnablePrefix { get => Preferences.GetInt(EnableKey) == 1; set => Preferences.SetInt(EnableKey, value ? 1 : 0); }
    public static string Prefix
    {
        get => Preferences.GetString(PrefixKey, new string('#', 21));
        set => Preferences.SetString(PrefixKey, value);
    }

    public static string GetHtmlColorCode(DebugColor color) =>
        (int)color >= 0 && (int)color < codes.Length ? codes[(int)color] : throw new ArgumentOutOfRangeException(nameof(color));

    public static void Log(string message, DebugColor color) => Log(message, GetHtmlColorCode(color));

    /// <summary>The colour is ignored, since the log has none.</summary>
    public static void Log(string message, string htmlColorCode)
    {
        if (EnablePrefix) Engine.Log.Info(Prefix);
        Engine.Log.Info(message);
    }
}

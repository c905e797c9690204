using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit.Utility;

public enum DebugColor { Cyan, Lime, Yellow, White, Orange, Purple, Red }

/// Lines that developers look for. With a prefix they find them among many others.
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

    /// The log has no colours: whoever shows it may have.
    public static void Log(string message, string htmlColorCode)
    {
        if (EnablePrefix) Engine.Log.Info(Prefix);
        Engine.Log.Info(message);
    }
}

/// What stands before and after the texts of <see cref="StringExtension.WrapLog"/>.
public static class GlobalLogWrapper
{
    static State state => World.Current.Get<State>();

    public static string? Prefix { get => state.Prefix; set => state.Prefix = value; }
    public static string? Postfix { get => state.Postfix; set => state.Postfix = value; }
    public static void Reset() => Prefix = Postfix = null;

    sealed class State { public string? Prefix, Postfix; }
}

/// For whom the game was built: the phone that the desktop stands in for.
public static class Define
{
    public const bool IS_DEPLOY = true, IS_DEVELOP = false, IS_STANDALONE = false, IS_STANDALONE_DEVICE = false, IS_EDITOR = false,
        IS_ANDROID = true, IS_ANDROID_DEVICE = true, IS_IOS = false, IS_IOS_DEVICE = false;
}

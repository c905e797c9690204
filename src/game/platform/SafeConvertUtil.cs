using System.Globalization;

namespace Glintmoor.Game.Platform;

/// <summary>Dates as text in a fixed form, the same on a device of any language.</summary>
public static class SafeConvertUtil
{
    /// <summary>The form in which the game stores its dates.</summary>
    public const string DateForm = "yyyy-MM-dd HH:mm:ss";

    public static string DateTimeToString(DateTime date, string format = DateForm) => date.ToString(format, CultureInfo.InvariantCulture);

    public static DateTime StringToDateTime(string text, string format = DateForm) =>
        DateTime.ParseExact(text, format, CultureInfo.InvariantCulture);

    public static bool TryStringToDateTime(string text, out DateTime date, string format = DateForm)
    {
        if (DateTime.TryParseExact(text, format, CultureInfo.InvariantCulture, DateTimeStyles.None, out date)) return true;
        Debugger.Error("SafeConvertUtil.TryStringToDateTime parse Error : " + text);
        return false;
    }
}

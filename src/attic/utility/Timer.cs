using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Utility;

/// <summary>Writes and reads dates in a form that doesn't depend on the device's language.</summary>
public static class DateTimeExtension
{
    public const string Form = "yyyy-MM-dd HH:mm:ss";

    public static string ToExactString(this DateTime date) => date.ToString(Form, CultureInfo.InvariantCulture);
    public static DateTime ToExactDateTime(this string text) => DateTime.ParseExact(text, Form, CultureInfo.InvariantCulture);
    public static DateTime ToExactDateTimeOrDefault(this string text) =>
        DateTime.TryParseExact(text, Form, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date) ? date : default;
}

public static class TimeSpanExtension
{
    public static string ToPrettyString(this TimeSpan span) =>
        span.TotalDays > 1 ? $"{(int)span.TotalDays} days" : $"{(int)span.TotalHours:D2}:{span.Minutes:D2}:{span.Seconds:D2}";
}

/// <summary>Counts down to a moment of the device's clock.</summary>
public sealed class Timer(DateTime destTime)
{
    public DateTime DestTime { get; private set; } = destTime;
    public string DestTimeString => DestTime.ToExactString();
    public void Init(DateTime time) => DestTime = time;

    public TimeSpan Span => DestTime - World.Current.Clock.Now.DateTime;
    public bool IsDone => Span <= TimeSpan.Zero;
    public string Display => DisplayByFormat("{0:d2}:{1:d2}:{2:d2}");
    public string DisplayByFormat(string format) =>
        string.Format(CultureInfo.InvariantCulture, format, Span.Hours, Span.Minutes, Span.Seconds);
}

/// <summary>Countdowns by name. They are stored, and go on after a restart.</summary>
public static class TimerManager
{
    static Dictionary<string, Timer> cachedTimers => World.Current.Get<State>().Timers;

    public static void SetTimer(string key, DateTime destTime)
    {
        if (cachedTimers.TryGetValue(key, out var timer)) timer.Init(destTime);
        else cachedTimers[key] = new Timer(destTime);
        Preferences.SetString(key, cachedTimers[key].DestTimeString);
        Preferences.Flush();
    }

    public static Timer? GetTimer(string key) => cachedTimers.GetValueOrDefault(key) ?? LoadTimer(key);

    // Reads a stored countdown, or returns null. Older builds wrote the date in the form of the device's language.
    static Timer? LoadTimer(string key)
    {
        var text = Preferences.GetString(key);
        if (DateTime.TryParseExact(text, DateTimeExtension.Form, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date))
            return new Timer(date);
        return DateTime.TryParse(text, CultureInfo.CurrentCulture, out date) ? new Timer(date) : null;
    }

    sealed class State { public readonly Dictionary<string, Timer> Timers = []; }
}

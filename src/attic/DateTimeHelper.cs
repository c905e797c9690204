/*
 * Words a time distance in two independent ways. `ToRelativeDate` searches a table of limits,
 * while `GetFriendlyRelativeTime` picks `Past` or `Future`, which have limits of their own. The
 * first compares with the clock's local time and the second with UTC, so each needs a date of that
 * kind.
 */
using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>Short English phrases for how far away a moment is.</summary>
public static class DateTimeHelper
{
    /// <summary>
    /// The first row whose limit exceeds the distance in minutes wins, so limits must ascend. 100
    /// minutes pass 90, stay below 1440 and round to "2 Hrs"; exactly 45 minutes already give "1
    /// Hr".
    /// </summary>
    static readonly (double Minutes, Func<TimeSpan, string> Phrase)[] relative =
    [
        (.75, _ => "Seconds"),
        (1.5, _ => "1 Min"),
        (45, d => $"{Whole(Math.Round(Math.Abs(d.TotalMinutes)))} Min"),
        (90, _ => "1 Hr"),
        (1440, d => $"{Whole(Math.Round(Math.Abs(d.TotalHours)))} Hrs"),
        (2880, _ => "1 Day"),
        (43200, d => $"{Whole(Math.Floor(Math.Abs(d.TotalDays)))} Days"),
        (86400, _ => "a Month"),
        (525600, d => $"{Whole(Math.Floor(Math.Abs(d.TotalDays) / 30))} Months"),
        (1051200, _ => "a Year"),
        (double.MaxValue, d => $"{Whole(Math.Floor(Math.Abs(d.TotalDays) / 365))} Years"),
    ];

    static string Whole(double number) => number.ToString("0", CultureInfo.InvariantCulture);

    public static string ToRelativeDate(DateTime date) => ToRelativeDate(World.Current.Clock.Now.DateTime - date);

    /// <summary>
    /// A negative distance lies in the future: minus 10 minutes become "10 Min from Now".
    /// </summary>
    public static string ToRelativeDate(TimeSpan distance)
    {
        var minutes = Math.Abs(distance.TotalMinutes);
        var phrase = relative.First(r => r.Minutes > minutes).Phrase(distance);
        return distance < TimeSpan.Zero ? phrase + " from Now" : phrase;
    }

    public static string GetFriendlyRelativeTime(DateTime date)
    {
        var now = World.Current.Clock.Now.UtcDateTime;
        if (now.Ticks == date.Ticks) return "Right Now!";
        return now >= date ? Past(now - date) : Future(date - now);
    }

    /// <summary>
    /// Needs a distance that isn't negative. The limits keep each printed part from wrapping:
    /// minutes are used only below 45, hours only below 24. Months count 30 days, so 200 days give
    /// "6 Months Ago".
    /// </summary>
    static string Past(TimeSpan d) => d.TotalSeconds switch
    {
        < 60 => d.Seconds == 1 ? "One Second Ago" : $"{d.Seconds} Seconds Ago",
        < 120 => "A Minute Ago",
        < 2700 => $"{d.Minutes} Minutes Ago",
        < 5400 => "An Hour Ago",
        < 86400 => $"{d.Hours} Hours Ago",
        < 172800 => "Yesterday",
        < 2592000 => $"{d.Days} Days Ago",
        < 31104000 => d.Days / 30 < 2 ? "One Month Ago" : $"{d.Days / 30} Months Ago",
        _ => d.Days / 365 < 2 ? "One Year Ago" : $"{d.Days / 365} Years Ago",
    };

    /// <summary>
    /// Has the limits of `Past`; 45 days give "In One Month", since 45 / 30 is 1.
    /// </summary>
    static string Future(TimeSpan d) => d.TotalSeconds switch
    {
        < 60 => d.Seconds == 1 ? "in one second" : $"in {d.Seconds} seconds",
        < 120 => "In A Minute",
        < 2700 => $"In {d.Minutes} Minutes",
        < 5400 => "In An Hour",
        < 86400 => $"In {d.Hours} Hours",
        < 172800 => "Tomorrow",
        < 2592000 => $"In {d.Days} Days",
        < 31104000 => d.Days / 30 > 1 ? $"In {d.Days / 30} Months" : "In One Month",
        _ => d.Days / 365 > 1 ? $"In {d.Days / 365} Years" : "In One Year",
    };

    /// <summary>Midnight at the start of the week.</summary>
    public static DateTime StartOfWeek(DateTime date, DayOfWeek startOfWeek) =>
        date.AddDays(-((7 + (date.DayOfWeek - startOfWeek)) % 7)).Date;
}

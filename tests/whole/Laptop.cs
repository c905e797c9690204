using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Whole;

/// <summary>A computer that sleeps at night: its clock goes on, its running time doesn't.</summary>
public sealed class Laptop(string zone, string start) : ITimeSource
{
    DateTimeOffset begun = new(DateTime.Parse(start, CultureInfo.InvariantCulture), TimeSpan.Zero);
    Clock? game;

    public TimeZoneInfo Zone { get; } = TimeZoneInfo.FindSystemTimeZoneById(zone);
    public DateTimeOffset Now => TimeZoneInfo.ConvertTime(begun.AddSeconds(RealSeconds), Zone);
    public double RealSeconds => (game?.Time ?? 0) + Idle;

    /// <summary>Real seconds that have passed while the game stood still.</summary>
    public double Idle { get; set; }

    /// <summary>From now on the laptop's time goes on with the ticks of this game.</summary>
    internal void Run(Clock next)
    {
        begun = begun.AddSeconds(game?.Time ?? 0);
        game = next;
    }

    public void SleepUntil(int hour)
    {
        var morning = Now.Date.AddDays(1).AddHours(hour);
        SleepUntil(new DateTimeOffset(morning, Zone.GetUtcOffset(morning)));
    }

    public void SleepUntil(DateTimeOffset moment) => begun += moment - Now;
}

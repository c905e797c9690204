using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Whole;

/// A computer that sleeps at night: its clock goes on, its running time doesn't.
public sealed class Laptop(string zone, string start) : ITimeSource
{
    DateTimeOffset begun = new(DateTime.Parse(start, CultureInfo.InvariantCulture), TimeSpan.Zero);
    Clock? game;

    public TimeZoneInfo Zone { get; } = TimeZoneInfo.FindSystemTimeZoneById(zone);
    public DateTimeOffset Now => TimeZoneInfo.ConvertTime(begun.AddSeconds(RealSeconds), Zone);
    public double RealSeconds => (game?.Time ?? 0) + Idle;

    /// Real seconds that have passed while the game stood still.
    public double Idle { get; set; }

    /// From now on the laptop's time goes on with the ticks of this game.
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

namespace Glintmoor.Engine;

/// <summary>The machine's clocks, replaceable for tests.</summary>
public interface ITimeSource
{
    /// <summary>Seconds since the program's start.</summary>
    double RealSeconds { get; }
    DateTimeOffset Now { get; }
    TimeZoneInfo Zone { get; }
}

public class MachineTime : ITimeSource
{
    readonly long start = System.Diagnostics.Stopwatch.GetTimestamp();
    public virtual double RealSeconds => System.Diagnostics.Stopwatch.GetElapsedTime(start).TotalSeconds;
    public DateTimeOffset Now => DateTimeOffset.Now;
    public TimeZoneInfo Zone => TimeZoneInfo.Local;
}

/// <summary>Game time, real time and the device's clock. Without an `ITimeSource`, as in tests, they all advance with the ticks.</summary>
public sealed class Clock
{
    public const int TicksPerSecond = 60;

    // A tick that took longer was a pause, of the game or of the whole machine.
    const double LongestTick = .5;

    static readonly DateTimeOffset headlessStart = new(2026, 1, 5, 9, 0, 0, TimeSpan.Zero);

    readonly ITimeSource? source;
    double lastReal;

    internal Clock(ITimeSource? source) => this.source = source;

    public long Ticks { get; private set; }

    /// <summary>Seconds of game time.</summary>
    public double Time => Ticks / (double)TicksPerSecond;

    /// <summary>Seconds since start by the machine's clock.</summary>
    public double RealTime => source?.RealSeconds ?? Time + Shift.TotalSeconds;

    /// <summary>Real length of this tick; after a stall it holds the whole gap.</summary>
    public double RealDelta { get; private set; }

    /// <summary>Real seconds without those in which the game stood still. Timeouts count them, since no answer can arrive meanwhile.</summary>
    public double AwakeTime { get; private set; }

    /// <summary>The device clock in its own zone.</summary>
    public DateTimeOffset Now =>
        (source is { } s ? s.Now + Shift : TimeZoneInfo.ConvertTime(headlessStart.AddSeconds(Time) + Shift, Zone)) + Jump;

    /// <summary>How long it takes until the device clock shows `time`, even if summer time begins or ends before that.</summary>
    public TimeSpan Until(DateTime time) => time - Now.DateTime + Zone.GetUtcOffset(Now) - Zone.GetUtcOffset(time);

    public TimeZoneInfo Zone => ZoneOverride ?? source?.Zone ?? TimeZoneInfo.Utc;

    /// <summary>Added to the device clock, by tests or for a date given at the start. Without an `ITimeSource` it moves `RealTime`, too.</summary>
    public TimeSpan Shift { get; set; }
    public TimeZoneInfo? ZoneOverride { get; set; }

    /// <summary>How far a developer has moved the device clock. `Time` and `RealTime` go on as before.</summary>
    public TimeSpan Jump { get; set; }

    /// <summary>How many ticks a real second earns, as a factor; never changes a tick's length.</summary>
    public float Scale { get; set; } = 1;

    internal void Advance()
    {
        Ticks++;
        var real = RealTime;
        RealDelta = real - lastReal;
        lastReal = real;
        AwakeTime += Math.Clamp(RealDelta, 0, LongestTick);
    }

    /// <summary>Whole ticks of a duration, rounded up but forgiving float error: 0.1 s is 6 ticks, not 7.</summary>
    public static double TicksOf(double seconds) => Math.Max(0, Math.Ceiling(seconds * TicksPerSecond - 1e-3));
}

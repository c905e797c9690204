// No player gets here: the game's own teams live in services/teams.

namespace Glintmoor.Services.Realtime;

/// <summary>The time of a team chest or a team rush, which last some days of each week. Prizes can be taken for one day more.</summary>
public readonly record struct TeamWeek(string Name, DateTimeOffset Start, int Days)
{
    // The first Monday, at noon in UTC.
    static readonly DateTimeOffset monday = new(2025, 9, 1, 12, 0, 0, TimeSpan.Zero);
    static readonly TimeSpan week = TimeSpan.FromDays(7);

    public static TeamWeek Chest(DateTimeOffset at) => new("chest", Latest(monday, at), 5);
    public static TeamWeek Rush(DateTimeOffset at) => new("rush", Latest(monday.AddDays(3), at), 3);
    public static DateTimeOffset NextMonday(DateTimeOffset at) => Latest(monday, at) + week;

    static DateTimeOffset Latest(DateTimeOffset first, DateTimeOffset at) => first + week * Math.Floor((at - first) / week);

    public DateTimeOffset End => Start.AddDays(Days);
    public DateTimeOffset Next => Start + week;

    /// <summary>The last moment to join: later teams wouldn't get far.</summary>
    public DateTimeOffset LastJoin => End.AddHours(-6);
    public string Id => $"{Name}-{Start:yyyyMMdd}";
    public TeamWeek Before => this with { Start = Start - week };

    public bool Runs(DateTimeOffset at) => at < End;
    public bool IsOpen(DateTimeOffset at) => at < End.AddDays(1);
}

namespace Glintmoor.Services.Rankings;

/// <summary>
/// A season of boat races, from Friday to Friday at noon in UTC, when nearly the whole
/// world has the same weekday. A player can sail several races in it.
/// </summary>
public readonly record struct Season(int Number)
{
    static readonly DateTimeOffset first = new(2025, 8, 29, 12, 0, 0, TimeSpan.Zero);
    static readonly TimeSpan length = TimeSpan.FromDays(7), late = TimeSpan.FromHours(2);

    public static Season At(DateTimeOffset moment) => new((int)Math.Floor((moment - first) / length));

    public DateTimeOffset Start => first + Number * length;
    public DateTimeOffset End => Start + length;

    /// <summary>The last moment to join: later players wouldn't get far.</summary>
    public DateTimeOffset LastJoin => End - late;

    public string Ranking => $"{Key}-{Number}";
    const string Key = "glintmoor-race";
}

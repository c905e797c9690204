namespace Glintmoor.Services.Stars;

/// <summary>The time of a star race. Races end on Wednesday, Friday and Sunday at noon in UTC; an hour later the next one begins.</summary>
public readonly record struct Rush(int Number)
{
    static readonly DateTimeOffset sunday = new(2025, 8, 31, 12, 0, 0, TimeSpan.Zero);
    static readonly TimeSpan rest = TimeSpan.FromHours(1), late = TimeSpan.FromHours(2);

    // On which days after Sunday noon races end.
    static readonly int[] ends = [3, 5, 7];

    /// <summary>The race that runs, or has just ended.</summary>
    public static Rush At(DateTimeOffset moment)
    {
        var week = (int)Math.Floor((moment - sunday) / TimeSpan.FromDays(7));
        var last = new Rush((week + 1) * ends.Length);
        while (last.Start > moment) last = new Rush(last.Number - 1);
        return last;
    }

    static DateTimeOffset EndOf(int number)
    {
        var (week, place) = Math.DivRem(number, ends.Length);
        if (place < 0) (week, place) = (week - 1, place + ends.Length);
        return sunday.AddDays(7 * week + ends[place]);
    }

    public DateTimeOffset Start => EndOf(Number - 1) + rest;
    public DateTimeOffset End => EndOf(Number);

    /// <summary>The last moment to join: later players wouldn't get far.</summary>
    public DateTimeOffset LastJoin => End - late;

    public bool IsOver(DateTimeOffset moment) => moment > End;
    public bool TakesIn(DateTimeOffset moment) => moment >= Start && moment <= LastJoin;
}

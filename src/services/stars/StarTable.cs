using Glintmoor.Services.People;

namespace Glintmoor.Services.Stars;

/// <summary>
/// Another player at a table. What an invented one wins follows from the clock:
/// only `From` is stored, the number of the first win that counts.
/// </summary>
public sealed class Seat
{
    public string Id { get; set; } = "";
    public int From { get; set; }

    /// <summary>`Stars`, `Name` and `Updated` are only set for made-up players whom testers have added.</summary>
    public int Stars { get; set; }
    public string? Name { get; set; }
    public DateTime Updated { get; set; }
}

/// <summary>A player's table in one star race.</summary>
public sealed class StarTable : IRound
{
    public const int Places = 20, Prizes = 10;

    public string Id { get; set; } = "";
    public int Rush { get; set; }
    public int Tier { get; set; }
    public int Stars { get; set; }

    /// <summary>When the player won the last of their stars.</summary>
    public DateTime Updated { get; set; }
    public List<Seat> Others { get; set; } = [];

    /// <summary>Whether the prize was paid.</summary>
    public bool IsRewarded { get; set; }

    DateTimeOffset IRound.Start => new Rush(Rush).Start;
    bool IRound.IsPaid => IsRewarded;
}

/// <summary>What is kept of a player who collects stars.</summary>
public sealed class StarPlayer
{
    public string Id { get; set; } = "";

    /// <summary>The present table, or the last one.</summary>
    public StarTable? Table { get; set; }

    /// <summary>Tables of races that are still to come, since the clock was ahead. See `Rounds`.</summary>
    public List<StarTable> Waiting { get; set; } = [];
    public Pace Pace { get; set; } = new();
    public int Races { get; set; }

    /// <summary>Expected prizes less those won, from -2 to 2. `Seating` adjusts the player's next chances with it.</summary>
    public double Prizes { get; set; }
}

/// <summary>One line of a table. `Seat` is null for the player's own.</summary>
public sealed record Entry(Seat? Seat, int Index, int Stars, DateTimeOffset Updated);

/// <summary>How a table stands at a moment, the leader first. More stars are better, then who had them earlier.</summary>
public sealed record Ranks(IReadOnlyList<Entry> Entries)
{
    public int Own => Entries.TakeWhile(static e => e.Seat != null).Count() + 1;
}

/// <summary>Computes how a table stands. Nothing changes any more after the end of its race.</summary>
public sealed class StarTables(Rivals rivals)
{
    public Ranks Look(StarTable table, DateTimeOffset at)
    {
        var rush = new Rush(table.Rush);
        var moment = at < rush.End ? at : rush.End;
        // Earlier versions could seat the same rival twice.
        var ranks = table.Others.DistinctBy(static o => o.Id).Select((o, i) => Look(o, i + 1, rush, moment))
            .Append(new(null, 0, table.Stars, table.Updated))
            .OrderByDescending(static e => e.Stars)
            .ThenBy(static e => e.Updated)
            .ThenBy(static e => e.Index);
        return new([.. ranks]);
    }

    Entry Look(Seat seat, int index, Rush rush, DateTimeOffset moment)
    {
        if (rivals.Find(seat.Id) is not { } rival) return new(seat, index, seat.Stars, seat.Updated);
        var wins = Math.Max(seat.From + 1, rivals.Wins(rival, moment));
        var last = rivals.When(rival, wins);
        return new(seat, index, rivals.Stars(rival, seat.From, wins), last < rush.Start ? rush.Start : last > moment ? moment : last);
    }
}

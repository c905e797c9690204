using Glintmoor.Services.People;

namespace Glintmoor.Services.Rankings;

/// <summary>An invented opponent. `From` is how often they had won before the race.</summary>
public sealed class Opponent
{
    public string Id { get; set; } = "";
    public int From { get; set; }
}

/// <summary>A player's race against four rivals, as it's stored. The rivals' scores aren't: they follow from the clock.</summary>
public sealed class Race : IRound
{
    public const int Goal = 15, Opponents = 4, Prizes = 3;

    public string Id { get; set; } = "";
    public int Season { get; set; }
    public string Name { get; set; } = "";
    public DateTime Begun { get; set; }
    public List<Opponent> Against { get; set; } = [];
    public int Score { get; set; }

    /// <summary>When the player reached `Score`.</summary>
    public DateTime Scored { get; set; }

    /// <summary>Whether the player's game has fetched the prize, or knows that there's none.</summary>
    public bool IsConfirmed { get; set; }

    DateTimeOffset IRound.Start => Begun;
    bool IRound.IsPaid => IsConfirmed;
}

/// <summary>One boat at a moment. `Rival` is null for the player's own.</summary>
public sealed record Boat(string? Rival, int Lane, int Score, DateTimeOffset Since)
{
    public bool HasArrived => Score >= Race.Goal;
}

/// <summary>How a race stands at a moment, the leader first.</summary>
public sealed record Standing(IReadOnlyList<Boat> Boats, DateTimeOffset End, bool IsOver)
{
    public int Place => Boats.TakeWhile(static b => b.Rival != null).Count() + 1;

    /// <summary>Whether the player wins a prize: they have arrived, and among the first three.</summary>
    public bool HasPrize => IsOver && Boats[Place - 1].HasArrived && Place <= Race.Prizes;
}

/// <summary>The rules of a race. It ends when the player arrives, otherwise with the third arrival or after a week. Then nothing moves any more.</summary>
public sealed class Regatta(Rivals rivals)
{
    static readonly TimeSpan longest = TimeSpan.FromDays(7);

    /// <summary>The latest end of a race, even if its season ends before.</summary>
    public static DateTimeOffset LastEnd(Race race) => race.Begun + longest;

    public Standing Look(Race race, DateTimeOffset at)
    {
        var arrivals = race.Against.Select(o => rivals.When(rivals.Find(o.Id)!, o.From + Race.Goal)).Order().ToArray();
        var end = race.Score >= Race.Goal ? race.Scored
            : arrivals[Race.Prizes - 1] < LastEnd(race) ? arrivals[Race.Prizes - 1]
            : LastEnd(race);
        var moment = at < end ? at : end;
        Boat[] boats =
        [
            new(null, 1, race.Score, race.Score > 0 ? race.Scored : DateTimeOffset.MinValue),
            .. race.Against.Select((o, i) => Look(o, i + 2, moment)),
        ];
        return new([.. boats.OrderByDescending(static b => b.Score).ThenBy(static b => b.Since)], end, at >= end);
    }

    Boat Look(Opponent opponent, int lane, DateTimeOffset moment)
    {
        var rival = rivals.Find(opponent.Id)!;
        // If the clock was put back, the rival may have won less than at the start of the race.
        var score = Math.Clamp(rivals.Wins(rival, moment) - opponent.From, 0, Race.Goal);
        return new(rival.Id, lane, score, score > 0 ? rivals.When(rival, opponent.From + score) : DateTimeOffset.MinValue);
    }

    /// <summary>Takes the total that the player's game reports. It never falls, and counts from the moment at which it arrives.</summary>
    public void Score(Race race, int total, DateTimeOffset at)
    {
        total = Math.Min(total, Race.Goal);
        if (total <= race.Score || Look(race, at).IsOver) return;
        (race.Score, race.Scored) = (total, at.UtcDateTime);
    }
}

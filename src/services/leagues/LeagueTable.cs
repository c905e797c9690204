using Glintmoor.Services.People;

namespace Glintmoor.Services.Leagues;

/// <summary>An invented player at a table. `From` is how many trophies they had when they began to count there.</summary>
public sealed class Guest
{
    public string Id { get; set; } = "";
    public int From { get; set; }
}

/// <summary>A player's table in one season.</summary>
public sealed class LeagueTable : IRound
{
    public const int Places = 30;

    public string Id { get; set; } = "";
    public int Season { get; set; }
    public int Trophies { get; set; }

    /// <summary>When the player won the last of their trophies.</summary>
    public DateTime Updated { get; set; }
    public List<Guest> Others { get; set; } = [];
    public bool IsRewarded { get; set; }

    DateTimeOffset IRound.Start => new LeagueSeason(Season).Start;
    bool IRound.IsPaid => IsRewarded;
}

/// <summary>What is kept of a player past the last level.</summary>
public sealed class LeaguePlayer
{
    public string Id { get; set; } = "";

    /// <summary>The present table, or the last one.</summary>
    public LeagueTable? Table { get; set; }

    /// <summary>Tables of seasons that are still to come, since the clock was ahead. See `Rounds`.</summary>
    public List<LeagueTable> Waiting { get; set; } = [];
    public Pace Pace { get; set; } = new();
    public int Seasons { get; set; }

    /// <summary>Expected prizes less those won, from -2 to 2. `LeagueSeating` adjusts the player's next chances with it.</summary>
    public double Prizes { get; set; }
}

/// <summary>One line of a table. Without a guest it's the player's own.</summary>
public sealed record LeagueEntry(Guest? Guest, int Index, int Trophies, DateTimeOffset Updated);

/// <summary>Computes how a table stands. Nothing changes any more after the end of its season.</summary>
public sealed class LeagueTables(Rivals rivals, Masters masters)
{
    /// <summary>The table's lines, the leader first. More trophies are better, then who had them earlier.</summary>
    public LeagueEntry[] Look(LeagueTable table, DateTimeOffset at)
    {
        var season = new LeagueSeason(table.Season);
        var moment = at < season.End ? at : season.End;
        return
        [
            .. table.Others.Select((o, i) => Look(o, i + 1, season, moment))
                .Append(new(null, 0, table.Trophies, table.Updated))
                .OrderByDescending(static e => e.Trophies)
                .ThenBy(static e => e.Updated)
                .ThenBy(static e => e.Index),
        ];
    }

    /// <summary>The player's place, from 1 on.</summary>
    public int Place(LeagueTable table, DateTimeOffset at) => Array.FindIndex(Look(table, at), static e => e.Guest == null) + 1;

    LeagueEntry Look(Guest guest, int index, LeagueSeason season, DateTimeOffset moment)
    {
        if (rivals.Find(guest.Id) is not { } rival) return new(guest, index, 0, season.Start);
        var trophies = masters.Trophies(rival, moment);
        var last = trophies > guest.From ? masters.When(rival, trophies) : season.Start;
        return new(guest, index, Math.Max(0, trophies - guest.From), last > moment ? moment : last);
    }
}

using Glintmoor.Services.People;

namespace Glintmoor.Services.Stars;

/// <summary>
/// Chooses the rivals at a player's table. What each will have won by the end is known: at their usual pace
/// the player wins a prize in two races of three, and a faster player overtakes more rivals.
/// </summary>
public sealed class Seating(Rivals rivals, StarTables tables)
{
    const double PrizesOfRaces = .65, Pull = .5;

    // Rivals' stars at the end, as a share of what the player should win: those who end ahead, and those who end behind.
    static readonly (double From, double To) ahead = (1.1, 2.2), behind = (.25, .9);

    // Rivals' stars count from so long before the player joins, but not from before the race.
    static readonly TimeSpan before = TimeSpan.FromHours(6);

    sealed record Guest(Rival Rival, int From, int Until)
    {
        /// <summary>About how many stars the rival will have at the end. Counting them one by one would take too long.</summary>
        public double About { get; } = (Until - From) * Rivals.StarsPerWin(Rival);
    }

    /// <summary>Makes a new table, at which the player begins.</summary>
    public StarTable Begin(StarPlayer player, int tier, DateTimeOffset at)
    {
        if (player.Table is { } last) Settle(player, last);
        var rush = Rush.At(at);
        var turn = Dice.Mix(Dice.Hash(player.Id) + (ulong)player.Races++);
        var since = at - before > rush.Start ? at - before : rush.Start;
        Guest? Invite(Rival rival) => rivals.Wins(rival, at) is var wins && wins > 0
            ? new Guest(rival, Math.Min(wins - 1, rivals.Wins(rival, since)), rivals.Wins(rival, rush.End))
            : null;
        var guests = rivals.All.Select(Invite).OfType<Guest>().ToArray();
        var chosen = player.Pace.Expect(at, rush.End) is { } expected
            ? Suiting(guests, Math.Max(3, expected), PlaceFor(player, turn), turn)
            : Friendly(guests, turn);
        var seated = chosen.OrderBy(g => Dice.Mix(turn ^ (ulong)g.Rival.Number << 20));
        return player.Table = new StarTable
        {
            Id = Guid.NewGuid().ToString("N"),
            Rush = rush.Number,
            Tier = tier,
            Updated = at.UtcDateTime,
            Others = [.. seated.Select(static g => new Seat { Id = g.Rival.Id, From = g.From })],
        };
    }

    static IEnumerable<Guest> Suiting(Guest[] guests, double expected, int place, ulong turn)
    {
        var further = Choose(guests, ahead, place - 1, expected, turn);
        return further.Concat(Choose(guests.Except(further), behind, StarTable.Places - place, expected, turn));
    }

    static Guest[] Choose(IEnumerable<Guest> guests, (double From, double To) window, int count, double expected, ulong turn)
    {
        double Outside(double stars) => Math.Max(0, Math.Max(window.From - stars, stars - window.To));
        return [.. guests.OrderBy(g => Outside(g.About / expected)).ThenBy(g => Dice.Mix(turn + (ulong)g.Rival.Number)).Take(count)];
    }

    // Rivals for a beginner, whose pace isn't known yet: some hardly play, some play more, none plays all day.
    static IEnumerable<Guest> Friendly(Guest[] guests, ulong turn)
    {
        const int others = StarTable.Places - 1, most = 25;
        Guest[] sorted = [.. guests.Where(static g => g.Rival.WinsPerDay < most).OrderBy(static g => g.About)];
        for (var i = 0; i < others; i++)
            yield return sorted[(int)((i + (Dice.Mix(turn + (ulong)i) >> 11) / (double)(1UL << 53)) / others * sorted.Length)];
    }

    // Draws the place that the player reaches at their usual pace. `player.Prizes` makes good
    // and bad luck even out. The first place is as likely as any two others.
    static int PlaceFor(StarPlayer player, ulong turn)
    {
        var luck = (turn >> 11) / (double)(1UL << 53);
        var prize = Math.Clamp(PrizesOfRaces + player.Prizes * Pull, .1, .95);
        return luck < prize
            ? Math.Max(1, (int)(luck / prize * (StarTable.Prizes + 1)))
            : StarTable.Prizes + 1 + (int)((luck - prize) / (1 - prize) * (StarTable.Places - StarTable.Prizes));
    }

    void Settle(StarPlayer player, StarTable last)
    {
        var won = tables.Look(last, new Rush(last.Rush).End).Own <= StarTable.Prizes;
        player.Prizes = Math.Clamp(player.Prizes + PrizesOfRaces - (won ? 1 : 0), -2, 2);
    }
}

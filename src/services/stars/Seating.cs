using Glintmoor.Services.People;

namespace Glintmoor.Services.Stars;

/// Chooses who sits at a player's table. It's known what everybody will have won by the end: so many of them are going to be
/// ahead of him who keeps his pace that he wins something twice in three races. Whoever hurries passes them, whoever dawdles doesn't.
public sealed class Seating(Rivals rivals, StarTables tables)
{
    const double PrizesOfRaces = .65, Pull = .5;

    /// Of what the player should win himself: those who get further, and those who don't.
    static readonly (double From, double To) ahead = (1.1, 2.2), behind = (.25, .9);

    /// Since when they may have collected as he comes.
    static readonly TimeSpan before = TimeSpan.FromHours(6);

    sealed record Guest(Rival Rival, int From, int Until)
    {
        /// By the end, as far as it can be said without counting.
        public double About { get; } = (Until - From) * Rivals.StarsPerWin(Rival);
    }

    /// A table that just takes him in.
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

    /// Nobody knows a beginner: some at his table hardly play, some more, nobody all day, and he finds his place among them.
    static IEnumerable<Guest> Friendly(Guest[] guests, ulong turn)
    {
        const int others = StarTable.Places - 1, most = 25;
        Guest[] sorted = [.. guests.Where(static g => g.Rival.WinsPerDay < most).OrderBy(static g => g.About)];
        for (var i = 0; i < others; i++)
            yield return sorted[(int)((i + (Dice.Mix(turn + (ulong)i) >> 11) / (double)(1UL << 53)) / others * sorted.Length)];
    }

    /// Luck changes, but it evens out. The first place is as likely as any two others.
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

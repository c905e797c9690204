using Glintmoor.Services.People;

namespace Glintmoor.Services.Leagues;

/// Finds company for a player past the last level: so many who should get further than he does at his own pace that he wins
/// something every other season. Whoever hurries passes them, whoever dawdles doesn't.
public sealed class LeagueSeating(Rivals rivals, Masters masters, LeagueTables tables, int prizes)
{
    const double PrizesOfSeasons = .53, Pull = .5, Usual = 6, Slowest = .5, Week = 7;

    /// So many levels even somebody who seldom plays may win in one evening.
    const double Evening = 8;

    /// Of what the player wins himself: those who get further, and those who don't.
    static readonly (double From, double To) ahead = (1.08, 2), behind = (.2, .92);

    /// Since when the others count as he comes: a late start costs little, and a last-minute one wins nothing.
    static readonly TimeSpan before = TimeSpan.FromDays(1);

    /// <param name="first">so many trophies open the table</param>
    /// <param name="perDay">how many he won of late, where it's known from elsewhere</param>
    public LeagueTable Begin(LeaguePlayer player, LeagueSeason season, int first, double? perDay, DateTimeOffset now)
    {
        if (player.Table is { } last) Settle(player, last);
        var at = now < season.End ? now : season.End;
        var pace = Math.Max(Slowest, player.Pace.Expect(at, at.AddDays(Week)) / Week ?? perDay ?? Usual);
        // Who brings many at once has collected them for longer.
        var since = at - before - TimeSpan.FromDays((first - 1) / pace);
        // Before the end the others need time enough to win what he can in an evening.
        var latest = season.End - TimeSpan.FromDays(Evening / pace);
        if (since > latest) since = latest;
        if (since < season.Start) since = season.Start;
        var turn = Dice.Mix(Dice.Hash(player.Id) + (ulong)player.Seasons++);
        var place = PlaceFor(player, turn);
        // Where few have come so far, others fill the table.
        var all = rivals.All
            .Select(r => (Rival: r, About: Masters.PerDay(r) / pace))
            .OrderBy(r => masters.IsOne(r.Rival, since) ? 0 : 1)
            .ToArray();
        var known = all.Where(r => masters.IsOne(r.Rival, since)).ToArray();
        if (known.Length < 4 * LeagueTable.Places) known = all[..Math.Min(all.Length, 10 * LeagueTable.Places)];
        var further = Choose(known, ahead, place - 1, turn);
        var others = Choose([.. known.Except(further)], behind, LeagueTable.Places - place, turn);
        var seated = further.Concat(others).OrderBy(r => Dice.Mix(turn ^ (ulong)r.Rival.Number << 20));
        return player.Table = new LeagueTable
        {
            Id = Guid.NewGuid().ToString("N"),
            Season = season.Number,
            Updated = at.UtcDateTime,
            Others = [.. seated.Select(r => new Guest { Id = r.Rival.Id, From = masters.Trophies(r.Rival, since) })],
        };
    }

    static (Rival Rival, double About)[] Choose((Rival Rival, double About)[] all, (double From, double To) window, int count, ulong turn)
    {
        double Outside(double part) => Math.Max(0, Math.Max(window.From - part, part - window.To));
        return [.. all.OrderBy(r => Outside(r.About)).ThenBy(r => Dice.Mix(turn + (ulong)r.Rival.Number)).Take(count)];
    }

    /// Luck changes, but it evens out.
    int PlaceFor(LeaguePlayer player, ulong turn)
    {
        var luck = (turn >> 11) / (double)(1UL << 53);
        var prize = Math.Clamp(PrizesOfSeasons + player.Prizes * Pull, .1, .9);
        return luck < prize
            ? 1 + (int)(luck / prize * prizes)
            : prizes + 1 + (int)((luck - prize) / (1 - prize) * (LeagueTable.Places - prizes));
    }

    void Settle(LeaguePlayer player, LeagueTable last)
    {
        var won = tables.Place(last, new LeagueSeason(last.Season).End) <= prizes;
        player.Prizes = Math.Clamp(player.Prizes + PrizesOfSeasons - (won ? 1 : 0), -2, 2);
    }
}

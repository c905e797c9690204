using Glintmoor.Services.People;

namespace Glintmoor.Services.Leagues;

/// <summary>
/// Chooses the opponents at a league player's table, so that a player who keeps their usual pace
/// wins a prize in about every other season. A faster player overtakes more of them.
/// </summary>
public sealed class LeagueSeating(Rivals rivals, Masters masters, LeagueTables tables, int prizes)
{
    const double PrizesOfSeasons = .53, Pull = .5, Usual = 6, Slowest = .5, Week = 7;

    // How many levels even a player who seldom plays may win in one evening.
    const double Evening = 8;

    // What opponents win, as a share of what the player should win: those who end ahead, and those who end behind.
    static readonly (double From, double To) ahead = (1.08, 2), behind = (.2, .92);

    // Opponents' trophies count from so long before the player joins. So a late
    // start costs little, and joining in the last minute wins nothing.
    static readonly TimeSpan before = TimeSpan.FromDays(1);

    /// <param name="first">how many trophies the player joins with</param>
    /// <param name="perDay">the player's trophies a day of late, or null if no other service knows them</param>
    public LeagueTable Begin(LeaguePlayer player, LeagueSeason season, int first, double? perDay, DateTimeOffset now)
    {
        if (player.Table is { } last) Settle(player, last);
        var at = now < season.End ? now : season.End;
        var pace = Math.Max(Slowest, player.Pace.Expect(at, at.AddDays(Week)) / Week ?? perDay ?? Usual);
        // A player who joins with many trophies has collected them for longer.
        var since = at - before - TimeSpan.FromDays((first - 1) / pace);
        // Shortly before the end, opponents need enough time to win what the player can win in an evening.
        var latest = season.End - TimeSpan.FromDays(Evening / pace);
        if (since > latest) since = latest;
        if (since < season.Start) since = season.Start;
        var turn = Dice.Mix(Dice.Hash(player.Id) + (ulong)player.Seasons++);
        var place = PlaceFor(player, turn);
        // If few invented players are past the last level yet, others fill the table.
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

    // Draws the place that the player reaches at their usual pace. `player.Prizes` makes good and bad luck even out.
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

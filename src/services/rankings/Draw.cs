using Glintmoor.Services.People;

namespace Glintmoor.Services.Rankings;

/// <summary>
/// Chooses opponents who arrive around the moment at which the player should. A player who keeps their pace comes
/// first in about a third of the races and wins a prize in two thirds; a faster one beats the opponents.
/// </summary>
public sealed class Draw(Rivals rivals)
{
    const double FirstsOfRaces = .35, PrizesOfRaces = .65, Pull = .5;

    // When opponents arrive, as a share of the time that the player should take: those ahead, and those behind.
    static readonly (double From, double To) ahead = (.45, .8), behind = (1.25, 2.1);

    // The time that a player's first race is assumed to take. All its opponents are slower.
    static readonly TimeSpan unknown = TimeSpan.FromDays(1.4);

    public Race Begin(Racer racer, string name, DateTimeOffset at)
    {
        if (racer.Race is { } last) Settle(racer, last, at);
        var season = Season.At(at);
        var turn = Dice.Mix(Dice.Hash(racer.Id) + (ulong)racer.Races++);
        racer.Habits.Resume(at);
        var time = racer.Habits.Next(Race.Goal, at);
        var place = time == null ? 1 : PlaceFor(racer, turn);
        var known = rivals.All.Select(r => (Rival: r, Wins: rivals.Wins(r, at))).ToArray();
        double TimeOf(Rival rival, int wins) => (rivals.When(rival, wins + Race.Goal) - at) / (time ?? unknown);
        var arrivals = known.Select(r => (r.Rival, r.Wins, Time: TimeOf(r.Rival, r.Wins))).ToArray();
        var faster = Choose(arrivals, ahead, place - 1, turn);
        var slower = Choose([.. arrivals.Except(faster)], behind, Race.Opponents + 1 - place, turn);
        var chosen = faster.Concat(slower).OrderBy(r => Dice.Mix(turn ^ (ulong)r.Rival.Number << 20));
        return racer.Race = new Race
        {
            Id = Guid.NewGuid().ToString("N"), Season = season.Number, Name = name, Begun = at.UtcDateTime, Scored = at.UtcDateTime,
            Against = [.. chosen.Select(static r => new Opponent { Id = r.Rival.Id, From = r.Wins })],
        };
    }

    static (Rival Rival, int Wins, double Time)[] Choose(
        (Rival Rival, int Wins, double Time)[] all, (double From, double To) window, int count, ulong turn)
    {
        double Outside(double time) => Math.Max(0, Math.Max(window.From - time, time - window.To));
        return [.. all.OrderBy(r => Outside(r.Time)).ThenBy(r => Dice.Mix(turn + (ulong)r.Rival.Number)).Take(count)];
    }

    // Draws the place that the player reaches at their usual pace. `Firsts` and `Prizes` make good and bad luck even out.
    static int PlaceFor(Racer racer, ulong turn)
    {
        var luck = (turn >> 11) / (double)(1UL << 53);
        var first = Math.Clamp(FirstsOfRaces + racer.Firsts * Pull, .08, .85);
        var prize = Math.Clamp(PrizesOfRaces + racer.Prizes * Pull, first + .05, .95);
        return luck < first ? 1 : luck < (first + prize) / 2 ? 2 : luck < prize ? 3 : luck < (1 + prize) / 2 ? 4 : 5;
    }

    void Settle(Racer racer, Race last, DateTimeOffset at)
    {
        var end = new Regatta(rivals).Look(last, at);
        racer.Firsts = Math.Clamp(racer.Firsts + FirstsOfRaces - (end is { HasPrize: true, Place: 1 } ? 1 : 0), -2, 2);
        racer.Prizes = Math.Clamp(racer.Prizes + PrizesOfRaces - (end.HasPrize ? 1 : 0), -2, 2);
    }
}

/*
 * Simulates players who win levels at a steady pace and race against invented rivals, and checks
 * how often they come first or win a prize. Wins gives the times of the wins, and Play runs them
 * through Draw and Regatta and yields a Standing for each race that ended. Both are lazy and
 * endless, so the test's Take decides how many races are run.
 */
using Glintmoor.Services.People;
using Glintmoor.Services.Rankings;

namespace Glintmoor.Services.Tests;

public class RaceTests
{
    static readonly DateTimeOffset start = new(2026, 10, 2, 13, 0, 0, TimeSpan.Zero);
    static readonly Rivals rivals = new(1);

    // When a daily player wins levels: all within an evening, or spread over the day. No two days are alike.
    static IEnumerable<DateTimeOffset> Wins(int perDay, bool atOneGo, Random chance)
    {
        for (var day = start.Date; ; day = day.AddDays(1))
        {
            // A day has at least one win. At 5 a day it has 3 to 7.
            var count = Math.Max(1, (int)Math.Round(perDay * (.6 + .8 * chance.NextDouble())));
            // An evening's length grows with its wins: 20 take 0.9 hours. Even a long one ends
            // before the next day's first win, so the times keep rising across days, as the race
            // needs.
            var (first, hours) = atOneGo ? (17 + 3 * chance.NextDouble(), count * .045) : (7 + 1.5 * chance.NextDouble(), 15);
            foreach (var hour in Enumerable.Range(0, count).Select(_ => first + hours * chance.NextDouble()).Order())
                yield return new DateTimeOffset(day, TimeSpan.Zero).AddHours(hour);
        }
    }

    /// <summary>Ten thousand races in all.</summary>
    [Theory]
    [InlineData(5, true), InlineData(5, false), InlineData(20, true), InlineData(20, false), InlineData(80, true), InlineData(80, false)]
    public void Whoever_keeps_his_pace_comes_first_in_a_third_of_his_races_and_wins_something_in_two_thirds(int perDay, bool atOneGo)
    {
        const int players = 56, races = 30;
        var results = Enumerable.Range(0, players).AsParallel().SelectMany(player => Play(player, perDay, atOneGo).Take(races)).ToArray();
        Assert.Equal(players * races, results.Length);
        var first = results.Count(static r => r is { HasPrize: true, Place: 1 }) / (double)results.Length;
        var prize = results.Count(static r => r.HasPrize) / (double)results.Length;
        Assert.True(
            first is >= .25 and <= .45 && prize is >= .55 and <= .75,
            $"{perDay} a day, at one go: {atOneGo}: first {first:P0}, a prize {prize:P0}");
    }

    static IEnumerable<Standing> Play(int player, int perDay, bool atOneGo)
    {
        var (regatta, draw, racer) = (new Regatta(rivals), new Draw(rivals), new Racer { Id = $"player {player} of {perDay} {atOneGo}" });
        Race? race = null;
        // The inverted seed gives the pauses their own random row, apart from the one behind the
        // wins.
        var (mood, without) = (new Random(~player), 0);
        foreach (var win in Wins(perDay, atOneGo, new Random(player)))
        {
            // The player learns how the race ended when they come back, and takes the next one at once or some wins later.
            if (race != null && regatta.Look(race, win) is { IsOver: true } end)
            {
                yield return end;
                (race, without) = (null, mood.Next(16));
            }
            // The pause counts down only while no race runs, since the first condition is tested
            // first. With 3 left, three wins pass and the fourth begins a race, unless the season
            // no longer admits anyone.
            if (race == null && without-- <= 0 && win < Season.At(win).LastJoin) race = draw.Begin(racer, "Ada", win);
            if (race == null) continue;
            // Score takes a total, and only what the race really added is noted as a habit. The
            // win that began the race counts in it too.
            var before = race.Score;
            regatta.Score(race, race.Score + 1, win);
            racer.Habits.Note(race.Score - before, win);
        }
    }
}

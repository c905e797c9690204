/*
 * Checks the star race, in which a player sits at a table with invented rivals until the race
 * ends. `Play` simulates one player win by win and yields their place after each finished race,
 * from which the first test works out how often a prize is won. The other tests look at the tables
 * hour by hour, and at the `Pace` that is noted with the wins. Time is passed in with each call,
 * so the simulated days need no waiting.
 */
using Glintmoor.Services.Foundation;
using Glintmoor.Services.People;
using Glintmoor.Services.Stars;

namespace Glintmoor.Services.Tests;

public class StarRaceTests
{
    /// <summary>
    /// A Monday, at midnight.
    /// </summary>
    static readonly DateTimeOffset beginning = new(2026, 3, 2, 0, 0, 0, TimeSpan.Zero);
    readonly Rivals rivals = new(1);

    /// <summary>However much and whenever a player plays, they win something in about two races of three, since the others at the table play alike.</summary>
    [Theory]
    [InlineData(5, false), InlineData(5, true), InlineData(20, false), InlineData(20, true), InlineData(80, false), InlineData(80, true)]
    public void Who_keeps_his_pace_wins_a_prize_twice_in_three_races(int winsPerDay, bool atOneGo)
    {
        const int players = 44, days = 90;
        var (races, prizes, firsts) = (0, 0, 0);
        for (var number = 0; number < players; number++)
            foreach (var place in Play($"{winsPerDay}-{atOneGo}-{number}", winsPerDay, atOneGo, days))
            {
                races++;
                if (place <= StarTable.Prizes) prizes++;
                if (place == 1) firsts++;
            }
        Assert.InRange(prizes / (double)races, .55, .75);
        Assert.InRange(firsts / (double)races, .05, .35);
    }

    [Fact]
    public void Nobody_at_a_table_goes_back_and_nothing_moves_after_the_end()
    {
        var (tables, player) = (new StarTables(rivals), new StarPlayer { Id = "somebody" });
        // Steps of three days reach each day of the week within the ten rounds, so races are
        // joined at different distances from their end.
        for (var day = 0; day < 30; day += 3)
        {
            var at = beginning.AddDays(day).AddHours(14);
            var table = new Seating(rivals, tables).Begin(player, 0, at);
            (table.Stars, table.Updated) = (2, at.UtcDateTime);
            // So few stars that hardly anybody has fewer.
            player.Pace.Note(2, at);
            Assert.Equal(StarTable.Places - 1, table.Others.DistinctBy(static o => o.Id).Count());
            var end = new Rush(table.Rush).End;
            Assert.Contains(end.DayOfWeek, new[] { DayOfWeek.Wednesday, DayOfWeek.Friday, DayOfWeek.Sunday });
            // Stars by entry at the look before. On the first look an entry is missing here, and
            // must have at least one star.
            Dictionary<int, int> last = [];
            // Goes on for three hours after the end, where no entry may carry a later time than
            // the end itself.
            for (; at < end.AddHours(3); at = at.AddHours(1))
            {
                var ranks = tables.Look(table, at);
                Assert.All(
                    ranks.Entries,
                    e => Assert.True(e.Stars >= last.GetValueOrDefault(e.Index, 1) && e.Updated <= (at < end ? at : end)));
                last = ranks.Entries.ToDictionary(static e => e.Index, static e => e.Stars);
            }
            Assert.Equal(tables.Look(table, end).Entries, tables.Look(table, end.AddDays(9)).Entries);
        }
    }

    /// <summary>Otherwise the player would race against others who are much too fast, until that date comes.</summary>
    [Fact]
    public void A_win_under_a_clock_that_was_ahead_makes_nobody_look_faster()
    {
        var pace = new Pace();
        pace.Note(10, beginning.AddDays(60));
        for (var day = 0; day < 12; day++) pace.Note(10, beginning.AddDays(day));
        // Twelve days with ten a day give exactly ten for the next day, so the note from day 60
        // must count for nothing.
        Assert.Equal(10, pace.Expect(beginning.AddDays(11.9), beginning.AddDays(12.9)));
    }

    // The player's places, one race after another.
    IEnumerable<int> Play(string id, int winsPerDay, bool atOneGo, int days)
    {
        // The seed comes from the id, so that players with different numbers play differently.
        var random = new Random((int)Dice.Hash(id));
        var (tables, player) = (new StarTables(rivals), new StarPlayer { Id = id });
        var seating = new Seating(rivals, tables);
        // A race that is still open after the last win isn't yielded, so it doesn't count.
        for (var day = 0; day < days; day++)
        {
            var start = random.Next(7, 21);
            // In one go the wins are three minutes apart: 80 of them from 20:00 end at 23:57,
            // still on the same day. Otherwise they are spread from 7:00 to 22:00, and sorted
            // because time must not run backwards.
            var times = Enumerable.Range(0, winsPerDay).Select(i => atOneGo ? start + i * .05 : 7 + random.NextDouble() * 15).Order();
            foreach (var at in times.Select(hour => beginning.AddDays(day).AddHours(hour)))
            {
                // The old race has to be settled before the next check, which only seats a player
                // who has no table or a rewarded one.
                if (player.Table is { } last && new Rush(last.Rush).IsOver(at) && !last.IsRewarded)
                {
                    last.IsRewarded = true;
                    yield return tables.Look(last, at).Own;
                }
                if (player.Table is not { IsRewarded: false })
                {
                    // While the current race takes nobody in, a win is dropped: it brings no stars
                    // and isn't noted in the pace.
                    if (!Rush.At(at).TakesIn(at)) continue;
                    seating.Begin(player, 0, at);
                }
                // Half the wins bring three stars, three in ten bring two and the rest one, which
                // is 2.3 on average.
                var stars = random.Next(10) switch { < 5 => 3, < 8 => 2, _ => 1 };
                player.Table!.Stars += stars;
                player.Table.Updated = at.UtcDateTime;
                player.Pace.Note(stars, at);
            }
        }
    }
}

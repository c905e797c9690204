/*
 * Plays league seasons directly on the seating and table classes, without any service calls, and
 * checks how often simulated players win prizes. In both tests LeagueSeating.Begin gives the
 * player a table, the test itself sets its trophies and time and notes the wins in the player's
 * pace, and LeagueTables.Place tells the place an hour after the season's end. Each simulated
 * player has their own masters, tables and seating, while the parallel loops share one Rivals.
 */
using Glintmoor.Services.Leagues;
using Glintmoor.Services.People;
using Glintmoor.Services.Stars;

namespace Glintmoor.Services.Tests;

public class LeagueTests
{
    static readonly DateTimeOffset beginning = new(2026, 3, 4, 0, 0, 0, TimeSpan.Zero);
    readonly Rivals rivals = new(1);

    /// <summary>However much a player plays, about every other season brings a prize, and their first one does just as often.</summary>
    [Theory, InlineData(3), InlineData(7), InlineData(15)]
    public void Who_keeps_his_pace_wins_a_prize_every_other_season(int perDay)
    {
        const int players = 134, seasons = 25;
        var won = new int[seasons];
        // Indexed by place from 1, so slot 0 stays empty and is skipped in the check below.
        var places = new int[LeagueTable.Places + 1];
        Parallel.For(0, players, number =>
        {
            foreach (var (season, place) in Play(new Random(number * 100 + perDay), perDay, seasons).Index())
            {
                // The players run on several threads and share these arrays, so a plain increment
                // could lose counts.
                if (place <= LeagueService.Prizes) Interlocked.Increment(ref won[season]);
                Interlocked.Increment(ref places[place]);
            }
        });
        var all = string.Join(' ', won.Select(static w => $"{w / (double)players:0.00}")) + " | " + string.Join(' ', places);
        // The first season is also checked alone, since a good average could hide a bad start. Of
        // 134 players, 45 to 87 must win a prize in it.
        Assert.True(won.Sum() / (double)players / seasons is > .4 and < .65 && won[0] / (double)players is > .33 and < .65, all);
        Assert.True(places.Skip(1).All(p => p > 0), all);
    }

    [Fact]
    public void Who_comes_only_on_the_last_evening_seldom_wins_the_first_prize()
    {
        const int players = 40, seasons = 10, wins = 5;
        var first = 0;
        Parallel.For(0, players, number =>
        {
            var (masters, player) = (new Masters(rivals), new LeaguePlayer { Id = $"{number}" });
            var tables = new LeagueTables(rivals, masters);
            var seating = new LeagueSeating(rivals, masters, tables, LeagueService.Prizes);
            for (var i = 0; i < seasons; i++)
            {
                var season = new LeagueSeason(LeagueSeason.At(beginning).Number + i);
                var evening = season.End.AddHours(-12);
                // No expected pace is passed, so seating has only what the player's earlier
                // seasons noted.
                var table = seating.Begin(player, season, 1, null, evening);
                (table.Trophies, table.Updated) = (wins, evening.UtcDateTime);
                player.Pace.Note(wins, evening);
                if (tables.Place(table, season.End.AddHours(1)) == 1) Interlocked.Increment(ref first);
            }
        });
        // 40 players in 10 seasons make 400 results, of which at most 39 may be first places.
        Assert.True(first < players * seasons / 10, $"{first} of {players * seasons}");
    }

    // The player's places, one season after another. The first season begins somewhere in its middle.
    IEnumerable<int> Play(Random random, int perDay, int seasons)
    {
        var (masters, player, stars) = (new Masters(rivals), new LeaguePlayer { Id = $"{random.Next()}" }, new Pace());
        var tables = new LeagueTables(rivals, masters);
        var seating = new LeagueSeating(rivals, masters, tables, LeagueService.Prizes);
        var day = beginning.AddDays(random.Next(100));
        // Twenty days of earlier play go into the stars only. The league's own pace is still empty
        // when the first season begins.
        foreach (var at in Wins(random, perDay, day.AddDays(-20), day)) stars.Note(random.Next(1, 4), at);
        var season = LeagueSeason.At(day);
        for (var i = 0; i < seasons; i++, season = new(season.Number + 1))
        {
            LeagueTable? table = null;
            foreach (var at in Wins(random, perDay, day > season.Start ? day : season.Start, season.End))
            {
                // The table is taken at the first win, and a season without wins has no table and
                // yields no place. The expectation is for seven days, so it is divided by 7 to
                // make it daily.
                table ??= seating.Begin(player, season, 1, stars.Expect(at, at.AddDays(7)) / 7 / 2.2, at);
                (table.Trophies, table.Updated) = (table.Trophies + 1, at.UtcDateTime);
                player.Pace.Note(1, at);
            }
            if (table != null) yield return tables.Place(table, season.End.AddHours(1));
        }
    }

    static IEnumerable<DateTimeOffset> Wins(Random random, int perDay, DateTimeOffset from, DateTimeOffset to)
    {
        // Starts at midnight of the first day, so wins before from can arise and are dropped
        // below, as are those from to onwards.
        for (var day = from.Date; day < to; day = day.AddDays(1))
        {
            var evening = random.Next(8, 20);
            // The mean of three throws stays near perDay and is seldom extreme. With 3 a day,
            // throws of 1, 6 and 4 give 11 / 3 = 3 wins.
            var count = Enumerable.Range(0, 3).Sum(_ => random.Next(0, 2 * perDay + 1)) / 3;
            for (var i = 0; i < count; i++)
                if (new DateTimeOffset(day, TimeSpan.Zero).AddHours(evening + i * .08) is var at && at >= from && at < to) yield return at;
        }
    }
}

/*
 * Pins down how `Rivals` invents its players: the same seed must give the same people and the same
 * progress. The tests read levels, wins and stars at moments counted from `start`, and compare
 * them between two instances, between weeks or across a whole board. Where results may differ from
 * player to player, they check a range and not a number.
 */
using Glintmoor.Services.People;

namespace Glintmoor.Services.Tests;

public class RivalTests
{
    static readonly DateTimeOffset start = new(2026, 12, 21, 7, 0, 0, TimeSpan.Zero);

    [Fact]
    public void What_they_have_done_by_a_moment_is_always_the_same_and_never_less()
    {
        var (one, other) = (new Rivals(7), new Rivals(7));
        Assert.Equal(one.All, other.All);
        foreach (var rival in one.All.Take(200))
        {
            var (last, won) = (one.Level(rival, start), one.NewWins(rival, start));
            // Five doesn't divide 24, so the looks fall on changing hours of the day.
            for (var hour = 0; hour < 24 * 15; hour += 5)
            {
                var at = start.AddHours(hour);
                // No invented player rises without a win that also counts in their team's chest.
                Assert.InRange(one.Level(rival, at), last, last + one.NewWins(rival, at) - won);
                (last, won) = (one.Level(rival, at), one.NewWins(rival, at));
                Assert.Equal(last, other.Level(rival, at));
                // Stars of two adjoining spans must add up to those of the whole span, wherever it
                // is cut.
                Assert.Equal(one.Stars(rival, start, at) + one.Stars(rival, at, at.AddDays(2)), other.Stars(rival, start, at.AddDays(2)));
            }
        }
    }

    [Fact]
    public void Nobody_wins_the_same_each_week()
    {
        var rivals = new Rivals(3);
        foreach (var rival in rivals.All.Where(static r => r.WinsPerDay > 5).Take(100))
        {
            int[] weeks = [.. Enumerable.Range(0, 16)
                .Select(w => rivals.Wins(rival, start.AddDays(7 * w + 7)) - rivals.Wins(rival, start.AddDays(7 * w)))];
            Assert.True(weeks.Max() > 1.3 * weeks.Min(), string.Join(' ', weeks));
            // Sixteen weeks are 112 days. The first division is between whole numbers, so 1000
            // wins count as 8 a day.
            Assert.InRange(weeks.Sum() / 112 / rival.WinsPerDay, .75, 1.25);
        }
    }

    /// <summary>New players find company also years after the first ones.</summary>
    [Theory]
    [InlineData(0, "SE"), InlineData(1, "US"), InlineData(3, "ko")]
    public void Whoever_begins_finds_company_in_his_country_and_ten_levels_lift_him(int years, string country)
    {
        var (rivals, at) = (new Rivals(1), start.AddYears(years));
        var board = rivals.Board(at).ToArray();
        var near = rivals.LivingIn(country);
        var stars = board.Where(p => near(p.Rival)).Select(static p => p.Stars).ToArray();
        Assert.InRange(stars.Length / (double)board.Length, .22, .28);
        for (var level = 1; level <= 30; level++)
        {
            // For level 1 this means 2 to 21 stars, for level 30 it means 60 to 79.
            var close = stars.Count(s => s >= 2 * level && s < 2 * level + 20);
            Assert.True(close >= 20, $"from level {level}: {close}");
        }
        // At level 10 that allows 10 to 29 stars: at least one a level, but never three in all of
        // them.
        Assert.All(board, p => Assert.InRange(p.Stars, p.Level, 3 * p.Level - 1));
        Assert.InRange(board.Max(static p => p.Level), 1, rivals.Levels);
        Assert.InRange(rivals.All.Count(r => rivals.Level(r, at) >= rivals.Levels), 250, 800);
        Assert.Equal(board.Length, board.DistinctBy(static p => p.Rival.Name).Count());
    }
}

using Glintmoor.Services.Rivals;

namespace Glintmoor.Services.Tests;

public class RivalTests
{
    static readonly DateTimeOffset start = new(2026, 12, 21, 7, 0, 0, TimeSpan.Zero);

    [Fact]
    public void What_they_have_done_by_a_moment_is_always_the_same_and_never_less()
    {
        var (one, other) = (new Rivals.Rivals(7), new Rivals.Rivals(7));
        Assert.Equal(one.All, other.All);
        foreach (var rival in one.All.Take(200))
        {
            var last = 0;
            for (var hour = 0; hour < 24 * 15; hour += 5)
            {
                var at = start.AddHours(hour);
                Assert.InRange(one.Level(rival, at), last, last == 0 ? 100_000 : last + 40);
                Assert.Equal(last = one.Level(rival, at), other.Level(rival, at));
                Assert.Equal(one.Stars(rival, start, at) + one.Stars(rival, at, at.AddDays(2)), other.Stars(rival, start, at.AddDays(2)));
            }
        }
    }

    /// In a group of five somebody like the others comes first about once in three, and last about once in six.
    [Fact]
    public void They_can_be_beaten()
    {
        var rivals = new Rivals.Rivals(1);
        var usualPlayers = rivals.All.Where(static r => r.WinsPerDay < 20).ToArray();
        const int races = 10_000, days = 3;
        var (first, last) = (0, 0);
        for (var race = 0; race < races; race++)
        {
            var from = start.AddHours(race * 5);
            var player = usualPlayers[race % usualPlayers.Length];
            var usual = rivals.Stars(player, from.AddDays(-14), from) / 14.0;
            var own = rivals.Stars(player, from, from.AddDays(days));
            var others = rivals.Against(player.Id, usual, 4, from).Select(r => rivals.Stars(r, from, from.AddDays(days))).ToArray();
            if (others.All(o => own >= o)) first++;
            else if (others.All(o => own < o)) last++;
        }
        Assert.InRange(first / (double)races, .30, .38);
        Assert.InRange(last / (double)races, .13, .20);
    }
}

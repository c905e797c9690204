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
}

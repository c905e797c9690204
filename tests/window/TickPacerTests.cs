/*
 * Checks that TickPacer turns uneven frame times into about 60 ticks per second times the time
 * scale, and drops long stalls.
 */
namespace Glintmoor.Window.Tests;

public class TickPacerTests
{
    [Theory]
    [InlineData(30, 1, 600)]
    [InlineData(59.94, 1, 600)]
    [InlineData(75, 1, 600)]
    [InlineData(144, 1, 600)]
    [InlineData(60, 10, 6000)]
    public void Ten_seconds_earn_the_same_ticks_on_every_display(double hertz, float timeScale, int expected)
    {
        var pacer = new TickPacer();
        var shake = new Random(5);
        var ticks = 0;
        // Jitter of up to 10% either way averages out, so the frames total roughly ten seconds.
        for (var frame = 0; frame < hertz * 10; frame++) ticks += pacer.Earn((1 + shake.NextDouble() * .2 - .1) / hertz, timeScale);
        Assert.InRange(ticks, expected * .98, expected * 1.02);
    }

    [Fact]
    public void A_stall_is_not_made_up_for()
    {
        var pacer = new TickPacer();
        Assert.InRange(pacer.Earn(5, 1), 1, 12);
        // Fails if leftovers from the five-second stall, worth 300 ticks, carry into the next
        // frame.
        Assert.InRange(pacer.Earn(1 / 60d, 1), 0, 2);
    }
}

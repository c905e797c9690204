using Glintmoor.Engine;

namespace Glintmoor.Window;

/// Tells how many ticks a frame has earned. On a display of about 60 Hz a tick is tied to a frame.
sealed class TickPacer
{
    /// Leaves room for ten-fold speed; what a stall earned beyond it is dropped.
    const int Most = 12;
    double earned;

    /// The part of the way to the latest tick that a drawn frame shows.
    public float Between { get; private set; } = 1;

    public int Earn(double seconds, float timeScale)
    {
        var ticks = seconds * Clock.TicksPerSecond;
        if (ticks is > .8 and < 1.25 && timeScale == 1)
        {
            earned = 0;
            Between = 1;
            return 1;
        }
        earned = Math.Min(earned + ticks * timeScale, Most);
        var whole = (int)earned;
        earned -= whole;
        Between = ticks < .8 ? (float)earned : 1;
        return whole;
    }
}

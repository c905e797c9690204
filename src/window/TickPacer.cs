using Glintmoor.Engine;

namespace Glintmoor.Window;

/// <summary>
/// Tells how many ticks a frame has earned. On a display of about 60 Hz every frame is one tick, whatever
/// the clock's small errors; on others real time counts, and a fast display shows the way between two ticks.
/// </summary>
sealed class TickPacer
{
    // Most ticks in one frame: enough for ten-fold speed. After a stall, further ticks are dropped.
    const int Most = 12;
    const double Tolerance = .03, Stall = 1.6;

    double earned, usual = 1;

    /// <summary>The part of the way to the latest tick that a drawn frame shows.</summary>
    public float Between { get; private set; } = 1;

    public int Earn(double seconds, float timeScale)
    {
        var ticks = seconds * Clock.TicksPerSecond;
        if (ticks < Stall) usual += (ticks - usual) * .05;
        if (ticks < Stall && timeScale == 1 && Math.Abs(usual - 1) < Tolerance)
        {
            earned = 0;
            Between = 1;
            return 1;
        }
        earned = Math.Min(earned + ticks * timeScale, Most);
        var whole = (int)earned;
        earned -= whole;
        Between = usual < 1 - Tolerance ? (float)earned : 1;
        return whole;
    }
}

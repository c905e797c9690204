using System.Diagnostics;

namespace Glintmoor.Window;

/// <summary>Keeps frames to the display's rate where no retrace holds them back: they would come as fast as the processor can.</summary>
sealed class FramePacer
{
    // A little less than the display's own time, so that its retrace, where there is one, sets the pace.
    const double Share = .98;

    readonly Stopwatch watch = Stopwatch.StartNew();
    double due;

    public void Wait(int refreshRate)
    {
        due += Share / refreshRate;
        var left = due - watch.Elapsed.TotalSeconds;
        if (left < 0) due -= left;
        else Thread.Sleep((int)Math.Round(left * 1000));
    }
}

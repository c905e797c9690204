using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Device;

/// Looks from outside whether the game still moves, and keeps a report of the last time it didn't, also for the next start.
public sealed class HangWatch : IDisposable
{
    const string ReportKey = "Device.HangReport";
    readonly World world = World.Current;
    readonly ManualResetEventSlim ended = new();
    Thread? thread;

    public long Milliseconds { get; set; }
    public string LastReport { get; private set; } = "";

    public void Start(long milliseconds)
    {
        Milliseconds = milliseconds;
        LastReport = Preferences.GetString(ReportKey);
        Preferences.DeleteKey(ReportKey);
        if (thread != null || world.Options.Time == null) return;
        thread = new Thread(Watch) { IsBackground = true, Name = "Hang watch" };
        thread.Start();
    }

    void Watch()
    {
        var (seen, since) = (-1L, System.Environment.TickCount64);
        var reported = false;
        while (!ended.Wait(500))
        {
            var (ticks, now) = (world.Clock.Ticks, System.Environment.TickCount64);
            if (ticks != seen || ApplicationEvents.Current.IsPaused) (seen, since, reported) = (ticks, now, false);
            if (reported || now - since < Milliseconds) continue;
            reported = true;
            var text = string.Create(CultureInfo.InvariantCulture, $"The game stood still for {now - since} ms after tick {ticks}.");
            Preferences.SetString(ReportKey, text);
        }
    }

    public void Dispose()
    {
        ended.Set();
        thread?.Join(1000);
    }
}

using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Device;

/// <summary>Checks from another thread whether the game hangs, and keeps a report of the last time, also for the next start.</summary>
public sealed class HangWatch : IDisposable
{
    const string ReportKey = "Device.HangReport";
    const int LookEvery = 500;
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
        if (thread != null || !world.HasMachine) return;
        thread = new Thread(Watch) { IsBackground = true, Name = "Hang watch" };
        thread.Start();
    }

    // Counts its own looks, not the clock: a machine that slept didn't hang.
    void Watch()
    {
        var (seen, still) = (-1L, 0L);
        while (!ended.Wait(LookEvery))
        {
            var ticks = world.Clock.Ticks;
            if (ticks != seen || ApplicationEvents.Current.IsPaused) (seen, still) = (ticks, 0);
            else still += LookEvery;
            if (still < Milliseconds || still >= Milliseconds + LookEvery) continue;
            var report = string.Create(CultureInfo.InvariantCulture, $"The game stood still for {still} ms after tick {ticks}.");
            Preferences.SetString(ReportKey, report);
        }
    }

    public void Dispose()
    {
        ended.Set();
        thread?.Join(1000);
    }
}

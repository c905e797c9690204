/*
 * Keeps one reporter per world: StartReporting hands its onTrimMemory to the phone as the callback
 * for memory warnings, and that writes each one to the log.
 */
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>Logs when the device runs short of memory, and how much the game uses.</summary>
public sealed class MemoryReporter
{
    static State state => World.Current.Get<State>();

    public static void StartReporting()
    {
        if (state.mr != null)
        {
            Log.Warning("MemoryReporter aleady running...");
            return;
        }
        // The stored reporter also marks that the watch is running. Nothing here clears it, so a
        // later call in the same world only logs the warning.
        state.mr = new MemoryReporter();
        Phone.Current.WatchMemory(state.mr.onTrimMemory);
    }

    public void onTrimMemory(int level, string pss)
    {
        Debugger.Assert(level >= 0, "MemoryReporter.onTrimMemory level instance is less than 0");
        Debugger.Assert(!string.IsNullOrEmpty(pss), "MemoryReporter.onTrimMemory pss instance is null or empty");
        Log.Info($"MemoryReporter.OnTrimMemory({level}) : {pss}/{Phone.Current.MemoryMegabytes}mb");
    }

    sealed class State { public MemoryReporter? mr; }
}

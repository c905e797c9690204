/*
 * Starts one hang watcher for each World and gives the game a static way to set its timeout and
 * read its report. Start picks the implementation and must run before the other members have any
 * effect. AndroidWatchdog passes the work on to HangWatch, while DefaultWatchdog only logs.
 * ReportLastHang turns a report that is present into a failed assertion.
 */
using System.Globalization;
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

public interface IWatchdog
{
    /// <summary>
    /// In seconds; AndroidWatchdog converts to milliseconds.
    /// </summary>
    float Timeout { get; set; }
    void StartWatchdog(float timeout);
    string GetStacktrace();
}

/// <summary>Notices when the game stops answering for too long.</summary>
public static class Watchdog
{
    const float DefaultTimeout = 9, Difference = .01f;
    static State state => World.Current.Get<State>();

    public static void Start()
    {
        // A second call changes nothing, so a timeout set since the first one stays.
        if (state.Watchdog != null) return;
        // Without a machine, as in tests, time passes only with the ticks, so the game can't hang.
        state.Watchdog = World.Current.HasMachine ? new AndroidWatchdog() : new DefaultWatchdog();
        state.Watchdog.StartWatchdog(DefaultTimeout);
    }

    public static float Timeout
    {
        // Before Start this logs an error and gives 0.
        get => Started()?.Timeout ?? 0;
        set
        {
            // Smaller changes are dropped: setting 9.005 over 9 doesn't reach the watcher.
            if (Started() is { } watchdog && Math.Abs(watchdog.Timeout - value) > Difference) watchdog.Timeout = value;
        }
    }

    static IWatchdog? Started()
    {
        if (state.Watchdog == null) Log.Error("[Watchdog] Not started.");
        return state.Watchdog;
    }

    public static bool TryGetStacktrace(out string stacktrace)
    {
        // Reads the state directly, without the error that Started logs, so asking before Start
        // quietly gives false.
        stacktrace = state.Watchdog?.GetStacktrace() ?? "";
        return stacktrace.Length > 0;
    }

    /// <summary>Reports a hang of the game's last run, as a game that hangs can't report anything.</summary>
    public static void ReportLastHang()
    {
        if (!TryGetStacktrace(out var stacktrace)) return;
        Debugger.Verbose($"[timeout : {Timeout}]{stacktrace}");
        Debugger.Assert(false, "Watchdog Exit");
    }

    sealed class State { public IWatchdog? Watchdog; }
}

public sealed class AndroidWatchdog : IWatchdog
{
    HangWatch? _watchdog;
    float _timeout;

    public float Timeout
    {
        get => _timeout;
        set
        {
            // Before StartWatchdog a new value is dropped and the getter stays at 0. Afterwards
            // 2.5 is passed on as 2500.
            if (_watchdog == null) return;
            _watchdog.Milliseconds = (long)(value * 1000);
            _timeout = value;
        }
    }

    public void StartWatchdog(float timeout)
    {
        // Sets the field itself, as the property ignores values while _watchdog is null.
        _timeout = timeout;
        _watchdog = World.Current.Get<HangWatch>();
        _watchdog.Start((long)(timeout * 1000));
    }

    public string GetStacktrace() => _watchdog?.LastReport ?? "";
}

/// <summary>Watches nothing, and only writes to the log.</summary>
public sealed class DefaultWatchdog : IWatchdog
{
    public float Timeout
    {
        get;
        set
        {
            field = value;
            Log.Info(string.Create(CultureInfo.InvariantCulture, $"[Watchdog] Timeout set to {value:F2}s"));
        }
    }

    public void StartWatchdog(float timeout)
    {
        // Goes through the property, so the timeout is logged too.
        Timeout = timeout;
        Log.Info("[Watchdog] ANR Watchdog started.");
    }

    public string GetStacktrace() => "";
}

/*
 * Sends analytics events through a replaceable template and hands application pauses to registered
 * loggers. LogHelper.Log asks the current world for its template, so swapping in MockAnalytics
 * redirects the logs that go through LogHelper in that world. CommonLogEventSender creates a
 * CommonLoggerManager on the first registration; the manager listens to the application and calls
 * back into the sender on pause and quit. Template, logger list, quit flag and session live in
 * state objects of the current world, while the stage name is kept in Preferences.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Analytics.CommonLog;

/// <summary>Names of the events that all games of the company log.</summary>
public static class Constants
{
    public const string ChanceInfoEventName = "Chanceinfo";
    public const string ClearInfoEventName = "Clearinfo";
    public const string ClearInfoNarrownessEventName = "Clearinfo_Narrowness";
    public const string HarrowbyInfoEventName = "Harrowby";
    public const string PerformanceInfoEventName = "Performanceinfo";
    public const string LoadingTimeEventName = "Loadingtime";
    public const string BootTimeEventName = "BootTime";
}

public interface IAnalyticsTemplate
{
    void LogEvent(string logName, params string[] parameters);
}

public sealed class AnalyticsHelper : IAnalyticsTemplate
{
    /// <summary>
    /// The qualified name reaches the class of the same name in the outer Analytics namespace;
    /// unqualified, it would mean this class itself.
    /// </summary>
    public void LogEvent(string logName, params string[] parameters) => Analytics.AnalyticsHelper.LogEvent(logName, [.. parameters]);
}

/// <summary>Keeps the last event instead of sending it.</summary>
public sealed class MockAnalytics : IAnalyticsTemplate
{
    public readonly record struct LastLog(string logName, string[] parameters);

    public LastLog? lastLog { get; private set; }
    /// <summary>
    /// Each call overwrites the one before, and an array passed in by the caller is kept as it is,
    /// not copied.
    /// </summary>
    public void LogEvent(string logName, params string[] parameters) => lastLog = new(logName, parameters);
}

public static class LogHelper
{
    public static IAnalyticsTemplate analyticsTemplate
    {
        get => World.Current.Get<State>().Template;
        set => World.Current.Get<State>().Template = value;
    }
    public static void Log(string logName, params string[] parameters) => analyticsTemplate.LogEvent(logName, parameters);

    sealed class State { public IAnalyticsTemplate Template = new AnalyticsHelper(); }
}

/// <summary>A logger that's told when the game is paused and when it goes on.</summary>
public interface ICommonLogger
{
    void OnPause(bool isPaused);
}

/// <summary>Passes pauses on to the loggers that run.</summary>
public static class CommonLogEventSender
{
    static State state => World.Current.Get<State>();

    /// <summary>
    /// Tells whether loggers may still be changed. After the quit it's false and no new manager is
    /// created.
    /// </summary>
    public static bool CheckCommonLoggerManager()
    {
        if (state.isQuit) return false;
        if (state.commonLoggerManager == null) ApplicationEventHelper.AddListener(state.commonLoggerManager = new CommonLoggerManager());
        return true;
    }

    public static void Register(ICommonLogger logger)
    {
        // Duplicates aren't filtered: a logger added twice hears each pause twice and needs two
        // Unregister calls.
        if (CheckCommonLoggerManager()) state.chanceLoggers.Add(logger);
    }

    public static void Unregister(ICommonLogger logger)
    {
        if (CheckCommonLoggerManager()) state.chanceLoggers.Remove(logger);
    }

    public static void SendOnPause(bool isPaused)
    {
        // The copy lets a logger unregister itself inside OnPause without breaking the loop.
        foreach (var logger in state.chanceLoggers.ToArray()) logger.OnPause(isPaused);
    }

    public static void SendOnQuit()
    {
        if (state.isQuit) return;
        // Set before the listener is removed, so that from here on CheckCommonLoggerManager can't
        // create and attach another manager.
        state.isQuit = true;
        if (state.commonLoggerManager != null) ApplicationEventHelper.RemoveListener(state.commonLoggerManager);
        state.commonLoggerManager = null;
    }

    sealed class State
    {
        public readonly List<ICommonLogger> chanceLoggers = [];
        public CommonLoggerManager? commonLoggerManager;
        public bool isQuit;
    }
}

public sealed class CommonLoggerManager : IApplicationEventListener
{
    public int callbackOrder => 0;
    public void OnFocus(bool focused) { }

    public void OnPause(bool isPaused)
    {
        Debugger.Verbose($"CommonLoggerManager.OnPause {isPaused}");
        CommonLogEventSender.SendOnPause(isPaused);
    }

    public void OnQuit() => CommonLogEventSender.SendOnQuit();
}

/// <summary>Where in the game the player is, as the logs call it.</summary>
public static class HarrowbyStage
{
    public const string HARROWBY_STAGE_NAME_KEY = "HARROWBY_STAGE_NAME_KEY";

    /// <summary>A random id of the current attempt at a level. Null between levels.</summary>
    public static string? Session { get => World.Current.Get<State>().Session; set => World.Current.Get<State>().Session = value; }

    /// <summary>
    /// With the stored name "A" and the session "x1" this gives "A&amp;x1"; with a null or empty
    /// session just "A".
    /// </summary>
    public static string StageName => Preferences.GetString(HARROWBY_STAGE_NAME_KEY) + (string.IsNullOrEmpty(Session) ? "" : $"&{Session}");
    public static void SetStageName(string stageName) => Preferences.SetString(HARROWBY_STAGE_NAME_KEY, stageName);

    sealed class State { public string? Session; }
}

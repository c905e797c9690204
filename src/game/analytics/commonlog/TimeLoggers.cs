/*
 * Measures boot, loading, page visits and frame rates, and sends each result as text through
 * LogHelper. DailyCounter numbers the runs in Preferences, so the numbers outlive the process,
 * while "once only" flags and the movement order belong to the world or to the logger.
 * LoadingTimeLogger also registers with CommonLogEventSender, because a pause makes its
 * measurement useless. The page logger reports on Enter and Leave, whereas the play logger samples
 * in a loop of its own until it's finished or disposed.
 */
using System.Diagnostics;
using System.Globalization;
using Glintmoor.Engine;
using Debugger = Glintmoor.Game.Platform.Debugger;

namespace Glintmoor.Game.Analytics.CommonLog;

/// <summary>Adds up the time between its starts and stops.</summary>
public sealed class ChanceClock
{
    /// <summary>
    /// Stopwatch keeps its sum over stops: 2 seconds, a stop and 3 more seconds give 5. Only
    /// ResetAll brings it back to zero.
    /// </summary>
    readonly Stopwatch chanceWatch = new();

    public bool IsTicking => chanceWatch.IsRunning;
    public void WorkOn() => chanceWatch.Start();
    public void Stop() => chanceWatch.Stop();
    public void ResetAll() => chanceWatch.Reset();
    public double GetSeconds() => chanceWatch.Elapsed.TotalSeconds;
    public string CalcTime() => GetSeconds().ToString("0.00", CultureInfo.CurrentCulture);
}

/// <summary>Counts something within a day. Each day begins at 1.</summary>
static class DailyCounter
{
    /// <summary>
    /// Asking also stores today's date, so a second call with the same key on the same day returns
    /// false. A missing date reads as the earliest possible one and counts as a new day; a stored
    /// date later than today doesn't.
    /// </summary>
    public static bool IsNewDay(string dateKey)
    {
        var today = World.Current.Clock.Now.Date;
        if (PrefsUtil.GetDateTime(dateKey, DateTime.MinValue) >= today) return false;
        PrefsUtil.SetDateTime(dateKey, today);
        return true;
    }

    /// <summary>
    /// With 7 stored yesterday, the first call today gives 1 and the next 2. Each counter needs a
    /// date key of its own, or the first one asked would use up the new day for the others.
    /// </summary>
    public static int Next(string key, string dateKey)
    {
        var next = IsNewDay(dateKey) ? 1 : Preferences.GetInt(key) + 1;
        Preferences.SetInt(key, next);
        return next;
    }

    public static string Text(this IFormattable number) => number.ToString(null, CultureInfo.InvariantCulture);
}

/// <summary>How long the start took, until the first page.</summary>
public static class BootTimeLogger
{
    public static void RegisterEvent()
    {
        // Without the agreement the handler is never attached, so this call leads to no boot time
        // log.
        if (!Platform.Platform.IsTOSAgreed) return;
        Debugger.Verbose("BootTimeLogger.RegisterEvent");
        GameSceneEvent.OnDidEnter += OnDidEnter;
    }

    static void OnDidEnter()
    {
        var state = World.Current.Get<State>();
        // The handler stays subscribed and runs again on later scenes; the flag lets just the
        // first one through.
        if (state.hasEnteredFirstScene) return;
        state.hasEnteredFirstScene = true;
        var seconds = (float)World.Current.Clock.RealTime;
        Debugger.Verbose($"BootTimeLogger.OnDidEnter: {seconds}, {Profile.ElapseTime}");
        LogHelper.Log(Constants.BootTimeEventName, seconds.Text(), Profile.ElapseTime.Text());
        Preferences.SetFloat("boottime", seconds);
    }

    sealed class State { public bool hasEnteredFirstScene; }
}

/// <summary>How long loading took, unless the player left meanwhile.</summary>
public sealed class LoadingTimeLogger : ICommonLogger, IDisposable
{
    const string SendDateKey = "LOADING_TIME_LOGGER_SEND_DATE", TotalKey = "LOADING_TIME_LOGGER_TOTAL_RUN_COUNT";
    const string DailyKey = "LOADING_TIME_LOGGER_DAILY_RUN_COUNT";
    readonly int totalRunCounter, dailyRunCounter;
    bool hasBeenPaused, hasBeenSent;

    /// <summary>
    /// Counts the run at once, even if its log is never sent. The sender's list holds this logger
    /// until Dispose takes it out.
    /// </summary>
    public LoadingTimeLogger()
    {
        dailyRunCounter = DailyCounter.Next(DailyKey, SendDateKey);
        Preferences.SetInt(TotalKey, totalRunCounter = Preferences.GetInt(TotalKey) + 1);
        CommonLogEventSender.Register(this);
    }

    /// <summary>
    /// The or keeps the flag set when the game goes on and false arrives, so one pause rules out
    /// the log for good.
    /// </summary>
    public void OnPause(bool isPaused) => hasBeenPaused |= isPaused;

    public void SendLog()
    {
        Debugger.Debug($"LoadingTimeLogger.SendLog {hasBeenPaused} {hasBeenSent}");
        if (hasBeenPaused || hasBeenSent) return;
        hasBeenSent = true;
        LogHelper.Log(
            Constants.LoadingTimeEventName,
            totalRunCounter.Text(),
            dailyRunCounter.Text(),
            ((float)World.Current.Clock.RealTime).Text());
    }

    public void Dispose() => CommonLogEventSender.Unregister(this);
}

/// <summary>How long a player stays on a page, and how smoothly it runs.</summary>
public sealed class PerformanceInfoLogger
{
    public enum State { NONE, ENTERED, LEAVED }

    const string OrderKey = "PERFORMANCE_INFO_LOGGER_CONNECTION_ORDER", OrderDateKey = "PERFORMANCE_INFO_LOGGER_CONNECTION_ORDER_DATE";
    readonly string where;
    /// <summary>
    /// Replaced on each Enter, so the seconds of an earlier visit don't add to the next.
    /// </summary>
    ChanceClock clock = new();
    long startFrameCount;
    State state;

    /// <summary>Counts the game's start. Called after the first scene.</summary>
    public static void Initialize() => DailyCounter.Next(OrderKey, OrderDateKey);

    public PerformanceInfoLogger(string where)
    {
        this.where = where;
        Enter();
    }

    public void Enter()
    {
        if (state == State.ENTERED) return;
        // Raised before Send, so that the Enter event already carries the new number. The loggers
        // of one world share this counter.
        World.Current.Get<Order>().movementOrder++;
        Send("Enter", "", "");
        clock = new ChanceClock();
        clock.WorkOn();
        startFrameCount = World.Current.Clock.Ticks;
        state = State.ENTERED;
    }

    public void Leave()
    {
        // The constructor has already entered the page, so a first Leave always has a running
        // clock; a repeated one is ignored.
        if (state == State.LEAVED) return;
        // 600 ticks in 10 seconds give 60.00. The floor of .001 avoids a division by zero when the
        // page is left at once.
        var rate = (World.Current.Clock.Ticks - startFrameCount) / Math.Max(clock.GetSeconds(), .001);
        Send("Leave", clock.CalcTime(), rate.ToString("0.00", CultureInfo.CurrentCulture));
        state = State.LEAVED;
    }

    void Send(string timing, string elapsed, string rate) => LogHelper.Log(
        Constants.PerformanceInfoEventName,
        "movement",
        Preferences.GetInt(OrderKey).Text(),
        World.Current.Get<Order>().movementOrder.Text(),
        timing,
        where,
        elapsed,
        rate);

    sealed class Order { public int movementOrder; }
}

/// <summary>Samples the frame rate while a level is played.</summary>
public sealed class PerformanceInfoPlayLogger : IDisposable
{
    public enum FinishReason { EXIT = -1, NONE, CLEAR }

    public const int LOGGING_SECONDS = 10;
    /// <summary>
    /// Field initializers run before the constructor body, so the number and the token source exist
    /// when Sample starts.
    /// </summary>
    readonly int order = DailyCounter.Next("PERFORMANCE_INFO_PLAY_LOGGER_ORDER", "PERFORMANCE_INFO_PLAY_LOGGER_ORDER_DATE");
    readonly CancellationTokenSource sampling = new();
    int moveCount;
    FinishReason finishReason;

    public PerformanceInfoPlayLogger() => Flow.Run(Sample);

    /// <summary>
    /// The sum runs on over the whole level; a sample doesn't reset it.
    /// </summary>
    public void AddMoveCount(int count) => moveCount += count;

    public void Finish(FinishReason reason)
    {
        finishReason = reason;
        sampling.Cancel();
    }

    async Task Sample()
    {
        try
        {
            for (var index = 1; !sampling.IsCancellationRequested; index++)
            {
                // Taken anew for each round, so a rate covers its own window and not the time
                // since the start.
                var (frames, start) = (World.Current.Clock.Ticks, Stopwatch.GetTimestamp());
                // A cancelled wait leaves the loop through the catch below, so an unfinished
                // window isn't logged.
                await Wait.Seconds(LOGGING_SECONDS, sampling.Token);
                // Divides by the time that really passed, since a wait may last longer than the 10
                // seconds asked for.
                var rate = (World.Current.Clock.Ticks - frames) / Math.Max(Stopwatch.GetElapsedTime(start).TotalSeconds, .001);
                LogHelper.Log(
                    Constants.PerformanceInfoEventName,
                    "performance",
                    order.Text(),
                    (index * LOGGING_SECONDS).Text(),
                    HarrowbyStage.StageName,
                    moveCount.Text(),
                    rate.ToString("0.00", CultureInfo.CurrentCulture),
                    ((int)finishReason).Text());
            }
        }
        catch (OperationCanceledException) { }
    }

    public void Dispose() => sampling.Cancel();
}

/*
 * Keeps timers by name across restarts and shows how long they still run. TimerDatasource stores
 * the TimerManager's timers here under keys made from their numbers. LocalTimerManager looks in
 * its cache first and then in the preferences, where each timer is kept as JSON. TimerTextUpdater
 * listens to the TimerManager while it's enabled and passes the remaining time, or a closing text,
 * to its Show action. DateTimeWrapper supplies the current time to the rest.
 */
using System.Globalization;
using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>The service's time, in UTC or in the player's own time zone.</summary>
public static class DateTimeWrapper
{
    /// <summary>
    /// SpecifyKind only marks the value as UTC and shifts nothing: 14:00 stays 14:00.
    /// </summary>
    public static DateTime NowUtc => DateTime.SpecifyKind(ServerTime.Instance.GetServerTime(), DateTimeKind.Utc);
    public static DateTime Now => DatePrefsUtils.GetStandardTime();
    public static DateTime Today => Now.Date;
    public static DateTime Tomorrow => Today.AddDays(1);
    public static DateTime TodayUtc => NowUtc.Date;
    public static DateTime TomorrowUtc => TodayUtc.AddDays(1);
}

public sealed class Timer(DateTime startTime, DateTime destTime)
{
    public Timer(DateTime destTime) : this(DateTimeWrapper.Now, destTime) { }

    public DateTime StartTime { get; private set; } = startTime;
    public DateTime DestTime { get; private set; } = destTime;
    /// <summary>
    /// Both ends still count as running. From 10:00 to 10:30, the timer runs at 10:30:00 sharp and
    /// is done at 10:31, but it's also done at 9:59, before its start.
    /// </summary>
    public bool IsDone => !(StartTime <= GetCurrentTime() && GetCurrentTime() <= DestTime);
    /// <summary>
    /// Negative once DestTime has passed.
    /// </summary>
    public TimeSpan Span => DestTime - GetCurrentTime();
    public static DateTime GetCurrentTime() => DateTimeWrapper.Now;
    public void Update(DateTime newDestTime) => (StartTime, DestTime) = (DateTimeWrapper.Now, newDestTime);
}

/// <summary>
/// The property names go into the stored JSON, so a renamed one no longer matches timers that are
/// already saved.
/// </summary>
public sealed record SerializedTimer(string? startTimeString, string? destTimeString);

public enum TimerFormat { Default, Event, Bundle, Reward, Heart }

/// <summary>Timers with names. They are kept in the preferences, and go on after a restart.</summary>
public static class LocalTimerManager
{
    /// <summary>
    /// Has whole seconds only, so a timer read back from the preferences may lie up to a second
    /// before the one that was saved. With another format, LoadTimer can't read older entries.
    /// </summary>
    public const string TimerDateFormat = "yyyy/MM/dd HH:mm:ss";

    sealed class State
    {
        public readonly Dictionary<string, Timer> CachedTimers = [];
    }

    static State state => World.Current.Get<State>();

    public static Timer SetTimer(string key, DateTime destTime)
    {
        // Updates a cached timer in place, so code that holds the object sees the new times. A
        // timer that's stored but not yet loaded needs no reading, as both of its times are
        // replaced.
        if (state.CachedTimers.TryGetValue(key, out var timer)) timer.Update(destTime);
        else timer = state.CachedTimers[key] = new Timer(destTime);
        Preferences.SetString(key, Json.Write(new SerializedTimer(Text(timer.StartTime), Text(timer.DestTime))));
        Preferences.Flush();
        return timer;
    }

    static string Text(DateTime time) => time.ToString(TimerDateFormat, CultureInfo.InvariantCulture);

    /// <summary>
    /// Returns false with a null timer if there's none. A miss isn't remembered, so the next call
    /// looks in the preferences again.
    /// </summary>
    public static bool TryGetTimer(string key, out Timer? timer)
    {
        if (state.CachedTimers.TryGetValue(key, out timer)) return true;
        if ((timer = LoadTimer(key)) == null) return false;
        state.CachedTimers[key] = timer;
        return true;
    }

    static Timer? LoadTimer(string key)
    {
        if (Preferences.GetString(key) is not { Length: > 0 } text) return null;
        SerializedTimer? kept = null;
        try { kept = Json.Read<SerializedTimer>(text); }
        catch (JsonException e) { Debugger.Error(e.Message); }
        // Both times must be readable. Broken JSON, which is only logged, and a missing or
        // malformed time both end in null, as if there were no timer.
        return Time(kept?.startTimeString) is { } start && Time(kept?.destTimeString) is { } end ? new Timer(start, end) : null;
    }

    static DateTime? Time(string? text) =>
        DateTime.TryParseExact(text, TimerDateFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out var time) ? time : null;

    public static void RemoveTimer(string key)
    {
        // Both places must be cleared: with the stored text left, TryGetTimer would load the timer
        // again.
        state.CachedTimers.Remove(key);
        Preferences.DeleteKey(key);
    }

    // ---- As a text ----

    public static string ToString(TimeSpan span, TimerFormat format)
    {
        // For 1 day, 2:03:04, Event gives "1D 02h" and Default "1D 02:03:04"; without the day both
        // give "02:03:04". Heart shows 3:04 minutes as "03:04". These patterns write no minus
        // sign, so the span mustn't be negative.
        var pattern = format switch
        {
            TimerFormat.Event or TimerFormat.Bundle => span.Days >= 1 ? @"d'D 'hh'h'" : @"hh\:mm\:ss",
            TimerFormat.Reward => GetRewardTimeFormat(span),
            TimerFormat.Heart when span.Hours < 1 => @"mm\:ss",
            _ => span.Days >= 1 ? @"d'D 'hh\:mm\:ss" : @"hh\:mm\:ss",
        };
        // With Reward, exactly 2 days become "2 Days", and 3 hours and 5 minutes "3h 05m". From
        // one day on, minutes are left out.
        return span.ToString(pattern, CultureInfo.InvariantCulture);
    }

    /// <summary>The format for the two largest units: days and hours, or hours and minutes.</summary>
    public static string GetRewardTimeFormat(TimeSpan span) =>
        (span.Days < 1 ? "" : span is { Hours: 0, Minutes: 0 } ? "d' Days'" : "d'd '")
            + (span.Hours >= 1 ? "h'h '" : "")
            + (span.Days == 0 && span.Minutes >= 1 ? "mm'm'" : "");
}

public sealed class TimerTypeImpl(int val, string name, TimerFormat format = TimerFormat.Default) : TimerType(val, name)
{
    /// <summary>
    /// None stands for no timer: with it, TimerTextUpdater adds and removes no listeners.
    /// </summary>
    public static readonly TimerTypeImpl None = new(-1, ""), TeamRequestHeartCooltime = new(6, nameof(TeamRequestHeartCooltime));
    public TimerFormat DisplayFormat => format;
}

/// <summary>Stores the timers of the `TimerManager` with the `LocalTimerManager`.</summary>
public sealed class TimerDatasource : ITimerDataSource
{
    /// <summary>
    /// Timer 6 is kept under "TIMER_KEY_6". With another prefix or number, saved timers aren't
    /// found.
    /// </summary>
    public static string GetTimerKey(int timerType) => $"TIMER_KEY_{timerType}";

    public bool GetTimer(int key, out DateTime startTime, out DateTime endTime)
    {
        startTime = endTime = DateTime.MinValue;
        if (!LocalTimerManager.TryGetTimer(GetTimerKey(key), out var timer)) return false;
        endTime = timer!.DestTime;
        return true;
    }

    public void SaveTimer(int key, DateTime startTime, DateTime endTime) => LocalTimerManager.SetTimer(GetTimerKey(key), endTime);
    public void ClearTimer(int key) => LocalTimerManager.RemoveTimer(GetTimerKey(key));
}

/// <summary>Shows how long a timer still runs.</summary>
public sealed class TimerTextUpdater(TimerTypeImpl timerType) : Component
{
    public required Action<string> Show { get; init; }
    /// <summary>
    /// Runs at the timer's end, but also when OnEnable or Follow finds the timer already over, so
    /// it must bear being called repeatedly.
    /// </summary>
    public Action? onTimerEnd { get; init; }
    public string finishedText { get; init; } = "Finished!";
    /// <summary>
    /// The keys that AddListener returned, which OnDisable needs to remove the same two listeners.
    /// </summary>
    int updateTimerListenerKey = -1, endTimerListenerKey = -1;

    protected override void OnEnable()
    {
        if (timerType == TimerTypeImpl.None) return;
        updateTimerListenerKey = TimerManager.Instance.AddListener(timerType, TimerEventType.TimerRunning, (_, end) => Write(end));
        endTimerListenerKey = TimerManager.Instance.AddListener(timerType, TimerEventType.TimerEnd, (_, _) => Finish());
        // The listeners tell only of later events, so the present state is shown right away,
        // including an end that came while this was disabled.
        Follow();
    }

    protected override void OnDisable()
    {
        if (timerType == TimerTypeImpl.None) return;
        TimerManager.Instance.RemoveListener(timerType, updateTimerListenerKey);
        TimerManager.Instance.RemoveListener(timerType, endTimerListenerKey);
    }

    /// <summary>Shows the timer's present state.</summary>
    public void Follow()
    {
        var end = TimerManager.Instance.GetEndTime(timerType);
        // An end that equals the present time counts as over.
        if (DateTimeWrapper.NowUtc < end) Write(end);
        else Finish();
    }

    void Write(DateTime end) => Show(LocalTimerManager.ToString(end - DateTimeWrapper.NowUtc, timerType.DisplayFormat));

    /// <summary>
    /// Only changes the text; unlike Finish, it doesn't call onTimerEnd.
    /// </summary>
    public void SetTimerFinished() => Show(finishedText);

    void Finish()
    {
        SetTimerFinished();
        onTimerEnd?.Invoke();
    }
}

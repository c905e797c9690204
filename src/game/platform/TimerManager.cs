/*
 * Runs named countdowns, each saved in an ITimerDataSource as a start and an end time, and tells
 * listeners about them. Initialize must come first, as it sets the source and starts Loop, which
 * calls Tick about three times a second. A tick applies the pending removals, tells the listeners
 * of saved timers, and then takes in the new listeners. AddTimer and AddTimerSecond change the
 * saved times through Save, which also calls the TimerAdded listeners at once. Listeners live only
 * in memory, grouped by the type's number.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>A kind of timer. Each feature declares its own.</summary>
public class TimerType(int val, string name) : EnumAlt<TimerType>(val, name);

/// <summary>
/// TimerAdded comes from Save, TimerRunning with each tick while the timer runs, and TimerEnd once
/// after its end, until the timer is saved again.
/// </summary>
public enum TimerEventType { TimerAdded, TimerRunning, TimerEnd }

/// <summary>Saves the timers.</summary>
public interface ITimerDataSource
{
    bool GetTimer(int key, out DateTime startTime, out DateTime endTime);
    void SaveTimer(int key, DateTime startTime, DateTime endTime);
    void ClearTimer(int key);
}

/// <summary>Countdowns by the server's time: moving the device's clock doesn't shorten them.</summary>
public sealed class TimerManager : Singleton<TimerManager>
{
    const double TickSeconds = .333;

    sealed class TimerListener(int key, TimerEventType eventType, Action<DateTime, DateTime> callback)
    {
        public readonly int Key = key;
        public readonly TimerEventType EventType = eventType;
        /// <summary>
        /// Keeps TimerEnd from being told at each tick after the end. Save sets it back to false.
        /// </summary>
        public bool IsEventInvoked;

        /// <summary>Exceptions of a listener are logged, so that the other listeners and the next ticks go on.</summary>
        public void Call(DateTime start, DateTime end)
        {
            try { callback(start, end); }
            catch (Exception e) { Log.Exception(e); }
        }
    }

    readonly Dictionary<int, List<TimerListener>> listenersDict = [];
    /// <summary>
    /// AddListener and RemoveListener only fill these two lists, so a callback may call them while
    /// Tick or Save goes through the listeners.
    /// </summary>
    readonly List<(int Type, TimerListener Listener)> willAddListeners = [];
    readonly List<(int Type, int Key)> willRemoveListeners = [];
    ITimerDataSource dataSource = null!;
    Routine? loop;
    int listenerKey;

    static DateTime Now => ServerTime.Instance.GetServerTime(false);

    public void Initialize(ITimerDataSource source)
    {
        dataSource = source;
        // A second call replaces the source but starts no second loop while the first still runs.
        if (loop is not { IsOver: false }) loop = TaskManager.StartRoutine(Loop());
    }

    /// <summary>Adds a listener with the next tick, so its first event comes one tick later. Returns a key for `RemoveListener`.</summary>
    public int AddListener(TimerType type, TimerEventType eventType, Action<DateTime, DateTime> callback)
    {
        willAddListeners.Add((type.val, new TimerListener(++listenerKey, eventType, callback)));
        return listenerKey;
    }

    /// <summary>
    /// Works with the next tick. Until then Save can still call the listener.
    /// </summary>
    public void RemoveListener(TimerType type, int key) => willRemoveListeners.Add((type.val, key));

    IEnumerator<object?> Loop()
    {
        var pause = WaitFor.Seconds(TickSeconds);
        while (true)
        {
            Tick();
            yield return pause;
        }
    }

    void Tick()
    {
        foreach (var (type, key) in willRemoveListeners)
        {
            if (listenersDict.TryGetValue(type, out var list)) list.RemoveAll(l => l.Key == key);
            // A listener added and removed between two ticks is still in this list, and would
            // otherwise be added further down.
            willAddListeners.RemoveAll(a => a.Type == type && a.Listener.Key == key);
        }
        willRemoveListeners.Clear();
        // Read once, so that all listeners of this tick are judged by the same time.
        var now = Now;
        foreach (var (type, listeners) in listenersDict)
        {
            // Without a saved timer, its listeners hear nothing, not even TimerEnd.
            if (!dataSource.GetTimer(type, out var start, out var end)) continue;
            foreach (var listener in listeners) Tell(listener, start, end, now);
        }
        foreach (var (type, listener) in willAddListeners)
        {
            if (!listenersDict.TryGetValue(type, out var list)) listenersDict[type] = list = [];
            list.Add(listener);
        }
        willAddListeners.Clear();
    }

    static void Tell(TimerListener listener, DateTime start, DateTime end, DateTime now)
    {
        // Both ends belong to the running time. With an end at second 60, second 60 is still
        // TimerRunning, and TimerEnd needs a later time.
        if (listener.EventType == TimerEventType.TimerRunning && start <= now && now <= end) listener.Call(start, end);
        if (listener.EventType != TimerEventType.TimerEnd || listener.IsEventInvoked || end >= now) return;
        // Set before the call: if the callback starts the timer again, Save clears the flag, and
        // setting it afterwards would silence the next end.
        listener.IsEventInvoked = true;
        listener.Call(start, end);
    }

    public void AddTimer(TimerType type, int min) => AddTimerSecond(type, min * 60);

    /// <summary>A running timer gets longer, an ended one starts afresh.</summary>
    public void AddTimerSecond(TimerType type, int seconds)
    {
        var now = Now;
        // With 40 seconds left, adding 60 makes it 100 and keeps the old start. With no timer, an
        // ended one, or one whose start lies in the future, both times become now first.
        if (!dataSource.GetTimer(type.val, out var start, out var end) || end < now || now < start) start = end = now;
        Save(type, start, end.AddSeconds(seconds));
    }

    public void AddTimer(TimerType type, DateTime endTime)
    {
        // Sets the end instead of adding to it. The same end returns before Save, so nobody is
        // told and TimerEnd isn't armed again. An earlier end is logged, but saved.
        if (!dataSource.GetTimer(type.val, out var start, out var end)) start = Now;
        else if (end == endTime) return;
        else if (endTime < end) Log.Warning($"AddTimer {type} savedTime({end}) is longer than passedTime({endTime})");
        Save(type, start, endTime);
    }

    void Save(TimerType type, DateTime start, DateTime end)
    {
        // Listeners are called before SaveTimer, so a callback that reads the source still finds
        // the old times and should use its arguments.
        foreach (var listener in listenersDict.GetValueOrDefault(type.val) ?? [])
            if (listener.EventType == TimerEventType.TimerAdded) listener.Call(start, end);
            else if (listener.EventType == TimerEventType.TimerEnd) listener.IsEventInvoked = false;
        dataSource.SaveTimer(type.val, start, end);
    }

    /// <summary>Whether the timer is running. If it isn't, deletes it.</summary>
    public bool IsRunning(TimerType type)
    {
        if (!dataSource.GetTimer(type.val, out var start, out var end)) return false;
        var now = Now;
        if (start <= now && now <= end) return true;
        // Asking thus changes the saved data: a caller that needs the end time of an ended timer
        // must read it before.
        dataSource.ClearTimer(type.val);
        return false;
    }

    public void RemoveTimer(TimerType type) => dataSource.ClearTimer(type.val);

    public DateTime GetEndTime(TimerType type)
    {
        // The result is ignored, so without a timer the source decides what `end` holds.
        dataSource.GetTimer(type.val, out _, out var end);
        return end;
    }
}

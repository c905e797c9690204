/*
 * Gathers a burst of changes into one call to the listeners. The typed classes store the latest
 * values and call the base class, which keeps one waiting task at a time. Further changes only
 * alter how long that task still waits. When the wait runs out, CallEventAction passes the stored
 * values to the listeners through Tell.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>Calls its listeners once for several changes in quick succession, with the latest values.</summary>
/// <param name="hurries">true if each further change shortens the wait; otherwise the wait begins again</param>
public abstract class ThrottleAction(float delayDuration, bool hurries)
{
    const double Sooner = .8;
    double currDuration;
    Task? currentTask;

    protected abstract void CallEventAction();

    protected void ThrottleInvoke()
    {
        // With a delay of 1 and 0.5 left, a further change leaves 0.4 if `hurries`, otherwise 1
        // again.
        if (currentTask is null or { IsCompleted: true }) currentTask = Flow.Run(Throttle);
        else if (currDuration > 0) currDuration = hurries ? currDuration * Sooner : delayDuration;
    }

    async Task Throttle()
    {
        var clock = World.Current.Clock;
        currDuration = delayDuration;
        for (var previous = clock.RealTime; currDuration > 0;)
        {
            await Wait.Tick();
            // Subtracts the time that really passed, so the wait doesn't depend on the length of a
            // tick.
            currDuration -= clock.RealTime - previous;
            previous = clock.RealTime;
        }
        CallEventAction();
    }

    /// <summary>Calls every listener. If one throws, the exception is logged and the others are still called.</summary>
    protected static void Tell<TListener>(TListener[] listeners, Action<TListener> tell)
    {
        foreach (var listener in listeners)
            try { tell(listener); }
            catch (Exception e) { Log.Exception(e); }
    }

    /// <summary>
    /// Removes the last match only: A, B, A without A gives A, B. The old array stays unchanged, so
    /// a Tell that is going through it isn't disturbed.
    /// </summary>
    protected static T[] Without<T>(T[] listeners, T gone) =>
        Array.LastIndexOf(listeners, gone) is >= 0 and var at ? [.. listeners[..at], .. listeners[(at + 1)..]] : listeners;
}

public sealed class ThrottleAction<T>(float delayDuration, bool hurries = false) : ThrottleAction(delayDuration, hurries)
{
    Action<T>[] onEventAction = [];
    T data = default!;

    public void AddListener(Action<T> listener) => onEventAction = [.. onEventAction, listener];
    public void RemoveListener(Action<T> listener) => onEventAction = Without(onEventAction, listener);

    protected override void CallEventAction()
    {
        // The copy gives all listeners the same value, even if one of them sends a new one
        // meanwhile.
        var now = data;
        Tell(onEventAction, listener => listener(now));
    }

    public void ThrottleInvoke(T latest)
    {
        data = latest;
        ThrottleInvoke();
    }

    /// <summary>
    /// Doesn't end a wait that already runs; that one still calls the listeners when it's over.
    /// </summary>
    public void InvokeImmediately(T latest)
    {
        data = latest;
        CallEventAction();
    }
}

public sealed class ThrottleAction<T1, T2>(float delayDuration, bool hurries = false) : ThrottleAction(delayDuration, hurries)
{
    Action<T1, T2>[] onEventAction = [];
    T1 data1 = default!;
    T2 data2 = default!;

    public void AddListener(Action<T1, T2> listener) => onEventAction = [.. onEventAction, listener];
    public void RemoveListener(Action<T1, T2> listener) => onEventAction = Without(onEventAction, listener);

    protected override void CallEventAction()
    {
        var (first, second) = (data1, data2);
        Tell(onEventAction, listener => listener(first, second));
    }

    public void ThrottleInvoke(T1 latest1, T2 latest2)
    {
        (data1, data2) = (latest1, latest2);
        ThrottleInvoke();
    }

    public void InvokeImmediately(T1 latest1, T2 latest2)
    {
        (data1, data2) = (latest1, latest2);
        CallEventAction();
    }
}

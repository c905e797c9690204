/*
 * Delays and merges calls to listeners. The subclasses store the newest arguments and the
 * listeners, while the base class keeps the deadline and runs one waiting loop, which ends in
 * `CallEventAction`. `InvokeImmediately` skips the wait but doesn't cancel one that is running.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Account.Realtime.Drumond;

/// Changes come in bursts; whoever listens hears of each burst once, a moment after its end, with what holds then.
public abstract class ThrottleAction(float delayDuration)
{
    double end;
    bool isPending;

    protected abstract void CallEventAction();

    /// One that fails is logged, and the others hear of it all the same.
    protected static void Tell<T>(T? listeners, Action<T> tell) where T : Delegate
    {
        // The invocation list is fixed when the loop starts, so a listener removed during the
        // round is still called in it.
        foreach (var listener in listeners?.GetInvocationList() ?? []) World.Guard(() => tell((T)listener));
    }

    protected void ThrottleInvoke()
    {
        // Each call moves the deadline: with a delay of 1, calls at 0, 0.6 and 1.2 lead to one
        // round at about 2.2.
        end = World.Current.Clock.RealTime + delayDuration;
        if (!isPending) Flow.Run(Throttle);
    }

    async Task Throttle()
    {
        isPending = true;
        // Waits at least one tick, even with a delay of 0.
        do await Wait.Tick();
        while (World.Current.Clock.RealTime < end);
        // Reset before the listeners run, so that one that invokes again starts a new wait.
        isPending = false;
        CallEventAction();
    }
}

public sealed class ThrottleAction<T>(float delayDuration) : ThrottleAction(delayDuration)
{
    Action<T>? onEventAction;
    T data = default!;

    public void AddListener(Action<T> listener) => onEventAction += listener;
    public void RemoveListener(Action<T> listener) => onEventAction -= listener;
    protected override void CallEventAction() => Tell(onEventAction, hear => hear(data));

    public void ThrottleInvoke(T latest)
    {
        data = latest;
        ThrottleInvoke();
    }

    public void InvokeImmediately(T latest)
    {
        data = latest;
        CallEventAction();
    }
}

public sealed class ThrottleAction<T1, T2>(float delayDuration) : ThrottleAction(delayDuration)
{
    Action<T1, T2>? onEventAction;
    T1 data1 = default!;
    T2 data2 = default!;

    public void AddListener(Action<T1, T2> listener) => onEventAction += listener;
    public void RemoveListener(Action<T1, T2> listener) => onEventAction -= listener;
    protected override void CallEventAction() => Tell(onEventAction, hear => hear(data1, data2));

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

namespace Glintmoor.Engine;

/// <summary>
/// Something to await in a flow. If there's nothing left to wait for, the flow goes on in the same tick.
/// A wait is cancelled when the object that owns its flow ends.
/// </summary>
public sealed class Wait
{
    readonly TaskCompletionSource source = new();
    readonly long dueTick = -1;
    readonly double dueReal = -1;
    readonly Func<bool>? condition;
    CancellationTokenRegistration registration;

    Wait(long dueTick, double dueReal, Func<bool>? condition, CancellationToken token)
    {
        this.dueTick = dueTick;
        this.dueReal = dueReal;
        this.condition = condition;
        World.Current.Scheduler.Add(this);
        var flow = Flow.Token;
        if (token.CanBeCanceled && flow.CanBeCanceled) token = CancellationTokenSource.CreateLinkedTokenSource(token, flow).Token;
        else if (flow.CanBeCanceled) token = flow;
        if (token.CanBeCanceled) registration = token.Register(() => Cancel(token));
    }

    internal bool IsOver => source.Task.IsCompleted;

    public static Task Tick(CancellationToken token = default) =>
        new Wait(World.Current.Clock.Ticks + 1, -1, null, token).source.Task;

    public static Task Seconds(double seconds, CancellationToken token = default) =>
        seconds <= 0 ? Passed(token) : new Wait(World.Current.Clock.Ticks + (long)Clock.TicksOf(seconds), -1, null, token).source.Task;

    public static Task RealSeconds(double seconds, CancellationToken token = default) =>
        seconds <= 0 ? Passed(token) : new Wait(-1, World.Current.Clock.RealTime + seconds, null, token).source.Task;

    /// <summary>Tested once a tick.</summary>
    public static Task Until(Func<bool> condition, CancellationToken token = default) =>
        condition() ? Passed(token) : new Wait(-1, -1, condition, token).source.Task;

    /// <summary>Waits until `condition` is true, but not longer than so many seconds. Returns whether it's true.</summary>
    public static async Task<bool> Within(double seconds, Func<bool> condition)
    {
        var clock = World.Current.Clock;
        var end = clock.AwakeTime + seconds;
        await Until(() => condition() || clock.AwakeTime > end);
        return condition();
    }

    /// <summary>Awaits any other task in such a way that the waiting flow still ends with its owner.</summary>
    public static Task<T> For<T>(Task<T> task)
    {
        var token = Flow.Token;
        if (task.IsCompleted || !token.CanBeCanceled) return task;
        var waiting = new TaskCompletionSource<T>();
        var registration = token.Register(() => waiting.TrySetCanceled(token));
        task.ContinueWith(done =>
        {
            registration.Dispose();
            if (done.IsFaulted) waiting.TrySetException(done.Exception!.InnerExceptions);
            else if (done.IsCanceled) waiting.TrySetCanceled();
            else waiting.TrySetResult(done.Result);
        }, CancellationToken.None, TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);
        return waiting.Task;
    }

    /// <summary>
    /// Runs long work on another thread, so that no frame has to wait for it.
    /// Without a machine's clock, as in tests, the work is done at once.
    /// </summary>
    public static Task<T> Worker<T>(Func<T> work) => World.Current.HasMachine ? Task.Run(work) : Task.FromResult(work());

    static Task Passed(CancellationToken token) => token.IsCancellationRequested ? Task.FromCanceled(token) : Task.CompletedTask;

    internal void Test(Clock clock)
    {
        try
        {
            if (condition != null ? !condition() : dueTick >= 0 ? clock.Ticks < dueTick : clock.RealTime < dueReal) return;
        }
        catch (Exception e)
        {
            registration.Dispose();
            source.TrySetException(e);
            return;
        }
        registration.Dispose();
        source.TrySetResult();
    }

    void Cancel(CancellationToken token) => source.TrySetCanceled(token);

    internal void Abandon()
    {
        registration.Dispose();
        source.TrySetCanceled();
    }
}

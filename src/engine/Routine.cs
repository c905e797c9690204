namespace Glintmoor.Engine;

/// <summary>
/// A chain of steps, one a tick at most. It yields null for the next tick, or something to wait for:
/// a <see cref="WaitFor"/>, another routine, an enumerator to run as one, or a task.
/// </summary>
public sealed class Routine
{
    readonly IEnumerator<object?> steps;
    long lastTick = -1;
    double waitStart;
    object? waiting;
    Routine? waiter;
    bool stepping;

    internal Routine(IEnumerator<object?> steps, SceneObject obj, Component? owner)
    {
        this.steps = steps;
        Object = obj;
        Owner = owner;
    }

    internal SceneObject Object { get; }
    internal Component? Owner { get; }
    public bool IsOver { get; private set; }

    /// <summary>Whether it waits until its object wakes.</summary>
    internal bool IsAsleep { get; set; }

    public void Stop()
    {
        if (IsOver) return;
        IsOver = true;
        if (!stepping) steps.Dispose();
    }

    internal void StepIfDue(World world)
    {
        if (IsOver || IsAsleep || lastTick >= world.Clock.Ticks) return;
        switch (waiting)
        {
            case null: break;
            case WaitFor wait:
                if (!wait.IsDue(world.Clock, lastTick, waitStart)) return;
                break;
            case Routine inner:
                if (!inner.IsOver) return;
                break;
            case Task task:
                if (!task.IsCompleted) return;
                break;
        }
        Step(world);
    }

    internal void Step(World world)
    {
        waiting = null;
        lastTick = world.Clock.Ticks;
        waitStart = world.Clock.RealTime;
        stepping = true;
        try
        {
            while (!IsOver)
            {
                if (!steps.MoveNext()) IsOver = true;
                // The step itself may have stopped the routine. Then it waits for nothing more, and starts no inner routine.
                if (IsOver) break;
                waiting = steps.Current;
                if (waiting is IEnumerator<object?> inner) waiting = world.Scheduler.Start(inner, Object, Owner);
                if (waiting is Routine { IsOver: true } or Task { IsCompleted: true }) continue;
                if (waiting is Routine other) other.waiter = this;
                break;
            }
        }
        catch (Exception e)
        {
            IsOver = true;
            Log.Exception(e);
        }
        finally { stepping = false; }
        if (!IsOver) return;
        steps.Dispose();
        if (waiter is { IsOver: false } outer && outer.waiting == this) outer.Step(world);
    }
}

/// <summary>Something a routine can wait for. It holds no state of the waiting, so many routines may share one.</summary>
public abstract class WaitFor
{
    internal abstract bool IsDue(Clock clock, long startTick, double startReal);

    public static WaitFor Seconds(double seconds) => new Span(seconds);
    public static WaitFor RealSeconds(double seconds) => new RealSpan(seconds);
    public static WaitFor Until(Func<bool> condition) => new Condition(condition);

    sealed class Span(double seconds) : WaitFor
    {
        readonly double ticks = Clock.TicksOf(seconds);
        internal override bool IsDue(Clock clock, long startTick, double startReal) => clock.Ticks - startTick >= ticks;
    }

    sealed class RealSpan(double seconds) : WaitFor
    {
        internal override bool IsDue(Clock clock, long startTick, double startReal) => clock.RealTime - startReal >= seconds;
    }

    sealed class Condition(Func<bool> condition) : WaitFor
    {
        internal override bool IsDue(Clock clock, long startTick, double startReal) => condition();
    }
}

using System.Runtime.CompilerServices;

namespace Glintmoor.Engine;

public enum LoopKind { Restart, BackAndForth }

/// <summary>
/// Something that happens over time: a changing value, a sequence, or a delayed call.
/// It starts when it's made. Its settings can still be changed until the next tick.
/// </summary>
public abstract class Tween
{
    internal Ease EaseKind = Ease.OutQuad;
    internal float Overshoot = Eases.DefaultOvershoot;
    Action? start, update, complete, kill, step;
    TaskCompletionSource<bool>? awaited;
    double delay, elapsed, restsUntil;
    int loops = 1, loop;
    LoopKind loopKind;
    bool begun, reachedEnd;

    /// <summary>Length of one loop in ticks.</summary>
    protected double Length;

    internal object? Target { get; set; }
    internal int Id { get; private set; }
    internal string? NameId { get; private set; }
    internal long StartTick { get; set; }
    internal bool InSequence { get; set; }

    /// <summary>Seconds of one loop, with the delay before the first.</summary>
    public double Seconds => (delay + Length) / Clock.TicksPerSecond;

    public bool IsActive { get; private set; } = true;
    public float TimeScale { get; set; } = 1;
    public bool IsPaused { get; set; }
    internal double Total => loops < 0 ? double.PositiveInfinity : delay + Length * loops;

    // ---- Description ----

    public Tween SetEase(Ease ease, float overshoot = Eases.DefaultOvershoot)
    {
        EaseKind = ease;
        Overshoot = overshoot;
        return this;
    }

    public Tween SetDelay(double seconds) { delay = Clock.TicksOf(seconds); return this; }

    /// <summary>A negative count loops without end.</summary>
    public Tween SetLoops(int count, LoopKind kind = LoopKind.Restart)
    {
        loops = count == 0 ? 1 : count;
        loopKind = kind;
        return this;
    }

    /// <summary>Ids may be shared by several tweens.</summary>
    public Tween SetId(int id) { Id = id; return this; }
    public Tween SetId(string id) { NameId = id; return this; }

    /// <summary>The object whose end also ends this tween.</summary>
    public Tween SetTarget(object target)
    {
        Target = target;
        if (target is SceneObject obj) obj.HasTweens = true;
        else if (target is Component component) component.Object.HasTweens = true;
        return this;
    }

    public Tween OnStart(Action action) { start += action; return this; }
    public Tween OnUpdate(Action action) { update += action; return this; }
    public Tween OnLoop(Action action) { step += action; return this; }
    public Tween OnComplete(Action action) { complete += action; return this; }

    /// <summary>Runs once in every case, last.</summary>
    public Tween OnKill(Action action) { kill += action; return this; }

    // ---- Control ----

    /// <summary>Stops in place; the end callback doesn't run.</summary>
    public void Kill()
    {
        if (!IsActive) return;
        IsActive = false;
        Ended();
        if (kill is { } action) World.Guard(action);
        awaited?.TrySetResult(reachedEnd);
    }

    /// <summary>The tween is over, whether it reached its end or not.</summary>
    protected virtual void Ended() { }

    /// <summary>Jumps to the end and runs the `OnComplete` callback before it returns. An endless tween stops at its target value.</summary>
    public void Complete(bool callbacks = true)
    {
        if (!IsActive) return;
        Begin(callbacks);
        Show(loops > 0 && loopKind == LoopKind.BackAndForth && loops % 2 == 0 ? 0 : 1, callbacks);
        Finish(callbacks);
    }

    /// <summary>Awaiting a tween returns whether it reached its end. If the waiting flow is cancelled, the tween is killed.</summary>
    public TaskAwaiter<bool> GetAwaiter() => Task.GetAwaiter();

    public Task<bool> Task
    {
        get
        {
            if (!IsActive) return System.Threading.Tasks.Task.FromResult(reachedEnd);
            if (Total == 0 && !InSequence)
            {
                Complete();
                return System.Threading.Tasks.Task.FromResult(true);
            }
            if (awaited != null) return awaited.Task;
            awaited = new TaskCompletionSource<bool>();
            var token = Flow.Token;
            if (token.CanBeCanceled)
            {
                var registration = token.Register(() =>
                {
                    awaited.TrySetCanceled(token);
                    Kill();
                });
                kill += () => registration.Unregister();
            }
            return awaited.Task;
        }
    }

    // ---- Running ----

    /// <summary>Moves on by one tick. Only called for tweens that aren't part of a sequence.</summary>
    internal void Advance(long tick)
    {
        if (IsPaused) return;
        if (tick > StartTick) elapsed += TimeScale;
        if (elapsed >= restsUntil) Seek(elapsed, true);
    }

    /// <summary>Goes to a moment, in ticks from the tween's start, delay included.</summary>
    internal void Seek(double time, bool callbacks)
    {
        if (!IsActive || time < delay - 1e-6) return;
        var run = time - delay;
        Begin(callbacks);
        if (!IsActive) return;
        if (loops > 0 && run >= Length * loops - 1e-6)
        {
            Show(loopKind == LoopKind.BackAndForth && loops % 2 == 0 ? 0 : 1, callbacks);
            if (IsActive && update != null && callbacks) World.Guard(update);
            Finish(callbacks);
            return;
        }
        var passed = Length <= 0 ? 0 : (int)(run / Length + 1e-9);
        while (loop < passed && IsActive) NextLoop(callbacks);
        var part = Length <= 0 ? 1 : run / Length - passed;
        Show(loopKind == LoopKind.BackAndForth && passed % 2 == 1 ? 1 - part : part, callbacks);
        if (IsActive && update != null && callbacks) World.Guard(update);
    }

    void NextLoop(bool callbacks)
    {
        Show(loopKind == LoopKind.BackAndForth && loop % 2 == 1 ? 0 : 1, callbacks);
        loop++;
        if (loopKind == LoopKind.Restart) Rewind();
        if (step != null && callbacks) World.Guard(step);
    }

    void Begin(bool callbacks)
    {
        if (begun) return;
        begun = true;
        Capture();
        if (this is DelayTween && update == null && loops == 1) restsUntil = delay + Length - 1e-6;
        if (start != null && callbacks) World.Guard(start);
    }

    void Finish(bool callbacks)
    {
        if (!IsActive) return;
        reachedEnd = true;
        if (complete != null && callbacks) World.Guard(complete);
        if (!InSequence) Kill();
        else Rest();
    }

    // Inside a sequence a finished step stays, since the sequence may loop.
    void Rest()
    {
        if (kill is { } action) World.Guard(action);
        kill = null;
        awaited?.TrySetResult(true);
        Resting = true;
    }

    internal bool Resting { get; private set; }

    /// <summary>Makes the tween ready to run once more, from its first start value.</summary>
    internal void Again()
    {
        Resting = false;
        reachedEnd = false;
        loop = 0;
        Rewind();
    }

    /// <summary>Called when the tween begins, to read the values from which it starts.</summary>
    protected abstract void Capture();

    /// <summary>Shows the state at a place between 0 and 1 of one loop, before easing.</summary>
    protected abstract void Show(double part, bool callbacks);

    protected virtual void Rewind() { }

    /// <summary>False if a state needn't be shown: those between start and end only matter while the game is watched.</summary>
    protected static bool IsSeen(double part) => part is <= 0 or >= 1 || World.Current.IsWatched;
}

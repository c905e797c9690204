/*
 * Carries a component through its life: attach, wake, enable, start, update, disable, destroy.
 * `Attach` must come first, since `Object` and `World` rest on it. `Awaken` and `Rest` follow the
 * object's activity and `Enabled` is the component's own switch; both lead to `TurnOn` and
 * `TurnOff`, which report to the world's scheduler. `Perish` ends it for good and cancels the
 * token that flows wait on.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Glintmoor.Engine;

/// <summary>Gives life to a scene object. Wakes once when first active, then is enabled and disabled with it.</summary>
public abstract class Component : ILife
{
    /// <summary>
    /// Remembers for each concrete type which update methods it overrides, so that reflection isn't
    /// repeated for every instance.
    /// </summary>
    static readonly ConcurrentDictionary<Type, (bool Update, bool LateUpdate)> kinds = new();

    bool enabled = true, woken, started;

    public SceneObject Object { get; private set; } = null!;
    public World World => Object.World!;
    public string Name => Object.Name;
    public bool IsDestroyed { get; private set; }

    /// <summary>The component's own switch. False stops its updates while its object goes on.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value) return;
            enabled = value;
            // Before waking, or on an inactive object, only the wish is stored; `Awaken` reads it
            // later.
            if (!woken || !Object.IsActive) return;
            if (value) TurnOn();
            else TurnOff();
        }
    }

    public bool IsActiveAndEnabled => IsRunning;

    /// <summary>Enabled on an active object: updates reach it.</summary>
    internal bool IsRunning { get; private set; }
    internal long WakeNumber { get; private set; }
    internal bool Updates { get; private set; }
    internal bool LateUpdates { get; private set; }

    protected virtual void OnWake() { }
    protected virtual void OnEnable() { }
    /// <summary>Right before the first update.</summary>
    protected virtual void OnStart() { }
    protected virtual void OnUpdate() { }
    protected virtual void OnLateUpdate() { }
    protected virtual void OnDisable() { }
    protected virtual void OnDestroy() { }

    internal void Attach(SceneObject owner)
    {
        // `Object` is never cleared, so a removed component can't be attached again either.
        if (Object != null) throw new InvalidOperationException($"{GetType().Name} already belongs to {Object}.");
        Object = owner;
        (Updates, LateUpdates) = kinds.GetOrAdd(GetType(), static type =>
            (Overrides(type, nameof(OnUpdate)), Overrides(type, nameof(OnLateUpdate))));
    }

    static bool Overrides(Type type, string method)
    {
        const BindingFlags hidden = BindingFlags.Instance | BindingFlags.NonPublic;
        // The lookup finds the most derived version, so an override inherited from a class in
        // between counts, too.
        return type.GetMethod(method, hidden)!.DeclaringType != typeof(Component);
    }

    internal void Awaken()
    {
        if (!woken)
        {
            woken = true;
            WakeNumber = World.Scheduler.NextWakeNumber();
            Call(Moment.Wake);
        }
        // `OnWake` may have changed all of this. If it set `Enabled` from false to true on an
        // active object, `TurnOn` has already run and must not run twice.
        if (enabled && !IsRunning && Object.IsActive && !IsDestroyed) TurnOn();
    }

    internal void Rest()
    {
        if (IsRunning) TurnOff();
    }

    void TurnOn()
    {
        // Set before the callback, so `OnEnable` already sees the component as running.
        IsRunning = true;
        World.Scheduler.Enabled(this, !started);
        Call(Moment.Enable);
    }

    void TurnOff()
    {
        IsRunning = false;
        World.Scheduler.Disabled(this);
        Call(Moment.Disable);
    }

    internal void BeginOnce()
    {
        // A component switched off before its start stays unstarted, so the next `TurnOn` reports
        // the start as still due.
        if (started || !IsRunning) return;
        started = true;
        Call(Moment.Start);
    }

    /// <summary>
    /// Unlike the callbacks in `Call`, updates aren't caught here: an exception reaches the caller.
    /// </summary>
    internal void Step() => OnUpdate();
    internal void LateStep() => OnLateUpdate();

    enum Moment { Wake, Enable, Start, Disable, Destroy }

    void Call(Moment moment)
    {
        try
        {
            switch (moment)
            {
                case Moment.Wake: OnWake(); break;
                case Moment.Enable: OnEnable(); break;
                case Moment.Start: OnStart(); break;
                case Moment.Disable: OnDisable(); break;
                case Moment.Destroy: OnDestroy(); break;
            }
        }
        catch (Exception e) { Log.Exception(e); }
    }

    internal void Perish()
    {
        if (IsDestroyed) return;
        if (IsRunning) TurnOff();
        // What never woke gets no `OnDestroy`. If the callback throws, `Call` logs it and the
        // cleanup below still runs.
        if (woken) Call(Moment.Destroy);
        IsDestroyed = true;
        if (Object.World is { } world) world.Scheduler.Forget(this);
        // Comes last because cancelling can run waiting code at once, which then finds
        // `IsDestroyed` set.
        Ending?.Cancel();
    }

    /// <summary>Removes the component now; its object stays.</summary>
    public void Remove()
    {
        Perish();
        Object.Remove(this);
    }

    internal CancellationTokenSource? Ending { get; private set; }
    internal CancellationToken EndToken
    {
        get
        {
            Ending ??= new CancellationTokenSource();
            // Whoever asks after the end gets a token that is already cancelled.
            if (IsDestroyed) Ending.Cancel();
            return Ending.Token;
        }
    }

    public Routine? StartRoutine(IEnumerator<object?> steps) => Object.StartRoutine(steps, this);

    /// <summary>Ends the routines that this component started; tweens and delayed calls go on.</summary>
    public void StopAllRoutines() => World.Scheduler.EndRoutines(this);

    public T? Get<T>() where T : class => Object.Get<T>();
}

/*
 * Holds a world's pending work in lists and walks them once per `Tick`. Components, waits,
 * routines and doomed objects are registered between or during ticks, often by the very code that
 * a step is running, so the lists must bear changes in the middle of a walk. Routines are
 * therefore only marked as over and swept out after the pass, and removed components leave a gap
 * until the run ends. Some passes fix their count at the start and leave newcomers for the next
 * tick; others go on to take them in. Only the action queue has a lock.
 */
namespace Glintmoor.Engine;

/// <summary>
/// Runs one tick's steps in their fixed order: input, actions from other threads, updates, awaits that
/// are due, tweens, routines, late updates, destroyed objects, layout.
/// </summary>
sealed class Scheduler(World world)
{
    readonly Lock queueGate = new();
    /// <summary>
    /// `Drain` swaps these two, so actions run outside the lock, and one that enqueues another puts
    /// it in the list for the next tick.
    /// </summary>
    List<Action> queue = [], draining = [];
    readonly UpdateList updates = new(), lateUpdates = new();
    readonly List<Component> starting = [];
    readonly List<Wait> waits = [];
    readonly List<Routine> routines = [];
    readonly List<SceneObject> doomed = [];
    long wakeNumber;

    public Tweens Tweens { get; } = new();

    /// <summary>Raised at fixed points of each tick, for input and layout.</summary>
    public event Action? InputStep, LayoutStep;

    public long NextWakeNumber() => ++wakeNumber;

    public void Tick()
    {
        // This comes first because `Routine.StepIfDue` skips a routine whose last step has the
        // current tick number.
        world.Clock.Advance();
        Step(InputStep);
        Drain();
        BeginNew();
        updates.Run(static c => c.Step());
        StepWaits();
        Tweens.Tick();
        StepRoutines();
        lateUpdates.Run(static c => c.LateStep());
        Bury();
        Step(LayoutStep);
    }

    static void Step(Action? step)
    {
        if (step != null) World.Guard(step);
    }

    // ---- Actions from other threads ----

    public void Enqueue(Action action)
    {
        lock (queueGate) queue.Add(action);
    }

    void Drain()
    {
        if (queue.Count == 0) return;
        lock (queueGate) (queue, draining) = (draining, queue);
        foreach (var action in draining) World.Guard(action);
        draining.Clear();
    }

    // ---- Components ----

    public void Enabled(Component component, bool first)
    {
        if (first) starting.Add(component);
        if (component.Updates) updates.Add(component);
        if (component.LateUpdates) lateUpdates.Add(component);
    }

    public void Disabled(Component component)
    {
        if (component.Updates) updates.Remove(component);
        if (component.LateUpdates) lateUpdates.Remove(component);
    }

    /// <summary>
    /// The count is read anew each time round, so a component that is registered by another's
    /// `BeginOnce` still begins in this pass.
    /// </summary>
    void BeginNew()
    {
        if (starting.Count == 0) return;
        for (var i = 0; i < starting.Count; i++) starting[i].BeginOnce();
        starting.Clear();
    }

    public void Forget(Component component) => EndRoutines(component);

    // ---- Awaits ----

    public void Add(Wait wait) => waits.Add(wait);

    void StepWaits()
    {
        if (waits.Count == 0) return;
        // Waits added by a test lie beyond this count and are first tested in the next tick.
        var count = waits.Count;
        for (var i = 0; i < count; i++)
            if (!waits[i].IsOver) waits[i].Test(world.Clock);
        waits.RemoveAll(static w => w.IsOver);
    }

    // ---- Routines ----

    public Routine Start(IEnumerator<object?> steps, SceneObject obj, Component? owner)
    {
        var routine = new Routine(steps, obj, owner);
        // Listed before its first step, so that `EndRoutines` can find and stop it if that step
        // switches its object off.
        routines.Add(routine);
        routine.Step(world);
        return routine;
    }

    void StepRoutines()
    {
        var count = routines.Count;
        if (count == 0) return;
        var ended = false;
        for (var i = 0; i < count; i++)
        {
            routines[i].StepIfDue(world);
            ended |= routines[i].IsOver;
        }
        if (ended) routines.RemoveAll(static r => r.IsOver);
    }

    /// <summary>
    /// Sleeping routines are spared: `SceneObject.Sleep` suspends them before it switches the
    /// object off, which leads here.
    /// </summary>
    public void EndRoutines(SceneObject obj)
    {
        for (var i = 0; i < routines.Count; i++)
            if (routines[i].Object == obj && !routines[i].IsAsleep) routines[i].Stop();
    }

    /// <summary>Lets the routines of an object and of all below it sleep, or go on.</summary>
    public void Suspend(SceneObject obj, bool isAsleep)
    {
        var all = obj.GetAllInChildren<SceneObject>(inactiveToo: true).ToHashSet();
        foreach (var routine in routines.Where(r => all.Contains(r.Object))) routine.IsAsleep = isAsleep;
    }

    /// <summary>
    /// Unlike the overload for objects, this stops sleeping routines too.
    /// </summary>
    public void EndRoutines(Component owner)
    {
        for (var i = 0; i < routines.Count; i++)
            if (routines[i].Owner == owner) routines[i].Stop();
    }

    // ---- Destruction ----

    public void DestroyLater(SceneObject obj) => doomed.Add(obj);

    void Bury()
    {
        if (doomed.Count == 0) return;
        for (var i = 0; i < doomed.Count; i++) SceneObject.DestroyNow(doomed[i]);
        doomed.Clear();
    }

    public void End()
    {
        foreach (var wait in waits.ToArray()) wait.Abandon();
        waits.Clear();
        Tweens.KillAll();
    }

    // Components in the order in which they woke. One that is enabled during a run joins at the next.
    sealed class UpdateList
    {
        readonly List<Component> members = [], joining = [];
        bool running, gaps;

        public void Add(Component component) => joining.Add(component);

        public void Remove(Component component)
        {
            if (joining.Remove(component)) return;
            var at = members.IndexOf(component);
            if (at < 0) return;
            if (!running) members.RemoveAt(at);
            else
            {
                // Taking the entry out would shift the rest: if B at index 1 removed A at index 0,
                // C would slide to index 1 and miss its turn.
                members[at] = null!;
                gaps = true;
            }
        }

        /// <summary>
        /// Sorts newcomers in from the back by wake number: with 2, 6, 9 present, 4 passes 9 and 6
        /// and lands at index 1.
        /// </summary>
        void Join()
        {
            foreach (var component in joining)
            {
                var at = members.Count;
                while (at > 0 && members[at - 1].WakeNumber > component.WakeNumber) at--;
                members.Insert(at, component);
            }
            joining.Clear();
        }

        public void Run(Action<Component> step)
        {
            if (joining.Count > 0) Join();
            if (members.Count == 0) return;
            running = true;
            for (var i = 0; i < members.Count; i++)
            {
                if (members[i] is not { } component) continue;
                try { step(component); }
                catch (Exception e) { Log.Exception(e); }
            }
            running = false;
            if (!gaps) return;
            members.RemoveAll(static c => c is null);
            gaps = false;
        }
    }
}

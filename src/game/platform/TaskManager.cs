using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>Runs work on the main thread: now, some frames later, some seconds later, or step by step.</summary>
public static class TaskManager
{
    /// <summary>Calls `act` at once if this is the main thread, otherwise at the start of the next frame.</summary>
    public static void ExecuteOnMainThread(Action act) => TaskRunner.Instance.ExecuteOnMainThread(act);

    public static void DoNextFrame(Action act, int yieldCount = 1) => StartRoutine(AfterFrames(act, yieldCount));

    /// <summary>Calls `act` after some seconds of game time.</summary>
    public static void DoSecondsAfter(Action act, float sec) => StartRoutine(AfterSeconds(act, sec));

    public static Routine? StartRoutine(IEnumerator<object?> coR) => TaskRunner.Instance.Run(coR);

    static IEnumerator<object?> AfterFrames(Action act, int count)
    {
        for (var i = 0; i < count; i++) yield return null;
        act();
    }

    static IEnumerator<object?> AfterSeconds(Action act, float seconds)
    {
        yield return WaitFor.Seconds(seconds);
        act();
    }
}

/// <summary>Runs the routines of `TaskManager`, on an object that survives every change of scene.</summary>
public sealed class TaskRunner
{
    readonly World world = World.Current;
    ComponentTask _runner = null!;

    public static TaskRunner Instance => World.Current.Get<Holder>().Runner ??= Make();

    static TaskRunner Make()
    {
        var runner = new TaskRunner();
        var holder = World.Current.Root.Find("TaskRunner");
        if (holder == null) World.Current.Add(holder = new SceneObject { Name = "TaskRunner", Survives = true });
        runner._runner = holder.AddComponent<ComponentTask>();
        return runner;
    }

    public Routine? Run(IEnumerator<object?> routine)
    {
        if (!_runner.Exists() || !_runner.Enabled)
        {
            Log.Error($"TaskRunner._runner is null?. Run Failed : {routine}");
            return null;
        }
        _runner.Object.Active = true;
        return _runner.StartRoutine(routine);
    }

    public Routine? Run(IEnumerable<object?> source) => Run(source.GetEnumerator());

    /// <summary>Runs a routine to its end before it returns, without waiting for anything that the routine waits for.</summary>
    public static void RunSync(IEnumerator<object?> routine)
    {
        while (routine.MoveNext()) { }
    }

    public static void RunSync(IEnumerable<object?> source) => RunSync(source.GetEnumerator());

    // ---- Those that can be held together ----

    public void RunManaged(IEnumerator<object?> routine)
    {
        if (!_runner.Exists() || !_runner.Enabled) return;
        _runner.Object.Active = true;
        _runner.StartRoutineManaged(routine);
    }

    public void RunManaged(IEnumerable<object?> source) => RunManaged(source.GetEnumerator());
    public void PauseManaged() => _runner.paused = true;
    public void ResumeManaged() => _runner.paused = false;

    public void ExecuteOnMainThread(Action act)
    {
        Debugger.Assert(_runner.Exists());
        if (world.IsMainThread) act();
        else world.Post(act);
    }

    public void Stop()
    {
        if (_runner.Exists()) _runner.StopAllRoutines();
    }

    public void Destroy()
    {
        Stop();
        if (_runner.Exists()) SceneObject.DestroyNow(_runner.Object);
        world.Get<Holder>().Runner = null;
    }

    sealed class Holder { public TaskRunner? Runner; }
}

public sealed class ComponentTask : Component
{
    readonly List<IEnumerator<object?>> _enumerators = [];

    internal bool paused { get; set; }

    internal void StartRoutineManaged(IEnumerator<object?> routine) => _enumerators.Add(new SingleTask(routine).GetEnumerator());

    protected override void OnUpdate()
    {
        if (paused) return;
        for (var i = 0; i < _enumerators.Count;)
            if (Step(_enumerators[i])) i++;
            else _enumerators.RemoveAt(i);
    }

    // Runs one step. Returns false if the routine has ended or has thrown, so that the others go on.
    static bool Step(IEnumerator<object?> routine)
    {
        try { return routine.MoveNext(); }
        catch (Exception e)
        {
            Log.Exception(e);
            return false;
        }
    }
}

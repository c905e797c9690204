/*
 * Groups work into routines that a caller advances bit by bit through MoveNext, so that long work
 * can spread over frames. A group is filled with Add, which turns tasks and sources into
 * enumerators, and is then enumerated: GetEnumerator drives RunAll and raises onComplete at the
 * end. The runners keep a stack for a routine, whose top is advanced now while the ones below wait
 * for it. Step is their shared rule: it pushes what a routine yields and pops what has ended.
 */
using System.Collections;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>A piece of work that tells when it's done.</summary>
public interface ITask
{
    event Action? onComplete;
    bool isDone { get; }
    void Execute();
}

public sealed class FuncTask(Action func) : ITask
{
    public event Action? onComplete;
    public bool isDone { get; private set; }

    public void Execute()
    {
        func();
        // Set before the event, so a handler that reads isDone sees a finished task. If func
        // throws, neither line runs and the exception leaves Execute.
        isDone = true;
        onComplete?.Invoke();
    }
}

/// <summary>A routine that starts a task and runs until the task is done.</summary>
public sealed class EnumerableTask(ITask task) : IEnumerable<object?>
{
    public IEnumerator<object?> GetEnumerator()
    {
        // Runs with the first MoveNext, not when the enumerator is made. A task that finishes
        // inside Execute ends the routine without a single yield.
        task.Execute();
        while (!task.isDone) yield return null;
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
    public override string? ToString() => task.ToString();
}

/// <summary>Routines that run as one. Each step takes a frame.</summary>
public abstract class Tasks : IEnumerable<object?>
{
    protected List<IEnumerator<object?>> registeredEnumerators { get; } = [];

    public event Action? onComplete;
    public bool isRunning { get; private set; }
    public int registeredTasks => registeredEnumerators.Count;

    public void Add(ITask task) => Add(new EnumerableTask(task));

    public void Add(IEnumerable<object?> source)
    {
        // Only logs: the empty group is added all the same.
        if (source is Tasks { registeredTasks: 0 }) Log.Error("Avoid to Register zero size tasks");
        Add(source.GetEnumerator());
    }

    public void Add(IEnumerator<object?> routine) => registeredEnumerators.Add(routine);

    public IEnumerator<object?> GetEnumerator()
    {
        isRunning = true;
        foreach (var _ in RunAll()) yield return null;
        // Cleared before onComplete, so a handler sees the group as no longer running.
        isRunning = false;
        onComplete?.Invoke();
    }

    protected abstract IEnumerable<object?> RunAll();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>One step of a routine, or of the one that it waits for.</summary>
    protected internal static void Step(Stack<IEnumerator<object?>> stack, bool waitsForRequests)
    {
        // Advances the top once. A yielded routine is pushed here but first advanced by the next
        // call; null or any other value is a plain pause. `inner != top` keeps a routine that
        // yields itself from being pushed onto itself.
        var top = stack.Peek();
        if (!top.MoveNext()) stack.Pop();
        else if (top.Current is IEnumerable<object?> source) stack.Push(source.GetEnumerator());
        else if (top.Current is IEnumerator<object?> inner && inner != top) stack.Push(inner);
        else if (top.Current is WebRequest request && waitsForRequests) stack.Push(Answer(request));
    }

    static IEnumerator<object?> Answer(WebRequest request)
    {
        while (!request.IsDone) yield return null;
    }
}

/// <summary>Runs its routines one after another.</summary>
public sealed class SerialTasks : Tasks
{
    protected override IEnumerable<object?> RunAll()
    {
        Log.Info($"Serialized Tasks Started, number of tasks: {registeredTasks}");
        // The count is read again each round, so routines added during the run get their turn too.
        // The current one stays in the list, and in registeredTasks, until it has ended.
        while (registeredTasks > 0)
        {
            var stack = new Stack<IEnumerator<object?>>([registeredEnumerators[0]]);
            while (stack.Count > 0)
            {
                Step(stack, waitsForRequests: true);
                // Yields after the step that ends a routine as well: one that yields null once
                // takes two steps here.
                yield return null;
            }
            registeredEnumerators.RemoveAt(0);
        }
        Log.Info("All Serialized Tasks Ended");
    }
}

/// <summary>Runs its routines in turns, one step of each.</summary>
public sealed class ParallelTasks : Tasks
{
    protected override IEnumerable<object?> RunAll()
    {
        var listOfStacks = registeredEnumerators.ConvertAll(static r => new Stack<IEnumerator<object?>>([r]));
        // The stacks now own the routines. registeredTasks is 0 from here on, and a routine added
        // during the run isn't part of it.
        registeredEnumerators.Clear();
        Log.Info($"Parallel Tasks Started, number of tasks: {listOfStacks.Count}");
        while (listOfStacks.Count > 0)
            for (var i = 0; i < listOfStacks.Count;)
            {
                // An ended routine is dropped without a yield. `i` stays, as the next stack has
                // moved into its place.
                if (listOfStacks[i].Count == 0)
                {
                    listOfStacks.RemoveAt(i);
                    continue;
                }
                // One yield covers one step of one routine, so with three routines each advances
                // at every third yield. A yielded request counts as a plain pause here.
                Step(listOfStacks[i++], waitsForRequests: false);
                yield return null;
            }
        Log.Info("All Parallel Tasks Ended");
    }
}

/// <summary>Runs one routine, together with the routines and requests that it waits for.</summary>
public sealed class SingleTask(IEnumerator<object?>? routine) : IEnumerable<object?>
{
    IEnumerator<object?>? _enumerator = routine;

    public event Action? onComplete;

    public IEnumerator<object?> GetEnumerator()
    {
        if (_enumerator != null)
        {
            var stack = new Stack<IEnumerator<object?>>([_enumerator]);
            while (stack.Count > 0)
            {
                Tasks.Step(stack, waitsForRequests: true);
                // The step that empties the stack isn't followed by a yield, so onComplete comes
                // in the same MoveNext.
                if (stack.Count > 0) yield return null;
            }
        }
        // A second enumeration finds null, skips the routine and only raises onComplete, as it
        // does for a null routine.
        _enumerator = null;
        onComplete?.Invoke();
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

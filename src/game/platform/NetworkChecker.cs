/*
 * Probes servers from the scene's update loop and reports by callback when the result changes.
 * Each CheckRoutine is a component that attaches itself to one surviving scene object, counts down
 * to its next probe in OnUpdate and evaluates the answer in Probe, while its subclasses only
 * decide how to probe. NetworkChecker keeps any number of such routines and hands out keys to
 * remove them. GlobalNetworkChecker keeps a single one, remembers its latest result and passes it
 * on to listeners. Both keep their state in the current World.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>
/// Checks at intervals whether a server can be reached, and reports changes. It counts as unreachable after `maxTryCount` failures in a
/// row, or at once if the device has no network.
/// </summary>
public abstract class CheckRoutine : Component
{
    enum Status { None, Reachable, NotReachable }

    const float ProbeTimeout = 15;
    readonly byte maxTryCount;
    readonly float tryInterval, reachableInterval;
    readonly Action<bool> callback;
    /// <summary>
    /// Failures since the last success. Only a successful probe sets it back to zero.
    /// </summary>
    byte currTryCount;
    /// <summary>
    /// Time left until the next probe. It starts at zero, so the first update probes without
    /// waiting.
    /// </summary>
    double intervalAcc;
    Status status;
    /// <summary>
    /// Keeps a slow probe from being joined by a second one when the countdown runs out before its
    /// answer has come.
    /// </summary>
    bool isChecking;

    protected CheckRoutine(byte maxTryCount, float tryInterval, float reachableInterval, int key, Action<bool> callback)
    {
        this.maxTryCount = maxTryCount;
        this.tryInterval = tryInterval;
        this.reachableInterval = reachableInterval;
        this.callback = callback;
        this.key = key;
        var home = World.Current.Root.Find("NetworkChecker");
        // The first routine creates the shared object and later ones find it by its name. It's
        // marked to survive, so that checks go on when the scene changes.
        if (home == null) World.Current.Add(home = new SceneObject { Name = "NetworkChecker", Survives = true });
        home.Add(this);
    }

    public int key { get; }

    protected abstract Task<bool> Check();

    protected override void OnUpdate()
    {
        if (!Reachability.Current.IsReachable)
        {
            if (status == Status.NotReachable) return;
            // With the countdown at zero, a new probe can start in the first update after the
            // network is back, instead of after the rest of an old interval.
            intervalAcc = 0;
            Tell(Status.NotReachable);
            return;
        }
        intervalAcc -= World.Clock.RealDelta;
        if (intervalAcc > 0 || isChecking) return;
        isChecking = true;
        Flow.Run(Probe);
    }

    async Task Probe()
    {
        var reached = await Check();
        // The routine may have been removed during the wait. Its callback must not be called after
        // that.
        if (IsDestroyed) return;
        isChecking = false;
        if (reached)
        {
            currTryCount = 0;
            intervalAcc = reachableInterval;
            if (status != Status.Reachable) Tell(Status.Reachable);
            return;
        }
        // With maxTryCount 3, the first and second failure only shorten or lengthen the wait to
        // tryInterval, and the third reports false. Further failures stay silent, because the
        // status is already NotReachable. A success in between starts the count again.
        currTryCount++;
        intervalAcc = tryInterval;
        if (currTryCount >= maxTryCount && status != Status.NotReachable) Tell(Status.NotReachable);
    }

    void Tell(Status next)
    {
        // Set before the callback runs, so that the routine is already in its new state if the
        // callback acts on it.
        status = next;
        callback(next == Status.Reachable);
    }

    public void StopUpdateLoop() => Remove();

    public sealed class Head(string url, byte tries, float tryInterval, float reachableInterval, int key, Action<bool> callback)
        : CheckRoutine(tries, tryInterval, reachableInterval, key, callback)
    {
        /// <summary>Any answer, even an error, shows that the server can be reached.</summary>
        protected override async Task<bool> Check() => !(await WebRequestHelper.Head(url, ProbeTimeout)).Item1.isNetworkError;
    }

    public sealed class Ping(string hostName, byte tries, float tryInterval, float reachableInterval, int key, Action<bool> callback)
        : CheckRoutine(tries, tryInterval, reachableInterval, key, callback)
    {
        /// <summary>
        /// A result of -1 means that no answer came. Any other value counts as reached.
        /// </summary>
        protected override async Task<bool> Check() => await WebRequestHelper.CheckPing(hostName, ProbeTimeout) != -1;
    }

    public sealed class EngineDefault(byte tries, float tryInterval, float reachableInterval, int key, Action<bool> callback)
        : CheckRoutine(tries, tryInterval, reachableInterval, key, callback)
    {
        /// <summary>
        /// OnUpdate starts no probe while the device has no network, so this mostly confirms what
        /// was just seen there, without any traffic.
        /// </summary>
        protected override Task<bool> Check() => Task.FromResult(Reachability.Current.IsReachable);
    }
}

/// <summary>Starts and stops checks that don't depend on each other.</summary>
public static class NetworkChecker
{
    static State state => World.Current.Get<State>();

    public static int AddCheckerWithPing(
        string targetDomain, byte maxTryCount, float tryInterval, float reachableInterval, Action<bool> callback) =>
            Add(key => new CheckRoutine.Ping(targetDomain, maxTryCount, tryInterval, reachableInterval, key, callback));

    public static int AddCheckerWithHttpHead(
        string targetUrl, byte maxTryCount, float tryInterval, float reachableInterval, Action<bool> callback) =>
            Add(key => new CheckRoutine.Head(targetUrl, maxTryCount, tryInterval, reachableInterval, key, callback));

    public static int AddCheckerWithEngineDefault(byte maxTryCount, float tryInterval, float reachableInterval, Action<bool> callback) =>
        Add(key => new CheckRoutine.EngineDefault(maxTryCount, tryInterval, reachableInterval, key, callback));

    static int Add(Func<int, CheckRoutine> make)
    {
        // The key is raised before use, so the first one is 1. The routine needs it already in its
        // constructor, which is why a factory is passed in and not a finished routine.
        var routine = make(++state.NextKey);
        state.RoutineList.Add(routine);
        return routine.key;
    }

    public static void RemoveChecker(int key)
    {
        // An unknown key is ignored, so removing the same checker twice does no harm.
        if (state.RoutineList.Find(r => r.key == key) is not { } routine) return;
        routine.StopUpdateLoop();
        state.RoutineList.Remove(routine);
    }

    sealed class State
    {
        public int NextKey;
        public readonly List<CheckRoutine> RoutineList = [];
    }
}

/// <summary>The check that decides for the whole game whether there's a network.</summary>
public static class GlobalNetworkChecker
{
    /// <summary>
    /// Lies outside the keys that NetworkChecker counts up from 1. The global routine is held
    /// directly and isn't looked up by key.
    /// </summary>
    const int Key = -1;
    static State state => World.Current.Get<State>();

    public static bool IsReachable => state.IsReachable;

    /// <summary>A listener that is added after the first check is called at once with the latest result.</summary>
    public static event Action<bool> OnNetworkStateChanged
    {
        add
        {
            state.Changed += value;
            // IsReceived tells a real "not reachable" from the false that IsReachable holds before
            // any result. Without it, an early listener would get a wrong report.
            if (state.IsReceived) value(state.IsReachable);
        }
        remove => state.Changed -= value;
    }

    public static void SetCheckerWithHttpHead(string targetUrl, byte maxTryCount, float tryInterval, float reachableInterval) =>
        Replace(() => new CheckRoutine.Head(targetUrl, maxTryCount, tryInterval, reachableInterval, Key, NetworkStateChanged));

    public static void SetCheckerWithEngineDefault(byte maxTryCount, float tryInterval, float reachableInterval) =>
        Replace(() => new CheckRoutine.EngineDefault(maxTryCount, tryInterval, reachableInterval, Key, NetworkStateChanged));

    static void Replace(Func<CheckRoutine> make)
    {
        // The old routine stops first, or both would report to the same listeners. The new one
        // starts without a status, so its first result is reported even if it equals the last one.
        state.Routine?.StopUpdateLoop();
        state.Routine = make();
    }

    static void NetworkStateChanged(bool reachable)
    {
        // Stored before the listeners run, so that one which reads IsReachable gets the new value.
        state.IsReachable = reachable;
        state.IsReceived = true;
        state.Changed?.Invoke(reachable);
    }

    sealed class State
    {
        public CheckRoutine? Routine;
        public bool IsReachable, IsReceived;
        public Action<bool>? Changed;
    }
}

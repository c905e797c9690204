/*
 * Lends out scene objects by name and takes them back for reuse. Find gets the pool or sets one up
 * from Templates; GetItem takes a free copy from it or has Make build one, and marks it OCCUPIED.
 * Abandon marks a copy ABANDONED and queues it until CoRecycle, started by Init, makes it
 * PREPARED, while AbandonImmediate does that within the call. The state decides whether a copy may
 * be handed out; the free stack only suggests candidates.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Platform;

namespace Glintmoor.Game.Toolkit;

/// Holds the pools.
public sealed class PoolManager : SingletonComponent<PoolManager>
{
    readonly Dictionary<string, PoolInfo> poolInfos = new(StringComparer.OrdinalIgnoreCase);
    /// <summary>
    /// Holds copies that wait to be freed, and screen elements already freed by AbandonImmediate
    /// that still have to be moved under this object.
    /// </summary>
    readonly Queue<Recycler> prepareQueue = new();

    sealed class PoolInfo(string name, Func<SceneObject> template)
    {
        public readonly string Name = name;
        public readonly Func<SceneObject> Template = template;
        public readonly List<Recycler> PooledObjects = [];
        readonly Stack<Recycler> free = new();

        public void Free(Recycler recycler) => free.Push(recycler);

        /// <summary>
        /// Drops entries that were destroyed or are in use again. A copy returned twice by
        /// AbandonImmediate lies here twice, and once it's handed out the second entry fails the
        /// IsPrepared check.
        /// </summary>
        public Recycler? TakePrepared()
        {
            while (free.TryPop(out var recycler))
                if (recycler.Exists() && recycler.IsPrepared) return recycler;
            return null;
        }
    }

    protected override void Init() => StartRoutine(CoRecycle());

    public bool Contains(string name) => poolInfos.ContainsKey(name);

    PoolInfo? Find(string name)
    {
        if (poolInfos.TryGetValue(name, out var known)) return known;
        if (!Templates.Has(name))
        {
            Debugger.Assert(false, $"{name} is not located");
            return null;
        }
        return poolInfos[name] = new PoolInfo(name, () => Templates.Make(name)!);
    }

    Recycler? Make(PoolInfo pool, string name)
    {
        var made = pool.Template();
        made.Name = name;
        if (made.Get<Recycler>() is not { } recycler)
        {
            Debugger.Assert(false, $"{name} has not 'VoskRecycler'");
            return null;
        }
        recycler.itemName = name;
        pool.PooledObjects.RemoveAll(static r => !r.Exists());
        pool.PooledObjects.Add(recycler);
        return recycler;
    }

    /// <summary>
    /// Gives null if the name has neither pool nor template, or if the new copy has no Recycler.
    /// Without a parent, a copy that is already in the world stays where it is.
    /// </summary>
    public SceneObject? GetItem(string name, SceneObject? parent)
    {
        if (Find(name) is not { } pool) return null;
        var recycler = pool.TakePrepared() ?? Make(pool, name);
        if (recycler == null) return null;
        var obj = recycler.Object;
        // On a screen its new parent decides about place and size.
        if (parent != null && obj.Parent != parent) parent.Add(obj, keepWorldPlace: obj.World != null && obj is not Element);
        else if (obj.World == null) World.Root.Add(obj);
        recycler.Reset();
        recycler.State = RECYCLE_STATE.OCCUPIED;
        return obj;
    }

    public void Abandon(SceneObject obj)
    {
        if (Check(obj) is not { } recycler) return;
        recycler.State = RECYCLE_STATE.ABANDONED;
        prepareQueue.Enqueue(recycler);
        recycler.Release();
    }

    public void AbandonImmediate(SceneObject obj)
    {
        if (Check(obj) is not { } recycler) return;
        recycler.State = RECYCLE_STATE.ABANDONED;
        recycler.Release();
        Prepare(recycler);
        // The copy may be handed out again before the queue is read; CoRecycle then finds it
        // OCCUPIED and leaves it with its new parent.
        if (obj is Element) prepareQueue.Enqueue(recycler);
    }

    /// A free copy waits where it was used last: most are wanted there again.
    void Prepare(Recycler recycler)
    {
        recycler.State = RECYCLE_STATE.PREPARED;
        if (poolInfos.TryGetValue(recycler.itemName, out var pool)) pool.Free(recycler);
    }

    static Recycler? Check(SceneObject obj)
    {
        var recycler = obj.Get<Recycler>();
        if (recycler == null) Debugger.Assert(false, $"{obj.Name} is not 'VoskRecycler' item");
        else if (recycler.itemName.Length == 0) recycler.itemName = obj.Name;
        return recycler;
    }

    /// After the tick's updates whatever was returned becomes free. What lies on a screen comes home, or it would end with it.
    IEnumerator<object?> CoRecycle()
    {
        while (true)
        {
            while (prepareQueue.TryDequeue(out var recycler))
            {
                if (!recycler.Exists())
                {
                    Debugger.LogWarning("There is a null in prepareQueue ! Please check the life cycle of Pool !");
                    continue;
                }
                // Only the first entry of a copy abandoned twice in a tick passes, so it isn't
                // pushed onto the free stack twice.
                if (recycler.State == RECYCLE_STATE.ABANDONED) Prepare(recycler);
                if (recycler.IsPrepared && recycler.Object is Element element && element.Parent != Object) Object.Add(element);
            }
            yield return null;
        }
    }

    public List<SceneObject> GetUsingItems(string? name)
    {
        var targets = name == null ? poolInfos.Values : poolInfos.TryGetValue(name, out var one) ? [one] : Enumerable.Empty<PoolInfo>();
        // A copy given to Abandon still counts as in use until CoRecycle gets to it. The result is
        // a new list, so items can be returned while looping over it.
        return [.. from pool in targets from item in pool.PooledObjects where item.Exists() && !item.IsPrepared select item.Object];
    }

    public int GetPreparedItemCount(string name)
    {
        if (poolInfos.TryGetValue(name, out var pool)) return pool.PooledObjects.Count(r => r.Exists() && r.IsPrepared);
        Debugger.Assert(false);
        return 0;
    }

    public void WarmUpItem(string name, int count)
    {
        if (Find(name) is not { } pool) return;
        // Copies in use count too: with 3 living ones listed and a count of 5, 2 more are made.
        while (pool.PooledObjects.Count < count)
        {
            if (Make(pool, name) is not { } recycler) return;
            recycler.Release();
            Object.Add(recycler.Object);
            pool.Free(recycler);
        }
    }

    public bool RegisterPool(string name, Func<SceneObject> template)
    {
        if (poolInfos.ContainsKey(name))
        {
            Debugger.LogVerbose($"The object {name} is Already registered.");
            return false;
        }
        poolInfos[name] = new PoolInfo(name, () =>
        {
            var made = template();
            // Make refuses a copy without a Recycler, so templates registered here needn't bring
            // one.
            if (made.Get<Recycler>() == null) made.Add(new Recycler());
            return made;
        });
        return true;
    }

    public bool UnregisterPool(string name)
    {
        if (!poolInfos.Remove(name, out var pool))
        {
            Debugger.LogVerbose($"The object {name} is Already unregistered.");
            return false;
        }
        ClearPooledObjects(pool);
        return true;
    }

    static void ClearPooledObjects(PoolInfo pool)
    {
        // Copies in use are destroyed too. The free stack keeps its entries, and TakePrepared
        // skips those that no longer exist.
        foreach (var recycler in pool.PooledObjects)
        {
            if (recycler.Exists()) recycler.Object.Destroy();
            else Debugger.LogVerbose($"Object is already destroyed: {pool.Name}");
        }
        pool.PooledObjects.Clear();
    }

    public void ClearPool()
    {
        foreach (var pool in poolInfos.Values) ClearPooledObjects(pool);
    }

    public void Clear()
    {
        ClearPool();
        // Pools from Templates come back with the next request, but templates given to
        // RegisterPool are dropped and must be registered again.
        poolInfos.Clear();
    }
}

/*
 * Hands out copies of named objects and takes them back for reuse. GetItem finds or opens the
 * pool, takes a copy from its Free list or makes one, and switches it on under its parent. Abandon
 * switches a copy off and queues it, and CoRecycle, started in Init, later returns it to the Free
 * list, which the copy's Recycler knows as its Home. AbandonImmediate returns it without that
 * wait. The recycler's State tells these steps apart, and listeners in SubjectManager hear of
 * copies made, handed out and given back.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Stopwatch = System.Diagnostics.Stopwatch;

namespace Glintmoor.Game.Toolkit;

/// <summary>Does the work behind <see cref="Pool"/>. Free copies of screen elements wait below its object.</summary>
public sealed class PoolManager : SingletonComponent<PoolManager>
{
    // How long `WarmUpByRecordAsync` may work in each frame.
    const int WarmUpMilliseconds = 34;

    /// <summary>
    /// Names are compared without case, so "Coin" and "coin" share one pool.
    /// </summary>
    readonly Dictionary<string, PoolInfo> poolInfos = new(StringComparer.OrdinalIgnoreCase);
    /// <summary>
    /// Copies that wait for CoRecycle: those from Abandon, and the screen elements from
    /// AbandonImmediate.
    /// </summary>
    readonly Queue<Recycler> prepareQueue = new();

    sealed class PoolInfo(string name, Func<SceneObject> template)
    {
        public readonly string Name = name;
        public readonly Func<SceneObject> Template = template;
        /// <summary>
        /// PooledObjects holds copies whether in use or not, for counting and clearing. Free can
        /// still list copies that were destroyed or switched on since, so TakePrepared tests each
        /// entry.
        /// </summary>
        public readonly List<Recycler> PooledObjects = [], Free = [];

        public Recycler? TakePrepared()
        {
            // Going from the end reuses the copy freed last, and RemoveAt doesn't shift the
            // entries still to be checked.
            for (var i = Free.Count - 1; i >= 0; i--)
            {
                var recycler = Free[i];
                // A free copy isn't recyclable while other code has switched it on again. It stays in the list until it's off.
                if (recycler.Exists() && recycler is { State: RECYCLE_STATE.PREPARED, IsRecyclable: false }) continue;
                // This also drops stale entries. A copy given to AbandonImmediate twice is listed
                // twice; if the second entry is reached while the copy is OCCUPIED, it's removed
                // and not returned.
                Free.RemoveAt(i);
                if (recycler.Exists() && recycler.IsPrepared) return recycler;
            }
            return null;
        }
    }

    /// <summary>Each `IPoolEvent` in it is told what happens to the pools' copies.</summary>
    public SubjectManager SubjectManager { get; } = new();
    public IPoolRecorder? Recorder { get; set; }

    /// <summary>Read on first use, so that it doesn't slow down the start.</summary>
    public PoolSetting PoolSetting => field ??= PoolSetting.Instance ?? new();
    internal Pool.ClearFlag clearFlag { get; set; }

    protected override void Init()
    {
        StartRoutine(CoRecycle());
        ApplyRecordMode();
    }

    void ApplyRecordMode()
    {
        if (!Configuration.Get("VoskPoolRecordModeToDevice", false)) return;
        Recorder = Configuration.Get("VoskPoolRecordSimpleMode", false) ? new PoolSimpleRecorder() : new PoolRecorder();
        // The recorder counts only through these events. The cast is needed because IPoolRecorder
        // isn't an event type itself; both recorders implement IPoolEvent too.
        SubjectManager.SubscribeSubjects((ISubjectEvent)Recorder);
    }

    /// <summary>
    /// Opens no pool and doesn't ask Templates, so GetItem can succeed for a name that is unknown
    /// here.
    /// </summary>
    public bool Contains(string name) =>
        poolInfos.ContainsKey(name) || PoolSetting.templates.Contains(name, StringComparer.OrdinalIgnoreCase);

    PoolInfo? Find(string name) => poolInfos.TryGetValue(name, out var known) ? known : Open(name);

    PoolInfo? Open(string name)
    {
        // The plain name wins. With the templatePath "ui", "Coin" becomes "ui/Coin" only if there
        // is no template "Coin".
        var path = Templates.Has(name) || PoolSetting.templatePath.Length == 0 ? name : $"{PoolSetting.templatePath}/{name}";
        if (!Templates.Has(path))
        {
            Debugger.Assert(false, $"{name} is not located");
            return null;
        }
        // Stored under the name that was asked for, so Find needs this search only once. A name
        // that fails isn't stored and is searched again next time.
        return poolInfos[name] = new PoolInfo(name, () => Templates.Make(path)!);
    }

    Recycler? Make(PoolInfo pool, string name, InstantiateReason reason)
    {
        var made = pool.Template();
        made.Name = name;
        if (made.Get<Recycler>() is not { } recycler)
        {
            Debugger.Assert(false, $"{name} has not 'VoskRecycler'");
            return null;
        }
        (recycler.itemName, recycler.Home) = (name, pool.Free);
        // Without this, copies destroyed outside the pool would pile up in the list.
        pool.PooledObjects.RemoveAll(static r => !r.Exists());
        pool.PooledObjects.Add(recycler);
        foreach (var listener in SubjectManager.GetSubject<IPoolEvent>()) listener.OnInstantiate(name, reason);
        return recycler;
    }

    public SceneObject? GetItem(string name, SceneObject? parent)
    {
        if (Find(name) is not { } pool) return null;
        var recycler = pool.TakePrepared() ?? Make(pool, name, InstantiateReason.GetItem);
        if (recycler == null) return null;
        var obj = recycler.Object;
        parent ??= World.Root;
        // Only objects in the world keep their place. On a screen the new parent decides about place and size.
        if (obj.Parent != parent) parent.Add(obj, keepWorldPlace: obj.World != null && obj is not Element);
        // Comes after the move, so that the copy is switched on only under its new parent.
        recycler.Reset();
        recycler.State = RECYCLE_STATE.OCCUPIED;
        foreach (var listener in SubjectManager.GetSubject<IPoolEvent>()) listener.OnGetItem(name);
        return obj;
    }

    /// <summary>Returns null if the copy has no such component, and puts it back into the pool, since the caller can't.</summary>
    public T? GetItem<T>(string name, SceneObject? parent) where T : class
    {
        if (GetItem(name, parent) is not { } obj) return null;
        var found = obj.Get<T>();
        // OnGetItem was already sent for this copy. Abandon sends the matching OnAbandon, which
        // keeps the recorders' counts level.
        if (found == null) Abandon(obj);
        return found;
    }

    /// <summary>Completes at once, since templates are code and needn't be loaded.</summary>
    public Task<SceneObject?> GetItemAsync(string name, SceneObject? parent) => Task.FromResult(GetItem(name, parent));
    public Task<T?> GetItemAsync<T>(string name, SceneObject? parent) where T : class => Task.FromResult(GetItem<T>(name, parent));

    /// <summary>
    /// The copy is switched off at once but joins Free only when CoRecycle runs, so GetItem can't
    /// return it before then. An object that no pool made is accepted if it has a Recycler, but
    /// without a Home it joins no list.
    /// </summary>
    public void Abandon(SceneObject obj)
    {
        if (Check(obj) is not { } recycler) return;
        recycler.State = RECYCLE_STATE.ABANDONED;
        prepareQueue.Enqueue(recycler);
        recycler.Release();
        TellAbandoned(recycler);
    }

    void TellAbandoned(Recycler recycler)
    {
        foreach (var listener in SubjectManager.GetSubject<IPoolEvent>()) listener.OnAbandon(recycler.itemName);
    }

    public void AbandonImmediate(SceneObject obj)
    {
        if (Check(obj) is not { } recycler) return;
        recycler.State = RECYCLE_STATE.ABANDONED;
        recycler.Release();
        Prepare(recycler);
        // The element still has to move below this object. It's already PREPARED, so CoRecycle
        // doesn't add it to Free a second time.
        if (obj is Element) prepareQueue.Enqueue(recycler);
        TellAbandoned(recycler);
    }

    // Marks a copy as free. It keeps its parent, as most copies are used there again.
    void Prepare(Recycler recycler)
    {
        recycler.State = RECYCLE_STATE.PREPARED;
        recycler.Home?.Add(recycler);
    }

    static Recycler? Check(SceneObject obj)
    {
        var recycler = obj.Get<Recycler>();
        if (recycler == null) Debugger.Assert(false, $"{obj.Name} is not 'VoskRecycler' item");
        else if (recycler.itemName.Length == 0) recycler.itemName = obj.Name;
        return recycler;
    }

    // After each tick's updates, copies that were given back become free. Screen elements move below this object,
    // or they would be destroyed with their screen.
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
                if (recycler.State == RECYCLE_STATE.ABANDONED) Prepare(recycler);
                // A copy from AbandonImmediate may have been handed out again by now. It's then
                // OCCUPIED, and moving it would pull it away from its new parent.
                if (recycler.IsPrepared && recycler.Object is Element element && element.Parent != Object) Object.Add(element);
            }
            yield return null;
        }
    }

    /// <summary>
    /// Null means all open pools, and an unknown name gives an empty list. Copies that are
    /// ABANDONED and still queued count as in use.
    /// </summary>
    public List<SceneObject> GetUsingItems(string? name)
    {
        var targets = name == null ? poolInfos.Values : poolInfos.TryGetValue(name, out var one) ? [one] : Enumerable.Empty<PoolInfo>();
        return [.. from pool in targets from item in pool.PooledObjects where item.Exists() && !item.IsPrepared select item.Object];
    }

    public List<SceneObject> GetUsingItems<T>(string? name) where T : class => GetUsingItems(name).FindAll(static o => o.Get<T>() != null);

    public int GetPreparedItemCount(string name)
    {
        if (poolInfos.TryGetValue(name, out var pool)) return pool.PooledObjects.Count(r => r.Exists() && r.IsPrepared);
        Debugger.Assert(false);
        return 0;
    }

    /// <summary>
    /// `count` is a total that includes copies in use: with 3 present and a count of 5, it makes 2.
    /// A copy that can't be made ends the loop, which would otherwise run forever.
    /// </summary>
    public void WarmUpItem(string name, int count)
    {
        if (Find(name) is not { } pool) return;
        while (pool.PooledObjects.Count < count && WarmUpPoolInfo(pool, name)) { }
    }

    bool WarmUpPoolInfo(PoolInfo pool, string name)
    {
        if (Make(pool, name, InstantiateReason.WarmUp) is not { } recycler) return false;
        // A new Recycler starts as PREPARED, so switching its object off is enough to make it
        // ready.
        recycler.Release();
        Object.Add(recycler.Object);
        pool.Free.Add(recycler);
        return true;
    }

    /// <summary>
    /// Makes `count` further copies for each entry, however many the pool already holds.
    /// </summary>
    public async Task WarmUpByRecordAsync(IReadOnlyList<PoolSetting.WarmUpInfo> infos, IProgress<(int Made, int Total)>? progress)
    {
        var (made, total) = (0, infos.Sum(static i => i.count));
        progress?.Report((made, total));
        var frame = Stopwatch.StartNew();
        foreach (var info in infos)
            for (var i = 0; i < info.count; i++)
            {
                if (Find(info.itemName) is { } pool) WarmUpPoolInfo(pool, info.itemName);
                // Failed copies count too, so that the progress still reaches the total.
                progress?.Report((++made, total));
                // The time is checked only after a copy is made, so one slow copy can exceed the
                // limit.
                if (frame.ElapsedMilliseconds < WarmUpMilliseconds) continue;
                await Wait.Tick();
                frame.Restart();
            }
    }

    /// <summary>
    /// Find looks at open pools first, so a registered pool takes precedence over a template of the
    /// same name. Returns false if the name is already open, even if GetItem opened it.
    /// </summary>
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
            // Make rejects objects without a Recycler.
            if (made.Get<Recycler>() == null) made.Add(new Recycler());
            return made;
        });
        return true;
    }

    /// <summary>
    /// Destroys the copies in use as well, and doesn't send OnClearPool.
    /// </summary>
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
        foreach (var recycler in pool.PooledObjects)
        {
            // Until the end of the tick the copy still exists, but mustn't be handed out again.
            recycler.Home = null;
            if (recycler.Exists()) recycler.Object.Destroy();
            else Debugger.LogVerbose($"Object is already destroyed: {pool.Name}");
        }
        pool.PooledObjects.Clear();
        pool.Free.Clear();
    }

    bool MayClear(bool force) => force || clearFlag != Pool.ClearFlag.DontClear;

    /// <summary>
    /// Destroys copies, even those in use, but keeps the pools and their templates, so the next
    /// GetItem makes new ones.
    /// </summary>
    public void ClearPool(bool force)
    {
        if (!MayClear(force)) return;
        foreach (var pool in poolInfos.Values) ClearPooledObjects(pool);
        foreach (var listener in SubjectManager.GetSubject<IPoolEvent>()) listener.OnClearPool();
    }

    /// <summary>
    /// Forgets the pools too. Those from RegisterPool must be registered again, while Open can find
    /// the others by name.
    /// </summary>
    public void Clear(bool force)
    {
        if (!MayClear(force)) return;
        ClearPool(force);
        poolInfos.Clear();
    }
}

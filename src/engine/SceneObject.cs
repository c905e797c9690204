namespace Glintmoor.Engine;

/// <summary>
/// A thing in the world: a name, a place, children, and components that give it life.
/// Until it's added to a world (or to an object in one) it's a plain tree in which nothing has woken.
/// </summary>
public partial class SceneObject : ILife
{
    static int lastId;

    readonly List<SceneObject> children = [];
    readonly List<Component> components = [];
    bool active = true;

    /// <summary>Ids lie two apart, so that id + 1 can name a second tween of the same object.</summary>
    public int Id { get; } = Interlocked.Add(ref lastId, 2);

    public string Name { get; set; } = "";
    public SceneObject? Parent { get; private set; }

    /// <summary>The world that the object was added to; null before that.</summary>
    public World? World { get; private set; }

    public bool IsDestroyed { get; private set; }

    /// <summary>Marks objects that stay when the scene around them ends.</summary>
    public bool Survives { get; set; }

    /// <summary>The object's own switch. <see cref="IsActive"/> also depends on its ancestors.</summary>
    public bool Active
    {
        get => active;
        set
        {
            if (active == value || IsDestroyed) return;
            active = value;
            Parent?.ChildrenChanged();
            Refresh();
        }
    }

    /// <summary>True if the object is in a world, and it and all its ancestors are switched on.</summary>
    public bool IsActive { get; private set; }

    public IReadOnlyList<SceneObject> Children
    {
        get => children;
        init
        {
            foreach (var child in value) Add(child);
        }
    }

    public IReadOnlyList<Component> Components => components;

    public override string ToString() => Name.Length > 0 ? Name : GetType().Name;

    // ---- The tree ----

    /// <summary>Adds a child, keeping its local place, or with keepWorldPlace its place in the world.</summary>
    public void Add(SceneObject child, bool keepWorldPlace = false, int index = -1)
    {
        for (var up = this; up != null; up = up.Parent)
            if (up == child) throw new InvalidOperationException($"{child} can't become a child of its own child {this}.");
        var at = keepWorldPlace ? child.Pose : default;
        if (child.Parent is { } old)
        {
            old.children.Remove(child);
            old.ChildrenChanged();
        }
        child.Parent = this;
        if (index < 0 || index >= children.Count) children.Add(child);
        else children.Insert(index, child);
        child.ParentChanged();
        child.Moved();
        if (keepWorldPlace) child.Pose = at;
        ChildrenChanged();
        if (World != null && child.World != World) child.Join(World);
        child.Refresh();
    }

    /// <summary>Moves the object to another parent, or to the top of the world if `parent` is null.</summary>
    public void SetParent(SceneObject? parent, bool keepWorldPlace = false)
    {
        parent ??= (World ?? World.Current).Root;
        if (parent != Parent) parent.Add(this, keepWorldPlace);
    }

    /// <summary>The object's place among its siblings, which is also their order of drawing.</summary>
    public int SiblingIndex
    {
        get => Parent?.children.IndexOf(this) ?? 0;
        set
        {
            if (Parent is not { } parent) return;
            parent.children.Remove(this);
            parent.children.Insert(Math.Clamp(value, 0, parent.children.Count), this);
            parent.ChildrenChanged();
        }
    }

    public void BringToFront() => SiblingIndex = int.MaxValue;

    /// <summary>Finds a descendant by a path of names, inactive ones too: "Root/Icon".</summary>
    public SceneObject? Find(string path)
    {
        var cut = path.IndexOf('/');
        var name = cut < 0 ? path : path[..cut];
        foreach (var child in children)
            if (child.Name == name && (cut < 0 ? child : child.Find(path[(cut + 1)..])) is { } found)
                return found;
        return null;
    }

    /// <summary>Finds a descendant by name at any depth, inactive ones too.</summary>
    public SceneObject? FindAnywhere(string name)
    {
        foreach (var child in children)
            if ((child.Name == name ? child : child.FindAnywhere(name)) is { } found) return found;
        return null;
    }

    /// <summary>Called when a child was added, removed, moved or switched on or off, so that widgets can arrange their children anew.</summary>
    protected virtual void ChildrenChanged() { }

    /// <summary>Called when the object has another parent, so that widgets can work out their place anew.</summary>
    protected virtual void ParentChanged() { }

    // ---- Components ----

    public T Add<T>(T component) where T : Component
    {
        component.Attach(this);
        components.Add(component);
        if (IsActive) component.Awaken();
        return component;
    }

    public T AddComponent<T>() where T : Component, new() => Add(new T());

    internal void Remove(Component component) => components.Remove(component);

    /// <summary>The object itself if it has that class or interface, or else its first component that has.</summary>
    public T? Get<T>() where T : class
    {
        if (this is T self) return self;
        foreach (var component in components)
            if (component is T found) return found;
        return null;
    }

    public T Require<T>() where T : class =>
        Get<T>() ?? throw new InvalidOperationException($"{this} has no {typeof(T).Name}.");

    /// <summary>The first match in the subtree: the object itself first, then its descendants, depth first.</summary>
    public T? GetInChildren<T>(bool inactiveToo = false) where T : class
    {
        if (!inactiveToo && !active) return null;
        if (Get<T>() is { } own) return own;
        foreach (var child in children)
            if (child.GetInChildren<T>(inactiveToo) is { } found) return found;
        return null;
    }

    public List<T> GetAllInChildren<T>(bool inactiveToo = false) where T : class
    {
        var found = new List<T>();
        Collect(found, inactiveToo);
        return found;
    }

    void Collect<T>(List<T> found, bool inactiveToo) where T : class
    {
        if (!inactiveToo && !active) return;
        if (this is T self) found.Add(self);
        foreach (var component in components)
            if (component is T match) found.Add(match);
        foreach (var child in children) child.Collect(found, inactiveToo);
    }

    public T? GetInParents<T>(bool withSelf = true) where T : class
    {
        for (var up = withSelf ? this : Parent; up != null; up = up.Parent)
            if (up.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>Calls a method by name on every component that has it, with no or one argument. Tells whether any has.</summary>
    public bool Send(string message, object? argument = null) => Message.Send(this, message, argument, false);

    /// <summary>Like `Send`, for this object and all its active descendants.</summary>
    public void Broadcast(string message, object? argument = null) => Message.Send(this, message, argument, true);

    // ---- Life ----

    internal void Join(World world)
    {
        World = world;
        foreach (var child in children) child.Join(world);
        if (Parent == null) Refresh();
    }

    // Activates or deactivates the subtree after a switch has changed. Children wake before their parent.
    void Refresh()
    {
        var on = active && World != null && !IsDestroyed && (Parent?.IsActive ?? this == World.Root);
        if (on == IsActive) return;
        if (on) Activate();
        else Deactivate();
    }

    void Activate()
    {
        IsActive = true;
        for (var i = 0; i < children.Count; i++)
            if (children[i].active && !children[i].IsActive) children[i].Activate();
        for (var i = 0; i < components.Count && IsActive; i++) components[i].Awaken();
        if (IsActive) BecameActive();
    }

    void Deactivate()
    {
        IsActive = false;
        for (var i = 0; i < components.Count; i++) components[i].Rest();
        if (World is { } world) world.Scheduler.EndRoutines(this);
        BecameInactive();
        for (var i = 0; i < children.Count; i++)
            if (children[i].IsActive) children[i].Deactivate();
    }

    protected virtual void BecameActive() { }
    protected virtual void BecameInactive() { }

    /// <summary>Destroys the object after this tick's late updates, before anything is drawn. Until then it goes on as usual.</summary>
    public static void Destroy(SceneObject? obj)
    {
        if (!obj.Exists()) return;
        if (obj.World is { } world) world.Scheduler.DestroyLater(obj);
        else obj.End();
    }

    /// <summary>Destroys the object before this call returns.</summary>
    public static void DestroyNow(SceneObject? obj)
    {
        if (obj.Exists()) obj.End();
    }

    public void Destroy() => Destroy(this);

    void End()
    {
        if (Parent is { } parent)
        {
            parent.children.Remove(this);
            parent.ChildrenChanged();
        }
        Perish();
        Parent = null;
    }

    void Perish()
    {
        if (IsDestroyed) return;
        if (IsActive) Deactivate();
        for (var i = children.Count - 1; i >= 0; i--) children[i].Perish();
        for (var i = components.Count - 1; i >= 0; i--) components[i].Perish();
        IsDestroyed = true;
        if (World is { } world)
        {
            if (HasTweens) world.Scheduler.Tweens.KillTarget(this);
            Removed();
        }
        Ending?.Cancel();
    }

    /// <summary>The object has left its world for good.</summary>
    protected virtual void Removed() { }

    internal bool HasTweens { get; set; }

    /// <summary>True if the object ever was the target of a tween, running or not. If false, there's no need to search for its tweens.</summary>
    public bool HasRunningTweens => HasTweens;

    /// <summary>Ends the flows that this object owns.</summary>
    internal CancellationTokenSource? Ending { get; private set; }
    internal CancellationToken EndToken => (Ending ??= IsDestroyed ? Cancelled() : new CancellationTokenSource()).Token;

    static CancellationTokenSource Cancelled()
    {
        var source = new CancellationTokenSource();
        source.Cancel();
        return source;
    }

    // ---- Routines ----

    /// <summary>Switches the object off as `Active` does, but its routines, and those of all objects below it, don't end: they wait for `Rouse`.</summary>
    public void Sleep()
    {
        World?.Scheduler.Suspend(this, true);
        Active = false;
    }

    public void Rouse()
    {
        Active = true;
        World?.Scheduler.Suspend(this, false);
    }

    /// <summary>Starts a routine; its first step runs inside this call.</summary>
    public Routine? StartRoutine(IEnumerator<object?> steps) => StartRoutine(steps, null);

    internal Routine? StartRoutine(IEnumerator<object?> steps, Component? owner)
    {
        if (IsActive) return World!.Scheduler.Start(steps, this, owner);
        Log.Error($"A routine can't start on the inactive object '{this}'.");
        return null;
    }
}

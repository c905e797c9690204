namespace Glintmoor.Engine;

/// <summary>The running tweens of a world, stepped in the order of their start.</summary>
public sealed class Tweens
{
    readonly List<Tween> running = [];

    public static Tweens Current => World.Current.Scheduler.Tweens;

    public int Count => running.Count;

    internal T Start<T>(T tween, object? target = null) where T : Tween
    {
        tween.StartTick = World.Current.Clock.Ticks;
        if (target != null) tween.SetTarget(target);
        running.Add(tween);
        return tween;
    }

    /// <summary>A sequence takes over the tween.</summary>
    internal void Release(Tween tween) => running.Remove(tween);

    internal void Tick()
    {
        if (running.Count == 0) return;
        var tick = World.Current.Clock.Ticks;
        var ended = false;
        for (var i = 0; i < running.Count; i++)
        {
            var tween = running[i];
            if (tween.IsActive)
                try { tween.Advance(tick); }
                catch (Exception e)
                {
                    Log.Exception(e);
                    tween.Kill();
                }
            ended |= !tween.IsActive;
        }
        if (ended) running.RemoveAll(static t => !t.IsActive);
    }

    // ---- By id or target ----

    public bool IsRunning(int id) => Any(t => t.Id == id);
    public bool IsRunning(string id) => Any(t => t.NameId == id);
    public bool IsRunningOn(object target) => Any(t => t.Target == target);

    public void Kill(int id) => Each(t => t.Id == id, static t => t.Kill());
    public void Kill(string id) => Each(t => t.NameId == id, static t => t.Kill());

    /// <summary>Kills all tweens of a target. Allocates nothing, since lists call it for each row that scrolls out of view.</summary>
    public void KillTarget(object target)
    {
        var count = running.Count;
        for (var i = 0; i < count && i < running.Count; i++)
            if (running[i] is { IsActive: true } tween && (tween.Target == target || tween.Target is Component c && c.Object == target))
                tween.Kill();
    }

    public void Complete(int id, bool callbacks = true) => Each(t => t.Id == id, t => t.Complete(callbacks));
    public void Complete(string id, bool callbacks = true) => Each(t => t.NameId == id, t => t.Complete(callbacks));
    public void CompleteTarget(object target, bool callbacks = true) => Each(t => t.Target == target, t => t.Complete(callbacks));

    internal void KillAll() => Each(static _ => true, static t => t.Kill());

    bool Any(Func<Tween, bool> match)
    {
        foreach (var tween in running)
            if (tween.IsActive && match(tween)) return true;
        return false;
    }

    // Callbacks may start further tweens: only those that run now are meant.
    void Each(Func<Tween, bool> match, Action<Tween> act)
    {
        var count = running.Count;
        for (var i = 0; i < count && i < running.Count; i++)
            if (running[i] is { IsActive: true } tween && match(tween)) act(tween);
    }
}

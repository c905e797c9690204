using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// Copies of templates, handed out by name and taken back.
public static class Pool
{
    static PoolManager manager => PoolManager.Instance;

    public static bool Contains(string name) => manager.Contains(name);
    public static SceneObject? GetItem(string name, SceneObject? parent = null) => manager.GetItem(name, parent);
    public static T? GetItem<T>(string name, SceneObject? parent = null) where T : class => manager.GetItem(name, parent)?.Get<T>();

    /// Free again after this tick's updates, never within the call that returned it.
    public static void Abandon(SceneObject obj) => manager.Abandon(obj);
    public static void AbandonImmediate(SceneObject obj) => manager.AbandonImmediate(obj);

    /// Copies that aren't free, of one pool or of all.
    public static List<SceneObject> GetUsingItems(string? name = null) => manager.GetUsingItems(name);
    public static List<SceneObject> GetUsingItems<T>(string? name = null) where T : class => manager.GetUsingItems(name).FindAll(o => o.Get<T>() != null);
    public static bool IsOccupied(SceneObject obj) => obj.Get<Recycler>()?.State == RECYCLE_STATE.OCCUPIED;
    public static int GetPreparedItemCount(string name) => manager.GetPreparedItemCount(name);

    /// Tops the pool up to so many copies.
    public static void WarmUpItem(string name, int count) => manager.WarmUpItem(name, count);
    public static bool RegisterPool(string name, Func<SceneObject> template) => manager.RegisterPool(name, template);
    public static bool UnregisterPool(string name) => manager.UnregisterPool(name);

    /// Destroys every copy and keeps the templates.
    public static void ClearPool() => manager.ClearPool();
    public static void Clear() => manager.Clear();
}

using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>Copies of templates, handed out by name and taken back.</summary>
public static class Pool
{
    public enum ClearFlag { None, DontClear }

    static PoolManager manager => PoolManager.Instance;

    /// <summary>With `DontClear`, `Clear` and `ClearPool` only work if they are called with `force`.</summary>
    public static ClearFlag clearFlag { get => manager.clearFlag; set => manager.clearFlag = value; }

    public static bool Contains(string name) => manager.Contains(name);
    public static SceneObject? GetItem(string name, SceneObject? parent = null) => manager.GetItem(name, parent);
    public static T? GetItem<T>(string name, SceneObject? parent = null) where T : class => manager.GetItem<T>(name, parent);
    public static Task<SceneObject?> GetItemAsync(string name, SceneObject? parent = null) => manager.GetItemAsync(name, parent);
    public static Task<T?> GetItemAsync<T>(string name, SceneObject? parent = null) where T : class =>
        manager.GetItemAsync<T>(name, parent);

    /// <summary>Gives an object back. It's free for reuse after this tick's updates, not at once.</summary>
    public static void Abandon(SceneObject obj) => manager.Abandon(obj);
    public static void AbandonImmediate(SceneObject obj) => manager.AbandonImmediate(obj);

    /// <summary>Copies that aren't free, of one pool or of all.</summary>
    public static List<SceneObject> GetUsingItems(string? name = null) => manager.GetUsingItems(name);
    public static List<SceneObject> GetUsingItems<T>(string? name = null) where T : class => manager.GetUsingItems<T>(name);
    public static bool IsOccupied(SceneObject obj) => obj.Get<Recycler>()?.State == RECYCLE_STATE.OCCUPIED;
    public static int GetPreparedItemCount(string name) => manager.GetPreparedItemCount(name);

    /// <summary>Makes copies until the pool has `count` of them.</summary>
    public static void WarmUpItem(string name, int count) => manager.WarmUpItem(name, count);

    /// <summary>Makes copies ahead of need, some in each frame, and reports how many of them are ready.</summary>
    public static Task WarmUpByRecordAsync(
        IReadOnlyList<PoolSetting.WarmUpInfo> infos, IProgress<(int Made, int Total)>? progress = null) =>
        manager.WarmUpByRecordAsync(infos, progress);
    public static List<PoolSetting.WarmUpInfo> GetWarmUpInfosFromSetting() => manager.PoolSetting.warmUpInfos;
    public static void SetWarmUpInfosEditorOnly(List<PoolSetting.WarmUpInfo> warmUpInfos) => manager.PoolSetting.warmUpInfos = warmUpInfos;
    public static IPoolRecorder? GetRecorder() => manager.Recorder;

    public static bool RegisterPool(string name, Func<SceneObject> template) => manager.RegisterPool(name, template);
    public static bool UnregisterPool(string name) => manager.UnregisterPool(name);

    /// <summary>Destroys every copy and keeps the templates.</summary>
    public static void ClearPool(bool force = false) => manager.ClearPool(force);
    public static void Clear(bool force = false) => manager.Clear(force);
}

/// <summary>The same as `Pool`, by the name that older code uses.</summary>
public static class VoskPool
{
    public static bool Contains(string itemName) => Pool.Contains(itemName);
    public static void WarmUpItem(string itemName, int count) => Pool.WarmUpItem(itemName, count);
    public static SceneObject? GetItem(string itemName, SceneObject? parent = null) => Pool.GetItem(itemName, parent);
    public static T? GetItem<T>(string itemName, SceneObject? parent = null) where T : class => Pool.GetItem<T>(itemName, parent);
    public static List<SceneObject> GetUsingItems(string? itemName = null) => Pool.GetUsingItems(itemName);
    public static List<SceneObject> GetUsingItems<T>(string? itemName = null) where T : class => Pool.GetUsingItems<T>(itemName);
    public static void Abandon(SceneObject item) => Pool.Abandon(item);
    public static void Clear() => Pool.Clear();
}

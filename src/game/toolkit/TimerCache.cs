using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>Keeps a value that takes time to get, and fetches it again when it's read after `expireTime`. Readers at the same time share one fetch.</summary>
public sealed class TimerCache<T>(TimeSpan expireTime, Func<Task<T?>> getData, Func<T?>? fallback = null) where T : class
{
    DateTime updatedTime;

    public event Action<T>? OnUpdateCache;

    /// <summary>The value fetched last, even if it's too old; null before the first one.</summary>
    public T? CachedData { get; private set; }

    /// <summary>False while the value is being fetched.</summary>
    public bool IsReady { get; private set; } = true;
    public bool IsReservedUpdate { get; private set; }

    // In UTC: by local time, the hour that comes twice in autumn would keep an old value for an hour longer.
    static DateTime Now => World.Current.Clock.Now.UtcDateTime;

    public bool IsNeedUpdate => CachedData == null || Now - updatedTime > expireTime;
    public bool IsWillUpdate => IsNeedUpdate || IsReservedUpdate;

    public async Task<T?> GetDataAsync()
    {
        await UpdateCacheIfNeed();
        return CachedData;
    }

    public Task UpdateCacheIfNeed()
    {
        if (IsWillUpdate) Update();
        return Wait.Until(() => IsReady);
    }

    public void Update() => Flow.Run(UpdateAsync);

    async Task UpdateAsync()
    {
        if (!IsReady) return;
        (IsReservedUpdate, IsReady) = (false, false);
        try
        {
            if (await getData() is { } value || (value = fallback?.Invoke()) != null) Keep(value);
        }
        finally { IsReady = true; }
    }

    void Keep(T value)
    {
        CachedData = value;
        OnUpdateCache?.Invoke(value);
        updatedTime = Now;
    }

    /// <summary>Stores a value that came another way, unless one is being fetched.</summary>
    public void ForceUpdate(T? value)
    {
        if (!IsReady) return;
        (IsReady, IsReservedUpdate) = (false, false);
        try
        {
            if (value != null) Keep(value);
        }
        finally { IsReady = true; }
    }

    /// <summary>Makes the next read fetch the value again, even if it isn't too old yet. A fetch that already runs doesn't count.</summary>
    public void ReserveUpdate() => IsReservedUpdate = true;
}

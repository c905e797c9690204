using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// A value that somebody else knows, fetched anew when it's read and too old. However many ask at once, it's fetched once.
public sealed class TimerCache<T>(TimeSpan expireTime, Func<Task<T?>> getData, Func<T?>? fallback = null) where T : class
{
    DateTime updatedTime;

    public event Action<T>? OnUpdateCache;

    /// The value held, old or not.
    public T? CachedData { get; private set; }

    /// Nobody is fetching it right now.
    public bool IsReady { get; private set; } = true;
    public bool IsReservedUpdate { get; private set; }

    /// In UTC: an hour that comes twice would keep it for an hour.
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

    /// Takes a value that came another way.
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

    /// The next reader gets it fresh, also when somebody is fetching it right now.
    public void ReserveUpdate() => IsReservedUpdate = true;
}

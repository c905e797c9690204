using Glintmoor.Engine;

namespace Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;

/// What a service has told, asked for anew when it's read and too old. Whoever reads meanwhile waits for the same answer.
/// An update that is reserved while one runs comes after it.
public sealed class TimerCache<T>(TimeSpan expireTime, Func<Task<T?>> getData) where T : class
{
    DateTime updatedTime;
    bool isReservedUpdate;

    public event Action<T>? OnUpdateCache;

    public T? CachedData { get; private set; }
    public bool IsReady { get; private set; } = true;

    /// In UTC: an hour that comes twice would keep it for an hour.
    static DateTime Now => World.Current.Clock.Now.UtcDateTime;

    public bool IsWillUpdate => isReservedUpdate || CachedData == null || Now - updatedTime > expireTime;

    public void ReserveUpdate() => isReservedUpdate = true;

    public async Task<T?> GetDataAsync()
    {
        await UpdateCacheIfNeed();
        return CachedData;
    }

    public Task UpdateCacheIfNeed()
    {
        if (IsWillUpdate) Update();
        return IsReady ? Task.CompletedTask : Wait.Until(() => IsReady);
    }

    public void Update() => Flow.Run(UpdateAsync);

    async Task UpdateAsync()
    {
        if (!IsReady) return;
        (IsReady, isReservedUpdate) = (false, false);
        try
        {
            if (await getData() is not { } value) return;
            CachedData = value;
            updatedTime = Now;
            OnUpdateCache?.Invoke(value);
        }
        finally { IsReady = true; }
    }
}

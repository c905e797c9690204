using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// A database whose work happens in order on a thread of its own, so that no frame waits for it.
/// <param name="path">None: it lives in memory</param>
/// <param name="name">as the log calls it</param>
/// <param name="isPrecious">Every change waits for the disk itself</param>
public sealed class DocumentFile(string? path, string name, bool isPrecious = true) : IDisposable
{
    readonly TaskFactory worker = new(
        CancellationToken.None,
        TaskCreationOptions.HideScheduler,
        TaskContinuationOptions.None,
        new ConcurrentExclusiveSchedulerPair().ExclusiveScheduler);
    readonly bool isWaitedFor = World.CurrentOrNone is { HasMachine: false };
    readonly Database database = new(path, isPrecious);
    volatile bool isDisposed;
    bool isRenewed;

    public bool IsDisposed => isDisposed;

    /// Nothing in here is a reason to keep the player waiting: where the disk refuses, or all is
    /// closed already, a step finds nothing and leaves nothing.
    public Task<T> Do<T>(Func<Database, T> step)
    {
        var done = worker.StartNew(() =>
        {
            try { return Try(step); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException or ObjectDisposedException)
            {
                using var nowhere = new Database(null);
                return nowhere.Do(() => step(nowhere));
            }
        });
        if (isWaitedFor) Task.WaitAny(done);
        return done;
    }

    /// Damage may show long after the start. Then the file begins anew, once.
    T Try<T>(Func<Database, T> step)
    {
        try { return database.Do(() => step(database)); }
        catch (DamagedException e) when (!isRenewed && !isDisposed)
        {
            isRenewed = true;
            Log.Warning($"{name} can't be used and starts anew: {e.Message}");
            database.PutAside();
            return database.Do(() => step(database));
        }
    }

    /// What was handed in so far is still written.
    public void Dispose()
    {
        if (isDisposed) return;
        isDisposed = true;
        worker.StartNew(() => database.Dispose()).Wait(TimeSpan.FromSeconds(2));
    }
}

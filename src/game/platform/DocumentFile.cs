using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>A database whose work happens in order on a thread of its own, so that no frame waits for it.</summary>
/// <param name="path">null for a database in memory</param>
/// <param name="name">its name in the log</param>
/// <param name="isPrecious">whether every change waits until the disk has written it</param>
public sealed class DocumentFile(string? path, string name, bool isPrecious = true) : IDisposable
{
    readonly TaskFactory worker = new(
        CancellationToken.None,
        TaskCreationOptions.HideScheduler,
        TaskContinuationOptions.None,
        new ConcurrentExclusiveSchedulerPair().ExclusiveScheduler);
    // Without a machine, as in tests, the caller waits for each step, so that every run is the same.
    readonly bool isWaitedFor = World.CurrentOrNone is { HasMachine: false };
    readonly Database database = new(path, isPrecious);
    volatile bool isDisposed;
    bool isRenewed;

    public bool IsDisposed => isDisposed;

    /// <summary>
    /// Runs a step on the database's thread. If the disk refuses, or the database is closed, the step gets an empty database that is thrown
    /// away: nothing in here is a reason to keep the player waiting.
    /// </summary>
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

    // Runs a step. If the file turns out to be damaged, even long after the start, a new one replaces it, but only once.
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

    /// <summary>Closes the database once all steps that were started before have run, or after two seconds.</summary>
    public void Dispose()
    {
        if (isDisposed) return;
        isDisposed = true;
        worker.StartNew(() => database.Dispose()).Wait(TimeSpan.FromSeconds(2));
    }
}

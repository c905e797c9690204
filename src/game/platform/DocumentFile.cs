using Glintmoor.Engine;
using LiteDB;

namespace Glintmoor.Game.Platform;

/// An embedded database. All work on it happens in order on a thread of its own, so that no frame waits for it.
/// <param name="path">None: it lives in memory</param>
/// <param name="name">as the log calls it</param>
/// <param name="isPrecious">Every change waits for the disk itself. Without it, the
/// system writes when it likes to, and only a power cut can take something.</param>
public sealed class DocumentFile(string? path, string name, bool isPrecious = true) : IDisposable
{
    // The database starts tasks of its own and waits for them: they must not queue behind it.
    readonly TaskFactory worker = new(
        CancellationToken.None,
        TaskCreationOptions.HideScheduler,
        TaskContinuationOptions.None,
        new ConcurrentExclusiveSchedulerPair().ExclusiveScheduler);
    readonly bool isWaitedFor = World.CurrentOrNone is { HasMachine: false };
    readonly List<Stream> streams = [];
    LiteDatabase? database;
    volatile bool isDisposed, isRenewed;

    public bool IsDisposed => isDisposed;

    /// Damage may show long after the start. Nothing in here is a reason to keep the player waiting: the file begins anew, once.
    public Task<T> Do<T>(Func<LiteDatabase, T> step)
    {
        var done = worker.StartNew(() =>
        {
            try { return step(database ??= Open(path)); }
            catch (Exception e) when (!isRenewed && !isDisposed)
            {
                isRenewed = true;
                Log.Warning($"{name} can't be used and starts anew: {e.Message}");
                return step(database = Open(PutAside() ? path : null));
            }
        });
        if (isWaitedFor) Task.WaitAny(done);
        return done;
    }

    LiteDatabase Open(string? file)
    {
        if (file != null) Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        // Only a plain file is flushed to the disk at each step.
        var opened = file == null ? new LiteDatabase(new MemoryStream())
            : isPrecious ? new LiteDatabase(file)
            : new LiteDatabase(Unhurried(file), null, Unhurried(Journal(file)));
        opened.UtcDate = true;
        return opened;
    }

    static string Journal(string file) => Path.ChangeExtension(file, null) + "-log" + Path.GetExtension(file);

    BufferedStream Unhurried(string file)
    {
        var stream = new BufferedStream(new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.Read));
        streams.Add(stream);
        return stream;
    }

    /// With the journal that lies beside it. Where even that fails, this run goes on in memory.
    bool PutAside()
    {
        try
        {
            Close();
            if (path == null) return false;
            if (File.Exists(path)) File.Move(path, path + ".unreadable", true);
            File.Delete(Journal(path));
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return false; }
    }

    void Close()
    {
        IDisposable?[] open = [database, .. streams];
        foreach (var part in open)
            try { part?.Dispose(); }
            catch (Exception e) { Log.Warning($"{name} didn't close well: {e.Message}"); }
        database = null;
        streams.Clear();
    }

    /// What was handed in so far is still written.
    public void Dispose()
    {
        if (isDisposed) return;
        isDisposed = true;
        worker.StartNew(Close).Wait(TimeSpan.FromSeconds(2));
    }
}

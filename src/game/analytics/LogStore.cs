using Glintmoor.Engine;
using LiteDB;

namespace Glintmoor.Game.Analytics;

public enum LogState
{
    PENDING,

    /// A call is under way.
    SENDING,

    /// The last attempt failed; there will be another.
    FAILURE,
}

/// One event that waits for its upload.
public sealed class LogSchema
{
    [BsonId] public Guid LogSchemaId { get; set; }
    public DateTime TimeStamp { get; set; }
    public string EventName { get; set; } = "";
    public Dictionary<string, string> Log { get; set; } = [];
    public LogState State { get; set; }
    public int TryCount { get; set; }
}

/// The events that wait, on the disk. All work happens in order on a thread of its own, so that no frame waits for it.
public sealed class LogStore : IDisposable
{
    public const string DatabaseCollectionName = "fastlog";

    /// Without a service to send to, old events make room for new ones.
    public const int Most = 5000;
    const int CheckEvery = 200;

    // The database starts tasks of its own and waits for them: they must not queue behind it.
    readonly TaskFactory worker = new(CancellationToken.None, TaskCreationOptions.HideScheduler, TaskContinuationOptions.None, new ConcurrentExclusiveSchedulerPair().ExclusiveScheduler);
    readonly string? path;
    LiteDatabase? database;
    ILiteCollection<LogSchema>? logs;
    int inserted;
    volatile bool isDisposed, isRenewed;

    public LogStore(string? path) => this.path = path;

    public bool IsDisposed => isDisposed;

    public Task Do(Action<ILiteCollection<LogSchema>> step) => Do(logs =>
    {
        step(logs);
        return true;
    });

    /// Damage may show long after the start. Events are no reason to keep the player waiting: the queue begins anew, once.
    public Task<T> Do<T>(Func<ILiteCollection<LogSchema>, T> step) => worker.StartNew(() =>
    {
        try { return step(logs ??= Open(path)); }
        catch (Exception e) when (!isRenewed && !isDisposed)
        {
            isRenewed = true;
            Log.Warning($"The queue of events can't be used and starts anew: {e.Message}");
            return step(logs = Open(PutAside() ? path : null));
        }
    });

    public void Insert(LogSchema record) => Do(logs =>
    {
        logs.Insert(record);
        if (++inserted % CheckEvery == 0 && logs.Count() is var count && count > Most) DropOldest(logs, count - Most);
    });

    static void DropOldest(ILiteCollection<LogSchema> logs, int count)
    {
        foreach (var id in logs.Query().OrderBy(l => l.TimeStamp).Limit(count).ToArray().Select(l => l.LogSchemaId)) logs.Delete(id);
    }

    ILiteCollection<LogSchema> Open(string? file)
    {
        if (file != null) Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        database = file == null ? new LiteDatabase(new MemoryStream()) : new LiteDatabase(file);
        database.UtcDate = true;
        var opened = database.GetCollection<LogSchema>(DatabaseCollectionName);
        opened.EnsureIndex(l => l.TimeStamp);
        opened.EnsureIndex(l => l.State);
        opened.EnsureIndex(l => l.TryCount);
        return opened;
    }

    /// With the journal that lies beside it. Where even that fails, the events of this run live in memory.
    bool PutAside()
    {
        try
        {
            Close();
            if (path == null) return false;
            if (File.Exists(path)) File.Move(path, path + ".unreadable", true);
            File.Delete(Path.ChangeExtension(path, null) + "-log" + Path.GetExtension(path));
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return false; }
    }

    void Close()
    {
        try { database?.Dispose(); }
        catch (Exception e) { Log.Warning($"The queue of events didn't close well: {e.Message}"); }
    }

    /// What was handed in so far is still written.
    public void Dispose()
    {
        if (isDisposed) return;
        isDisposed = true;
        worker.StartNew(Close).Wait(TimeSpan.FromSeconds(2));
    }
}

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
    volatile bool isDisposed;

    public LogStore(string? path) => this.path = path;

    public bool IsDisposed => isDisposed;

    public Task Do(Action<ILiteCollection<LogSchema>> step) => Do(logs =>
    {
        step(logs);
        return true;
    });

    public Task<T> Do<T>(Func<ILiteCollection<LogSchema>, T> step) => worker.StartNew(() => step(logs ??= Open()));

    public void Insert(LogSchema record) => Do(logs =>
    {
        logs.Insert(record);
        if (++inserted % CheckEvery == 0 && logs.Count() is var count && count > Most) DropOldest(logs, count - Most);
    });

    static void DropOldest(ILiteCollection<LogSchema> logs, int count)
    {
        foreach (var id in logs.Query().OrderBy(l => l.TimeStamp).Limit(count).ToArray().Select(l => l.LogSchemaId)) logs.Delete(id);
    }

    ILiteCollection<LogSchema> Open()
    {
        try { database = OpenFile(); }
        catch (Exception e) when (path != null && e is LiteException or IOException or InvalidOperationException or InvalidCastException)
        {
            // Events are no reason to keep the player waiting: a damaged file is put aside.
            Log.Warning($"The queue of events can't be read and starts anew: {e.Message}");
            File.Move(path!, path + ".unreadable", true);
            database = OpenFile();
        }
        database.UtcDate = true;
        var opened = database.GetCollection<LogSchema>(DatabaseCollectionName);
        opened.EnsureIndex(l => l.TimeStamp);
        opened.EnsureIndex(l => l.State);
        opened.EnsureIndex(l => l.TryCount);
        return opened;
    }

    LiteDatabase OpenFile()
    {
        if (path == null) return new LiteDatabase(new MemoryStream());
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        return new LiteDatabase(path);
    }

    /// What was handed in so far is still written.
    public void Dispose()
    {
        if (isDisposed) return;
        isDisposed = true;
        worker.StartNew(() => database?.Dispose()).Wait(TimeSpan.FromSeconds(2));
    }
}

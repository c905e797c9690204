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

/// The events that wait, on the disk.
public sealed class LogStore(string? path) : IDisposable
{
    public const string DatabaseCollectionName = "fastlog";

    /// Without a service to send to, old events make room for new ones.
    public const int Most = 5000;
    const int CheckEvery = 200;

    readonly DocumentFile file = new(path, "The queue of events", isPrecious: false);
    LiteDatabase? opened;
    ILiteCollection<LogSchema> logs = null!;
    int inserted;

    public bool IsDisposed => file.IsDisposed;

    public Task Do(Action<ILiteCollection<LogSchema>> step) => Do(logs =>
    {
        step(logs);
        return true;
    });

    public Task<T> Do<T>(Func<ILiteCollection<LogSchema>, T> step) => file.Do(database =>
    {
        if (database != opened) logs = Prepare(database);
        opened = database;
        return step(logs);
    });

    static ILiteCollection<LogSchema> Prepare(LiteDatabase database)
    {
        var logs = database.GetCollection<LogSchema>(DatabaseCollectionName);
        logs.EnsureIndex(l => l.TimeStamp);
        logs.EnsureIndex(l => l.State);
        logs.EnsureIndex(l => l.TryCount);
        return logs;
    }

    public void Insert(LogSchema record) => Do(logs =>
    {
        logs.Insert(record);
        if (inserted++ % CheckEvery == 0 && logs.Count() is var count && count > Most) DropOldest(logs, count - Most);
    });

    static void DropOldest(ILiteCollection<LogSchema> logs, int count)
    {
        foreach (var id in logs.Query().OrderBy(l => l.TimeStamp).Limit(count).ToArray().Select(l => l.LogSchemaId)) logs.Delete(id);
    }

    public void Dispose() => file.Dispose();
}

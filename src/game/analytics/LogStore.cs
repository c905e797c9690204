using Glintmoor.Engine;

namespace Glintmoor.Game.Analytics;

public enum LogState
{
    PENDING,

    /// <summary>The event is being uploaded.</summary>
    SENDING,

    /// <summary>The last attempt failed; there will be another.</summary>
    FAILURE,
}

/// <summary>One event that waits for its upload.</summary>
public sealed class LogSchema
{
    public Guid LogSchemaId { get; set; }
    public DateTime TimeStamp { get; set; }
    public string EventName { get; set; } = "";
    public Dictionary<string, string> Log { get; set; } = [];
    public LogState State { get; set; }
    public int TryCount { get; set; }
}

/// <summary>Keeps the events that wait for their upload on the disk.</summary>
public sealed class LogStore(string? path) : IDisposable
{
    public const string DatabaseCollectionName = "fastlog";

    /// <summary>Without a service to send to, old events make room for new ones.</summary>
    public const int Most = 5000;
    const int CheckEvery = 200;

    readonly DocumentFile file = new(path, "The queue of events", isPrecious: false);
    int inserted;

    public bool IsDisposed => file.IsDisposed;

    public Task Do(Action<Table<LogSchema>> step) => Do(logs =>
    {
        step(logs);
        return true;
    });

    public Task<T> Do<T>(Func<Table<LogSchema>, T> step) => file.Do(database => step(database.Table<LogSchema>(DatabaseCollectionName)));

    public void Insert(LogSchema record) => Do(logs =>
    {
        logs.Insert(record);
        if (inserted++ % CheckEvery > 0 || logs.Count <= Most) return;
        foreach (var old in logs.FindAll().OrderByDescending(static l => l.TimeStamp).Skip(Most)) logs.Delete(old.LogSchemaId);
    });

    public void Dispose() => file.Dispose();
}

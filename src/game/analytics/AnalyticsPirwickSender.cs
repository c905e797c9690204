/*
 * Stores each event as a record in a LogStore and lets a FastlogDispatcher upload it. The
 * dispatcher comes into being only when an event finds an address set and the network reachable;
 * until then records are just stored. Session events don't wait for a round once it exists:
 * they're inserted and then sent at once. Interval and RequestCountAtOnce may be set before or
 * after the dispatcher exists.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Analytics;

/// <summary>Sends events to the company's own log. Each is stored first, then uploaded in rounds. If no address is set, events are only stored.</summary>
[SendInterface(typeof(IAnalyticsSender))]
public sealed class AnalyticsPirwickSender : IAnalyticsRequestableSender, IAnalyticsSender, IDisposable
{
    readonly Dictionary<string, string> userProperties = [];
    readonly LogStore database;
    readonly FastlogDataBuilder dataBuilder;
    FastlogDispatcher? dispatcher;
    /// <summary>
    /// Kept here so that values set before the dispatcher exists reach its constructor.
    /// </summary>
    int interval = 1000, requestCountAtOnce = 10;

    public AnalyticsPirwickSender()
    {
        LogDatabasePath = World.Current.Options.DataFolder is { } folder ? Path.Combine(folder, "analyticspirwicksender.db") : null;
        database = new LogStore(LogDatabasePath);
        dataBuilder = new FastlogDataBuilder(userProperties);
        // The manager's Dispose leads to the same method, so it may run more than once, and what
        // it disposes must bear that.
        ApplicationEvents.Current.Flushing += Dispose;
    }

    public string? LogDatabasePath { get; }
    public ANALYTICS_TYPE AnalyticsType => ANALYTICS_TYPE.PIRWICK;

    public int Interval
    {
        set
        {
            interval = value;
            if (dispatcher != null) dispatcher.Interval = value;
        }
    }

    public int RequestCountAtOnce
    {
        set
        {
            requestCountAtOnce = value;
            if (dispatcher != null) dispatcher.RequestCountAtOnce = value;
        }
    }

    public EventParameters MakeParamsFromValues(object?[] values) => EventParameters.CreateDictFromValues(values);

    public string GetUserProperty(string key)
    {
        if (userProperties.TryGetValue(key, out var value)) return value;
        Debugger.Warning($"AnalyticsPirwickSender.GetUserProperty::{key} is empty");
        return "";
    }

    public void SetUserProperty(string key, string value)
    {
        Debugger.Assert(!string.IsNullOrEmpty(key), "AnalyticsPirwickSender.SetUserProperty key is null or empty");
        if (string.IsNullOrEmpty(key)) return;
        Debugger.Assert(value != null, "AnalyticsPirwickSender.SetUserProperty value is null");
        // Null is stored as an empty string, so GetUserProperty finds it and gives no warning.
        userProperties[key] = value ?? "";
    }

    public void SendLog(string eventName, EventParameters eventParameters)
    {
        Debugger.Assert(!string.IsNullOrEmpty(eventName), "AnalyticsPirwickSender.SendLog eventName is null or empty");
        if (!string.IsNullOrEmpty(eventName)) DispatchLog(eventName, eventParameters.ToStringDictionary());
    }

    void DispatchLog(string eventName, Dictionary<string, string> ps)
    {
        var record = dataBuilder.CreatePirwickLogSavingData(eventName, ps);
        // Tried again with each event until a dispatcher exists, which is then kept.
        if (dispatcher == null && FastlogDispatcher.PirwickLogUrl is { } url && Reachability.Current.IsReachable)
        {
            Debugger.Verbose("AnalyticsPirwickSender.QueueLog::dispatcher initialized - start to dispatching");
            dispatcher = new FastlogDispatcher(url, database, dataBuilder, interval, requestCountAtOnce);
        }
        // The manager logs this event on a pause or at the end, when there may be no later round.
        var isUrgent = dispatcher != null && eventName == Constants.SESSION_EVENT;
        // Set before Insert, so that the stored record is marked as under way from the start.
        if (isUrgent) record.State = LogState.SENDING;
        database.Insert(record);
        Debugger.Verbose(
            $"AnalyticsPirwickSender.QueueLog::LogData -{eventName} [{record.TimeStamp}] {record.LogSchemaId}| {record.Log.Count} params");
        if (isUrgent) dispatcher!.SendLogImmediately(record);
    }

    public void Dispose()
    {
        // The dispatcher goes first, as it was given both the builder and the database.
        dispatcher?.Dispose();
        dataBuilder.Dispose();
        database.Dispose();
    }
}

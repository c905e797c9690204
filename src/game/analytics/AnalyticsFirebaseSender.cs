/*
 * Takes events in the common `IAnalyticsSender` form and hands them to the analytics service, the
 * attribution service or the game's log. The first two must cope with events that come before
 * their service has started: one leaves the waiting to `FirebaseInitializer`, the other keeps its
 * own list in memory. User properties go straight to the analytics service, while the other two
 * senders keep them and add them to each event.
 */
using Glintmoor.Device;

namespace Glintmoor.Game.Analytics;

/// <summary>Hands events to the analytics service once it has started.</summary>
[SendInterface(typeof(IAnalyticsSender))]
public sealed class AnalyticsFirebaseSender : IAnalyticsSender, IApplicationEventListener
{
    const int LongestText = 100;

    public AnalyticsFirebaseSender() => ApplicationEventHelper.AddListener(this);

    public ANALYTICS_TYPE AnalyticsType => ANALYTICS_TYPE.FIREBASE;
    public int callbackOrder => 32;

    public string GetUserProperty(string key)
    {
        Debugger.Verbose("AnalyticsFirebaseSender.GetUserProperty::Firebase Analytics does not support GetUserProperty");
        return "";
    }

    public void SetUserProperty(string key, string value)
    {
        Debugger.Verbose($"AnalyticsFirebaseSender.SetUserProperty::key: {key}, value: {value}");
        FirebaseInitializer.SetUserPropertyWithInitSafety(key, value);
    }

    public EventParameters MakeParamsFromValues(object?[] values) => EventParameters.CreateDictFromValues(values);

    public void SendLog(string eventName, EventParameters eventParameters)
    {
        // Converts the values now rather than in the delayed call, so the event keeps what it held
        // when it was logged.
        KeyValuePair<string, object>[] data =
            [.. eventParameters.dict.Select(p => KeyValuePair.Create(p.Key, Convert(eventName, p.Key, p.Value)))];
        FirebaseInitializer.InvokeWithInitSafety(() =>
        {
            Debugger.Verbose($"AnalyticsFirebaseSender.SendLog::eventName: {eventName}, {data.Length} values");
            OutsideServices.Current.Analytics.LogEvent(eventName, data);
        });
    }

    /// <summary>
    /// Doubles stay numbers; all else becomes text, so the int 7 is sent as "7" and null as "".
    /// Strings of up to 100 characters pass unchanged, longer ones are shortened.
    /// </summary>
    static object Convert(string eventName, string key, object? value)
    {
        if (value is double number) return number;
        if (value is not string text) return value?.ToString() ?? "";
        if (text.Length <= LongestText) return text;
        Debugger.Assert(false, $"String parameter values can be up to {LongestText} characters long.: ({eventName}, {key}, {text[..10]})");
        return AnalyticsUtils.TruncateText(text, LongestText, "___");
    }

    public void OnFocus(bool focused) { }
    public void OnPause(bool paused) { }

    public void OnQuit()
    {
        // Releases only what was started, since the game may end before the service is ready.
        if (FirebaseInitializer.CheckAndFixedFirebase) FirebaseInitializer.Release();
    }
}

/// <summary>Hands events to the attribution service. Events from before its start are sent together with the first one after it.</summary>
[SendInterface(typeof(IAnalyticsSender))]
public sealed class AnalyticsAppsflyerSender : IAnalyticsSender
{
    readonly Dictionary<string, string> userProperty = [];
    /// <summary>
    /// Sends that wait for the attribution service, oldest first.
    /// </summary>
    readonly List<Action> BeforeSendLog = [];

    public ANALYTICS_TYPE AnalyticsType => ANALYTICS_TYPE.APPSFLYER;
    public string GetUserProperty(string key) => userProperty.GetValueOrDefault(key, "");
    public void SetUserProperty(string key, string value) => userProperty[key] = value;
    public EventParameters MakeParamsFromValues(object?[] values) => EventParameters.CreateDictFromValues(values);

    public void SendLog(string eventName, EventParameters eventParameters)
    {
        // Adds the properties at the time of the event, so an event that has to wait doesn't pick
        // up later changes.
        eventParameters.AddUserProperties(userProperty);
        SendLogInternal(eventName, eventParameters.ToStringDictionary());
    }

    void SendLogInternal(string eventName, Dictionary<string, string> data)
    {
        // Even when the service is ready, the event joins the list first. With two waiting, the
        // third is sent after them and the order holds.
        BeforeSendLog.Add(() =>
        {
            OutsideServices.Current.Attribution.LogEvent(eventName, data);
            Debugger.Verbose($"AnalyticsAppsflyerSender.SendLogInternal::eventName:{eventName}, {data.Count} values");
        });
        if (AppsFlyerManager.Instance is not { IsInitialized: true }) return;
        // Copies and empties the list before sending, so that a send which logs another event
        // neither disturbs the loop nor sends anything twice.
        var waiting = BeforeSendLog.ToArray();
        BeforeSendLog.Clear();
        foreach (var send in waiting) send();
    }
}

/// <summary>Writes every event to the game's own log.</summary>
public sealed class AnalyticsMockSender : IAnalyticsSender
{
    readonly Dictionary<string, string> userProperty = [];

    public ANALYTICS_TYPE AnalyticsType => ANALYTICS_TYPE.NONE;
    public string GetUserProperty(string key) => userProperty.GetValueOrDefault(key, "");
    public void SetUserProperty(string key, string value) => userProperty[key] = value;
    public EventParameters MakeParamsFromValues(object?[] values) => EventParameters.CreateDictFromValues(values);

    public void SendLog(string eventName, EventParameters eventParameters)
    {
        eventParameters.AddUserProperties(userProperty);
        Engine.Log.Info($"AnalyticsMockSender.SendLog::eventName:{eventName}, data:{eventParameters.ToJson()}");
    }
}

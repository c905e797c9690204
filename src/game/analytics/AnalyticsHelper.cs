/*
 * Gives the game one static entry point for analytics and defines what a sender must offer. Calls
 * go to the AnalyticsManager of the current world, which checks an event and passes it to the
 * registered senders whose type lies within the given mask. The LogEvent overloads differ in how
 * they take their parameters, and all end in the one that calls the manager. Senders must be
 * registered first, or an event reaches nobody.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Analytics;

/// <summary>
/// Single bits, so that a mask can name several services: FIREBASE and APPSFLYER together are 4 + 8
/// = 12. ALL is the sum 1 + 2 + 4 + 8, so a new service needs the next bit, 16, and ALL must grow
/// to 31.
/// </summary>
[Flags]
public enum ANALYTICS_TYPE { NONE = 0, PIRWICK = 1, FACEBOOK = 2, FIREBASE = 4, APPSFLYER = 8, ALL = 15 }

/// <summary>Delivers events to one service.</summary>
public interface IAnalyticsSender
{
    ANALYTICS_TYPE AnalyticsType { get; }
    string GetUserProperty(string key);
    void SetUserProperty(string key, string value);
    EventParameters MakeParamsFromValues(object?[] values);
    /// <summary>
    /// Reached on the main thread, with the parameters built for this sender. What it throws is
    /// caught by the manager and doesn't keep the event from other senders.
    /// </summary>
    void SendLog(string eventName, EventParameters eventParameters);
}

/// <summary>A sender that uploads events in rounds: the milliseconds between two rounds, and how many calls run at a time.</summary>
public interface IAnalyticsRequestableSender
{
    int Interval { set; }
    int RequestCountAtOnce { set; }
}

/// <summary>Where every feature reports what happens, by one call and from any thread. Never fails its caller.</summary>
public static class AnalyticsHelper
{
    static AnalyticsManager manager => World.Current.Get<AnalyticsManager>();

    /// <summary>
    /// Returns false and keeps the earlier sender if one of the same type is registered; null
    /// throws.
    /// </summary>
    [ReceiveInterfaceMethod(ReceiveInterfaceLoadType.BeforeSceneLoad)]
    public static bool AddSender(IAnalyticsSender sender) => manager.Senders.Add(sender);
    public static bool RemoveSender(IAnalyticsSender sender) => manager.Senders.Remove(sender);
    public static int SenderCount => manager.Senders.Count;

    /// <summary>
    /// Reaches just the senders registered by now; one added later starts with its own interval.
    /// </summary>
    public static void SetLogInterval(int millisecond)
    {
        foreach (var sender in manager.Senders.OfType<IAnalyticsRequestableSender>()) sender.Interval = millisecond;
    }

    public static void SetLogCountAtOnce(int count)
    {
        foreach (var sender in manager.Senders.OfType<IAnalyticsRequestableSender>()) sender.RequestCountAtOnce = count;
    }

    public static string GetUserProperty(string key, ANALYTICS_TYPE analyticsType) => manager.GetUserProperty(key, analyticsType);
    public static void SetUserProperty(string key, string value) => manager.SetUserProperty(key, value, ANALYTICS_TYPE.ALL);

    // ---- Events ----

    public static bool LogEvent(string eventName, params object?[] values) =>
        LogEvent(eventName, Constants.DEFAULT_ANALYTICS_TYPE, values);

    /// <summary>Needed because C# would otherwise take a plain 0 as the first value for an `ANALYTICS_TYPE`.</summary>
    public static bool LogEvent(string eventName, int first, params object?[] others) =>
        LogEvent(eventName, Constants.DEFAULT_ANALYTICS_TYPE, [first, .. others]);

    public static bool LogEvent(string eventName, ANALYTICS_TYPE analyticsType, params object?[] values) =>
        LogEvent(eventName, analyticsType, new EventParameters().SetValues(values));

    public static bool LogEvent(string eventName, ANALYTICS_TYPE analyticsType, Dictionary<string, string?> dictionary) =>
        LogEvent(eventName, analyticsType, EventParameters.CreateFromStringDict(dictionary));

    public static bool LogEvent(string eventName, ANALYTICS_TYPE analyticsType, EventParameters? eventParameters) =>
        manager.LogEvent(eventName, analyticsType, eventParameters);

    // ---- What players have, and what they play ----

    public static bool LogItemUse(string item, int count, int total, string where, float unitPrice) =>
        manager.LogItemUse(item, count, total, where, unitPrice);

    public static bool LogItemBuy(string item, int count, int total, string where, float unitPrice) =>
        manager.LogItemBuy(item, count, total, where, unitPrice);

    public static bool LogItemEarn(string item, int count, int total, string where, float unitPrice) =>
        manager.LogItemEarn(item, count, total, where, unitPrice);

    public static bool StartStageEvent(string? stage, int level) =>
        manager.StartStageEvent(stage, level);

    public static bool EndStageEvent(bool state, int starCount, float narrowness, int level) =>
        manager.EndStageEvent(state, starCount, narrowness, level);

    // ---- The end of an account ----

    public static bool LogAccountDeleteSucceed() =>
        LogEvent(Constants.ACCOUNT_DELETION, ANALYTICS_TYPE.FIREBASE, new EventParameters().Add("v1", "success"));

    public static bool LogAccountDeleteFailed(string? reason)
    {
        // The two empty strings guarantee indexes 0 to 2 for a short or null reason. A reason of
        // 130 characters fills 64, 64 and 2; beyond 192 the rest is left out.
        string[] parts = [.. SplitStrByPartLen(reason ?? "", 64), "", ""];
        var failure = new EventParameters().Add("v1", "fail").Add("v2", parts[0]).Add("v3", parts[1]).Add("v4", parts[2]);
        return LogEvent(Constants.ACCOUNT_DELETION, ANALYTICS_TYPE.FIREBASE, failure);
    }

    /// <summary>The last part holds the rest, be it nothing.</summary>
    public static string[] SplitStrByPartLen(string str, int partLen)
    {
        // One start more than there are full parts: 130 / 64 + 1 = 3 gives 0, 64 and 128. A length
        // of 128 also gives three, the last part being empty, and an empty string gives one empty
        // part. A partLen of 0 throws.
        var starts = Enumerable.Range(0, str.Length / partLen + 1).Select(i => i * partLen);
        return [.. starts.Select(start => str.Substring(start, Math.Min(partLen, str.Length - start)))];
    }
}

/*
 * Takes an event through the consent, quitting and name checks, then builds its parameters for
 * each selected sender. On the main thread the sender is called at once; from other threads the
 * built event waits in analyticsInfos until the main thread drains it. Senders holds one sender
 * per type and supplies the targets. Pausing or quitting ends the session, and returning from a
 * pause drains the queue. User properties share the consent check and the selection but are
 * neither queued nor backed up.
 */
using System.Collections;
using System.Collections.Concurrent;
using Glintmoor.Engine;
using Pf = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Analytics;

/// <summary>Senders are the same when their type is.</summary>
public sealed class AnalyticsSenderComparer : IEqualityComparer<IAnalyticsSender>
{
    public bool Equals(IAnalyticsSender? x, IAnalyticsSender? y) => x?.AnalyticsType == y?.AnalyticsType;
    /// <summary>
    /// Equal senders must share a hash, and a constant meets that. Senders compares one by one and
    /// never asks for it.
    /// </summary>
    public int GetHashCode(IAnalyticsSender obj) => 0;
}

/// <summary>Thrown when null is added as a sender.</summary>
public sealed class InvalidAnalyticsSenderException(string message) : Exception(message);

/// <summary>The senders in the order of their registration, one for each type.</summary>
public sealed class Senders : IEnumerable<IAnalyticsSender>
{
    static readonly AnalyticsSenderComparer comparer = new();
    /// <summary>
    /// Replaced as a whole and never changed in place, so a loop that is under way keeps its own
    /// array while senders are added or removed. Holds no null and no two senders of the same type.
    /// </summary>
    IAnalyticsSender[] all = [];

    public int Count => all.Length;

    public bool Add(IAnalyticsSender sender)
    {
        if (sender == null) throw new InvalidAnalyticsSenderException("There is no sender to add.");
        if (all.Contains(sender, comparer)) return false;
        all = [.. all, sender];
        return true;
    }

    /// <summary>
    /// Matches by type, so any sender of that type removes the registered one. The removed sender
    /// isn't disposed here.
    /// </summary>
    public bool Remove(IAnalyticsSender sender)
    {
        var count = all.Length;
        all = [.. all.Where(s => !comparer.Equals(s, sender))];
        return all.Length < count;
    }

    public IEnumerator<IAnalyticsSender> GetEnumerator() => ((IEnumerable<IAnalyticsSender>)all).GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

/// <summary>Checks, names and hands out events. While consent is missing nothing passes, and nothing is kept for later.</summary>
public sealed partial class AnalyticsManager : IApplicationEventListener, IDisposable
{
    readonly record struct AnalyticsInfo(IAnalyticsSender Sender, string EventName, EventParameters Parameters);

    readonly ConcurrentQueue<AnalyticsInfo> analyticsInfos = new();
    /// <summary>
    /// Fixed at construction, so the thread check and the posts stay with this world even when
    /// another becomes current.
    /// </summary>
    readonly World world = World.Current;
    bool isApplicationPaused;

    public AnalyticsManager() => ApplicationEventHelper.AddListener(this);

    public Senders Senders { get; } = new();
    public int callbackOrder => 0;

    /// <summary>Whether anything about the player may be written or sent.</summary>
    public static bool IsConsentGiven => !Pf.IsNeedTargetingAdsAgree() || Pf.IsTOSAgreed;

    /// <summary>
    /// A sender passes if its type has no bit outside the mask. With mask 12, FIREBASE gives 4
    /// &amp; ~12 = 0 and passes, while PIRWICK gives 1 and doesn't. A type of two bits would need
    /// both in the mask.
    /// </summary>
    IEnumerable<IAnalyticsSender> Selected(ANALYTICS_TYPE mask) => Senders.Where(s => (s.AnalyticsType & ~mask) == 0);

    /// <summary>
    /// True means that the event passed the checks and was handed out, not that it arrived: Deliver
    /// swallows a sender's failure, and a mask that matches no sender gives true as well.
    /// </summary>
    public bool LogEvent(string eventName, ANALYTICS_TYPE analyticsType, EventParameters? eventParameters)
    {
        if (!IsOkToSendLogEvent(eventName, analyticsType, eventParameters)) return false;
        try
        {
            Debugger.Verbose($"AnalyticsManager.LogEvent: START {eventName}, {analyticsType}");
            var name = CheckEventName(eventName);
            eventParameters!.CheckAndConvert();
            foreach (var sender in Selected(analyticsType)) Deliver(sender, name, eventParameters);
            return true;
        }
        catch (Exception e)
        {
            Debugger.Verbose($"LogEvent::{e.Message}, {e.StackTrace}");
            return false;
        }
    }

    static bool IsOkToSendLogEvent(string eventName, ANALYTICS_TYPE analyticsType, EventParameters? eventParameters)
    {
        if (eventParameters == null)
        {
            Debugger.Assert(false, $"AnalyticsManager.LogEvent:: eventParameters is null {eventName}");
            return false;
        }
        // Consent is checked before the backup, since a backup writes the event to the
        // preferences.
        if (!IsConsentGiven)
        {
            Debugger.Verbose($"AnalyticsManager.LogEvent:: {eventName} is dropped, the player has not consented");
            return false;
        }
        if (!BackupHandler.CanOccurCrash()) return true;
        Debugger.Verbose("AnalyticsManager.LogEvent::Stop to send a log due to a crash and backup log for Retry SendLog when restart app");
        // Kept under the name as given; the next start logs it through LogEvent again, and the
        // name is checked then.
        BackupHandler.BackupLogEvent(eventName, analyticsType, eventParameters);
        return false;
    }

    static string CheckEventName(string eventName)
    {
        if (AnalyticsUtils.IsAlphanumericOrUnderscore(eventName)) return eventName;
        Debugger.Assert(false, $"eventName must contain only alphanumeric or underscore, eventName : {eventName}");
        // The event goes on under an altered name rather than being lost: "level-1 up" becomes
        // "level_1_up".
        return AnalyticsUtils.Convert2AlphanumericOrUnderscore(eventName);
    }

    void Deliver(IAnalyticsSender sender, string name, EventParameters parameters)
    {
        try
        {
            // Built on the calling thread; only SendLog waits for the main one. The try is per
            // sender, so one failure doesn't stop the loop in LogEvent.
            var built = parameters.Build(sender);
            if (world.IsMainThread) sender.SendLog(name, built);
            else SaveAnalyticsInfo(new(sender, name, built));
        }
        catch (Exception e) { Debugger.Assert(false, $"LogEvent:: sender.AnalyticsType failed. {e.Message}, {e.StackTrace}"); }
    }

    // Senders run on the main thread only: at the next tick, or on return from a pause, whichever comes first.
    void SaveAnalyticsInfo(AnalyticsInfo info)
    {
        analyticsInfos.Enqueue(info);
        // Each queued event posts a drain. The first one empties the queue, and later ones may
        // find nothing left to do.
        world.Post(RestoreSavedAnalyticsInfos);
    }

    void RestoreSavedAnalyticsInfos()
    {
        while (analyticsInfos.TryDequeue(out var info))
        {
            try { info.Sender.SendLog(info.EventName, info.Parameters); }
            catch (Exception e) { Debugger.Assert(false, $"LogEvent:: sender.AnalyticsType failed. {e.Message}, {e.StackTrace}"); }
        }
    }

    public void SetUserProperty(string key, string value, ANALYTICS_TYPE analyticsType)
    {
        if (!IsConsentGiven)
        {
            Debugger.Verbose("AnalyticsManager.SetUserProperty:: EU/US users who don't consent can not use SetUserProperty");
            return;
        }
        if (!AnalyticsUtils.IsAlphanumericOrUnderscore(key))
        {
            Debugger.Assert(false, $"UserPropertyKey must contain only alphanumeric or underscore, key : {key}");
            key = AnalyticsUtils.Convert2AlphanumericOrUnderscore(key);
        }
        Debugger.Assert(value != null, "UserProperty value should not be null");
        try
        {
            foreach (var sender in Selected(analyticsType)) sender.SetUserProperty(key, value!);
        }
        catch (Exception e) { Debugger.Verbose($"LogEvent::{e.Message}"); }
    }

    public string GetUserProperty(string key, ANALYTICS_TYPE analyticsType)
    {
        if (Selected(analyticsType).FirstOrDefault() is { } sender) return sender.GetUserProperty(key);
        Debugger.Verbose($"AnalyticsManager.GetUserProperty::No sender - {key}, analyticsType : {analyticsType}");
        return "";
    }

    /// <summary>Called when the manager's world ends.</summary>
    public void Dispose()
    {
        foreach (var sender in Senders.OfType<IDisposable>()) sender.Dispose();
    }

    public void OnFocus(bool focused) { }

    public void OnPause(bool paused)
    {
        isApplicationPaused = paused;
        if (paused) OnEndSession();
        else RestoreSavedAnalyticsInfos();
    }

    public void OnQuit()
    {
        // A pause has logged the session already, so quitting from it must not count it twice.
        if (!isApplicationPaused) OnEndSession();
    }
}

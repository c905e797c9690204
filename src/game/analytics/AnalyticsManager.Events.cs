/*
 * Builds the events that follow from the game's own state and hands them to LogEvent, which does
 * the checks and the sending. BindEvents ties static handlers to platform and profile events; they
 * reach the manager through AnalyticsHelper. Stages come in pairs: StartStageEvent opens one,
 * EndStageEvent closes it, and loggingStageEvent refuses calls out of turn. OnEndSession runs when
 * the application pauses or quits; it updates the session totals in the profile and then logs the
 * session.
 */
using System.Globalization;
using Glintmoor.Device;
using Glintmoor.Engine;
using Pf = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Analytics;

/// <summary>Events that the manager itself puts together: sessions, levels, items and consent.</summary>
public sealed partial class AnalyticsManager
{
    const int lastPlayedLevel = int.MaxValue;
    bool loggingStageEvent;

    /// <summary>Called at the start, before anything is shown.</summary>
    public static void BindEvents()
    {
        BackupHandler.BindEvents();
        Pf.InitBAAS += InitUserProperty;
        Pf.OnChangeConsentAgree += OnChangeConsentAgreeEvent;
        Pf.OnCompleteInitialize += OnCompleteInitializeEvent;
        // Both version properties end in a prefix, so they're sent again when one is set.
        Profile.OnSetPrefix += SetVersions;
    }

    static void InitUserProperty()
    {
        AnalyticsHelper.SetUserProperty(Constants.VID, Profile.VID);
        SetVersions();
    }

    static void SetVersions()
    {
        AnalyticsHelper.SetUserProperty(Constants.IV, Profile.InstallVersion + Profile.InstallPrefix);
        AnalyticsHelper.SetUserProperty(Constants.V, Profile.CurrentVersion + Profile.Prefix);
    }

    /// <summary>
    /// The answer is kept as a user property, "True" or "False", and logged as an event with 1 or
    /// 0. Both pass the manager's consent check, so a refusal that leaves consent missing is not
    /// recorded.
    /// </summary>
    static void OnChangeConsentAgreeEvent(Pf.CONSENT type, bool isAgreed)
    {
        // Every consent other than TOS_Agreed is written to the ad targeting property.
        var property = type == Pf.CONSENT.TOS_Agreed ? Constants.AGREED_TOS : Constants.AGREED_AD_TARGETING;
        AnalyticsHelper.SetUserProperty(property, isAgreed.ToString());
        AnalyticsHelper.LogEvent(type.ToString(), isAgreed ? 1 : 0);
    }

    static Task OnCompleteInitializeEvent(IProgress<float>? progress)
    {
        progress?.Report(1);
        return Task.CompletedTask;
    }

    void OnEndSession()
    {
        Debugger.Verbose("AnalyticsManager.OnEndSession");
        // This does change the saved total: the getter adds the running session to it.
        Profile.AccumSessionTime = Profile.AccumSessionTime;
        Profile.AccumSessionCount++;
        // Raised before SetValue below, so the day's third session is reported as 3.
        Profile.DailySessionCount++;
        LogEvent(Constants.SESSION_EVENT, Constants.DEFAULT_ANALYTICS_TYPE, new EventParameters().SetValues(
            Profile.ElapseTime,
            Profile.DailySessionTime,
            Profile.UsedMemory,
            Profile.FPS,
            Clock.TicksPerSecond,
            Phone.Current.MemoryMegabytes.ToString(CultureInfo.InvariantCulture)));
        // Set whatever LogEvent returned, so a session counts even if its event was dropped.
        ActionEventManager.SetValue(Constants.AEO_Events.SESSION, Profile.DailySessionCount);
    }

    public bool StartStageEvent(string? stage, int level)
    {
        Debugger.Verbose($"AnalyticsManager.StartStageEvent: {stage} T: {world.Clock.Time}");
        if (loggingStageEvent)
        {
            Debugger.Error(
                $"AnalyticsManager.StartStageEvent: exception stageEvent can only one at a time! : "
                + $"Profile.LastStageName : {Profile.LastStageName},  stage : {stage}");
            return false;
        }
        // Set before anything is logged: the stage is open even if its events are dropped, and the
        // returned true tells just that.
        loggingStageEvent = true;
        // Each level has an event name of its own, made by appending the number. Levels below 1 or
        // above MAX_FUNNEL_LEVEL get no such event.
        if (level is >= 1 and <= Constants.MAX_FUNNEL_LEVEL) AnalyticsHelper.LogEvent(Constants.ENTER_LEVEL + level, 1);
        LogLevel(Constants.FirRecommendEvents.LEVEL_START, stage);
        return true;
    }

    public bool EndStageEvent(bool state, int starCount, float narrowness, int level)
    {
        Debugger.Verbose($"AnalyticsManager.EndStageEvent: {Profile.LastStageName} T: {world.Clock.Time}");
        if (!loggingStageEvent)
        {
            Debugger.Error("AnalyticsManager.EndStageEvent: exception AnalyticsManager.EndStageEvent::First, call startStageEvent");
            return false;
        }
        loggingStageEvent = false;
        Debugger.Assert(level == lastPlayedLevel, $"level:{level} Should be lastPlayedLevel:{lastPlayedLevel}!!!");
        if (state && level is >= 1 and <= Constants.MAX_FUNNEL_LEVEL) AnalyticsHelper.LogEvent(Constants.CLEARED_LEVEL + level, 1);
        // The name comes from the profile, since StartStageEvent doesn't keep its own stage
        // argument.
        LogLevel(Constants.FirRecommendEvents.LEVEL_END, Profile.LastStageName);
        return true;
    }

    void LogLevel(string eventName, string? stage) =>
        LogEvent(eventName, ANALYTICS_TYPE.FIREBASE, new EventParameters().Add("level_name", stage ?? ""));

    public bool LogItemUse(string item, int count, int total, string where, float unitPrice)
    {
        // Firebase gets an extra currency event. Its result is ignored, and the caller learns only
        // about the item event.
        LogCurrency(Constants.FirRecommendEvents.SPEND_VIRTUAL_CURRENCY, item, count);
        return LogItem(Constants.IAP_Events.USE, item, count, total, where, unitPrice);
    }

    public bool LogItemBuy(string item, int count, int total, string where, float unitPrice) =>
        LogItem(Constants.IAP_Events.BUY, item, count, total, where, unitPrice);

    public bool LogItemEarn(string item, int count, int total, string where, float unitPrice)
    {
        LogCurrency(Constants.FirRecommendEvents.EARN_VIRTUAL_CURRENCY, item, count);
        return LogItem(Constants.IAP_Events.EARN, item, count, total, where, unitPrice);
    }

    /// <summary>
    /// The amount stays a number here, while LogItem turns its counts into text.
    /// </summary>
    void LogCurrency(string eventName, string item, int count) =>
        LogEvent(eventName, ANALYTICS_TYPE.FIREBASE, new EventParameters().Add("virtual_currency_name", item).Add("value", (double)count));

    /// <summary>
    /// Invariant formatting keeps the counts the same whatever language the device uses. The values
    /// carry no names, so their order tells them apart and must stay.
    /// </summary>
    bool LogItem(string eventName, string item, int count, int total, string where, float unitPrice) =>
        LogEvent(eventName, Constants.DEFAULT_ANALYTICS_TYPE, new EventParameters().SetValues(
            item,
            count.ToString(CultureInfo.InvariantCulture),
            total.ToString(CultureInfo.InvariantCulture),
            Profile.LastStageName,
            where,
            unitPrice));
}

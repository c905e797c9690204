/*
 * Logs a new player's progress as numbered steps of one event, "connection_step". The public Send
 * methods build a step name and pass it, directly or through SendTapLog, to SendConnectionLog,
 * which goes silent once the stored last cleared level reaches the bound. That level is kept in
 * the preferences, while the step counter belongs to the current world and starts at 1 in a new
 * one.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Analytics;

/// <summary>Follows new players step by step, until they have cleared the first levels.</summary>
public static class ConnectionStepLogHelper
{
    public const int SEND_LOG_MAX_LEVEL = 20;
    const string LastClearedStageIndexKey = "LAST_CLEARED_STAGE_INDEX";
    static State state => World.Current.Get<State>();

    public static int LastClearedStageIndex
    {
        get => Preferences.GetInt(LastClearedStageIndexKey);
        set => Preferences.SetInt(LastClearedStageIndexKey, value);
    }
    public static int ConnectionLogCount => state.ConnectionLogCount;

    public static void SendSessionStart() => SendConnectionLog("session_start");
    public static void SendTosAgreeStart() => SendConnectionLog("tos_agreed_start");
    public static void SendTosAgreeEnd() => SendConnectionLog("tos_agreed_end");
    public static void SendCmpEnd() => SendConnectionLog("cmp_end");
    public static void SendAttEnd() => SendConnectionLog("att_end");
    public static void SendNotificationAgreeStart() => SendConnectionLog("noti_start");
    public static void SendLoadComplete() => SendConnectionLog("loadcompletetime");
    /// <summary>
    /// Whether this is sent depends on the last cleared level, not on levelIndex: level 20 is still
    /// logged on entry while 19 is the last one cleared.
    /// </summary>
    public static void SendEnterLevel(int levelIndex) => SendConnectionLog($"enter_lv_{levelIndex}");

    public static void SendClearLevel(int levelIndex)
    {
        // The log must come before the new index is stored. With 19 stored, "clear_lv_20" still
        // goes out and then 20 ends the log; the other way round that last step would be lost.
        SendConnectionLog($"clear_lv_{levelIndex}");
        LastClearedStageIndex = levelIndex;
    }

    public static void SendFailLevel(int levelIndex) => SendConnectionLog($"fail_lv_{levelIndex}");
    public static void SendPlaySceneTutorial(int levelIndex, int tutorialIndex) => SendConnectionLog($"tuto_{levelIndex}_{tutorialIndex}");
    public static void SendEnterMainScene() => SendTapLog("Enter_Main");
    public static void SendEnterStore() => SendTapLog("Enter_Shop");
    public static void SendEnterEvent() => SendTapLog("Enter_Event");
    public static void SendEnterTeam() => SendTapLog("Enter_Team");
    public static void SendEnterLeaderboard() => SendTapLog("Enter_Leaderboard");
    public static void SendInterstitialStart() => SendConnectionLog($"interstitial_start_{LastClearedStageIndex}");
    public static void SendInterstitialEnd() => SendConnectionLog($"interstitial_end_{LastClearedStageIndex}");

    /// <summary>
    /// Adds the last cleared level to the name, so opening the store after level 7 gives
    /// "Enter_Shop_Level_7".
    /// </summary>
    static void SendTapLog(string tabName) => SendConnectionLog($"{tabName}_Level_{LastClearedStageIndex}");

    public static void SendConnectionLog(string eventName)
    {
        if (LastClearedStageIndex >= SEND_LOG_MAX_LEVEL) return;
        try
        {
            SendCustomLog("connection_step", eventName, (float)World.Current.Clock.RealTime, state.ConnectionLogCount);
            // Counts up only after the call above has returned. If it throws, the next step takes
            // the same number, so the numbering has no gap.
            state.ConnectionLogCount++;
        }
        catch (Exception e) { Debugger.Assert(false, $"Error on Send Connection Log! {e.GetType().Name}"); }
    }

    public static void SendCustomLog(string eventName, params object?[] values) => AnalyticsHelper.LogEvent(eventName, values);

    sealed class State { public int ConnectionLogCount = 1; }
}

/// <summary>Reports at a start where the last run hung.</summary>
public sealed class SendStacktrace : Component
{
    protected override void OnStart() => Watchdog.ReportLastHang();
}

/*
 * Saves events that are logged on iOS after the program has been asked to quit, and replays them
 * at the next start. WantsToQuit sets a flag; from then on CanOccurCrash makes the manager hand
 * its events to BackupLogEvent instead of the senders. AfterSceneLoad loads what was stored and
 * passes it through AnalyticsHelper.LogEvent, so consent and names are checked again.
 */
using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Game.Analytics;

/// <summary>Some systems end the program before its last events are sent. There they're kept here, and logged at the next start.</summary>
public static class BackupHandler
{
    const string BACKUP_LOGS_OBJECT_KEY = "ZaraDavazuzo_BackupLogs_Objects", OLD_BACKUP_LOGS_ARRAY_KEY = "ZaraDavazuzo_BackupLogs_Array",
        OLD_BACKUP_LOGS_DICT_KEY = "ZaraDavazuzo_BackupLogs_Dict";

    public sealed class LogEventBackup
    {
        public string eventName = "";
        public ANALYTICS_TYPE analyticsType;
        public EventParameters.Data? eventParamData;

        public void Setup(string eventName, ANALYTICS_TYPE analyticsType, EventParameters eventParameters)
        {
            this.eventName = eventName;
            this.analyticsType = analyticsType;
            // A clone, so that later changes to the caller's object don't reach the backup.
            eventParamData = eventParameters.Clone().Content;
        }

        public void Send()
        {
            // The data can be null in a loaded backup, and such an entry is skipped.
            if (eventParamData != null) AnalyticsHelper.LogEvent(eventName, analyticsType, new EventParameters(eventParamData));
        }
    }

    static State state => World.Current.Get<State>();

    public static void BindEvents() => ApplicationEvents.Current.QuitRequested += () => WantsToQuit();

    public static bool WantsToQuit()
    {
        Debugger.Verbose("-------- AnalyticsManager :: WantsToQuit");
        state.isApplicationQuitting = true;
        return true;
    }

    public static bool CanOccurCrash() => ApplicationUtil.IsRuntimeIOS && state.isApplicationQuitting;

    public static void BackupLogEvent(string eventName, ANALYTICS_TYPE analyticsType, EventParameters eventParameters)
    {
        var backup = new LogEventBackup();
        backup.Setup(eventName, analyticsType, eventParameters);
        state.backupLogs.Add(backup);
        // The stored value holds the whole list, so it is rewritten with each added event.
        BackupAllLogEvent();
    }

    public static void BackupAllLogEvent()
    {
        try { Preferences.SetString(BACKUP_LOGS_OBJECT_KEY, SimpleJsonConverter.Serialize(state.backupLogs)); }
        catch (Exception e) when (e is JsonException or NotSupportedException)
        {
            Debugger.Assert(false, $"BackupAllLogEventArray Failed {e}");
        }
    }

    /// <summary>
    /// Gives an empty array, never null, whether the key is absent, the JSON is unreadable or it
    /// holds null.
    /// </summary>
    public static LogEventBackup[] LoadBackupLogs()
    {
        if (!Preferences.HasKey(BACKUP_LOGS_OBJECT_KEY))
        {
            Debugger.Verbose("BackupLogs not found");
            return [];
        }
        try { return SimpleJsonConverter.Deserialize<LogEventBackup[]>(Preferences.GetString(BACKUP_LOGS_OBJECT_KEY)) ?? []; }
        catch (JsonException e)
        {
            Debugger.Assert(false, $"LoadBackupLogs Failed {e}");
            return [];
        }
    }

    /// <summary>Called after the first scene. Logs the events that were kept, and deletes them first so that none is logged twice.</summary>
    public static void AfterSceneLoad()
    {
        var backups = LoadBackupLogs();
        // Must not move behind the loop for another reason too: Send may store a new backup if a
        // quit is under way, and a later Clear would delete it.
        Clear();
        foreach (var backup in backups) backup.Send();
    }

    public static void Clear()
    {
        // The two older keys are never read here, only deleted.
        foreach (var key in new[] { OLD_BACKUP_LOGS_ARRAY_KEY, OLD_BACKUP_LOGS_DICT_KEY, BACKUP_LOGS_OBJECT_KEY })
            Preferences.DeleteKey(key);
        // The list in memory goes too, or the next backup would write the old events again.
        state.backupLogs.Clear();
    }

    sealed class State
    {
        public readonly List<LogEventBackup> backupLogs = [];
        public bool isApplicationQuitting;
    }
}

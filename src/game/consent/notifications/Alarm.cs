/*
 * Sets and cancels notifications on the device's AlarmClock by string keys. Each one is recorded
 * twice in Preferences: its index under the prefixed key, by which Unregister finds it, and its
 * entry in a JSON list, by which AllUnregister finds them all. The list lives in the current
 * World's State, which reads it when it's made. Every change to the list must be followed by Save,
 * or the next run won't know of it.
 */
using System.Text.Json;
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Consent.Notifications;

/// <summary>Notifications that the system shows later, by their keys. The list is stored, so that a start can cancel what an earlier run has set.</summary>
public static class Alarm
{
    /// <summary>
    /// Here `key` already has the prefix, so AllUnregister deletes it as it stands, while
    /// Unregister takes the bare key and adds the prefix.
    /// </summary>
    public sealed record Entry(string key, int index, string title, string msg);

    const string PREFIX = "VOSK_ALARM_", ListKey = "Alarm";

    static List<Entry> entrys => World.Current.Get<State>().Entrys;
    static AlarmClock clock => AlarmClock.Current;

    /// <summary>
    /// Entries whose time has passed still count, as they only leave the list by being
    /// unregistered.
    /// </summary>
    public static int AlarmCount => entrys.Count;

    /// <summary>`alarmTime` is local time. Nothing is registered if it isn't in the future.</summary>
    public static void Register(string key, string title, string message, DateTime alarmTime)
    {
        Debugger.Assert(key.Length > 0 && title.Length > 0 && message.Length > 0, "Alarm.Register key, title or message is empty");
        // This returns before Unregister, so an earlier notification with the same key stays set.
        if (alarmTime <= World.Current.Clock.Now.DateTime) return;
        Unregister(key);
        // Takes the lowest free index: with 0, 1 and 3 in use it's 2. Unregister comes first, so
        // the key's own old index can be used again.
        var index = 0;
        while (entrys.Exists(e => e.index == index)) index++;
        entrys.Add(new(PREFIX + key, index, title, message));
        clock.Set(index, title, message, alarmTime);
        Debugger.Verbose($"Alarm.Register index : {index} title:{title} date:{SafeConvertUtil.DateTimeToString(alarmTime)}");
        Preferences.SetInt(PREFIX + key, index);
        Save();
    }

    public static void Unregister(string key)
    {
        if (!Preferences.HasKey(PREFIX + key)) return;
        var index = Preferences.GetInt(PREFIX + key);
        clock.Cancel(index);
        entrys.RemoveAll(e => e.index == index);
        Preferences.DeleteKey(PREFIX + key);
        Save();
    }

    public static void AllUnregister()
    {
        foreach (var entry in entrys)
        {
            clock.Cancel(entry.index);
            Preferences.DeleteKey(entry.key);
        }
        entrys.Clear();
        Save();
    }

    static void Save() => Preferences.SetString(ListKey, Json.Write(entrys));

    sealed class State
    {
        public readonly List<Entry> Entrys = Read();

        static List<Entry> Read()
        {
            try
            {
                // Nothing stored, JSON that can't be read and a stored null all lead to an empty
                // list.
                var known = Preferences.GetString(ListKey) is { Length: > 0 } text ? Json.Read<List<Entry?>>(text) : null;
                // A damaged entry may lack its key.
                return known?.OfType<Entry>().Where(static e => !string.IsNullOrEmpty(e.key)).ToList() ?? [];
            }
            catch (JsonException) { return []; }
        }
    }
}

/*
 * Holds the settings that PushManager asks for, and three sources of notifications. The sources
 * share CalendarPush, which counts the days from tomorrow on, asks the subclass's On for each one,
 * and sets the time itself. A null from On leaves that day out. As their timing is OnLoad,
 * PushHelper.RegisterOnLoadPush cancels and registers them together. Each key ends with the number
 * of the day, so the days of one source don't replace each other.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Consent.Notifications;

/// <summary>The settings for this game's notifications.</summary>
public sealed class WexlPushInitializer : IPushInitializer
{
    /// <summary>
    /// Only used for a notification without a title of its own.
    /// </summary>
    public string PushTitle => "Glintmoor";
    /// <summary>
    /// An hour never reaches 24, so the evening has no limit. Only the hours before 8 are closed,
    /// and the sources below, at 12, 14 and 19, pass.
    /// </summary>
    public int DoNotDisturbStartHour => 24;
    public int DoNotDisturbEndHour => 8;
    /// <summary>
    /// With null, PushManager makes a PrefsRecorder.
    /// </summary>
    public IRecorder? RecordHandler => null;
}

/// <summary>Notifications at the same hour on each of the next days. The days are counted from today's date in UTC; the hour is local time.</summary>
public abstract class CalendarPush(int hour, int days) : PushBase
{
    public override PushTiming PushTiming => PushTiming.OnLoad;

    /// <summary>
    /// Starts with day 1, so nothing is set for today. With hour 19 and 10 March as today, day 1
    /// gives 11 March, 19:00.
    /// </summary>
    public override IEnumerable<PushInfo> GetPushInfos()
    {
        var today = ServerTime.Instance.GetClientTime().Date;
        for (var day = 1; day <= days; day++)
            if (On(day, today.AddDays(day)) is { } info) yield return info with { date = GetPushTime(today, day) };
    }

    /// <summary>
    /// Gets the date at midnight, which is enough to tell the weekday. The date in its result is
    /// replaced by the caller with one that has the hour.
    /// </summary>
    protected abstract PushInfo? On(int day, DateTime date);
    DateTime GetPushTime(DateTime today, int day) => today.AddDays(day).AddHours(hour);
}

/// <summary>Invites players who stay away to come back. The texts change with the number of days.</summary>
[SendInterface(typeof(PushBase))]
public sealed class DailyPush() : CalendarPush(19, 28)
{
    public sealed record DailyPushInfo(string title, string content);

    /// <summary>
    /// Days without a tier, which are 8 to 13, 15 to 20 and 22 to 27, stay silent, so 28 days give
    /// 4 + 3 + 1 + 1 + 1 = 10 notifications. A tier after day 28 would also need a higher count in
    /// the constructor call above. Where tiers overlap, the first one wins.
    /// </summary>
    static readonly (int First, int Last, DailyPushInfo[] Texts)[] tiers =
    [
        (1, 4,
        [
            new("🎵Come here", "Hey! The hall is awash with jewels💎"),
            new("🕹Beat the level🕹", "✨💎Today's jewel is shining especially!💎✨"),
            new("🎵This level is ready for you", "🔹Come on, break the level!!🔹"),
        ]),
        (5, 7,
        [
            new("🥺We miss you!", "💎Come visit the hall full of jewels"),
            new("🎉a special reward arrived", "Jewels are missing you!💎"),
        ]),
        (14, 14,
        [
            new("🥺We're still waiting🥺", "You didn't forget our hall, did you?😂"),
            new("a special reward arrived🎉", "get your special gift🎁"),
            new("🥺We're still waiting🥺", "The jewelry is gathering dust🧹🧹🧹"),
        ]),
        (21, 21,
        [
            new("🥇Are you ready to win?", "🕯️Let's clear the level now🕯️️"),
            new("🕹️We need your help", "Our jewelry is fading in color💎😭"),
            new("🥺We miss you!", "✨You can go to the hall together today✨"),
        ]),
        (28, 28,
        [
            new("🥰Come back and join the fun!🥰", "✨💎Shall we collect the jewels!💎✨"),
            new("🎯What's today's mission?", "✨We have a lot of missions prepared✨"),
            new("🥰🥺We miss you!🥰", "The empty hall still waits for you😭😭"),
        ]),
    ];

    /// <summary>
    /// If no tier matches, the default tuple has null for its texts, and so the answer is null.
    /// </summary>
    public static DailyPushInfo? GetDailyPushInfo(int day) =>
        tiers.FirstOrDefault(t => t.First <= day && day <= t.Last).Texts is { } texts ? World.Current.Effects.Pick(texts) : null;

    protected override PushInfo? On(int day, DateTime date) =>
        GetDailyPushInfo(day) is { } text ? new($"DailyPush_{day}", text.title, text.content, date) : null;
}

/// <summary>Reminds of the day's goal, once there is one.</summary>
[SendInterface(typeof(PushBase))]
public sealed class DailyMissionPush(Func<bool> isEventOpen) : CalendarPush(12, 7)
{
    /// <summary>
    /// Asked at registration and not when the notification is due, so the state of the event now
    /// decides for all seven days.
    /// </summary>
    protected override PushInfo? On(int day, DateTime date) =>
        isEventOpen() ? new($"DailyMission_{day}", "🥇Mission is here", "🎯You didn't forget today's mission, did you?", date) : null;
}

/// <summary>Tells on Fridays and at the weekend that boats race.</summary>
[SendInterface(typeof(PushBase))]
public sealed class DedizErurRacePush(Func<bool> isUnlockedLevel) : CalendarPush(14, 7)
{
    protected override PushInfo? On(int day, DateTime date)
    {
        // Seven days in a row hold each weekday once, so an unlocked race gives three
        // notifications.
        if (date.DayOfWeek is not (DayOfWeek.Friday or DayOfWeek.Saturday or DayOfWeek.Sunday) || !isUnlockedLevel()) return null;
        var (title, message) = World.Current.Effects.Range(0, 2) == 1
            ? ("🚣The boat has arrived🚣", "🥇Are you ready for first place?🥇")
            : ("🥇The boat has arrived🥇", "🚣🚣🚣The boat has arrived");
        return new($"DedizErurRace_{day}", title, message, date);
    }
}

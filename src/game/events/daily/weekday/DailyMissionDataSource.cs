/*
 * Supplies the goal of each weekday with its texts, picture names and coins, and stores the
 * player's count and dates. The goal is looked up from the day of the week on each call and never
 * kept, so after midnight the same methods answer for the next goal. Dates and the count are plain
 * values in the player's config: comparing dates or starting the count again is up to the callers.
 */
using System.Globalization;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Events.Daily.Weekday;

/// <summary>Each weekday has a goal of its own.</summary>
public sealed class DailyMissionDataSource : ICollectionDataSource
{
    // The leading blank must stay, as the key is in every player's save.
    const string OpenDateKey = " collectPopupOpenDate";
    const string DateKey = "collectEventDate";
    const string RewardDateKey = "collectEventRewardDate";
    const string CountKey = "collectEventTodayMissionCount";
    /// <summary>
    /// Has the shape of a date, but with month and day 0 it equals no real day. It stands in where
    /// no date is stored yet.
    /// </summary>
    const string Never = "0000-00-00";
    const int RewardCoin = 20;
    internal const int OpenLevel = 20;

    sealed record Goal(string Suffix, string Title, string Description, int Target);

    /// <summary>
    /// The day of the week is the index, so Sunday must stay first and the order is fixed. `{0}`
    /// becomes `Target`: Wednesday reads "Collect a total of 35 remaining moves".
    /// </summary>
    static readonly Goal[] goals =
    [
        new("sun", "Starry Sunday", "Clear {0} levels with 3 stars\nand get your rewards!", 6),
        new("mon", "Blueming Monday", "Collect a total of {0} blue colored jewels\nand get your rewards!", 300),
        new("tue", "Shooting Tuesday", "Use a total of {0} line breakers\nand get your rewards!", 50),
        new("wed", "Saving Wednesday", "Collect a total of {0} remaining moves\nand get your rewards!", 35),
        new("thu", "Explosive Thursday", "Use a total of {0} bomb breakers\nand get your rewards!", 30),
        new("fri", "Challenging Friday", "Clear {0} levels on your first attempt\nand get your rewards!", 7),
        new("sat", "Splendid Saturday", "Use a total of {0} rainbows\nand get your rewards!", 15),
    ];

    static PlayerConfig config => DataManager.Config;
    static Goal today => goals[(int)CollectionSystem.Instance.GetDayOfWeek()];

    public string GetDayOfWeekMissionTitle() => today.Title;
    public string GetDayOfWeekMissionDescription() => string.Format(CultureInfo.CurrentCulture, today.Description, today.Target);
    public int GetDayOfWeekMissionCount() => today.Target;

    public string GetPopupItemSpriteName() => "img_popup_" + today.Suffix;
    public string GetEventBannerSpriteName() => "img_event_" + today.Suffix;
    public string GetBadgeSpriteName() => "img_bdg_" + today.Suffix;
    public string GetMissionItemSpriteName() => "img_mission_" + today.Suffix;
    public string GetMissionProgressItemSpriteName() => "img_gauge_" + today.Suffix;

    public int GetRewardCoin() => RewardCoin;
    public int GetEventOpenLevel() => OpenLevel;
    public bool IsTutorialComplete() => true;
    public void FinishTutorial() { }
    public void WriteCollectionEventLog(int addCount) { }

    public string GetCollectEventOpenDate() => config.Get(OpenDateKey, Never);
    /// <summary>
    /// The parameter hides the property `today`: here it's a date, not a goal.
    /// </summary>
    public void SetCollectEventOpenDate(string today) => config.Set(OpenDateKey, today);
    public string GetCollectEventDate() => config.Get(DateKey, Never);
    public void SetCollectEventDate(string eventDate) => config.Set(DateKey, eventDate);
    /// <summary>
    /// Unlike the other dates, a missing one gives null and not `Never`, so a caller can tell that
    /// none was stored.
    /// </summary>
    public string? GetCollectEventRewardDate() => config.HasKey(RewardDateKey) ? config.Get(RewardDateKey, Never) : null;
    public void SetCollectEventRewardDate(string today) => config.Set(RewardDateKey, today);
    public int GetTodayMissionCount() => config.Get(CountKey, 0);
    public void SetTodayMissionCount(int newCount) => config.Set(CountKey, newCount);
}

/*
 * Shows the day's goal in two places, as a badge and as a banner, and opens `DailyMissionPopup`
 * from both. Neither keeps any progress: they read it from `DailyMission` and `CollectionSystem`
 * whenever they're asked. Both go by the stored reward date, so they can come back when the day
 * changes.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Daily.Weekday;

/// <summary>The button at the lobby's edge with the day's goal. It goes once the player has seen the goal's coins.</summary>
public sealed class DailyMissionBadge() : BadgeHandler("img_bdg_mon", "Daily goal")
{
    public override void UpdateActivation()
    {
        IsShown = DailyMission.IsEventOpen && !CollectionSystem.Instance.IsRewardComplete;
        // There's no source until `DailyMission.Init` has set it. `IsShown` is already false then,
        // as `IsEventOpen` needs `Init` too.
        if (DailyMission.Source is not { } source) return;
        Show(SpriteCacheHelper.Get(source.GetBadgeSpriteName()), "Daily goal");
        Progress = (DailyMission.TodayProgressValue, DailyMission.TodayProgressString);
        Notice = DailyMission.IsRewardable ? "" : null;
    }

    protected override void OnClickBadge() => DailyMissionPopup.OpenToday();
}

/// <summary>The daily goal's banner in the events tab.</summary>
public sealed class DailyMissionBanner()
    : EventBanner(new("Daily Goal", "A goal for each weekday", "img_event_mon", 20) { Card = "bg_banner_purple" })
{
    static DailyMissionDataSource? source => DailyMission.Source;

    // Doesn't ask for the open event, so the banner can be active while `IsAvailable` is false,
    // for example below the opening level.
    public override bool CheckActivation() => ServerTime.Instance.IsValidServerTime && !CollectionSystem.Instance.IsRewardComplete;
    public override bool IsAvailable => DailyMission.IsEventOpen;
    protected override bool UpdateNotify => DailyMission.IsRewardable;
    protected override string Title => source?.GetDayOfWeekMissionTitle() ?? Info.title;
    // A reward that waits comes before the day's own text, of which the first line is used.
    protected override string Description => DailyMission.IsRewardable
        ? "Great job! Tap here and get your rewards!"
        : source?.GetDayOfWeekMissionDescription().Split('\n')[0] ?? Info.description;
    protected override Sprite? Icon => source is { } known ? SpriteCacheHelper.Get(known.GetEventBannerSpriteName()) : null;
    protected override (float, string)? Progress =>
        IsAvailable ? (DailyMission.TodayProgressValue, DailyMission.TodayProgressString) : null;
    protected override void OnTap() => DailyMissionPopup.OpenToday();
}

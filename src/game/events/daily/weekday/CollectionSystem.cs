using System.Globalization;

namespace Glintmoor.Game.Events.Daily.Weekday;

/// <summary>What the goal of a day counts, what the player gets for it, and where the count is stored.</summary>
public interface ICollectionDataSource
{
    int GetDayOfWeekMissionCount();
    string GetMissionItemSpriteName();
    string GetMissionProgressItemSpriteName();
    int GetRewardCoin();
    int GetEventOpenLevel();
    void WriteCollectionEventLog(int addCount);
    string GetCollectEventOpenDate();
    void SetCollectEventOpenDate(string today);
    string GetCollectEventDate();
    void SetCollectEventDate(string eventDate);
    bool IsTutorialComplete();
    void FinishTutorial();
    string? GetCollectEventRewardDate();
    void SetCollectEventRewardDate(string today);
    int GetTodayMissionCount();
    void SetTodayMissionCount(int newCount);
}

/// <summary>Counts toward one goal a day. It stores nothing itself: all answers come from `dataSource` and depend on today's date.</summary>
public sealed class CollectionSystem : Singleton<CollectionSystem>
{
    const string DayForm = "yyyy-MM-dd";
    ICollectionDataSource? dataSource;
    (string Text, DateTime Day) kept = ("", default);

    public ICollectionDataSource? GetDataSource() => dataSource;
    public void SetDataSource(ICollectionDataSource? source) => dataSource = source;

    /// <summary>After a journey west the date may be yesterday's again. The day that had begun goes on then.</summary>
    public DateTime Today => Midnight.Today is var today && KeptDay == today.AddDays(1) ? KeptDay : today;

    DateTime KeptDay
    {
        get
        {
            var text = dataSource?.GetCollectEventDate() ?? "";
            if (ReferenceEquals(text, kept.Text)) return kept.Day;
            _ = DateTime.TryParseExact(text, DayForm, CultureInfo.InvariantCulture, DateTimeStyles.None, out var day);
            kept = (text, day);
            return day;
        }
    }

    /// <summary>Until the next goal.</summary>
    public TimeSpan Left => Midnight.Left + (Today - Midnight.Today);

    public string GetStrTodayDate() => Today.ToString(DayForm, CultureInfo.InvariantCulture);
    public DayOfWeek GetDayOfWeek() => Today.DayOfWeek;

    public int GetDayOfWeekMissionCount() => dataSource?.GetDayOfWeekMissionCount() ?? 0;
    public string GetMissionItemSpriteName() => dataSource?.GetMissionItemSpriteName() ?? "";
    public string GetMissionProgressItemSpriteName() => dataSource?.GetMissionProgressItemSpriteName() ?? "";
    public int GetRewardCoin() => dataSource?.GetRewardCoin() ?? 0;
    public bool IsOpenEvent(int userLevel) => dataSource is { } source && userLevel >= source.GetEventOpenLevel();
    public bool IsTutorialComplete() => dataSource?.IsTutorialComplete() ?? false;
    public void FinishTutorial() => dataSource?.FinishTutorial();

    /// <summary>0 if the stored count is from another day.</summary>
    public int GetCurrentMissionCount() =>
        dataSource is { } source && source.GetCollectEventDate() == GetStrTodayDate() ? source.GetTodayMissionCount() : 0;

    public bool IsMissionComplete => dataSource != null && GetCurrentMissionCount() >= GetDayOfWeekMissionCount();
    public bool IsRewardComplete => dataSource?.GetCollectEventRewardDate() == GetStrTodayDate();
    public bool IsTodayOpenPopup => dataSource?.GetCollectEventOpenDate() == GetStrTodayDate();

    public void SaveRewardDate() => dataSource?.SetCollectEventRewardDate(GetStrTodayDate());
    public void SaveCollectionPopupOpenDate() => dataSource?.SetCollectEventOpenDate(GetStrTodayDate());

    /// <summary>Adds nothing if the goal is reached already, or if today's date isn't known.</summary>
    public void AddMissionCount(int addCount)
    {
        if (dataSource is not { } source || !ServerTime.Instance.IsValidServerTime || addCount < 0) return;
        ResetCollectEvent();
        if (IsMissionComplete || IsRewardComplete || !source.IsTutorialComplete()) return;
        if (addCount > 0) source.SetTodayMissionCount(source.GetTodayMissionCount() + addCount);
        source.WriteCollectionEventLog(addCount);
    }

    /// <summary>Sets the count to 0 if it's from another day.</summary>
    public void ResetCollectEvent()
    {
        var today = GetStrTodayDate();
        if (dataSource is not { } source || source.GetCollectEventDate() == today) return;
        source.SetCollectEventDate(today);
        source.SetTodayMissionCount(0);
    }
}

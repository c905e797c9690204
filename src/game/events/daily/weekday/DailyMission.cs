using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Events.Daily.Weekday;

/// <summary>
/// The goal of the day. What a level adds only counts once the level is won.
/// It's saved in the same write as the win, and so are the coins if the goal is reached.
/// </summary>
public static class DailyMission
{
    const string Where = "DAILY_MISSION", CutOffKey = "DAILY_MISSION_LEFT";

    static State state => World.Current.Get<State>();
    static CollectionSystem counter => CollectionSystem.Instance;

    /// <summary>What this level has brought so far.</summary>
    public static int ProgressCount => state.Day == counter.Today ? state.Count : 0;
    public static bool IsInit => state.IsInit;

    /// <summary>Opens the daily goal as soon as the date is known, and refreshes the lobby.</summary>
    public static async Task Init()
    {
        await Wait.Until(static () => ServerTime.Instance.IsValidServerTime);
        counter.SetDataSource(new DailyMissionDataSource());
        counter.ResetCollectEvent();
        ResetProgress();
        state.IsInit = true;
        await Wait.Until(static () => DataManager.Instance.IsInitialized);
        CountCutOff();
        if (LevelPage.IsCurrent) LevelPage.coreFlowPage?.Refresh();
    }

    /// <summary>Lets the first visit to the lobby wait for the goal, at most five seconds. Doesn't wait if the player has no goal yet.</summary>
    internal static Task Ready()
    {
        const double patience = 5;
        var end = World.Current.Clock.RealTime + patience;
        return Wait.Until(() => IsEventOpen
            || DataManager.PlayedMaxLevel < DailyMissionDataSource.OpenLevel
            || LevelPage.Visits > 1
            || World.Current.Clock.RealTime >= end);
    }

    static bool HasLevel => DataManager.Instance.IsInitialized && counter.IsOpenEvent(DataManager.PlayedMaxLevel);
    public static bool IsEventOpen => IsInit && HasLevel;
    public static bool IsRewardable => IsEventOpen && counter.IsMissionComplete && !counter.IsRewardComplete;

    /// <summary>Coins that the player has won but not seen yet. Doesn't ask `IsEventOpen`, as the start needs them before the levels are known.</summary>
    public static int CoinsToShow => counter is { IsMissionComplete: true, IsRewardComplete: false } ? counter.GetRewardCoin() : 0;
    public static bool CanShowProgress => ProgressCount > 0 && IsEventOpen && !counter.IsMissionComplete && !counter.IsRewardComplete;
    public static DailyMissionDataSource? Source => counter.GetDataSource() as DailyMissionDataSource;

    static int Target => counter.GetDayOfWeekMissionCount();
    public static float TodayProgressValue => counter.GetCurrentMissionCount() / (float)Math.Max(1, Target);
    public static string TodayProgressString => Text(counter.GetCurrentMissionCount(), Target);
    internal static string Text(int count, int target) => string.Create(CultureInfo.InvariantCulture, $"{count}/{target}");

    public static int IsLevelOkay => HasLevel ? 1 : 0;
    public static int HasAnyProgress => ProgressCount > 0 ? 1 : 0;
    public static int RewardAble => counter.IsRewardComplete ? 0 : 1;
    public static int IsValidSeverTime => ServerTime.Instance.IsValidServerTime ? 1 : 0;

    // ---- While a level is played ----

    public static void ResetProgress() => (state.Count, state.Day, state.IsOpen) = (0, counter.Today, IsEventOpen);

    /// <summary>Called up to a hundred times in a cascade, so it must be quick. Bonus time doesn't count, nor does another weekday's goal.</summary>
    public static void AddProgress(DayOfWeek dayOfWeek, int count)
    {
        var today = counter.Today;
        if (dayOfWeek != today.DayOfWeek || !state.IsOpen && !IsEventOpen || GorvUtils.GM is { State: GORV_GAMESTATE.BONUS }) return;
        if (state.Day != today) (state.Day, state.Count) = (today, 0);
        state.Count += count;
    }

    /// <summary>The part of `ProgressCount` that today's goal still needs.</summary>
    public static int ApplyProgressCount => Math.Max(0, Math.Min(ProgressCount, Target - counter.GetCurrentMissionCount()));

    /// <summary>Adds the level's progress to the goal, and gives the coins if that reaches it. Returns how much was added, or -1.</summary>
    public static int ConfirmProgress()
    {
        var count = IsEventOpen ? ApplyProgressCount : 0;
        if (count == 0) return -1;
        Preferences.Together(() =>
        {
            counter.AddMissionCount(count);
            state.Count = 0;
            if (counter.IsMissionComplete) Trade.Give([new(counter.GetRewardCoin()) { Where = Where }]);
        });
        return count;
    }

    /// <summary>For developers.</summary>
    public static void CompleteTodayMission()
    {
        AddProgress(counter.GetDayOfWeek(), 200);
        ConfirmProgress();
    }

    // ---- What it hears of levels ----

    static bool IsSolving => GorvUtils.GM is { isSolverMode: true };

    // False in weekend levels, which have rewards of their own, and while the solver plays.
    static bool IsCounting => PlayPage.Mode != GameMode.Challenge && !IsSolving;

    public static void OnBegun(Level level, GameMode mode)
    {
        ResetProgress();
        var board = GorvUtils.GM;
        board.DailyProgress ??= static (day, count) => { if (IsCounting) AddProgress(day, count); };
        board.ClearDecided = moves =>
        {
            if (!IsCounting) return;
            if (!level.record.Cleared || mode == GameMode.Master) AddProgress(DayOfWeek.Wednesday, moves);
            if (IsEventOpen && CanGive(level.record.Grade, mode == GameMode.Master))
                Preferences.Together(static () => PrefsUtil.SetObject(CutOffKey, new CutOff(counter.Today, ProgressCount)));
        };
        if (mode == GameMode.Master || mode == GameMode.Default && !level.record.Played && !level.record.Cleared)
            AddProgress(DayOfWeek.Friday, 1);
    }

    /// <summary>Called within the write that saves a win. A level that had three stars before counts again only once all levels have three.</summary>
    public static void OnWon(ClearInfo win)
    {
        state.Gained = null;
        if (!IsCounting)
        {
            // The statistics cover all wins, also those that bring the goal no nearer.
            if (!IsSolving) SendCustomLog(win);
            return;
        }
        var isNew = CanGive(win.prevGrade, win.isMasterLevel);
        if (!IsEventOpen)
        {
            // A win that was cut off is saved by the next start, before the goal is open. `CountCutOff` counts it later,
            // but only here it's known whether Sunday's goal gets another level.
            if (win.currGrade == 3 && PrefsUtil.GetObject<CutOff>(CutOffKey) is { Day.DayOfWeek: DayOfWeek.Sunday } cutOff)
                PrefsUtil.SetObject(CutOffKey, cutOff with { Count = cutOff.Count + 1 });
            return;
        }
        Preferences.DeleteKey(CutOffKey);
        if (isNew && win.currGrade == 3) AddProgress(DayOfWeek.Sunday, 1);
        SendCustomLog(win);
        var before = counter.GetCurrentMissionCount();
        if (isNew && CanShowProgress && ConfirmProgress() is > 0 and var count) state.Gained = Told(before, count);
    }

    static bool CanGive(int grade, bool isMaster) => grade < 3 || isMaster || DataManager.IsAcheiveAll;

    /// <summary>The progress of a won level, stored until the win itself is saved, in case the game is cut off in between.</summary>
    public sealed record CutOff(DateTime Day, int Count);

    static void CountCutOff()
    {
        if (PrefsUtil.GetObject<CutOff>(CutOffKey) is not { } cutOff) return;
        Preferences.Together(() =>
        {
            Preferences.DeleteKey(CutOffKey);
            var now = (state.Day, state.Count);
            (state.Day, state.Count) = (cutOff.Day, cutOff.Count);
            ConfirmProgress();
            (state.Day, state.Count) = now;
        });
    }

    /// <summary>What a win added to the goal, for `AchieveProgressPopup`. It has all texts of its day, as midnight may pass before it's shown.</summary>
    public sealed record Gain(int Before, int Count, int Target, string Title, string Item, string Badge);

    static Gain Told(int before, int count) =>
        new(before, count, Target, Source!.GetDayOfWeekMissionTitle(), Source.GetMissionItemSpriteName(), Source.GetBadgeSpriteName());

    public static Gain? TakeGain()
    {
        var gained = state.Gained;
        state.Gained = null;
        return gained;
    }

    static void SendCustomLog(ClearInfo win)
    {
        if (!IsEventOpen) return;
        var (count, coming) = (counter.GetCurrentMissionCount(), ApplyProgressCount);
        AnalyticsHelper.LogEvent(
            "Dailymission",
            counter.GetDayOfWeek().ToString(),
            coming.ToString(CultureInfo.InvariantCulture),
            string.Create(CultureInfo.InvariantCulture, $"{Math.Min(Target, count + coming)}_{Target}"),
            LevelEx.GetLogInfo(win.level, PlayPage.Mode),
            count >= Target ? "1" : "0",
            string.Create(CultureInfo.InvariantCulture, $"{IsLevelOkay}_{HasAnyProgress}_{RewardAble}_{IsValidSeverTime}"));
    }

    sealed class State
    {
        public bool IsInit, IsOpen;
        public int Count;
        public DateTime Day;
        public Gain? Gained;
    }
}

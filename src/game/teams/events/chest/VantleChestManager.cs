using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using Glintmoor.Game.Teams.Events.Chest.Server;

namespace Glintmoor.Game.Teams.Events.Chest;

/// The team chest, as the game knows it: all that the members win fills it, and each who has helped may open its boxes.
public sealed partial class VantleChestManager : Singleton<VantleChestManager>
{
    public const int unlockLevel = 27;
    const double LooksEvery = 60;
    static readonly string[] timers = ["ready_linebreaker_timer", "ready_rainbow_timer", "ready_bombbreaker_timer"];

    static Vantle.TeamDBController teams => Vantle.TeamDBController.Instance;
    int newest, asked;

    public VantleChestState State { get; set; }
    public VantleChestProgress Progress { get; set; }

    /// What the player's wins have brought since he last saw his trophies fly.
    public int VantleChestPoint { get => outbox.News; set => outbox.News = value; }

    /// Told after every answer.
    public event Action? Changed;

    public void SetState(VantleChestState newState)
    {
        Debugger.Assert(
            newState.HasData,
            $"{nameof(VantleChestManager)} :: {nameof(SetState)} :: newState.EventId is null or empty or whitespace.");
        State = newState;
    }

    public void SetProgress(VantleChestProgress progress)
    {
        Debugger.Assert(
            progress.HasData,
            $"{nameof(VantleChestManager)} :: {nameof(SetProgress)} :: progress.TeamId is null or empty or whitespace.");
        Progress = progress;
    }

    public static bool IsUnlockedLevel => DataManager.Instance.IsInitialized && DataManager.PlayedMaxLevel >= unlockLevel;

    /// Whether its time is over. Nobody moves it by the clock of his machine.
    public bool IsOver => Left <= TimeSpan.Zero;
    public TimeSpan Left => State.ChestEndTime.ToDateTime() - ServerTime.Instance.GetServerTime();

    /// By which it's known whether he has seen how it ended.
    public string Ending => $"chest {State.EventId}";

    /// What's known of the team belongs to the present chest and to the player's present team.
    public bool IsKnown => State.HasData && Progress.HasData && Progress.EventId == State.EventId && Progress.TeamId == teams.MyData.TeamId;

    /// So many of the trophies are the player's own.
    public static int GetMyTrophyCount(VantleChestProgress progress) =>
        progress.Members?.FirstOrDefault(static m => m.UserId == TorvaneHelper.UserId)?.ContributedPointCount ?? 0;

    /// Something there is his, and he hasn't taken it yet.
    public bool HasReward => IsKnown
        && GetMyTrophyCount(Progress) > 0
        && (Progress.CanAccessPublicReward && Progress.HasClaimablePublicReward() || IsPlaceRewardable);
    public bool IsPlaceRewardable => IsKnown
        && Progress.TotalPoints >= Progress.LargestGoalCount()
        && Progress.HasClaimablePrivateReward()
        && Progress.CanAccessPrivateReward;

    // ---- Asking ----

    /// Which chest there is, and how far the team has come. False where nobody answers.
    public async Task<bool> RefreshAsync()
    {
        if (!teams.IsOpen || string.IsNullOrWhiteSpace(TorvaneHelper.SessionKey)) return false;
        var (own, before, claimed) = (++asked, sent, claims);
        var (error, state) = await QarnVantlechestServerConnector.GetOngoingAsync(TorvaneHelper.SessionKey, new());
        if (error != DBErrorCode.None || !state.HasData) return false;
        var team = teams.MyData.TeamId;
        var (teamError, progress) = string.IsNullOrWhiteSpace(team)
            ? default
            : await QarnVantlechestServerConnector.ClickBadgeAsync(TorvaneHelper.SessionKey, new(state.EventId, team));
        // A later question may have been answered before this one.
        if (own < newest) return true;
        newest = own;
        SetState(state);
        if (teamError == DBErrorCode.None && progress.HasData)
        {
            // What was asked before a win or a claim knows nothing of it.
            if (before != sent) return await RefreshAsync();
            SetProgress(progress);
            arrived = GetMyTrophyCount(progress);
            if (claimed == claims && !isClaiming) SettleClaims();
        }
        Changed?.Invoke();
        _ = outbox.Deliver();
        return teamError == DBErrorCode.None;
    }

    /// As soon as the account is there, and whenever the player finds another team.
    public static void Listen()
    {
        Vantle.TeamDBController.OnMyDataValueChanged.AddListener(static (_, _) =>
        {
            // What he won before that was known is no team's.
            if (teams.IsKnown && !teams.HasTeam) Instance.outbox.Clear();
            if (IsUnlockedLevel && (!Instance.State.HasData || teams.HasTeam && !Instance.IsKnown)) _ = Instance.RefreshAsync();
        });
        LevelPage.Entered += static () =>
        {
            if (IsUnlockedLevel) _ = Instance.RefreshAsync();
        };
        Instance.Changed += static () =>
        {
            if (LevelPage.IsCurrent && !PageManager.IsChanging) LevelPage.coreFlowPage?.Refresh();
        };
        _ = Flow.Run(Follow);
    }

    /// The next chest begins also in a game that's never closed.
    static async Task Follow()
    {
        while (true)
        {
            await Wait.RealSeconds(LooksEvery);
            if (LevelPage.IsCurrent && IsUnlockedLevel && Instance.IsOver) await Instance.RefreshAsync();
        }
    }

    // ---- Pictures ----

    public static string GetChestSpriteName(int chestNumber, bool isOpen) =>
        $"img_chest_{chestNumber switch { 1 => "green", 2 => "blue", _ => "pink" }}_{(isOpen ? "open" : "close")}";

    public static string? GetSpriteName(VantleChestRewardInfo? info) => info?.itemId switch
    {
        { } id when timers.Contains(id) => id.Replace("_timer", ""),
        "ready_linebreaker" or "ready_rainbow" or "ready_bombbreaker" or "rainbow" or "hammer" => info.itemId,
        "cross_hammer" => "crosshammer",
        "coin" => info.count > 10 ? "coin04" : "coin01",
        _ => null,
    };
}

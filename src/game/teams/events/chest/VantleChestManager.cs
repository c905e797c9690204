using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using Glintmoor.Game.Teams.Events.Chest.Server;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>The team chest: the trophies that all members win fill it, and each who has helped may open its boxes.</summary>
public sealed partial class VantleChestManager : Singleton<VantleChestManager>
{
    public const int unlockLevel = 27;
    const double LooksEvery = 60;
    static readonly string[] timers = ["ready_linebreaker_timer", "ready_rainbow_timer", "ready_bombbreaker_timer"];

    static Vantle.TeamDBController teams => Vantle.TeamDBController.Instance;
    int newest, asked;

    public VantleChestState State { get; set; }
    public VantleChestProgress Progress { get; set; }

    /// <summary>The player's trophies that have reached the service since they last saw some fly to the badge.</summary>
    public int VantleChestPoint { get => outbox.News; set => outbox.News = value; }

    /// <summary>Raised after each answer of the service.</summary>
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

    public static bool IsUnlockedLevel => DataManager.PlayedMaxLevel >= unlockLevel;

    /// <summary>Whether the chest's time is over, by the service's clock: the player could change their device's.</summary>
    public bool IsOver => Left <= TimeSpan.Zero;
    public TimeSpan Left => State.ChestEndTime.ToDateTime() - ServerTime.Instance.GetServerTime();

    /// <summary>Names this chest for `Endings`, which remembers whether the player has seen how it ended.</summary>
    public string Ending => $"chest {State.EventId}";

    /// <summary>True if `Progress` belongs to the present chest and to the player's present team.</summary>
    public bool IsKnown => State.HasData && Progress.HasData && Progress.EventId == State.EventId && Progress.TeamId == teams.MyData.TeamId;

    /// <summary>How many of the chest's trophies the player has won.</summary>
    public static int GetMyTrophyCount(VantleChestProgress progress) =>
        progress.Members?.FirstOrDefault(static m => m.UserId == TorvaneHelper.UserId)?.ContributedPointCount ?? 0;

    /// <summary>True if there's a prize that the player hasn't taken yet.</summary>
    public bool HasReward => IsKnown
        && GetMyTrophyCount(Progress) > 0
        && (Progress.CanAccessPublicReward && Progress.HasClaimablePublicReward() || IsPlaceRewardable);
    public bool IsPlaceRewardable => IsKnown
        && Progress.TotalPoints >= Progress.LargestGoalCount()
        && Progress.HasClaimablePrivateReward()
        && Progress.CanAccessPrivateReward;

    // ---- Asking ----

    /// <summary>Loads the present chest, and how far the team has come. Returns false if the service hasn't answered.</summary>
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
            // Trophies were sent meanwhile, which this answer may lack.
            if (before != sent) return await RefreshAsync();
            SetProgress(progress);
            arrived = GetMyTrophyCount(progress);
            if (claimed == claims && !isClaiming) SettleClaims();
        }
        Changed?.Invoke();
        _ = outbox.Deliver();
        return teamError == DBErrorCode.None;
    }

    /// <summary>Loads the chest as soon as the account is there, when the player changes the team, and when they enter the lobby.</summary>
    public static void Listen()
    {
        Vantle.TeamDBController.OnMyDataValueChanged.AddListener(static (_, _) =>
        {
            // Trophies from before it was known that the player has no team belong to nobody.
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

    // Looks for the next chest once a minute, since the game may stay open when one ends.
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

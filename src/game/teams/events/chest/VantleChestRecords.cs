/*
 * Holds what the game knows about a team's chest: the chest itself, the team's progress, the
 * prizes and the members who contributed. VantleChestProgress answers its questions by looking
 * through its boxes at each call, so a claim noted on a box through UpdateClaimInfo shows in the
 * next answer without a new progress being built. Both structs can be empty, and HasData on each
 * tells whether there is anything to read.
 */
namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>The present chest, as the service describes it. Times are milliseconds in UTC.</summary>
public readonly record struct VantleChestState(
    string? EventId,
    long ChestStartTime,
    long ChestEndTime,
    bool IsAlive,
    long UpdatedTime,
    long CreatedTime,
    int DownGradeTier,
    IReadOnlyList<RewardNotTaken>? NotTakenReward)
{
    /// <summary>
    /// A default state has a null EventId and so no data, though its times read as 0 and IsAlive as
    /// false.
    /// </summary>
    public bool HasData => !string.IsNullOrWhiteSpace(EventId);
    public bool HasNotTakenReward => NotTakenReward is { Count: > 0 };
}

public sealed record RewardNotTaken(string? TeamId, string? EventId, DateTime CreatedDate);

/// <summary>How far the player's team has come with its chest.</summary>
public readonly record struct VantleChestProgress(
    string? TeamId,
    string? EventId,
    string? TeamName,
    int BadgeIndex,
    int TotalPoints,
    int Tier,
    IReadOnlyList<PublicReward>? PublicRewards,
    IReadOnlyList<PrivateReward>? PrivateRewardsInfo,
    PrivateReward? MyPrivateReward,
    IReadOnlyList<TeamChestMember>? Members,
    bool CanContribute,
    bool CanAccessPublicReward,
    bool CanAccessPrivateReward)
{
    /// <summary>
    /// Replaces a missing list with an empty one, so that the questions below needn't check for
    /// null.
    /// </summary>
    IReadOnlyList<PublicReward> Boxes => PublicRewards ?? [];

    public bool HasData => !string.IsNullOrWhiteSpace(TeamId);
    /// <summary>
    /// Max throws on an empty sequence of ints, hence the check before it. Goals of 50, 300 and 120
    /// give 300, whatever their order.
    /// </summary>
    public int LargestGoalCount() => Boxes.Count > 0 ? Boxes.Max(static r => r.GoalCount) : 0;

    public bool HasClaimablePublicReward() => Boxes.Any(static r => r.CanClaim);
    /// <summary>
    /// False both without a private prize and with one already claimed, since the pattern doesn't
    /// match null.
    /// </summary>
    public bool HasClaimablePrivateReward() => MyPrivateReward is { DidClaim: false };
    public List<PublicReward> GetClaimablePublicRewards() => [.. Boxes.Where(static r => r.CanClaim)];
    /// <summary>
    /// Also true when there are no boxes, because All holds for an empty list.
    /// DidClaimAllPublicRewards behaves the same way.
    /// </summary>
    public bool DidAchieveAllTheGoals() => Boxes.All(static r => r.DidAchieve);
    public bool DidClaimAllPublicRewards() => Boxes.All(static r => r.DidClaim);
}

/// <summary>A prize: its items and their counts, in the order in which they're shown.</summary>
public class VantleChestReward(Dictionary<string, int> prizes)
{
    /// <summary>
    /// The dictionary is kept, not copied, so a later change by whoever passed it shows here too.
    /// </summary>
    public Dictionary<string, int> Prizes { get; } = prizes;
}

/// <summary>A box that opens for the whole team.</summary>
public sealed class PublicReward(Dictionary<string, int> prizes, string? dbId, int goalCount, bool didAchieve, DateTime? achievedDate)
    : VantleChestReward(prizes)
{
    public string? DBId { get; } = dbId;
    public int GoalCount { get; } = goalCount;
    public bool DidAchieve { get; } = didAchieve;
    public DateTime? AchievedDate { get; } = achievedDate;
    public bool DidClaim { get; private set; }

    /// <summary>
    /// UpdateClaimInfo(true) turns this off; UpdateClaimInfo(false) makes an achieved box claimable
    /// again.
    /// </summary>
    public bool CanClaim => DidAchieve && !DidClaim;
    public void UpdateClaimInfo(bool flag) => DidClaim = flag;
}

/// <summary>The prize for a place among the members.</summary>
public sealed class PrivateReward(Dictionary<string, int> prizes, int ranking, bool didClaim = false, DateTime? claimedDate = null)
    : VantleChestReward(prizes)
{
    public int Ranking { get; } = ranking;
    public bool DidClaim { get; } = didClaim;
    public DateTime? ClaimedDate { get; } = claimedDate;
}

public sealed class TeamChestMember(string? userId, string? displayName, int contributedPointCount, DateTime latestContributedDateTime)
{
    /// <summary>
    /// Null becomes empty text, because a dictionary lookup by this id would throw on null.
    /// </summary>
    public string UserId { get; } = userId ?? "";
    public string DisplayName { get; } = displayName ?? "";
    public int ContributedPointCount { get; } = contributedPointCount;
    public DateTime? LatestContributedDateTime { get; } = latestContributedDateTime;
}

public enum RewardType { COUNT, TIME, TIMER }

public sealed record VantleChestRewardInfo(RewardType type, string itemId, int count);

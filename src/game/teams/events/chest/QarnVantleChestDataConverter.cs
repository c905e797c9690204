/*
 * Maps the service's wire records onto the chest state and progress that the game works with. One
 * path turns a `GetOngoingResponse` into the running event and its untaken prizes. The other turns
 * a `ClickBadgeResponse` into the team's progress, built from the team's records first and marked
 * with the player's own claims afterwards. Nothing is stored here, but the checks on the player's
 * claims read the current team from `TeamDBController`. A gap such as a missing team throws, and
 * `QarnVantlechestServerConnector` turns that into UnknownError.
 */
using System.Globalization;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>Turns the service's answers into the game's records. Throws if an answer lacks something.</summary>
public static class QarnVantleChestDataConverter
{
    const string ChestEventType = "chest";
    const char multipleItemSeparatorChar = '|', ItemSeparatorChar = ':';

    // ---- What goes to the service and comes back: the names and their order are those of the wire ----

    public sealed record GetOngoingRequest;
    public sealed record ClickBadgeRequest(string? eventId, string? teamId);
    public sealed record UpdatePointRequest(string? eventId, string? teamId, int point);
    public sealed record GetRewardRequest(string? eventId, string? teamId, int tier, string? reward);
    public sealed record GetContributionRewardRequest(string? teamId, string? eventId, string? ranking);
    public sealed record CompleteEventRequest(string? teamId, string? eventId);

    /// <summary>
    /// Derived answers pass nothing to this constructor, so both values stay null until the reply's
    /// own values are set. A null `result` counts as a failure in the connector.
    /// </summary>
    public record Response(string? result = null, string? reason = null)
    {
        protected virtual string Title => GetType().Name;
        /// <summary>
        /// Sealed, so that derived records don't get a ToString of their own that lists their
        /// properties.
        /// </summary>
        public sealed override string ToString() => $"{Title}[result:{result}, reason:{reason}]";
    }

    public sealed record GetOngoingResponse(List<Unrewarded>? unrewarded, Events? events) : Response;

    /// <summary>
    /// `myrewardInfo` is nested by team id, then tier, then box, and holds the player's own
    /// records, also those from other teams.
    /// </summary>
    public sealed record ClickBadgeResponse(
        Team? team,
        List<Member>? members,
        Dictionary<string, Dictionary<string, Dictionary<string, Reward>>>? myrewardInfo,
        Dictionary<string, Reward>? myContributionRewardInfo) : Response
    {
        protected override string Title => "MemberClickBadgeResponse";
    }

    public sealed record Unrewarded(string? _id, string? teamId, string? eventId, string? eventType, bool eventStatus, DateTime createdAt);
    public sealed record Events(Chest? chest);
    public sealed record Chest(
        string? _id, string? type, DateTime startTime, DateTime endTime, DateTime lastJoinTime,
        bool isAlive, DateTime updatedAt, DateTime createdAt, int downgradeTier);
    /// <summary>
    /// `rewardInfo` is nested by tier, then box id. `contributionRewardInfo` goes from a place to
    /// its fields, of which "item" is read.
    /// </summary>
    public sealed record Team(
        string? teamId,
        string? name,
        int point,
        Dictionary<string, Dictionary<string, Reward>>? rewardInfo,
        Dictionary<string, Dictionary<string, string>>? contributionRewardInfo,
        Dictionary<string, string>? metaData,
        DateTime createdAt,
        DateTime updatedAt);
    public sealed record Member(string? userId, string? name, int point, DateTime pointUpdatedAt);
    /// <summary>
    /// Used for the team's boxes and for the player's own records alike: `BoxOf` reads `opened`,
    /// while the player's claims are read from `rewarded`.
    /// </summary>
    public sealed record Reward(string? item, int goal, bool opened, DateTime? openedTime, bool rewarded, DateTime? rewardedTime);

    // ---- The event ----

    public static VantleChestState ConvertGetOngoingResponseToVantleChestState(GetOngoingResponse reply)
    {
        const string name = $"{nameof(QarnVantleChestDataConverter)} :: {nameof(ConvertGetOngoingResponseToVantleChestState)} :: ";
        if (reply.events?.chest is not { } chest)
        {
            // Having no chest isn't an error: the connector passes the empty state on with None,
            // and `unrewarded` isn't looked at.
            Engine.Log.Warning(name + "event has no chest data.");
            return default;
        }
        Debugger.Assert(!string.IsNullOrEmpty(chest._id), name + "chest event id is null");
        // A null `unrewarded` makes `Where` throw an ArgumentNullException, so the whole answer
        // fails, even if the chest itself is complete.
        return new(
            chest._id,
            chest.startTime.ToTimestamp(),
            chest.endTime.ToTimestamp(),
            chest.isAlive,
            chest.updatedAt.ToTimestamp(),
            chest.createdAt.ToTimestamp(),
            chest.downgradeTier,
            ConvertUnrewarded(reply.unrewarded!));
    }

    /// <summary>Chests with prizes that the player hasn't taken, the oldest first. Other events are left out.</summary>
    public static List<RewardNotTaken> ConvertUnrewarded(List<Unrewarded> unrewarded) =>
        [.. unrewarded.Where(static u => u.eventType == ChestEventType)
            .Select(static u => new RewardNotTaken(u.teamId, u.eventId, u.createdAt))
            .OrderBy(static r => r.CreatedDate)];

    // ---- The team ----

    public static VantleChestProgress ConvertClickBadgeResponseToVantleChestProgress(ClickBadgeResponse reply, string? eventId)
    {
        var team = reply.team!;
        Debugger.Assert(
            !string.IsNullOrEmpty(team.teamId),
            $"{nameof(QarnVantleChestDataConverter)} :: {nameof(ConvertClickBadgeResponseToVantleChestProgress)} :: teamId id is null");
        // The tier is the first key of `rewardInfo`, so an empty dictionary throws here. A missing
        // "badgeIndex" throws too, but one that isn't a number becomes 0.
        var progress = new VantleChestProgress(
            team.teamId,
            eventId,
            team.name,
            Number(team.metaData!["badgeIndex"]),
            team.point,
            Number(team.rewardInfo!.First().Key),
            GetPublicRewardInfos(reply),
            GetPrivateRewardsInfos(reply),
            GetContributionReward(reply),
            GetEventMembers(reply),
            CanContribute(reply),
            CanAccessPublicReward(reply),
            CanAccessPrivateReward(reply));
        // `progress` is a struct, yet its list holds `PublicReward` objects that the copy shares,
        // so marks made in the call show in the value returned below.
        UpdateClaimedRewardInfo(progress, reply);
        return progress;
    }

    /// <summary>
    /// Lenient on purpose of its callers: "-3" gives -3, while null, " 5", "1,000" and numbers too
    /// large for an int give 0 instead of an exception.
    /// </summary>
    static int Number(string? text) =>
        int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number) ? number : 0;

    public static List<PublicReward>? GetPublicRewardInfos(ClickBadgeResponse reply)
    {
        var tiers = reply.team!.rewardInfo!;
        // Puts the boxes of all tiers into one list, in the order in which the dictionaries yield
        // them. `UpdateClaimedRewardInfo` later pairs them by position.
        if (tiers.Count > 0) return [.. tiers.Values.SelectMany(static tier => tier).Select(static box => BoxOf(box.Key, box.Value))];
        Debugger.Assert(false, $"{nameof(QarnVantleChestDataConverter)} :: {nameof(GetPublicRewardInfos)} :: rewardInfo count is zero.");
        return null;
    }

    /// <summary>
    /// The box's key becomes the `DBId` that a claim sends back to the service, so it has to stay
    /// unchanged.
    /// </summary>
    static PublicReward BoxOf(string id, Reward box) =>
        new(ConvertItemFromResponseItem(box.item!), id, box.goal, box.opened, box.openedTime);

    public static List<PrivateReward>? GetPrivateRewardsInfos(ClickBadgeResponse reply)
    {
        var places = reply.team!.contributionRewardInfo!;
        if (places.Count == 0) return null;
        // Stricter than `Number`: a place that isn't a number throws here, as a prize without a
        // valid place couldn't be matched to a member.
        return [.. places.Select(static place => new PrivateReward(
            ConvertItemFromResponseItem(place.Value["item"]), int.Parse(place.Key, CultureInfo.InvariantCulture)))];
    }

    /// <summary>
    /// Takes only the first entry; `Select` is lazy, so further ones aren't even converted.
    /// </summary>
    public static PrivateReward? GetContributionReward(ClickBadgeResponse reply) =>
        reply.myContributionRewardInfo!.Select(static place => PrizeOf(place.Key, place.Value)).FirstOrDefault();

    /// <summary>
    /// `rewarded` becomes `DidClaim`, which decides whether `ClaimPlaceAsync` sends a request.
    /// </summary>
    static PrivateReward PrizeOf(string place, Reward prize) =>
        new(ConvertItemFromResponseItem(prize.item!), Number(place), prize.rewarded, prize.rewardedTime);

    public static List<TeamChestMember> GetEventMembers(ClickBadgeResponse reply)
    {
        Debugger.Assert(
            reply.members!.Count > 0,
            $"{nameof(QarnVantleChestDataConverter)} :: {nameof(GetEventMembers)} :: member count is zero.");
        // Keeps the service's order; whoever needs a ranking has to sort.
        return [.. reply.members.Select(static m => new TeamChestMember(m.userId, m.name, m.point, m.pointUpdatedAt))];
    }

    public static bool CanContribute(ClickBadgeResponse reply) => true;
    public static bool CanAccessPrivateReward(ClickBadgeResponse reply) => true;

    /// <summary>
    /// Read anew at each use from the player's data, not from the reply's team.
    /// </summary>
    static string OwnTeam => Vantle.TeamDBController.Instance.MyData.TeamId;

    /// <summary>False if the player has already opened boxes with another team during this event.</summary>
    public static bool CanAccessPublicReward(ClickBadgeResponse reply)
    {
        if (reply.myrewardInfo!.Count < 2) return true;
        // Without a team, all records count as another team's. For example, with own team B, a
        // rewarded box under A makes the result false, while one under B doesn't matter.
        var elsewhere = reply.myrewardInfo.Where(static team => !Vantle.TeamDBController.Instance.HasTeam || team.Key != OwnTeam);
        var boxes = elsewhere.SelectMany(static team => team.Value.Values).SelectMany(static tier => tier.Values);
        return !boxes.Any(static box => box.rewarded);
    }

    /// <summary>Marks the boxes that the player has opened. Their records come in any order, while the boxes are ordered by their goals.</summary>
    public static void UpdateClaimedRewardInfo(VantleChestProgress progress, ClickBadgeResponse reply)
    {
        // Without records for this team, the boxes keep the state that they were built with.
        if (!reply.myrewardInfo!.TryGetValue(OwnTeam, out var tiers)) return;
        // Only the first tier's records are used, and an empty dictionary throws. Records with
        // goals 300, 100 and 200 are paired with the first three boxes as 100, 200 and 300.
        var own = tiers.First().Value.Values.OrderBy(static r => r.goal);
        // `Zip` stops at the shorter list, so boxes without a record stay as they are.
        foreach (var (reward, mine) in progress.PublicRewards!.Zip(own)) reward.UpdateClaimInfo(mine.rewarded);
    }

    /// <summary>Reads a prize such as "coin:100|hammer:2".</summary>
    public static Dictionary<string, int> ConvertItemFromResponseItem(string item)
    {
        var prizes = new Dictionary<string, int>();
        foreach (var part in item.Split(multipleItemSeparatorChar))
        {
            var pieces = part.Split(ItemSeparatorChar);
            // `Add` throws if a prize is named twice, and a part without ":" has no second piece
            // and throws as well. An amount that can't be read becomes 0, so "coin:x" gives coin
            // 0.
            prizes.Add(pieces[0], Number(pieces[1]));
        }
        return prizes;
    }
}

/*
 * Bundles a boat race's ranking document, leaderboard and prize answer, and works out from them
 * what the screens show. State, prize and the player's own boat are computed at each read by
 * static helpers, which take missing data to mean "not joined" or "no prize". `KeldorRaceUser`
 * picks the race's document out of the rankings and builds the leaderboard's rows as
 * `KeldorRaceItemData`, the type that the search for the player's own row casts to. It also turns
 * the highest cleared level into a tier, which decides how many points a prize takes.
 */
using System.Globalization;
using Glintmoor.Game.Account;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Competition.Races.Ranking.Keldor;

namespace Glintmoor.Game.Competition.Races.Boat;

public enum LeaderBoardState { NotJoined, Progressing, Finished }

/// <summary>A race as its screens show it: its season, the boats, and the prize once it's over.</summary>
public sealed class KeldorRaceData(
    RankingDocument? rankingDocument, LeaderboardData? leaderboardData, ReceiveRewardResult? receiveRewardResult)
{
    public RankingDocument? RankingDocument { get; private set; } = rankingDocument;
    public LeaderboardData? LeaderboardData { get; } = leaderboardData;

    /// <summary>The service's answer about the player's prize; null until the race is over.</summary>
    public ReceiveRewardResult? ReceiveRewardResult { get; } = receiveRewardResult;

    /// <summary>
    /// Swaps the document alone. `State`, `HasReward` and `Mine` don't read it, so they stay as
    /// they were, while the time to join and the prizes by place follow the new document.
    /// </summary>
    public void ChangeRankingDocument(RankingDocument? newRankingDocument) => RankingDocument = newRankingDocument;

    public LeaderBoardState State => KeldorRaceDataHelper.GetLeaderBoardState(LeaderboardData);
    /// <summary>
    /// Needs both a successful answer and at least one prize in it. A success with an empty prize
    /// list counts as no reward, which lets `IsWithoutReward` become true once the race is over.
    /// </summary>
    public bool HasReward =>
        ReceiveRewardResult is { result: ReceiveRewardResultType.Success } reward && KeldorRaceDataHelper.HasReward(reward.rewardInfo);

    /// <summary>True if the race is over and surely has no prize for the player. Stays false if the service hasn't answered.</summary>
    public bool IsWithoutReward => State == LeaderBoardState.Finished
        && !HasReward
        && ReceiveRewardResult is { IsAllowRemoveCacheBeforeClaim: true } or { result: ReceiveRewardResultType.Success };

    /// <summary>Names this race for `Endings`, which remembers whether the player has seen how it ended.</summary>
    public string Ending => $"boats {LeaderboardData?.groupId}";

    public KeldorRaceItemData? Mine => KeldorRaceDataHelper.GetMyItemData(LeaderboardData);
}

/// <summary>A boat in the race: its lane, its player and their team.</summary>
public sealed class KeldorRaceItemData : KeldorItemData
{
    /// <summary>
    /// Stays null until `SetData` meets a team in the metadata.
    /// </summary>
    TeamInfo? teamInfo;

    public string TeamId { get; private set; } = "";
    public string TeamName { get; private set; } = "";
    public int TeamBadgeIndex { get; private set; }
    public bool HasTeam { get; private set; }
    public bool IsMe { get; private set; }
    public int LaneNumber { get; private set; }

    /// <summary>The service has the name with which the player joined. They may have chosen another one since.</summary>
    public override string Name => IsMe ? Leagues.Leaderboard.ExternalFunctionsDelegate.Name : base.Name;
    public override TeamInfo? TeamInfo => teamInfo;

    public static KeldorRaceItemData Create(string name, LeaderboardValue leaderboardValue, int rank)
    {
        var made = new KeldorRaceItemData();
        made.SetData(name, leaderboardValue, rank);
        return made;
    }

    /// <summary>
    /// Copies the service's row into this one. A null row leaves the fields untouched. Team and
    /// lane are only written if the metadata has them, so on a second call without them the earlier
    /// values remain.
    /// </summary>
    public override void SetData(string name, LeaderboardValue leaderboardValue, int rank)
    {
        Debugger.Verbose($"KeldorRaceItemData :: SetData({name}, {leaderboardValue}, {rank})");
        Debugger.Assert(leaderboardValue != null, "KeldorRaceItemData :: SetData : leaderboardValue is null");
        if (leaderboardValue == null) return;
        UserId = leaderboardValue.userId;
        // Goes to the inherited setter, as only the getter is overridden here. On the player's own
        // row the getter passes over this value.
        Name = name;
        Score = leaderboardValue.score;
        Rank = rank;
        MetaData = leaderboardValue.metaData;
        // The pattern also fails for missing metadata, a missing entry or an entry of another
        // type. The boat then gets no team from this call.
        if (MetaData?.GetValueOrDefault("teamInfo") is Dictionary<string, object?> team)
        {
            teamInfo = new(team);
            TeamId = teamInfo.teamId;
            TeamName = teamInfo.teamName;
            // A negative badge becomes 0, so the index can't fall below the first one.
            TeamBadgeIndex = Math.Max(0, teamInfo.teamBadge);
            // The id decides, not the entry: with an empty `teamId`, `TeamInfo` is set but
            // `HasTeam` is false.
            HasTeam = teamInfo.teamId.Length > 0;
        }
        if (MetaData.Number("laneNumber") is { } lane) LaneNumber = lane;
        // Has to come after `UserId` is set, since that's what is compared with the player's id.
        IsMe = KeldorRaceDataHelper.IsMyItemData(this);
        Debugger.Verbose($"KeldorRaceItemData :: SetData : this:{this}");
    }

    public override string ToString() =>
        $"KeldorRaceItemData[laneNumber: {LaneNumber}, userId:{UserId}, name:{Name}, score:{Score}, rank:{Rank}, isMe:{IsMe}, "
            + $"hasTeam:{HasTeam}, teamId:{TeamId}, teamName:{TeamName}, teamBadge:{TeamBadgeIndex}]";
}

/// <summary>Helpers that read a race's data.</summary>
public static class KeldorRaceDataHelper
{
    public const string MaxScoreKey = "goal", MinimumScoreToClaimRewardKey = "minimumLevelToClaimReward", RaceRankingType = "race";
    /// <summary>
    /// Stands in for a missing goal and also for a missing minimum score.
    /// </summary>
    internal const int DefaultMaxScore = 15;

    public static string UserId => TorvaneHelper.UserId ?? "";

    /// <summary>
    /// The goal from the document's metadata. A long counts only from 2 to `int.MaxValue`, so the
    /// cast can't overflow: a long 20 gives 20, while a long 1, a text or a missing entry gives 15.
    /// </summary>
    public static int GetMaxScore(RankingDocument? document) => document?.metaData?.GetValueOrDefault(MaxScoreKey) switch
    {
        int goal => goal,
        long goal and > 1 and <= int.MaxValue => (int)goal,
        _ => DefaultMaxScore,
    };

    public static bool HasReward(Dictionary<string, int>? rewardDict) => rewardDict is { Count: > 0 };

    /// <summary>
    /// Rows are checked before `isOver`, so a board that is null or empty means not joined, even if
    /// it's marked as over.
    /// </summary>
    public static LeaderBoardState GetLeaderBoardState(LeaderboardData? board) =>
        board is not { itemDatas.Count: > 0 } ? LeaderBoardState.NotJoined
            : board.isOver ? LeaderBoardState.Finished
            : LeaderBoardState.Progressing;

    /// <summary>The moment to which the lobby and the events tab count down: the last one to join or, once the player has joined, the end.</summary>
    public static DateTime CountsDownTo(RankingDocument document, LeaderBoardState state) =>
        state == LeaderBoardState.NotJoined && document.isJoinable ? document.lastTimeToJoin : document.endTime;

    public static bool IsValidRaceData(KeldorRaceData? data) => data != null;
    public static bool IsValidRankingDocument(KeldorRaceData? data) => data?.RankingDocument != null;
    public static bool IsJoinAble(KeldorRaceData? data) => data?.RankingDocument?.isJoinable == true;
    public static bool IsValidLeaderBoard(KeldorRaceData? data) => data?.LeaderboardData is { itemDatas.Count: > 0 };
    public static bool IsRaceOver(KeldorRaceData? data) => data?.State == LeaderBoardState.Finished;
    public static bool IsValidRewardResult(KeldorRaceData? data) => data?.ReceiveRewardResult != null;

    /// <summary>
    /// An empty id matches nobody. Without the length check, a row with an empty id would pass for
    /// the player's whenever `UserId` falls back to "".
    /// </summary>
    public static bool IsMyItemData(KeldorItemData itemData) => itemData.UserId is { Length: > 0 } id && id == UserId;
    /// <summary>
    /// Takes the first row with the player's id. Null if there is none, or if that row isn't a
    /// `KeldorRaceItemData`.
    /// </summary>
    public static KeldorRaceItemData? GetMyItemData(IEnumerable<KeldorItemData>? rows) =>
        rows?.FirstOrDefault(IsMyItemData) as KeldorRaceItemData;
    public static KeldorRaceItemData? GetMyItemData(LeaderboardData? board) => GetMyItemData(board?.itemDatas);

    /// <summary>
    /// Looks up the points needed for a prize under the player's tier, written as text: tier 2
    /// reads the entry "2". Without a table or an entry for the tier it's 15.
    /// </summary>
    public static int GetMinimumScoreToRequireReward(RankingDocument document, IKeldorUser user)
    {
        var tiers = document.metaData?.GetValueOrDefault(MinimumScoreToClaimRewardKey) as Dictionary<string, object?>;
        return tiers?.Number(user.GetTier(document).ToString(CultureInfo.InvariantCulture)) ?? DefaultMaxScore;
    }

    /// <summary>The prize for the player's present place. Null if they have too few points for one.</summary>
    public static Dictionary<string, int>? GetMyReceivableReward(KeldorRaceData? data, IKeldorUser? user)
    {
        Debugger.Assert(data != null, "KeldorRaceDataHelper Invalid keldorRaceData");
        if (data?.RankingDocument is not { } document) return null;
        // A missing user or row is logged, too few points aren't. The minimum itself is enough:
        // with a minimum of 10, a score of 10 in place 2 brings the prize listed under "2".
        if (user == null) Debugger.Warning("KeldorRaceDataHelper :: GetMyReceivableReward : user is null");
        else if (data.Mine is not { } mine) Debugger.Warning("KeldorRaceDataHelper :: GetMyReceivableReward : myItemData is null");
        else if (mine.Score >= GetMinimumScoreToRequireReward(document, user)) return PrizeOf(document, mine.Rank);
        return null;
    }

    /// <summary>
    /// Prizes are keyed by the place as text, from "1" on for the winner. A place without an entry
    /// gives null.
    /// </summary>
    internal static Dictionary<string, int>? PrizeOf(RankingDocument? document, int rank) =>
        document?.rewardInfo?.GetValueOrDefault(rank.ToString(CultureInfo.InvariantCulture));

    public static string RankToString(int rank) => rank switch { 0 => "", 1 => "1st", 2 => "2nd", 3 => "3rd", _ => $"{rank}th" };
}

/// <summary>Tells the service's client, `KeldorHelper`, which of the rankings is the boat race, and how it scores.</summary>
[SendInterface(typeof(IKeldorUser))]
public sealed class KeldorRaceUser : IKeldorUser
{
    public string Key => KeldorRaceHelper.RaceKeyString;
    public int SubmitScoreDelta => 1;
    public int AllowedLocalServerScoreDiffWithBackup => int.MaxValue;

    public string Name => Leagues.Leaderboard.ExternalFunctionsDelegate.Name;

    /// <summary>
    /// Tiers start at 1 and rise by one for each leading bound that the player has reached. With
    /// bounds 50, 100 and 200 and level 120 cleared, two are reached, so it's tier 3. Counting
    /// stops at the first bound not reached, so the bounds must ascend. Without bounds it's tier 1.
    /// </summary>
    public int GetTier(RankingDocument? targetRanking)
    {
        Debugger.Assert(targetRanking != null, "KeldorRaceUser :: GetTier : Invalid Input");
        var bounds = targetRanking?.tierClassificationInfo ?? [];
        return 1 + bounds.TakeWhile(static b => b <= KeldorRaceHelper.GetHighestClearedLevel()).Count();
    }

    /// <summary>
    /// The first match wins; null if no ranking is the boat race.
    /// </summary>
    public RankingDocument? SelectRanking(RankingDocument[] rankings) => Array.Find(rankings, IsTarget);
    /// <summary>
    /// Type and id must both fit. The id is the key, a hyphen and the ranking's own season number,
    /// so season 7 has to end in "-7".
    /// </summary>
    public bool IsTarget(RankingDocument ranking) =>
        ranking.rankingType == KeldorRaceDataHelper.RaceRankingType && ranking.rankingId == $"{Key}-{ranking.seasonNumber}";
    public KeldorItemData CreateKeldorItemData(string name, LeaderboardValue leaderboardValue, int rank) =>
        KeldorRaceItemData.Create(name, leaderboardValue, rank);
}

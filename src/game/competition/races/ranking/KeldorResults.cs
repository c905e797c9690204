/*
 * Turns the service's text replies about joining a race and about its prize into enum values that
 * callers can branch on. Each record's constructor passes the reply to its Read, which looks at
 * result first and at reason only where that leaves the case open. Texts must match exactly,
 * including upper and lower case, and whatever isn't listed becomes one of the unknown cases.
 */
using Glintmoor.Game.Competition.Races.Ranking.Keldor;

namespace Glintmoor.Game.Competition.Races.Ranking;

public enum JoinResultType
{
    /// <summary>
    /// Join goes by the board and not by this value: with rows in the reply it stores the race for
    /// AlreadyJoined as for Success.
    /// </summary>
    Success, AlreadyJoined,
    FailUnknownReasonCase, FailInvalidInput, FailNoRankingAvailable, FailCannotRegisterToThisRanking, FailServerException,
    /// <summary>
    /// All but the last come from Join itself, which gives up before there's a reply to read.
    /// </summary>
    FailGetRankingsIsNull, FailRegisterIsNull, FailCouldNotFindTargetRanking, FailInitialize, FailUnknownResultCase,
}

public enum ReceiveRewardResultType
{
    Success, SuccessButNotRanked,
    FailUnknowReasonCase, FailInvalidInput, FailRankingNotFound, FailStillOngoing, FailAlreadyClaimed,
    FailServerException, FailUnknownResultCase,
}

/// <summary>How joining a race ended, and who else is in it.</summary>
public sealed record JoinResult(JoinResultType result, LeaderboardData? leaderboardData)
{
    public JoinResult(RegisterResult reply, LeaderboardData? board) : this(Read(reply), board) { }

    static JoinResultType Read(RegisterResult reply) => reply.result switch
    {
        "success" => JoinResultType.Success,
        "In a group" => JoinResultType.AlreadyJoined,
        "failure" => GetDetailResultFromFailureReason(reply.reason),
        _ => JoinResultType.FailUnknownResultCase,
    };

    /// <summary>
    /// A missing reason, null, ends in the last case.
    /// </summary>
    public static JoinResultType GetDetailResultFromFailureReason(string? reason) => reason switch
    {
        "" => JoinResultType.FailServerException,
        "invalid input" => JoinResultType.FailInvalidInput,
        "No Ranking Available" => JoinResultType.FailNoRankingAvailable,
        "Cannot register to this ranking" => JoinResultType.FailCannotRegisterToThisRanking,
        _ => JoinResultType.FailUnknownReasonCase,
    };
}

/// <summary>The answer to the question for a prize. `rewardInfo` has its items in the order in which they're shown.</summary>
public sealed record ReceiveRewardResult(ReceiveRewardResultType result, Dictionary<string, int>? rewardInfo)
{
    public ReceiveRewardResult(ReceiveRewardResponse reply) : this(Read(reply), reply.reward) { }

    /// <summary>
    /// Success alone means that a prize waits for Confirm, so the race's data may go only after
    /// that.
    /// </summary>
    public bool IsAllowRemoveCacheAfterClaim => result == ReceiveRewardResultType.Success;
    /// <summary>
    /// True where nothing is left to claim. For FailStillOngoing or a server error neither property
    /// allows the removal, so the prize can be asked for again later.
    /// </summary>
    public bool IsAllowRemoveCacheBeforeClaim =>
        result is ReceiveRewardResultType.SuccessButNotRanked or ReceiveRewardResultType.FailRankingNotFound
            or ReceiveRewardResultType.FailAlreadyClaimed;

    static ReceiveRewardResultType Read(ReceiveRewardResponse reply) => reply.result switch
    {
        "success" => reply.reason == "not ranked" ? ReceiveRewardResultType.SuccessButNotRanked : ReceiveRewardResultType.Success,
        "failure" => GetDetailResultFromFailureReason(reply.reason),
        _ => ReceiveRewardResultType.FailUnknownResultCase,
    };

    public static ReceiveRewardResultType GetDetailResultFromFailureReason(string? reason) => reason switch
    {
        "" => ReceiveRewardResultType.FailServerException,
        "invalid input" => ReceiveRewardResultType.FailInvalidInput,
        "ranking not found" => ReceiveRewardResultType.FailRankingNotFound,
        "Ranking is still ongoing" => ReceiveRewardResultType.FailStillOngoing,
        "rewards have been claimed by the user" => ReceiveRewardResultType.FailAlreadyClaimed,
        _ => ReceiveRewardResultType.FailUnknowReasonCase,
    };
}

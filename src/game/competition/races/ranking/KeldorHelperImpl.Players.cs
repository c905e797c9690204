using System.Globalization;
using Glintmoor.Game.Account;
using Glintmoor.Game.Competition.Races.Ranking.Keldor;

namespace Glintmoor.Game.Competition.Races.Ranking;

/// <summary>The player's part in a race: joining, sending points, and the prize.</summary>
public sealed partial class KeldorHelperImpl
{
    public KeldorMyData? GetMyData(IKeldorUser user)
    {
        Check(user);
        return myDataStorage.GetMyData(user.Key);
    }

    /// <summary>Waits until the races were compared with the service, which may restore lost data.</summary>
    public async Task<KeldorMyData?> GetMyDataAsync(IKeldorUser user)
    {
        Check(user);
        await HasTried();
        return GetMyData(user);
    }

    public async Task<JoinResultType> Join(IKeldorUser user)
    {
        Check(user);
        await HasTried();
        if (CurrentState != KeldorState.Ready) return JoinResultType.FailInitialize;
        if (await rankingsCache.GetDataAsync() is not { } rankings) return JoinResultType.FailGetRankingsIsNull;
        if (SelectTargetRanking(user, rankings) is not { } target) return JoinResultType.FailCouldNotFindTargetRanking;
        if (await Register(user, target) is not { } reply) return JoinResultType.FailRegisterIsNull;
        var told = TransformLeaderboardData(user, reply.group, reply.rankingGroup, reply.remainingTime, reply.isOver);
        var joined = new JoinResult(reply, told);
        if (joined.leaderboardData is not { } board) return joined.result;
        var own = KeldorMyData.Create(target);
        CreateLeaderboardCache(user, own).ForceUpdate(board);
        myDataStorage.Add(user.Key, own);
        myDataStorage.Save();
        // Now that the player has joined, the service sends their own race's end with the ranking.
        rankingsCache.ReserveUpdate();
        return joined.result;
    }

    public async Task<RegisterResult?> Register(IKeldorUser user, RankingDocument ranking)
    {
        Check(user);
        if (!await TorvaneHelper.WaitReady()) return null;
        var tier = user.GetTier(ranking).ToString(CultureInfo.InvariantCulture);
        return await Backend.Register(SessionKey, new(DeviceId, ranking.rankingId, tier, user.Name));
    }

    /// <summary>Adds points. They are saved before the first `await`, so a caller can save them together with other things.</summary>
    public async Task<LeaderboardData?> Submit(IKeldorUser user)
    {
        if (await SubmitInternal(user) is not { } board) return null;
        if (GetMyData(user) is { } own) own.lastSubmittedScore = own.score;
        myDataStorage.Save();
        return board;
    }

    async Task<LeaderboardData?> SubmitInternal(IKeldorUser user)
    {
        Check(user, nameof(Submit));
        if (GetMyData(user) is not { } own) return null;
        if (own.score - own.lastSubmittedScore < user.AllowedLocalServerScoreDiffWithBackup) own.AppendScore(user.SubmitScoreDelta);
        myDataStorage.Save();
        if (!await TorvaneHelper.WaitReady() || await GetTargetRanking(user) is not { } target) return null;
        return await Send(user, own, target, nameof(Submit));
    }

    /// <summary>The standings of the player's group. Points that the service doesn't know yet are sent on the way.</summary>
    public async Task<LeaderboardData?> GetLeaderboardData(IKeldorUser user)
    {
        Check(user);
        await HasTried();
        if (CurrentState != KeldorState.Ready || GetLeaderboardCache(user) is not { } cache) return null;
        var board = await cache.GetDataAsync();
        if (board is not { isOver: false } || GetMyData(user) is not { isNeedSubmit: true } own) return board;
        own.isNeedSubmit = false;
        return await SubmitWithoutIncreaseScore(user, false) ?? board;
    }

    async Task<LeaderboardData?> GetMyGroupRankingData(IKeldorUser user)
    {
        Check(user);
        if (!await TorvaneHelper.WaitReady() || await GetTargetRanking(user) is not { } target) return null;
        var reply = await Backend.GetMyGroup(SessionKey, new(DeviceId, target.rankingId));
        if (reply?.result == "failure") Debugger.Verbose($"[keldor-base] GetMyGroupRankingData fail : reason : {reply.reason}");
        return reply is null or { result: "failure" }
            ? null
            : TransformLeaderboardData(user, reply.group, reply.ranking, reply.remainingTime, reply.isOver);
    }

    public async Task<Dictionary<string, Dictionary<string, int>>?> GetRewardsInfo(IKeldorUser user) =>
        (await GetTargetRanking(user))?.rewardInfo;

    /// <summary>Asks what the player's place brings. It's only claimed by `Confirm`.</summary>
    public async Task<ReceiveRewardResult?> ReceiveReward(IKeldorUser user) =>
        await GetTargetRanking(user) is { rankingId: { } id } ? await ReceiveReward(id) : null;

    /// <summary>Asks what the player's place in this ranking brings, even if the ranking isn't listed any more.</summary>
    public async Task<ReceiveRewardResult?> ReceiveReward(string rankingId) =>
        await TorvaneHelper.WaitReady() && await Backend.ReceiveReward(SessionKey, new(DeviceId, rankingId)) is { } reply
            ? new(reply)
            : null;

    /// <summary>Tells the service that the player has seen how the race ended. From then on the prize counts as claimed.</summary>
    public async Task<bool> Confirm(IKeldorUser user) =>
        await TorvaneHelper.WaitReady()
            && await GetTargetRanking(user) is { } target
            && await Backend.Confirm(SessionKey, new(DeviceId, target.rankingId)) is { result: "success" };
}

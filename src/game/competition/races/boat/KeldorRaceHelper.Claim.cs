using Glintmoor.Game.Competition.Races.Ranking;

namespace Glintmoor.Game.Competition.Races.Boat;

/// The prize crosses from the service into the wallet exactly once, whatever gets lost on the way.
public static partial class KeldorRaceHelper
{
    const string ClaimKind = "boat race";

    /// Whether it's in the wallet now. It goes on to its end, whoever has asked; whoever asks again meanwhile gets the same answer.
    public static Task<bool> ClaimAsync(KeldorRaceData data) =>
        state.Claiming is { IsCompleted: false } running ? running : state.Claiming = WithCancellation(_ => Claim(data), default);

    static async Task<bool> Claim(KeldorRaceData data)
    {
        // One whose answer was lost comes first.
        await SettleAsync();
        if (!data.HasReward || data.ReceiveRewardResult?.rewardInfo is not { } prize) return false;
        if (data is not { RankingDocument.rankingId: { } ranking, LeaderboardData.groupId: { } race }) return false;
        state.IsClaiming = true;
        try
        {
            if (!ServiceClaim.Note(ClaimKind, new(race, prize) { Place = ranking })) return false;
            return await ConfirmAsync() ? ServiceClaim.Grant(ClaimKind, RaceKeyString) : await Settle();
        }
        finally { state.IsClaiming = false; }
    }

    /// Finds out how a claim ended whose answer never came. However many ask, it's one question.
    static Task<bool> SettleAsync() =>
        state.IsClaiming ? Task.FromResult(false)
            : state.Settling is { IsCompleted: false } running ? running
            : state.Settling = Settle();

    static async Task<bool> Settle()
    {
        if (ServiceClaim.Open(ClaimKind) is not { } claim) return false;
        var known = await WithCancellation(_ => client.ReceiveReward(claim.Place), default);
        switch (known?.result)
        {
            case ReceiveRewardResultType.Success or ReceiveRewardResultType.SuccessButNotRanked:
                ServiceClaim.Forget(ClaimKind);
                return false;
            // It was given, or another race has begun since; or nobody remembers it, who could pay it later.
            case ReceiveRewardResultType.FailAlreadyClaimed
                or ReceiveRewardResultType.FailStillOngoing
                or ReceiveRewardResultType.FailRankingNotFound:
                return ServiceClaim.Grant(ClaimKind, RaceKeyString);
            default: return false;
        }
    }
}

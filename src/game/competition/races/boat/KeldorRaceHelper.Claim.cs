using Glintmoor.Game.Competition.Races.Ranking;

namespace Glintmoor.Game.Competition.Races.Boat;

/// <summary>Claims the race's prize, so that the player gets it exactly once, even if a request or an answer is lost.</summary>
public static partial class KeldorRaceHelper
{
    const string ClaimKind = "boat race";

    /// <summary>Returns whether the player has the prize now. A claim runs to its end; further calls meanwhile return the same task.</summary>
    public static Task<bool> ClaimAsync(KeldorRaceData data) =>
        state.Claiming is { IsCompleted: false } running ? running : state.Claiming = WithCancellation(_ => Claim(data), default);

    static async Task<bool> Claim(KeldorRaceData data)
    {
        // An earlier claim whose answer was lost has to be settled first.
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

    // Finds out how a claim ended whose answer was lost. Calls meanwhile share one request.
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
            // The service has given the prize already, or won't offer it again. So the player gets it now.
            case ReceiveRewardResultType.FailAlreadyClaimed
                or ReceiveRewardResultType.FailStillOngoing
                or ReceiveRewardResultType.FailRankingNotFound:
                return ServiceClaim.Grant(ClaimKind, RaceKeyString);
            default: return false;
        }
    }
}

using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Teams.Events.Chest.Server;
using static Glintmoor.Game.Teams.Events.Chest.QarnVantleChestDataConverter;

namespace Glintmoor.Game.Teams.Events.Chest;

/// Prizes cross from the service into the wallet exactly once, whatever gets lost on the way.
public sealed partial class VantleChestManager
{
    const string BoxClaim = "team chest", PlaceClaim = "team chest place", Where = "TEAM_CHEST";

    bool isClaiming;
    int claims;
    string granted = "";

    static string IdOf(VantleChestProgress progress, string? prize) => $"{progress.EventId}|{progress.TeamId}|{prize}";
    static string IdOf(VantleChestProgress progress, PrivateReward place) => IdOf(progress, $"#{place.Ranking}");

    /// Whether the box's prizes are in the wallet now. It goes on to its end, whoever has asked.
    public Task<bool> ClaimBoxAsync(int box)
    {
        var chest = Progress;
        if (chest.PublicRewards?.ElementAtOrDefault(box) is not { CanClaim: true } reward) return Task.FromResult(false);
        var request = new GetRewardRequest(chest.EventId, chest.TeamId, chest.Tier, reward.DBId);
        return Claim(
            BoxClaim,
            new(IdOf(chest, reward.DBId), reward.Prizes),
            () => QarnVantlechestServerConnector.GetRewardAsync(TorvaneHelper.SessionKey, request));
    }

    /// The same for what his place among the members brings.
    public Task<bool> ClaimPlaceAsync()
    {
        var chest = Progress;
        if (chest.MyPrivateReward is not { DidClaim: false } reward) return Task.FromResult(false);
        var request = new GetContributionRewardRequest(chest.TeamId, chest.EventId, $"{reward.Ranking}");
        return Claim(
            PlaceClaim,
            new(IdOf(chest, reward), reward.Prizes),
            () => QarnVantlechestServerConnector.GetContributionReward(TorvaneHelper.SessionKey, request));
    }

    Task<bool> Claim(string kind, ServiceClaim claim, Func<Task<DBResult>> ask) => Flow.Apart(() => Bring(kind, claim, ask));

    async Task<bool> Bring(string kind, ServiceClaim claim, Func<Task<DBResult>> ask)
    {
        // Whoever has left the popup and comes back may press a second time.
        await Wait.Until(() => !isClaiming);
        if (granted == claim.Id) return true;
        // One whose answer was lost comes first.
        if (ServiceClaim.Open(kind) != null) await RefreshAsync();
        if (isClaiming || ServiceClaim.Open(kind) != null) return granted == claim.Id;
        isClaiming = true;
        claims++;
        try
        {
            if (!ServiceClaim.Note(kind, claim)) return false;
            if ((await ask()).error == DBErrorCode.None)
            {
                _ = Flow.Run(Later);
                return Grant(kind, claim);
            }
        }
        finally
        {
            isClaiming = false;
            claims++;
        }
        await RefreshAsync();
        return granted == claim.Id;

        // Once all is taken, the next chest comes.
        async Task Later()
        {
            await Wait.Tick();
            await RefreshAsync();
        }
    }

    /// It's known at once, whenever the next answer comes.
    bool Grant(string kind, ServiceClaim claim)
    {
        granted = claim.Id;
        Progress.PublicRewards?.FirstOrDefault(r => IdOf(Progress, r.DBId) == claim.Id)?.UpdateClaimInfo(true);
        if (Progress.MyPrivateReward is { } mine && IdOf(Progress, mine) == claim.Id)
            Progress = Progress with { MyPrivateReward = new(mine.Prizes, mine.Ranking, true) };
        return ServiceClaim.Grant(kind, Where);
    }

    /// What waits there still can be claimed again. Anything else was given: a chest stays only until all is taken.
    void SettleClaims()
    {
        if (ServiceClaim.Open(BoxClaim) is { } box)
            Settle(BoxClaim, box, Progress.PublicRewards!.FirstOrDefault(r => IdOf(Progress, r.DBId) == box.Id) is not { DidClaim: false });
        if (ServiceClaim.Open(PlaceClaim) is { } place)
            Settle(PlaceClaim, place, !place.Id.StartsWith(IdOf(Progress, "")) || Progress.MyPrivateReward is { DidClaim: true });
    }

    void Settle(string kind, ServiceClaim claim, bool wasGiven)
    {
        if (wasGiven) Grant(kind, claim);
        else ServiceClaim.Forget(kind);
    }
}

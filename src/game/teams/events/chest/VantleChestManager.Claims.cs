using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Teams.Events.Chest.Server;
using static Glintmoor.Game.Teams.Events.Chest.QarnVantleChestDataConverter;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>Claims the chest's prizes, so that the player gets each exactly once, even if a request or an answer is lost.</summary>
public sealed partial class VantleChestManager
{
    const string BoxClaim = "team chest", PlaceClaim = "team chest place", Where = "TEAM_CHEST";

    bool isClaiming;
    int claims;
    string granted = "";

    static string IdOf(VantleChestProgress progress, string? prize) => $"{progress.EventId}|{progress.TeamId}|{prize}";
    static string IdOf(VantleChestProgress progress, PrivateReward place) => IdOf(progress, $"#{place.Ranking}");

    /// <summary>Claims a box. Returns whether the player has its prizes now. A claim runs to its end, even if the popup closes.</summary>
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

    /// <summary>Claims the prize for the player's place among the members. Returns whether the player has it now.</summary>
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
        // A player who has left the popup and comes back may click a second time.
        await Wait.Until(() => !isClaiming);
        if (granted == claim.Id) return true;
        // An earlier claim whose answer was lost has to be settled first.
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

        // Loads the chest anew: after the last prize, the service sends the next one.
        async Task Later()
        {
            await Wait.Tick();
            await RefreshAsync();
        }
    }

    // Gives the player a prize, and marks it as claimed at once, without waiting for the service's next answer.
    bool Grant(string kind, ServiceClaim claim)
    {
        granted = claim.Id;
        Progress.PublicRewards?.FirstOrDefault(r => IdOf(Progress, r.DBId) == claim.Id)?.UpdateClaimInfo(true);
        if (Progress.MyPrivateReward is { } mine && IdOf(Progress, mine) == claim.Id)
            Progress = Progress with { MyPrivateReward = new(mine.Prizes, mine.Ranking, true) };
        return ServiceClaim.Grant(kind, Where);
    }

    // Settles claims whose answer was lost. A prize that `Progress` still offers can be claimed again; any other was given, and is
    // granted now.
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

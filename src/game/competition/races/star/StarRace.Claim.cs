using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Data;
using Glintmoor.Messages.EntryProtocol;

namespace Glintmoor.Game.Competition.Races.Star;

/// <summary>Claims the race's prize, so that the player gets it exactly once, even if a request or an answer is lost.</summary>
public static partial class StarRace
{
    const string ClaimKind = "star race";

    /// <summary>Claims the prize. Returns it if the player has it now, else null. A claim runs to its end; calls meanwhile return the same task.</summary>
    public static Task<RewardData.Item?> ClaimAsync() =>
        state.Claiming is { IsCompleted: false } running ? running : state.Claiming = Claim();

    static async Task<RewardData.Item?> Claim()
    {
        // The race is loaded first, as an outdated place would have the wrong prize.
        if (UserIdManager.Instance.GetCurrentUserId() is not { } userId || !await ReadyAsync(true, false, false) || !IsRewardable)
            return null;
        var (table, place) = (manager.CurrStarRush!, manager.State!.CurrRanking);
        var prize = GetRewardByDayOfWeek(place);
        if (!Note(table, prize) && !Preferences.CanSave) return null;
        state.IsClaiming = true;
        state.Claims++;
        Log(table, place);
        int index = -1;
        ErrorCode code;
        try { code = await Answered(async () => { (var error, index) = await manager.RequestGetReward(userId); return error; }); }
        finally { state.IsClaiming = false; }
        if (code == ErrorCode.NetworkError)
        {
            // The next answer tells whether the prize was given.
            await ReadyAsync(true, false, false);
            return ServiceClaim.Open(ClaimKind) == null && !IsRewardable ? prize : null;
        }
        if (code != ErrorCode.None)
        {
            ServiceClaim.Forget(ClaimKind);
            return null;
        }
        // The backend decides for which place it pays.
        if (index + 1 != place) Note(table, prize = GetRewardByDayOfWeek(index + 1));
        ServiceClaim.Grant(ClaimKind, Where);
        // This also sends stars that were won before the claim: they begin the next race.
        _ = ReadyAsync(true, false, false);
        return prize;
    }

    static bool Note(StarRushTable table, RewardData.Item? prize) => ServiceClaim.Note(ClaimKind, new(table.UId, prize switch
    {
        null => [],
        { coinCount: > 0 } => new() { [Goods.Coin] = prize.coinCount },
        _ => new() { [prize.itemName!] = prize.itemCount },
    }));

    // Settles a claim whose answer was lost. If the race still offers its prize, it can be claimed again; else it was given, and is
    // granted now.
    static void SettleClaim()
    {
        if (ServiceClaim.Open(ClaimKind) is not { } claim) return;
        if (manager is { State.CurrRanking: > 0, CurrStarRush: { MyData.IsRewarded: false } table } && table.UId == claim.Id)
            ServiceClaim.Forget(ClaimKind);
        else ServiceClaim.Grant(ClaimKind, Where);
    }

    static void Log(StarRushTable table, int place)
    {
        var (first, last) = (Preferences.GetInt(StarRaceNotiPopup.StartLevelKey), DataManager.PlayedMaxLevel);
        AnalyticsHelper.LogEvent(
            "Starrace",
            $"{table.StartTime}_{table.EndTime}",
            table.UId,
            table.Tier,
            table.MyData?.StarCount ?? 0,
            place,
            string.Create(CultureInfo.InvariantCulture, $"{first}_{last}"));
    }
}

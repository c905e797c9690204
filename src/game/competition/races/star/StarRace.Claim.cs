using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Data;
using Glintmoor.Messages.EntryProtocol;

namespace Glintmoor.Game.Competition.Races.Star;

/// The prize crosses from the backend into the wallet exactly once, whatever gets lost on the way.
public static partial class StarRace
{
    const string ClaimKind = "star race";

    /// The prize that is in the wallet now. It goes on to its end, whoever has asked; whoever asks again meanwhile gets the same answer.
    public static Task<RewardData.Item?> ClaimAsync() =>
        state.Claiming is { IsCompleted: false } running ? running : state.Claiming = Claim();

    static async Task<RewardData.Item?> Claim()
    {
        // An old place would bring an old prize.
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
            // The next answer tells whether it was given.
            await ReadyAsync(true, false, false);
            return ServiceClaim.Open(ClaimKind) == null && !IsRewardable ? prize : null;
        }
        if (code != ErrorCode.None)
        {
            ServiceClaim.Forget(ClaimKind);
            return null;
        }
        // Which place is paid is up to the backend.
        if (index + 1 != place) Note(table, prize = GetRewardByDayOfWeek(index + 1));
        ServiceClaim.Grant(ClaimKind, Where);
        // Stars that were won before he read how it ended begin the next race.
        _ = ReadyAsync(true, false, false);
        return prize;
    }

    static bool Note(StarRushTable table, RewardData.Item? prize) => ServiceClaim.Note(ClaimKind, new(table.UId, prize switch
    {
        null => [],
        { coinCount: > 0 } => new() { [Goods.Coin] = prize.coinCount },
        _ => new() { [prize.itemName!] = prize.itemCount },
    }));

    /// The answer to a claim got lost, and now it's known how the race stands: what waits there still can be claimed again.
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

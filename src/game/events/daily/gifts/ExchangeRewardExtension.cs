using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Events.Daily.Gifts.ExchangeReward;
using Glintmoor.Game.Monetization.Rewards;

namespace Glintmoor.Game.Events.Daily.Gifts;

/// <summary>
/// Rewards that a service keeps for the player, such as those of the Master League. The player owns a reward before its chest opens.
/// `Granted` notes it until the service has confirmed that it's used up, so that nothing is given twice.
/// </summary>
public static class ExchangeRewardExtension
{
    const string GrantedKey = "ExchangeRewardGranted";

    static State state => World.Current.Get<State>();
    static ExchangeRewardManager service => ExchangeRewardManager.Instance;
    static string UserId => UserIdManager.Instance.GetCurrentUserId() ?? "";

    static string[] Granted
    {
        get => Preferences.GetString(GrantedKey).Split(' ', StringSplitOptions.RemoveEmptyEntries);
        set => Preferences.SetString(GrantedKey, string.Join(' ', value));
    }

    /// <summary>All rewards that wait for the player. Returns null if the service didn't answer.</summary>
    public static async Task<IReadOnlyList<Reward>?> CheckRewards()
    {
        await Wait.Until(static () => UserIdManager.Instance.IsUserIdConfirmed);
        var before = Granted;
        if (await service.RequestCheckRewards(UserId) is not { } told) return null;
        // Forget the ids of rewards that the service no longer lists, as new rewards may have the same ids.
        var over = before.Where(uid => !told.Any(r => r.uid == uid)).ToArray();
        if (over.Length > 0) Granted = [.. Granted.Except(over)];
        state.rewardInfos.RemoveAll(r => !told.Any(t => t.uid == r.uid));
        foreach (var reward in told)
            if (Granted.Contains(reward.uid)) await End(reward.uid);
            else if (!state.rewardInfos.Exists(r => r.uid == reward.uid)) state.rewardInfos.Add(reward);
        return state.rewardInfos;
    }

    /// <summary>Gives the player all waiting rewards, each in a chest of type `chestType`.</summary>
    public static async Task CheckAndConsumeRewardWithPopup(string title, string chestType, string where)
    {
        if (state.rewardProcessing || state.rewardInfos.Count == 0) return;
        state.rewardProcessing = true;
        try
        {
            while (state.rewardInfos is [var reward, ..])
            {
                if (!await service.RequestStartConsumeReward(UserId, reward.uid)) return;
                var chest = ConvertRewardToPopupParameter(title, chestType, reward, where);
                state.rewardInfos.Remove(reward);
                Trade.Give(chest.rewardItems, with: () => Granted = [.. Granted, reward.uid]);
                await RewardGetExPopup.Ask(chest);
                await End(reward.uid);
            }
        }
        finally { state.rewardProcessing = false; }
    }

    static async Task End(string uid)
    {
        // If the disk can't save the reward, the service must keep it for the next start.
        if (!Preferences.CanSave) return;
        if (await service.RequestEndConsumeReward(UserId, uid)) Granted = [.. Granted.Where(g => g != uid)];
        else AnalyticsHelper.LogEvent("RewardComsumeFail");
    }

    public static ChestContent ConvertRewardToPopupParameter(string title, string chestType, Reward rewardInfo, string where)
    {
        var items = rewardInfo.items.Select(i => i.itemId == Goods.Coin
            ? new RewardData.Item(i.count) { Where = where }
            : new RewardData.Item(0, i.itemId) { itemCount = i.count, Where = where });
        return new([.. items], title, chestType);
    }

    sealed class State
    {
        public readonly List<Reward> rewardInfos = [];
        public bool rewardProcessing;
    }
}

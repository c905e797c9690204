using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Monetization;

/// <summary>What levels pay once they are cleared: the first chest soon, then one with each episode.</summary>
public sealed class RewardData : Singleton<RewardData>
{
    const int FirstRewardLevel = 8, Episode = DataManager.LevelCountPerEpisode;
    static readonly int[] coinCounts = [10, 15, 20, 25, 30], coinWeights = [24, 22, 20, 18, 16], itemWeights = [25, 20, 13, 20, 12, 10];

    List<int> rewardLevels = [];

    public IReadOnlyList<int> RewardLevels => rewardLevels;

    public void Init() =>
        rewardLevels = [FirstRewardLevel, .. Enumerable.Range(1, DataManager.PlayableMaxLevel / Episode).Select(e => e * Episode)];

    /// <summary>A reward for the player: coins, goods or both.</summary>
    public sealed class Item
    {
        /// <summary>An `itemCount` above this means minutes of unlimited use: 1030 stands for 30 minutes.</summary>
        public const int TimerBase = 1000;
        public static bool IsTimed(string id, int count) => count > TimerBase && id != Goods.Coin;
        public static string NumberOf(string id, int count) => IsTimed(id, count) ? $"{count - TimerBase}M" : $"{count}";

        public int coinCount, itemCount;
        public string? itemName;
        public string? Where { get; set; }

        public Item(int coinCount = 0, string? itemName = null)
        {
            (this.coinCount, this.itemName) = (coinCount, itemName);
            if (!string.IsNullOrEmpty(itemName)) itemCount = 1;
        }

        /// <summary>Grants the reward. Each further call grants it again.</summary>
        public void DoTransaction(bool idDoubleCoinByAD = false, HarrowbyTransactionLogger? logger = null, HarrowbyStatus? status = null) =>
            Trade.Give([this], status, idDoubleCoinByAD, logger: logger);
    }

    public Item GetEpisodeRewardItem(int lvNum)
    {
        if (lvNum > Episode && lvNum % Episode != 0) return new();
        if (lvNum == FirstRewardLevel) return new(30, "hammer") { Where = "clear" };
        return new(GetRewardCoinCount(), GetRewardItemName()) { Where = "clear" };
    }

    public int GetRewardCoinCount() => Wallet.GetItemCount("coin") < 361 ? 30 : coinCounts[GetRandomRewardIndex(coinWeights)];
    public string GetRewardItemName() => Goods.Boosters[GetRandomRewardIndex(itemWeights)];

    public int GetRandomRewardIndex(int[] probabilities)
    {
        var left = World.Current.Effects.Range(0, Math.Max(1, probabilities.Sum()));
        for (var i = 0; i < probabilities.Length; i++)
            if ((left -= probabilities[i]) < 0) return i;
        return 0;
    }

    // ---- Where a level stands between two chests ----

    public int GetEpisodeRewardLevelIndex(int currentGlobalIndex)
    {
        var index = rewardLevels.FindIndex(l => l >= currentGlobalIndex);
        if (index < 0) return -1;
        var level = DataManager.BaseTheme.levels.ElementAtOrDefault(rewardLevels[index] - 1);
        return level is { record.GainedReward: false } ? index : -1;
    }

    public int GetEpisodePrevRewardLevel(int currentGlobalIndex) =>
        GetEpisodeRewardLevelIndex(currentGlobalIndex) is > 0 and var i ? rewardLevels[i - 1] : 0;

    /// <summary>Levels from one chest to the next; -1 when none is left.</summary>
    public int GetEpisodeGoalLevel(int currentGlobalIndex) =>
        GetEpisodeRewardLevelIndex(currentGlobalIndex) is >= 0 and var i
            ? rewardLevels[i] - GetEpisodePrevRewardLevel(currentGlobalIndex)
            : -1;

    /// <summary>Not the rest, but how many levels of the way to the next chest are done with this one. 0 for the level that brings the chest.</summary>
    public int GetEpisodeRestLevel(int currentGlobalIndex)
    {
        var (goal, passed) = (GetEpisodeGoalLevel(currentGlobalIndex), currentGlobalIndex - GetEpisodePrevRewardLevel(currentGlobalIndex));
        return goal switch { -1 => 0, 0 => passed, _ => passed % goal };
    }
}

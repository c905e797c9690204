namespace Glintmoor.Game.Events.Season.Jigsaw;

/// <summary>The contents of a chest, and the number of pieces that earns it.</summary>
public sealed record EventReward(int TaskIndex, RewardData.Item[] RewardList);

/// <summary>The puzzle's prices and chests, the same in each event.</summary>
public sealed class Data
{
    public const int UnlockLevel = 15, PiecesPerChest = 5;
    const string rewardFrom = "valentine_reward";

    /// <summary>What a piece costs.</summary>
    public sealed record Task(int amount);

    public Task[] tasks { get; } = [.. new[] { 1, 2, 2, 3, 4, 2, 5, 6, 3, 4, 3, 2, 3, 2, 3 }.Select(static a => new Task(a))];

    public EventReward[] RewardDatas { get; } =
    [
        new(5, Chest(10, "hammer")),
        new(10, Chest(20, "cross_hammer", "ready_linebreaker")),
        new(15, Chest(30, "hammer", "rainbow", "ready_bombbreaker", "ready_rainbow")),
    ];

    public static int ChestsAt(int pieces) => pieces / PiecesPerChest;

    static RewardData.Item[] Chest(int coins, params string[] items) =>
    [
        new(coins) { Where = rewardFrom },
        .. items.Select(static i => new RewardData.Item(0, i) { Where = rewardFrom }),
    ];
}

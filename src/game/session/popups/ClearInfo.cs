using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Session.Popups;

/// <summary>What a win has brought, and the level's grade before it. Everything is saved already.</summary>
public readonly record struct ClearInfo(
    Level level, int prevGrade, int currGrade, int score,
    int levelNumber, bool isMasterLevel, int masterLevelNumber, ChestStretch? chest = null)
{
    /// <summary>What the coin bank held before and holds now; nothing when this level pays nothing in.</summary>
    public (int Before, int Now)? bank { get; init; }

    /// <summary>Where this level stood in its challenge, if it belongs to one.</summary>
    public PhasePlace? place { get; init; }

    public GameMode mode => place != null ? GameMode.Challenge : isMasterLevel ? GameMode.Master : GameMode.Default;

    /// <summary>What the player calls the level.</summary>
    public string levelName => place?.ToString() ?? (isMasterLevel ? $"Master {masterLevelNumber + 1}" : $"Level {levelNumber}");
}

/// <summary>The way to the next chest: how many of `Goal` levels are won, and what was in the chest if this win has reached it.</summary>
public readonly record struct ChestStretch(int Passed, int Goal, RewardData.Item? Reward);

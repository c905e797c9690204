namespace Glintmoor.Game.Data;

/// An entry of the catalogue: one level with its place among the others.
public sealed class Level
{
    readonly GameData? own;

    public Level() { }

    /// A level whose board is given directly, for trials and tests.
    public Level(GameData board, int globalIndex = 1)
    {
        own = board;
        GlobalIndex = globalIndex;
    }

    /// Counted from 1 across all themes.
    public int GlobalIndex { get; set; }

    public GameData GetGameData() => own ?? throw new InvalidOperationException($"Level {GlobalIndex} has no board.");

    public int StraightFailCount { get; set; }
}

/*
 * Copies a running game into plain objects that can be read later. `GameStateInfo` takes the
 * totals and makes one `BoardStateInfo` for each cell, in the order of `gm.Boards`, on which its
 * indexer relies. Given null, both constructors assert and then leave the default values.
 */
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>A copy of what lay on one cell at some moment.</summary>
public sealed class BoardStateInfo
{
    public BoardStateInfo(Board? cell)
    {
        Debugger.Assert(cell != null, "BoardStateInfo.BoardStateInfo : board is null");
        if (cell == null) return;
        ShadedDurability = cell.ShadedDurability;
        PND = cell.PND;
        PanelDurability = cell.Panel.Durability;
        PanelInfo = cell.Panel.info;
        // Only a filled cell has a piece to read. An empty one leaves `PD` null and both numbers
        // 0, so a colour of 0 alone doesn't prove that there's a piece.
        if (cell.IsFilled) (PD, PieceColor, FallBackTime) = (cell.PD, cell.ColorIndex, cell.Piece!.FallBackTime);
    }

    public int ShadedDurability { get; set; }
    public PanelDefinition? PND { get; set; }
    public int PanelDurability { get; set; }
    public object? PanelInfo { get; set; }
    public PieceDefinition? PD { get; set; }
    public int PieceColor { get; set; }
    public int FallBackTime { get; set; }
}

/// <summary>A copy of a game's state at some moment. It stays the same when the game goes on.</summary>
public sealed class GameStateInfo
{
    public GameStateInfo(GameManager? gm)
    {
        Debugger.Assert(gm != null, "GameStateInfo.GameStateInfo : GameManager is null");
        if (gm == null) return;
        // Comes from a static and not from `gm`, so it's the seed in force when the copy is made.
        Seed = VoskTool.Seed;
        Move = gm.Moves;
        Score = gm.Score;
        PlayTime = gm.PlayTime;
        PenguinMatchCount = gm.PenguinMatchCount;
        // The spread makes a new list; keeping the game's own would let later counts show up here.
        TreasureCounts = [.. gm.TreasureCounts];
        JewelMatchCounts = [.. gm.JewelMatchCounts];
        BlockerCounts = [.. gm.BlockerCounts];
        BoardStateInfos = [.. gm.Boards.Select(static cell => new BoardStateInfo(cell))];
    }

    public int Seed { get; set; }
    public int Move { get; set; }
    public long Score { get; set; }
    public float PlayTime { get; set; }
    public int PenguinMatchCount { get; set; }
    public IReadOnlyList<int> TreasureCounts { get; set; } = [];
    public IReadOnlyList<int> JewelMatchCounts { get; set; } = [];
    public IReadOnlyList<int> BlockerCounts { get; set; } = [];
    public IReadOnlyList<BoardStateInfo> BoardStateInfos { get; set; } = [];

    /// <summary>
    /// Cells lie row by row, nine to a row: x 2, y 3 is index 29. Keep x within 0 to 8, as 9 lands
    /// in the next row.
    /// </summary>
    public BoardStateInfo this[int x, int y] => BoardStateInfos[x + 9 * y];
}

using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Levels;

/// <summary>What holds on every board that waits for a move.</summary>
public static class RestingBoard
{
    // How far a piece may be off its place or size, since it gives a little when it lands.
    const float squash = .15f;

    /// <summary>Returns the first thing that is out of order, or an empty text.</summary>
    public static string Find(GameManager manager)
    {
        foreach (var cell in manager.Boards)
        {
            if (cell.UnstableCount != 0) return $"{cell} still waits for {cell.UnstableCount} hits.";
            if (cell.Piece is not { } piece) continue;
            if (piece.Owner != cell) return $"{cell} holds a piece of another cell.";
            if (!cell.IsFilled) continue;
            if (piece.GO is not { IsActive: true } view) return $"{cell} has a piece that nobody sees.";
            if (Vector2.Distance(view.WorldPosition, cell.Position) > squash) return $"The piece of {cell} lies beside it.";
            if (view.Scale.X / GorvUtils.GetScaleRatio(view, cell.Room) is (< 1 - squash or > 1 + 2 * squash) and var size
                    && !piece.IsListed
                    && !Tweens.Current.IsRunningOn(view))
                return $"The piece of {cell} has {size:F2} of its size.";
            if (cell.IsMatchable && manager.CanBeMatched(cell, cell.ColorIndex, GORV_DIRECTION.NONE)) return $"{cell} stands in a line.";
        }
        return "";
    }
}

/*
 * Pieces that clear the row or column of their cell, alone or merged in pairs. The base class does
 * the clearing and asks `IsRow` which way to go, while the two sealed kinds give that answer and
 * decide in `Fits` which links make them. A single power clears at once; a merged one runs as a
 * coroutine, and both go through `Clear`.
 */
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>Clears a whole line, outwards from its cell.</summary>
public abstract class LinePiece : SpecialPiece
{
    protected LinePiece() => startDelay = .1f;

    protected abstract bool IsRow { get; }

    public override void PerformPower(GamePiece gp)
    {
        Clear(gp.Owner, gp.ColorIndex, IsRow);
        VoskSoundHelper.Play("line");
        Report(gp.Owner, this, SJ_COMBINE_TYPE.L);
    }

    void Clear(Board bd, int color, bool row)
    {
        if (row) EffectManager.ShowHorizontalLineEffect(bd.Position, color, false);
        else EffectManager.ShowVerticalLineEffect(bd.Position, color, false);
        DestroyBySequencial(bd.GetBoardsInDirection(row ? GORV_DIRECTION.LEFT : GORV_DIRECTION.UP), startDelay, sequenceDelay);
        DestroyBySequencial(bd.GetBoardsInDirection(row ? GORV_DIRECTION.RIGHT : GORV_DIRECTION.DOWN), startDelay, sequenceDelay);
    }

    public override bool IsCombinable(GamePiece gp, GamePiece other) => other.PD is LinePiece;

    /// <summary>Two merged line pieces clear a row and a column.</summary>
    public override float PerformCombinationPower(Board from, Board to, GamePiece gp, GamePiece other)
    {
        StartRoutine(CoPerformCombinationPower(from, to, gp, other));
        Report(to, this, SJ_COMBINE_TYPE.L, SJ_COMBINE_TYPE.L, SJ_COMBINE_TYPE.LL);
        // The same .1 seconds that the coroutine waits before it calls `Settle`.
        return startDelay;
    }

    IEnumerator<object?> CoPerformCombinationPower(Board from, Board to, GamePiece gp, GamePiece other)
    {
        // Read before `RemoveBoth`, because `Settle` needs them after the pieces are gone. Both
        // pieces must still have a definition here.
        var (score, color) = (gp.PD!.destroyScore + other.PD!.destroyScore, other.ColorIndex);
        Clear(to, color, IsRow);
        // The negation gives one row and one column whichever kind leads the pair.
        Clear(to, color, !IsRow);
        VoskSoundHelper.Play("line");
        RemoveBoth(from, to);
        yield return WaitCache.WaitForSeconds(startDelay);
        Settle(to, score, color);
    }
}

/// <summary>Made by four jewels in a column, it clears a row.</summary>
public sealed class HorizontalPiece : LinePiece
{
    protected override bool IsRow => true;
    protected override bool UsesX => false;
    /// <summary>
    /// The links leave out the cell itself, so a column of four gives a count of 3.
    /// </summary>
    protected override bool Fits(Board? bd, List<Board> linkX, List<Board> linkY) => linkY.Count >= 3;
}

public sealed class VerticalPiece : LinePiece
{
    protected override bool IsRow => false;
    protected override bool UsesY => false;
    protected override bool Fits(Board? bd, List<Board> linkX, List<Board> linkY) => linkX.Count >= 3;
}

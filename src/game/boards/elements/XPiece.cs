/*
 * Matches the X piece to a crossing of two lines and carries out its power, alone or swapped with
 * another special piece. Both ways run through `PerformXPower`, which sends delayed hits along the
 * four diagonals. A combination adds the row and column from a routine, whichever partner it has;
 * the partner changes only the report, score and colour.
 */
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>Clears both diagonals. It comes from a T or a plus.</summary>
public sealed class XPiece : SpecialPiece
{
    const float lineStep = .069524f;

    protected override bool ReplacesMystery => true;

    /// <summary>
    /// The cell must lie between others in at least one line: X offsets -1, 1 with Y offsets 1, 2
    /// fit, but 1, 2 in both, an L, don't. Without a cell, only the counts decide.
    /// </summary>
    protected override bool Fits(Board? bd, List<Board> linkX, List<Board> linkY) =>
        linkX.Count is 2 or 3
            && linkY.Count is 2 or 3
            && (bd == null || IsInside(linkX, b => b.X - bd.X) || IsInside(linkY, b => b.Y - bd.Y));

    static bool IsInside(List<Board> link, Func<Board, int> side) => link.Exists(b => side(b) < 0) && link.Exists(b => side(b) > 0);

    public override void PerformPower(GamePiece gp)
    {
        VoskSoundHelper.Play("line");
        EffectManager.ShowXLineEffect(gp.Owner.Position, gp.ColorIndex, false);
        PerformXPower(gp.Owner);
        Report(gp.Owner, this, SJ_COMBINE_TYPE.X);
    }

    /// <summary>
    /// `GetBoardsInDirection` leaves out the starting cell, so `bd` itself gets no hit here.
    /// </summary>
    void PerformXPower(Board bd)
    {
        foreach (var way in new[] { GORV_DIRECTION.UPRIGHT, GORV_DIRECTION.UPLEFT, GORV_DIRECTION.DOWNLEFT, GORV_DIRECTION.DOWNRIGHT })
            DestroyBySequencial(bd.GetBoardsInDirection(way), startDelay, sequenceDelay);
    }

    public override bool IsCombinable(GamePiece gp, GamePiece other) => other.PD is LinePiece or BombPiece or XPiece;

    public override float PerformCombinationPower(Board from, Board to, GamePiece gp, GamePiece other)
    {
        // The last case stands for `XPiece`, as `IsCombinable` admits no fourth kind.
        var (single, both) = other.PD switch
        {
            LinePiece => (SJ_COMBINE_TYPE.L, SJ_COMBINE_TYPE.LX),
            BombPiece => (SJ_COMBINE_TYPE.B, SJ_COMBINE_TYPE.BX),
            _ => (SJ_COMBINE_TYPE.X, SJ_COMBINE_TYPE.XX),
        };
        StartRoutine(CoPerformLineXPower(from, to, gp, other));
        Report(to, this, SJ_COMBINE_TYPE.X, single, both);
        return startDelay;
    }

    // Clears all eight directions at once.
    IEnumerator<object?> CoPerformLineXPower(Board from, Board to, GamePiece gp, GamePiece other)
    {
        // Read before `RemoveBoth`, because `Settle` needs them after the wait.
        var (score, color) = (gp.PD!.destroyScore + other.PD!.destroyScore, other.ColorIndex);
        EffectManager.ShowCrossXLineEffect(to.Position, to.ColorIndex);
        RemoveBoth(from, to);
        PerformXPower(to);
        foreach (var way in new[] { GORV_DIRECTION.LEFT, GORV_DIRECTION.RIGHT, GORV_DIRECTION.UP, GORV_DIRECTION.DOWN })
            DestroyBySequencial(to.GetBoardsInDirection(way), startDelay, lineStep);
        VoskSoundHelper.Play("line");
        yield return WaitCache.WaitForSeconds(startDelay);
        Settle(to, score, color);
    }
}

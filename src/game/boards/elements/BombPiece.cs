/*
 * Clears the cells around a bomb, alone or merged with a line piece or another bomb. PerformPower
 * strikes at once, while PerformCombinationPower starts a routine that removes both pieces,
 * strikes, waits and settles the cell. Its return value covers the waits of that routine, so the
 * two must change together.
 */
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>Clears a diamond around its cell.</summary>
public sealed class BombPiece : SpecialPiece
{
    /// <summary>
    /// The step handed to DestroyBySequencial for rows and columns, where the diamond and the ring
    /// pass 0.
    /// </summary>
    const float outwards = .03f;

    /// <summary>
    /// Needs links both ways: four in X with one in Y don't make a bomb.
    /// </summary>
    protected override bool Fits(Board? bd, List<Board> linkX, List<Board> linkY) => linkX.Count >= 2 && linkY.Count >= 2;

    public override void PerformPower(GamePiece gp)
    {
        PerformBombPower(gp.Owner, 2);
        Report(gp.Owner, this, SJ_COMBINE_TYPE.B);
    }

    /// <summary>
    /// The radius selects both the cells and the effect's size; 3 gives the big one.
    /// </summary>
    void PerformBombPower(Board bd, int radius)
    {
        EffectManager.ShowBombEffect(bd.Position, radius == 3 ? LINE_EFFECT_TYPE.BIG : LINE_EFFECT_TYPE.NORMAL);
        DestroyBySequencial(bd.GetRhombusBoardsFromDistance(radius), startDelay, 0);
        VoskSoundHelper.Play("bomb");
    }

    public override bool IsCombinable(GamePiece gp, GamePiece other) => other.PD is LinePiece or BombPiece;

    public override float PerformCombinationPower(Board from, Board to, GamePiece gp, GamePiece other)
    {
        // Anything but a line piece counts as a bomb below, which holds as long as IsCombinable
        // was asked first.
        if (other.PD is LinePiece)
        {
            StartRoutine(CoPerformLineBombPower(from, to, gp, other));
            Report(to, this, SJ_COMBINE_TYPE.B, SJ_COMBINE_TYPE.L, SJ_COMBINE_TYPE.LB);
            // The half second is the routine's first wait, before the blast.
            return startDelay + .5f;
        }
        StartRoutine(CoPerformBombBombPower(from, to, gp, other));
        Report(to, this, SJ_COMBINE_TYPE.B, SJ_COMBINE_TYPE.B, SJ_COMBINE_TYPE.BB);
        return startDelay;
    }

    IEnumerator<object?> CoPerformLineBombPower(Board from, Board to, GamePiece gp, GamePiece other)
    {
        // Read before the pieces are removed, so that Settle gets their values afterwards.
        var (score, color) = (gp.PD!.destroyScore + other.PD!.destroyScore, other.ColorIndex);
        EffectManager.ShowLineBombEffect(to.Position, color);
        yield return WaitCache.WaitForSeconds(.5f);
        RemoveBoth(from, to);
        PerformLineBombPower(to);
        yield return WaitCache.WaitForSeconds(startDelay);
        Settle(to, score, color);
    }

    // Clears three rows and three columns.
    void PerformLineBombPower(Board bd)
    {
        DestroyBySequencial(bd.GetBoardsFromDistance(1), startDelay, 0);
        Spread(bd, true);
        Spread(bd, false);
        // At the board's edge a neighbour is null and its row or column is left out.
        foreach (var near in new[] { bd.Top, bd.Bottom })
            if (near != null) Spread(near, true);
        foreach (var near in new[] { bd.Left, bd.Right })
            if (near != null) Spread(near, false);
        VoskSoundHelper.Play("bomb");
    }

    // Hits a row or a column to both sides. Skips the nearest cells, since they were hit with the ring around the bomb.
    void Spread(Board bd, bool row)
    {
        DestroyBySequencial(bd.GetBoardsInDirection(row ? GORV_DIRECTION.LEFT : GORV_DIRECTION.UP), startDelay, outwards, ignoreCount: 1);
        DestroyBySequencial(
            bd.GetBoardsInDirection(row ? GORV_DIRECTION.RIGHT : GORV_DIRECTION.DOWN), startDelay, outwards, ignoreCount: 1);
    }

    IEnumerator<object?> CoPerformBombBombPower(Board from, Board to, GamePiece gp, GamePiece other)
    {
        var (score, color) = (gp.PD!.destroyScore + other.PD!.destroyScore, other.ColorIndex);
        RemoveBoth(from, to);
        PerformBombPower(to, 3);
        yield return WaitCache.WaitForSeconds(startDelay);
        Settle(to, score, color);
    }
}

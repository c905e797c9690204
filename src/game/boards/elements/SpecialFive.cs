using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>The rainbow piece: takes every piece of one colour.</summary>
public sealed class SpecialFive : SpecialPiece
{
    public const float conversionWait = 2;
    const float chainWait = 1.3f;

    public SpecialFive() => startDelay = .5f;

    protected override bool Fits(Board? bd, List<Board> linkX, List<Board> linkY) => linkX.Count >= 4 || linkY.Count >= 4;
    protected override int ColorOfNew(int matchColor) => 0;
    public override int GetColorIndex() => 0;

    public override IReadOnlyList<Board> GetMatchedBoards(List<Board> linkX, List<Board> linkY) =>
        linkX.Count >= 4 ? linkX : linkY.Count >= 4 ? linkY : [];

    public override void PerformPower(GamePiece gp)
    {
        Report(gp.Owner, this, SJ_COMBINE_TYPE.R);
        PerformRainbowPower(gp.Owner, GM.GetExistColorIndex());
    }

    void PerformRainbowPower(Board bd, int colorIndex)
    {
        var struck = new List<(GamePiece, Sprite?)>();
        foreach (var cell in GM.Boards)
        {
            if (cell.PD is not { isMatchable: true } || cell.ColorIndex != colorIndex) continue;
            struck.Add((cell.Piece!, null));
            cell.Hit(delay: startDelay, hitPD: this);
        }
        Charge.All(bd.Position, struck, startDelay);
        VoskSoundHelper.Play("rainbow");
    }

    public override bool IsCombinable(GamePiece gp, GamePiece other) => other.IsMatchable || other.PD is SpecialFive;

    public override float PerformCombinationPower(Board from, Board to, GamePiece gp, GamePiece other)
    {
        switch (other.PD)
        {
            case SpecialFive:
                StartRoutine(CoPerformRainbowRainbowPower(from, to, other));
                return conversionWait;
            case LinePiece or BombPiece or XPiece:
                Convert(from, to, gp, other);
                return conversionWait;
            case { isMatchable: true }:
                StartRoutine(CoPerformRainbowPower(from, to, other));
                return startDelay;
            default: return 0;
        }
    }

    // ---- With another special: every jewel of its colour becomes one too ----

    void Convert(Board from, Board to, GamePiece gp, GamePiece other)
    {
        // The merge moved only a view. Now the rainbow gets the cell `from` and its partner the cell `to`, whichever of them was moved.
        (from.Piece, to.Piece) = (gp, other);
        other.Position = to.Position;
        from.RemovePiece(true, startDelay);
        var color = other.ColorIndex;
        var (single, both) = other.PD switch
        {
            LinePiece => (SJ_COMBINE_TYPE.L, SJ_COMBINE_TYPE.LR),
            BombPiece => (SJ_COMBINE_TYPE.B, SJ_COMBINE_TYPE.BR),
            _ => (SJ_COMBINE_TYPE.X, SJ_COMBINE_TYPE.RX),
        };
        PieceDefinition? free = other.PD switch
        {
            BombPiece => GM.GetPieceType<RainbowBombPiece>(),
            XPiece => GM.GetPieceType<RainbowXPiece>(),
            _ => null,
        };
        var changed = new List<(GamePiece, Sprite?)> { (other, Charge.LookOf(other)) };
        if (free != null) to.ResetPiece(free, 0);
        var deathNote = new List<GamePiece> { other };
        foreach (var cell in GM.Boards)
        {
            if (cell.PD is not NormalPiece || cell.ColorIndex != color) continue;
            deathNote.Add(cell.Piece!);
            if (cell.PND is { isHolding: true }) continue;
            changed.Add((cell.Piece!, Charge.LookOf(cell.Piece!)));
            if (free != null) cell.ResetPiece(free, 0);
            else if (VoskTool.Rand(0, 2) == 1) cell.ResetPiece(GM.GetPieceType<VerticalPiece>(), color);
            else cell.ResetPiece(GM.GetPieceType<HorizontalPiece>(), color);
        }
        Charge.All(to.Position, changed, conversionWait);
        StartRoutine(CoChainDestroy(deathNote, color));
        Report(to, other.PD!, single, SJ_COMBINE_TYPE.R, both);
        // Quieter, so that the notes of the jewels that its rays reach can be heard.
        VoskSoundHelper.Play("rainbow", .5f);
    }

    // Destroys all changed pieces at once when the board has come to rest. They count as the jewels that they were.
    static IEnumerator<object?> CoChainDestroy(List<GamePiece> deathNote, int color)
    {
        yield return WaitCache.WaitForSeconds(chainWait);
        while (!GM.IsStable || !GM.IsAllBoardStable) yield return null;
        foreach (var gp in deathNote)
        {
            if (gp.PD == null || gp.GO == null || gp.Owner.Piece != gp) continue;
            var cell = gp.Owner;
            if (!cell.Panel.IsDestroyablePiece())
            {
                cell.Hit();
                continue;
            }
            if (gp.PD is LinePiece or RainbowBombPiece or RainbowXPiece) GM.CollectJewel(gp.Position, GM.Normal.GetSprite(color), color);
            cell.Hit(matchColor: gp.ColorIndex);
        }
    }

    // ---- With a jewel ----

    IEnumerator<object?> CoPerformRainbowPower(Board from, Board to, GamePiece other)
    {
        var color = other.ColorIndex;
        PerformRainbowPower(to, color);
        var own = from.PD is SpecialFive ? from : to;
        if (own.IsFilled) own.RemovePiece(true, startDelay);
        yield return WaitCache.WaitForSeconds(startDelay);
        Settle(to, destroyScore, color);
        Report(to, this, SJ_COMBINE_TYPE.R);
    }

    // ---- With another rainbow: everything, ring by ring ----

    IEnumerator<object?> CoPerformRainbowRainbowPower(Board from, Board to, GamePiece other)
    {
        var (score, isColumn) = (other.PD!.destroyScore, from.X == to.X);
        from.RemovePiece();
        to.RemovePiece();
        EffectManager.ShowRainbowTwoEffect(to.Position, isColumn);
        yield return WaitCache.WaitForSeconds(1);
        GM.ShootShockWave(to.PT, 5, 1, .2);
        EffectManager.Shake(.16f);
        for (var ring = 1; ring <= 8 && to.GetBoardsFromDistance(ring) is { Count: > 0 } cells; ring++)
        {
            // Far from the middle, the turn may be over by now and the player may be making the next move.
            while (cells.Exists(static c => c.State == Board.STATE.SWAP)) yield return null;
            DestroyBySequencial(cells, 0, 0, namesItself: false);
            yield return WaitCache.WaitForSeconds(ring * sequenceDelay);
        }
        VoskSoundHelper.Play("rainbow");
        yield return WaitCache.WaitForSeconds(startDelay);
        Settle(to, score, 0);
        Report(to, this, SJ_COMBINE_TYPE.R, SJ_COMBINE_TYPE.R, SJ_COMBINE_TYPE.RR);
    }
}

/// <summary>A rainbow that's merged with a bomb turns jewels into these small bombs without a colour.</summary>
public sealed class RainbowBombPiece : SpecialPiece
{
    protected override bool Fits(Board? bd, List<Board> linkX, List<Board> linkY) => false;

    public override void PerformPower(GamePiece gp)
    {
        EffectManager.ShowRainbowBombEffect(gp.Owner.Position);
        DestroyBySequencial(gp.Owner.GetRhombusBoardsFromDistance(1), startDelay, 0, namesItself: false);
        Report(gp.Owner, this, SJ_COMBINE_TYPE.B);
        VoskSoundHelper.Play("bomb");
    }
}

/// <summary>A rainbow that's merged with a cross turns jewels into these. Each clears two cells in every diagonal direction.</summary>
public sealed class RainbowXPiece : SpecialPiece
{
    const int reach = 2;

    protected override bool Fits(Board? bd, List<Board> linkX, List<Board> linkY) => false;

    public override void PerformPower(GamePiece gp)
    {
        gp.Owner.Hit(delay: startDelay);
        EffectManager.ShowRainbowXEffect(gp.Owner.Position);
        foreach (var way in new[] { GORV_DIRECTION.UPRIGHT, GORV_DIRECTION.UPLEFT, GORV_DIRECTION.DOWNLEFT, GORV_DIRECTION.DOWNRIGHT })
            DestroyBySequencial(gp.Owner.GetBoardsInDirection(way, reach), startDelay, 0, namesItself: false);
        Report(gp.Owner, this, SJ_COMBINE_TYPE.X);
        VoskSoundHelper.Play("line");
    }
}

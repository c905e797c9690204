/*
 * Rules of the plain coloured piece: which links match, what its destruction scores and what
 * effect it shows. A match needs two links in one direction, which with the cell itself makes
 * three in a line.
 */
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>A jewel.</summary>
public sealed class NormalPiece : PieceDefinition
{
    const float effectTime = .15f;

    /// <summary>
    /// A match adds no `destroyScore` here, only what `HitBackLayer` returns; other causes add both
    /// and sound quieter.
    /// </summary>
    public override int OnPieceDestroy(GamePiece gp, bool isByMatch)
    {
        VoskSoundHelper.Play("3m", isByMatch ? 1 : .45f);
        return (isByMatch ? 0 : destroyScore) + HitBackLayer(gp.Owner);
    }

    public override float ShowDestroyEffect(GamePiece gp, PieceDefinition? hitPD) => Crash(gp, hitPD, BLOCK_EFFECT_TYPE.PIECE);
    public override float ShowDestroyEffect2(GamePiece gp, PieceDefinition? hitPD) => Crash(gp, hitPD, BLOCK_EFFECT_TYPE.GLOW);

    static float Crash(GamePiece gp, PieceDefinition? hitPD, BLOCK_EFFECT_TYPE type)
    {
        if (hitPD is SpecialFive) EffectManager.ShowRainbowEffect(gp.Position, gp.ColorIndex);
        EffectManager.CrashNormalBlock(gp.Position, gp.ColorIndex, type);
        return effectTime;
    }

    /// <summary>Jewels have the lowest id, so they're asked last: they appear if no other kind does.</summary>
    public override PieceDefinition GetSpawnableDefinition(Point pt) => this;

    /// <summary>
    /// The row wins if both directions are long enough: with 2 links in x and 3 in y, only the two
    /// in x are returned.
    /// </summary>
    public override IReadOnlyList<Board> GetMatchedBoards(List<Board> linkX, List<Board> linkY) =>
        linkX.Count >= 2 ? linkX : linkY.Count >= 2 ? linkY : [];

    public override bool Match(ref Board bd, List<Board> linkX, List<Board> linkY, out int score)
    {
        score = 0;
        // The directions aren't added up, so one link in each is no match and leaves the score at
        // 0.
        if (linkX.Count < 2 && linkY.Count < 2) return false;
        score = bd.Hit(isByMatch: true);
        return true;
    }
}

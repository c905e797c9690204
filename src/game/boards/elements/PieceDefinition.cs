using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>What a special piece, or two of them, did: L line, B bomb, R rainbow, X cross.</summary>
public enum SJ_COMBINE_TYPE { L, LL, LB, LR, B, BB, BR, R, RR, X, LX, BX, RX, XX, MAX_COUNT }

/// <summary>The rules of one kind of piece. All pieces of that kind share this object, so it holds nothing about a single one.</summary>
public abstract class PieceDefinition : Component
{
    /// <summary>The piece's entry in `Kinds`.</summary>
    public PieceKind Kind { get; private set; } = null!;

    /// <summary>Score of a match that makes such a piece, and of its destruction.</summary>
    public int createScore, destroyScore;

    public bool isFallable, isMatchable, ignoreShuffle, isDestroyable, isSplashHitable, hasMatchCondition;
    public bool isSwitchable = true;

    /// <summary>Whether only a match in a neighbouring cell destroys the piece.</summary>
    public bool isDestroyableOnlyBeside;

    /// <summary>Whether a new butterfly may take the piece's place.</summary>
    public bool givesWay;

    /// <summary>Whether the piece disappears at once, behind flying shards.</summary>
    public bool isBursting;

    /// <summary>Template names of its views, by colour.</summary>
    public string[] skin = [];
    public string[] sprites = [];

    internal void Take(PieceKind kind)
    {
        bool Is(Can ability) => kind.Can.HasFlag(ability);
        Kind = kind;
        (isFallable, isMatchable, ignoreShuffle) = (Is(Can.Fall), Is(Can.Match), !Is(Can.BeShuffled));
        (isDestroyable, isSplashHitable, isDestroyableOnlyBeside) = (Is(Can.Break), Is(Can.BreakBeside), Is(Can.BreakOnlyBeside));
        (hasMatchCondition, givesWay, isBursting) = (Is(Can.BeMade), Is(Can.GiveWay), Is(Can.Burst));
        (createScore, destroyScore, sprites, skin) = (kind.Made, kind.Score, kind.Pictures, [.. kind.Views]);
    }

    protected static GameManager GM => GorvUtils.GM;
    public string ClassName => GetType().Name;

    public virtual void OnPieceClick(GamePiece gp) { }
    public virtual void OnPieceCreate(GamePiece gp) { }
    public virtual int OnPieceDestroy(GamePiece gp, bool isByMatch) => 0;

    /// <summary>
    /// Called when the piece is gone and its cell is free, or holds what the piece left. May change other cells that are `IsStable`.
    /// `prevColor` is the piece's colour. A kind without colours gets that of the match beside it, or -1 after any other hit.
    /// </summary>
    public virtual void OnPieceDestroyed(Board bd, int prevColor) { }
    public virtual int GetColorIndex() => GetRandomColorIndex();

    /// <summary>
    /// Shows how the piece is destroyed, with its sound. Returns the seconds for which its cell stays occupied. Jewels take .15: a piece
    /// that takes longer still fills its cell when the pieces above the match begin to fall.
    /// </summary>
    public virtual float ShowDestroyEffect(GamePiece gp, PieceDefinition? hitPD) => 0;
    public virtual float ShowDestroyEffect2(GamePiece gp, PieceDefinition? hitPD) => 0;

    /// <summary>The kind that wants to appear in an empty top cell, or null.</summary>
    public virtual PieceDefinition? GetSpawnableDefinition(Point pt) => null;
    public virtual void PerformPower(GamePiece gp) { }
    public virtual bool IsCombinable(GamePiece gp, GamePiece other) => false;

    /// <summary>Merges two pieces and starts their common effect. Returns the seconds for which the turn waits.</summary>
    public virtual float PerformCombinationPower(Board from, Board to, GamePiece gp, GamePiece other) => 0;
    public virtual IReadOnlyList<Board> GetMatchedBoards(List<Board> linkX, List<Board> linkY) => [];

    /// <summary>
    /// Resolves a match if the lines through the cell have this kind's shape, and returns whether they
    /// do. May set `bd` to another cell of the lines, where the new piece appears.
    /// </summary>
    public virtual bool Match(ref Board bd, List<Board> linkX, List<Board> linkY, out int score)
    {
        score = 0;
        return false;
    }

    public void FireOnPieceDestroyed(Board bd, int prevColor) => OnPieceDestroyed(bd, prevColor);

    public int FireOnPieceDestroy(GamePiece gp, bool isByMatch, PieceDefinition? hitPD)
    {
        var score = OnPieceDestroy(gp, isByMatch);
        GorvRelay.FireOnPieceDestroy(gp, hitPD);
        return score;
    }

    public string GetMold(int colorIndex) => skin[Math.Clamp(colorIndex, 0, skin.Length - 1)];
    public Sprite? GetSprite(int colorIndex) => SpriteCacheHelper.Get(sprites[Math.Clamp(colorIndex, 0, sprites.Length - 1)]);
    protected int GetRandomColorIndex() => Math.Clamp(GM.GetRandomColorIndex(-1), 0, skin.Length - 1);

    /// <summary>The stone under a destroyed piece loses a layer.</summary>
    protected static int HitBackLayer(Board bd)
    {
        if (bd.ShadedDurability < 0) return 0;
        bd.ShadedDurability--;
        return GM.backlayersScore;
    }

    /// <summary>Hits cells one after the other, outwards.</summary>
    protected void DestroyBySequencial(
        List<Board> cells, float startDelay, float sequenceDelay, bool namesItself = true, int ignoreCount = 0)
    {
        for (var i = ignoreCount; i < cells.Count; i++)
        {
            MagicScrollPanel.Strike(cells[i]);
            cells[i].Hit(delay: startDelay + i * sequenceDelay, hitPD: namesItself ? this : null);
        }
    }

    public static bool IsSpecialPiece(Board bd) => bd.PD is SpecialPiece { hasMatchCondition: true };

    /// <summary>Whether the cell sends no copy of its piece to the place where its match makes a special piece.</summary>
    public static bool IsMergeEffect(Board bd) => IsSpecialPiece(bd) || bd.PD is PenguinPiece || bd.PND is { isHolding: true };
}

/// <summary>Stands at the ids that no kind has, and never takes part.</summary>
public sealed class DummyPiece : PieceDefinition;

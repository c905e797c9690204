using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// What a special piece, or two of them, did: L line, B bomb, R rainbow, X cross.
public enum SJ_COMBINE_TYPE { L, LL, LB, LR, B, BB, BR, R, RR, X, LX, BX, RX, XX, MAX_COUNT }

/// The rules of one kind of piece. It holds nothing about single pieces.
public abstract class PieceDefinition : Component
{
    /// What the table of kinds tells of it.
    public PieceKind Kind { get; private set; } = null!;

    /// Score of a match that makes such a piece, and of its destruction.
    public int createScore, destroyScore;

    public bool isFallable, isMatchable, ignoreShuffle, isDestroyable, isSplashHitable, hasMatchCondition;
    public bool isSwitchable = true;

    /// Nothing but a match beside it breaks it.
    public bool isDestroyableOnlyBeside;

    /// A butterfly may come in its place.
    public bool givesWay;

    /// Shards take its place at once.
    public bool isBursting;

    /// Template names of its views, by colour.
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

    /// It has gone, and its cell is free or holds what it left. Now it may change other cells, those that are IsStable.
    /// The colour is its own; a kind without colours gets that of the match beside it, and -1 after any other hit.
    public virtual void OnPieceDestroyed(Board bd, int prevColor) { }
    public virtual int GetColorIndex() => GetRandomColorIndex();

    /// Shows and sounds how it goes, and returns how many seconds that takes. Its cell is taken for so long. Jewels need .15:
    /// after more than that, what lies above the match is falling already.
    public virtual float ShowDestroyEffect(GamePiece gp, PieceDefinition? hitPD) => 0;
    public virtual float ShowDestroyEffect2(GamePiece gp, PieceDefinition? hitPD) => 0;

    /// The kind that wants to appear in an empty top cell, or none.
    public virtual PieceDefinition? GetSpawnableDefinition(Point pt) => null;
    public virtual void PerformPower(GamePiece gp) { }
    public virtual bool IsCombinable(GamePiece gp, GamePiece other) => false;

    /// Seconds that the turn waits.
    public virtual float PerformCombinationPower(Board from, Board to, GamePiece gp, GamePiece other) => 0;
    public virtual IReadOnlyList<Board> GetMatchedBoards(List<Board> linkX, List<Board> linkY) => [];

    /// Whether the runs through the cell make the kind's shape; if so it's resolved. The centre may move to another cell of the runs.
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

    /// The stone under a destroyed piece loses a layer.
    protected static int HitBackLayer(Board bd)
    {
        if (bd.ShadedDurability < 0) return 0;
        bd.ShadedDurability--;
        return GM.backlayersScore;
    }

    /// Hits cells one after the other, outwards.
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

    /// Such a cell sends no copy of its piece to a new special.
    public static bool IsMergeEffect(Board bd) => IsSpecialPiece(bd) || bd.PD is PenguinPiece || bd.PND is { isHolding: true };
}

/// Stands at the ids that no kind has, and never takes part.
public sealed class DummyPiece : PieceDefinition;

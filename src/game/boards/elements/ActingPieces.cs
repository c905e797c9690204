/*
 * Gives the board the coloured pieces that come in during play: a countdown bomb, a potion and a
 * butterfly. Bomb and potion answer `GetSpawnableDefinition` with themselves or null, once the
 * level's settings and `Budget.Take` agree; the butterfly has `IsTimeToSpawn` for that. A
 * destroyed potion hands its cell to `MysteryHelper`, which draws an outcome by the level's
 * weights and puts a piece or panel there. The members of `OutTypeName` double as indexes into
 * those weights, so their order is part of the level data.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>Base of coloured pieces that appear during play, each kind by its own rule in the level.</summary>
public abstract class ActingPiece : SpawningPiece
{
    protected const float effectTime = .15f;

    public override int OnPieceDestroy(GamePiece gp, bool isByMatch) => destroyScore + HitBackLayer(gp.Owner);
}

/// <summary>Counts down with every move; at 0 the level is lost.</summary>
public sealed class TimeBombPiece : ActingPiece
{
    protected override int PerTurn => GM.Definition.moveBombGenerateCount;
    /// <summary>
    /// False once the limit is reached: with a maximum of 3, the third bomb turns it off until one
    /// is gone.
    /// </summary>
    protected override bool CountsMoves => TimeBomb.TotalCount < GM.Definition.moveBombMaxNumber;

    /// <summary>
    /// The countdown starts at 1 or more, even if the level gives 0 or a negative number.
    /// </summary>
    public override void OnPieceCreate(GamePiece gp) => gp.FallBackTime = Math.Max(1, GM.Definition.defaultFallBackTime);

    public override float ShowDestroyEffect(GamePiece gp, PieceDefinition? hitPD)
    {
        EffectManager.CrashNormalBlock(gp.Position, gp.ColorIndex, BLOCK_EFFECT_TYPE.PIECE);
        return effectTime;
    }

    public override PieceDefinition? GetSpawnableDefinition(Point pt)
    {
        var level = GM.Definition;
        if (!level.moveBombEnable) return null;
        var (least, most) = (level.moveBombMinNumber, level.moveBombMaxNumber);
        return Budget.Take(level.moveBombGenerateInterval, TimeBomb.TotalCount, least, most) ? this : null;
    }
}

/// <summary>A potion: something random comes out of it when it's destroyed.</summary>
public sealed class MysteryPiece : ActingPiece
{
    protected override int PerTurn => GM.Definition.randomChangerGenerateCount;
    protected override bool CountsMoves => Mystery.TotalCount < GM.Definition.randomchangerMaxNumber;

    public override int OnPieceDestroy(GamePiece gp, bool isByMatch)
    {
        VoskSoundHelper.Play("potion");
        return base.OnPieceDestroy(gp, isByMatch);
    }

    public override void OnPieceDestroyed(Board bd, int prevColor) => MysteryHelper.CreateDefinitionByProbabilitySet(bd);

    public override float ShowDestroyEffect(GamePiece gp, PieceDefinition? hitPD)
    {
        var place = gp.Position;
        // `place` was read beforehand, because this callback runs .3 s later, when the piece may
        // have left its cell. The returned .5 s outlasts the shrinking by .2 s.
        gp.GO!.ScaleTo(gp.GO!.Scale / 2, .3).SetEase(Ease.Linear).OnComplete(() => EffectManager.ShowMagicPotionEffect(place));
        return .5f;
    }

    public override PieceDefinition? GetSpawnableDefinition(Point pt)
    {
        var level = GM.Definition;
        // If the column list is null or empty, the default columns apply, and without those every
        // column is allowed.
        if (!level.randomchangerEnable || !SpawnColumns.OrDefault(level.blockerSpawnColumn, level, pt.x)) return null;
        var (least, most) = (level.randomchangerMinNumber, level.randomchangerMaxNumber);
        return Budget.Take(level.randomchangerGenerateInterval, Mystery.TotalCount, least, most) ? this : null;
    }
}

/// <summary>A butterfly. It never falls in with new pieces, but appears on cells that the level names.</summary>
public sealed class PenguinPiece : ActingPiece
{
    protected override int PerTurn => GM.Definition.climberGenerateInterval;
    protected override bool CountsMoves => Penguin.TotalCount < GM.Definition.climberMaxOnScreen;

    public override int OnPieceDestroy(GamePiece gp, bool isByMatch)
    {
        // Counted first, so that `remain` includes this butterfly. With a goal of 10, the tenth
        // reports 0; the eleventh gives -1 and is neither reported nor animated, but still sounds
        // and scores.
        GM.PenguinMatchCount++;
        var remain = GM.Definition.climberTargetCount - GM.PenguinMatchCount;
        if (remain >= 0)
        {
            GorvRelay.FireOnChangeRemainPenguin(remain);
            if (GM.Definition.isClearClimberGame) GM.AnimateGainPenguin(gp, remain);
        }
        VoskSoundHelper.Play("butterfly");
        return base.OnPieceDestroy(gp, isByMatch);
    }

    public override float ShowDestroyEffect(GamePiece gp, PieceDefinition? hitPD)
    {
        EffectManager.CrashNormalBlock(gp.Position, gp.ColorIndex, BLOCK_EFFECT_TYPE.PIECE);
        return effectTime;
    }

    /// <summary>Whether a butterfly appears after this move. Those on the board and those collected together never exceed the goal.</summary>
    public bool IsTimeToSpawn()
    {
        var level = GM.Definition;
        if (level.climberMaxOnScreen <= 0) return false;
        // Butterflies on the board are treated as if already collected: with a goal of 10, 7
        // collected and 3 on the board leave 0, so no more come.
        if (level.isClearClimberGame && level.climberTargetCount - Penguin.TotalCount - GM.PenguinMatchCount < 1) return false;
        return Budget.Take(level.climberGenerateInterval, Penguin.TotalCount, level.climberMaxOnScreen, level.climberMaxOnScreen);
    }
}

/// <summary>Decides what comes out of a potion.</summary>
public static class MysteryHelper
{
    /// <summary>
    /// The books and the webs must each stay in one unbroken run, as their distance from the first
    /// becomes the panel's durability. SpecialFive must stay last, because `OutTypeCount` is
    /// derived from it.
    /// </summary>
    public enum OutTypeName
    {
        Compass1, Compass2, Cage, Book1, Book2, Book3, Book4, Book5, ColorIcing,
        Butterfly, Web1, Web2, Web3, LineV, LineH, Bomb, Cross, SpecialFive,
    }

    public const int OutTypeCount = (int)OutTypeName.SpecialFive + 1, DefaultProbability = 10;

    public static List<int> DefaultProbabilitySet => [.. Enumerable.Repeat(DefaultProbability, OutTypeCount)];
    public static string GetName(int index) => (uint)index < OutTypeCount ? ((OutTypeName)index).ToString() : "";

    public static void SafeAssignProbabilitySet(ref List<int>? probabilitySet)
    {
        var old = probabilitySet;
        // A missing list gets 10 for each outcome. Any other becomes a new list of exactly 18: one
        // of 16 gains two zeros, so Cross and SpecialFive can't be drawn, and surplus entries are
        // cut.
        probabilitySet = old == null
            ? DefaultProbabilitySet
            : [.. Enumerable.Range(0, OutTypeCount).Select(i => old.ElementAtOrDefault(i))];
    }

    /// <summary>Draws an `OutTypeName` by the level's weights; -1 for none.</summary>
    public static int GetMysteryConversionCaseIndex()
    {
        var weights = GorvUtils.GM.Definition.randomchangerConvertProbability ?? [];
        var drawn = VoskTool.Rand(0, weights.Sum());
        // Stops where the running total passes the draw. Weights 10, 0, 30 and a draw of 10 give
        // totals 10, 10, 40, so index 2; a weight of 0 never wins.
        for (int i = 0, total = 0; i < weights.Length; i++)
            if (drawn < (total += weights[i])) return i;
        return -1;
    }

    public static void CreateDefinitionByProbabilitySet(Board bd)
    {
        var gm = bd.GM;
        var index = GetMysteryConversionCaseIndex();
        // The cast makes -1 huge, so one comparison catches both "none" and an index beyond the
        // enum, from a longer weight list. The cell then stays as it is.
        if ((uint)index >= OutTypeCount) return;
        var outcome = (OutTypeName)index;
        void Piece<T>(bool colored = true) where T : PieceDefinition =>
            bd.Piece = new GamePiece(bd, gm.GetPieceType<T>(), colored ? gm.GetRandomColorIndex(-1) : 0);
        void Panel<T>(int durability, int color = -1) where T : PanelDefinition =>
            bd.ResetPanel(gm.GetPanelType<T>(), durability, null, color);
        switch (outcome)
        {
            case OutTypeName.Compass1: Piece<JollyfishPiece>(false); break;
            case OutTypeName.Compass2: Piece<Jollyfish2Piece>(false); break;
            case OutTypeName.Cage: Panel<CagePanel>(0); break;
            // Durability counts from 0 here: Book1 gives 0 and Book5 gives 4.
            case >= OutTypeName.Book1 and <= OutTypeName.Book5: Panel<SnowPanel>(outcome - OutTypeName.Book1); break;
            case OutTypeName.ColorIcing: Panel<ColorIcingPanel>(0, gm.GetRandomColorIndex(-1)); break;
            case OutTypeName.Butterfly: Piece<PenguinPiece>(); break;
            case >= OutTypeName.Web1 and <= OutTypeName.Web3: Panel<SpiderWebPanel>(outcome - OutTypeName.Web1); break;
            case OutTypeName.LineV: Piece<VerticalPiece>(); break;
            case OutTypeName.LineH: Piece<HorizontalPiece>(); break;
            case OutTypeName.Bomb: Piece<BombPiece>(); break;
            case OutTypeName.Cross: Piece<XPiece>(); break;
            case OutTypeName.SpecialFive: Piece<SpecialFive>(false); break;
        }
        // The new cage or book counts, too, if the goal is to remove all of them.
        if (outcome == OutTypeName.Cage) GorvRelay.onChangeRemainCage(CagePanel.TotalCount);
        if (outcome == OutTypeName.ColorIcing) GorvRelay.onChangeRemainIcing(ColorIcingPanel.TotalCount);
        // The outcome may have a random colour, which can happen to complete a match.
        bd.IsNeedMatchCheck = true;
    }
}

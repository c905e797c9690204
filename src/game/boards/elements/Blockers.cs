using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>Blockers that can be a goal of their own. Level files rely on the order, so new ones go right before MAX_COUNT.</summary>
public enum BLOCKER_TYPE { MOVABLE_BLOCKER_PIECE, ICE_BRICK, INCREASER_HOLDER, CHANGER_TO_NORMALBLOCK, HELM, MAX_COUNT }

public enum TREASURE_TYPE { ICE_POP, MAGIC_GEM, MAX_COUNT }

/// <summary>A piece that stands in the way, and may count for a goal when it's destroyed.</summary>
public abstract class BlockerPiece : SpawningPiece
{
    /// <summary>The goal for which it counts, if there's one.</summary>
    public virtual BLOCKER_TYPE? Type => Kind.Goal;

    /// <summary>Id of the piece that it turns into when it's destroyed; -1 for none.</summary>
    public virtual int AfterPieceIndex => -1;

    /// <summary>Name of the view for the piece that it turns into. Null for that kind's usual view.</summary>
    public virtual string? AfterTemplate(int color) => null;

    /// <summary>Whether it counts for its goal when it's destroyed.</summary>
    public virtual bool IsCollected => true;

    /// <summary>How many stand on the board.</summary>
    protected virtual int CountOnBoard => GM.Count(this);

    /// <summary>The id that the goal's rule for new pieces must name in `spawnType`; -1 if any will do.</summary>
    protected virtual int SpawnGate => -1;

    ImpressionInfo? Rule
    {
        get
        {
            if (Type is not { } goal || GM.Definition.blockerInfos?.ElementAtOrDefault((int)goal) is not { } rule) return null;
            return SpawnGate < 0 || rule.spawnType == SpawnGate ? rule : null;
        }
    }

    protected override int PerTurn => Rule?.spawnCount ?? 0;
    protected override bool CountsMoves => Rule is { enable: true } rule && CountOnBoard < rule.maxCount;

    public virtual bool CanSpawn(Point pt) =>
        Rule is { enable: true } rule
            && SpawnColumns.ForBlockers(GM.Definition, pt.x)
            && Budget.Take(rule.interval, CountOnBoard, Least(rule), rule.maxCount);

    // While fewer than this many are on the board, new ones appear even without budget. Kinds that feed cascades keep to the budget once
    // enough have come, or a cascade might never end.
    int Least(ImpressionInfo rule) =>
        Kind.Can.HasFlag(Can.FeedCascades) && Budget.Given >= Math.Max(1, rule.minCount) ? -1 : rule.minCount;

    public override int GetColorIndex() => 0;
    public override int OnPieceDestroy(GamePiece gp, bool isByMatch) => destroyScore;
    public override PieceDefinition? GetSpawnableDefinition(Point pt) => CanSpawn(pt) ? this : null;

    protected static float Sparkle(GamePiece gp)
    {
        VoskSoundHelper.Play("compass");
        EffectManager.Sparkle(gp.Position);
        return .2f;
    }
}

static class SpawnColumns
{
    /// <summary>Whether blockers may appear in column `x`. If the level names no columns for them, they appear where all pieces do.</summary>
    public static bool ForBlockers(Level.GameData level, int x) =>
        (level.blockerSpawnColumn ?? level.defaultSpawnColumn)?.Contains(x) ?? true;

    public static bool OrDefault(int[]? own, Level.GameData level, int x) =>
        (own is { Length: > 0 } ? own : level.defaultSpawnColumn)?.Contains(x) ?? true;
}

/// <summary>A pot that leaves smoke behind.</summary>
public sealed class ChocolateCaramelPiece : BlockerPiece
{
    public override float ShowDestroyEffect(GamePiece gp, PieceDefinition? hitPD)
    {
        var cell = gp.Owner;
        cell.ResetPanel(GM.GetPanelType<SnowmanPanel>(), 0, null, -1);
        if (cell.Panel.GO is { } smoke)
        {
            var scale = smoke.Scale;
            smoke.Scale = scale / 4;
            smoke.ScaleTo(scale, .5).SetEase(Ease.OutBack);
        }
        SnowmanPanel.IsCreatedThisTurn = false;
        GorvRelay.onChangeRemainSnowman(SnowmanPanel.TotalCount);
        VoskSoundHelper.Play("dounut_destroy");
        EffectManager.CrushIncreaserHolder(gp.Position);
        return .2f;
    }
}

/// <summary>A rough crystal that becomes a jewel of the colour that broke it.</summary>
public sealed class SugarCookiePiece : BlockerPiece
{
    public override int AfterPieceIndex => PieceIds.Jewel;

    /// <summary>Forgets the crystals that have appeared, and the moves since then.</summary>
    public void InitSpawnValues() => Budget.Renew();

    /// <summary>Counts a crystal that has appeared in another way than by `CanSpawn`.</summary>
    public void SetSpawnTriggerOn() => Budget.Count();

    public override string AfterTemplate(int color) => $"quartz_{BoardViews.Letters[Math.Clamp(color, 0, 5)]}";
    public override float ShowDestroyEffect(GamePiece gp, PieceDefinition? hitPD) => .2f;
}

public sealed class HelmPiece : BlockerPiece
{
    protected override int CountOnBoard => Helm.TotalCount;
    protected override int SpawnGate => Kind.Id;
    public override float ShowDestroyEffect(GamePiece gp, PieceDefinition? hitPD) => Sparkle(gp);
}

/// <summary>A compass.</summary>
public sealed class JollyfishPiece : BlockerPiece
{
    protected override int CountOnBoard => Jollyfish.TotalCount;
    protected override int SpawnGate => Kind.Id;
    public override float ShowDestroyEffect(GamePiece gp, PieceDefinition? hitPD) => Sparkle(gp);
}

/// <summary>A compass under its cover.</summary>
public sealed class Jollyfish2Piece : BlockerPiece
{
    public override int AfterPieceIndex => PieceIds.Compass;
    public override bool IsCollected => false;
    protected override int CountOnBoard => Jollyfish.TotalCount;
    protected override int SpawnGate => Kind.Id;
    public override float ShowDestroyEffect(GamePiece gp, PieceDefinition? hitPD) => Sparkle(gp);
}

/// <summary>A jewel or line piece in ice. It matches by its colour, and the match breaks a layer.</summary>
public abstract class IceBrickBasePiece : BlockerPiece
{
    const float effectTime = .15f;

    public override BLOCKER_TYPE? Type => BLOCKER_TYPE.ICE_BRICK;
    public virtual int GetIceBrickCount() => 1;
    public static int TotalCount => GM.Boards.Sum(b => (b.PD as IceBrickBasePiece)?.GetIceBrickCount() ?? 0);

    public override bool CanSpawn(Point pt) => false;
    public override int GetColorIndex() => GetRandomColorIndex();

    public override float ShowDestroyEffect(GamePiece gp, PieceDefinition? hitPD)
    {
        if (hitPD is SpecialFive) EffectManager.ShowRainbowEffect(gp.Position, gp.ColorIndex);
        else EffectManager.ShowEffect(gp.Position, "CrashIceEffect", 1);
        return effectTime;
    }

    public override int OnPieceDestroy(GamePiece gp, bool isByMatch)
    {
        var score = (isByMatch ? 0 : destroyScore) + HitBackLayer(gp.Owner);
        VoskSoundHelper.Play("ice_destroy");
        var remain = TotalCount - 1;
        GM.AnimateGainIce(gp, remain);
        return score;
    }
}

public sealed class IceBrickPiece : IceBrickBasePiece { public override int AfterPieceIndex => PieceIds.Jewel; }
public sealed class IceBrickHorizontalPiece : IceBrickBasePiece { public override int AfterPieceIndex => PieceIds.Row; }
public sealed class IceBrickVerticalPiece : IceBrickBasePiece { public override int AfterPieceIndex => PieceIds.Column; }

public sealed class IceBrick2Piece : IceBrickBasePiece
{
    public override int AfterPieceIndex => PieceIds.Ice;
    public override int GetIceBrickCount() => 2;
}

/// <summary>A piece that the player has to bring down to a goal cell.</summary>
public abstract class TreasurePiece : PieceDefinition
{
    sealed class Shared { public readonly SpawnBudget Budget = new(); public bool IsActive; }
    static Shared shared => World.Current.Get<Shared>();

    public abstract TREASURE_TYPE Type { get; }
    protected abstract bool CanSpawn();

    protected override void OnEnable()
    {
        if (shared.IsActive) return;
        shared.IsActive = true;
        GorvRelay.OnGameReady += OnGameReady;
        GorvRelay.OnPlayerMove += OnPlayerMove;
        GorvRelay.OnBoardStable += OnBoardStable;
    }

    static void OnGameReady() => shared.Budget.Ready(GM.Definition.sinkerGenerateCount);
    static void OnPlayerMove() => shared.Budget.Moved(IcePop.TotalCount < GM.Definition.sinkerMaxOnScreen);
    static void OnBoardStable() => shared.Budget.Stable(GM.Definition.sinkerGenerateCount);

    public override int GetColorIndex() => 0;

    public override PieceDefinition? GetSpawnableDefinition(Point pt)
    {
        var level = GM.Definition;
        if (!level.sinkerEnable || !level.isCollectSinkerGame) return null;
        if (!SpawnColumns.OrDefault(level.treasureSpawnColumn, level, pt.x) || !CanSpawn()) return null;
        return shared.Budget.Take(level.sinkerGenerateInterval, IcePop.TotalCount, -1, level.sinkerMaxOnScreen) ? this : null;
    }

    public override int OnPieceDestroy(GamePiece gp, bool isByMatch)
    {
        GM.IncreaseScore(destroyScore, gp.Owner.PT, 6);
        VoskSoundHelper.Play("key_drop");
        return destroyScore;
    }
}

/// <summary>A key.</summary>
public sealed class IcePopPiece : TreasurePiece
{
    public override TREASURE_TYPE Type => TREASURE_TYPE.ICE_POP;
    protected override bool CanSpawn() => GM.TreasureCounts[(int)Type] + IcePop.TotalCount < GM.Definition.sinkers![(int)Type];
    public override float ShowDestroyEffect(GamePiece gp, PieceDefinition? hitPD) => .15f;
}

using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>An obstacle that fills its cell and takes hits, also from matches beside it.</summary>
public abstract class ObstaclePanel : PanelDefinition
{
    public override bool IsSolid(BoardPanel bp) => true;
    public override bool IsDestroyable(BoardPanel bp) => true;
    public override bool IsSplashHitable(BoardPanel bp) => true;
}

/// <summary>A hole in the board: no cell at all. Pieces fall past it.</summary>
public sealed class EmptyPanel : PanelDefinition
{
    public override bool IsSolid(BoardPanel bp) => true;
}

/// <summary>A hole in the board that no piece can pass.</summary>
public sealed class InvisibleObstructionPanel : PanelDefinition
{
    public override bool IsSolid(BoardPanel bp) => true;
}

/// <summary>A chain: the piece can't be swapped, and the first hits break the chain.</summary>
public sealed class LockedPanel : PanelDefinition
{
    public override bool IsSwitchable(BoardPanel bp) => false;
    public override bool IsDestroyable(BoardPanel bp) => true;
    public override bool IsDestroyablePiece(BoardPanel bp) => false;
    protected override void OnHit(BoardPanel bp)
    {
        VoskSoundHelper.Play("cage");
        EffectManager.ShowEffect(bp.Owner.Position, "CrashMetalEffect", 1);
    }
}

/// <summary>A cage: the piece can match but neither fall nor be swapped.</summary>
public sealed class CagePanel : PanelDefinition
{
    public static int TotalCount => Count<CagePanel>();

    public override bool IsSolid(BoardPanel bp) => true;
    public override bool IsFillable(BoardPanel bp) => true;
    public override bool IsMatchable(BoardPanel bp) => true;
    public override bool IsDestroyable(BoardPanel bp) => true;

    protected override void OnHit(BoardPanel bp)
    {
        VoskSoundHelper.Play("cage");
        EffectManager.ShowEffect(bp.Owner.Position, "CrashMetalEffect", 1);
    }

    protected override void OnPanelDestroy(BoardPanel bp)
    {
        // A potion may add new ones while the icon flies to its goal.
        var remain = Count<CagePanel>(bp);
        GM.AnimateGainETC(bp, "Cage", () => GorvRelay.onChangeRemainCage(Math.Max(remain, Count<CagePanel>(bp))));
    }
}

/// <summary>A book that opens only to matches of its colour beside it.</summary>
public sealed class ColorIcingPanel : ObstaclePanel
{
    public static int TotalCount => Count<ColorIcingPanel>();

    public override bool IsSplashHitableBy(BoardPanel bp, int color) => bp.ColorIndex == color;
    protected override void OnHit(BoardPanel bp) => VoskSoundHelper.Play("magicbook");

    public override float ShowHitEffect(BoardPanel bp, int matchColor)
    {
        EffectManager.ShowMagicbookEffect(bp.Owner.Position);
        return 0;
    }

    protected override void OnPanelDestroy(BoardPanel bp)
    {
        // A potion may add new ones while the icon flies to its goal.
        var remain = Count<ColorIcingPanel>(bp);
        GM.AnimateGainIcing(bp, "Icing", () => GorvRelay.onChangeRemainIcing(Math.Max(remain, Count<ColorIcingPanel>(bp))));
    }
}

/// <summary>Metal, which only direct hits reach.</summary>
public sealed class MetalBrickPanel : ObstaclePanel
{
    public static int TotalCount => Count<MetalBrickPanel>();

    public override bool IsSplashHitable(BoardPanel bp) => false;
    protected override void OnHit(BoardPanel bp) => VoskSoundHelper.Play("metalbrick");

    public override float ShowHitEffect(BoardPanel bp, int matchColor)
    {
        EffectManager.ShowEffect(bp.Owner.Position, "CrashMetalEffect", 1);
        return 0;
    }

    protected override void OnPanelDestroy(BoardPanel bp)
    {
        var remain = Count<MetalBrickPanel>(bp);
        GM.AnimateGainETC(bp, "MetalBrick", () => GorvRelay.onChangeRemainMetalBrick(remain));
    }
}

/// <summary>A stack of books: every hit takes one, and each one counts.</summary>
public sealed class SnowPanel : ObstaclePanel
{
    protected override void OnHit(BoardPanel bp) => VoskSoundHelper.Play("magicbook");

    public override float ShowHitEffect(BoardPanel bp, int matchColor)
    {
        EffectManager.ShowMagicbookEffect(bp.Owner.Position);
        GM.CollectSnow(bp.Owner.Position);
        return 0;
    }
}

/// <summary>A curtain of up to three layers; pieces fall past it.</summary>
public sealed class SpiderWebPanel : ObstaclePanel
{
    protected override void OnHit(BoardPanel bp) => VoskSoundHelper.Play("curtain");

    public override float ShowHitEffect(BoardPanel bp, int matchColor)
    {
        var isGoal = GM.Definition.isClearSpiderWebGame;
        if (bp.Durability < 3 && !(isGoal && bp.Durability < 1)) EffectManager.ShowEffect(bp.Owner.Position, "CurtainBlockEffect", .6f);
        if (isGoal && bp.Durability < 1) GM.CollectSpiderWeb(bp.Owner);
        return 0;
    }
}

/// <summary>Smoke that spreads when a move leaves it alone.</summary>
public sealed class SnowmanPanel : ObstaclePanel
{
    sealed class Turn { public bool IsCreated; public int Destroyed; }
    static Turn turn => World.Current.Get<Turn>();

    public static bool IsCreatedThisTurn { get => turn.IsCreated; set => turn.IsCreated = value; }
    public static int DestroyedCount => turn.Destroyed;
    public static void ResetDestroyedCount() => turn.Destroyed = 0;
    public static int TotalCount => Count<SnowmanPanel>();

    protected override void OnHit(BoardPanel bp) => turn.Destroyed++;
    protected override void OnPanelCreate(BoardPanel bp) => GorvRelay.onChangeRemainSnowman(TotalCount);
    protected override void OnPanelDestroy(BoardPanel bp) => GorvRelay.onChangeRemainSnowman(Count<SnowmanPanel>(bp));

    public override float ShowHitEffect(BoardPanel bp, int matchColor)
    {
        EffectManager.ShowEffect(bp.Owner.Position, "GrowthSmokeCrashEffect", 1);
        return .15f;
    }
}

/// <summary>A lantern. When all of them are lit they break together.</summary>
public sealed class LampPanel : ObstaclePanel
{
    protected override void OnPanelCreate(BoardPanel bp)
    {
        bp.lampOn = bp.Durability == 1;
        DrawLamp(bp);
    }

    /// <summary>The same view shows the lamp lit and unlit.</summary>
    public override int SkinOf(BoardPanel bp) => 0;

    static void DrawLamp(BoardPanel bp) => bp.GO?.Get<Animator>()?.Play(bp.lampOn ? "on" : "off");

    protected override void OnHit(BoardPanel bp)
    {
        if (!bp.lampOn) VoskSoundHelper.Play("lamp");
        bp.lampOn = true;
        DrawLamp(bp);
    }

    public override float ShowHitEffect(BoardPanel bp, int matchColor) => .01f;
}

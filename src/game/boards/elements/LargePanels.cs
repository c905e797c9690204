using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>The four cells over which a tap stands: A lower left, B lower right, C upper left, D upper right.</summary>
public enum BURST_CAKE_TYPE { C, D, B, A, MAX }

/// <summary>An object, mostly over four cells, that fills them and takes hits in its own way, with `DestroyPanel`.</summary>
public abstract class LargePanel : PanelDefinition
{
    public override bool IsSolid(BoardPanel bp) => true;
    public override bool IsSplashHitable(BoardPanel bp) => true;

    /// <summary>The view that takes hits on the panel. Objects over four cells have it on the lower left one.</summary>
    protected abstract IArmed? Answering(BoardPanel bp);

    /// <summary>Whether it can be hit again after each refill of the board, not only after a move.</summary>
    public virtual bool IsArmedByRefill => false;
    public bool IsArmed(BoardPanel bp) => Answering(bp) is { CanDestroy: true };

    public void SetAvailableDestroy(BoardPanel bp)
    {
        if (Answering(bp) is { } view) view.CanDestroy = true;
    }

    /// <summary>Hits the object. `onComplete` runs exactly once.</summary>
    public abstract void DestroyPanel(BoardPanel bp, Action onComplete);

    /// <summary>The object's lower left cell. `index` tells which one `cell` is: 0 lower left, 1 lower right, 2 upper left, 3 upper right.</summary>
    protected Board? RootOf(Board cell, int index)
    {
        var root = index switch { 1 => cell.Left, 2 => cell.Bottom, 3 => cell.BottomLeft, _ => cell };
        if (root == null) Debugger.Assert(false, $"{ClassName} : the cell at {cell.PT} has no root.");
        return root;
    }
}

/// <summary>A tap over four cells with a ring of eight stones. When all are lit it explodes over the whole board.</summary>
public abstract class BurstCakePanel : LargePanel
{
    const int stones = 8;

    public abstract BURST_CAKE_TYPE Type { get; }
    public override bool IsArmedByRefill => true;
    public override bool IsDestroyablePiece(BoardPanel bp) => true;

    static int IndexOf(BURST_CAKE_TYPE type) =>
        type switch { BURST_CAKE_TYPE.B => 1, BURST_CAKE_TYPE.C => 2, BURST_CAKE_TYPE.D => 3, _ => 0 };

    public Board? GetRootCake(BoardPanel bp) => bp.PND is BurstCakePanel cake ? RootOf(bp.Owner, IndexOf(cake.Type)) : null;

    static IEnumerable<Board> CellsOf(Board root) => new[] { root, root.Right, root.Top, root.TopRight }.OfType<Board>();

    static BurstCakePlate? PlateOf(Board? root) => root?.Panel.GO?.Get<BurstCakePlate>();

    protected override IArmed? Answering(BoardPanel bp) => PlateOf(GetRootCake(bp));

    public override void DestroyPanel(BoardPanel bp, Action onComplete)
    {
        var root = GetRootCake(bp);
        var plate = PlateOf(root);
        if (plate is { CanDestroy: true })
        {
            plate.CanDestroy = false;
            plate.LightNext();
            VoskSoundHelper.Play("lamp");
        }
        onComplete();
        if (plate is not { IsExploding: false } || plate.LitCount < stones) return;
        plate.IsExploding = true;
        plate.PlayAnimation();
        StartRoutine(CoExplode(root!));
    }

    IEnumerator<object?> CoExplode(Board root)
    {
        var cells = CellsOf(root).ToList();
        foreach (var cell in cells) cell.UnstableCount++;
        yield return WaitCache.WaitForSeconds(1);
        EffectManager.ShowBombEffect(root.Position + new Vector2(.5f) * GameManager.Size, LINE_EFFECT_TYPE.BIG);
        var delay = 0f;
        for (var distance = 1; distance <= 8; distance++)
        {
            delay += .05f;
            foreach (var cell in root.GetBoardsFromDistance(distance))
                if (cell.PND is not BurstCakePanel) cell.Hit(delay: delay);
        }
        yield return WaitCache.WaitForSeconds(.5f);
        foreach (var cell in cells)
        {
            if (cell.PND is BurstCakePanel)
            {
                cell.Panel.Durability = -1;
                cell.Panel.Invalidate();
            }
            cell.UnstableCount--;
        }
        if (destroyScore > 0) GM.IncreaseScore(destroyScore, root.PT, 6);
    }
}

public sealed class BurstCakePanelA : BurstCakePanel { public override BURST_CAKE_TYPE Type => BURST_CAKE_TYPE.A; }
public sealed class BurstCakePanelB : BurstCakePanel { public override BURST_CAKE_TYPE Type => BURST_CAKE_TYPE.B; }
public sealed class BurstCakePanelC : BurstCakePanel { public override BURST_CAKE_TYPE Type => BURST_CAKE_TYPE.C; }
public sealed class BurstCakePanelD : BurstCakePanel { public override BURST_CAKE_TYPE Type => BURST_CAKE_TYPE.D; }

/// <summary>A fruit tree over four cells: with four fruits it throws pieces onto the board.</summary>
public sealed class LavaCakePlatePanel : LargePanel
{
    const int thrown = 4;
    const float flight = .7f;

    public sealed record Info(int Index);

    public override object? ConvertToPanelInfo(string data) => InfoText.Read<Info>(data) ?? new Info(0);

    BoardPanel? RootPanel(BoardPanel bp) => RootOf(bp.Owner, (bp.info as Info)?.Index ?? 0)?.Panel;
    static LavaCake? TreeOf(BoardPanel? root) => root?.GO?.Get<LavaCake>();

    protected override IArmed? Answering(BoardPanel bp) => TreeOf(RootPanel(bp));

    public override void DestroyPanel(BoardPanel bp, Action onComplete)
    {
        var root = RootPanel(bp);
        if (TreeOf(root) is not { } tree)
        {
            Debugger.Assert(false, "LavaCakePlatePanel MUST HAS LavaCake");
            onComplete();
            return;
        }
        // In bonus time, which ends when no special piece is left, the tree would always add new ones.
        if (tree.CanDestroy && GM.State != GORV_GAMESTATE.BONUS)
        {
            tree.CanDestroy = false;
            if (--tree.Durability < 1)
            {
                StartRoutine(CoSpread(root!.Owner, tree, onComplete));
                return;
            }
        }
        onComplete();
    }

    IEnumerator<object?> CoSpread(Board root, LavaCake tree, Action onComplete)
    {
        yield return WaitCache.WaitForSeconds(.5f);
        tree.Durability = 4;
        var candidates = GM.Boards.Where(b => b.PD is NormalPiece && b.IsStable && b.Panel.IsFillable()).ToList();
        var targets = new List<Board>();
        if (candidates.Count > 0)
            VoskTool.ExecuteForEachRandomIndex(0, candidates.Count - 1, i =>
            {
                targets.Add(candidates[i]);
                return targets.Count < thrown;
            });
        var kind = GM.PieceTypes[GM.Definition.blockSpreaderGeneratePiece];
        var color = GM.Definition.blockSpreaderGenerateColor is 6 or < 0
            ? GM.GetRandomColorIndex(-1)
            : GM.Definition.blockSpreaderGenerateColor;
        VoskSoundHelper.Play("candytree2");
        foreach (var target in targets) target.UnstableCount++;
        foreach (var target in targets) Throw(tree.Object.WorldPosition, target, kind, color);
        yield return WaitCache.WaitForSeconds(flight);
        foreach (var target in targets)
        {
            target.UnstableCount--;
            target.ResetPiece(kind, color);
        }
        yield return WaitCache.WaitForSeconds(.5f);
        onComplete();
    }

    static void Throw(Vector2 from, Board target, PieceDefinition kind, int color)
    {
        if (Pool.GetItem("DummyPiece", GM.Object) is not Picture view) return;
        GM.Leave(view, flight, () => GM.GiveBack(view));
        view.Sprite = kind.GetSprite(color);
        GorvUtils.autoScale(view, 1);
        var scale = view.Scale;
        view.WorldPosition = from + new Vector2(0, .5f);
        view.Z = -10;
        view.Scale = default;
        TweenVerbs.Sequence(view)
            .Append(view.ScaleTo(scale * 2, .5).SetEase(Ease.OutQuad))
            .Insert(.1, view.MoveWorldTo(target.Position, .6).SetEase(Ease.InOutQuad))
            .Insert(.5, view.ScaleTo(scale, .2).SetEase(Ease.InQuad));
    }
}

/// <summary>A bookshelf over four cells. It gives a book when it's hit, but only one until the board has been refilled.</summary>
public sealed class PancakeFountainPlatePanel : LargePanel
{
    public sealed record Info(int Index);

    public override bool IsArmedByRefill => true;
    public override object? ConvertToPanelInfo(string data) => InfoText.Read<Info>(data) ?? new Info(0);

    Board? Root(BoardPanel bp) => RootOf(bp.Owner, (bp.info as Info)?.Index ?? 0);

    protected override IArmed? Answering(BoardPanel bp) => Root(bp)?.Panel.GO?.Get<ArmedView>();

    public override void DestroyPanel(BoardPanel bp, Action onComplete)
    {
        if (Answering(bp) is not { CanDestroy: true } view || Root(bp) is not { } root)
        {
            onComplete();
            return;
        }
        view.CanDestroy = false;
        var middle = root.Position + new Vector2(.5f) * GameManager.Size;
        StartRoutine(Dispensing.CoRelease(middle, root, destroyScore, place => GM.CollectSnow(place), onComplete));
    }
}

/// <summary>A cushion that gives a gem when it's hit, but only one for each move.</summary>
public sealed class MagicGemCushionPanel : LargePanel
{
    protected override IArmed? Answering(BoardPanel bp) => bp.GO?.Get<ArmedView>();

    public override void DestroyPanel(BoardPanel bp, Action onComplete)
    {
        if (Answering(bp) is not { CanDestroy: true } view)
        {
            onComplete();
            return;
        }
        view.CanDestroy = false;
        StartRoutine(Dispensing.CoRelease(bp.Owner.Position, bp.Owner, destroyScore, _ => GM.CollectMagicGem(bp.Owner), onComplete));
    }
}

static class Dispensing
{
    /// <summary>Shows dust, then `collect` lets the item fly to its goal.</summary>
    public static IEnumerator<object?> CoRelease(Vector2 place, Board cell, int score, Action<Vector2> collect, Action onComplete)
    {
        VoskSoundHelper.Play("magicbook");
        cell.GM.IncreaseScore(score, cell.PT, 6);
        EffectManager.ShowEffect(place, "BookShelfDustEffect", .5f);
        yield return WaitCache.WaitForSeconds(.2f);
        collect(place);
        yield return WaitCache.WaitForSeconds(.5f);
        onComplete();
    }
}

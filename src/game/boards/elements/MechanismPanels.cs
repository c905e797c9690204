using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>Reads and writes what level files say about a cell's panel, as JSON.</summary>
public static class InfoText
{
    static readonly JsonSerializerOptions json = new()
    {
        Converters = { new JsonStringEnumConverter() },
        PropertyNameCaseInsensitive = true,
    };

    public static T? Read<T>(string text) where T : class => text.Length == 0 ? null : JsonSerializer.Deserialize<T>(text, json);
    public static string Write<T>(T info) => JsonSerializer.Serialize(info, json);
}

/// <summary>A funnel that feeds the column below it.</summary>
public class CreatorPanel : PanelDefinition
{
    public override bool IsFallable(BoardPanel bp) => false;
    public override bool IsFillable(BoardPanel bp) => false;
    public override bool IsMatchable(BoardPanel bp) => false;
    public override bool IsSwitchable(BoardPanel bp) => false;
    public override bool IsDestroyablePiece(BoardPanel bp) => false;
}

/// <summary>A funnel that gives only kinds of pieces that the level names.</summary>
public sealed class CreatorPiecePanel : CreatorPanel
{
    /// <summary>Draws the id of a kind by the level's weights; -1 if the level names none.</summary>
    public int GetPieceIndex()
    {
        var pairs = GM.Definition.specificBlockGenerate ?? [];
        var sum = 0;
        for (var i = 1; i < pairs.Length; i += 2) sum += pairs[i];
        var drawn = VoskTool.Rand(0, sum);
        for (int i = 1, total = 0; i < pairs.Length; i += 2)
            if (drawn < (total += pairs[i])) return pairs[i - 1];
        return -1;
    }
}

/// <summary>Gives its piece another colour after each move.</summary>
public sealed class ColorChangerPanel : PanelDefinition;

/// <summary>Passes its piece to the next switch of its group after each move.</summary>
public sealed class SwitchPanel : PanelDefinition
{
    public sealed record Info(int GroupIndex, int Index);

    public override object? ConvertToPanelInfo(string data)
    {
        if (data.Length == 0) Debugger.Assert(false, "SwitchPanel MUST HAVE PANEL INFO");
        return InfoText.Read<Info>(data) ?? new Info(1, 0);
    }

    public override int SkinOf(BoardPanel bp) => GetGroupIndex(bp) - 1;
    public static int GetGroupIndex(BoardPanel bp) => (bp.info as Info)?.GroupIndex ?? 1;
    public static int GetIndex(BoardPanel bp) => (bp.info as Info)?.Index ?? 0;
}

/// <summary>An obstacle under a column that waits for pieces of its colour.</summary>
public abstract class WaitingPanel : PanelDefinition
{
    public override bool IsSolid(BoardPanel bp) => true;
}

/// <summary>A jewel case. Full, it bursts and strikes every piece of its colour.</summary>
public sealed class JamJarPanel : WaitingPanel
{
    public override bool WearsOut => false;

    public void DestroyPanel(BoardPanel bp, Action onComplete) => StartRoutine(CoBlast(bp, onComplete));

    IEnumerator<object?> CoBlast(BoardPanel bp, Action onComplete)
    {
        const float flight = 1;
        bp.GO?.Get<JamJar>()?.ShowBlast();
        yield return WaitCache.WaitForSeconds(.22f);
        // The blast may hit any cell, so it waits until no cell is changing its piece.
        while (!GM.IsAllBoardStable) yield return null;
        foreach (var cell in GM.Boards)
        {
            var offset = World.Effects.Range(-.5f, .5f);
            if (cell.Piece is not { PD.isMatchable: true } || cell.ColorIndex != bp.ColorIndex) continue;
            if (Pool.GetItem("Fragments", GM.Object) is { } comet)
            {
                GM.Leave(comet, flight, () => GM.GiveBack(comet));
                comet.Get<Fragments>()?.SetSprite(bp.ColorIndex);
                Fly(comet, bp.Owner.Position + new Vector2(offset, .1f), cell.Position);
            }
            cell.Hit(delay: flight);
        }
        VoskSoundHelper.Play("combo1");
        yield return WaitCache.WaitForSeconds(flight);
        onComplete();
    }

    // Lets a comet rise out of the case, turn, and fly to its target.
    static void Fly(SceneObject comet, Vector2 from, Vector2 to)
    {
        var top = from + new Vector2(0, 2.5f);
        comet.WorldPosition = from;
        comet.Z = -40;
        comet.Rotation = 0;
        comet.Scale = Vector2.One;
        var way = to - top;
        TweenVerbs.Sequence(comet)
            .Append(comet.MoveWorldTo(top, .3))
            .Append(comet.RotateTo(MathF.Atan2(way.Y, way.X) * 180 / MathF.PI - 90, .2).SetEase(Ease.Linear))
            .Append(comet.MoveWorldTo(to, .5).SetEase(Ease.InQuad));
    }
}

/// <summary>A mould: the first jewel of its colour above it becomes a line piece.</summary>
public sealed class CookieCutterPanel : WaitingPanel
{
    public override float ShowHitEffect(BoardPanel bp, int matchColor)
    {
        const int vertical = 7;
        var kind = VoskTool.Rand(0, 10) < vertical ? (PieceDefinition)GM.GetPieceType<VerticalPiece>() : GM.GetPieceType<HorizontalPiece>();
        var cell = bp.Owner;
        if (cell.Piece == null) cell.Piece = new GamePiece(cell, kind, matchColor);
        else cell.Piece.Reset(kind, matchColor);
        cell.Piece.Position = cell.Position;
        cell.IsNeedMatchCheck = true;
        return .1f;
    }
}

/// <summary>A scroll over several cells that rolls up from its end, one cell for each strike.</summary>
public sealed class MagicScrollPanel : PanelDefinition
{
    public enum TYPE { BEGIN, MIDDLE, END }
    public enum DIRECTION { LEFT, DOWN, RIGHT, UP }

    /// <summary>Which part of the scroll the cell holds, and the direction to the next cell towards the scroll's end.</summary>
    public sealed record Info(TYPE Type, DIRECTION Dir);

    public override bool IsSolid(BoardPanel bp) => true;
    public override bool IsSplashHitable(BoardPanel bp) => true;

    public static Info? InfoOf(Board? cell) =>
        cell is { PND: MagicScrollPanel, Panel.info: string text } ? InfoText.Read<Info>(text) : null;

    /// <summary>Marks the scroll as hit. `MagicScrollPump` rolls it up later in the turn.</summary>
    public static void Strike(Board cell)
    {
        if (cell.PND is not MagicScrollPanel || cell.Panel.GO?.Get<MagicScroll>() is not { } view) return;
        view.IsHit = true;
        GM.isOperateMagicScroll = true;
    }

    static Board? GetNeighbor(Board bd, DIRECTION dir) => dir switch
    {
        DIRECTION.LEFT => bd.Left, DIRECTION.DOWN => bd.Bottom, DIRECTION.RIGHT => bd.Right, _ => bd.Top,
    };

    // The cell before this one in the same scroll. Null for the first cell, even if another scroll lies behind it.
    static Board? GetPrevPanel(Board bd)
    {
        if (InfoOf(bd) is not { } info || GetNeighbor(bd, (DIRECTION)(((int)info.Dir + 2) % 4)) is not { } behind) return null;
        return InfoOf(behind) is { Type: not TYPE.END } before && GetNeighbor(behind, before.Dir) == bd ? behind : null;
    }

    /// <summary>The scroll's last cell. Null if a wrong level file leads out of the scroll or in a circle.</summary>
    public static Board? GetEndPanel(Board bd)
    {
        Board? at = bd;
        for (var steps = 0; steps < 81 && InfoOf(at) is { } info; steps++)
        {
            if (info.Type == TYPE.END) return at;
            at = GetNeighbor(at!, info.Dir);
        }
        return null;
    }

    /// <summary>Scrolls that aren't collected yet.</summary>
    public static int RemainCount => GM.Boards.Count(b => InfoOf(b) is { Type: TYPE.END });
    public static int TotalCount => CountIn(GM.Definition.magicScrollInfos);
    public static int CountIn(string[]? infos) => infos?.Count(t => InfoText.Read<Info>(t) is { Type: TYPE.END }) ?? 0;

    protected override void OnHit(BoardPanel bp)
    {
        VoskSoundHelper.Play("scroll");
        if (GetPrevPanel(bp.Owner) is { } previous && InfoOf(previous) is { } info)
        {
            previous.Panel.info = InfoText.Write(info with { Type = TYPE.END });
            previous.Panel.ChangePanel();
            if (info.Type == TYPE.BEGIN) previous.Panel.GO?.Get<MagicScroll>()?.ShowLast();
            EffectManager.Sparkle(previous.Position);
        }
        else GM.CollectMagicScroll(bp.Owner);
    }
}

/// <summary>One end of a portal, as a panel. Both ends of a pair have the same durability.</summary>
public abstract class PortalPanel : PanelDefinition
{
    readonly Dictionary<Board, Board> portalDict = [];

    protected abstract bool IsOtherSide(PanelDefinition? pnd);
    protected override void OnEnable() => GorvRelay.OnGameReady += OnGameReady;
    protected override void OnDisable() => GorvRelay.OnGameReady -= OnGameReady;

    void OnGameReady()
    {
        portalDict.Clear();
        foreach (var cell in GM.Boards)
        {
            if (cell.PND != this) continue;
            var other = GM.Boards.FirstOrDefault(b => IsOtherSide(b.PND) && b.Panel.Durability == cell.Panel.Durability);
            if (other != null) portalDict[cell] = other;
        }
    }

    public Board? GetOtherSide(Board board)
    {
        if (portalDict.TryGetValue(board, out var other)) return other;
        Debugger.Assert(false, $"{ClassName}.GetOtherSide : Can not find portal board.");
        return null;
    }

    public override bool IsFillable(BoardPanel bp) => true;
    public override bool IsMatchable(BoardPanel bp) => true;
    public override bool IsStealable(BoardPanel bp) => true;
    public override bool IsSwitchable(BoardPanel bp) => true;
    public override bool IsDestroyablePiece(BoardPanel bp) => true;
}

public sealed class PortalA : PortalPanel
{
    protected override bool IsOtherSide(PanelDefinition? pnd) => pnd is PortalB;
    public override bool IsSolid(BoardPanel bp) => true;
    public override bool IsFallable(BoardPanel bp) => GetOtherSide(bp.Owner)?.Bottom is { IsFillable: true };
}

public sealed class PortalB : PortalPanel
{
    protected override bool IsOtherSide(PanelDefinition? pnd) => pnd is PortalA;
    public override bool IsFallable(BoardPanel bp) =>
        bp.Owner.Bottom is { IsFillable: true } && GetOtherSide(bp.Owner) is { IsDropable: true };
}

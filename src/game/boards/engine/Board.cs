using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

public enum PORTAL_TYPE { NONE, IN, OUT }

public enum GORV_DIRECTION { NONE, UP, DOWN, LEFT, RIGHT, UPRIGHT, UPLEFT, DOWNLEFT, DOWNRIGHT }

/// <summary>
/// One cell of the board: a panel, perhaps a piece on it, perhaps a stone layer under it.
/// X counts the columns from the left, Y the rows from the bottom.
/// </summary>
public sealed partial class Board
{
    public enum STATE
    {
        /// <summary>At rest and usable.</summary>
        STABLE,
        /// <summary>Taken by a swap or another animated mechanism.</summary>
        SWAP,
        DROP,
        /// <summary>Something in the cell isn't finished: hits, removals, a piece on its way.</summary>
        WAIT_DESTROY,
    }

    readonly List<Board> neighbours = new(4);
    STATE state;
    BoardPanel panel = null!;
    GamePiece? piece;
    int backLayersDurability = -1, destroyCount;
    SceneObject? backLayers, corners, portal;
    internal int AroundMark;

    public Board(GameManager gm, Point pt, Vector2 localPosition)
    {
        GM = gm;
        PT = pt;
        LocalPosition = localPosition;
        Position = gm.Object.ToWorld(localPosition);
    }

    public GameManager GM { get; }
    public Point PT { get; }
    public int X => PT.x;
    public int Y => PT.y;
    public Vector2 Position { get; }
    public Vector2 LocalPosition { get; }

    /// <summary>The level's colour code: 0 for any colour, 1 to 6 for a certain one, 7 for the random colour that all cells with a 7 share.</summary>
    public int OriginalColor { get; set; }
    public bool IsNeedDropCheck { get; set; }
    public bool IsNeedMatchCheck { get; set; }
    public int PortalIndex { get; private set; } = -1;
    public PORTAL_TYPE PortalType { get; private set; }
    public ConveyorControl.Info? ConveyorInfo { get; private set; }
    public Conveyor? Conveyor { get; private set; }

    // ---- Set-up ----

    public void UpdateNeighbours()
    {
        foreach (var near in new[] { Top, Bottom, Right, Left })
            if (near != null) neighbours.Add(near);
    }

    /// <summary>Empties the cell for a new level and forgets whatever was still going on in it.</summary>
    public void ResetBoard()
    {
        panel?.Remove();
        panel = null!;
        piece?.Remove();
        piece = null;
        Return(ref portal);
        PortalIndex = -1;
        PortalType = PORTAL_TYPE.NONE;
        ShadedDurability = -1;
        IsNeedMatchCheck = IsNeedDropCheck = IsStolen = false;
        portalUsedInstanceIds.Clear();
        destroyCount = 0;
        State = STATE.STABLE;
    }

    static void Return(ref SceneObject? view)
    {
        if (view.Exists()) Pool.AbandonImmediate(view);
        view = null;
    }

    public void ResetPanel(PanelDefinition pnd, int durability, object? info, int colorIndex)
    {
        if (panel == null) Panel = new BoardPanel(this, pnd, durability, info, colorIndex);
        else panel.Reset(pnd, durability, info, colorIndex);
    }

    public void ResetPiece(PieceDefinition pd, int colorIndex)
    {
        if (piece == null) Piece = new GamePiece(this, pd, colorIndex);
        else piece.Reset(pd, colorIndex);
        piece!.Position = Position;
        IsNeedMatchCheck = true;
        State = STATE.STABLE;
    }

    public void SetupPortal(PORTAL_TYPE type, int index)
    {
        if (type == PORTAL_TYPE.NONE) Debugger.Assert(false, "Board.SetupPortal : Type is none.");
        PortalIndex = index;
        PortalType = type;
        portal = Take(type == PORTAL_TYPE.IN ? "PortalA" : "PortalB", -1.5f);
        portal?.Get<PortalAnimation>()?.Show(index);
    }

    // Takes a view from the pool and places it on the cell, in the cell's size.
    SceneObject? Take(string name, float z)
    {
        var view = Pool.GetItem(name, GM.CellLayer);
        if (view == null) return null;
        view.Get<PanelTracker>()?.Follow(PT);
        view.Position = LocalPosition;
        view.Z = z;
        GorvUtils.autoScale(view, 1);
        return view;
    }

    public void ResetConveyor(string? conveyor)
    {
        if (string.IsNullOrEmpty(conveyor))
        {
            ConveyorInfo = null;
            if (Conveyor.Exists()) Pool.AbandonImmediate(Conveyor.Object);
            Conveyor = null;
            return;
        }
        Conveyor ??= Pool.GetItem<Conveyor>("Conveyor", GM.CellLayer);
        ConveyorInfo = ConveyorControl.ConvertToPanelInfo(conveyor);
        if (Conveyor == null) return;
        Conveyor.UpdatePanel(ConveyorInfo);
        Conveyor.Object.Position = LocalPosition;
        Conveyor.Object.Z = 6;
        GorvUtils.autoScale(Conveyor.Object, 1 + GameManager.BOARD_PADDING);
    }

    // ---- What it holds ----

    public BoardPanel Panel
    {
        get => panel;
        set
        {
            if (panel == value) return;
            panel = value;
            if (value != null) value.Owner = this;
        }
    }

    public GamePiece? Piece
    {
        get => piece;
        set
        {
            if (piece == value) return;
            piece = value;
            if (value != null) value.Owner = this;
        }
    }

    public STATE State
    {
        get => state;
        set
        {
            if (value == state) return;
            if (value is STATE.SWAP or STATE.DROP && state != STATE.STABLE || value == STATE.WAIT_DESTROY && state == STATE.SWAP)
                Debugger.Assert(false, $"Board.State : {PT} {state}->{value} ]");
            if (state == STATE.STABLE) GM.UnstableBoards++;
            if (value == STATE.STABLE) GM.UnstableBoards--;
            state = value;
        }
    }

    /// <summary>Operations on the cell that haven't finished.</summary>
    public int UnstableCount
    {
        get => destroyCount;
        set
        {
            destroyCount = value;
            State = value < 1 ? STATE.STABLE : STATE.WAIT_DESTROY;
        }
    }

    /// <summary>Hits that the stone under the cell takes after the next one; -1 without a stone.</summary>
    public int ShadedDurability
    {
        get => backLayersDurability;
        set
        {
            value = Math.Max(value, -1);
            if (value == backLayersDurability) return;
            var cracks = GM.State == GORV_GAMESTATE.PLAY && value < backLayersDurability;
            backLayersDurability = value;
            UpdateShaded();
            GorvRelay.FireOnChangeRemainShade();
            if (cracks) EffectManager.CrashCracker(Position, value);
            GorvRelay.FireOnChangeRemainShadeForDisplay();
            if (cracks) VoskSoundHelper.Play("stone_crash");
        }
    }

    void UpdateShaded()
    {
        Return(ref backLayers);
        Return(ref corners);
        if (backLayersDurability is >= 0 and <= 2)
        {
            backLayers = Take(shadedNames[backLayersDurability], 8);
            // A belt covers the stone, so the stone's corners are drawn again above the belt. A round plate leaves them visible.
            if (ConveyorInfo is { ImageType: ConveyorControl.IMAGE_TYPE.DEFAULT }) corners = Take(cornerNames[backLayersDurability], 5.9f);
        }
        piece?.Refit();
        panel?.Refit();
    }

    static readonly string[] shadedNames = ["Shaded1", "Shaded2", "Shaded3"];
    static readonly string[] cornerNames = ["ShadedCorners1", "ShadedCorners2", "ShadedCorners3"];

    // ---- Questions ----

    public bool IsStable => state == STATE.STABLE;
    public bool IsPortal => PortalType != PORTAL_TYPE.NONE;
    public bool IsConveyor => ConveyorInfo != null;
    public bool IsFilled => piece is { PD: not null };

    /// <summary>Size of the cell's piece, 1 for the whole cell. It's smaller where the player must see what lies around or under it.</summary>
    public float Room => PND is { isAround: true, isFront: false } ? HasStone ? .6f : .74f
        : IsPortal ? .74f
        : (HasStone, IsConveyor || PND is { isAround: true }) switch { (false, false) => 1, (true, true) => .78f, _ => .85f };

    public bool HasStone => backLayersDurability >= 0;

    public int ColorIndex => IsFilled ? piece!.ColorIndex : 0;
    public PieceDefinition? PD => piece?.PD;
    public PanelDefinition? PND => panel?.PND;
    public bool IsFillable => !IsFilled && IsStable && panel.IsFillable();

    /// <summary>Whether the cell below gets its next piece from here, now or as soon as this cell is ready.</summary>
    public bool IsStealable
    {
        get
        {
            if (PND is CreatorPanel) return true;
            if (!IsFilled) return state == STATE.WAIT_DESTROY && panel.IsStealable();
            return piece!.IsFallable && panel.IsStealable();
        }
    }

    /// <summary>Whether pieces in this cell can fall on to the one below.</summary>
    public bool IsDropable => PortalType != PORTAL_TYPE.IN && panel.IsStealable() && (!IsFilled || piece!.IsFallable);

    public bool IsMatchable => state == STATE.STABLE && piece?.PD is { isMatchable: true } && panel.IsMatchable();
    public bool IsSwitchable() => piece?.PD is { isSwitchable: true } && panel != null && panel.IsSwitchable();

    /// <summary>How many cells below in the column still wait for a piece.</summary>
    public int BottomUnfilledCount
    {
        get
        {
            if (!panel.IsStealable()) return 0;
            var count = 0;
            for (var y = Y - 1; y >= 0; y--)
            {
                var below = GM[X, y]!;
                if (below.IsFillable) count++;
                if (!below.panel.IsStealable() || !below.panel.IsFallable()) break;
            }
            return count;
        }
    }

    // ---- Around it ----

    public IReadOnlyList<Board> Neighbours => neighbours;
    public Board? Top => GM[X, Y + 1];
    public Board? Bottom => GM[X, Y - 1];
    public Board? Right => GM[X + 1, Y];
    public Board? Left => GM[X - 1, Y];
    public Board? TopLeft => GM[X - 1, Y + 1];
    public Board? TopRight => GM[X + 1, Y + 1];
    public Board? BottomLeft => GM[X - 1, Y - 1];
    public Board? BottomRight => GM[X + 1, Y - 1];

    public static (int X, int Y) StepOf(GORV_DIRECTION direction) => direction switch
    {
        GORV_DIRECTION.UP => (0, 1),
        GORV_DIRECTION.DOWN => (0, -1),
        GORV_DIRECTION.LEFT => (-1, 0),
        GORV_DIRECTION.RIGHT => (1, 0),
        GORV_DIRECTION.UPRIGHT => (1, 1),
        GORV_DIRECTION.UPLEFT => (-1, 1),
        GORV_DIRECTION.DOWNLEFT => (-1, -1),
        GORV_DIRECTION.DOWNRIGHT => (1, -1),
        _ => (0, 0),
    };

    public Board? this[GORV_DIRECTION direction]
    {
        get
        {
            var (x, y) = StepOf(direction);
            return x == 0 && y == 0 ? null : GM[X + x, Y + y];
        }
    }

    public GORV_DIRECTION GetNeighborDirection(Board other) => (other.X - X, other.Y - Y) switch
    {
        (0, 1) => GORV_DIRECTION.UP,
        (0, -1) => GORV_DIRECTION.DOWN,
        (-1, 0) => GORV_DIRECTION.LEFT,
        (1, 0) => GORV_DIRECTION.RIGHT,
        (-1, 1) => GORV_DIRECTION.UPLEFT,
        (1, 1) => GORV_DIRECTION.UPRIGHT,
        (-1, -1) => GORV_DIRECTION.DOWNLEFT,
        (1, -1) => GORV_DIRECTION.DOWNRIGHT,
        _ => GORV_DIRECTION.NONE,
    };

    /// <summary>The cells from here to the board's edge, nearest first. A `distance` above 0 limits their number.</summary>
    public List<Board> GetBoardsInDirection(GORV_DIRECTION direction, int distance = 0)
    {
        var found = new List<Board>();
        for (var at = this[direction]; at != null && (distance <= 0 || found.Count < distance); at = at[direction]) found.Add(at);
        return found;
    }

    /// <summary>The cells in a square ring around this one, more than `min` and at most `max` cells away, row by row from the bottom.</summary>
    public List<Board> GetBoardsFromArea(int min, int max)
    {
        if (min < 0) Debugger.Assert(false, "Board.GetBoardsFromDistance : Min can be minus.");
        if (min >= max) Debugger.Assert(false, "Board.GetBoardsFromDistance : Max must bigger than min.");
        return Around(max, (dx, dy) => Math.Abs(dx) > min || Math.Abs(dy) > min);
    }

    public List<Board> GetBoardsFromDistance(int distance) => GetBoardsFromArea(distance - 1, distance);

    public List<Board> GetRhombusBoardsFromDistance(int distance) => Around(distance, (dx, dy) => Math.Abs(dx) + Math.Abs(dy) <= distance);

    List<Board> Around(int reach, Func<int, int, bool> belongs)
    {
        var found = new List<Board>();
        for (var dy = -reach; dy <= reach; dy++)
            for (var dx = -reach; dx <= reach; dx++)
                if ((dx != 0 || dy != 0) && belongs(dx, dy) && GM[X + dx, Y + dy] is { } cell) found.Add(cell);
        return found;
    }

    public List<Board> GetBoardsFromRadius(float radius) =>
        GM.Boards.Where(b => b != this && Vector2.Distance(b.Position, Position) <= radius).ToList();

    public override string ToString() =>
        $"BD[Point:{PT}, PND:{PND?.GetType().FullName ?? "Unknown"}, PD:{PD?.GetType().FullName ?? "EMPTY"}]";
}

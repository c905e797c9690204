using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Boards.Engine;

public enum GORV_GAMESTATE
{
    /// <summary>Prepared, not yet started.</summary>
    PENDING,
    PLAY,
    PAUSE,
    SHUFFLE,
    /// <summary>Clear or fail is decided.</summary>
    FINAL,
    BONUS,
    OVER,
}

public enum GAMEOVER_REASON { NONE, RESTART, QUIT, TIMER, MOVE, PENGUIN, TIMEBOMB, NO_MORE_TO_MATCH }

/// <summary>Plays one level on the grid of 9 by 9 cells: holds the cells, the steps of a turn, moves, score and goals.</summary>
public sealed partial class GameManager : Component
{
    public const int WIDTH = 9, HEIGHT = 9, BackLayerScore = 1060;
    public const float BOARD_PADDING = .02f, RESERVE_TICK = .5f;

    /// <summary>World units of one cell.</summary>
    public const float Size = 1.22f;

    // ---- Tuning ----

    public int matchScore = 30, backlayersScore = BackLayerScore, bonusScore = 1000, timesPerBonus = 1, movesPerBonus = 1;
    public float switchSpeed = .18f, suggestionTimer = 5, gravity = 360, startVelocity = 8, maxVelocity = 30;

    readonly Board[] boards = new Board[WIDTH * HEIGHT];
    readonly Dictionary<Type, Component> typeDict = [];
    long score;
    int moves, pieceIds;
    bool canMove;
    GORV_GAMESTATE state;

    // ---- Parts of the scene ----

    /// <summary>Shows goals and messages around the board. Null where the board is played without them, as when levels are measured.</summary>
    public IBoardDisplay? Display { get; set; }
    public IBoardBound? Bound { get; set; }

    /// <summary>Parent of the views of panels and pieces, which are cut off at the board's edge. Effects have another parent and may fly beyond it.</summary>
    public SceneObject CellLayer { get => cellLayer ?? Object; set => cellLayer = value; }
    SceneObject? cellLayer;
    public PieceDefinition[] PieceTypes { get; private set; } = [];
    public PanelDefinition[] PanelTypes { get; private set; } = [];
    public PieceDefinition Normal { get; private set; } = null!;
    public PanelDefinition Basic { get; private set; } = null!;

    // ---- The level ----

    public Level? CurrentLevel { get; private set; }

    /// <summary>The current level's board.</summary>
    public Level.GameData Definition { get; private set; } = new();

    /// <summary>Number of the current play. Delayed calls compare it, so that those from an older play do nothing.</summary>
    internal int Play { get; private set; }

    public int[] JewelMatchCounts { get; } = new int[6];
    public int[] TreasureCounts { get; } = new int[(int)TREASURE_TYPE.MAX_COUNT];
    public int[] BlockerCounts { get; } = new int[(int)BLOCKER_TYPE.MAX_COUNT];
    public int SnowCount { get; set; }
    public int SpiderWebCount { get; set; }
    public int PenguinMatchCount { get; set; }
    public int EscapedPenguinColor { get; set; } = -1;
    public int ComboCount { get; set; } = 1;
    public int ExtraMoves { get; private set; }
    public float ExtraTimes { get; private set; }
    public float PlayTime { get; private set; }
    public int InitialMoveCount { get; private set; }
    public int BeforeBonusTimeMoveCount { get; set; }
    public GAMEOVER_REASON GameoverReason { get; private set; }
    public bool ExplodedBomb { get; set; }

    /// <summary>True after a player's move until the mechanisms that follow each move, such as smoke and belts, have their turn.</summary>
    public bool playMoved { get; set; }
    public bool isOperateMagicScroll { get; set; }

    // How often the player has continued or used a booster in this play. Counted by the level's screens.
    public int ContinueCount, CrossHammerCount, HammerCount, RainbowCount;

    /// <summary>How many cascades this play had, how long the longest was, and how often the board was shuffled.</summary>
    public int cascadeHappenCount, maxCascadeCount, useSolverShuffleCount;

    /// <summary>True while the automatic player (`Solver`) plays.</summary>
    public bool isSolverMode { get; set; }

    /// <summary>Returns how many moves the automatic player gets, from the level's own number. The level isn't changed.</summary>
    public Func<int, int>? ApplyMoveMultiplier { get; set; }

    /// <summary>Returns true while a developer records the play. Then the level ends without bonus time.</summary>
    public Func<bool>? IsRecorded { get; set; }

    internal int UnstableBoards { get; set; }

    /// <summary>Whether the next piece that slides in from the side comes from the right if possible. Alternates.</summary>
    internal bool TryRightFirst { get; set; }
    internal List<GamePiece> Moving { get; } = [];

    // ---- Cells ----

    public Board this[int index] => boards[index];
    public Board? this[int x, int y] => (uint)x < WIDTH && (uint)y < HEIGHT ? boards[x + WIDTH * y] : null;
    public Board? this[Point point] => this[point.x, point.y];

    /// <summary>The cell at a place in the world.</summary>
    public Board? CellAt(Vector2 place)
    {
        const float pitch = Size * (1 + BOARD_PADDING);
        return this[(int)MathF.Round(place.X / pitch) + WIDTH / 2, (int)MathF.Round(place.Y / pitch) + HEIGHT / 2];
    }

    public IReadOnlyList<Board> Boards => boards;

    public bool IsAllBoardStable => UnstableBoards == 0;

    public bool IsFinishDropAndMatch
    {
        get
        {
            if (!IsAllBoardStable) return false;
            foreach (var cell in boards)
                if (cell.IsNeedMatchCheck || cell.IsNeedDropCheck) return false;
            return true;
        }
    }

    public int ShadedCount => boards.Sum(b => b.ShadedDurability + 1);
    public int GetEmptyPieceCount() => boards.Count(b => b.Panel.IsFillable() && !b.IsFilled);

    // ---- Moves, score, state ----

    public int AllowedMoves => allowedMoves + ExtraMoves;
    int allowedMoves;
    public int RemainMoves => AllowedMoves - Moves;
    public float GivenTime => Definition.givenTime + ExtraTimes;

    public int Moves
    {
        get => moves;
        set
        {
            if (moves == value) return;
            moves = value;
            if (!Definition.isTimerGame) GorvRelay.FireOnChangeRemainMove(RemainMoves);
        }
    }

    public long Score
    {
        get => score;
        set
        {
            if (score == value) return;
            score = value;
            GorvRelay.FireOnChangeScore(value);
        }
    }

    public GORV_GAMESTATE State
    {
        get => state;
        set
        {
            if (state == value) return;
            Debugger.LogVerbose($"STATE CHANGED : {state} => {value}");
            state = value;
        }
    }

    public bool CanMove
    {
        get => state == GORV_GAMESTATE.PLAY && IsAllBoardStable && canMove;
        set
        {
            if (canMove == value) return;
            canMove = value;
            if (value) return;
            StopSuggestPiece();
            StopSuggestSpecialToSpecialPiece();
        }
    }

    // ---- Kinds ----

    public T GetPieceType<T>() where T : PieceDefinition => (T)typeDict[typeof(T)];
    public T GetPanelType<T>() where T : PanelDefinition => (T)typeDict[typeof(T)];

    /// <summary>Cells whose panel is exactly of this class.</summary>
    public IEnumerable<Board> GetBoards<T>() where T : PanelDefinition => boards.Where(b => b.PND?.GetType() == typeof(T));

    /// <summary>Pieces of this class or one derived from it.</summary>
    public IEnumerable<GamePiece> GetPieces<T>() where T : PieceDefinition => boards.Where(b => b.PD is T).Select(b => b.Piece!);

    /// <summary>How many pieces of one kind stand on the board.</summary>
    internal int Count(PieceDefinition kind)
    {
        var count = 0;
        foreach (var cell in boards)
            if (cell.PD == kind) count++;
        return count;
    }

    public bool IsExistNormalPiece() => boards.Any(static b => b.PD is NormalPiece);

    /// <summary>The colours of all pieces as digits, a line for each row from the top. A hole is a 9, and a cell without a piece is left out.</summary>
    public override string ToString()
    {
        static string Look(Board cell) => cell.PND is EmptyPanel ? "9" : cell.IsFilled ? $"{cell.ColorIndex}" : "";
        return string.Concat(boards.Chunk(WIDTH).Reverse().Select(static row => string.Concat(row.Select(Look)) + "\n"));
    }

    internal int NextPieceId() => ++pieceIds;

    protected override void OnWake()
    {
        GorvUtils.GM = this;
        PieceTypes = Kinds.MakePieces(Object);
        PanelTypes = Kinds.MakePanels(Object);
        foreach (var kind in PanelTypes.Cast<Component>().Concat(PieceTypes).Distinct()) typeDict.Add(kind.GetType(), kind);
        Normal = GetPieceType<NormalPiece>();
        Basic = GetPanelType<BasicPanel>();
        for (var y = 0; y < HEIGHT; y++)
            for (var x = 0; x < WIDTH; x++)
            {
                var place = new Vector2(x - 4 + BOARD_PADDING * x, y - 4 + BOARD_PADDING * y) * Size;
                boards[x + WIDTH * y] = new Board(this, new Point(x, y), place);
            }
        foreach (var cell in boards) cell.UpdateNeighbours();
        solver = new SolverIdle(this);
        idlePump = new IdlePump(this);
        pumps =
        [
            idlePump,
            waitStablePump = new(this),
            shufflePump = new(this),
            dropPump = new(this),
            matchPump = new(this),
            timebombPump = new(this),
            conveyorPump = new(this),
            penguinJumpPump = new(this),
            climberSpawnPump = new(this),
            clearPump = new(this),
            failPump = new(this),
            colorChangerPump = new(this),
            cookieCutterPump = new(this),
            magicScrollPump = new(this),
            snowmanPump = new(this),
            jamJarPump = new(this),
            switchPump = new(this),
        ];
        pump = idlePump;
    }

    protected override void OnUpdate()
    {
        StepMoving();
        TickReservedDrop();
        TakeEarlySwipe();
        WatchSuggestedPair();
    }

    // Moves all pieces in `Moving` by one tick. Only this method removes pieces from the list, so a step may start or stop other pieces.
    void StepMoving()
    {
        var kept = 0;
        for (var i = 0; i < Moving.Count; i++)
        {
            var piece = Moving[i];
            if (piece.Step()) Moving[kept++] = piece;
            else piece.IsListed = false;
        }
        Moving.RemoveRange(kept, Moving.Count - kept);
    }

    /// <summary>Calls `call` after some seconds of game time, unless a new play begins before.</summary>
    internal Tween Later(double seconds, Action call) => TweenVerbs.Later(seconds, call, this);

    /// <summary>Makes an animation that the rules wait for part of this play, so that a new play cancels it.</summary>
    internal Tween Own(Tween tween) => tween.SetTarget(this);
}

/// <summary>Shows goals, messages and flying icons around the board.</summary>
public interface IBoardDisplay
{
    /// <summary>Flies an icon to its goal's slot and calls back when it arrives.</summary>
    void AnimateGainMissionItem(SceneObject icon, string goalKey, Action arrived);
    void SetTapToSkip(bool isOn);
    void PlayShuffleText();
    void OnStartClearRibbon();

    /// <summary>Called when two special pieces are merged.</summary>
    void OnCombination(SJ_COMBINE_TYPE pair);

    /// <summary>Shows how one of the moves that are left flies to the jewel that it turns into a special piece.</summary>
    void ShowBonusMove(Vector2 position);
}

/// <summary>Draws the outline of the board's shape.</summary>
public interface IBoardBound
{
    void SetBlockPositions(IReadOnlyList<Point> cells);
}

using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Boards.Engine;

public enum GORV_GAMESTATE
{
    /// Prepared, not yet started.
    PENDING,
    PLAY,
    PAUSE,
    SHUFFLE,
    /// Clear or fail is decided.
    FINAL,
    BONUS,
    OVER,
}

public enum GAMEOVER_REASON { NONE, RESTART, QUIT, TIMER, MOVE, PENGUIN, TIMEBOMB, NO_MORE_TO_MATCH }

/// Plays one level on the grid of 9 by 9 cells: holds the cells, the steps of a turn, moves, score and goals.
public sealed partial class GameManager : Component
{
    public const int WIDTH = 9, HEIGHT = 9, BackLayerScore = 1060;
    public const float BOARD_PADDING = .02f, RESERVE_TICK = .5f;

    /// World units of one cell.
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

    /// What shows goals and messages around the board, if anything does.
    public IBoardDisplay? Display { get; set; }
    public IBoardBound? Bound { get; set; }

    /// Under it hang the views of panels and pieces; effects may fly further.
    public SceneObject CellLayer { get => cellLayer ?? Object; set => cellLayer = value; }
    SceneObject? cellLayer;
    public PieceDefinition[] PieceTypes { get; private set; } = [];
    public PanelDefinition[] PanelTypes { get; private set; } = [];
    public PieceDefinition Normal { get; private set; } = null!;
    public PanelDefinition Basic { get; private set; } = null!;

    // ---- The level ----

    public Level? CurrentLevel { get; private set; }

    /// The current level's board.
    public Level.GameData Definition { get; private set; } = new();

    /// Counts the plays, so that what was still pending in an older one does nothing any more.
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

    /// A player's move whose after-effects haven't run yet.
    public bool playMoved { get; set; }
    public bool isOperateMagicScroll { get; set; }

    // Kept by the level's screens.
    public int ContinueCount, CrossHammerCount, HammerCount, RainbowCount;

    /// Cascades of this level, and the longest one.
    public int cascadeHappenCount, maxCascadeCount, useSolverShuffleCount;

    /// The automatic player plays.
    public bool isSolverMode { get; set; }

    /// Turns the level's moves into those of an automatic play. The level itself stays as it is.
    public Func<int, int>? ApplyMoveMultiplier { get; set; }

    /// Somebody notes how the player does, and wants no bonus time.
    public Func<bool>? IsRecorded { get; set; }

    internal int UnstableBoards { get; set; }

    /// From which side the next piece slides in.
    internal bool TryRightFirst { get; set; }
    internal List<GamePiece> Moving { get; } = [];

    // ---- Cells ----

    public Board this[int index] => boards[index];
    public Board? this[int x, int y] => (uint)x < WIDTH && (uint)y < HEIGHT ? boards[x + WIDTH * y] : null;
    public Board? this[Point point] => this[point.x, point.y];

    /// The cell at a place in the world.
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

    /// Cells whose panel is exactly of this class.
    public IEnumerable<Board> GetBoards<T>() where T : PanelDefinition => boards.Where(b => b.PND?.GetType() == typeof(T));

    /// Pieces of this class or one derived from it.
    public IEnumerable<GamePiece> GetPieces<T>() where T : PieceDefinition => boards.Where(b => b.PD is T).Select(b => b.Piece!);

    /// How many pieces of one kind stand on the board.
    internal int Count(PieceDefinition kind)
    {
        var count = 0;
        foreach (var cell in boards)
            if (cell.PD == kind) count++;
        return count;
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

    /// Those that have come to rest leave the list here, so that the steps may start and stop others.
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

    /// A call of this play after seconds of game time; a new play forgets it.
    internal Tween Later(double seconds, Action call) => TweenVerbs.Later(seconds, call, this);

    /// Ties an animation that the rules wait for to this play.
    internal Tween Own(Tween tween) => tween.SetTarget(this);
}

/// What stands around the board and shows how the level goes.
public interface IBoardDisplay
{
    /// Flies an icon to its goal's slot and calls back when it arrives.
    void AnimateGainMissionItem(SceneObject icon, string goalKey, Action arrived);
    void SetTapToSkip(bool isOn);
    void PlayShuffleText();
    void OnStartClearRibbon();

    /// Two specials were joined.
    void OnCombination(SJ_COMBINE_TYPE pair);

    /// A move that was left became a special there.
    void ShowBonusMove(Vector2 position);
}

/// Draws the outline of the board's shape.
public interface IBoardBound
{
    void SetBlockPositions(IReadOnlyList<Point> cells);
}

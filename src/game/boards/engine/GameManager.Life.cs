using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>Prepares the board for a level, starts, pauses and ends the play, and runs the steps of each turn.</summary>
public sealed partial class GameManager
{
    GamePump pump = null!;
    GamePump[] pumps = [];
    internal IdlePump idlePump = null!;
    internal WaitStablePump waitStablePump = null!;
    internal ShufflePump shufflePump = null!;
    internal DropPump dropPump = null!;
    internal MatchPump matchPump = null!;
    internal TimebombPump timebombPump = null!;
    internal ConveyorPump conveyorPump = null!;
    internal PenguinJumpPump penguinJumpPump = null!;
    internal PenguinSpawnPump climberSpawnPump = null!;
    internal ClearPump clearPump = null!;
    internal FailPump failPump = null!;
    internal ColorChangerPump colorChangerPump = null!;
    internal CookieCutterPump cookieCutterPump = null!;
    internal MagicScrollPump magicScrollPump = null!;
    internal SnowmanPump snowmanPump = null!;
    internal JamJarPump jamJarPump = null!;
    internal SwitchPump switchPump = null!;

    bool enabledPump;
    float reserveTick = -1;

    /// <summary>Set when a booster has been used: the cells that it emptied are refilled without a move.</summary>
    public bool reserveDrop { get; set; }

    public bool IsStable => pump == idlePump;

    public GamePump Pump
    {
        get => pump;
        set
        {
            if (value == idlePump && pump == idlePump && reserveDrop && reserveTick == -1) reserveTick = RESERVE_TICK;
            pump = value;
        }
    }

    // Refills the board half a second after a booster was used. A move that the player makes in the meantime goes first.
    void TickReservedDrop()
    {
        if (reserveTick < 0 || !reserveDrop || AwaitsBlow) return;
        reserveTick = Math.Max(0, reserveTick - 1f / Clock.TicksPerSecond);
        if (reserveTick > 0 || !IsStable || !IsAllBoardStable) return;
        reserveDrop = false;
        Pump = dropPump;
        reserveTick = -1;
    }

    public void ActiveDropPump() => Pump = dropPump;
    public void SetCurrentLevel(Level level) => CurrentLevel = level;

    // Views of pieces that the rules have removed, but that are still shown. If a
    // new play begins meanwhile, `Reset` returns them to the pool.
    readonly HashSet<SceneObject> leaving = [];

    internal void Leave(SceneObject? view, float delay, Action complete)
    {
        if (view != null) leaving.Add(view);
        Later(delay, complete);
    }

    internal void GiveBack(SceneObject? view)
    {
        if (view == null) return;
        leaving.Remove(view);
        if (view.Exists()) Pool.Abandon(view);
    }

    /// <summary>Prepares the board for a new play, and stops everything that is still running from the one before.</summary>
    public void Reset(Level level, bool forScreenShot = false)
    {
        Play++;
        cascadeHappenCount = maxCascadeCount = useSolverShuffleCount = 0;
        solver.ResetSolver();
        if (!forScreenShot) StopAllRoutines();
        Tweens.Current.KillTarget(Object);
        foreach (var view in leaving.ToArray()) GiveBack(view);
        foreach (var kind in PieceTypes) kind.StopAllRoutines();
        foreach (var kind in PanelTypes) kind.StopAllRoutines();
        CurrentLevel = level;
        Definition = level.GetGameData() ?? throw new InvalidOperationException($"Level {level.GlobalIndex} has no board.");
        LevelRules.Prepare(Definition);
        allowedMoves = InitialMoveCount = isSolverMode && ApplyMoveMultiplier is { } multiply
            ? multiply(Definition.allowedMoves)
            : Definition.allowedMoves;
        colorIndices = GetColorIndices();
        startRemainMove = BeforeBonusTimeMoveCount = 0;
        movesAtDeal = -1;
        Score = 0;
        Moves = 0;
        ExtraMoves = 0;
        ExtraTimes = PlayTime = 0;
        ComboCount = 1;
        AwaitsBlow = TryRightFirst = CanMove = enabledPump = playMoved = isOperateMagicScroll = reserveDrop = false;
        reserveTick = -1;
        Array.Clear(TreasureCounts);
        Array.Clear(JewelMatchCounts);
        Array.Clear(BlockerCounts);
        SnowCount = SpiderWebCount = PenguinMatchCount = 0;
        ExplodedBomb = false;
        EscapedPenguinColor = -1;
        GameoverReason = GAMEOVER_REASON.NONE;
        State = GORV_GAMESTATE.PENDING;
        SetupBoard(Definition);
        foreach (var step in pumps) step.ResetPump();
        GorvRelay.FireOnGameReady();
        Pump = dropPump;
    }

    public void StartGame()
    {
        Debugger.LogVerbose($"Called GameManager:StartGame()");
        if (State != GORV_GAMESTATE.PENDING) Debugger.Assert(false, "GameManager.StartGame : State is not 'PENDING'.");
        AllocateStartItemsStep1(null);
        StartRoutine(RunPump());
        GorvRelay.FireOnGameStart();
        State = GORV_GAMESTATE.PLAY;
        canMove = true;
    }

    // Runs one step of the turn (`GamePump`) per tick while the level is played.
    IEnumerator<object?> RunPump()
    {
        if (enabledPump) yield break;
        enabledPump = true;
        while (State != GORV_GAMESTATE.OVER)
        {
            yield return null;
            if (State is GORV_GAMESTATE.PLAY or GORV_GAMESTATE.BONUS) Pump = pump.Next();
        }
        enabledPump = false;
    }

    public void Pause()
    {
        Debugger.LogVerbose($"Called GameManager:Pause()");
        State = GORV_GAMESTATE.PAUSE;
        CanMove = false;
    }

    public void Resume()
    {
        Debugger.LogVerbose($"Called GameManager:Resume()");
        State = GORV_GAMESTATE.PLAY;
        canMove = true;
    }

    public void EndGame(GAMEOVER_REASON reason)
    {
        Debugger.LogVerbose($"Called GameManager:EndGame()");
        CanMove = false;
        StopAllRoutines();
        GameoverReason = reason;
        State = GORV_GAMESTATE.OVER;
        Display?.SetTapToSkip(false);
    }

    public void EndGame(GAMEOVER_REASON reason, bool isWin, int grade)
    {
        EndGame(reason);
        GorvRelay.FireOnGameOver(isWin, grade, (int)Math.Min(score, int.MaxValue));
    }

    /// <summary>Goes on after a fail. The caller has added the extra moves before.</summary>
    public void ContinueGame()
    {
        Debugger.LogVerbose($"Called GameManager:ContinueGame().State={State}");
        if (State != GORV_GAMESTATE.OVER) Debugger.Assert(false, "GameManager.ContinueGame : State is not 'OVER'.");
        enabledPump = ExplodedBomb = false;
        EscapedPenguinColor = -1;
        if (DidGameOverByTimeBomb())
            foreach (var bomb in GetPieces<TimeBombPiece>()) bomb.FallBackTime += 5;
        Pump = dropPump;
        State = GORV_GAMESTATE.PLAY;
        canMove = true;
        StartRoutine(RunPump());
    }
}

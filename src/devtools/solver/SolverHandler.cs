using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Devtools.Solver;

public sealed class SolverSheetHeader() : SheetTitles(
    "RepoId", "LevelIndex", "TryNumber", "EndResult", "InitialMoveCount", "UsedMoveCount", "ShuffleCount",
    "LeftMissions", "LeftEntities", "MoveCoordinates", "CascadeCount", "MaxCascadeCount");

/// <summary>The result of one automatic play of this game.</summary>
public sealed record CustomSolverResult : Match3Play
{
    /// <summary>The number of this play among those of its level, from 1.</summary>
    public int RetryCount { get; init; }
    public GameEndReason Reason { get; init; }
    public override string EndResult => Reason.ToString();

    public override string[] GetValue() => [RepoId ?? "", Cells.Of(LevelIndex), Cells.Of(RetryCount), .. Course];
}

/// <summary>Opens levels for an automatic run, with the same pages as for a player. Nothing is earned, spent or saved.</summary>
public sealed class SolverHandler : Singleton<SolverHandler>, ISolverHandler
{
    /// <summary>The spreadsheet document to which the rows of all runs are written.</summary>
    public const string Document = "runs";

    static GameManager GM => GorvUtils.GM;
    static SolverManager Run => SolverManager.Instance;
    static float MoveMultiplier => Run.SolverSetting?.allowedMoveMultiplier ?? 1;

    public static bool Init()
    {
        Run.SetSolverHandler(Instance);
        Run.SheetHeader = new SolverSheetHeader();
        return true;
    }

    public int GetLastLevelIndex() => DataManager.MaxLevel;
    public string GetGoogleSheetId() => Document;

    // ---- From level to level ----

    /// <summary>Opens a level's page once no other page or popup is changing, with the next tick at the earliest.</summary>
    public void StartLevel(int levelIndex)
    {
        if (Root.Data?.GetLevelFromIndex(levelIndex - 1) is { } level && levelIndex > 0 && level.GetGameData() != null)
            Flow.Run(() => Open(level));
        else
        {
            Log.Warning($"There is no level {levelIndex}: the run goes on without it.");
            Run.GoNextLevel();
            TaskManager.DoNextFrame(Run.StartSolver);
        }
    }

    static async Task Open(Level level)
    {
        // A popup that closes may open another one: the offer to go on after a lost level leads to the result.
        do
        {
            PopupManager.CloseAllImmediate();
            await Wait.Tick();
            await Wait.Until(static () => !PageManager.IsChanging && !PopupManager.IsChanging);
            if (!Run.IsActive) return;
        }
        while (PopupManager.CurrentPopup != null);
        GM.isSolverMode = true;
        PageManager.Change("PlayPage", new PlayPage.Parameter(level));
    }

    public void StartSolver() => GM.ApplyMoveMultiplier = ApplyMoveMultiplier;

    /// <summary>The number of moves in an automatic play. The level's own number isn't changed.</summary>
    public static int ApplyMoveMultiplier(int levelAllowedMoves) => Math.Max(1, (int)(MoveMultiplier * levelAllowedMoves));

    /// <summary>Ends the automatic play. The developer can go on with a level that isn't over; otherwise the lobby opens.</summary>
    public void StopSolver()
    {
        GM.isSolverMode = false;
        World.Current.Clock.Scale = 1;
        if (!Profile.IsEnableCheat) return;
        Flow.Run(static async () =>
        {
            await Wait.Until(static () => !PageManager.IsChanging);
            if (!Run.IsActive && PageManager.CurrentPage is PlayPage && GM.State == GORV_GAMESTATE.OVER) PageManager.Change("LevelPage");
        });
    }

    // ---- Results ----

    public static void OnEndGame(Level level, GameEndReason result)
    {
        if (!GM.isSolverMode) return;
        if (result == GameEndReason.CANCEL)
        {
            Run.StopSolver();
            return;
        }
        Run.OnLevelFinished(result == GameEndReason.WIN, new CustomSolverResult
        {
            RepoId = "Glintmoor", LevelIndex = level.GlobalIndex, RetryCount = Run.CurrentPlayCount + 1, Reason = result,
            InitialMoveCount = GM.InitialMoveCount, UsedMoveCount = GM.Moves, ShuffleCount = GM.useSolverShuffleCount,
            LeftMissions = Mission.GetCurrentMissions,
            LeftEntities = [.. GM.GetRemainingPieceInfomation()], MoveCoordinates = [.. GM.solver.moveCoordinates],
            CascadeCount = GM.cascadeHappenCount, MaxCascadeCount = GM.maxCascadeCount,
        });
    }
}

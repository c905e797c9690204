/*
 * Records wins that are played by hand, one row each, while recording is on.
 * `PlayRecordHandler.Init` gives the manager its document and titles, and has to run before
 * `StartRecord`, which reads both. `OnStartGame` notes the time, `OnEndGame` counts a loss or
 * sends a `Result`, and the manager picks the row for it.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Devtools.Solver;

public interface IPlayRecordHandler
{
    /// <summary>The spreadsheet document to which the rows are written.</summary>
    string GetGoogleSheetId();
}

/// <summary>Writes a row for each level that the developer wins, between `StartRecord` and `StopRecord`.</summary>
public sealed class PlayRecordManager : Singleton<PlayRecordManager>
{
    IPlayRecordHandler? playRecordHandler;
    SolverResultLogger? solverResultLogger;
    /// <summary>
    /// The next row to be written. It starts at 2, which leaves row 1 to the titles.
    /// </summary>
    int recordRow;

    public bool IsActive { get; private set; }
    public IBaseSheetData? SheetHeader { get; set; }

    public void SetPlayRecordHandler(IPlayRecordHandler handler) => playRecordHandler = handler;

    /// <summary>
    /// Calling this again during a recording switches to a new logger and begins at row 2 again.
    /// </summary>
    public void StartRecord(string sheetName)
    {
        (IsActive, recordRow) = (true, 2);
        var logger = solverResultLogger = new SolverResultLogger(playRecordHandler?.GetGoogleSheetId() ?? "");
        _ = logger.Create(sheetName, SheetHeader);
    }

    /// <summary>
    /// Without its logger, a row still on its way can no longer change `recordRow`.
    /// </summary>
    public void StopRecord() => (IsActive, solverResultLogger) = (false, null);

    /// <summary>The next row takes the place of one that's lost.</summary>
    public async Task SendLog(IBaseSheetData result)
    {
        if (!IsActive || solverResultLogger is not { } logger) return;
        // Taken before the wait, so that a second win sent meanwhile gets another row.
        var row = recordRow++;
        // If row 5 is lost while `recordRow` is 6, it goes back to 5. If row 6 has been taken
        // meanwhile, `recordRow` is 7 and stays, since going back would overwrite row 6. A
        // recording started since then isn't touched either.
        if (!await logger.SetRow(row, 1, result) && logger == solverResultLogger && recordRow == row + 1) recordRow = row;
    }
}

/// <summary>Collects what is written about a win in this game.</summary>
public sealed class PlayRecordHandler : Singleton<PlayRecordHandler>, IPlayRecordHandler
{
    public const string Document = "plays";

    int retryCount;
    double gameStartTime;

    /// <summary>How many plays were lost since the last win that was written.</summary>
    public static int RetryCount => Instance.retryCount;
    static double Now => World.Current.Clock.RealTime;

    public static bool Init()
    {
        PlayRecordManager.Instance.SetPlayRecordHandler(Instance);
        PlayRecordManager.Instance.SheetHeader = new SheetHeader();
        return true;
    }

    public string GetGoogleSheetId() => Document;

    /// <summary>
    /// Plays by the solver are left out, so they change neither the count nor the start time.
    /// </summary>
    public static bool IsAvailable => Profile.IsEnableCheat && PlayRecordManager.Instance.IsActive && !GorvUtils.GM.isSolverMode;

    // ---- What it hears of levels ----

    public static void OnStartGame(int levelGlobalIndex)
    {
        if (IsAvailable) Instance.gameStartTime = Now;
    }

    public static void OnEndGame(Level currentLevel, GameEndReason reason)
    {
        if (!IsAvailable) return;
        var (own, board) = (Instance, GorvUtils.GM);
        // Any end but a win counts as a retry, a cancelled play included.
        if (reason != GameEndReason.WIN)
        {
            own.retryCount++;
            // The next play is timed from this loss unless `OnStartGame` sets the time again.
            own.gameStartTime = Now;
            return;
        }
        // The result is filled in before the call returns, so the `Reset` below can't change it.
        // Nothing waits for the row, and the count begins anew even if it's lost.
        _ = PlayRecordManager.Instance.SendLog(new Result
        {
            LevelNum = currentLevel.GlobalIndex,
            PlayTime = (float)(Now - own.gameStartTime),
            Retry = own.retryCount,
            StarCount = currentLevel.record.Grade,
            UsedMoveCount = board.Moves,
            RemainMoveCountWhenCleared = Math.Max(0, board.InitialMoveCount - board.Moves),
            LeftMissionsWhenFailed = Mission.GetCurrentMissions,
        });
        Reset();
    }

    public static void Reset() => (Instance.retryCount, Instance.gameStartTime) = (0, 0);

    /// <summary>
    /// The titles must keep the order of the values in `GetValue`, because only their position
    /// links them.
    /// </summary>
    public sealed class SheetHeader() : SheetTitles(
        "LevelNum", "PlayTime", "RetryCount", "StarCount",
        "UsedMoveCount", "RemainMoveCountWhenCleared", "LeftMissionsWhenFailed");

    public sealed record Result : IBaseSheetData
    {
        public int LevelNum { get; init; }

        /// <summary>Seconds from the winning play's start.</summary>
        public float PlayTime { get; init; }
        public int Retry { get; init; }
        public int StarCount { get; init; }
        public int UsedMoveCount { get; init; }
        /// <summary>
        /// Never negative: 20 moves at the start and 14 used give 6, but 23 used give 0.
        /// </summary>
        public int RemainMoveCountWhenCleared { get; init; }
        public (string, int)[] LeftMissionsWhenFailed { get; init; } = [];
        /// <summary>
        /// This and the next two are fixed, since `IBaseSheetData` asks for them; `GetValue`
        /// doesn't write them.
        /// </summary>
        public string EndResult => "";
        public int LevelIndex => 0;
        public int InitialMoveCount => 0;

        public string[] GetValue()
        {
            // Numbers follow the culture of the machine: 12.5 seconds becomes "12,5" where a comma
            // is usual.
            static string Text(IFormattable number) => number.ToString(null, CultureInfo.CurrentCulture);
            return [
                Text(LevelNum),
                Text(PlayTime),
                Text(Retry),
                Text(StarCount),
                Text(UsedMoveCount),
                Text(RemainMoveCountWhenCleared),
                Cells.Of(LeftMissionsWhenFailed),
            ];
        }
    }
}

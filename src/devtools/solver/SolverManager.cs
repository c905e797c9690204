using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Devtools.Solver;

/// <summary>The settings of an automatic run. Without `sheetName` it writes no rows. `levels` is a list like "1,5-9,20-".</summary>
public sealed record SolverSetting(
    string sheetName, string levels, bool randomMode, int randomModeCount,
    bool advanceAfterWinning, int playCount, float allowedMoveMultiplier);

/// <summary>What an automatic run needs from the game.</summary>
public interface ISolverHandler
{
    int GetLastLevelIndex();

    /// <summary>Opens a level for the automatic player.</summary>
    void StartLevel(int levelIndex);

    /// <summary>Sets how many moves the automatic player has.</summary>
    void StartSolver();
    void StopSolver();

    /// <summary>The spreadsheet document to which the rows are written.</summary>
    string GetGoogleSheetId();
}

/// <summary>Gets the results of a run instead of the sheet.</summary>
public interface ISolverLogHandler
{
    void OnEndGame(IBaseSheetData result);
}

/// <summary>Lets a list of levels be played automatically, each one `playCount` times, and writes a row for each play.</summary>
public sealed class SolverManager : Singleton<SolverManager>
{
    const int MostLevels = 100_000;

    ISolverHandler? solverHandler;
    ISolverLogHandler? solverLogHandler;
    SolverResultLogger? solverResultLogger;
    List<int> levels = [];
    int playCount, levelOrder, logRow;

    public SolverSetting? SolverSetting { get; private set; }
    public bool IsActive { get; private set; }

    /// <summary>The titles above the rows.</summary>
    public IBaseSheetData? SheetHeader { get; set; }

    /// <summary>The rows of this many levels are sent together.</summary>
    public int SendLogLevelCount { get; set; } = 1;
    List<IBaseSheetData> LogDataList { get; } = [];

    public int CurrentPlayCount => playCount;
    public int CurrentLevelIndex => levels.Count == 0 ? 0 : levels[Math.Clamp(levelOrder, 0, levels.Count - 1)];
    public int CurrentPlace => Math.Min(levelOrder + 1, levels.Count);
    public int TotalLevelCount => levels.Count;

    public void SetSolverHandler(ISolverHandler handler) => solverHandler = handler;
    public void SetSolverLogHandler(ISolverLogHandler? logHandler) => solverLogHandler = logHandler;
    public int GetLastLevelIndex() => solverHandler?.GetLastLevelIndex() ?? -1;

    // ---- A run ----

    public void StartSolver(SolverSetting solverSetting)
    {
        if (solverHandler == null)
        {
            NativeInterface.ShowAlert("Error", "Require ISolverHandler", "OK", null);
            return;
        }
        InitializeSolver(solverSetting);
        StartSolver();
    }

    public void InitializeSolver(SolverSetting solverSetting)
    {
        (SolverSetting, levelOrder, logRow, playCount) = (solverSetting, 0, 2, 0);
        levels = ReadLevels(solverSetting.levels, GetLastLevelIndex);
        if (solverSetting.randomMode) levels = [.. levels.OrderBy(static _ => Guid.NewGuid()).Take(solverSetting.randomModeCount)];
        LogDataList.Clear();
        IsActive = true;
        solverResultLogger = null;
        if (string.IsNullOrWhiteSpace(solverSetting.sheetName))
        {
            Debugger.Debug("Without a sheet name no log is sent.");
            return;
        }
        var logger = solverResultLogger = new SolverResultLogger(solverHandler!.GetGoogleSheetId());
        _ = logger.Create(solverSetting.sheetName, SheetHeader);
    }

    /// <summary>"1,5-9" is 1, 5, 6, 7, 8, 9; "-3" begins at 1, "12-" goes on to the last. What can't be read is skipped.</summary>
    public static List<int> ReadLevels(string text, Func<int> last)
    {
        static int? Number(string word) =>
            int.TryParse(word, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : null;
        List<int> found = [];
        foreach (var piece in text.Split(','))
        {
            var ends = piece.Split('-');
            var first = Number(ends[0]);
            if (ends.Length == 1 && first == null) continue;
            var (from, to) = (first ?? 1, ends.Length == 1 ? first!.Value : Number(ends[1]) ?? last());
            if (to - (long)from >= MostLevels - found.Count) Log.Warning($"'{piece}' is more than a run can hold.");
            else if (to >= from) found.AddRange(Enumerable.Range(from, to - from + 1));
        }
        return found;
    }

    /// <summary>Starts the next level of the list. After the last one, ends the run.</summary>
    public void StartSolver()
    {
        if (!IsActive) return;
        if (levelOrder >= levels.Count)
        {
            StopSolver();
            return;
        }
        solverHandler?.StartLevel(levels[levelOrder]);
        solverHandler?.StartSolver();
    }

    public void StopSolver()
    {
        IsActive = false;
        SendCollected();
        solverHandler?.StopSolver();
    }

    public void GoNextLevel() => (playCount, levelOrder) = (0, levelOrder + 1);

    // ---- Results ----

    public void OnLevelFinished(bool isCleared, IBaseSheetData result)
    {
        if (!IsActive) return;
        JustFinishLevel(isCleared, result);
        TaskManager.DoNextFrame(StartSolver);
    }

    public void JustFinishLevel(bool isCleared, IBaseSheetData result)
    {
        if (!IsActive || SolverSetting is not { } setting) return;
        Debugger.Debug($"<color=lime>OnLevelFinished: {isCleared}</color>");
        playCount++;
        SendLog(result);
        if (setting.advanceAfterWinning && isCleared || playCount >= setting.playCount) GoNextLevel();
    }

    /// <summary>Sends a row without waiting for it. If it's lost, it's missing in the sheet, and the run goes on.</summary>
    public void SendLog(IBaseSheetData result)
    {
        if (solverLogHandler != null) solverLogHandler.OnEndGame(result);
        else if (SendLogLevelCount < 2) _ = solverResultLogger?.SetRow(logRow++, 1, result);
        else
        {
            LogDataList.Add(result);
            if (LogDataList.Count >= SendLogLevelCount * SolverSetting!.playCount) SendCollected();
        }
    }

    void SendCollected()
    {
        if (LogDataList.Count == 0) return;
        _ = solverResultLogger?.SetRange(logRow, 1, [.. LogDataList]);
        logRow += LogDataList.Count;
        LogDataList.Clear();
    }
}

/*
 * Sends the results of automatic plays two ways: as rows of a sheet through GoogleSheetManager,
 * and as the query of a GET request. For the sheet, Create comes first and sets the name, the row
 * offset and the busy flag; SetRow and SetRange wait until that flag falls, then write below the
 * rows found. A refused write or a failed request ends in a log warning.
 */
using System.Globalization;
using System.Net;
using Glintmoor.Engine;
using Glintmoor.Game.Devtools.Sheets;

namespace Glintmoor.Game.Devtools.Solver;

/// <summary>Writes rows into one sheet, below those that it already has. Callers needn't wait: if a row is lost, the log tells.</summary>
public sealed class SolverResultLogger(string sheetId)
{
    // Seconds to wait until the sheet is ready.
    const double Patience = 15;

    readonly GoogleSheetManager sheetManager = new(sheetId);
    /// <summary>
    /// Counts rows in spite of its name: those below the titles that the sheet had when Create ran.
    /// SetRow and SetRange add it to the caller's row.
    /// </summary>
    int columnOffset;
    bool busy;

    /// <summary>Empty while there's no sheet to write to.</summary>
    public string SheetName { get; private set; } = "";
    public bool IsValidSheet => SheetName.Length > 0;

    /// <summary>
    /// Sets the name and busy before its first await, so a row sent right after an unawaited call
    /// waits in IsReady instead of finding no sheet. An empty name changes nothing.
    /// </summary>
    public async Task Create(string sheetName, IBaseSheetData? header)
    {
        if (sheetName.Length == 0) return;
        (SheetName, busy) = (sheetName, true);
        try
        {
            // Both tasks start here and race. If the time runs out first, the exception thrown
            // below takes the same way as a refusal by the service.
            var (ready, late) = (Prepare(), Wait.RealSeconds(Patience));
            if (await Task.WhenAny(ready, late) == late) throw new WebException("no answer");
            columnOffset = await ready;
        }
        catch (Exception e) when (IsRefusal(e))
        {
            SheetName = "";
            Log.Warning($"The sheet '{sheetName}' can't be prepared, so no rows are written: {e.Message}");
            Shortcut.Say($"No rows are written: {e.Message}");
            return;
        }
        finally { busy = false; }
        // Titles go to row 1 without the offset, so in a sheet that exists already they replace
        // what stands there.
        if (header != null) await Try(() => sheetManager.SetRow(sheetName, 1, 1, header.GetValue()));
    }

    // Makes the sheet if there is none. Returns how many rows it already has, without the titles.
    async Task<int> Prepare()
    {
        // With 11 rows in use this gives 10, so a caller's row 2 lands in 12, the first free one:
        // callers count the titles as row 1. An empty sheet gives 0, not -1.
        if (await sheetManager.HasSheet(SheetName)) return Math.Max(0, await sheetManager.GetLastRow(SheetName) - 1);
        await sheetManager.CreateSheet(SheetName);
        return 0;
    }

    /// <summary>False if the row is lost.</summary>
    public async Task<bool> SetRow(int row, int col, IBaseSheetData result) =>
        await IsReady() && await Try(() => sheetManager.SetRow(SheetName, columnOffset + row, col, result.GetValue()));

    public async Task<bool> SetRange(int row, int col, IReadOnlyList<IBaseSheetData> results)
    {
        if (results.Count == 0 || !await IsReady()) return false;
        string[][] rows = [.. results.Select(static r => r.GetValue())];
        // The first row sets the width. With rows of 3, 2 and 4 cells the table has 3 columns: the
        // second row ends in a null and the third loses its last cell.
        var table = new string?[rows.Length, rows[0].Length];
        for (var r = 0; r < rows.Length; r++)
            for (var c = 0; c < Math.Min(rows[r].Length, rows[0].Length); c++) table[r, c] = rows[r][c];
        return await Try(() => sheetManager.SetRange(SheetName, columnOffset + row, col, table));
    }

    async Task<bool> IsReady()
    {
        await Wait.Until(() => !busy);
        // Tested only after the wait, since a refused Create empties the name.
        return IsValidSheet;
    }

    /// <summary>
    /// Takes a delegate, not a task, so that what is thrown while the call is being prepared is
    /// caught too. Exceptions that IsRefusal doesn't name pass on to the caller.
    /// </summary>
    async Task<bool> Try(Func<Task> write)
    {
        try
        {
            await write();
            return true;
        }
        catch (Exception e) when (IsRefusal(e))
        {
            Log.Warning($"A row of '{SheetName}' is lost: {e.Message}");
            return false;
        }
    }

    static bool IsRefusal(Exception e) => e is WebException or FormatException or System.Text.Json.JsonException;
}

/// <summary>A result for the log of all automatic plays.</summary>
public interface ISolverWebRequestParameter
{
    string RunGroup { get; }
    int LevelIndex { get; }
    TimeSpan ExecutionTime { get; }
    string EndResult { get; }
    int InitialMoveCount { get; }
    int UsedMoveCount { get; }
    /// <summary>
    /// Sent as v1, v2 and so on by position; null sends none.
    /// </summary>
    string[]? Values { get; }
}

public sealed record DefaultSolverWebRequestParameter : ISolverWebRequestParameter
{
    public string RunGroup { get; set; } = "";
    public int LevelIndex { get; set; }
    public TimeSpan ExecutionTime { get; set; }
    public string EndResult { get; set; } = "";
    public int InitialMoveCount { get; set; }
    public int UsedMoveCount { get; set; }
    public string[]? Values { get; set; }
}

public static class SolverWebRequest
{
    const float Patience = 10;
    static string? logUrl => ServiceSettings.Get("solver_log_url");

    /// <summary>Completes when the result has arrived, or is lost, which is logged. Callers needn't wait.</summary>
    public static async Task SendLog(ISolverWebRequestParameter parameter)
    {
        // Without an address in the settings, nothing is sent or logged.
        if (logUrl is not { } home) return;
        static string Number(int number) => number.ToString(CultureInfo.InvariantCulture);
        (string Name, string Value)[] fields =
        [
            ("AppId", PlatformContext.Instance?.appID ?? ""),
            ("AppVersion", NativeInterface.GetBundleVersion()),
            ("RunGroup", parameter.RunGroup),
            ("LevelIndex", Number(parameter.LevelIndex)),
            ("ExecutionTime", parameter.ExecutionTime.ToString("c", CultureInfo.InvariantCulture)),
            ("EndResult", parameter.EndResult),
            ("InitialMoveCount", Number(parameter.InitialMoveCount)),
            ("UsedMoveCount", Number(parameter.UsedMoveCount)),
            .. (parameter.Values ?? []).Select(static (value, i) => ($"v{i + 1}", value)),
        ];
        // Escaping keeps an & or = within a value from splitting the query.
        var query = string.Join('&', fields.Select(static f => $"{f.Name}={Uri.EscapeDataString(f.Value)}"));
        var (error, _) = await WebRequestHelper.Get($"{home}?{query}", Patience);
        if (error.text != null) Log.Warning($"A result of '{parameter.RunGroup}' is lost: {error.text}");
    }
}

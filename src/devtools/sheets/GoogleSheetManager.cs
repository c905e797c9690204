/*
 * Talks to a web app that keeps spreadsheets, by sending one form per request. The public methods
 * only name an order and its arguments; Order turns these into form fields, and Post sends them,
 * waits and reads the reply as GoogleData. Lists and tables travel as JSON inside the `value`
 * text, so they are unpacked a second time by Cells or Grid, and packed by the writing methods. An
 * empty value gives null for lists and tables, but an exception where a number or a yes or no is
 * expected.
 */
using System.Globalization;
using System.Net;
using System.Text;
using System.Text.Json;
using Glintmoor.Engine;
using WebRequest = Glintmoor.Engine.WebRequest;

namespace Glintmoor.Game.Devtools.Sheets;

/// <summary>An answer of the web app. Only `value` is used.</summary>
public sealed class GoogleData
{
    public string? sheetId, sheetName;
    public int col, row, width, height;
    public string? order, result, msg, value;
}

/// <summary>Reads and writes the sheets of one spreadsheet document. Rows and columns count from 1.</summary>
public sealed class GoogleSheetManager(string sheetId)
{
    /// <summary>
    /// The log switch lives in the current World instead of a static field, so it belongs to that
    /// world.
    /// </summary>
    static State state => World.Current.Get<State>();
    /// <summary>
    /// Looked up at each request, so one without a configured address fails before anything is
    /// sent.
    /// </summary>
    static string webappURL => ServiceSettings.Get("sheets_url") ?? throw new WebException("There is nobody who keeps sheets");

    /// <summary>Whether each answer is written to the log.</summary>
    public static bool logResponse { get => state.LogResponse; set => state.LogResponse = value; }

    // ---- Reading ----

    public async Task<string[,]?> GetRange(string sheetName, int row, int col, int width, int height) =>
        Grid(await Order("getRange", sheetName, row, col, width, height));
    public async Task<string[]?> GetRow(string sheetName, int row, int col, int width) =>
        Cells(await Order("getRow", sheetName, row, col, width));
    public async Task<string[]?> GetColumn(string sheetName, int row, int col, int height) =>
        Cells(await Order("getCol", sheetName, row, col, height: height));
    /// <summary>
    /// Hands back the whole answer, unlike the other readers: the cell's text is in `value`, and
    /// null means that the reply was empty or unreadable.
    /// </summary>
    public Task<GoogleData?> GetValue(string sheetName, int row, int col) => Order("getValue", sheetName, row, col);
    public async Task<string[,]?> GetDataRange(string sheetName) => Grid(Told(await Order("getDataRange", sheetName)));
    public async Task<string[]?> GetSheetNames() => Cells(Told(await Order("getSheetNames", null)));
    /// <summary>
    /// Throws a FormatException if the value is missing or is neither "true" nor "false", so a
    /// failed question isn't mistaken for a missing sheet.
    /// </summary>
    public async Task<bool> HasSheet(string sheetName) => bool.Parse(ValueOf(await Order("hasSheet", sheetName)));
    public async Task<int> GetLastRow(string sheetName) =>
        int.Parse(ValueOf(await Order("getLastRow", sheetName)), CultureInfo.InvariantCulture);
    /// <summary>
    /// With 7 as the last row this gives 8; a last row of 0 gives 1, the first row there is.
    /// </summary>
    public async Task<int> GetFirstEmptyRow(string sheetName) => await GetLastRow(sheetName) + 1;

    // ---- Writing ----

    /// <summary>Writes a range of cells. Null empties a cell.</summary>
    public Task<GoogleData?> SetRange(string sheetName, int row, int col, string?[,] values) =>
        Order("setRange", sheetName, row, col, value: Json.Write(Rows(values)));
    public Task<GoogleData?> SetRow(string sheetName, int row, int col, string?[] values) =>
        Order("setRow", sheetName, row, col, value: Json.Write(values));
    public Task<GoogleData?> SetColumn(string sheetName, int row, int col, string?[] values) =>
        Order("setCol", sheetName, row, col, value: Json.Write(values));
    public Task<GoogleData?> SetColor(string sheetName, int row, int col, int width, int height, string color) =>
        Order("setColor", sheetName, row, col, width, height, color);
    public Task<GoogleData?> SetValue(string sheetName, int row, int col, string value) =>
        Order("setValue", sheetName, row, col, value: value);
    public Task<GoogleData?> CreateSheet(string sheetName) => Order("createSheet", sheetName);
    public Task<GoogleData?> CreateSheetIfNotExist(string sheetName) => Order("createSheetIfNotExist", sheetName);
    public Task<GoogleData?> DeleteSheetIfExist(string sheetName) => Order("deleteSheetIfExist", sheetName);

    // ---- One exchange ----

    Task<GoogleData?> Order(
        string order, string? sheetName, int? row = null, int? col = null,
        int? width = null, int? height = null, string? value = null)
    {
        List<KeyValuePair<string, string>> form = [new("order", order), new("sheetId", sheetId)];
        // Null means "not given" and leaves the field out. An empty text is still sent, so
        // SetValue can write one.
        void Add(string name, string? text)
        {
            if (text != null) form.Add(new(name, text));
        }
        Add("sheetName", sheetName);
        foreach (var (name, number) in new[] { ("row", row), ("col", col), ("width", width), ("height", height) })
            Add(name, number?.ToString(CultureInfo.InvariantCulture));
        Add("value", value);
        return Post(form);
    }

    /// <summary>Sends a request. Throws if there is no answer, or an error. Returns null if the answer can't be read.</summary>
    public static async Task<GoogleData?> Post(IReadOnlyList<KeyValuePair<string, string>> form)
    {
        // Keys and values are both encoded, so a `&` or `=` in a cell can't split the form.
        // Encoding also leaves only ASCII characters, which is why the ASCII bytes below lose
        // nothing.
        var body = string.Join('&', form.Select(static f => $"{WebUtility.UrlEncode(f.Key)}={WebUtility.UrlEncode(f.Value)}"));
        Log.Info("sending request...");
        KeyValuePair<string, string>[] headers = [new("Content-Type", "application/x-www-form-urlencoded")];
        using var request = new WebRequest("POST", webappURL, Encoding.ASCII.GetBytes(body), headers).Send();
        // Error and reply are read only after this wait. The request is disposed when the method
        // ends, so the text is taken out before.
        await Wait.Until(() => request.IsDone);
        if (request.Error != null) throw new WebException(request.Error);
        Log.Info($"done: {request.IsDone}");
        var text = request.ReplyText;
        if (logResponse) Log.Info("respond: " + text);
        if (text.Length == 0) return null;
        try { return Json.Read<GoogleData>(text); }
        catch (JsonException e)
        {
            // The raw reply is logged because the caller only gets null, the same as for an empty
            // reply.
            Log.Error($"json deserialize error: {e.Message}, respond text={text}");
            return null;
        }
    }

    // ---- Cells as texts ----

    static string ValueOf(GoogleData? answer) => answer?.value ?? throw new FormatException("The answer holds no value");

    /// <summary>
    /// Only notes an empty value in the log and passes the answer on unchanged; Cells or Grid then
    /// make null of it.
    /// </summary>
    static GoogleData? Told(GoogleData? answer)
    {
        if (string.IsNullOrEmpty(answer?.value)) Log.Info("result.value == null");
        return answer;
    }

    /// <summary>
    /// A value of ["a","b"] gives two cells. Text that isn't JSON throws here, as only Post catches
    /// that.
    /// </summary>
    static string[]? Cells(GoogleData? answer) => string.IsNullOrEmpty(answer?.value) ? null : Json.Read<string[]>(answer.value);

    static string[,]? Grid(GoogleData? answer)
    {
        if (string.IsNullOrEmpty(answer?.value) || Json.Read<string[][]>(answer.value) is not { } rows) return null;
        // The first row sets the width for the table, and no rows at all give a table of 0 by 0.
        var grid = new string[rows.Length, rows.Length == 0 ? 0 : rows[0].Length];
        foreach (var (r, row) in rows.Index())
        {
            // A rectangular array can't hold rows of 3 and 2 cells, and filling up or cutting off
            // would hide a broken answer.
            if (row.Length != grid.GetLength(1)) throw new FormatException("The rows differ in length");
            for (var c = 0; c < row.Length; c++) grid[r, c] = row[c];
        }
        return grid;
    }

    /// <summary>
    /// The reverse of Grid: a table of 2 by 3 becomes two arrays of three. Nulls are kept, as they
    /// empty cells.
    /// </summary>
    static string?[][] Rows(string?[,] grid) =>
        [.. Enumerable.Range(0, grid.GetLength(0)).Select(r => Enumerable.Range(0, grid.GetLength(1)).Select(c => grid[r, c]).ToArray())];

    sealed class State { public bool LogResponse; }
}

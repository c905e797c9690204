/*
 * Answers form-encoded calls on tables. The form's "order" picks a function from a dictionary,
 * which loads the sheet's rows from a SheetFolder, cuts out or changes a block of them and returns
 * text for the reply. The folder reads and writes whole tables only, so a change loads the table,
 * alters it in memory and writes it back. Rows may differ in length, so reading fills gaps with
 * empty text and writing pads up to the target cell. Refusals are thrown as SheetException at any
 * depth and turned into a reply in one place.
 */
using System.Globalization;
using System.Net;
using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Services.Sheets;

/// <summary>Tables that the developers' tools fill. A call is a form that names an order, a document and a sheet; rows and columns count from 1.</summary>
public sealed class SheetService : IService
{
    /// <summary>
    /// These limit both the numbers a form may give and the far edge of a write: row 200000 is
    /// allowed, but two rows starting there are refused by `Put`.
    /// </summary>
    const int MostRows = 200_000, MostColumns = 1_000;

    readonly SheetFolder folder;
    readonly Dictionary<string, Func<Form, string?>> orders;

    public SheetService(SheetFolder folder)
    {
        this.folder = folder;
        // An order demands only the numbers it reads: "getRow" passes a height of 1, so its form
        // needs no "height". The setters wrap their cells into rows to share `Set`: for "setCol",
        // ["a","b"] becomes [["a"],["b"]].
        orders = new()
        {
            ["getRange"] = f => Json.Write(Cut(Rows(f), f, f.Width, f.Height)),
            ["getRow"] = f => Json.Write(Cut(Rows(f), f, f.Width, 1)[0]),
            ["getCol"] = f => Json.Write(Cut(Rows(f), f, 1, f.Height).Select(static r => r[0]).ToArray()),
            ["getValue"] = f => Cut(Rows(f), f, 1, 1)[0][0],
            ["getDataRange"] = f => Json.Write(All(Rows(f))),
            ["setRange"] = f => Set(f, f.Read<string?[][]>()),
            ["setRow"] = f => Set(f, [f.Read<string?[]>()]),
            ["setCol"] = f => Set(f, [.. f.Read<string?[]>().Select(static cell => new[] { cell })]),
            ["setValue"] = f => Set(f, [[f["value"]]]),
            ["setColor"] = Color,
            ["createSheet"] = f => folder.Has(f.Document, f.Sheet)
                ? throw new SheetException($"There is a sheet '{f.Sheet}'", 409)
                : Create(f),
            ["createSheetIfNotExist"] = f => folder.Has(f.Document, f.Sheet) ? null : Create(f),
            ["deleteSheetIfExist"] = Delete,
            ["hasSheet"] = f => folder.Has(f.Document, f.Sheet) ? "true" : "false",
            ["getLastRow"] = f => LastRow(Rows(f)).ToString(CultureInfo.InvariantCulture),
            ["getSheetNames"] = f => Json.Write(folder.Sheets(f.Document)),
        };
    }

    public IEnumerable<(string, Answer)> Paths => [("/macros/s/glintmoor/exec", Answer)];

    object Answer(Call call)
    {
        try
        {
            var form = new Form(call.Text);
            if (!orders.TryGetValue(form["order"], out var order)) throw new SheetException($"There is no order '{form["order"]}'");
            // The order runs while this object is built, still inside the try, so a refusal can't
            // go out as a "success".
            return new { sheetId = form.Document, order = form["order"], result = "success", value = order(form) };
        }
        catch (SheetException e) { return new Reply(e.Status, "text/plain", System.Text.Encoding.UTF8.GetBytes(e.Message)); }
    }

    // ---- Reading ----

    List<List<string>> Rows(Form form) => folder.Has(form.Document, form.Sheet)
        ? folder.Read(form.Document, form.Sheet)
        : throw new SheetException($"There is no sheet '{form.Sheet}'", 404);

    /// <summary>
    /// Counts from 0, unlike the form. Cells beyond the end of a row or of the table read as empty.
    /// </summary>
    static string At(List<List<string>> rows, int row, int column) => row < rows.Count && column < rows[row].Count ? rows[row][column] : "";

    /// <summary>
    /// The result has exactly `height` rows of `width` cells, however small the sheet is, so
    /// callers may index [0][0] without a check. Row 2, column 3 and width 2 take the cells at
    /// [1][2] and [1][3].
    /// </summary>
    static string[][] Cut(List<List<string>> rows, Form form, int width, int height)
    {
        string[] Row(int row) => [.. Enumerable.Range(form.Column - 1, width).Select(column => At(rows, row, column))];
        return [.. Enumerable.Range(form.Row - 1, height).Select(Row)];
    }

    /// <summary>
    /// Cuts off empty rows at the bottom and empty columns at the right, and pads the rest to a
    /// rectangle: [a, ""], ["", b, ""], [""] gives [a, ""], ["", b].
    /// </summary>
    static string[][] All(List<List<string>> rows)
    {
        var height = LastRow(rows);
        // `DefaultIfEmpty` supplies a 0 for a table without rows, where `Max` alone would throw.
        var width = rows.Select(static r => r.FindLastIndex(static c => c.Length > 0) + 1).DefaultIfEmpty().Max();
        return [.. rows.Take(height).Select(r => Enumerable.Range(0, width).Select(c => c < r.Count ? r[c] : "").ToArray())];
    }

    /// <summary>
    /// Counts empty rows between filled ones. FindLastIndex gives -1 if nothing is filled, which
    /// makes 0.
    /// </summary>
    static int LastRow(List<List<string>> rows) => rows.FindLastIndex(static r => r.Exists(static c => c.Length > 0)) + 1;

    // ---- Writing ----

    string? Create(Form form)
    {
        // Overwrites a sheet that exists, so callers ask `Has` first. A table without rows is
        // still stored, and `Has` finds it.
        folder.Write(form.Document, form.Sheet, []);
        return null;
    }

    string? Delete(Form form)
    {
        folder.Delete(form.Document, form.Sheet);
        return null;
    }

    string? Set(Form form, string?[][] values)
    {
        // Throws 404 for a missing sheet, so setting cells never creates one.
        var rows = Rows(form);
        Put(rows, form.Row, form.Column, values);
        folder.Write(form.Document, form.Sheet, rows);
        return null;
    }

    string? Color(Form form)
    {
        // Called only for its refusal: without it, colours could be stored for a sheet that
        // doesn't exist.
        _ = Rows(form);
        var colors = folder.ReadColors(form.Document, form.Sheet);
        // A form without "value" gives empty text here, which clears the colours of the block.
        string?[] Row(int _) => [.. Enumerable.Repeat<string?>(form["value"], form.Width)];
        Put(colors, form.Row, form.Column, [.. Enumerable.Range(0, form.Height).Select(Row)]);
        folder.WriteColors(form.Document, form.Sheet, colors);
        return null;
    }

    /// <summary>A cell without a value is emptied.</summary>
    internal static void Put(List<List<string>> rows, int row, int column, string?[][] values)
    {
        // Checked before any cell changes, so a refused write leaves the rows as they were. Three
        // cells from column 999 would end at 1001 and are refused.
        if (row + values.Length - 1 > MostRows || values.Any(v => column + v.Length - 1 > MostColumns))
            throw new SheetException("The sheet would get too large");
        // The table grows only as far as needed: writing to row 5 of a table with two rows adds
        // three empty ones first, and short rows are filled with empty cells in the same way.
        for (var r = 0; r < values.Length; r++)
        {
            while (rows.Count < row + r) rows.Add([]);
            var cells = rows[row - 1 + r];
            for (var c = 0; c < values[r].Length; c++)
            {
                while (cells.Count < column + c) cells.Add("");
                cells[column - 1 + c] = values[r][c] ?? "";
            }
        }
    }

    sealed class Form
    {
        readonly Dictionary<string, string> fields = [];

        public Form(string text)
        {
            // Splits before decoding, so an encoded "&" or "=" stays part of its value. Parts
            // without "=" are skipped, and of two fields with the same name the later one counts.
            foreach (var field in text.Split('&'))
                if (field.Split('=', 2) is [var name, var value]) fields[WebUtility.UrlDecode(name)] = WebUtility.UrlDecode(value);
        }

        /// <summary>
        /// A missing field reads as empty text, which `Number` and the folder's check of names then
        /// refuse.
        /// </summary>
        public string this[string name] => fields.GetValueOrDefault(name) ?? "";
        public string Document => this["sheetId"];
        public string Sheet => this["sheetName"];
        public int Row => Number("row", MostRows);
        public int Column => Number("col", MostColumns);
        public int Height => Number("height", MostRows);
        public int Width => Number("width", MostColumns);

        /// <summary>
        /// NumberStyles.None takes digits alone: "+5", " 5" and "1,000" are refused, as are 0 and a
        /// missing field.
        /// </summary>
        int Number(string name, int most) =>
            int.TryParse(this[name], NumberStyles.None, CultureInfo.InvariantCulture, out var number) && number >= 1 && number <= most
                ? number
                : throw new SheetException($"'{name}' has to be a number from 1 to {most}");

        public T Read<T>()
        {
            // JSON that says null is refused like a missing value. That exception passes the catch
            // below, which only turns unreadable JSON into a refusal.
            try { return Json.Read<T>(this["value"]) ?? throw new SheetException("'value' is missing"); }
            catch (JsonException) { throw new SheetException("'value' holds no cells"); }
        }
    }
}

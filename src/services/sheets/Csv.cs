using System.Text;

namespace Glintmoor.Services.Sheets;

/// <summary>Tables as every spreadsheet program reads them: commas, quotes where a cell needs them, a line for each row.</summary>
public static class Csv
{
    static readonly char[] special = [',', '"', '\n', '\r'];

    public static string Write(IEnumerable<IReadOnlyList<string>> rows)
    {
        var text = new StringBuilder();
        foreach (var row in rows) text.AppendJoin(',', row.Select(Quote)).Append('\n');
        return text.ToString();
    }

    static string Quote(string cell) => cell.IndexOfAny(special) < 0 ? cell : $"\"{cell.Replace("\"", "\"\"")}\"";

    /// <summary>Also reads what spreadsheet programs save: other ends of lines, quotes around every cell.</summary>
    public static List<List<string>> Read(string text)
    {
        var rows = new List<List<string>>();
        var row = new List<string>();
        var cell = new StringBuilder();
        var isQuoted = false;
        void EndCell()
        {
            row.Add(cell.ToString());
            cell.Clear();
        }
        for (var i = text.StartsWith('\ufeff') ? 1 : 0; i < text.Length; i++)
        {
            var letter = text[i];
            if (isQuoted && letter == '"' && i + 1 < text.Length && text[i + 1] == '"') cell.Append(text[++i]);
            else if (letter == '"') isQuoted = !isQuoted;
            else if (isQuoted || letter is not (',' or '\n' or '\r')) cell.Append(letter);
            else if (letter == ',') EndCell();
            else if (letter == '\n')
            {
                EndCell();
                rows.Add(row);
                row = [];
            }
        }
        if (row.Count == 0 && cell.Length == 0) return rows;
        EndCell();
        rows.Add(row);
        return rows;
    }
}

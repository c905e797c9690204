using System.Text;

namespace Glintmoor.Game.Attic;

/// <summary>The fields of one row, first column first.</summary>
public sealed class CsvRow : List<string>
{
    /// <summary>The raw line last read or written for this row.</summary>
    public string? LineText { get; set; }
}

/// <summary>Reads rows that stand on one line each. A backslash and n inside a field mean a line break.</summary>
public sealed class CsvFileReader : StreamReader
{
    public CsvFileReader(Stream stream) : base(stream) { }
    public CsvFileReader(string path) : base(path) { }

    /// <summary>Returns false at the end of the file or at an empty line.</summary>
    public bool ReadRow(CsvRow row)
    {
        row.LineText = ReadLine();
        if (string.IsNullOrEmpty(row.LineText)) return false;
        var line = row.LineText.Replace("\\n", "\n");
        var count = 0;
        for (var at = 0; at < line.Length; count++)
        {
            var field = line[at] == '"' ? Quoted(line, ref at) : Plain(line, ref at);
            if (count < row.Count) row[count] = field;
            else row.Add(field);
            var comma = line.IndexOf(',', at);
            at = comma < 0 ? line.Length : comma + 1;
        }
        row.RemoveRange(count, row.Count - count);
        return row.Count > 0;
    }

    static string Plain(string line, ref int at)
    {
        var start = at;
        at = line.IndexOf(',', start);
        if (at < 0) at = line.Length;
        return line[start..at];
    }

    static string Quoted(string line, ref int at)
    {
        var start = ++at;
        while (at < line.Length && (line[at] != '"' || at + 1 < line.Length && line[at + 1] == '"')) at += line[at] == '"' ? 2 : 1;
        at = Math.Min(at, line.Length);
        return line[start..at].Replace("\"\"", "\"");
    }
}

/// <summary>Writes rows in the form that `CsvFileReader` reads.</summary>
public sealed class CsvFileWriter : StreamWriter
{
    public CsvFileWriter(Stream stream) : base(stream) { }
    public CsvFileWriter(string path) : base(path) { }

    public void WriteRow(CsvRow row)
    {
        var line = new StringBuilder();
        for (var i = 0; i < row.Count; i++)
        {
            var field = row[i];
            if (i > 0) line.Append(',');
            if (field.AsSpan().ContainsAny('"', ',')) line.Append('"').Append(field.Replace("\"", "\"\"")).Append('"');
            else line.Append(field);
        }
        row.LineText = line.Replace("\r\n", "\\n").Replace("\n", "\\n").ToString();
        WriteLine(row.LineText);
    }
}

using System.Text;

namespace Glintmoor.Services.Sheets;

/// <summary>Documents as folders, and in each a file for every sheet: "sheets/DOCUMENT/SHEET.csv". Without a folder they live in memory.</summary>
public sealed class SheetFolder
{
    const string Kind = ".csv", Colors = ".colors" + Kind;
    readonly Dictionary<string, string> memory = [];
    readonly string? folder;

    public SheetFolder(string? home) => folder = home == null ? null : Path.Combine(home, "services", "sheets");

    public bool Has(string document, string sheet) => Load(FileOf(document, sheet, Kind)) != null;
    public List<List<string>> Read(string document, string sheet) => Csv.Read(Load(FileOf(document, sheet, Kind)) ?? "");
    public void Write(string document, string sheet, List<List<string>> rows) => Keep(FileOf(document, sheet, Kind), Csv.Write(rows));

    /// <summary>Colours of cells lie in a second table beside the sheet, since CSV has none.</summary>
    public List<List<string>> ReadColors(string document, string sheet) => Csv.Read(Load(FileOf(document, sheet, Colors)) ?? "");
    public void WriteColors(string document, string sheet, List<List<string>> rows) =>
        Keep(FileOf(document, sheet, Colors), Csv.Write(rows));

    public string[] Sheets(string document)
    {
        var place = NameOf(document) + "/";
        return [.. FilesIn(place).Where(static f => !f.EndsWith(Colors, StringComparison.Ordinal))
            .Select(static f => Uri.UnescapeDataString(f[..^Kind.Length]))
            .Order(StringComparer.Ordinal)];
    }

    IEnumerable<string> FilesIn(string place)
    {
        if (folder == null)
            return memory.Keys.Where(k => k.StartsWith(place, StringComparison.Ordinal)).Select(k => k[place.Length..]);
        var home = Path.Combine(folder, place);
        return Directory.Exists(home) ? Directory.GetFiles(home, "*" + Kind).Select(f => Path.GetFileName(f)) : [];
    }

    public void Delete(string document, string sheet)
    {
        foreach (var file in new[] { FileOf(document, sheet, Kind), FileOf(document, sheet, Colors) })
            if (folder == null) memory.Remove(file);
            else File.Delete(Path.Combine(folder, file));
    }

    string? Load(string file)
    {
        if (folder == null) return memory.GetValueOrDefault(file);
        var path = Path.Combine(folder, file);
        return File.Exists(path) ? File.ReadAllText(path) : null;
    }

    // Writes a new file and renames it, so that a reader sees the old table or the new one, never a part.
    void Keep(string file, string text)
    {
        if (folder == null)
        {
            memory[file] = text;
            return;
        }
        var path = Path.Combine(folder, file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path + ".new", text);
        File.Move(path + ".new", path, true);
    }

    static string FileOf(string document, string sheet, string kind) => $"{NameOf(document)}/{NameOf(sheet)}{kind}";

    // Makes a file name: names of sheets may hold signs that files can't have, such as ":", and mustn't lead to another folder.
    static string NameOf(string name)
    {
        const int longest = 200;
        var file = new StringBuilder();
        foreach (var letter in name.EnumerateRunes())
            if (Rune.IsLetterOrDigit(letter) || letter.IsAscii && " -_#&@()".Contains((char)letter.Value)) file.Append(letter);
            else foreach (var part in Encoding.UTF8.GetBytes(letter.ToString())) file.Append($"%{part:X2}");
        return Encoding.UTF8.GetByteCount(file.ToString()) is > 0 and <= longest
            ? file.ToString()
            : throw new SheetException($"'{name}' can't be the name of a sheet");
    }
}

/// <summary>Thrown to refuse a call. The developers' tools only look at the status.</summary>
public sealed class SheetException(string reason, int status = 400) : Exception(reason)
{
    public int Status { get; } = status;
}

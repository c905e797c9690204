using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools.Editor;

namespace Glintmoor.Levels;

/// <summary>Lets the game's level editor read and change the levels' texts in a folder.</summary>
public sealed class LevelDesk(string folder) : ILevelTexts
{
    /// <summary>Gives the editor of the running world access to the texts, if their folder exists.</summary>
    public static void Lend(string? folder = null) =>
        LevelTexts.Lender = () => (folder ?? Assets.Folder("levels")) is var texts && Directory.Exists(texts) ? new LevelDesk(texts) : null;

    // Drafts lie beside the folder of all themes, since every folder in that one is built into the game.
    string FolderOf(string theme) => theme == LevelTexts.Drafts
        ? Path.Combine(Path.GetDirectoryName(Path.GetFullPath(folder))!, LevelTexts.Drafts)
        : Path.Combine(folder, theme);

    string[] Files(string theme) =>
        Directory.Exists(FolderOf(theme)) ? [.. Directory.GetFiles(FolderOf(theme), "???.txt").Order(StringComparer.Ordinal)] : [];

    // The file of a level, or null. Weekends repeat, so their later levels have the same files as the first.
    string? FileOf(string theme, int number)
    {
        var files = Files(theme);
        if (theme == LevelTexts.Drafts) return Array.Find(files, f => Path.GetFileNameWithoutExtension(f) == $"{number:D3}");
        return files.Length == 0 || number < 1 || number > PlacesOf(theme, files.Length) ? null : files[(number - 1) % files.Length];
    }

    static int PlacesOf(string theme, int files) => Math.Max(files, Find(theme)?.levels.Length ?? 0);

    static Theme? Find(string theme) =>
        Root.Data is { } root ? root.themes.Concat(root.challengeThemes).FirstOrDefault(t => t.id == theme) : null;

    public IReadOnlyList<LevelShelf> Shelves =>
    [
        .. Directory.GetDirectories(folder)
            .Select(f => Path.GetFileName(f)!)
            .OrderBy(t => t != LevelLibrary.Road)
            .ThenBy(t => t, StringComparer.Ordinal)
            .Append(LevelTexts.Drafts)
            .Select(theme => new LevelShelf(theme, TitleOf(theme), [.. Files(theme).Select(Headline)])),
    ];

    static string TitleOf(string theme) => theme switch
    {
        LevelLibrary.Road => "The road",
        LevelLibrary.Weekends => "Weekends",
        LevelTexts.Drafts => "Drafts",
        _ => theme,
    };

    static (int, string) Headline(string file)
    {
        var number = int.Parse(Path.GetFileNameWithoutExtension(file));
        var title = File.ReadLines(file).FirstOrDefault(static l => l.StartsWith('#'))?.TrimStart('#').Trim();
        return (number, title ?? "");
    }

    public int NextDraft => Files(LevelTexts.Drafts) is [.., var last] ? int.Parse(Path.GetFileNameWithoutExtension(last)) + 1 : 1;

    // ---- What the editor asks for ----

    public void Serve(LevelEditorPage page)
    {
        page.conditions.OnLevelLoad = (number, theme, showError) => Load(page, theme, number, showError);
        page.conditions.OnSaveLevel = (number, theme) => Save(page, theme, number);
        page.conditions.OnSaveNewLevel = (number, theme) =>
        {
            Directory.CreateDirectory(FolderOf(theme));
            var sheet = page.Sheet;
            LevelWriter.Put(Path.Combine(FolderOf(theme), $"{number:D3}.txt"), LevelWriter.Write(sheet.Name, sheet.Idea, sheet.Board));
        };
    }

    void Load(LevelEditorPage page, string theme, int number, bool showError)
    {
        if (FileOf(theme, number) is not { } file)
        {
            if (showError) LevelEditorPage.Say($"There is no level {number}.");
            return;
        }
        var text = LevelText.Read(file);
        page.Show(new(theme, number, text.Name, text.Idea, text.Board));
    }

    // Changes only those lines whose meaning has changed, and gives the new level to the running game.
    void Save(LevelEditorPage page, string theme, int number)
    {
        if (FileOf(theme, number) is not { } file) return;
        var (text, sheet) = (LevelText.Read(file), page.Sheet);
        var lines = LevelWriter.Change(text.Lines, LevelEditorPage.Normal(text.Board), sheet.Board);
        if ((sheet.Name, sheet.Idea) != (text.Name, text.Idea)) lines = LevelWriter.Rename(lines, sheet.Name, sheet.Idea);
        LevelWriter.Put(file, lines);
        var (board, files) = (LevelText.Read(file).Board, Files(theme));
        foreach (var level in Find(theme)?.levels ?? [])
            if (files[level.Index % files.Length] == file) SavedLevels.Keep(level, board);
        page.OnSaved();
    }

    public (Level.GameData Board, IReadOnlyList<LevelFault> Faults) Read(LevelSheet sheet)
    {
        var text = LevelText.Read("", LevelWriter.Write(sheet.Name, sheet.Idea, sheet.Board));
        return (text.Board, [.. text.Problems.Select(static p => new LevelFault(p.Text, p.About, p.Cell))]);
    }
}

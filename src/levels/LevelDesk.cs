using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools.Editor;

namespace Glintmoor.Levels;

/// <summary>Lets the game's level editor read and change the levels' texts in a folder.</summary>
public sealed class LevelDesk(string folder) : ILevelTexts
{
    // The text that the editor shows, and the lines over which the developer has just agreed to write.
    string open = "";
    IReadOnlyList<string> agreed = [];

    /// <summary>Gives the editor of the running world access to the texts, if their folder exists.</summary>
    public static void Lend(string? folder = null) =>
        LevelTexts.Lender = () => (folder ?? Assets.Folder("levels")) is var texts && Directory.Exists(texts) ? new LevelDesk(texts) : null;

    // Drafts lie beside the folder of all themes, since every folder in that one is built into the game.
    string FolderOf(string theme) => theme == LevelTexts.Drafts
        ? Path.Combine(Path.GetDirectoryName(Path.GetFullPath(folder))!, LevelTexts.Drafts)
        : Path.Combine(folder, theme);

    string[] Files(string theme) =>
        Directory.Exists(FolderOf(theme))
            ? [.. Directory.GetFiles(FolderOf(theme), "???.txt").Where(LevelLibrary.IsNumbered).Order(StringComparer.Ordinal)]
            : [];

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
        try { page.Show(SheetOf(theme, number, ReadWhole(file))); }
        catch (IOException e)
        {
            LevelEditorPage.Say($"Level {number} can't be opened: {e.Message}");
            return;
        }
        open = file;
    }

    // The editor can only show, and save, what it has read as a whole. So other texts have to be mended by hand.
    static LevelText ReadWhole(string file)
    {
        var text = LevelText.Read(file);
        return text.IsWhole ? text : throw FaultOf(text);
    }

    static IOException FaultOf(LevelText text) => new(text.Errors[0][(Path.GetDirectoryName(text.File)!.Length + 1)..]);

    static LevelSheet SheetOf(string theme, int number, LevelText text) => new(theme, number, text.Name, text.Idea, text.Board);

    // Writes what the developer has changed since the level was opened or saved. All other lines stay as they are by now, and the
    // editor and the running game get the whole.
    void Save(LevelEditorPage page, string theme, int number)
    {
        var (text, saved, sheet) = (ReadWhole(open), page.Saved!, page.Sheet);
        var now = SheetOf(theme, number, text) with { Board = LevelEditorPage.Normal(text.Board) };
        if (LevelWriter.Clash(saved, now, sheet) is { } clash && !text.Lines.SequenceEqual(agreed))
        {
            Flow.Run(page, () => Ask(page, text, clash));
            return;
        }
        var lines = LevelWriter.Change(text.Lines, saved.Board, sheet.Board);
        var name = sheet.Name == saved.Name ? text.Name : sheet.Name;
        var idea = sheet.Idea == saved.Idea ? text.Idea : sheet.Idea;
        if ((name, idea) != (text.Name, text.Idea)) lines = LevelWriter.Rename(lines, name, idea);
        var next = LevelText.Read(open, lines);
        if (next.Errors.Count > 0) throw FaultOf(next);
        LevelWriter.Put(open, lines);
        var files = Files(theme);
        foreach (var level in Find(theme)?.levels ?? [])
            if (files[level.Index % files.Length] == open) SavedLevels.Keep(level, next.Board);
        page.OnSaved();
        now = SheetOf(theme, number, next);
        if (page.HasChanged(now with { Board = LevelEditorPage.Normal(next.Board) })) page.Show(now);
    }

    // Asks whether to write over what somebody else has changed in the text, too.
    async Task Ask(LevelEditorPage page, LevelText text, string clash)
    {
        var answer = await KeepChangesPopup.Ask($"This was changed in the file, too: {clash}.");
        if (answer == KeepChanges.Drop) page.Reload();
        if (answer != KeepChanges.Save) return;
        agreed = text.Lines;
        page.Save();
        agreed = [];
    }

    public (Level.GameData Board, IReadOnlyList<LevelFault> Faults) Read(LevelSheet sheet)
    {
        var text = LevelText.Read("", LevelWriter.Write(sheet.Name, sheet.Idea, sheet.Board));
        return (text.Board, [.. text.Problems.Select(static p => new LevelFault(p.Text, p.About, p.Cell))]);
    }
}

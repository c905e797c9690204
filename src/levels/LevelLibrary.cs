/*
 * Reads the folders of levels into themes and compiles them into the game's data files. Read takes
 * one theme after the other: ReadTheme reads its texts and checks their numbers, then ReadEpisodes
 * adds names, episodes and repeats. Faults in the texts are collected in Errors instead of
 * stopping the reading, so one run can report many. Write builds on the Themes and episodes
 * gathered that way and doesn't look at Errors, so its caller has to do so first.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Data.Bundles;
using Glintmoor.Game.Devtools.Sheets;

namespace Glintmoor.Levels;

/// <summary>All levels as they lie in their folders: a folder per theme, a numbered file per level, and "theme.txt" with the name and the episodes.</summary>
public sealed class LevelLibrary
{
    /// <summary>Ids of the theme with the regular levels, which comes first, and of the weekends.</summary>
    public const string Road = "grassland", Weekends = LevelDataLoader.ChallengeTheme;
    const string Set = DataSetHandler.MasterName;
    readonly string folder;

    /// <summary>
    /// Private, so that a library can only come from Read and is filled before others see it.
    /// </summary>
    LevelLibrary(string folder) => this.folder = folder;

    /// <summary>
    /// Messages have the form "file(line): error LEVEL: text", which MSBuild recognises as errors.
    /// </summary>
    public List<string> Errors { get; } = [];
    public List<(Theme Theme, LevelText[] Levels)> Themes { get; } = [];
    /// <summary>
    /// The episodes of all themes in one list, in the order of reading, for EpisodeName.json.
    /// </summary>
    readonly List<EpisodeName> episodes = [];

    public static LevelLibrary Read(string folder)
    {
        var library = new LevelLibrary(folder);
        // False sorts before true, so the road comes first and the others follow by name.
        var themes = Directory.GetDirectories(folder)
            .OrderBy(static f => Path.GetFileName(f) != Road)
            .ThenBy(static f => f, StringComparer.Ordinal);
        // One by one, since all themes add to the same lists, which aren't made for several
        // threads.
        foreach (var theme in themes) library.ReadTheme(theme);
        if (library.Themes.Count == 0) library.Errors.Add($"{folder}: error LEVEL: There are no levels.");
        return library;
    }

    /// <summary>Whether a level's file has a name such as "021.txt".</summary>
    public static bool IsNumbered(string file) => Path.GetFileNameWithoutExtension(file) is { Length: 3 } name && name.All(char.IsAsciiDigit);

    void ReadTheme(string path)
    {
        var id = Path.GetFileName(path);
        // With three digits in each name, ordinal order is also the order of the numbers, so the
        // file at index i should be level i + 1.
        var files = Directory.GetFiles(path, "*.txt")
            .Where(f => Path.GetFileName(f) != "theme.txt")
            .Order(StringComparer.Ordinal)
            .ToArray();
        var levels = new LevelText[files.Length];
        // Each pass writes only its own element, and the loop returns when all are done. The
        // errors are gathered afterwards, which keeps them in the order of the files.
        Parallel.For(0, files.Length, i => levels[i] = LevelText.Read(files[i]));
        for (var i = 0; i < files.Length; i++)
        {
            Errors.AddRange(levels[i].Errors);
            // With 001, 002 and 004, index 2 expects "003" and finds "004", so level 003 is
            // reported as missing.
            if (Path.GetFileNameWithoutExtension(files[i]) == $"{i + 1:D3}") continue;
            var fault = IsNumbered(files[i]) ? $"Level {i + 1:D3} is missing before this one." : "A level's file has a name like '021.txt'.";
            Errors.Add($"{files[i]}(1): error LEVEL: {fault}");
            // After a gap all later files would be off as well, so only the first is reported. The
            // errors inside later files aren't added either.
            break;
        }
        var theme = new Theme { key = id, id = id, name = id };
        // Has to run before the theme is added, because "repeat" puts a longer array in the place
        // of levels.
        ReadEpisodes(theme, Path.Combine(path, "theme.txt"), ref levels);
        Themes.Add((theme, levels));
    }

    // Reads lines such as "episode 20 Lantern Gate", with the number of levels and a
    // name, and "repeat 4", which repeats all levels so many times.
    void ReadEpisodes(Theme theme, string file, ref LevelText[] texts)
    {
        // Without the file there are no episodes, so a theme with levels gets the error about
        // their number below.
        var lines = File.Exists(file) ? File.ReadAllLines(file) : [];
        var found = new List<Episode>();
        for (var i = 0; i < lines.Length; i++)
        {
            var words = lines[i].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words is ["name", .. var name]) theme.name = string.Join(' ', name);
            else if (words is ["episode", var count, .. var title] && int.TryParse(count, out var number) && number > 0)
            {
                // Index counts from 0 but the key from 1: the road's first episode has Index 0 and
                // the key "grassland.episode1".
                found.Add(new Episode { key = $"{theme.id}.episode{found.Count + 1}", Index = found.Count, count = count });
                // Comes after the Add, so found.Count is now the episode's number from 1 on.
                episodes.Add(new EpisodeName { Theme = theme.id!, Episode = found.Count, Name = string.Join(' ', title) });
            }
            else if (words is ["repeat", var times] && int.TryParse(times, out var repeats) && repeats is > 0 and < 100)
                texts = [.. Enumerable.Repeat(texts, repeats).SelectMany(t => t)];
            else if (words.Length > 0 && words[0][0] != '#')
                Errors.Add($"{file}({i + 1}): error LEVEL: Expected 'name NAME', 'episode LEVELS NAME' or 'repeat TIMES'.");
        }
        // Counts after all repeats: 5 texts with "repeat 4" make 20 levels, with keys ending in 1
        // to 20. The episodes have to cover all 20.
        theme.levels = [.. texts.Select((_, i) => new Level { key = $"{theme.id}.{i + 1}" })];
        theme.episodes = [.. found];
        var (held, last) = (found.Sum(e => e.LevelCount), Math.Max(1, lines.Length));
        if (held != theme.levels.Length)
            Errors.Add($"{file}({last}): error LEVEL: The episodes hold {held} levels; there are {theme.levels.Length}.");
    }

    // ---- Compiling ----

    /// <summary>Writes the boards and the catalogue as a bundle, the catalogue's copy for the package, and the tables that follow from the levels.</summary>
    public void Write(string target)
    {
        // The weekends go into a list of their own in the catalogue, but their boards go into the
        // same bundle as the others.
        var challenges = Themes.Where(t => t.Theme.id == Weekends).Select(t => t.Theme).ToArray();
        var root = new Root
        {
            gameData = new GameData { key = "game" },
            themes = [.. Themes.Select(t => t.Theme).Except(challenges)],
            challengeThemes = challenges,
        };
        var catalogue = Pack(root, target);
        // Files are numbered from 1. Repeated levels each get a file, though they share one text.
        var boards =
            from theme in Themes
            from level in theme.Levels.Index()
            select (LevelDataLoader.FileOf(Set, theme.Theme.id!, level.Index + 1), DataBuilder.Encode(level.Item.Board));
        var bundle = AssetBundle.Pack([($"{LevelDataLoader.Folder}Root.{Set}.bin.bytes", catalogue), .. boards]);
        Replace(target, $"AssetBundle/Android/{LevelDataLoader.Bundle}", bundle);
        Replace(target, "resources/Data.Root.bin.bytes", catalogue);
        Replace(target, $"resources/Data.Root.{Set}.bin.bytes", catalogue);
        var versions = new AssetBundleVersionCatalog
        {
            versionDict = { [LevelDataLoader.Bundle] = [new AssetBundleVersion { version = 1, minAppVersion = "1.0.0" }] },
        };
        Replace(target, "resources/AssetBundle/Android/version.json", versions);
        Replace(target, "resources/Sorvik/EpisodeName.json", episodes);
        // The first theme that isn't the weekends, which is the road if its folder exists. There
        // has to be at least one.
        WriteTables(target, Themes.First(t => t.Theme == root.themes[0]).Levels);
    }

    // Writes tables for the game that follow from the regular levels.
    static void WriteTables(string target, LevelText[] levels)
    {
        // The file is named after the type of its rows, so renaming such a type also renames the
        // file.
        void Table<T>(Func<LevelText, int, T> row) =>
            Replace(target, $"resources/Sorvik/{typeof(T).Name}.json", levels.Select(row).ToList());
        // This table counts levels from 0, the two below from 1.
        Table((level, i) => new LevelDifficultyIndex { LevelIndex = i, DifficultyIndex = level.Difficulty });
        Table((level, i) => new Hard_Count { levelInfo = i + 1, isHardLevel = level.Board.isHardLevel });
        // Each regular level needs at least three scores here, or writing the table fails.
        Table((level, i) => new StarScore
        {
            Level = i + 1,
            star1 = level.Board.scoreToReach![0],
            star2 = level.Board.scoreToReach[1],
            star3 = level.Board.scoreToReach[2],
        });
    }

    static void Replace(string target, string name, object data) =>
        Replace(target, name, System.Text.Encoding.UTF8.GetBytes(SerializeHelper.Serialize(data)!));

    static void Replace(string target, string name, byte[] bytes) => DataBuilder.Replace(Path.Combine(target, name), bytes);

    // Encodes the catalogue, by way of the text that the level tools read.
    static byte[] Pack(Root root, string target)
    {
        // The world works on the target folder, so the catalogue is saved and encoded there. The
        // order inside is fixed: the binary is generated from the saved catalogue and can only be
        // read after that.
        using var world = new World(new WorldOptions { DataFolder = target });
        return world.Run(() =>
        {
            PackageManager.SaveDataRoot(root);
            PackageManager.GenerateBinary();
            return File.ReadAllBytes(PackageManager.BinaryFile);
        });
    }
}

using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Devtools.Sheets;
using Glintmoor.Game.Devtools.Solver;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Shell;
using Glintmoor.Services;
using Glintmoor.Services.People;

namespace Glintmoor.Levels;

/// <summary>Lets the whole game play by itself, and writes tables about it.</summary>
public static class Unattended
{
    static readonly int last = Rivals.BuiltLevels;

    /// <summary>The player's folder of a group of runs: each group has a player of its own.</summary>
    public static string FolderOf(string group) => Path.GetFullPath(Path.Combine("out", "runs", group));
    public static string TableOf(string folder, string group) =>
        Path.Combine(folder, "services", "sheets", SolverHandler.Document, group + ".csv");

    /// <summary>Returns what is wrong with the words that ask for a run, such as "Levels=1-20", or null.</summary>
    public static string? FaultIn(string[] words)
    {
        if (!words.Any(static w => w.StartsWith("Levels=", StringComparison.OrdinalIgnoreCase))) return "Which levels? Write Levels=1-20.";
        return Array.Find(words, static w => !Fits(w)) is { } unfit ? $"A run can't use '{unfit}'." : null;
    }

    static bool Fits(string word) => word.Split('=') is [var name, var value] && name.ToLowerInvariant() switch
    {
        "rungroup" => PellorinSolverEnvironmentArgumentHandler.IsPlainName(value),
        "levels" => Arguments.IsList(value) && SolverManager.ReadLevels(value, static () => last).Exists(static n => n > 0 && n <= last),
        "playcount" => int.TryParse(value, out var count) && count > 0,
        "movemultiplier" => float.TryParse(value, CultureInfo.InvariantCulture, out var times) && times > 0,
        "extraparameter" => true,
        _ => false,
    };

    /// <summary>The same as "./play RunGroup=NAME Levels=1-20", as fast as the machine can.</summary>
    public static int Run(string group, string which, params string[] more)
    {
        string[] words = [$"RunGroup={group}", $"Levels={which}", .. more];
        if (FaultIn(words) is { } fault) throw new LevelException(fault);
        var folder = FolderOf(group);
        // Throws if the disk refuses. The lock alone would let the run go on without a folder.
        PlayerFolder.Make(folder);
        using var home = new PlayerFolder(folder);
        if (home.IsTaken) throw new LevelException($"A run of '{group}' is under way.");
        World world = null!;
        using var services = new GlintmoorServices(new ServicesOptions { Folder = folder, Now = () => world.Clock.Now });
        using var _ = world = new World(new WorldOptions
        {
            DataFolder = folder, Net = services.Net, Services = services.Settings, Seed = (ulong)System.Environment.TickCount64,
            Arguments = ["Glintmoor", .. words],
        });
        var (plays, troubles) = Play(world);
        Console.WriteLine($"{plays} plays, {troubles} in trouble: {TableOf(folder, group)}");
        return troubles == 0 ? 0 : 1;
    }

    /// <summary>Lets the game run until it closes itself.</summary>
    public static (int Plays, int Troubles) Play(World world)
    {
        var (plays, troubles, isOver) = (0, 0, false);
        world.Run(() =>
        {
            Log.Written += line =>
            {
                if (line.Kind < LogKind.Error) return;
                Interlocked.Increment(ref troubles);
                Console.Error.WriteLine($"{line.Text}\n{line.Stack}");
            };
            ApplicationEvents.Current.CloseWindow = () => isOver = true;
            Startup.Prepare(with: Toolbox.Bring);
            LevelEvents.Ended += (level, reason) => Console.WriteLine($"{++plays,5}  level {level.GlobalIndex}: {reason}");
            Startup.Begin(asksForTerms: true);
        });
        while (!isOver)
        {
            // Ticks slowly until a level is played, as the game waits for files that other threads read.
            var isPlaying = world.Run(static () => SolverManager.Instance.IsActive);
            if (!isPlaying) Thread.Sleep(1);
            else world.IsWatched = false;
            world.Tick(isPlaying ? 60 : 4);
        }
        world.Run(static () => ApplicationEvents.Current.Quit());
        return (plays, troubles);
    }

    /// <summary>Writes a table of what each level asks for, and of what lies on its board.</summary>
    public static int Table()
    {
        var folder = Path.GetFullPath(Path.Combine("out", "levels"));
        PlayerFolder.Make(folder);
        var library = LevelLibrary.Read(Assets.Folder("levels"));
        using var services = new GlintmoorServices(new ServicesOptions { Folder = folder });
        using var world =
            new World(new WorldOptions { DataFolder = Assets.Folder("built"), Net = services.Net, Services = services.Settings });
        var isDone = world.Run(() =>
        {
            Level.SetGameDataLoader(new Texts(library));
            var export = PackageManager.AsyncExportLevelsToSpreadSheet();
            while (!export.IsCompleted) World.Current.Tick();
            return export;
        });
        isDone.GetAwaiter().GetResult();
        Console.WriteLine(Path.Combine(folder, "services", "sheets", PackageManager.SpreadSheetID, PackageManager.SheetName + ".csv"));
        return 0;
    }

    // Reads boards from the levels' texts instead of the built files.
    sealed class Texts(LevelLibrary library) : Level.IGameDataLoader
    {
        public Level.GameData? LoadFromBinary(string themeId, int index) =>
            library.Themes.Find(t => t.Theme.id == themeId).Levels.ElementAtOrDefault(index - 1)?.Board;
        public Level.GameData? LoadFromText(string themeId, int index) => LoadFromBinary(themeId, index);
    }
}

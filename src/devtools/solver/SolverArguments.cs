/*
 * Runs the solver unattended, from the arguments to the closing of the game. `Activate` keeps the
 * arguments, starts the notes and clocks, and hands `SolverManager` this object as log handler,
 * along with a wrapper around the game's own handler. Each finished play then comes back through
 * `OnEndGame`, which sends it off. When the run stops, the wrapper calls `OnStopSolver`, which
 * sends the total and quits.
 */
using System.Diagnostics;
using System.Globalization;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Devtools.Solver;

/// <summary>Handles arguments such as "RunGroup=night Levels=1-20": plays these levels automatically, reports each play, and closes the game.</summary>
public class PellorinSolverEnvironmentArgumentHandler(IBaseSheetData sheetHeader, ISolverHandler solverHandler, float timeScale)
    : IEnvironmentArgumentHandler, ISolverLogHandler
{
    // Seconds that sending the last results may take.
    const double Patience = 3;

    /// <summary>
    /// `playTime` measures one play, `executionTime` the whole run.
    /// </summary>
    readonly Stopwatch playTime = new(), executionTime = new();
    /// <summary>
    /// Requests that were under way at the last `Send`, with the newest at the end.
    /// </summary>
    readonly List<Task> sending = [];
    Dictionary<string, string> parameters = [];
    /// <summary>
    /// Null without a data folder; then no notes are written.
    /// </summary>
    string? tempFileName;

    public virtual string ExtraParameter => Get("ExtraParameter", "");
    string RunGroup => Get("RunGroup", "RunGroup");

    /// <summary>
    /// Keys must be in lower case: "PlayCount" is looked up as "playcount".
    /// </summary>
    string Get(string name, string otherwise) => parameters.GetValueOrDefault(name.ToLowerInvariant()) ?? otherwise;

    /// <summary>Whether a group's name is safe to be used as the name of a folder.</summary>
    public static bool IsPlainName(string name) =>
        name.Length is > 0 and <= 100 && name.Trim(' ', '.') == name && name.All(static c => char.IsLetterOrDigit(c) || " -_.".Contains(c));

    public virtual bool IsValidArgument(Dictionary<string, string> arguments) =>
        arguments.ContainsKey("rungroup") && arguments.ContainsKey("levels");

    public virtual void Activate(Dictionary<string, string> arguments)
    {
        // Must come first, because `RunGroup` and all other settings are read from here.
        parameters = arguments;
        try
        {
            // "night 2" passes; "a/b" fails for its slash, and "night." for the dot at its end.
            if (!IsPlainName(RunGroup)) throw new ArgumentException($"'{RunGroup}' is no name for a group of runs.");
            InitializeAutoStartSolver();
            StartSolver();
        }
        catch (Exception e) when (e is ArgumentException or FormatException or OverflowException)
        {
            // A number that can't be read, such as "PlayCount=abc", ends up here too, so an
            // unattended game closes instead of waiting.
            Log.Exception(e);
            QuitApplication();
        }
    }

    public virtual void InitializeAutoStartSolver()
    {
        executionTime.Restart();
        // A new name for each run keeps its notes apart from those of others.
        tempFileName = World.Current.Options.DataFolder is { } folder ? Path.Combine(folder, $"{Guid.NewGuid()}.txt") : null;
        Note($"StartApplication: {World.Current.Clock.Now.LocalDateTime.ToString(CultureInfo.InvariantCulture)}");
        foreach (var (name, value) in parameters) Note($"Parameter: {name}: {value}");
    }

    public virtual void StartSolver()
    {
        // Both numbers are read before the clock or the manager is touched, so a bad one leaves
        // them as they were. The invariant culture reads "2.5" alike on all machines.
        var playCount = int.Parse(Get("PlayCount", "1"), CultureInfo.InvariantCulture);
        var moveMultiplier = float.Parse(Get("MoveMultiplier", "3"), CultureInfo.InvariantCulture);
        // Winning doesn't skip the remaining plays of a level: "Levels=1-20" with "PlayCount=2"
        // makes 40 plays if all those levels can be opened.
        var setting = new SolverSetting(RunGroup, Get("Levels", "1"), false, 0, false, playCount, moveMultiplier);
        playTime.Restart();
        // The stopwatches don't follow this scale, so the times reported are real ones.
        World.Current.Clock.Scale = timeScale;
        var run = SolverManager.Instance;
        // Titles and handlers must be in place before `run.StartSolver`, which uses them at once.
        // With no level to play, that call already leads to `OnStopSolver`.
        run.SheetHeader = sheetHeader;
        run.SetSolverHandler(new PellorinSolverHandler(this, solverHandler));
        run.SetSolverLogHandler(this);
        run.StartSolver(setting);
    }

    public virtual void OnEndGame(IBaseSheetData result)
    {
        Send(new()
        {
            RunGroup = RunGroup,
            LevelIndex = result.LevelIndex,
            EndResult = result.EndResult,
            InitialMoveCount = result.InitialMoveCount,
            UsedMoveCount = result.UsedMoveCount,
            ExecutionTime = playTime.Elapsed,
            Values = result.GetValue(),
        });
        Note($"OnEndGame: {playTime.Elapsed.TotalSeconds}");
        // The time taken to open the next level counts towards its play.
        playTime.Restart();
    }

    /// <summary>Sends the total after all other results, and closes the game when it has arrived, or after `Patience`.</summary>
    public void OnStopSolver() => Flow.Run(async () =>
    {
        // One limit for both waits: if the results take 2 seconds, the total has 1 left.
        var end = World.Current.Clock.RealTime + Patience;
        await Wait.Until(() => sending.TrueForAll(static s => s.IsCompleted) || World.Current.Clock.RealTime > end);
        Send(new() { RunGroup = RunGroup, ExecutionTime = executionTime.Elapsed, EndResult = "TOTAL" });
        Note($"OnEndSolver: {executionTime.Elapsed.TotalSeconds}");
        // `Send` adds at the end, so the last task is the total. A failed one counts as completed,
        // too.
        await Wait.Until(() => sending[^1].IsCompleted || World.Current.Clock.RealTime > end);
        QuitApplication();
    });

    public static void QuitApplication() => Phone.Current.Leave();

    void Send(DefaultSolverWebRequestParameter result)
    {
        // Failed requests are dropped like finished ones and aren't sent again.
        sending.RemoveAll(static s => s.IsCompleted);
        sending.Add(SolverWebRequest.SendLog(result));
    }

    void Note(string text)
    {
        if (tempFileName != null) World.Guard(() => File.AppendAllText(tempFileName, text + "\n"));
    }
}

/// <summary>Passes all calls on to the game's own handler. When that stops, the program ends.</summary>
public sealed class PellorinSolverHandler(PellorinSolverEnvironmentArgumentHandler argumentHandler, ISolverHandler internalHandler)
    : ISolverHandler
{
    public int GetLastLevelIndex() => internalHandler.GetLastLevelIndex();
    public void StartLevel(int levelIndex) => internalHandler.StartLevel(levelIndex);
    public void StartSolver() => internalHandler.StartSolver();
    public string GetGoogleSheetId() => internalHandler.GetGoogleSheetId();

    public void StopSolver()
    {
        // The game's handler goes first, so that its own stopping is under way before the program
        // prepares to quit.
        internalHandler.StopSolver();
        argumentHandler.OnStopSolver();
    }
}

/// <summary>Base for the argument that starts the game in the level editor.</summary>
public abstract class LevelEditorEnvironmentArgumentHandler : IEnvironmentArgumentHandler
{
    /// <summary>
    /// Only the key matters here; its value is left to `Activate`.
    /// </summary>
    public bool IsValidArgument(Dictionary<string, string> arguments) => arguments.ContainsKey("leveleditor");
    public abstract void Activate(Dictionary<string, string> arguments);
}

/// <summary>Base for the argument that starts the game for a program that learns to play.</summary>
public abstract class MLAgentEnvironmentArgumentHandler : IEnvironmentArgumentHandler
{
    public bool IsValidArgument(Dictionary<string, string> arguments) => arguments.ContainsKey("mlagent");
    public abstract void Activate(Dictionary<string, string> arguments);
}

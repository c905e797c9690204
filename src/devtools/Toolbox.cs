using Glintmoor.Engine;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Devtools.CheatPad;
using Glintmoor.Game.Devtools.CheatPad.Testautomator;
using Glintmoor.Game.Devtools.Editor;
using Glintmoor.Game.Devtools.Solver;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Devtools;

/// <summary>Adds the developers' tools to the game, which doesn't know them: "Startup.Prepare(with: Toolbox.Bring)".</summary>
public static class Toolbox
{
    /// <summary>Runs for players, too, since it's only known later who is a developer.</summary>
    public static void Bring()
    {
        Templates.Register(typeof(SceneSwitcher).Assembly);
        Templates.Register(typeof(Toolbox).Assembly);
        var phases = Phases.Current;
        phases.Add(Phase.SubsystemRegistration, DatasyncTestHelper.Idle);
        phases.Add(Phase.BeforeSceneLoad, CheatPadManager.CreateCheatPadManager, ListenToLevels, AnswerToArguments);
        phases.Add(Phase.AfterFirstPage, ShowNotices, CheatPadHandler.Init);
    }

    // Not only for developers: "LevelEditor=21" also opens the editor without a pad.
    static void ShowNotices() => Shortcut.Said += static text => MessageBoxAnim.Show(text, 1500);

    static void ListenToLevels()
    {
        LevelEvents.Begun += static (level, _) =>
        {
            GorvUtils.GM.IsRecorded = static () => PlayRecordHandler.IsAvailable;
            PlayRecordHandler.OnStartGame(level.GlobalIndex);
        };
        LevelEvents.Ended += PlayRecordHandler.OnEndGame;
        LevelEvents.Ended += SolverHandler.OnEndGame;
    }

    static void AnswerToArguments()
    {
        if (LaunchArguments.IsTool("RunGroup"))
        {
            var run = new PellorinSolverEnvironmentArgumentHandler(new SolverSheetHeader(), SolverHandler.Instance, timeScale: 10);
            EnvironmentArgumentHelper.AddHandler(run);
        }
        if (LaunchArguments.IsTool("LevelEditor")) EnvironmentArgumentHelper.AddHandler(new LevelEditorLaunch());
    }
}

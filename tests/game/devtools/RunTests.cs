using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using Glintmoor.Engine;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools.Editor;
using Glintmoor.Game.Devtools.Solver;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Tests.Boards;
using Glintmoor.Levels;
using Glintmoor.Services;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Devtools;

public sealed class RunTests : IDisposable
{
    readonly string home = Directory.CreateTempSubdirectory("glintmoor-runs").FullName;

    public void Dispose() => Directory.Delete(home, true);

    [Fact]
    public void A_list_of_levels_is_read_with_its_gaps_and_open_ends()
    {
        using var world = new World();
        world.Run(static () =>
        {
            foreach (var (text, levels) in new[]
            {
                ("1,5-9", "1 5 6 7 8 9"),
                ("-3", "1 2 3"),
                ("12-", "12 13 14"),
                ("3,3, 2 ,x,4-3,9-5,", "3 3 2"),
                ("", ""),
                ("1-2000000000,7", "7"),
            })
                Assert.Equal(levels, string.Join(' ', SolverManager.ReadLevels(text, static () => 14)));
        });
    }

    // ---- Unattended ----

    (string[] Rows, int Plays, int Troubles) Play(Action<GlintmoorServices>? spoil, params string[] words)
    {
        using var services = new GlintmoorServices(new ServicesOptions { Folder = home });
        spoil?.Invoke(services);
        using var world = new World(new WorldOptions
        {
            DataFolder = home,
            Net = services.Net,
            Services = services.Settings,
            Arguments = ["Glintmoor", "RunGroup=night", .. words],
        });
        var (plays, troubles) = Unattended.Play(world);
        return (File.ReadAllLines(Unattended.TableOf(home, "night")), plays, troubles);
    }

    [Fact]
    public void An_unattended_run_leaves_a_row_for_each_play_and_the_total_last()
    {
        var (rows, plays, troubles) = Play(null, "levels=3,9999,1", "PlayCount=2", "MoveMultiplier=1.53");
        Assert.Equal((4, 0, 6), (plays, troubles, rows.Length));
        Assert.StartsWith("RepoId,LevelIndex,TryNumber,EndResult,InitialMoveCount", rows[0]);
        // Level 3 has 18 moves. The multiplier doesn't change the level itself, so the second try has 27 as well.
        Assert.Equal(
            ["Glintmoor,3,1,WIN,27", "Glintmoor,3,2,WIN,27", "Glintmoor,1,1,WIN,27", "Glintmoor,1,2,WIN,27", ",0,,TOTAL,0"],
            rows[1..].Select(static r => string.Join(',', r.Split(',')[..5])));
        Assert.Equal(4, rows[1..5].Select(static r => r.Split('"')[^2]).Distinct().Count());
        // Another run adds its rows, and goes on although some calls are refused or lost.
        (rows, plays, troubles) = Play(static services =>
        {
            services.Faults.Next(Fault.Refused, "/log");
            services.Faults.Next(Fault.Lost, "/log");
            services.Faults.Next(Fault.Refused, "/macros");
        }, "Levels=1-3");
        Assert.Equal((3, 0), (plays, troubles));
        Assert.Contains("TOTAL", rows[^1]);
    }

    // ---- From the pad ----

    // Notes the calls that the game makes during a run, except for the run's own table and the open connection on which it only listens.
    sealed class Ear(HttpMessageHandler door) : HttpMessageHandler
    {
        readonly HttpMessageInvoker through = new(door, disposeHandler: false);
        public ConcurrentQueue<string> Heard { get; } = [];

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            var path = request.RequestUri!.AbsolutePath;
            if (SolverManager.Instance.IsActive && !path.StartsWith("/macros") && path != "/realtime/listen") Heard.Enqueue(path);
            return through.SendAsync(request, cancellation);
        }
    }

    [Fact]
    public void A_run_from_the_lobby_earns_and_spends_nothing()
    {
        using var game = new WholeGame { IsOnline = true, HasServicesAtHome = true, Arguments = "--developer --cleared=30" };
        var ear = new Ear(game.Services.Net);
        game.Net = ear;
        game.Open();
        game.Until(static () => IsAt(nameof(LevelPage)) && Director.isReadyForUserIdManager);
        for (var i = 0; i < 20; i++)
        {
            game.Tick(30);
            if (!PopupManager.IsChanging) PopupManager.CloseAllImmediate();
        }
        var before = State();
        SolverHandler.Init();
        SolverManager.Instance.StartSolver(new("20261223#1&trial@wren", "21,9999,31,2", false, 0, false, 2, .5f));
        for (var ticks = 0; ticks < 100_000 && SolverManager.Instance.IsActive; ticks++) game.Tick();
        Assert.Equal(before, State());
        Assert.Empty(ear.Heard);
        var rows = File.ReadAllLines(
            Path.Combine(game.Folder, "services", "sheets", SolverHandler.Document, "20261223#1&trial@wren.csv"));
        Assert.Equal(["LevelIndex", "21", "21", "31", "31", "2", "2"], rows.Select(static r => r.Split(',')[1]));
        game.UntilAt(nameof(LevelPage));
        // A run also begins while a lost level may be continued.
        game.Rest();
        game.Enter(31);
        game.Lose();
        game.UntilAt(nameof(ContinuePopup));
        SolverManager.Instance.StartSolver(new("", "2", false, 0, false, 1, 3));
        game.Until(static () => !SolverManager.Instance.IsActive);
        Assert.Empty(game.Errors);

        // Everything that is stored except for the time played, and the moves that the level allows.
        string State()
        {
            Preferences.Flush();
            var stored = JsonNode.Parse(File.ReadAllText(Path.Combine(game.Folder, "preferences.json")))!.AsObject()
                .Where(static kind => kind.Value is JsonObject)
                .SelectMany(static kind => kind.Value!.AsObject().Select(static value => $"{value.Key}: {value.Value}"))
                .Where(static line => !line.StartsWith("AEO_SKAN"));
            return $"{string.Join('\n', stored.Order())}\n{Root.Data!.GetLevelFromIndex(20)!.allowedMoves} moves";
        }
    }

    // ---- What developers play themselves ----

    [Fact]
    public void A_recorded_win_ends_at_once_and_leaves_a_row_with_the_tries_before()
    {
        using var services = new GlintmoorServices(new ServicesOptions { Folder = home });
        using var world =
            new World(new WorldOptions { Net = services.Net, Services = services.Settings, Arguments = ["Glintmoor", "--developer"] });
        world.Run(static () =>
        {
            var (board, level) = (BoardScene.Make(), new Level(TestGame.Calm(), 7));
            (board.IsRecorded, level.record.Grade) = (static () => PlayRecordHandler.IsAvailable, 3);
            board.Reset(level);
            PlayRecordHandler.Init();
            PlayRecordHandler.OnEndGame(level, GameEndReason.MOVE);
            PlayRecordManager.Instance.StartRecord("Glintmoor:today");
            foreach (var reason in new[] { GameEndReason.MOVE, GameEndReason.TIME_BOMB })
            {
                PlayRecordHandler.OnStartGame(7);
                World.Current.Tick(600);
                PlayRecordHandler.OnEndGame(level, reason);
            }
            PlayRecordHandler.OnStartGame(7);
            // Whole seconds look the same in every language.
            World.Current.Tick(240);
            board.Moves = 5;
            board.ExecuteBonusTime();
            Assert.Equal(GORV_GAMESTATE.OVER, board.State);
            PlayRecordHandler.OnEndGame(level, GameEndReason.WIN);
            PlayRecordManager.Instance.StopRecord();
            PlayRecordHandler.OnEndGame(level, GameEndReason.WIN);
            World.Current.Tick(10);
        });
        Assert.Equal([
            "LevelNum,PlayTime,RetryCount,StarCount,UsedMoveCount,RemainMoveCountWhenCleared,LeftMissionsWhenFailed",
            "7,4,2,3,5,25,JEWEL_0:999",
        ],
            File.ReadAllLines(Path.Combine(home, "services", "sheets", PlayRecordHandler.Document, "Glintmoor%3Atoday.csv")));
    }

    /// <summary>The rows for a game that has no row type of its own.</summary>
    [Fact]
    public void Rows_have_a_cell_below_each_title()
    {
        using var world = new World();
        world.Run(static () =>
        {
            var play = new Match3SolverResult
            {
                RepoId = "a",
                LevelIndex = 7,
                CustomEndResult = Match3GameEndReason.SHUFFLE_FAILED,
                LeftMissions = [("b", 1), ("c", 2)],
                MoveCoordinates = [(3, 4)],
                StarCount = 2,
            };
            Assert.Equal(
                ["a", "7", "1", "SHUFFLE_FAILED", "0", "0", "0", "b:1,c:2", "", "3:4", "0", "0", "2", "0"],
                play.GetValue().Where(static (_, i) => i != 1));
            Assert.Equal(new Match3SolverHeader().GetValue().Length, play.GetValue().Length);
            Assert.Equal(["7", "WIN", "2", "20", "15"], new SolverResult
            {
                LevelIndex = 7,
                EndResult = "WIN",
                RetryCount = 2,
                InitialMoveCount = 20,
                UsedMoveCount = 15,
            }.GetValue());
        });
    }

    sealed class Learner : MLAgentEnvironmentArgumentHandler
    {
        public override void Activate(Dictionary<string, string> arguments) { }
    }

    [Fact]
    public void Each_tool_knows_its_own_words()
    {
        var run = new PellorinSolverEnvironmentArgumentHandler(new SolverSheetHeader(), new SolverHandler(), 1);
        foreach (var (words, isRun, isLearner, isEditor) in new[]
        {
            ("rungroup levels", true, false, false),
            ("rungroup", false, false, false),
            ("mlagent levels", false, true, false),
            ("leveleditor", false, false, true),
        })
        {
            var arguments = words.Split(' ').ToDictionary(static w => w, static _ => "");
            Assert.Equal((isRun, isLearner, isEditor), (
                run.IsValidArgument(arguments),
                new Learner().IsValidArgument(arguments),
                new LevelEditorLaunch().IsValidArgument(arguments)));
        }
        foreach (var name in new[] { "..", "a/b", "a\\b", "", ".", "C:", " a", "a\n" })
            Assert.False(PellorinSolverEnvironmentArgumentHandler.IsPlainName(name));
        Assert.True(PellorinSolverEnvironmentArgumentHandler.IsPlainName("night-2 v1.5"));
    }
}

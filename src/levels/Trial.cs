using System.Collections.Concurrent;
using Glintmoor.Engine;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Toolkit;

namespace Glintmoor.Levels;

/// How one game of the automatic player ended.
public sealed record Outcome(bool IsWon, int Score, int MovesLeft, int Shuffles, int Cascades, string Trouble);

/// Plays levels by themselves, without a window, as often as it takes to know them.
public static class Trial
{
    const int LongestGame = 60 * 60 * 20;

    /// Each game has its own seed, so the same call gives the same answers.
    public static Outcome[] Play(byte[] board, int number, int plays)
    {
        var outcomes = new Outcome[plays];
        Parallel.ForEach(Partitioner.Create(0, plays, Math.Max(1, plays / (2 * System.Environment.ProcessorCount))), range =>
        {
            using var world = new World(new WorldOptions { Seed = (ulong)(range.Item1 + 1) });
            using (world.Enter())
            {
                var manager = BoardScene.Make();
                for (var i = range.Item1; i < range.Item2; i++) outcomes[i] = Play(manager, new Level(DataBuilder.Decode<Level.GameData>(board), number), i + 1);
            }
        });
        return outcomes;
    }

    /// The check looks at the board whenever it waits for a move.
    public static Outcome Play(GameManager manager, Level level, int seed, Func<GameManager, string>? check = null)
    {
        var (world, won, score, over, trouble) = (World.Current, false, 0, false, "");
        void End(bool isWin, int grade, int points) => (over, won, score) = (true, isWin, points);
        void Listen(LogLine line)
        {
            if (line.Kind >= LogKind.Error && trouble.Length == 0) trouble = $"{line.Text} {line.Stack}";
        }
        GorvRelay.OnGameOver += End;
        Log.Written += Listen;
        try
        {
            VoskTool.Seed = seed;
            (manager.isSolverMode, manager.SolverPlaysBonus, world.IsWatched) = (true, true, false);
            manager.Reset(level);
            manager.StartGame();
            for (var ticks = 0; !over; ticks++)
            {
                world.Tick();
                if (check != null && manager is { State: GORV_GAMESTATE.PLAY, IsStable: true, IsFinishDropAndMatch: true } && trouble.Length == 0) trouble = check(manager);
                if (ticks < LongestGame) continue;
                trouble = $"The game never ends: {manager.State}, {manager.Pump.State}, {string.Join(" ", manager.Boards.Where(b => !b.IsStable).Select(b => $"{b.PT}{b.State}"))}";
                break;
            }
        }
        finally
        {
            GorvRelay.OnGameOver -= End;
            Log.Written -= Listen;
        }
        return new(won, score, won ? manager.modMoves : 0, manager.useSolverShuffleCount, manager.cascadeHappenCount, trouble);
    }

    /// Lets somebody play a level's text with the mouse. After its end it begins anew, as the file then reads.
    public static void Show(string file)
    {
        const double pause = 2;
        var manager = BoardScene.Make();
        GorvRelay.OnGameOver += (isWin, grade, score) =>
        {
            Log.Info($"{(isWin ? "Won" : "Lost")}: {grade} stars, {score} points");
            TweenVerbs.Later(pause, Begin);
        };
        Begin();

        void Begin()
        {
            var text = LevelText.Read(file);
            foreach (var error in text.Errors) Log.Error(error);
            if (text.Errors.Count > 0) return;
            manager.Reset(new Level(text.Board));
            manager.StartGame();
        }
    }

    /// Plays random boards, each once, and returns what went wrong.
    public static string[] Soak(int boards)
    {
        const int together = 20;
        var troubles = new ConcurrentQueue<string>();
        Parallel.For(0, (boards + together - 1) / together, batch =>
        {
            using var world = new World(new WorldOptions { Seed = (ulong)batch + 1 });
            using var inside = world.Enter();
            var (manager, source) = (BoardScene.Make(), new RandomLevels((ulong)batch + 1));
            for (var i = 0; i < together; i++)
                if (Play(manager, new Level(source.Next()), i + 1, RestingBoard.Find).Trouble is { Length: > 0 } trouble) troubles.Enqueue($"Batch {batch}, board {i}: {trouble}");
        });
        return [.. troubles.Order(StringComparer.Ordinal)];
    }

    /// The score that a part of all wins stay below.
    static int ScoreAt(Outcome[] outcomes, double part)
    {
        var scores = outcomes.Where(o => o.IsWon).Select(o => o.Score).Order().ToArray();
        return scores.Length == 0 ? 0 : scores[(int)((scores.Length - 1) * part)];
    }

    /// Every win has the first star, half of them the second, and few the third.
    public static int[]? Stars(Outcome[] outcomes)
    {
        const int step = 100;
        int Round(double score) => (int)(score / step) * step;
        int[] stars = [Round(ScoreAt(outcomes, .1) * .4), Round(ScoreAt(outcomes, .5)), Round(ScoreAt(outcomes, .85))];
        return stars[0] > 0 && stars[0] < stars[1] && stars[1] < stars[2] ? stars : null;
    }

    public const string Heading = "level    won   left  shuffles  cascades   score of 10 %, 50 %, 85 %";

    /// One line of what a designer wants to know.
    public static string Describe(int number, Outcome[] outcomes)
    {
        var won = outcomes.Where(o => o.IsWon).ToArray();
        return $"{number,4} {100.0 * won.Length / outcomes.Length,6:F1} % {(won.Length == 0 ? 0 : won.Average(o => o.MovesLeft)),6:F1} {outcomes.Average(o => o.Shuffles),6:F2} {outcomes.Average(o => o.Cascades),9:F1}   "
            + $"{ScoreAt(outcomes, .1),7} {ScoreAt(outcomes, .5),7} {ScoreAt(outcomes, .85),7}   {outcomes.FirstOrDefault(o => o.Trouble.Length > 0)?.Trouble}";
    }
}

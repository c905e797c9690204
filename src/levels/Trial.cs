/*
 * Steps a world tick by tick until the game reports its end, and keeps the first error that the
 * log or the check brings up. Play works in the current world, so a caller has to enter one first,
 * as Soak does for each of its parallel batches. There RestingBoard.Find serves as the check.
 */
using System.Collections.Concurrent;
using Glintmoor.Engine;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Levels;

/// <summary>Lets the automatic player play single games, mostly on random boards.</summary>
public static class Trial
{
    /// <summary>
    /// In ticks: 72,000, which is twenty minutes at 60 a second.
    /// </summary>
    const int LongestGame = 60 * 60 * 20;

    /// <summary>Plays to the end and returns what went wrong. The check looks at the board whenever it waits for a move.</summary>
    public static string Play(GameManager manager, Level level, int seed, Func<GameManager, string>? check = null)
    {
        var (world, over, trouble) = (World.Current, false, "");
        void End(bool isWin, int grade, int points) => over = true;
        void Listen(LogLine line)
        {
            // Later errors are dropped, since they may just follow from the first.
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
                // After the first trouble the check is no longer called, but the game still runs
                // to its end.
                if (check != null
                        && manager is { State: GORV_GAMESTATE.PLAY, IsStable: true, IsFinishDropAndMatch: true }
                        && trouble.Length == 0)
                    trouble = check(manager);
                if (ticks < LongestGame) continue;
                var busy = manager.Boards.Where(static b => !b.IsStable).Select(static b => $"{b.PT}{b.State}");
                // This replaces any trouble found before.
                trouble = $"The game never ends: {manager.State}, {manager.Pump.State}, {string.Join(" ", busy)}";
                break;
            }
        }
        finally
        {
            // Runs after an exception too, so that no handler of this game hears the next one.
            GorvRelay.OnGameOver -= End;
            Log.Written -= Listen;
        }
        return trouble;
    }

    /// <summary>Plays random boards, each once, and returns what went wrong.</summary>
    public static string[] Soak(int boards)
    {
        const int together = 20;
        var troubles = new ConcurrentQueue<string>();
        // Rounds up to whole batches: 45 boards become 3 batches, or 60 boards.
        Parallel.For(0, (boards + together - 1) / together, batch =>
        {
            using var world = new World(new WorldOptions { Seed = (ulong)batch + 1 });
            using var inside = world.Enter();
            // The boards of a batch share one manager and one source, so repeating board 7 means
            // drawing the ones before it first.
            var (manager, source) = (BoardScene.Make(), new RandomLevels((ulong)batch + 1));
            for (var i = 0; i < together; i++)
                if (Play(manager, new Level(source.Next()), i + 1, RestingBoard.Find) is { Length: > 0 } trouble)
                    troubles.Enqueue($"Batch {batch}, board {i}: {trouble}");
        });
        // Batches finish in any order; sorting makes the result repeatable, though by text, with
        // batch 10 before batch 2.
        return [.. troubles.Order(StringComparer.Ordinal)];
    }
}

using System.Diagnostics;
using Glintmoor.Engine;
using Glintmoor.Engine.Art;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Shell;
using Glintmoor.Levels;
using Glintmoor.Window;

namespace Glintmoor.Bench;

/// <summary>Measures what the board costs: the automatic player's moves, and frames in which jewels fall and burst.</summary>
static class BoardBench
{
    const int MovesOfAGame = 30;

    /// <summary>Counts the moves that the automatic player makes in a second, without a window, with each world on a thread of its own.</summary>
    public static void Moves(int worlds)
    {
        const double seconds = 2;
        long moves = 0;
        var start = Stopwatch.GetTimestamp();
        var threads = Enumerable.Range(1, worlds).Select(seed => new Thread(() =>
        {
            using var world = new World(new WorldOptions { Seed = (ulong)seed });
            using var inside = world.Enter();
            var manager = BoardScene.Make();
            for (var game = 1; Stopwatch.GetElapsedTime(start).TotalSeconds < seconds; game++)
            {
                Trial.Play(manager, new Level(BoardText.Plain()), game);
                Interlocked.Add(ref moves, MovesOfAGame);
            }
        })).ToList();
        threads.ForEach(t => t.Start());
        threads.ForEach(t => t.Join());
        Console.WriteLine(
            $"{$"moves a second of the automatic player in {worlds} world{(worlds > 1 ? "s" : "")}",-52}"
                + $"{moves / Stopwatch.GetElapsedTime(start).TotalSeconds,10:N0}");
    }

    /// <summary>Measures how long a level takes to set up, and then the frames in which its jewels fall and burst.</summary>
    public static void Cascades(Studio studio)
    {
        using var world = new World();
        using var inside = world.Enter();
        Startup.Prepare();
        var board = BoardScene.Make();
        board.Reset(new Level(BoardText.Plain()));
        var start = Stopwatch.GetTimestamp();
        board.Reset(new Level(BoardText.Plain()));
        Program.Print("setting up a level", Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        board.StartGame();
        studio.Photograph(world);
        var (list, art) = (new DrawList(), studio.ArtAt(1));
        var (ticks, bytes, times) = (0, 0L, new List<double>());
        for (var i = 0; i < 5000 && board.State == GORV_GAMESTATE.PLAY; i++)
        {
            if (board.CanMove && board.IsStable && board.IsAllBoardStable) board.solver.Solve();
            var before = GC.GetAllocatedBytesForCurrentThread();
            start = Stopwatch.GetTimestamp();
            world.Tick();
            list.Build(world, art, 1);
            if (i < 1500) continue;
            ticks++;
            bytes += GC.GetAllocatedBytesForCurrentThread() - before;
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        times.Sort();
        Program.Print("a frame of a cascade", times[times.Count / 2], bytes / ticks);
        Program.Print("the slowest of a hundred of them", times[times.Count * 99 / 100]);
    }

    /// <summary>A rainbow and a bomb: the most that can burst at once.</summary>
    public static void GreatestBlow(Studio studio)
    {
        using var world = new World();
        using var inside = world.Enter();
        Startup.Prepare();
        var board = BoardScene.Make();
        var (list, art) = (new DrawList(), studio.ArtAt(1));
        var most = 0;
        List<double> times = [];
        for (var game = 0; game < 3; game++)
        {
            board.Reset(new Level(BoardText.Plain()));
            board.StartGame();
            while (!board.IsPlayersTurn) world.Tick();
            board[3, 4]!.ResetPiece(board.GetPieceType<SpecialFive>(), 0);
            board[4, 4]!.ResetPiece(board.GetPieceType<BombPiece>(), 0);
            while (!board.IsPlayersTurn) world.Tick();
            board.DragFromHere(new(3, 4), new(4, 4));
            (most, times) = (0, []);
            for (var i = 0; i < 240; i++)
            {
                var start = Stopwatch.GetTimestamp();
                world.Tick();
                list.Build(world, art, 1);
                times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                most = Math.Max(most, list.VertexCount);
            }
        }
        Program.Print($"the slowest frame of the greatest blow ({most} vertices)", times.Max());
    }

    public static void Events()
    {
        const int count = 2000;
        using var world = new World();
        using var inside = world.Enter();
        Startup.Prepare();
        for (var i = 0; i < count; i++) AnalyticsHelper.LogEvent("bench", "a text", i, 1.5);
        var before = GC.GetAllocatedBytesForCurrentThread();
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < count; i++) AnalyticsHelper.LogEvent("bench", "a text", i, 1.5);
        Program.Print(
            "reporting an event",
            Stopwatch.GetElapsedTime(start).TotalMilliseconds / count,
            (GC.GetAllocatedBytesForCurrentThread() - before) / count);
    }
}

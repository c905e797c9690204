using System.Diagnostics;
using Glintmoor.Engine;
using Glintmoor.Engine.Art;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Leagues.Leaderboard;
using Glintmoor.Game.Shell;
using Glintmoor.Services;
using Glintmoor.Window;

namespace Glintmoor.Bench;

/// <summary>Measures the leaderboards from the click on their tab until the first one is shown, then while it's scrolled from end to end.</summary>
static class RankBench
{
    const double Frame = 1000.0 / Clock.TicksPerSecond;
    const int CalmDown = 3;

    public static void Run()
    {
        using var game = new WholeGame { Cleared = 20, IsOnline = true, HasServicesAtHome = true, Time = new MachineTime() }.Open();
        var world = game.World;
        // The pictures come in the background, as in the window.
        var (list, art) = (new DrawList(), new ArtStore(1));
        art.Prepare();
        while (!art.Collect()) Thread.Sleep(5);
        for (var i = 0; i < CalmDown * Clock.TicksPerSecond; i++) Next();
        game.Rest();

        game.Press("Ranks");
        var (click, slowest) = (Stopwatch.GetTimestamp(), 0.0);
        while (Shown() is not { Content.Size.Y: > 1000 }) slowest = Math.Max(slowest, Next());
        slowest = Math.Max(slowest, Next());
        Program.Print("the first board stands after the click", Stopwatch.GetElapsedTime(click).TotalMilliseconds);
        Program.Print("    the slowest frame meanwhile", slowest);

        for (var i = 0; i < 120; i++) Next();
        for (var round = 0; round < 2; round++)
        {
            var (table, times, bytes, collected) = (Shown()!, new List<double>(), 0L, GC.CollectionCount(0));
            for (var y = 0f; y < table.MaxOffset.Y; y += 150)
            {
                var before = GC.GetAllocatedBytesForCurrentThread();
                table.Offset = new(0, y);
                times.Add(Draw());
                bytes += GC.GetAllocatedBytesForCurrentThread() - before;
            }
            Program.Print(
                $"{(round == 0 ? "first" : "then")}: the slowest frame of {times.Count} through all rows; {GC.CollectionCount(0) - collected} collections",
                times.Max(), bytes / times.Count);
        }

        TableView? Shown()
        {
            var board = world.Root.GetAllInChildren<LeaderboardRoot>().FirstOrDefault();
            return board?.Object.GetAllInChildren<TableView>().FirstOrDefault(static t => t.IsActive);
        }

        double Draw()
        {
            var start = Stopwatch.GetTimestamp();
            world.Tick();
            art.Collect();
            list.Build(world, art, 1);
            return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        // Draws a frame, and waits until a display would show the next one. Returns how long the frame took.
        double Next()
        {
            var took = Draw();
            if (took < Frame) Thread.Sleep(TimeSpan.FromMilliseconds(Frame - took));
            return took;
        }
    }
}

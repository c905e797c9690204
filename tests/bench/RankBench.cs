using System.Diagnostics;
using Glintmoor.Engine;
using Glintmoor.Engine.Art;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Leagues.Leaderboard;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Toolkit;
using Glintmoor.Services;
using Glintmoor.Window;

namespace Glintmoor.Bench;

/// The board of the world: from the click until it stands, and scrolled from end to end.
static class RankBench
{
    const int Visits = 12;

    public static void Run(Studio studio)
    {
        using var services = new GlintmoorServices(new ServicesOptions());
        using var world = new World(new WorldOptions { Net = services.Net, Services = services.Settings });
        using var inside = world.Enter();
        Startup.Prepare();
        world.Tick(60);
        var root = new LeaderboardRoot();
        var page = root.Tree();
        world.Add(new Canvas { Children = [page] });
        root.Init();
        var (list, art, opened) = (new DrawList(), studio.ArtAt(1), new List<double>());
        TableView Shown() => page.GetAllInChildren<TableView>().First(static t => t.IsActive);
        for (var i = 0; i < Visits; i++)
        {
            Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor.TalmorHelper.ReserveUpdateAllCaches();
            var start = Stopwatch.GetTimestamp();
            root.ChangeLeaderboard(Group.Players, i % 2 == 0 ? SubGroup.Global : SubGroup.Local);
            while (Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor.TalmorHelper.IsWillUpdatePlayersCache || Shown().Content.Size.Y < 1000) world.Tick();
            world.Tick();
            list.Build(world, art, 1);
            opened.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            if (i == 0) Program.Print("the first board stands after", opened[0]);
        }
        opened.Sort();
        Program.Print("later ones stand after", opened[Visits / 2]);
        root.ChangeLeaderboard(Group.Players, SubGroup.Global);
        world.Tick(60);
        for (var round = 0; round < 2; round++)
        {
            var (table, times, bytes, collected) = (Shown(), new List<double>(), 0L, GC.CollectionCount(0));
            for (var y = 0f; y < table.MaxOffset.Y; y += 150)
            {
                var (before, start) = (GC.GetAllocatedBytesForCurrentThread(), Stopwatch.GetTimestamp());
                table.Offset = new(0, y);
                world.Tick();
                list.Build(world, art, 1);
                times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                bytes += GC.GetAllocatedBytesForCurrentThread() - before;
            }
            Program.Print($"the slowest frame of {times.Count} through all rows; {GC.CollectionCount(0) - collected} collections", times.Max(), bytes / times.Count);
        }
    }
}

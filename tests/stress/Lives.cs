using System.Collections.Concurrent;
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Levels;
using Glintmoor.Services;

namespace Glintmoor.Stress;

/// Impatient players spend an hour in the game, some from the first start on, others further along the road, each on another day of the
/// year. Their save lies on a disk, services answer, every second player's two seconds late, and whoever closes the game comes back.
static class Lives
{
    const int Hour = 3600 * Clock.TicksPerSecond, LongestSitting = Hour / 3;
    static readonly int[] cleared = [0, 9, 24, 61, 130, 330];

    public static Outcome Run(int count, int atOnce)
    {
        var (problems, screens) = (new ConcurrentBag<string>(), new ConcurrentDictionary<string, bool>());
        var (starts, levels) = (0, 0);
        Parallel.For(0, count, new ParallelOptions { MaxDegreeOfParallelism = atOnce }, number =>
        {
            var folder = Directory.CreateTempSubdirectory("glintmoor-life").FullName;
            var day = new DateTime(2027, 1, 1, 20, 30, 0).AddHours(number * 293);
            for (var (lived, trouble) = (0, (string?)null); lived < Hour && trouble == null; Interlocked.Increment(ref starts))
            {
                World world = null!;
                using var services = new GlintmoorServices(new ServicesOptions { Folder = folder, Now = () => world.Clock.Now });
                if (number % 2 == 1) services.Faults.Next(Fault.Late, times: int.MaxValue, seconds: 2);
                var now = day.AddSeconds(lived / Clock.TicksPerSecond).ToString("s", CultureInfo.InvariantCulture);
                world = new World(new WorldOptions
                {
                    Seed = (ulong)(number + lived), DataFolder = folder, Net = services.Net, Services = services.Settings,
                    Arguments = ["Glintmoor", $"--date={now}", lived == 0 ? $"--cleared={cleared[number % cleared.Length]}" : ""],
                });
                using var player = new ImpatientPlayer(number + lived, world, asksForTerms: true);
                (var ticks, trouble) = player.Live(Math.Min(Hour - lived, LongestSitting));
                lived += ticks;
                Interlocked.Add(ref levels, player.Levels);
                foreach (var screen in player.Screens) screens[screen] = true;
                if (trouble != null) problems.Add($"player {number}, second {lived / Clock.TicksPerSecond}: {trouble}");
            }
            Directory.Delete(folder, true);
        });
        return new(
            $"{count} players, an hour each: {starts} starts, {levels} levels, {screens.Count} screens; {problems.Count} problems",
            [.. problems]);
    }
}

using System.Collections.Concurrent;
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Services;

namespace Glintmoor.Stress;

/// <summary>
/// Players spend an hour in the game, some from the first start on, others further along the road, each on another day of the year and with
/// a save on a disk. A third of them has no services, and another third slow ones. A player who closes the game opens it again.
/// </summary>
static class Lives
{
    const int Hour = 3600 * Clock.TicksPerSecond, LongestSitting = Hour / 3, Slowest = 10;
    static readonly int[] cleared = [0, 15, 25, 61, 300, 9999, 4, 10];

    /// <summary>Runs `count` players, beginning with number `first`. The same number is always the same player.</summary>
    public static Outcome Run(int first, int count, int atOnce)
    {
        var (problems, screens) = (new ConcurrentBag<string>(), new ConcurrentDictionary<string, bool>());
        var (starts, levels) = (0, 0);
        Parallel.For(first, first + count, new ParallelOptions { MaxDegreeOfParallelism = atOnce }, number =>
        {
            var folder = Directory.CreateTempSubdirectory("glintmoor-life").FullName;
            var day = new DateTime(2027, 1, 1, 20, 30, 0).AddHours(number * 293);
            var slowness = number % 3 == 2 ? 1 + number % Slowest : 0;
            for (var (lived, trouble) = (0, (string?)null); lived < Hour && trouble == null; Interlocked.Increment(ref starts))
            {
                World world = null!;
                using var services = new GlintmoorServices(new ServicesOptions { Folder = folder, Now = () => world.Clock.Now });
                if (slowness > 0) services.Faults.Next(Fault.Late, times: int.MaxValue, seconds: slowness);
                var now = day.AddSeconds(lived / Clock.TicksPerSecond).ToString("s", CultureInfo.InvariantCulture);
                world = new World(new WorldOptions
                {
                    Seed = (ulong)(number + lived), DataFolder = folder,
                    Net = number % 3 > 0 ? services.Net : null, Services = number % 3 > 0 ? services.Settings : WorldOptions.Nobody,
                    Arguments = ["Glintmoor", $"--date={now}", lived == 0 ? $"--cleared={cleared[number / 3 % cleared.Length]}" : ""],
                });
                using var player = new Hand(number + lived, world, slowness);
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

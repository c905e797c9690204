using System.Collections.Concurrent;
using System.Diagnostics;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Shell;
using Glintmoor.Services;

namespace Glintmoor.Stress;

/// Kills real games just when the save of a player's account is written over the beginning that he had made meanwhile.
/// Afterwards one of the two must be there, whole.
public static class Choices
{
    static readonly TimeSpan longestStart = TimeSpan.FromSeconds(120);

    public static Outcome Run(int count, int atOnce)
    {
        var problems = new ConcurrentBag<string>();
        var home = Directory.CreateTempSubdirectory("glintmoor-choices").FullName;
        var (keys, known) = MakeAccount(home);
        var taken = 0;
        Parallel.For(0, count, new ParallelOptions { MaxDegreeOfParallelism = atOnce }, number =>
        {
            var folder = Directory.CreateTempSubdirectory("glintmoor-choice").FullName;
            Copy(home, folder);
            if (!Kill(folder, number)) problems.Add($"choice {number}: nobody asks");
            var found = Progress.On(folder, keys);
            if (found.Text == known.Text) Interlocked.Increment(ref taken);
            else if (found.Levels.Length > 0 || found.Text.Contains("1234"))
                problems.Add($"choice {number}: a part of something: {found.Text}");
            Directory.Delete(folder, true);
        });
        Directory.Delete(home, true);
        return new($"{count} kills, after {taken} of them the account's save was there, {problems.Count} problems", [.. problems]);
    }

    /// Thirty levels with their account, of which only the account is left.
    static (string[] LevelKeys, Progress Known) MakeAccount(string folder)
    {
        using var services = new GlintmoorServices(new ServicesOptions { Folder = folder });
        using var world = new World(new WorldOptions { DataFolder = folder, Net = services.Net, Services = services.Settings });
        world.Run(static () =>
        {
            Startup.Prepare();
            Startup.Begin();
        });
        while (!world.Run(static () => FennickHelper.IsSyncInitialized)) Tick(world);
        var keys = world.Run(static () => Progress.LevelKeys);
        world.Run(static () =>
        {
            DataManager.FixMissingClearedLevels(30);
            Wallet.Gain("coin", 1234 - Wallet.GetItemCount("coin"));
        });
        Tick(world);
        var known = world.Run(() =>
        {
            Preferences.Together(static () => { });
            return Progress.Now(keys);
        });
        Tick(world);
        world.Run(static () => ApplicationEvents.Current.Quit());
        world.Dispose();
        foreach (var file in Directory.GetFiles(folder, "preferences.json*")) File.Delete(file);
        return (keys, known);
    }

    static void Tick(World world)
    {
        world.Tick(30);
        Thread.Sleep(5);
    }

    internal static void Copy(string from, string to)
    {
        foreach (var folder in Directory.GetDirectories(from, "*", SearchOption.AllDirectories))
            Directory.CreateDirectory(to + folder[from.Length..]);
        foreach (var file in Directory.GetFiles(from, "*", SearchOption.AllDirectories)) File.Copy(file, to + file[from.Length..]);
    }

    static bool Kill(string folder, int number)
    {
        using var chosen = new ManualResetEventSlim();
        using var game = Process.Start(new ProcessStartInfo("dotnet",
            [typeof(Choices).Assembly.Location, "choose", folder]) { RedirectStandardOutput = true })!;
        game.OutputDataReceived += (_, line) => { if (line.Data?.StartsWith("chosen") == true) chosen.Set(); };
        game.BeginOutputReadLine();
        var isAsked = chosen.Wait(longestStart);
        Thread.Sleep(new Random(number).Next(80));
        game.Kill();
        game.WaitForExit();
        return isAsked;
    }
}

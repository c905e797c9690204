using System.Collections.Concurrent;
using System.Diagnostics;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Shell;
using Glintmoor.Services;

namespace Glintmoor.Stress;

/// A boat race is over, and its prize waits. Real games are killed just when they claim it, in others the service's answer gets lost.
/// However it went: the next game has the prize exactly once.
public static class Claims
{
    static readonly TimeSpan longestStart = TimeSpan.FromSeconds(120);

    public static Outcome Run(int count, int atOnce)
    {
        var problems = new ConcurrentBag<string>();
        var home = Directory.CreateTempSubdirectory("glintmoor-claims").FullName;
        var coins = FinishRace(home);
        var given = 0;
        Parallel.For(0, count * 2, new ParallelOptions { MaxDegreeOfParallelism = atOnce }, number =>
        {
            var folder = Directory.CreateTempSubdirectory("glintmoor-claim").FullName;
            Choices.Copy(home, folder);
            if (number % 2 == 0 && !Kill(folder, number)) problems.Add($"claim {number}: the game doesn't get there");
            else if (number % 2 == 1) Claim(folder, (Fault)(number / 2 % 4));
            var (waited, found) = Claim(folder);
            if (!waited) Interlocked.Increment(ref given);
            if (found != coins + 60) problems.Add($"claim {number}: {found - coins} coins");
            Directory.Delete(folder, true);
        });
        Directory.Delete(home, true);
        return new($"{count} kills and {count} lost answers, after {given} of them the prize had been given, {problems.Count} problems", [.. problems]);
    }

    static T Play<T>(string folder, Func<GlintmoorServices, World, T> play)
    {
        using var services = new GlintmoorServices(new ServicesOptions { Folder = folder });
        using var world = new World(new WorldOptions { DataFolder = folder, Net = services.Net, Services = services.Settings });
        world.Run(static () =>
        {
            Startup.Prepare();
            Startup.Begin();
        });
        while (!world.Run(static () => FennickHelper.IsSyncInitialized)) Tick(world);
        var result = play(services, world);
        world.Run(static () => ApplicationEvents.Current.Quit());
        return result;
    }

    static void Tick(World world)
    {
        world.Tick(30);
        Thread.Sleep(2);
    }

    static T Await<T>(World world, Func<Task<T>> ask)
    {
        var asked = world.Run(ask);
        while (!asked.IsCompleted) Tick(world);
        return asked.Result;
    }

    static int FinishRace(string folder) => Play(folder, static (_, world) =>
    {
        world.Run(static () => DataManager.FixMissingClearedLevels(30));
        Await(world, static () => KeldorRaceHelper.JoinAsync());
        for (var i = 0; i < 15; i++) Await(world, static () => KeldorRaceHelper.SubmitAsync());
        return world.Run(static () => Wallet.GetItemCount(Goods.Coin));
    });

    /// Whether the prize was still waiting, and how many coins there are in the end.
    static (bool, int) Claim(string folder, Fault? fault = null) => Play(folder, (services, world) =>
    {
        var data = Await(world, static () => KeldorRaceHelper.GetKeldorRaceDataAsync(true));
        if (fault is { } kind) services.Faults.Next(kind, "/keldor/Confirm");
        if (data.HasReward) Await(world, () => KeldorRaceHelper.ClaimAsync(data));
        return (data.HasReward, world.Run(static () => Wallet.GetItemCount(Goods.Coin)));
    });

    static bool Kill(string folder, int number)
    {
        using var claiming = new ManualResetEventSlim();
        using var game = Process.Start(new ProcessStartInfo("dotnet", [typeof(Claims).Assembly.Location, "claim", folder]) { RedirectStandardOutput = true })!;
        game.OutputDataReceived += (_, line) => { if (line.Data?.StartsWith("claiming") == true) claiming.Set(); };
        game.BeginOutputReadLine();
        var isThere = claiming.Wait(longestStart);
        Thread.Sleep(new Random(number).Next(60));
        game.Kill();
        game.WaitForExit();
        return isThere;
    }
}

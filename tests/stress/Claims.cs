using System.Collections.Concurrent;
using System.Diagnostics;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Competition.Races.Star;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Teams.Events.Chest;
using Glintmoor.Game.Teams.Service.Screens;
using Glintmoor.Services;
using Glintmoor.Services.Stars;
using TeamDBController = Glintmoor.Game.Teams.Service.TeamDBController;

namespace Glintmoor.Stress;

/// Boat race, star race and team chest are over, and four prizes wait. Real games are killed just when they claim them, in others the
/// services' answers get lost. However it went: the next game has each prize exactly once.
public static class Claims
{
    static readonly TimeSpan longestStart = TimeSpan.FromSeconds(120);

    static VantleChestManager chest => VantleChestManager.Instance;

    public static Outcome Run(int count, int atOnce)
    {
        var problems = new ConcurrentBag<string>();
        var home = Directory.CreateTempSubdirectory("glintmoor-claims").FullName;
        Prepare(home);
        var trial = Copy(home);
        var (open, expected) = Finish(trial);
        Directory.Delete(trial, true);
        if (open != Prizes) return new("", [$"{open} prizes wait, not {Prizes}"]);
        var given = new int[Prizes + 1];
        Parallel.For(0, count * 2, new ParallelOptions { MaxDegreeOfParallelism = atOnce }, number =>
        {
            var folder = Copy(home);
            if (number % 2 == 0 && !Kill(folder, number)) problems.Add($"claim {number}: the game doesn't get there");
            else if (number % 2 == 1) Play(folder, static (_, world) => Claim(world), number);
            var (waited, found) = Finish(folder);
            Interlocked.Increment(ref given[Math.Clamp(Prizes - waited, 0, Prizes)]);
            if (found != expected) problems.Add($"claim {number}: {found} instead of {expected}");
            Directory.Delete(folder, true);
        });
        Directory.Delete(home, true);
        return new(
            $"{count} kills and {count} games with lost answers; so many had none, one … all four of their prizes by then: {string.Join(' ', given)}; {problems.Count} problems",
            [.. problems]);
    }

    const int Prizes = 4;

    static string Copy(string home)
    {
        var folder = Directory.CreateTempSubdirectory("glintmoor-claim").FullName;
        Choices.Copy(home, folder);
        return folder;
    }

    /// The services do what they're asked, and every third answer is never heard.
    sealed class Thief(HttpMessageHandler way, int seed) : DelegatingHandler(way)
    {
        readonly Random chance = new(seed);
        public bool IsAwake { get; set; }

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken token)
        {
            var answer = await base.SendAsync(request, token);
            lock (chance)
                if (IsAwake && chance.Next(3) == 0) throw new HttpRequestException("Nobody answers");
            return answer;
        }
    }

    static T Play<T>(string folder, Func<GlintmoorServices, World, T> play, int? thief = null, Func<DateTimeOffset>? now = null)
    {
        now ??= static () => DateTimeOffset.UtcNow;
        using var services = new GlintmoorServices(new ServicesOptions { Folder = folder, Now = now });
        var net = new Thief(services.Net, thief ?? 0);
        using var world = new World(new WorldOptions { DataFolder = folder, Net = net, Services = services.Settings });
        world.Run(() =>
        {
            world.Clock.Shift = now() - world.Clock.Now;
            Startup.Prepare();
            Startup.Begin();
        });
        while (!world.Run(static () => FennickHelper.IsSyncInitialized
            && (TeamDBController.Instance.IsKnown || VantleCustom.ClearedLevels == 0)))
            Tick(world);
        if (thief != null)
        {
            Await(world, Look);
            net.IsAwake = true;
        }
        var result = play(services, world);
        net.IsAwake = false;
        world.Run(static () => ApplicationEvents.Current.Quit());
        return result;
    }

    static void Tick(World world)
    {
        world.Tick(4);
        Thread.Sleep(2);
    }

    static T Await<T>(World world, Func<Task<T>> ask)
    {
        var asked = world.Run(ask);
        while (!asked.IsCompleted) Tick(world);
        return asked.Result;
    }

    /// Shortly before the end of the last star race, so that it's over now.
    static void Prepare(string folder)
    {
        var past = new Rush(Rush.At(DateTimeOffset.UtcNow).Number - 1).End.AddHours(-3) - DateTimeOffset.UtcNow;
        Play(folder, static (_, world) =>
        {
            world.Run(static () => DataManager.FixMissingClearedLevels(30));
            return true;
        }, now: Then);
        Play(folder, static (_, world) =>
        {
            Await(world, static () => KeldorRaceHelper.JoinAsync());
            for (var i = 0; i < 15; i++) Await(world, static () => KeldorRaceHelper.SubmitAsync());
            for (var i = 0; i < 60; i++)
                Await(world, static () => CommonAPI.RequestClearStage(UserIdManager.Instance.GetCurrentUserId()!, 30, 31, 3));
            Await(world, static () => TeamDBController.Instance.ChangeNameAsync("Robin"));
            Await(world, static () => TeamDBController.Instance.CreateMyTeamAsync("Night Owls", "", 3, 0, true));
            Await(world, static () => chest.RefreshAsync());
                for (var top = world.Run(static () => chest.Progress.LargestGoalCount()); top > 0; top -= 900)
                Await(world, () => QarnVantlechestServerConnector.UpdatePointAsync(TorvaneHelper.SessionKey,
                    new(chest.State.EventId, TeamDBController.Instance.MyData.TeamId, Math.Min(top, 900))));
            return true;
        }, now: Then);

        DateTimeOffset Then() => DateTimeOffset.UtcNow + past;
    }

    /// Asks how everything stands. Tells how many prizes wait.
    public static async Task<int> Look()
    {
        await KeldorRaceHelper.GetKeldorRaceDataAsync(true);
        await StarRace.ReadyAsync(true, true, false);
        await chest.RefreshAsync();
        return (KeldorRaceHelper.HasReward() ? 1 : 0)
            + (StarRace.IsRewardable ? 1 : 0)
            + (chest.IsKnown && chest.Progress.PublicRewards![0].CanClaim ? 1 : 0)
            + (chest.IsPlaceRewardable ? 1 : 0);
    }

    public static async Task<bool> ClaimAll()
    {
        await Task.WhenAll(
            KeldorRaceHelper.ClaimAsync(KeldorRaceHelper.KeldorRaceData!), StarRace.ClaimAsync(), chest.ClaimBoxAsync(0),
            chest.ClaimPlaceAsync());
        return true;
    }

    static bool Claim(World world) => Await(world, ClaimAll);

    /// How many prizes were still waiting, and what he has in the end. One claim of the chest goes on after the other.
    static (int, string) Finish(string folder) => Play(folder, static (_, world) =>
    {
        var waited = Await(world, Look);
        for (var i = 0; i < 4 && Await(world, Look) > 0; i++) Claim(world);
        return (waited, world.Run(static () => string.Join(' ', Goods.All.Select(static g => $"{g.Id}:{Wallet.GetItemCount(g.Id)}"))));
    });

    static bool Kill(string folder, int number)
    {
        using var claiming = new ManualResetEventSlim();
        using var game = Process.Start(new ProcessStartInfo("dotnet",
            [typeof(Claims).Assembly.Location, "claim", folder]) { RedirectStandardOutput = true })!;
        game.OutputDataReceived += (_, line) => { if (line.Data?.StartsWith("claiming") == true) claiming.Set(); };
        game.BeginOutputReadLine();
        var isThere = claiming.Wait(longestStart);
        Thread.Sleep(new Random(number).Next(120));
        game.Kill();
        game.WaitForExit();
        return isThere;
    }
}

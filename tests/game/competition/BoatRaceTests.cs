using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Tests.Events.Daily;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Competition;

/// The boat race between the game and its service.
public sealed class BoatRaceTests : DailyGame
{
    World? latest;

    GlintmoorServices Serve(string folder) =>
        new(new ServicesOptions { Folder = Path.Combine(Home, folder), Now = () => latest!.Clock.Now, Key = "0123456789abcdef" });

    World Start(GlintmoorServices services, string folder = "player", Action? each = null)
    {
        // The services ask for the time as soon as the game begins.
        latest = new World();
        var world = latest = Open(folder, net: each == null ? services.Net : new Spy(services.Net, each), services: services.Settings);
        Until(world, static () => TorvaneHelper.IsReady);
        return world;
    }

    static T Await<T>(World world, Func<Task<T>> ask)
    {
        var asked = world.Run(ask);
        Until(world, () => asked.IsCompleted);
        return asked.Result;
    }

    /// Looks up before and after each call.
    sealed class Spy(HttpMessageHandler inner, Action look) : HttpMessageHandler
    {
        readonly HttpMessageInvoker way = new(inner, false);

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            look();
            var reply = await way.SendAsync(request, cancellation).ConfigureAwait(false);
            look();
            return reply;
        }
    }

    static KeldorRaceItemData Mine(World world, KeldorRaceData data) => world.Run(() => data.Mine!);

    static KeldorRaceData Look(World world) => Await(world, static () => KeldorRaceHelper.GetKeldorRaceDataAsync(true));

    /// He has joined, and won so often since.
    void Race(World world, int wins)
    {
        world.Run(static () => Clear(30));
        Assert.Equal(JoinResultType.Success, Await(world, static () => KeldorRaceHelper.JoinAsync()));
        for (var i = 0; i < wins; i++) Await(world, static () => KeldorRaceHelper.SubmitAsync());
    }

    [Fact]
    public void One_race_follows_another()
    {
        using var services = Serve("services");
        using var world = Start(services);
        Assert.Equal(LeaderBoardState.NotJoined, Look(world).State);
        Race(world, 3);
        var running = Look(world);
        Assert.Equal(
            (LeaderBoardState.Progressing, 3, 1, 5),
            (running.State, Mine(world, running).Score, Mine(world, running).LaneNumber, running.LeaderboardData!.itemDatas.Count));
        for (var i = 0; i < 13; i++) Await(world, static () => KeldorRaceHelper.SubmitAsync());
        // Whoever starts the next race before the service has said what he won loses nothing.
        services.Faults.Next(Fault.Refused, "/keldor/ReceiveReward");
        Assert.False(Look(world).HasReward);
        Assert.Equal(JoinResultType.AlreadyJoined, Await(world, static () => KeldorRaceHelper.JoinAsync()));
        var over = Look(world);
        Assert.Equal(
            (LeaderBoardState.Finished, 15, 1, true),
            (over.State, Mine(world, over).Score, Mine(world, over).Rank, over.HasReward));
        var before = world.Run(() => Wallet.GetItemCount("coin"));
        Assert.True(Await(world, () => KeldorRaceHelper.ClaimAsync(over)));
        Assert.False(Await(world, () => KeldorRaceHelper.ClaimAsync(over)));
        Assert.Equal(before + 60, world.Run(() => Wallet.GetItemCount("coin")));
        Assert.Equal(LeaderBoardState.NotJoined, Look(world).State);
        Race(world, 1);
        Assert.Equal(1, Mine(world, Look(world)).Score);
        Assert.Empty(Errors);
    }

    /// Nobody looked at the race in between.
    [Fact]
    public void The_last_win_tells_of_the_chest_by_itself()
    {
        using var services = Serve("services");
        using var world = Start(services);
        Race(world, 15);
        Until(world, static () => KeldorRaceHelper.HasReward());
    }

    [Fact]
    public void A_name_that_comes_after_the_start_is_on_the_boat_at_once()
    {
        using var services = Serve("services");
        using var world = Start(services);
        Race(world, 0);
        var running = Look(world);
        world.Run(static () => Game.Teams.Service.TeamDBController.Instance.GetVantle().MyUserName = "Robin");
        Assert.Equal("Robin", world.Run(() => running.Mine!.Name));
    }

    /// He left his chest before the answer, and has opened it again.
    [Fact]
    public void Whoever_claims_twice_hears_of_his_prize_both_times()
    {
        using var services = Serve("services");
        using var world = Start(services);
        Race(world, 15);
        var (over, before) = (Look(world), world.Run(static () => Wallet.GetItemCount("coin")));
        services.Faults.Next(Fault.Late, "/keldor/Confirm", seconds: 2);
        var first = world.Run(() => KeldorRaceHelper.ClaimAsync(over));
        Assert.True(Await(world, () => KeldorRaceHelper.ClaimAsync(over)));
        Assert.True(Await(world, () => first));
        Assert.Equal(before + 60, world.Run(static () => Wallet.GetItemCount("coin")));
    }

    /// It was on its way while he opened his chest by himself.
    [Fact]
    public void A_late_greeting_leads_to_the_next_race()
    {
        using var services = Serve("services");
        using var world = Start(services);
        Race(world, 15);
        var over = Look(world);
        Assert.True(Await(world, () => KeldorRaceHelper.ClaimAsync(over)));
        Assert.Equal(LeaderBoardState.NotJoined, Look(world).State);
        world.Run(() => { _ = KeldorRaceEnterPopup.Ask(over); });
        Press(world, "RaceStart");
        world.Tick(60);
        Press(world, "RaceStart");
        Until(world, static () => PopupManager.CurrentPopup is KeldorRaceProgressPopup
            && KeldorRaceHelper.KeldorRaceData!.State == LeaderBoardState.Progressing);
        Assert.Empty(Errors);
    }

    /// Whoever was in the middle of a race as its season ended starts the next one at once.
    [Fact]
    public void A_game_left_open_for_weeks_finds_the_present_season()
    {
        using var services = Serve("services");
        using var world = Start(services);
        Race(world, 3);
        var first = Look(world).RankingDocument!;
        Later(world, TimeSpan.FromDays(15));
        var over = Look(world);
        Assert.Equal((first.rankingId, true, 3), (over.RankingDocument!.rankingId, over.IsWithoutReward, Mine(world, over).Score));
        world.Run(() => world.Clock.Shift += first.endTime.AddDays(15) - world.Clock.Now.UtcDateTime);
        Race(world, 1);
        var next = Look(world);
        Assert.Equal((first.seasonNumber + 3, 1), (next.RankingDocument!.seasonNumber, Mine(world, next).Score));
    }

    /// What the service hears late it hears as a total, and a game that starts without it goes on when it's back.
    [Fact]
    public void No_point_is_lost_while_the_service_is_away()
    {
        using var services = Serve("services");
        using (var world = Start(services))
        {
            Race(world, 2);
            services.Faults.Next(Fault.Refused, "/keldor/Submit", 2);
            services.Faults.Next(Fault.Damaged, "/keldor/Submit");
            for (var i = 0; i < 3; i++) Await(world, static () => KeldorRaceHelper.SubmitAsync());
            Assert.Equal(5, Mine(world, Look(world)).Score);
            services.Faults.Next(Fault.Refused, "/keldor/", 20);
            Await(world, static () => KeldorRaceHelper.SubmitAsync());
            services.Faults.Clear();
        }
        services.Faults.Next(Fault.Refused, "/keldor/", 2);
        using var later = Start(services);
        Until(later, static () => KeldorHelper.Instance.CurrentState == KeldorState.FailInitialize);
        Assert.Null(Look(later).RankingDocument);
        // A win counts also now, and is written down together with what else it brings.
        later.Run(static () => { _ = Preferences.Together(static () => { _ = KeldorRaceHelper.SubmitAsync(); }); });
        Assert.Contains(@"score\u0022:7,", File.ReadAllText(Path.Combine(Home, "player", "preferences.json")));
        Until(later, static () => KeldorHelper.Instance.CurrentState == KeldorState.Ready);
        Assert.Equal(7, Mine(later, Look(later)).Score);
    }

    /// The game dies at any tick between the click and the end of the claim, or the service's answers get lost: the prize is there once.
    [Theory]
    [InlineData(null), InlineData(Fault.Lost), InlineData(Fault.Damaged), InlineData(Fault.Refused), InlineData(Fault.Late)]
    public void A_prize_comes_exactly_once(Fault? fault)
    {
        HashSet<string> states = [];
        List<string> copies = [];
        int before;
        var isClaiming = false;
        using (var services = Serve("player"))
        using (var world = Start(services, each: () => { if (isClaiming) Keep(); }))
        {
            Race(world, 15);
            var over = Look(world);
            Assert.True(over.HasReward);
            before = world.Run(() => Wallet.GetItemCount("coin"));
            if (fault is { } kind) services.Faults.Next(kind, "/keldor/Confirm");
            Keep();
            isClaiming = true;
            var claimed = world.Run(() => KeldorRaceHelper.ClaimAsync(over));
            for (var tick = 0; tick < 900 && (!claimed.IsCompleted || tick < 5); tick++)
            {
                Keep();
                world.Tick();
            }
            Keep();
            isClaiming = false;
            Assert.True(claimed.IsCompleted);
            Assert.Equal(fault != Fault.Refused, claimed.Result);
        }
        Assert.True(copies.Count > 1);
        foreach (var copy in copies)
        {
            using var services = Serve(copy);
            using var world = Start(services, copy);
            var known = Look(world);
            if (known.HasReward) Assert.True(Await(world, () => KeldorRaceHelper.ClaimAsync(known)));
            Assert.Equal(before + 60, world.Run(() => Wallet.GetItemCount("coin")));
        }

        // What would be left if the game were killed now.
        void Keep()
        {
            lock (states) KeepOne();
        }

        void KeepOne()
        {
            var (preferences, known) =
                (Path.Combine(Home, "player", "preferences.json"), Path.Combine(Home, "player", "services", "services.db"));
            if (!states.Add(File.ReadAllText(preferences) + Convert.ToHexString(System.Security.Cryptography.SHA256.HashData(Read(known)))))
                return;
            var copy = $"copy{copies.Count}";
            Directory.CreateDirectory(Path.Combine(Home, copy, "services"));
            Directory.CreateDirectory(Path.Combine(Home, copy, "private"));
            File.Copy(preferences, Path.Combine(Home, copy, "preferences.json"));
            File.WriteAllBytes(Path.Combine(Home, copy, "services", "services.db"), Read(known));
            foreach (var secret in Directory.GetFiles(Path.Combine(Home, "player", "private")))
                File.Copy(secret, Path.Combine(Home, copy, "private", Path.GetFileName(secret)));
            copies.Add(copy);
        }
    }

    static byte[] Read(string file)
    {
        using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        var bytes = new byte[stream.Length];
        stream.ReadExactly(bytes);
        return bytes;
    }
}

using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using Glintmoor.Game.Teams.Events.Chest;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Game.Teams.Service.Screens;
using Glintmoor.Game.Tests.Events.Daily;
using Glintmoor.Services;
using Glintmoor.Services.Chests;

namespace Glintmoor.Game.Tests.Teams;

/// The team chest between the game and its service.
public sealed class ChestTests : DailyGame
{
    readonly GlintmoorServices services;
    readonly Thief net;
    World world = null!;
    TimeSpan shift;

    public ChestTests()
    {
        services = new(new ServicesOptions { Now = () => world.Clock.Now });
        net = new(services.Net);
        world = new World();
        Start();
    }

    public override void Dispose()
    {
        world.Dispose();
        services.Dispose();
        base.Dispose();
    }

    /// Takes one answer away: the service has done what it was asked, and the game doesn't hear of it.
    sealed class Thief(HttpMessageHandler way) : DelegatingHandler(way)
    {
        public int Next { get; set; }

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken token)
        {
            var answer = await base.SendAsync(request, token);
            if (request.RequestUri!.AbsolutePath.StartsWith("/vantlechest") && --Next == 0)
                throw new HttpRequestException("Nobody answers");
            return answer;
        }
    }

    static VantleChestManager Chest => VantleChestManager.Instance;
    static TeamDBController Team => TeamDBController.Instance;

    void Start()
    {
        var next = Open("player", net: net, services: services.Settings);
        world.Dispose();
        world = next;
        world.Run(() =>
        {
            world.Clock.Shift = shift;
            Flow.Run(static async () =>
            {
                await DataManager.Instance.InitAsync();
                Clear(30);
                TorvaneHelper.Init();
                Team.Initialize(new VantleCustom { Level = 30, MyUserName = "Robin" });
            });
        });
        Until(world, static () => Team.IsKnown && VantleChestManager.IsUnlockedLevel);
    }

    /// Only what lay on the disk is left.
    void Kill()
    {
        shift = world.Clock.Shift + TimeSpan.FromSeconds(world.Clock.Time);
        var file = Path.Combine(world.Options.DataFolder!, "preferences.json");
        var disk = File.ReadAllText(file);
        world.Dispose();
        File.WriteAllText(file, disk);
        Start();
    }

    T Ask<T>(Func<Task<T>> ask)
    {
        var answer = world.Run(ask);
        Until(world, () => answer.IsCompleted);
        return answer.Result;
    }

    void Refresh() => Assert.True(Ask(static () => Chest.RefreshAsync()));
    void Join(string team) => Assert.Equal(DBErrorCode.None,
        Ask(async () => await Team.JoinTeamAsync((await Team.SearchTeamAsync(team, null, 1)).data.Teams[0].UId, "")).error);

    /// An hour after the next chest has begun.
    void ToNextWeek() => Later(world, new Week(Week.At(world.Clock.Now).Number + 1).Start.AddHours(1) - world.Clock.Now);

    int Win(int trophies = 1)
    {
        world.Run(() => Preferences.Together(() => Chest.UpdateVantleChestPoint(trophies)));
        return trophies;
    }

    static string Text(Dictionary<string, int> things) => string.Join(' ', things.Select(static t => $"{t.Key}:{t.Value}"));

    int Mine => world.Run(static () => VantleChestManager.GetMyTrophyCount(Chest.Progress));

    [Fact]
    public void Every_prize_reaches_the_wallet_once_whatever_gets_lost()
    {
        const int weeks = 16, boxes = 3;
        Assert.Equal(DBErrorCode.None, Ask(static () => Team.CreateMyTeamAsync("Night Owls", "", 3, 0, true)).error);
        for (var week = 0; week < weeks; week++)
        {
            ToNextWeek();
            Refresh();
            var top = world.Run(static () => Chest.Progress.LargestGoalCount());
            for (; top > 0; top -= 900)
                Ask(() => QarnVantlechestServerConnector.UpdatePointAsync(TorvaneHelper.SessionKey,
                    new(Chest.State.EventId, Team.MyData.TeamId, Math.Min(top, 900))));
            Refresh();
            // Some are taken only when the chest has ended.
            if (week % 3 == 2) Later(world, TimeSpan.FromDays(6.5));
            for (var prize = 0; prize <= boxes; prize++)
            {
                var own = prize;
                Task<bool> Claim() => own < boxes ? Chest.ClaimBoxAsync(own) : Chest.ClaimPlaceAsync();
                bool IsThere() => own < boxes ? Chest.Progress.PublicRewards![own].CanClaim : Chest.IsPlaceRewardable;
                Dictionary<string, int> Owned() =>
                    world.Run(static () => Goods.All.ToDictionary(static g => g.Id, static g => Wallet.GetItemCount(g.Id)));
                Assert.True(world.Run(IsThere));
                var (expected, chest) = (Owned(), world.Run(static () => Chest.State.EventId));
                foreach (var (id, count) in world.Run(
                    () => own < boxes ? Chest.Progress.PublicRewards![own].Prizes : Chest.Progress.MyPrivateReward!.Prizes))
                    expected[id] += count;

                net.Next = (week + prize) % 4;
                var claim = world.Run(Claim);
                if ((week * 4 + prize) % 5 == 4)
                {
                    world.Tick(week % 3);
                    Kill();
                }
                else Until(world, () => claim.IsCompleted);
                net.Next = 0;
                Refresh();
                if (world.Run(() => Chest.State.EventId == chest && IsThere())) Assert.True(Ask(Claim));
                Assert.Equal(Text(expected), Text(Owned()));
                Refresh();
                if (world.Run(() => Chest.State.EventId == chest)) Assert.False(Ask(Claim));
                Assert.Equal(Text(expected), Text(Owned()));
            }
        }
        Assert.Empty(Errors);
    }

    /// Whoever leaves the box before the service has answered has its prizes all the same, and hears of them if he opens it again.
    [Fact]
    public void A_claim_goes_on_without_its_popup()
    {
        Assert.Equal(DBErrorCode.None, Ask(static () => Team.CreateMyTeamAsync("Night Owls", "", 3, 0, true)).error);
        ToNextWeek();
        Refresh();
        for (var goal = world.Run(static () => Chest.Progress.PublicRewards![0].GoalCount); goal > 0;) goal -= Win();
        Until(world, static () => Chest.VantleChestPoint > 0);
        Refresh();
        var (before, prize) = world.Run(
            static () => (Wallet.GetItemCount(Goods.Coin), Chest.Progress.PublicRewards![0].Prizes[Goods.Coin]));
        services.Faults.Next(Fault.Late, "/vantlechest", seconds: 3);
        world.Run(() =>
        {
            var popup = new SceneObject();
            world.Add(popup);
            _ = Flow.Run(popup, static () => Chest.ClaimBoxAsync(0));
            popup.Destroy();
        });
        // He comes back before it's there, and presses again.
        Assert.True(Ask(static () => Chest.ClaimBoxAsync(0)));
        Assert.Equal(before + prize, world.Run(static () => Wallet.GetItemCount(Goods.Coin)));
    }

    [Fact]
    public void Every_trophy_counts_once_whatever_gets_lost()
    {
        Join("Moss and");
        ToNextWeek();
        Refresh();
        var won = 0;
        for (var win = 0; win < 60; win++)
        {
            net.Next = win % 4;
            won += Win(1 + win % 3);
            world.Tick(win % 7);
            if (win % 10 == 9) Kill();
        }
        net.Next = 0;
        for (var i = 0; i < 3; i++)
        {
            Refresh();
            world.Tick(20);
        }
        Refresh();
        Assert.Equal(won, Mine);
        Assert.Empty(Errors);
    }

    /// Left open for weeks: what he wins goes to the chest that runs then, once he has taken what waited in the old one.
    [Fact]
    public void A_game_that_was_left_open_goes_on_with_the_present_chest()
    {
        Assert.Equal(DBErrorCode.None, Ask(static () => Team.CreateMyTeamAsync("Night Owls", "", 3, 0, true)).error);
        ToNextWeek();
        Refresh();
        var old = world.Run(static () => Chest.State.EventId);
        for (var goal = world.Run(static () => Chest.Progress.PublicRewards![0].GoalCount); goal > 0;) goal -= Win();
        Until(world, static () => Chest.VantleChestPoint > 0);
        ToNextWeek();
        ToNextWeek();
        var won = Win(2) + Win(3);
        world.Tick(60);
        Assert.Equal(old, world.Run(static () => Chest.State.EventId));
        Assert.True(world.Run(static () => Chest.IsOver && Chest.HasReward));
        Assert.True(Ask(static () => Chest.ClaimBoxAsync(0)));
        Until(world, static () => !Chest.IsOver);
        world.Tick(30);
        Refresh();
        Assert.Equal(won, Mine);
        Assert.Empty(Errors);
    }

    /// Of boxes that open at 10, 20 and 30 trophies.
    [Theory]
    [InlineData(25, 0, 0, false, "Win a level, and the full boxes open for you, too!")]
    [InlineData(25, 4, 0, false, "Collect 5 trophies as a team to open the chest!")]
    [InlineData(30, 4, 2, false, "Your team has filled the chest. Open it!")]
    [InlineData(30, 4, 3, true, "Congratulations! You opened the chest!")]
    [InlineData(30, 0, 0, false, "Cheer up! You can do better next time!")]
    public void The_page_says_what_opens_the_chest(int trophies, int own, int opened, bool isOver, string message)
    {
        var boxes = Enumerable.Range(1, 3).Select(i => new PublicReward([], "", i * 10, trophies >= i * 10, null)).ToArray();
        foreach (var box in boxes[..opened]) box.UpdateClaimInfo(true);
        Assert.Equal(message, world.Run(() => VantleChestPopup.MessageOf(new()
        {
            TotalPoints = trophies,
            PublicRewards = boxes,
            Members = [new(TorvaneHelper.UserId, "", own, default)],
            CanAccessPublicReward = true,
        }, isOver)));
    }

    /// One odd value costs an answer, and nothing else.
    [Theory]
    [InlineData("coin:5:9", 5), InlineData("coin:abc", 0), InlineData("coin:3|hammer:2", 3)]
    [InlineData("coin:1|coin:2", null), InlineData("coin", null), InlineData("", null)]
    public void Prizes_are_read_as_they_are_written(string text, int? coins)
    {
        if (coins is { } count) Assert.Equal(count, QarnVantleChestDataConverter.ConvertItemFromResponseItem(text)["coin"]);
        else Assert.ThrowsAny<Exception>(() => QarnVantleChestDataConverter.ConvertItemFromResponseItem(text));
    }
}

using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Competition.Races.Star;
using Glintmoor.Game.Consent.Popups;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Tests.Events.Daily;
using Glintmoor.Messages.EntryProtocol;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Competition;

public sealed class StarRaceTests : DailyGame
{
    readonly GlintmoorServices services;
    readonly Thief net;
    World world = null!;
    TimeSpan shift;

    public StarRaceTests()
    {
        services = new(new ServicesOptions { Now = () => world.Clock.Now });
        net = new(services.Net);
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
            if (request.RequestUri!.AbsolutePath.EndsWith("/entry") && request.Method == HttpMethod.Post && --Next == 0)
                throw new HttpRequestException("Nobody answers");
            return answer;
        }
    }

    static StarRushManager Race => StarRushManager.Instance;

    void Start()
    {
        world = Open("player", net: net, services: services.Settings);
        world.Run(() =>
        {
            world.Clock.Shift = shift;
            Flow.Run(static async () =>
            {
                await DataManager.Instance.InitAsync();
                Clear(30);
                await MultiContents.Init();
            });
        });
        Until(world, static () => Race.State != null && StarRace.IsOkLevel);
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

    void MoveTo(long moment) => Later(world, TimeSpan.FromMilliseconds(moment) - (world.Clock.Now - DateTimeOffset.UnixEpoch));

    const int Races = 40;

    T Ask<T>(Func<Task<T>> ask)
    {
        var answer = world.Run(ask);
        Until(world, () => answer.IsCompleted);
        return answer.Result;
    }

    void Refresh() => Assert.True(Ask(static () => StarRace.ReadyAsync(true, true, false)));
    void Win(int stars) => world.Run(() =>
        Preferences.Together(() => StarRace.OnWon(new ClearInfo(DataManager.BaseTheme.levels[30], 3 - stars, 3, 1000, 31, false, 0))));

    [Fact]
    public void Every_prize_reaches_the_wallet_once_whatever_gets_lost()
    {
        var places = new HashSet<int>();
        for (var race = 0; race < Races; race++)
        {
            Running();
            for (var i = 0; i < race % 12; i++) Win(3);
            Win(1);
            Until(world, static () => Race.State!.CurrRanking > 0);
            MoveTo(world.Run(static () => Race.CurrStarRush!.EndTime) + 1000);
            Refresh();
            var prize = world.Run(() =>
            {
                Assert.True(StarRace.IsRewardable);
                places.Add(Race.State!.CurrRanking);
                return StarRace.GetRewardByDayOfWeek(Race.State!.CurrRanking);
            });
            Dictionary<string, int> Owned() =>
                world.Run(static () => Goods.All.ToDictionary(static g => g.Id, static g => Wallet.GetItemCount(g.Id)));
            var expected = Owned();
            if (prize != null) expected[prize.coinCount > 0 ? Goods.Coin : prize.itemName!] += Math.Max(prize.coinCount, prize.itemCount);

            net.Next = race % 4;
            var claim = world.Run(StarRace.ClaimAsync);
            if (race % 5 == 4)
            {
                world.Tick(race % 3);
                Kill();
            }
            else Until(world, () => claim.IsCompleted);
            net.Next = 0;
            Refresh();
            if (world.Run(static () => StarRace.IsRewardable)) Ask(StarRace.ClaimAsync);
            Refresh();
            Assert.Equal(expected, Owned());
            Assert.Null(Ask(StarRace.ClaimAsync));
            Assert.Equal(expected, Owned());
        }
        Assert.True(places.Count > 3);
        Assert.Empty(Errors);
    }

    /// He left the board before the answer, and has opened it again.
    [Fact]
    public void Whoever_claims_twice_hears_of_his_prize_both_times()
    {
        Running();
        for (var i = 0; i < 100; i++) Win(3);
        Until(world, static () => Race.State!.CurrRanking == 1);
        MoveTo(world.Run(static () => Race.CurrStarRush!.EndTime) + 1000);
        Refresh();
        var before = world.Run(static () => Wallet.GetItemCount(Goods.Coin));
        services.Faults.Next(Fault.Late, "/functions", seconds: 2);
        var first = world.Run(StarRace.ClaimAsync);
        Assert.Equal(100, Ask(StarRace.ClaimAsync)?.coinCount);
        Assert.Equal(100, Ask(() => first)?.coinCount);
        Assert.Equal(before + 100, world.Run(static () => Wallet.GetItemCount(Goods.Coin)));
    }

    [Fact]
    public void Every_star_counts_once_whatever_gets_lost()
    {
        var won = 0;
        Running();
        for (var level = 0; level < 60; level++)
        {
            net.Next = level % 4;
            Win(1 + level % 3);
            won += 1 + level % 3;
            world.Tick(level % 7);
            if (level % 10 == 9) Kill();
        }
        net.Next = 0;
        for (var i = 0; i < 3; i++)
        {
            Refresh();
            world.Tick(20);
        }
        Assert.Equal(won, world.Run(static () => Race.CurrStarRush!.MyData!.StarCount));
        Assert.Empty(Errors);
    }

    /// Left open for weeks, in whatever race it was: the next win counts in the one that runs now.
    [Fact]
    public void A_game_that_was_left_open_goes_on_in_the_present_race()
    {
        Running();
        Win(2);
        Until(world, static () => Race.State!.CurrRanking > 0);
        MoveTo(world.Run(static () => Race.CurrStarRush!.EndTime) - 2000);
        Assert.True(world.Run(static () => !StarRace.IsRewardable && StarRace.IsStarGettable));
        MoveTo(world.Run(static () => Race.CurrStarRush!.EndTime) + 1000);
        Assert.True(world.Run(static () => StarRace.IsRewardable && !StarRace.IsStarGettable));
        // What he hasn't taken yet keeps him out of the next ones.
        Later(world, TimeSpan.FromDays(12));
        Win(3);
        world.Tick(20);
        Assert.Equal(2, world.Run(static () => Race.CurrStarRush!.MyData!.StarCount));
        Ask(StarRace.ClaimAsync);
        Later(world, TimeSpan.FromDays(7));
        Win(3);
        Until(world, static () => Race.State!.CurrRanking > 0
            && Race.CurrStarRush is { MyData.StarCount: 3 } table
            && StarRace.End(table) > World.Current.Clock.Now.UtcDateTime);
        Assert.Empty(Errors);
    }

    /// The next stars count at once, and a race that isn't over is there again once the clock is right.
    [Theory, InlineData(60, 1), InlineData(-60, 3)]
    public void A_wrong_clock_neither_freezes_the_race_nor_takes_its_stars(int days, int expected)
    {
        Later(world, TimeSpan.FromDays(100));
        Running();
        Win(2);
        Until(world, static () => Race.State!.CurrRanking > 0);
        var present = world.Clock.Shift + TimeSpan.FromSeconds(world.Clock.Time);
        foreach (var wrong in new[] { days, 0 })
        {
            world.Dispose();
            shift = present + TimeSpan.FromDays(wrong);
            Start();
            Refresh();
            if (world.Run(static () => StarRace.IsRewardable)) Ask(StarRace.ClaimAsync);
            Refresh();
            Win(1);
            Refresh();
            Assert.Equal(wrong == 0 ? expected : 1, world.Run(static () => Race.CurrStarRush?.MyData?.StarCount));
        }
        Assert.Empty(Errors);
    }

    /// Nobody wins for somebody else, or takes a prize that isn't his yet.
    [Fact]
    public void The_backend_keeps_to_its_rules()
    {
        Running();
        string Own() => world.Run(static () => UserIdManager.Instance.GetCurrentUserId()!);
        ErrorCode Reward(string id) => Ask(() => Race.RequestGetReward(id)).Item1;
        Assert.Equal(ErrorCode.NotParticipatedEvent, Reward(Own()));
        Win(3);
        Until(world, static () => Race.State!.CurrRanking > 0);
        Assert.Equal(ErrorCode.NoAuthority, Ask(static () => CommonAPI.RequestClearStage("somebody", 30, 31, 3)));
        Assert.Equal(ErrorCode.NoAuthority, Reward("somebody"));
        Assert.Equal(ErrorCode.EventStillRunning, Reward(Own()));
        Ask(static () => CommonAPI.RequestClearStage(UserIdManager.Instance.GetCurrentUserId()!, 30, 31, 1000));
        Assert.Equal(6, world.Run(static () => Race.CurrStarRush!.MyData!.StarCount));
        MoveTo(world.Run(static () => Race.CurrStarRush!.EndTime) + 1000);
        Assert.Equal(ErrorCode.None, Reward(Own()));
        Assert.Equal(ErrorCode.AlreadyReceiveReward, Reward(Own()));
    }

    [Theory]
    [InlineData("2026-06-17T12:00", 4, "ready_linebreaker"), InlineData("2026-06-19T23:30", 10, "ready_bombbreaker")]
    [InlineData("2026-06-23T23:30", 7, "ready_rainbow")]
    [InlineData("2026-06-17T12:00", 11, null), InlineData("2026-06-17T12:00", 0, null)]
    public void Each_day_has_a_booster_of_its_own(string end, int place, string? booster) => world.Run(() =>
    {
        Race.CurrStarRush = new()
        {
            EndTime = new DateTimeOffset(DateTime.Parse(end, CultureInfo.InvariantCulture), TimeSpan.Zero).ToUnixTimeMilliseconds(),
        };
        Assert.Equal(booster, StarRace.GetRewardByDayOfWeek(place)?.itemName);
        Assert.Equal(30, StarRace.GetRewardByDayOfWeek(3)!.coinCount);
    });

    [Theory, InlineData(long.MaxValue), InlineData(long.MinValue)]
    public void An_absurd_end_disturbs_nobody(long end) => world.Run(() =>
    {
        Race.CurrStarRush = new() { EndTime = end };
        Assert.Equal(end > 0, StarRace.Left > TimeSpan.Zero);
    });

    void Running()
    {
        Refresh();
        if (world.Run(static () => !StarRace.IsStarGettable)) MoveTo(world.Run(static () => Race.State!.CurrRushEndTime) + 3_601_000);
        Refresh();
    }

    /// Boards show the name that he has in his team, so nobody asks him for another one.
    [Theory]
    [InlineData("Zoë-Ann", 0)]
    [InlineData("", 1)]
    public void Only_the_nameless_are_asked_for_a_name_and_once(string name, int questions)
    {
        world.Run(() => Game.Teams.Service.TeamDBController.Instance.GetVantle().MyUserName = name);
        var asked = 0;
        for (var race = 0; race < 2; race++)
        {
            var told = world.Run(ChangeNamePopup.AskNameless);
            Until(world, () => told.IsCompleted || PopupManager.CurrentPopup is ChangeNamePopup && !PopupManager.IsChanging);
            if (told.IsCompleted) continue;
            asked++;
            foreach (var kind in new[] { InputKind.KeyDown, InputKind.KeyUp })
                world.Run(() => Input.Current.Report(new InputEvent(kind, Key: Key.Escape)));
            Until(world, () => told.IsCompleted);
        }
        Assert.Equal(questions, asked);
        if (name.Length > 0) Until(world, () => Game.Account.Realtime.Drumond.TeamDBController.Instance.MyData.Name == name);
    }

    [Fact]
    public void While_the_table_comes_the_board_misses_nobody()
    {
        Running();
        Win(2);
        Until(world, static () => Race.State!.CurrRanking > 0);
        services.Faults.Next(Fault.Late, "/functions");
        world.Run(static () => { _ = StarRaceBoardPopup.Ask(); });
        Until(world, static () => PopupManager.CurrentPopup is StarRaceBoardPopup && !PopupManager.IsChanging);
        Assert.DoesNotContain(world.Root.GetAllInChildren<Label>(), static l => l.IsActive && l.Text.Contains("can't be seen"));
    }
}

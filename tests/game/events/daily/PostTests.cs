using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Events.Daily;
using Glintmoor.Game.Events.Daily.Gifts;
using Glintmoor.Game.Events.Daily.Notices;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Platform;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Events.Daily;

/// What arrives from elsewhere.
public sealed class PostTests : DailyGame
{
    readonly string post = Directory.CreateTempSubdirectory("glintmoor-post").FullName;
    GlintmoorServices services;

    public PostTests() => services = new(new ServicesOptions { Folder = post });

    void RestartServices()
    {
        services.Dispose();
        services = new(new ServicesOptions { Folder = post });
    }

    public override void Dispose()
    {
        services.Dispose();
        Directory.Delete(post, true);
        base.Dispose();
    }

    void Drop(string box, string file, string text) =>
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(post, "services", box)).FullName, file + ".json"), text);

    static int Count(World world, string id) => world.Run(() => Wallet.GetItemCount(id));

    /// The game from its start to the lobby.
    World Start(Action? before = null)
    {
        var world = Open("player", true, services.Net, services.Settings);
        world.Run(before ?? (static () => { }));
        Until(world, static () => !PageManager.IsChanging && PageManager.CurrentPage != null);
        if (world.Run(static () => PageManager.CurrentPage!.GetName() == "LevelPage")) return world;
        Until(world, static () => GorvUtils.GM is { State: GORV_GAMESTATE.PLAY });
        world.Run(static () =>
        {
            TutorialOverlay.Deactivate();
            Clear(3);
            PageManager.Change("LevelPage");
        });
        return world;
    }

    static Button? Find(World world, string name) =>
        world.Run(() => world.Root.GetAllInChildren<Button>().LastOrDefault(b => b.IsActive && b.Name == name));

    /// Presses it if it comes within some seconds.
    static bool Answers(World world, string name)
    {
        for (var i = 0; i < 600 && Find(world, name) == null; i++)
        {
            world.Tick();
            if (i % 8 == 0) Thread.Sleep(1);
        }
        if (Find(world, name) is not { } button) return false;
        world.Run(button.Click);
        world.Tick(30);
        return true;
    }

    /// However the receipt's answer fails: the gift comes once, and the game goes on.
    [Theory]
    [InlineData(null)]
    [InlineData(Fault.Late)]
    [InlineData(Fault.Lost)]
    [InlineData(Fault.Damaged)]
    [InlineData(Fault.Refused)]
    [InlineData(Fault.Failed)]
    public void A_gift_is_given_once(Fault? fault)
    {
        Drop("gifts", "spring",
            """[{"itemId":"hammer","itemCount":3,"itemName":"Hammer"},{"type":"shop","itemId":"70coins","itemCount":2},{"itemId":"piggybank_charge"},{"itemId":"from a later version"}]""");
        if (fault is { } kind) services.Faults.Next(kind, "/brindel/ReceiveMultipleItems");
        using (var world = Start())
        {
            void Receive()
            {
                Assert.True(Answers(world, "receive"));
                Until(world, static () => !ScreenMultiLock.IsLock);
                world.Tick(150);
            }
            if (fault == null)
                IsWhole(world,
                    static () => Things + (Wallet.GetItemCount("hammer") > 0 ? Preferences.GetString("BrindelPending") : ""),
                    Receive);
            else Receive();
            if (fault == null) Assert.Equal((3, 180), (Count(world, "hammer"), Count(world, "coin")));
        }
        RestartServices();
        using var later = Start();
        Answers(later, "receive");
        Until(later, static () => !ScreenMultiLock.IsLock);
        later.Tick(150);
        Assert.Equal((3, 180), (Count(later, "hammer"), Count(later, "coin")));
        Assert.Single(Directory.GetFiles(Path.Combine(post, "services", "gifts", "delivered")));
        Assert.Empty(Errors);
    }

    /// Neither of them has heard that his gift had arrived.
    [Fact]
    public void Two_accounts_on_one_machine_get_their_own_gifts()
    {
        string secrets = Path.Combine(Home, "player", "private"), first = Path.Combine(Home, "first");
        foreach (var gift in new[] { "hammer", "rainbow" })
        {
            if (gift == "rainbow") Directory.Move(secrets, first);
            Drop("gifts", gift, $$"""{"itemId":"{{gift}}"}""");
            services.Faults.Next(Fault.Lost, "/brindel/ReceiveMultipleItems");
            using (var world = Start()) Assert.True(Answers(world, "receive"));
            RestartServices();
        }
        Receives("rainbow", (0, 1));
        Directory.Delete(secrets, true);
        Directory.Move(first, secrets);
        Receives("hammer", (1, 1));
        Assert.Empty(Errors);

        void Receives(string gift, (int, int) owned)
        {
            using var world = Start();
            Until(world, () => Wallet.GetItemCount(gift) > 0);
            Assert.Equal(owned, (Count(world, "hammer"), Count(world, "rainbow")));
        }
    }

    [Fact]
    public void A_gift_that_another_device_has_received_meanwhile_is_there_alone()
    {
        Drop("gifts", "spring", """{"itemId":"hammer"}""");
        using (var world = Start())
        {
            Until(world, static () => NativeInterface.IsAsking);
            var elsewhere = world.Run(static async () =>
            {
                var items = await BrindelHelper.LoadItems();
                return await BrindelHelper.ReceiveMultipleItems([.. items!.Select(static i => i._id)]);
            });
            Until(world, () => elsewhere.IsCompleted);
            Assert.True(Answers(world, "receive") && elsewhere.Result == true);
            Until(world, static () => !ScreenMultiLock.IsLock);
        }
        using var later = Start();
        Assert.False(Answers(later, "receive"));
        Assert.Equal(0, Count(later, "hammer"));
    }

    [Fact]
    public void A_notice_is_heard_once_and_one_that_promises_nothing_sound_never()
    {
        Drop("notices", "party",
            """{"idx":"party","title":"Hello","desc":"Enjoy the moor & its lanterns!","item":"gamemoney","amount":50}""");
        Drop("notices", "wrong",
            """[{"title":"A","item":"coin","amount":"-7"},{"title":"B","item":"nothing","amount":"1"},{"title":"C","item":"coin","source":"moon","amount":"1"}]""");
        Drop("notices", "broken", "{");
        using (var world = Start(() => services.Faults.Next(Fault.Refused, "/profile")))
        {
            foreach (var kind in new[] { Fault.Late, Fault.Lost, Fault.Damaged, Fault.Refused, Fault.Failed })
            {
                services.Faults.Next(kind, "/profile");
                var asked = world.Run(ControlCenter.GetControlCenterInfo);
                Until(world, () => asked.IsCompleted);
                Assert.Equal((40, true), (Count(world, "coin"), asked.IsCompletedSuccessfully));
            }
            // What couldn't be read is reported, and no more.
            Assert.All(Errors, static e => Assert.Contains("decrypt", e));
            Errors.Clear();
            RestartServices();
        }
        using (var world = Start())
        {
            IsWhole(world, static () => $"{Things} {Preferences.HasKey("ControlCenter.Used.party")}", () =>
            {
                Assert.True(Answers(world, "OK"));
                world.Tick(150);
            });
            Assert.Equal(90, Count(world, "coin"));
            world.Run(static () => Flow.Run(ControlCenter.GetControlCenterInfo));
            Assert.False(Answers(world, "OK"));
            Assert.Equal(Profile.DEFAULT_USER_LV, world.Run(static () => Profile.UserLv));
        }
        using var later = Start();
        Assert.False(Answers(later, "OK"));
        Assert.Equal(90, Count(later, "coin"));
        Assert.Empty(Errors);
    }

    /// The machine asks one thing at a time.
    [Fact]
    public void Letters_that_arrive_together_are_read_one_after_another()
    {
        Drop("notices", "two", """[{"title":"One","item":"coin","amount":"10"},{"title":"Two","item":"rainbow","amount":"1"}]""");
        Drop("gifts", "third", """[{"itemId":"hammer","itemCount":3,"itemName":"Hammer"}]""");
        using var world = Start();
        for (var i = 0; i < 3; i++) Assert.True(Answers(world, "OK") || Answers(world, "receive"));
        Until(world, static () => Wallet.GetItemCount("hammer") > 0);
        Assert.Equal((50, 1, 3), (Count(world, "coin"), Count(world, "rainbow"), Count(world, "hammer")));
        Assert.Empty(Errors);
    }

    /// While the game is minimised time goes on, but nothing looks where the player is.
    [Fact]
    public void What_waits_for_the_lobby_never_comes_over_a_level()
    {
        using (var first = Open()) first.Run(static () => Clear(3));
        Laptop laptop = new("UTC", "2026-06-01T12:00");
        using var world = Open(isWhole: true, time: laptop);
        laptop.Ticks = world.Clock;
        Rest(world);
        world.Run(static () => PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[3])));
        Until(world, static () => IsOn("PlayPage"));
        var coming = world.Run(LobbyRest.Come);
        laptop.Idle += 60;
        world.Tick(3);
        Assert.False(coming.IsCompleted);
        world.Run(static () => PageManager.Change("LevelPage"));
        Rest(world);
        Assert.True(coming.IsCompleted);
    }

    [Fact]
    public void A_message_with_a_number_counts_once_and_one_can_bring_back_lost_levels()
    {
        var messages = new Messages();
        using var world = Start(() => OutsideServices.Current.PushMessages = messages);
        Until(world, () => messages.IsHeard && ControlCenterResponder.Instance.IsInitialized);
        void Send(string index, string item, string amount) => world.Run(() => messages.Send(new Dictionary<string, string>
        {
            ["idx"] = index,
            ["title"] = "For%20you",
            ["desc"] = "Here",
            ["item"] = item,
            ["amount"] = amount,
        }));
        Send("7", "coin", "99999999999999999999");
        Assert.True(Answers(world, "OK"));
        var coins = Count(world, "coin");
        Assert.Equal(int.MaxValue - 1, coins);
        Send("7", "coin", "1");
        Assert.False(Answers(world, "OK"));
        Send("8", "levelcontrol", "25");
        Assert.True(Answers(world, "OK"));
        Until(world, static () => DataManager.PlayedMaxLevel == 25);
        Assert.Equal((0, 3), world.Run(static () => (Wallet.GetItemCount("levelcontrol"), DataManager.BaseTheme.levels[24].record.Grade)));
    }

    sealed class Messages : IPushMessages
    {
        Action<PushMessage>? received;

        public event Action<string>? TokenReceived { add { } remove { } }
        public event Action<PushMessage>? MessageReceived { add => received += value; remove => received -= value; }
        public bool IsHeard => received != null;
        public void Send(Dictionary<string, string> data) => received!(new PushMessage(null, null, data));
        public void AskPermission() { }
        public void RegisterAtStart() { }
        public Task<string?> GetToken() => Task.FromResult<string?>(null);
    }

    /// The chest shows what the player has already; the service is told until it has understood.
    [Fact]
    public void A_reward_that_was_set_aside_is_paid_once()
    {
        using var world = Start();
        Until(world, static () => UserIdManager.Instance.IsUserIdConfirmed);
        services.Reward(
            world.Run(static () => UserIdManager.Instance.GetCurrentUserId()!), "League", "rank", ("coin", 50),
            ("ready_rainbow", 2));
        services.Faults.Next(Fault.Refused, "/functions/exchangeReward_v2/endConsumeReward");
        async Task Collect()
        {
            await ExchangeRewardExtension.CheckRewards();
            await ExchangeRewardExtension.CheckAndConsumeRewardWithPopup("Master League Reward!", "GoldChest", "MasterLeague");
        }
        for (var round = 0; round < 3; round++)
        {
            var collecting = world.Run(Collect);
            Assert.Equal(round == 0, Answers(world, "Claim"));
            Until(world, () => collecting.IsCompleted);
            Assert.Equal((90, 2), (Count(world, "coin"), Count(world, "ready_rainbow")));
        }
        Assert.Empty(Errors);
    }
}

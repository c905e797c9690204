/*
 * Plays gifts, notices, push messages and league rewards through a full game and services that run
 * from a temporary folder, and checks that each is paid once whatever happens to the answers. Drop
 * or SetAside provides something, Start brings the player to the lobby, and Answers or Collects
 * accepts it. Faults.Next spoils a coming answer on one path, so it has to be set before the
 * request it's meant for. End kills the game and renews the services on the same folder, so what
 * both sides saved is all that carries over. A new player has 40 coins, on which the expected sums
 * are built.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Events.Daily.Gifts;
using Glintmoor.Game.Events.Daily.Notices;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Services;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Events.Daily;

/// <summary>Gifts, notices, messages and rewards that the services send to the player.</summary>
public sealed class PostTests : IDisposable
{
    /// <summary>
    /// Outlives each End, so that new services find the letters and what was already delivered.
    /// </summary>
    readonly string post = Directory.CreateTempSubdirectory("glintmoor-post").FullName;
    readonly WholeGame game;

    // In the European Union there are no notices.
    public PostTests() =>
        game = new() { Arguments = "--country=US", IsOnline = true, Services = new(new ServicesOptions { Folder = post }) };

    public void Dispose()
    {
        // The game goes first, then the services that it talks to, and last the folder that they
        // work in.
        game.Dispose();
        game.Services.Dispose();
        Directory.Delete(post, true);
    }

    // Kills the game and restarts the services, which go on from their files.
    void End()
    {
        game.Kill();
        game.Services.Dispose();
        game.Services = new(new ServicesOptions { Folder = post });
    }

    /// <summary>
    /// The text is written as it is: one object, a list or broken JSON. The folder is made if it's
    /// missing, so this works before the first Start.
    /// </summary>
    void Drop(string box, string file, string text) =>
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(post, "services", box)).FullName, file + ".json"), text);

    static int Count(string id) => Wallet.GetItemCount(id);

    // Opens the game and brings the player to the lobby.
    void Start()
    {
        game.Open();
        game.Until(static () => !PageManager.IsChanging && PageManager.CurrentPage != null);
        // A player who has been here before may arrive in the lobby directly. A new one lands in a
        // level, which must be in play before its tutorial is put away; three levels are then
        // marked as cleared and the lobby is opened.
        if (LevelPage.IsCurrent) return;
        game.Until(static () => GorvUtils.GM is { State: GORV_GAMESTATE.PLAY });
        TutorialOverlay.Deactivate();
        game.Clear(3);
        PageManager.Change(nameof(LevelPage));
    }

    // Presses the button `name` if it appears within some seconds. Returns whether it did.
    bool Answers(string name)
    {
        // Up to 600 ticks pass, with short sleeps so that the services' threads can answer. A test
        // that expects false therefore waits out the full time.
        for (var i = 0; i < 600 && game.Find(name) == null; i++)
        {
            game.Tick();
            if (i % 8 == 0) Thread.Sleep(1);
        }
        if (game.Find(name) is not { } button) return false;
        button.Click();
        game.Tick(30);
        return true;
    }

    /// <summary>However the receipt's answer fails: the gift comes once, and the game goes on.</summary>
    [Theory]
    [InlineData(null)]
    [InlineData(Fault.Late)]
    [InlineData(Fault.Lost)]
    [InlineData(Fault.Damaged)]
    [InlineData(Fault.Refused)]
    [InlineData(Fault.Failed)]
    public void A_gift_is_given_once(Fault? fault)
    {
        // Two packs of 70 coins on top of 40 make 180. The other two entries, one of them with an
        // unknown id, mustn't hold up the hammers or the coins.
        Drop("gifts", "spring", """
            [{"itemId":"hammer","itemCount":3,"itemName":"Hammer"}, {"type":"shop","itemId":"70coins","itemCount":2},
             {"itemId":"piggybank_charge"}, {"itemId":"from a later version"}]
            """);
        if (fault is { } kind) game.Services.Faults.Next(kind, "/brindel/ReceiveMultipleItems");
        Start();
        if (fault != null) Receive();
        else
        {
            // The pending receipt may reach the disk before the gift does, so it's part of the
            // state only once the hammers are there. From then on, a change in it would show as a
            // third state.
            game.IsWhole(static () => Things + (Count("hammer") > 0 ? Preferences.GetString("BrindelPending") : ""), Receive);
            Assert.Equal((3, 180), (Count("hammer"), Coins));
        }
        End();
        Start();
        // Whether the gift is offered again depends on which answer was lost, so the result isn't
        // checked. The counts below must be the same either way.
        Answers("receive");
        game.Until(static () => !ScreenMultiLock.IsLock);
        game.Tick(150);
        Assert.Equal((3, 180), (Count("hammer"), Coins));
        // The file that was dropped has been moved to the delivered ones, and just once.
        Assert.Single(Directory.GetFiles(Path.Combine(post, "services", "gifts", "delivered")));
        Assert.Empty(game.Errors);

        void Receive()
        {
            Assert.True(Answers("receive"));
            game.Until(static () => !ScreenMultiLock.IsLock);
            game.Tick(150);
        }
    }

    [Fact]
    public void A_gift_waits_until_the_disk_has_room()
    {
        Drop("gifts", "spring", """{"itemId":"hammer"}""");
        Start();
        // The disk is filled only when the question is already on the screen, so the start itself
        // still has room to save.
        game.Until(static () => NativeInterface.IsAsking);
        var obstacle = game.FillDisk();
        Assert.True(Answers("receive"));
        Assert.Equal(0, Count("hammer"));
        // Neither side may count the gift as received: after the restart it's offered again and
        // then paid.
        End();
        obstacle.Delete();
        Start();
        Assert.True(Answers("receive"));
        game.Until(static () => Count("hammer") == 1);
    }

    /// <summary>Neither account has got the answer that its gift was received.</summary>
    [Fact]
    public void Two_accounts_on_one_machine_get_their_own_gifts()
    {
        // This folder decides which account the game has. Moving it away makes the next start a
        // new account, while the goods stay with the machine.
        string secrets = Path.Combine(game.Folder, "private"), first = secrets + "-first";
        Misses("hammer");
        Directory.Move(secrets, first);
        Misses("rainbow");
        Receives("rainbow", (0, 1));
        // The second account's folder has to go first, because Directory.Move needs a target that
        // doesn't exist.
        Directory.Delete(secrets, true);
        Directory.Move(first, secrets);
        Receives("hammer", (1, 1));
        Assert.Empty(game.Errors);

        // The player accepts the gift, but the answer to the receipt is lost, so the game is
        // killed without knowing that it was received.
        void Misses(string gift)
        {
            Drop("gifts", gift, $$"""{"itemId":"{{gift}}"}""");
            game.Services.Faults.Next(Fault.Lost, "/brindel/ReceiveMultipleItems");
            Start();
            Assert.True(Answers("receive"));
            End();
        }

        // Nothing is pressed here: the gift must come by itself after the start. The pair holds
        // the hammers and rainbows on the machine, so the second call expects (1, 1).
        void Receives(string gift, (int, int) owned)
        {
            Start();
            game.Until(() => Count(gift) > 0);
            Assert.Equal(owned, (Count("hammer"), Count("rainbow")));
            game.Kill();
        }
    }

    [Fact]
    public void A_gift_that_another_device_has_received_meanwhile_is_there_alone()
    {
        Drop("gifts", "spring", """{"itemId":"hammer"}""");
        Start();
        game.Until(static () => NativeInterface.IsAsking);
        // Takes the same gift by direct calls while the question is still open, as another device
        // of this account would.
        Assert.True(game.Await(static async () =>
        {
            var items = await BrindelHelper.LoadItems();
            return await BrindelHelper.ReceiveMultipleItems([.. items!.Select(static i => i._id)]);
        }));
        Assert.True(Answers("receive"));
        game.Until(static () => !ScreenMultiLock.IsLock);
        game.Restart();
        Assert.False(Answers("receive"));
        Assert.Equal(0, Count("hammer"));
    }

    [Fact]
    public void A_notice_is_heard_once_and_one_that_promises_nothing_sound_never()
    {
        Drop(
            "notices",
            "party",
            """{"idx":"party","title":"Hello","desc":"Enjoy the moor & its lanterns!","item":"gamemoney","amount":50}""");
        // A negative amount, an unknown item and an unknown source: none of these may be shown or
        // paid.
        Drop("notices", "wrong", """
            [{"title":"A","item":"coin","amount":"-7"}, {"title":"B","item":"nothing","amount":"1"},
             {"title":"C","item":"coin","source":"moon","amount":"1"}]
            """);
        // This can't be parsed, and mustn't keep the valid notice from being heard.
        Drop("notices", "broken", "{");
        // Refuses the request made during the start, so that the good notice isn't shown before
        // the faults have been tried.
        game.Services.Faults.Next(Fault.Refused, "/profile");
        Start();
        // Whatever the fault, the call must finish without an exception and leave the 40 coins
        // alone.
        foreach (var kind in new[] { Fault.Late, Fault.Lost, Fault.Damaged, Fault.Refused, Fault.Failed })
        {
            game.Services.Faults.Next(kind, "/profile");
            var asked = ControlCenter.GetControlCenterInfo();
            game.Until(() => asked.IsCompleted);
            Assert.Equal((40, true), (Coins, asked.IsCompletedSuccessfully));
        }
        // Notices that couldn't be read are reported, and nothing else is.
        Assert.All(game.Errors, static e => Assert.Contains("decrypt", e));
        game.Errors.Clear();
        End();
        Start();
        // The coins and the mark that the notice was used must be saved together. Otherwise a
        // crash between them would pay it twice or not at all.
        game.IsWhole(static () => $"{Things} {Preferences.HasKey("ControlCenter.Used.party")}", () =>
        {
            Assert.True(Answers("OK"));
            game.Tick(150);
        });
        Assert.Equal(90, Coins);
        // Asks once more in the same session, and the restart below asks again. Both must stay
        // silent at 90 coins.
        Flow.Run(ControlCenter.GetControlCenterInfo);
        Assert.False(Answers("OK"));
        Assert.Equal(Profile.DEFAULT_USER_LV, Profile.UserLv);
        game.Restart();
        Assert.False(Answers("OK"));
        Assert.Equal(90, Coins);
        Assert.Empty(game.Errors);
    }

    /// <summary>The device shows one alert at a time.</summary>
    [Fact]
    public void Letters_that_arrive_together_are_read_one_after_another()
    {
        Drop("notices", "two", """[{"title":"One","item":"coin","amount":"10"},{"title":"Two","item":"rainbow","amount":"1"}]""");
        Drop("gifts", "third", """[{"itemId":"hammer","itemCount":3,"itemName":"Hammer"}]""");
        Start();
        // The order of the letters isn't fixed, so either button will do. "receive" is looked for
        // only after "OK" hasn't come.
        for (var i = 0; i < 3; i++) Assert.True(Answers("OK") || Answers("receive"));
        game.Until(static () => Count("hammer") > 0);
        Assert.Equal((50, 1, 3), (Coins, Count("rainbow"), Count("hammer")));
        Assert.Empty(game.Errors);
    }

    /// <summary>While the game is minimised time goes on, but no tick checks where the player is.</summary>
    [Fact]
    public void What_waits_for_the_lobby_never_comes_over_a_level()
    {
        Laptop laptop = new("UTC", "2026-06-01T12:00");
        using var game = new WholeGame { Cleared = 3, Time = laptop }.Open();
        game.Rest();
        game.Enter(4);
        // Starts to wait for the lobby while a level is open.
        var coming = LobbyRest.Come();
        // A minute passes at once, without ticks. A wait that went by time alone would end in the
        // three ticks that follow.
        laptop.Idle += 60;
        game.Tick(3);
        Assert.False(coming.IsCompleted);
        PageManager.Change(nameof(LevelPage));
        game.Rest();
        Assert.True(coming.IsCompleted);
    }

    [Fact]
    public void A_message_with_a_number_counts_once_and_one_can_bring_back_lost_levels()
    {
        var messages = new Messages();
        // Set before the start, so that the game subscribes to the test's messages from the
        // beginning.
        game.BeforeStart = () => OutsideServices.Current.PushMessages = messages;
        Start();
        // Send needs a subscriber and throws without one, so the test waits until the game
        // listens.
        game.Until(() => messages.IsHeard && ControlCenterResponder.Instance.IsInitialized);
        void Send(string index, string item, string amount) => messages.Send(new Dictionary<string, string>
        {
            ["idx"] = index,
            ["title"] = "For%20you",
            ["desc"] = "Here",
            ["item"] = item,
            ["amount"] = amount,
        });
        // The amount is far beyond an int. The coins must stop at int.MaxValue - 1 and not wrap
        // around to a negative number.
        Send("7", "coin", "99999999999999999999");
        Assert.True(Answers("OK"));
        var coins = Coins;
        Assert.Equal(int.MaxValue - 1, coins);
        // The same number again, so the message is ignored although its amount differs.
        Send("7", "coin", "1");
        Assert.False(Answers("OK"));
        // This is no item for the wallet: its amount is the level up to which the player's
        // progress is restored. Level 25 has index 24 and gets three stars.
        Send("8", "levelcontrol", "25");
        Assert.True(Answers("OK"));
        game.Until(static () => DataManager.PlayedMaxLevel == 25);
        Assert.Equal((0, 3), (Count("levelcontrol"), DataManager.BaseTheme.levels[24].record.Grade));
    }

    sealed class Messages : IPushMessages
    {
        Action<PushMessage>? received;

        /// <summary>
        /// Accepts handlers and drops them, as no token ever comes.
        /// </summary>
        public event Action<string>? TokenReceived { add { } remove { } }
        public event Action<PushMessage>? MessageReceived { add => received += value; remove => received -= value; }
        public bool IsHeard => received != null;
        public void Send(Dictionary<string, string> data) => received!(new PushMessage(null, null, data));
        public void AskPermission() { }
        public void RegisterAtStart() { }
        public Task<string?> GetToken() => Task.FromResult<string?>(null);
    }

    /// <summary>The reward is the player's before its chest opens. The service is told that it was paid until it confirms that.</summary>
    [Fact]
    public void A_reward_that_was_set_aside_is_paid_once()
    {
        Start();
        SetAside(("coin", 50), ("ready_rainbow", 2));
        // The first report that the reward was paid is refused, so the next rounds meet a reward
        // that the service may still hold. They must show no chest and pay nothing more.
        game.Services.Faults.Next(Fault.Refused, EndOfReward);
        for (var round = 0; round < 3; round++)
        {
            Assert.Equal(round == 0, Collects());
            Assert.Equal((90, 2), (Coins, Count("ready_rainbow")));
        }
        Assert.Empty(game.Errors);
    }

    /// <summary>Once no reward is left, the service counts from the beginning, so the next reward has the id of the last one.</summary>
    [Fact]
    public void The_next_reward_is_paid_although_nobody_heard_that_the_last_one_was_over()
    {
        // Each round pays 50, from 40 to 90 and then to 140. The second starts with the lost
        // answer of the first, so its first look must find no chest, and the new reward must still
        // be paid.
        foreach (var coins in new[] { 90, 140 })
        {
            Start();
            Assert.False(Collects());
            SetAside(("coin", 50));
            game.Services.Faults.Next(Fault.Lost, EndOfReward);
            Assert.True(Collects());
            Assert.Equal(coins, Coins);
            End();
        }
    }

    [Fact]
    public void A_reward_that_was_taken_on_another_machine_holds_up_no_other()
    {
        Start();
        SetAside(("coin", 50));
        var taken = game.Await(ExchangeRewardExtension.CheckRewards)!.Single().uid;
        var own = UserIdManager.Instance.GetCurrentUserId()!;
        // Ends the reward directly at the service, so that this game has seen it but hasn't paid
        // it.
        Assert.True(game.Await(() => ExchangeRewardManager.Instance.RequestEndConsumeReward(own, taken)));
        SetAside(("coin", 50));
        Assert.True(Collects());
        // 40 and 50 make 90: the second reward is paid, the one that was taken elsewhere is not.
        Assert.Equal(90, Coins);
    }

    const string EndOfReward = "/functions/exchangeReward_v2/endConsumeReward";

    void SetAside(params (string, int)[] things)
    {
        // The reward is addressed by user id, so the id has to be confirmed first. That needs a
        // running game, and SetAside therefore comes after Start.
        game.Until(static () => UserIdManager.Instance.IsUserIdConfirmed);
        game.Services.Reward(UserIdManager.Instance.GetCurrentUserId()!, "League", "rank", things);
    }

    // Returns whether there was a chest for the player.
    bool Collects()
    {
        // Not awaited here, because a chest waits for its button: Answers ticks the game and
        // presses it meanwhile.
        var collecting = game.Run(static async () =>
        {
            await ExchangeRewardExtension.CheckRewards();
            await ExchangeRewardExtension.CheckAndConsumeRewardWithPopup("Master League Reward!", "GoldChest", "MasterLeague");
        });
        var isThere = Answers("Claim");
        // Lets the collecting end even without a chest, so that it doesn't run on into the
        // caller's next step.
        game.Until(() => collecting.IsCompleted);
        return isThere;
    }
}

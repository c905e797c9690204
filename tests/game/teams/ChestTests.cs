/*
 * Plays the team chest through a whole game and its service, and checks that trophies and prizes
 * count exactly once when answers get lost or late, the game is killed or a week ends. Tests of
 * the chest's logic use the field `game`, which `Start` opens without screens; those about what
 * the lobby shows open a game of their own. Most follow one path: found or join a team, move the
 * clock to a new week, refresh the chest, win trophies and claim. `Chest` and `Team` look up the
 * current instance at each use, so they stay valid after a restart.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Calendar;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Teams.Events.Chest;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Game.Teams.Service.Screens;
using Glintmoor.Services;
using Glintmoor.Services.Chests;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Teams;

/// <summary>The team chest between the game and its service.</summary>
public sealed class ChestTests : IDisposable
{
    readonly WholeGame game = new() { HasScreens = false, IsOnline = true, Cleared = 30 };

    public void Dispose() => game.Dispose();

    static VantleChestManager Chest => VantleChestManager.Instance;
    static TeamDBController Team => TeamDBController.Instance;

    /// <summary>
    /// The order matters: data first, then the account, then the team controller. The wait at the
    /// end is needed because the chest can't be used until the team is known and the level is
    /// unlocked.
    /// </summary>
    void Start()
    {
        game.Open();
        Flow.Run(static async () =>
        {
            await DataManager.Instance.InitAsync();
            TorvaneHelper.Init();
            Team.Initialize(new VantleCustom { Level = 30, MyUserName = "Robin" });
        });
        game.Until(static () => Team.IsKnown && VantleChestManager.IsUnlockedLevel);
    }

    /// <summary>
    /// Only what the game or the service has stored survives this, which is what the tests with
    /// losses rely on.
    /// </summary>
    void Kill()
    {
        game.Kill();
        Start();
    }

    // The service does what it's asked, but its answer to the call with this number gets lost, counted from now. 0 loses none.
    void LoseAnswer(int number) => game.LoseAnswers(path => path.StartsWith("/vantlechest") && --number == 0);

    void Refresh() => Assert.True(game.Await(static () => Chest.RefreshAsync()));
    void Join(string team) => Join(game, team);
    /// <summary>
    /// Takes the first team found, so the text must lead to an open team that needs no request.
    /// </summary>
    static void Join(WholeGame game, string team)
    {
        var found = game.Await(() => Team.SearchTeamAsync(team, null, 1)).data.Teams[0];
        Assert.Equal(DBErrorCode.None, game.Await(() => Team.JoinTeamAsync(found.UId, "")).error);
    }

    // Moves the clock to an hour after the beginning of the next chest.
    void ToNextWeek() => ToNextWeek(game);
    /// <summary>
    /// Starts from the number of the current week, so each call moves on by one week, however much
    /// of this one has passed.
    /// </summary>
    static void ToNextWeek(WholeGame game) => game.Later(new Week(Week.At(game.Now).Number + 1).Start.AddHours(1) - game.Now);

    /// <summary>
    /// Returns what was won, so that callers can add it up or count a goal down with it.
    /// </summary>
    int Win(int trophies = 1)
    {
        Preferences.Together(() => Chest.UpdateVantleChestPoint(trophies));
        return trophies;
    }

    /// <summary>
    /// Compares whole wallets as one text, so a failure shows which goods differ. Both sides must
    /// list the goods in the same order, which `Owned` sees to.
    /// </summary>
    static string Text(Dictionary<string, int> things) => string.Join(' ', things.Select(static t => $"{t.Key}:{t.Value}"));

    int Mine => VantleChestManager.GetMyTrophyCount(Chest.Progress);

    /// <summary>
    /// 16 weeks with 4 prizes each make 64 claims. The number of the lost answer goes through 0 to
    /// 3, and every fifth claim is cut off by a kill, so losses and kills meet in many
    /// combinations.
    /// </summary>
    [Fact]
    public void Every_prize_reaches_the_wallet_once_whatever_gets_lost()
    {
        const int weeks = 16, boxes = 3;
        Start();
        Assert.Equal(DBErrorCode.None, game.Await(static () => Team.CreateMyTeamAsync("Night Owls", "", 3, 0, true)).error);
        for (var week = 0; week < weeks; week++)
        {
            ToNextWeek();
            Refresh();
            // Fills the chest up to its last goal by asking the service directly, in parts of at
            // most 900: a goal of 2000 goes as 900, 900 and 200.
            for (var top = Chest.Progress.LargestGoalCount(); top > 0; top -= 900)
            {
                var part = new QarnVantleChestDataConverter.UpdatePointRequest(Chest.State.EventId, Team.MyData.TeamId, Math.Min(top, 900));
                game.Await(() => QarnVantlechestServerConnector.UpdatePointAsync(TorvaneHelper.SessionKey, part));
            }
            // The game hasn't seen the points that were sent past it, so it has to load the chest
            // again.
            Refresh();
            // Some prizes are claimed only after the chest has ended.
            if (week % 3 == 2) game.Later(TimeSpan.FromDays(6.5));
            // Numbers 0 to 2 are the boxes, and 3 is the prize for the player's place.
            for (var prize = 0; prize <= boxes; prize++)
            {
                // The loop has one variable for all rounds, so the local functions get a copy that
                // stays with this prize.
                var own = prize;
                Task<bool> Claim() => own < boxes ? Chest.ClaimBoxAsync(own) : Chest.ClaimPlaceAsync();
                bool IsThere() => own < boxes ? Chest.Progress.PublicRewards![own].CanClaim : Chest.IsPlaceRewardable;
                Assert.True(IsThere());
                // Both are noted before the claim, since the claim changes the wallet and may
                // bring the next chest.
                var (expected, chest) = (Owned(), Chest.State.EventId);
                var prizes = own < boxes ? Chest.Progress.PublicRewards![own].Prizes : Chest.Progress.MyPrivateReward!.Prizes;
                foreach (var (id, count) in prizes) expected[id] += count;

                LoseAnswer((week + prize) % 4);
                // The claim isn't awaited here, so that the game can be killed in the middle of
                // it, after 0, 1 or 2 ticks.
                var claim = Claim();
                if ((week * 4 + prize) % 5 == 4)
                {
                    game.Tick(week % 3);
                    Kill();
                }
                else game.Until(() => claim.IsCompleted);
                // From here on answers arrive again, and the game must put right by itself what
                // was lost.
                LoseAnswer(0);
                Refresh();
                // The prize is claimed again only if this chest still offers it. Otherwise it has
                // to be in the wallet already.
                if (Chest.State.EventId == chest && IsThere()) Assert.True(game.Await(Claim));
                Assert.Equal(Text(expected), Text(Owned()));
                Refresh();
                // One more claim must be refused and must leave the wallet as it is.
                if (Chest.State.EventId == chest) Assert.False(game.Await(Claim));
                Assert.Equal(Text(expected), Text(Owned()));
            }
        }
        Assert.Empty(game.Errors);

        static Dictionary<string, int> Owned() => Goods.All.ToDictionary(static g => g.Id, static g => Wallet.GetItemCount(g.Id));
    }

    /// <summary>A player who leaves the box before the service has answered still gets its prizes, and sees them after opening it again.</summary>
    [Fact]
    public void A_claim_goes_on_without_its_popup()
    {
        Start();
        Assert.Equal(DBErrorCode.None, game.Await(static () => Team.CreateMyTeamAsync("Night Owls", "", 3, 0, true)).error);
        ToNextWeek();
        Refresh();
        // `Win` gives one trophy per round, so this stops exactly at the goal of the first box.
        for (var goal = Chest.Progress.PublicRewards![0].GoalCount; goal > 0;) goal -= Win();
        // The trophies reach the chest some time after they're won. Without this wait the refresh
        // could still show the box as locked.
        game.Until(static () => Chest.VantleChestPoint > 0);
        Refresh();
        var (before, prize) = (Coins, Chest.Progress.PublicRewards![0].Prizes[Goods.Coin]);
        game.Services.Faults.Next(Fault.Late, "/vantlechest", seconds: 3);
        var popup = new SceneObject();
        game.World.Add(popup);
        // The claim belongs to the popup's object, which is destroyed while the answer is on its
        // way. Its result is dropped, as nobody is left to receive it.
        _ = Flow.Run(popup, static () => Chest.ClaimBoxAsync(0));
        popup.Destroy();
        // The player comes back before the answer, and presses again.
        Assert.True(game.Await(static () => Chest.ClaimBoxAsync(0)));
        // Two claims were made, but the coins have grown by one prize.
        Assert.Equal(before + prize, Coins);
    }

    /// <summary>A player who doesn't wait for a silent service gets the box's prizes later.</summary>
    [Fact]
    public void A_claim_without_an_answer_keeps_nobody_at_his_box()
    {
        Start();
        Assert.Equal(DBErrorCode.None, game.Await(static () => Team.CreateMyTeamAsync("Night Owls", "", 3, 0, true)).error);
        ToNextWeek();
        Refresh();
        for (var goal = Chest.Progress.PublicRewards![0].GoalCount; goal > 0;) goal -= Win();
        game.Until(static () => Chest.VantleChestPoint > 0);
        Refresh();
        var (before, box) = (Coins, Chest.Progress.PublicRewards![0]);
        // The task isn't awaited, because the popup stays open while the test clicks on it.
        _ = game.Run(() => VantleChestRewardPopup.Ask(new(0, VantleChestPopup.GetRewardInfoFromChestProgress([box]))));
        game.Tick(60);
        // Clicks on the box itself, on its prizes, and where its button was a moment ago don't close the popup.
        Click(Camera.Stage / 2);
        // The place is noted before the press, since the button may be gone when the second click
        // lands there.
        var button = game.Find("OpenChest")!.Bounds.Center;
        game.Press("OpenChest");
        game.Tick(50);
        Click(button);
        game.Until(() => game.Find("Claim") is { IsActive: true });
        game.Tick(30);
        Click(game.World.Root.GetAllInChildren<UIRewardDisplayItem>()[0].Bounds.Center);
        // The delay must be longer than the ticks up to the check of the coins below, or the prize
        // would be there before the player has left.
        game.Services.Faults.Next(Fault.Late, "/vantlechest", seconds: 8);
        game.Press("Claim");
        game.Tick(150);
        game.Press(Key.Escape);
        game.Tick(60);
        Assert.True(game.Run(NoPopup));
        Assert.Equal(before, Coins);
        // No popup is open any more, so the prize has to arrive without one.
        game.Until(() => Coins == before + box.Prizes[Goods.Coin]);

        // A click is a press and a release at the same point. The ticks afterwards give a popup
        // that would wrongly close the time to do so.
        void Click(Vector2 at)
        {
            foreach (var kind in new[] { InputKind.PointerDown, InputKind.PointerUp })
                game.Run(() => Input.Current.Report(new(kind, at, Button: 1)));
            game.Tick(60);
        }
    }

    /// <summary>
    /// The wins bring 1, 2 and 3 trophies in turn, 120 in all over 60 rounds. Meanwhile answers get
    /// lost, the pauses last 0 to 6 ticks, and each tenth win is followed by a kill.
    /// </summary>
    [Fact]
    public void Every_trophy_counts_once_whatever_gets_lost()
    {
        Start();
        Join("Moss and");
        ToNextWeek();
        Refresh();
        var won = 0;
        for (var win = 0; win < 60; win++)
        {
            // Each round sets the loss anew, so the number counts from this win and not from the
            // start of the test.
            LoseAnswer(win % 4);
            won += Win(1 + win % 3);
            game.Tick(win % 7);
            if (win % 10 == 9) Kill();
        }
        LoseAnswer(0);
        // Trophies that still wait get several chances to be sent before they're counted.
        for (var i = 0; i < 3; i++)
        {
            Refresh();
            game.Tick(20);
        }
        Refresh();
        Assert.Equal(won, Mine);
        Assert.Empty(game.Errors);
    }

    /// <summary>The game is left open for weeks. New trophies go to the chest that runs then, once the player has claimed what waited in the old one.</summary>
    [Fact]
    public void A_game_that_was_left_open_goes_on_with_the_present_chest()
    {
        Start();
        Assert.Equal(DBErrorCode.None, game.Await(static () => Team.CreateMyTeamAsync("Night Owls", "", 3, 0, true)).error);
        ToNextWeek();
        Refresh();
        var old = Chest.State.EventId;
        for (var goal = Chest.Progress.PublicRewards![0].GoalCount; goal > 0;) goal -= Win();
        game.Until(static () => Chest.VantleChestPoint > 0);
        // Two weeks pass, so the old chest isn't followed directly by the present one: a whole
        // chest lies between them.
        ToNextWeek();
        ToNextWeek();
        var won = Win(2) + Win(3);
        game.Tick(60);
        // The old chest stays in view because its box is still unclaimed, although 5 new trophies
        // have been won since.
        Assert.Equal(old, Chest.State.EventId);
        Assert.True(Chest.IsOver && Chest.HasReward);
        Assert.True(game.Await(static () => Chest.ClaimBoxAsync(0)));
        game.Until(static () => !Chest.IsOver);
        game.Tick(30);
        Refresh();
        // Exactly the 5 new trophies are in the present chest, and none of those from the old one.
        Assert.Equal(won, Mine);
        Assert.Empty(game.Errors);
    }

    /// <summary>The boxes open at 10, 20 and 30 trophies.</summary>
    [Theory]
    [InlineData(25, 0, 0, false, "Collect 5 trophies as a team to open the chest!")]
    [InlineData(6, 4, 0, false, "Collect 24 trophies as a team to open the chest!")]
    [InlineData(25, 4, 0, false, "Collect 5 trophies as a team to open the chest!")]
    [InlineData(30, 4, 2, false, "Your team has filled the chest. Open it!")]
    [InlineData(30, 4, 3, true, "Congratulations! You opened the chest!")]
    [InlineData(30, 0, 0, false, "Cheer up! You can do better next time!")]
    public void The_page_says_what_opens_the_chest(int trophies, int own, int opened, bool isOver, string message)
    {
        // The missing trophies are counted to the last box, not the next: with 6 trophies the
        // message asks for 30 - 6 = 24, although the first box opens at 10.
        var boxes = Enumerable.Range(1, 3).Select(i => new PublicReward([], "", i * 10, trophies >= i * 10, null)).ToArray();
        foreach (var box in boxes[..opened]) box.UpdateClaimInfo(true);
        // The account must be ready before the member below is made, since that takes the player's
        // own `UserId`.
        Start();
        // The same full chest gives different messages: a player with 4 trophies of his own is
        // told to open it, one with none is only cheered up.
        Assert.Equal(message, VantleChestPopup.MessageOf(new()
        {
            TotalPoints = trophies,
            PublicRewards = boxes,
            Members = [new(TorvaneHelper.UserId, "", own, default)],
            CanAccessPublicReward = true,
        }, isOver));
    }

    /// <summary>An odd number of coins is read as 0. Any other mistake throws, which costs only this answer.</summary>
    [Theory]
    [InlineData("coin:5:9", 5), InlineData("coin:abc", 0), InlineData("coin:3|hammer:2", 3)]
    [InlineData("coin:1|coin:2", null), InlineData("coin", null), InlineData("", null)]
    public void Prizes_are_read_as_they_are_written(string text, int? coins)
    {
        // Null stands for a text that must throw. Entries are parted by `|` and read as name and
        // count: a third value is ignored, while a repeated name, a missing count or an empty text
        // throws.
        if (coins is { } count) Assert.Equal(count, QarnVantleChestDataConverter.ConvertItemFromResponseItem(text)["coin"]);
        else Assert.ThrowsAny<Exception>(() => QarnVantleChestDataConverter.ConvertItemFromResponseItem(text));
    }

    // Opens a game whose player has founded a team, at the beginning of the team's first whole week.
    static WholeGame Founder()
    {
        // The caller has to dispose the game that this returns.
        var lobby = new WholeGame { IsOnline = true, Cleared = 40 }.Open();
        lobby.Rest();
        Team.GetVantle().MyUserName = "Robin";
        Assert.Equal(DBErrorCode.None, lobby.Await(static () => Team.CreateMyTeamAsync("Night Owls", "", 3, 0, true)).error);
        ToNextWeek(lobby);
        lobby.Rest();
        lobby.Await(static () => Chest.RefreshAsync());
        return lobby;
    }

    [Fact]
    public void How_a_chest_ended_shows_itself_once_and_not_at_each_start()
    {
        using var lobby = Founder();
        // The player needs a share in the chest, so that its end has something to show.
        Preferences.Together(static () => Chest.UpdateVantleChestPoint(1));
        lobby.Tick(60);
        lobby.Later(Week.At(lobby.Now).End.AddHours(1) - lobby.Now);
        // Other popups may come first. They're sent away until the chest's own stands in front.
        lobby.Until(() =>
        {
            if (PopupManager.CurrentPopup is not VantleChestPopup) lobby.SendAway();
            return IsAt(nameof(VantleChestPopup));
        });
        lobby.Tick(120);
        lobby.Press("Close");
        lobby.Restart();
        // One look wouldn't do, as the popup could come at a later rest.
        for (var i = 0; i < 20; i++)
        {
            lobby.Rest();
            lobby.Tick(30);
            Assert.False(PopupManager.CurrentPopup is VantleChestPopup);
        }
    }

    /// <summary>The lobby loads the ended chest once more before it opens it. Meanwhile the player opens it, and closes it later.</summary>
    [Fact]
    public void A_chest_that_the_player_has_closed_doesnt_open_again()
    {
        using var lobby = Founder();
        Preferences.Together(static () => Chest.UpdateVantleChestPoint(1));
        lobby.Tick(60);
        lobby.Later(Week.At(lobby.Now).End.AddHours(1) - lobby.Now);
        lobby.Until(static () => PopupManager.CurrentPopup is DailyRewardPopup);
        // The chest needn't wait for another visit.
        LevelPage.Visits++;
        var isLoaded = false;
        // Loses nothing, as the condition ends in `false`. It only notes that the game has asked
        // the service for the chest.
        lobby.LoseAnswers(path => path.StartsWith("/vantlechest") && (isLoaded = true) && false);
        // The delay leaves the player time to open the chest himself while the lobby still waits
        // for its answer.
        lobby.Services.Faults.Next(Fault.Late, "/vantlechest", times: 2, seconds: 1);
        lobby.Until(() =>
        {
            lobby.SendAway();
            return isLoaded;
        });
        _ = VantleChestPopup.Ask();
        lobby.UntilAt(nameof(VantleChestPopup));
        lobby.Tick(120);
        lobby.Press("Close");
        // By now the lobby has had its late answer and could have opened the chest a second time.
        lobby.Tick(120);
        Assert.Null(PopupManager.CurrentPopup);
    }

    /// <summary>The start counts a win that a kill has cut off, before the game knows whether the player has a team.</summary>
    [Fact]
    public void What_was_won_without_a_team_fills_no_chest()
    {
        using var lobby = new WholeGame { IsOnline = true, Cleared = 40 }.Open();
        ToNextWeek(lobby);
        // The restart brings back the short time in which the team isn't known yet, and the win
        // below has to fall into it.
        lobby.Restart();
        Assert.False(Team.IsKnown);
        Win();
        lobby.Rest();
        Team.GetVantle().MyUserName = "Robin";
        Assert.Equal(DBErrorCode.None, lobby.Await(static () => Team.CreateMyTeamAsync("Night Owls", "", 3, 0, true)).error);
        // The first look may let waiting trophies go to the chest, and only the second would then
        // show them.
        for (var look = 0; look < 2; look++)
        {
            lobby.Await(static () => Chest.RefreshAsync());
            lobby.Tick(60);
        }
        Assert.Equal((true, false, 0), (Chest.IsKnown, Chest.IsOver, Mine));
    }

    /// <summary>The prizes that wait in the team's chest would be lost.</summary>
    [Fact]
    public void Whoever_leaves_his_team_is_asked_at_once()
    {
        using var lobby = Founder();
        // Fills the first box without claiming it, so that leaving the team would cost something.
        for (var goal = Chest.Progress.PublicRewards![0].GoalCount; goal > 0;) goal -= Win();
        lobby.Tick(120);
        lobby.Await(static () => Chest.RefreshAsync());
        Assert.True(Chest.HasReward);
        TeamInfoPopup.OpenPopup(Team.MyData.TeamId, "");
        lobby.UntilAt(nameof(TeamInfoPopup));
        lobby.Press("Leave");
        lobby.UntilAt(nameof(CommonTwoButtonPopup));
    }

    /// <summary>The player sees the next chest as soon as the old one is empty.</summary>
    [Fact]
    public void The_next_chest_needs_no_greeting()
    {
        using var lobby = new WholeGame { IsOnline = true, Cleared = 40 }.Open();
        lobby.Rest();
        Team.GetVantle().MyUserName = "Robin";
        Join(lobby, "Moss");
        ToNextWeek(lobby);
        lobby.Rest();
        lobby.Await(static () => Chest.RefreshAsync());
        Preferences.Together(static () => Chest.UpdateVantleChestPoint(1));
        lobby.Tick(60);
        ToNextWeek(lobby);
        // The popup of the ended chest opens by itself.
        lobby.Until(() =>
        {
            if (PopupManager.CurrentPopup is not VantleChestPopup) lobby.SendAway();
            return IsAt(nameof(VantleChestPopup));
        });
        // Each round opens, claims and returns to the chest's page. `IsOver` becomes false once
        // nothing is left in the old chest and the next one has taken its place.
        while (Chest.IsOver)
        {
            foreach (var button in new[] { "OpenBox", "OpenChest", "Claim" }) lobby.Press(button);
            lobby.UntilAt(nameof(VantleChestPopup));
            lobby.Tick(60);
        }
        lobby.Press("Close");
        // "Next" would stop in the lobby for a new gift of the pass.
        PremiumPassManager.Instance.AddProgress(1000);
        PremiumPassManager.Instance.Unseen = 0;
        _ = PremiumPassManager.Instance.UpdateNewStep();
        for (var level = 41; level < 44; level++)
        {
            lobby.Enter(level);
            lobby.Win();
            lobby.UntilAt("ClearPopup");
            lobby.Press("Next");
            // The check stands inside the condition, so the chest's popup is noticed even if it
            // appears only briefly between other popups.
            lobby.Until(() =>
            {
                Assert.False(IsAt(nameof(VantleChestPopup)));
                if (PopupManager.CurrentPopup is not ReadyPopup) lobby.SendAway();
                return IsAt(nameof(ReadyPopup));
            });
            lobby.SendAway();
        }
    }
}

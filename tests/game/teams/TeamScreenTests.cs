/*
 * Plays the whole game through its screens and checks what a player sees of teams, chat and ranks.
 * Each test gets an opened game from Robin, and disposes it at the end. It then mixes direct calls
 * to the TeamDBController, which stand for things done elsewhere or save a long way through the
 * menus, with presses, typing and scrolling. Between the steps the test has to let time pass with
 * Tick, Rest or Until, since screens follow the data only later. The results are read from the
 * elements on the screen or from the controller.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Leagues.Leaderboard;
using Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Game.Teams.Service.Screens;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Teams;

public sealed class TeamScreenTests
{
    /// <summary>
    /// Asks for the instance at each use instead of keeping one, and being static it can be used in
    /// static lambdas.
    /// </summary>
    static TeamDBController teams => TeamDBController.Instance;

    /// <summary>
    /// The name is set only after the controller says IsKnown. The test of the ranks finds the
    /// player's row by this name. The caller owns the game and has to dispose it.
    /// </summary>
    static WholeGame Robin()
    {
        var game = new WholeGame { IsOnline = true, Cleared = 60 }.Open();
        game.Rest();
        game.Until(static () => teams.IsKnown);
        teams.GetVantle().MyUserName = "Robin";
        return game;
    }

    [Fact]
    public void Escape_closes_the_menu_and_then_the_team()
    {
        using var game = Robin();
        game.Await(() => teams.CreateMyTeamAsync("Night Owls", "", 1, 0, false));
        // The guest exists only in this object and isn't in the team's data. That is enough to
        // open the menu for them.
        TeamMember guest = new() { UserId = "guest", UserName = "Ada", Rank = MemberRank.Member };
        TeamInfoPopup.OpenPopup(teams.TeamData.UId, "");
        game.UntilAt(nameof(TeamInfoPopup));
        ((TeamInfoPopup)PopupManager.CurrentPopup!).OnClickTeamMember(guest, Camera.Stage / 2);
        game.Tick(30);
        Assert.NotNull(game.Find("Kick"));
        // The menu lies over the popup, so the first Escape may take only the menu. The popup goes
        // with the last one.
        game.Press(Key.Escape);
        game.Tick(30);
        Assert.True(IsAt(nameof(TeamInfoPopup)) && game.Find("Kick") == null);
        ((TeamInfoPopup)PopupManager.CurrentPopup!).OnClickTeamMember(guest, Camera.Stage / 2);
        // The team has changed, and the guest is no longer part of it.
        TeamDBController.OnMyDataValueChanged.ThrottleInvoke(teams.MyData, teams.TeamData);
        // Listeners of a throttled event may hear of it only in a later tick, and the menu needs
        // some more to disappear.
        game.Tick(30);
        Assert.Null(game.Find("Kick"));
        game.Press(Key.Escape);
        game.Until(NoPopup);
        Assert.Empty(game.Errors);
    }

    /// <summary>Other messages have come since the players asked to join.</summary>
    [Fact]
    public void Who_answers_one_of_those_who_want_to_join_finds_the_next()
    {
        using var game = Robin();
        game.Await(() => teams.CreateMyTeamAsync("Night Owls", "", 1, 0, true));
        // The requests come only once the player has opened the chat.
        game.Press("Team");
        game.Press("Home");
        // Counts the requests in the data and not on the screen, where a row may be scrolled out
        // of sight.
        int Waiting() => teams.Chats.Count(static c => c.Type == ChatType.JoinRequest);
        // Two requests are needed: one to answer and one to be found afterwards. The loop stops as
        // soon as both wait, and after 20 days at the latest.
        for (var day = 0; day < 20 && Waiting() < 2; day++)
        {
            game.Later(TimeSpan.FromDays(1));
            game.Rest();
        }
        // These messages push the requests up and out of sight, so the player has to scroll back
        // to them.
        for (var i = 0; i < 20; i++) game.Await(() => teams.SendNormalChatMessageAsync($"Hello {i}!"));
        game.Press("Team");
        for (var i = 0; i < 40 && game.Find("Accept") == null; i++) game.Scroll(3);
        game.Press("Accept");
        game.Tick(400);
        Assert.True(Waiting() > 0);
        // The test hasn't scrolled since the answer, so the list itself must have kept the next
        // request in view.
        Assert.NotNull(game.Find("Accept"));
    }

    /// <summary>The draft stays while the player looks at other pages.</summary>
    [Fact]
    public void What_was_written_to_one_team_doesnt_go_to_the_next()
    {
        using var game = Robin();
        // Takes the chat field that is active now, and fails if there is none.
        string Draft() => game.World.Root.GetAllInChildren<TextField>().Find(static f => f.IsActive && f.Name == "Chat")!.Text;
        game.Await(() => teams.CreateMyTeamAsync("Night Owls", "", 1, 0, false));
        game.Press("Team");
        game.Type("The key is under the mat");
        game.Press("Home");
        game.Tick(60);
        game.Press("Team");
        game.Tick(60);
        Assert.Equal("The key is under the mat", Draft());
        // Up to here the draft had to outlast a change of page. Now the team changes, and the
        // draft must go with the old one.
        game.Await(teams.LeaveTeamAsync);
        game.Tick(60);
        game.Await(() => teams.CreateMyTeamAsync("Early Birds", "", 1, 0, false));
        game.Tick(60);
        Assert.Equal("", Draft());
    }

    /// <summary>What couldn't be sent comes back into the field. If the message is in the chat after all, only the service's answer was lost.</summary>
    [Fact]
    public void A_message_that_has_arrived_after_all_isnt_offered_again()
    {
        using var game = Robin();
        game.Await(() => teams.CreateMyTeamAsync("Night Owls", "", 1, 0, false));
        game.Press("Team");
        string Draft() => game.World.Root.GetAllInChildren<TextField>().Find(static f => f.IsActive && f.Name == "Chat")!.Text;
        // The service gets the message, but the game doesn't hear that it did.
        game.LoseAnswers(static path => path.Contains("/socket"));
        game.Type("Hello!");
        game.Press("Send");
        game.Until(() => Draft() == "Hello!");
        var chat = game.World.Root.GetInChildren<TeamChatUI>()!;
        // Both messages have the same text and differ only in the sender. The guest's comes first
        // and must leave the draft alone. Only the player's own proves that the message has
        // arrived, and it empties the field, so the order can't be turned round.
        foreach (var (sender, draft) in new[] { ("guest", "Hello!"), (teams.MyData.UId!, "") })
        {
            chat.UpdateChat([new() { UId = "1", SenderId = sender, Message = "Hello!", Type = ChatType.Normal, SendTime = game.Now.UtcDateTime }]);
            Assert.Equal(draft, Draft());
        }
    }

    [Fact]
    public void Whoever_presses_Accept_twice_lets_a_player_in_once()
    {
        using var game = Robin();
        game.Await(() => teams.CreateMyTeamAsync("Night Owls", "", 1, 0, true));
        game.Press("Team");
        // Waits at most 120 times 60 ticks for somebody to ask. The team is closed, so players
        // have to.
        for (var waited = 0; game.Find("Accept") == null && waited < 120; waited++) game.Tick(60);
        // Keeps the button itself, because looking it up again after the first click might find
        // nothing or the button of another request.
        var accept = game.World.Root.GetAllInChildren<Button>().Find(static b => b.Name == "Accept" && b.IsActive)!;
        // No tick lies between the clicks, so the screen has no chance to take the button away in
        // time.
        for (var click = 0; click < 3; click++) game.World.Run(accept.Click);
        game.Until(() => game.Find("Accept") == null);
        // Leaves time for a second acceptance to show up in the chat, if there were one.
        game.Tick(300);
        var told = game.World.Root.GetAllInChildren<TeamChatSystem>().FindAll(static row => row.title.Text.Contains("was accepted"));
        Assert.Single(told);
    }

    [Fact]
    public void A_message_that_has_gone_is_seen_when_it_comes_back()
    {
        using var game = Robin();
        game.Await(() => teams.CreateMyTeamAsync("Night Owls", "", 1, 0, false));
        game.Press("Team");
        var chat = game.World.Root.GetInChildren<TeamChatUI>()!;
        ChatMessage hello = new() { UId = "1", SenderId = "guest", Message = "Hello!", Type = ChatType.Normal };
        // The same message is there, gone and there again. The typed list at the end gives the
        // array its element type, which the bare brackets can't do.
        foreach (var chats in new[] { [hello], [], new List<ChatMessage> { hello } })
        {
            game.World.Run(() => chat.UpdateChat(chats));
            game.Tick(60);
        }
        // A row that has faded out must be fully visible when it is used again.
        Assert.Equal(1, chat.Object.GetInChildren<TeamChatNormal>()!.Object.Opacity);
    }

    [Fact]
    public void What_is_said_twice_is_read_once_but_for_longer()
    {
        using var game = Robin();
        // 1500 milliseconds are about 90 ticks. The second call comes at tick 80 and lengthens the
        // message to about tick 170. So it is still there once at tick 160, and gone at tick 200.
        for (var time = 0; time < 2; time++)
        {
            Game.Teams.Service.Screens.MessageBoxAnim.Show("No Results!", 1500);
            game.Tick(80);
        }
        Assert.Single(Texts, "No Results!");
        game.Tick(40);
        Assert.DoesNotContain("No Results!", Texts);
        // The message goes when a popup opens. After that it can be shown again.
        Game.Teams.Service.Screens.MessageBoxAnim.Show("No Results!");
        // No popup is open, so Escape brings up the question whether to leave the game.
        game.Press(Key.Escape);
        game.UntilAt(nameof(ExitPopup));
        game.Tick(60);
        Assert.DoesNotContain("No Results!", Texts);
        Game.Teams.Service.Screens.MessageBoxAnim.Show("No Results!");
        game.Tick(30);
        Assert.Single(Texts, "No Results!");
    }

    [Fact]
    public void Whoever_joins_from_the_ranks_stays_there()
    {
        using var game = Robin();
        game.Press("Ranks");
        ExternalFunctionsDelegate.ShowTeamInfoPopup(game.Await(() => teams.SearchTeamAsync("Moss and", null, 1)).data.Teams[0].UId);
        game.Press("Join");
        game.Until(static () => NoPopup() && teams.HasTeam);
        // Gives the game time to change the page, which it mustn't do.
        game.Tick(60);
        Assert.Equal(CoreFlowPageType.Leaderboard, LevelPage.coreFlowPage!.Current);
    }

    [Fact]
    public void A_level_leaves_the_chosen_way_to_a_team_as_it_was()
    {
        using var game = Robin();
        // The sprite behind each of the three tabs shows which one is chosen, so equal names mean
        // an equal choice.
        string[] Plates() => [.. new[] { "JoinTab", "SearchTab", "CreateTab" }.Select(t => game.Find(t)!.GetAllInChildren<Image>()[0].Sprite!.Name)];
        game.Press("Team");
        game.Press("SearchTab");
        var before = Plates();
        game.Enter(level: 5);
        game.Rest();
        game.Press("Team");
        game.Tick(60);
        Assert.Equal(before, Plates());
    }

    /// <summary>If the team refuses, the player can ask again. If it accepts, they are a member.</summary>
    [Theory]
    [InlineData("Grandma's", "Join")]
    [InlineData("The Heather Gate", "Leave")]
    public void A_closed_team_answers_while_he_looks_at_it(string name, string then)
    {
        using var game = Robin();
        var team = game.Await(() => teams.SearchTeamAsync(name, null, 1)).data.Teams[0].UId;
        // The connection is only started here. The team's answer to the request must reach the
        // game while the popup is open.
        _ = teams.ManuallyConnectSocketAsync();
        Assert.Equal(DBErrorCode.PendingJoinRequest, game.Await(() => teams.JoinTeamAsync(team, "")).error);
        TeamInfoPopup.OpenPopup(team, "");
        game.UntilAt(nameof(TeamInfoPopup));
        // While the request is pending the button is still there, but can't be pressed.
        Assert.False(game.Find("Join")!.Enabled);
        // A missing button doesn't match the pattern either, so this waits until the button is
        // both there and enabled.
        game.Until(() => game.Find(then) is { Enabled: true });
    }

    [Fact]
    public void The_ranks_follow_a_player_who_finds_a_team_and_leaves_it()
    {
        using var game = Robin();
        // Gives null both if no active row shows Robin and if the row has no team.
        string? TeamOfHis() => game.World.Root.GetAllInChildren<LeaderboardItem>()
            .Find(static r => r.Object.IsActive && r.Data is TalmorPlayerItemData { Name: "Robin" })?.Data!.TeamId;
        var moss = game.Await(() => teams.SearchTeamAsync("Moss and", null, 1)).data.Teams[0].UId;
        game.Press("Ranks");
        game.Until(() => TeamOfHis() == null);
        game.Await(() => teams.JoinTeamAsync(moss, ""));
        game.Until(() => TeamOfHis() == moss);
        // An item made by hand opens the team's bubble without a search for its row in the list.
        TalmorTeamItemData own = new();
        own.SetData(new TeamItemData { teamId = moss }, 1);
        game.World.Root.GetInChildren<LeaderboardRoot>()!.OnClickLeaderboardItem(own, Camera.Stage / 2);
        game.Tick(30);
        // The bubble goes by itself, but not while the mouse is on its button.
        game.Run(() => Input.Current.Report(new(InputKind.PointerMove, game.Find("VisitTeam")!.Bounds.Center)));
        game.Tick(300);
        game.Press("VisitTeam");
        game.Press("Leave");
        // Red is the button that confirms, here that the player leaves the team.
        game.Press("Red");
        game.Until(() => NoPopup() && TeamOfHis() != moss);
    }

    /// <summary>The list shows the new team in a row that it has used before.</summary>
    [Fact]
    public void A_team_that_lets_him_in_is_pinned_below_the_ranks_at_once()
    {
        using var game = Robin();
        var moss = game.Await(() => teams.SearchTeamAsync("Moss and", null, 1)).data.Teams[0].UId;
        // The page is opened before the player joins, so that its rows are already in use when the
        // team arrives.
        game.Press("Ranks");
        game.Press("Teams");
        game.Press("World");
        game.Tick(60);
        game.Await(() => teams.JoinTeamAsync(moss, ""));
        // It isn't enough that the row holds the right team. It must also lie in OwnRow and fill
        // it exactly, and not keep the place it had in the list.
        game.Until(() => game.World.Root.GetAllInChildren<LeaderboardItem>()
            .Exists(r => r.Data?.TeamId == moss && r.Object.Parent!.Name == "OwnRow" && ((Element)r.Object).Bounds == ((Element)r.Object.Parent).Bounds));
    }
}

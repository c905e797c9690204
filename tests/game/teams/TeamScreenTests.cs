using Glintmoor.Engine;
using Glintmoor.Game.Competition.Leagues.Leaderboard;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Game.Teams.Service.Screens;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Teams;

public sealed class TeamScreenTests
{
    static TeamDBController teams => TeamDBController.Instance;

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
        TeamMember guest = new() { UserId = "guest", UserName = "Ada", Rank = MemberRank.Member };
        TeamInfoPopup.OpenPopup(teams.TeamData.UId, "");
        game.UntilAt(nameof(TeamInfoPopup));
        ((TeamInfoPopup)PopupManager.CurrentPopup!).OnClickTeamMember(guest, Camera.Stage / 2);
        game.Tick(30);
        Assert.NotNull(game.Find("Kick"));
        game.Press(Key.Escape);
        game.Tick(30);
        Assert.True(IsAt(nameof(TeamInfoPopup)) && game.Find("Kick") == null);
        game.Press(Key.Escape);
        game.Until(NoPopup);
        Assert.Empty(game.Errors);
    }

    /// It stays while he looks elsewhere.
    [Fact]
    public void What_was_written_to_one_team_doesnt_go_to_the_next()
    {
        using var game = Robin();
        string Draft() => game.World.Root.GetAllInChildren<Engine.Ui.TextField>().Find(static f => f.IsActive && f.Name == "Chat")!.Text;
        game.Await(() => teams.CreateMyTeamAsync("Night Owls", "", 1, 0, false));
        game.Press("Team");
        game.Type("The key is under the mat");
        game.Press("Home");
        game.Tick(60);
        game.Press("Team");
        game.Tick(60);
        Assert.Equal("The key is under the mat", Draft());
        game.Await(teams.LeaveTeamAsync);
        game.Tick(60);
        game.Await(() => teams.CreateMyTeamAsync("Early Birds", "", 1, 0, false));
        game.Tick(60);
        Assert.Equal("", Draft());
    }

    [Fact]
    public void A_message_that_has_gone_is_seen_when_it_comes_back()
    {
        using var game = Robin();
        game.Await(() => teams.CreateMyTeamAsync("Night Owls", "", 1, 0, false));
        game.Press("Team");
        var chat = game.World.Root.GetInChildren<TeamChatUI>()!;
        ChatMessage hello = new() { UId = "1", SenderId = "guest", Message = "Hello!", Type = ChatType.Normal };
        foreach (var chats in new[] { [hello], [], new List<ChatMessage> { hello } })
        {
            game.World.Run(() => chat.UpdateChat(chats));
            game.Tick(60);
        }
        Assert.Equal(1, chat.Object.GetInChildren<TeamChatNormal>()!.Object.Opacity);
    }

    [Fact]
    public void Whoever_joins_from_the_ranks_is_led_to_his_team()
    {
        using var game = Robin();
        game.Press("Ranks");
        ExternalFunctionsDelegate.ShowTeamInfoPopup(game.Await(() => teams.SearchTeamAsync("Moss and", null, 1)).data.Teams[0].UId);
        game.Press("Join");
        game.Until(static () => NoPopup() && LevelPage.coreFlowPage!.Current == CoreFlowPageType.Team);
        Assert.True(teams.HasTeam);
    }
}

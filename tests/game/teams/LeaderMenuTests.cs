/*
 * Opens the team's page as its leader, then the menu of a member, and checks that each press of
 * Escape closes only what lies in front. The button `Kick` serves as the sign that the menu is
 * open.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Game.Teams.Service.Screens;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Teams;

public sealed class LeaderMenuTests
{
    [Fact]
    public void Escape_closes_the_menu_and_then_the_team()
    {
        using var game = new WholeGame { IsOnline = true, Cleared = 60 }.Open();
        var teams = TeamDBController.Instance;
        game.Rest();
        game.Until(() => teams.IsKnown);
        teams.GetVantle().MyUserName = "Robin";
        game.Await(() => teams.CreateMyTeamAsync("Night Owls", "", 1, 0, false));
        // This member exists only here: the menu is opened for the object itself, so nobody has to
        // join the team.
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
}

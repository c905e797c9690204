/*
 * Copies a `Team` into whichever labels a screen supplies, so that different screens can share the
 * formatting. `Setup` can show any team, but the two click handlers work on the player's own team
 * from `TeamDBController`.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>Shows a team's badge and name, and those other facts for which the screen has a label.</summary>
public sealed class TeamInfoHolder : Component
{
    public required Image badgeImage { get; init; }
    public required Label teamNameText { get; init; }
    public Label? memberCountText { get; init; }
    public Button? infoButton { get; init; }
    public Label? descriptionText { get; init; }
    public Label? teamScoreText { get; init; }
    public Label? reqLevelText { get; init; }
    public Label? teamTypeText { get; init; }
    public Label? teamIdText { get; init; }

    static TeamDBController teams => TeamDBController.Instance;

    protected override void OnWake()
    {
        if (infoButton != null) infoButton.Clicked = OnClickInfo;
    }

    public void Setup(Team team)
    {
        // Without members there is no score to add up. The screen then keeps all it showed before,
        // the name and badge included.
        if (team.Members == null) return;
        badgeImage.Sprite = SpriteCacheHelper.Get(teams.GetTeamBadgeSpriteKey(team.BadgeIndex));
        teamNameText.Text = team.Name;
        Show(memberCountText, $"{team.CurrentMemberCount}/{team.MaxMemberCount}");
        Show(descriptionText, team.Description);
        // The score is the sum of the members' levels with grouped digits: levels of 1200 and 340
        // show as "1,540".
        Show(teamScoreText, team.Members.Values.Sum(static m => m.Level).ToString("N0", CultureInfo.InvariantCulture));
        Show(reqLevelText, team.MinLevel.ToString(CultureInfo.InvariantCulture));
        Show(teamTypeText, team.IsClosed ? "Closed" : "Open");
        Show(teamIdText, team.UId);
    }

    static void Show(Label? label, string text)
    {
        if (label != null) label.Text = text;
    }

    /// <summary>
    /// Opens the player's own team, not the one last passed to `Setup`.
    /// </summary>
    public void OnClickInfo() => TeamInfoPopup.OpenPopup(teams.TeamData.UId, "ByTeams");

    public void OnClickUID()
    {
        if (teamIdText == null) return;
        // Copies the player's own team id, so the button should be visible only while that team is
        // shown, as `TeamInfoPopup.UpdatePopup` ensures.
        World.Get<Clipboard>().Text = teams.TeamData.UId;
        MessageBoxAnim.Show("Team ID Copied!");
    }
}

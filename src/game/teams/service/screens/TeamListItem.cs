/*
 * Builds and fills one row of a team list. Layout is the template: it creates the elements and
 * hands those that change to a TeamListItem on the same row. SetData then writes a team into them,
 * and may do so again and again, since rows are reused. A click on the button or on the row ends
 * in OnClickJoin, which passes the stored team id to the closest ITeamButtonListener among the
 * parents, so the list's owner decides what a click does.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

public interface ITeamButtonListener
{
    void OnClickTeamButton(string teamId);
}

/// <summary>A team's line in a list, with a button to look at it.</summary>
public sealed class TeamListItem : Recycler, IPressable
{
    /// <summary>
    /// TeamsUI also uses this as the cell height of its pooled list, so layout and cells change
    /// together.
    /// </summary>
    public const float Height = 96;

    public required Label memberCount { get; init; }
    public required Label teamName { get; init; }
    public required Image teamBadge { get; init; }
    public required Element closedSign { get; init; }
    public required Button btn { get; init; }
    string teamId = "";

    static TeamDBController teams => TeamDBController.Instance;

    /// <summary>
    /// Sets each part that differs between teams, the closed sign and button state included,
    /// because a reused row still holds the values of its former team. With 12 of 30 members the
    /// count reads "12/30".
    /// </summary>
    public void SetData(Team team)
    {
        teamId = team.UId;
        teamName.Text = team.Name;
        teamBadge.Sprite = SpriteCacheHelper.Get(teams.GetTeamBadgeSpriteKey(team.BadgeIndex));
        memberCount.Text = $"{team.CurrentMemberCount}/{team.MaxMemberCount}";
        closedSign.Active = team.IsClosed;
        // Asked at each fill, so a request sent in the meantime shows once the list is drawn
        // again.
        var isPending = teams.IsPendingTeamId(teamId);
        // With a pending request the button is off, and lets clicks through to the row.
        (btn.Enabled, btn.TakesTouch, btn.Text) = (!isPending, !isPending, isPending ? "Pending" : "View");
    }

    protected override void OnWake() => btn.Clicked = OnClickJoin;
    public void OnPointerClick(PointerEvent e) => OnClickJoin();
    /// <summary>
    /// Without a listener above the row, a click has no effect.
    /// </summary>
    public void OnClickJoin() => Object.GetComponentInParentRecursive<ITeamButtonListener>()?.OnClickTeamButton(teamId);

    /// <summary>
    /// The name must match the one that TeamsUI gives its PooledList. Into catches elements while
    /// the tree is built, so that the last With can fill the required members.
    /// </summary>
    [Template("Vantle_TeamListItem")]
    static SceneObject Layout() => new Element
    {
        Width = 576, Height = Height,
        Children =
        [
            new Element
            {
                Stretch = true, TakesTouch = true,
                Children =
                [
                    new Image("team_member_list_bg") { Stretch = true, TakesTouch = false },
                    new Image { Left = 14, Top = 8, Width = 76, Height = 76, TakesTouch = false }.Into(out var badge),
                    new Label("", TextStyle.Heading.At(27))
                    {
                        Left = 104, Width = 300, Top = 12, Height = 38, Align = Align.Start, ReadsTags = false,
                    }.Into(out var name),
                    new Row
                    {
                        Left = 102, Top = 50, Height = 32, Spacing = 6,
                        Children =
                        [
                            new Image("icon-users") { Width = 28, Height = 28, TakesTouch = false },
                            new Label("", TextStyle.Body.At(21)).Into(out var count),
                            new Row
                            {
                                Height = 32, Spacing = 4, Padding = new(14, 0, 0, 0),
                                Children =
                                [
                                    new Image("icon-lock") { Width = 26, Height = 26, TakesTouch = false },
                                    new Label("Closed", TextStyle.Body.At(21)),
                                ],
                            }.Into(out var closed),
                        ],
                    },
                    new Button("View", ButtonStyle.Secondary)
                    {
                        Right = 16, Top = 15, Width = 134, Height = 62,
                        TextSize = 25, Sound = "vantle_button_click", Name = "View",
                    }.Into(out var button),
                ],
            }.With(new ButtonTweener { tweenDuration = .5f }),
        ],
    }.With(new TeamListItem { memberCount = count, teamName = name, teamBadge = badge, closedSign = closed, btn = button });
}

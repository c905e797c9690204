/*
 * Holds two popups for changing a team and the cell that one of them uses. `TeamEditPopup` loads
 * the player's team into a `TeamEditHolder` on entry, and saves through `EditTeam` only if
 * something differs. `SelectBadgePopup`, which the holder opens, lists the badges in a pooled
 * list, and a click on a `BadgeSelectButton` closes it with that badge's index as the answer.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>Lets leaders change their team. The answer is true if something has changed.</summary>
public sealed class TeamEditPopup : BasePopupHandler, ITeamEditListener
{
    readonly TeamEditHolder teamEditHolder = new() { IsNameFixed = true };
    readonly Button saveButton = new("Save") { Bottom = 32, Width = 260, Height = 92, TextSize = 38, Name = "Save" };

    static TeamDBController teams => TeamDBController.Instance;

    /// <summary>
    /// The lambda reads `teamData` at the click, so it gets the latest edits and not the state at
    /// construction.
    /// </summary>
    public TeamEditPopup() => saveButton.Clicked = () => Flow.Run(() => EditTeam(TeamCreateUI.Trimmed(teamEditHolder.teamData)));

    public override SceneObject Tree()
    {
        var editor = teamEditHolder.Tree();
        editor.Top = 76;
        return Page(580, 660, new Ribbon("Edit team"), true, editor, saveButton);
    }

    /// <summary>
    /// Starts from the player's own team in `TeamDBController` each time, whatever parameter the
    /// popup was opened with.
    /// </summary>
    protected override void Enter() => teamEditHolder.Setup(teams.TeamData, this);
    /// <summary>
    /// `Setup` calls this too, which gives the button its starting state.
    /// </summary>
    public void OnChangedTeamName(string str) => saveButton.Enabled = str.Length > 2;
    public void OnChangedDescription(string str) { }

    async Task EditTeam(Team team)
    {
        if (TeamCreateUI.HasBadWord(team)) return;
        // The name is neither compared nor sent, as it is fixed here. Tuples compare by value, so
        // changing a setting and then changing it back counts as no change, and so does adding a
        // space after an already trimmed description.
        static (int, string, bool, int) ChoicesIn(Team t) => (t.BadgeIndex, t.Description, t.IsClosed, t.MinLevel);
        if (ChoicesIn(team) == ChoicesIn(teams.TeamData))
        {
            // Closes without the answer true, which lets `TeamInfoPopup.OnClickEdit` skip its
            // refresh.
            PopupUtility.Close();
            return;
        }
        var error = (await Loading.While(() => teams.EditTeamAsync(team.BadgeIndex, team.Description, team.IsClosed, team.MinLevel))).error;
        if (error == DBErrorCode.None) PopupUtility.Close(true);
        else MessageBoxAnim.Tell(error);
    }
}

/// <summary>Shows all badges that a team can have. The answer is the chosen one's index, from 0 on.</summary>
public sealed class SelectBadgePopup : BasePopupHandler
{
    /// <summary>
    /// Valid indices in the list run from 0 to 94.
    /// </summary>
    public const int TotalBadgeCount = 95;

    readonly PooledList<BadgeSelectButton> tableView = new(
        "Vantle_BadgeSelectButton", new(100, 100), static (button, i) => button.SetData(i))
    {
        Left = 36, Width = 508, Top = PopupFrame.PageTop, Bottom = PopupFrame.PageBottom, Name = "Badges",
        spacing = new(2, 6), contentTopPadding = 49, contentBottomPadding = 18,
    };

    public override SceneObject Tree() => Page(540, 860, new Ribbon("Choose a badge"), true, tableView, new PopupFrame());
    protected override void Enter() => tableView.Show(TotalBadgeCount, true);

    public override void OnWillLeave()
    {
        base.OnWillLeave();
        tableView.ClearAllCells();
    }
}

public sealed class BadgeSelectButton : Recycler
{
    public required Button button { get; init; }
    public required Image image { get; init; }

    /// <summary>
    /// Cells are reused for other indices, so everything that depends on the index has to be set
    /// again here, the click handler included.
    /// </summary>
    public void SetData(int index)
    {
        image.Sprite = SpriteCacheHelper.Get(TeamDBController.Instance.GetTeamBadgeSpriteKey(index));
        // Names count from 1, so index 0 is "Badge1".
        button.Name = $"Badge{index + 1}";
        // The boxed index is what `TeamEditHolder.OnClickBadgeBrowse` awaits and tests with `is
        // int`.
        button.Clicked = () => PopupUtility.Close(index);
    }

    [Template("Vantle_BadgeSelectButton")]
    static SceneObject Layout() => new Element
    {
        Width = 100, Height = 100,
        Children =
        [
            new Button(new Image { Width = 92, Height = 92, TakesTouch = false }.Into(out var image))
            {
                Stretch = true, Sound = "vantle_button_click",
            }.Into(out var button),
        ],
    }.With(new BadgeSelectButton { button = button, image = image });
}

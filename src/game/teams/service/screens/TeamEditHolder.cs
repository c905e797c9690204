/*
 * Holds the form that both `TeamCreateUI` and `TeamEditPopup` put on their screens. Its state is
 * `teamData`, and each input handler replaces that with a changed copy and refreshes the matching
 * label. `Tree` builds the layout and connects the controls, and `Setup` then fills them from
 * `teamData` and sets the listener. The owner reads `teamData` when it wants to save, as this
 * class sends nothing itself.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>
/// Gets the text after each change and also once from each `Setup`, so an implementer can derive
/// its starting state here, as `TeamEditPopup` does for its save button.
/// </summary>
public interface ITeamEditListener
{
    void OnChangedTeamName(string str);
    void OnChangedDescription(string str);
}

/// <summary>The form for everything about a team that its leader decides.</summary>
public sealed class TeamEditHolder : Component
{
    /// <summary>
    /// `LongestName` and `LongestDescription` serve both as the fields' limits and as the second
    /// number in the counters, so the two can't drift apart.
    /// </summary>
    const int LongestName = 20, LongestDescription = 100, LevelStep = 50;
    const float Width = 520;

    readonly TextField teamName =
        new() { Left = 150, Width = 370, Top = 26, Height = 68, Limit = LongestName, Placeholder = "Name", Name = "TeamName" };
    readonly TextField teamDesc = new()
    {
        Left = 0, Width = Width, Top = 150, Height = 116,
        Limit = LongestDescription, HasLines = true, TextSize = 22,
        Placeholder = "What is your team like?", Name = "TeamDescription",
    };
    readonly Label nameTextLength = Counter(), descTextLength = Counter(), teamType = Value(), requiredLevelText = Value();
    readonly Label nameNote =
        new("Can't be changed later", TextStyle.Body.At(18)) { Left = 158, Top = 96, Width = 250, Height = 24, Align = Align.Start };
    readonly Image badgeFlag = new() { Width = 116, Height = 116, TakesTouch = false };
    readonly Button badgeBrowseButton;
    readonly Button teamTypeDownButton = Arrow("TypeDown", false), teamTypeUpButton = Arrow("TypeUp", true);
    readonly Button reqLevelDownButton = Arrow("LevelDown", false), reqLevelUpButton = Arrow("LevelUp", true);
    ITeamEditListener? listener;

    /// <summary>
    /// Edits go through `with`, which makes a copy, so the `Team` passed to `Setup` isn't altered
    /// by them. Whoever needs the result must read this property again rather than keep an earlier
    /// value.
    /// </summary>
    public Team teamData { get; private set; } = new();

    static TeamDBController teams => TeamDBController.Instance;
    static Label Counter() => new("", TextStyle.Body.At(18)) { Right = 6, Height = 24, Width = 90, Align = Align.End };
    static Label Value() => new("", TextStyle.Heading.At(27)) { Width = 130 };
    static Button Arrow(string name, bool isUp) =>
        new IconButton(isUp ? "icon-next" : "icon-back", 58) { Name = name, Sound = "vantle_button_click" };

    public TeamEditHolder()
    {
        var face = new Element
        {
            Stretch = true,
            Children = [badgeFlag, new Image("icon-edit") { Right = 4, Bottom = 0, Width = 40, Height = 40, TakesTouch = false }],
        };
        // Made in the constructor because its face contains `badgeFlag`, and a field initializer
        // can't refer to another instance field.
        badgeBrowseButton =
            new Button(face) { Left = 6, Top = 2, Width = 124, Height = 124, Name = "Badge", Sound = "vantle_button_click" };
    }

    public Element Tree()
    {
        (nameTextLength.Top, descTextLength.Top) = (96, 268);
        teamName.Changed = OnChangedTeamName;
        teamDesc.Changed = OnChangedDescription;
        badgeBrowseButton.Clicked = () => Flow.Run(this, OnClickBadgeBrowse);
        reqLevelDownButton.Clicked = () => OnClickRequiredLevel("left");
        reqLevelUpButton.Clicked = () => OnClickRequiredLevel("right");
        // There are only two types, so both arrows do the same: they switch to the other one.
        teamTypeDownButton.Clicked = teamTypeUpButton.Clicked = OnClickTeamType;
        return new Element
        {
            Width = Width, Height = 464,
            Children =
            [
                badgeBrowseButton, teamName, nameNote, nameTextLength, teamDesc, descTextLength,
                Line("Who may join?", 312, teamTypeDownButton, teamType, teamTypeUpButton),
                Line("Required level", 394, reqLevelDownButton, requiredLevelText, reqLevelUpButton),
            ],
        }.With(this);
    }

    static Element Line(string text, float top, Button down, Label value, Button up) => new()
    {
        Left = 0, Right = 0, Top = top, Height = 66,
        Children =
        [
            new Label(text, TextStyle.Body.At(24)) { Left = 6, Width = 230, Align = Align.Start },
            new Row { Right = 0, Height = 66, Spacing = 4, Children = [down, value, up] },
        ],
    };

    public void Setup(Team team, ITeamEditListener listener)
    {
        // Must come first, since the other overload fills the form from `teamData`.
        teamData = team;
        Setup(listener);
    }

    public void Setup(ITeamEditListener listener)
    {
        // Set before the handlers below run, because they pass the starting texts on to it.
        this.listener = listener;
        (teamName.Text, teamDesc.Text) = (teamData.Name, teamData.Description);
        // Called directly so that the counter and the listener are up to date even before the
        // player types.
        OnChangedTeamName(teamData.Name);
        OnChangedDescription(teamData.Description);
        ShowBadge();
        ShowType();
        ShowLevel();
    }

    /// <summary>Set for a team that exists: its name can't be changed any more.</summary>
    public bool IsNameFixed { set => (teamName.IsReadOnly, teamName.Opacity, nameNote.Text) = (value, value ? .6f : 1, "The name stays"); }

    public void ChooseBadge(int index)
    {
        // Takes the index as it is, without a range check. The callers pass a random starting
        // index or the one picked in `SelectBadgePopup`.
        teamData = teamData with { BadgeIndex = index };
        ShowBadge();
    }

    void ShowBadge() => badgeFlag.Sprite = SpriteCacheHelper.Get(teams.GetTeamBadgeSpriteKey(teamData.BadgeIndex));
    void ShowType() => teamType.Text = teamData.IsClosed ? "Closed" : "Open";
    void ShowLevel() => requiredLevelText.Text = teamData.MinLevel.ToString(CultureInfo.InvariantCulture);

    void OnChangedTeamName(string str)
    {
        teamData = teamData with { Name = str };
        // A name such as "Owls" gives "4/20". The length is that of the raw text, so spaces at the
        // ends count here although they are trimmed before saving.
        nameTextLength.Text = $"{str.Length}/{LongestName}";
        // There is no listener before the first `Setup`.
        listener?.OnChangedTeamName(str);
    }

    void OnChangedDescription(string str)
    {
        teamData = teamData with { Description = str };
        descTextLength.Text = $"{str.Length}/{LongestDescription}";
        listener?.OnChangedDescription(str);
    }

    void OnClickTeamType()
    {
        teamData = teamData with { IsClosed = !teamData.IsClosed };
        ShowType();
    }

    // Changes the level that players need to join. It can't be higher than the player's own.
    void OnClickRequiredLevel(string direction)
    {
        // Going down stops at 0, so 30 becomes 0 and not -20. Going up from 100 gives 150.
        var next = direction == "left" ? Math.Max(0, teamData.MinLevel - LevelStep) : teamData.MinLevel + LevelStep;
        // Only a raise is checked against the player's level. At level 120, a step from 100 to 150
        // shows the message and leaves 100, while a step down is allowed even if the limit is
        // still above the player's level.
        if (next > teamData.MinLevel && teams.MyData.Level < next)
            MessageBoxAnim.Show($"You have to reach level {next}\nto increase required level limit.");
        else teamData = teamData with { MinLevel = next };
        ShowLevel();
    }

    async Task OnClickBadgeBrowse()
    {
        // Any answer that isn't an index, such as null, leaves the badge as it was.
        if (await PopupUtility.ShowAsync(nameof(SelectBadgePopup)) is int index) ChooseBadge(index);
    }

    public void UpdateInfoToDefault()
    {
        // The badge index is kept, so the picture needs no refresh here.
        teamData = teamData with { MinLevel = 0, IsClosed = false };
        teamName.Text = teamDesc.Text = "";
        ShowLevel();
        ShowType();
    }
}

/*
 * Builds two sliding switches, one for the group and one below it for the subgroup, and reports
 * clicks to a listener found among the parents. Tree has to run before Init or RedrawToggles,
 * because it creates the subgroup switch and gives both thumbs their width. A click redraws the
 * switches through RedrawToggles and then tells the listener, while Init only redraws.
 * RedrawToggles also remembers the chosen group button, from which a later subgroup click takes
 * its group.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Game.Competition.Leagues.Leaderboard;

public interface ILeaderboardGroupButtonListener
{
    void OnClickGroupButton(GroupButton btn);
    void OnClickSubGroupButton(SubGroupButton btn);
}

/// <summary>One option of a switch. The switch's thumb lies under the chosen one.</summary>
public abstract class ChoiceButton : Button
{
    readonly Label label;
    readonly float size;

    protected ChoiceButton(string text, string icon, float size) : this(text, new Label(text) { Height = size * 1.6f }, icon, size) { }

    ChoiceButton(string text, Label label, string icon, float size) : base(Pair(icon, size * 1.36f, label))
    {
        (this.label, this.size) = (label, size);
        (Name, Sound) = (text, "Talmor_button_click");
        // SetToggle reads the label and the size, so both fields have to be set by now.
        SetToggle(false);
    }

    static Element Pair(string icon, float size, Label label)
    {
        var picture = new Image(icon) { Width = size, Height = size, KeepsAspect = true, TakesTouch = false };
        return new() { Stretch = true, Children = [new Row { Top = 2, Bottom = 8, Spacing = 8, Children = [picture, label] }] };
    }

    public string Title { set => label.Text = value; }
    public void SetToggle(bool isOn) =>
        label.Style = isOn ? TextStyle.Label.At(size) : TextStyle.BodyOnDark.At(size - 1) with { IsHeading = true };
}

/// <summary>
/// A group created without subgroups gets an empty array, and RedrawToggles then hides the second
/// switch.
/// </summary>
public sealed class GroupButton(Group groupType, string text, string icon, params SubGroup[] supportSubGroupTypes)
    : ChoiceButton(text, icon, 26)
{
    public Group groupType { get; } = groupType;
    public SubGroup[] supportSubGroupTypes { get; } = supportSubGroupTypes;
    public SubGroup defaultSubGroupType => SubGroup.Local;
}

public sealed class SubGroupButton(SubGroup subGroupType, string text, string icon) : ChoiceButton(text, icon, 21)
{
    public SubGroup subGroupType { get; } = subGroupType;
}

/// <summary>Two switches, one for the group and one for the subgroup.</summary>
public sealed class LeaderboardGroupButtonHandler : Component
{
    const double Slides = .2;

    readonly GroupButton[] groupBtns;
    /// <summary>
    /// RedrawToggles writes the country's name on the button at index 0, so Local has to stay
    /// first.
    /// </summary>
    readonly SubGroupButton[] subGroupBtns = [new(SubGroup.Local, "", "icon-flag"), new(SubGroup.Global, "World", "icon-globe")];
    readonly Image groupThumb = new("switch-thumb") { TakesTouch = false }, subGroupThumb = new("switch-thumb-sky") { TakesTouch = false };
    Element subGroups = null!;
    ILeaderboardGroupButtonListener? listener;
    GroupButton? currentGroupBtn;

    public LeaderboardGroupButtonHandler(IReadOnlyCollection<Group> supportGroupTypes)
    {
        GroupButton[] all =
        [
            new(Group.Players, "Players", "icon-user", SubGroup.Local, SubGroup.Global),
            new(Group.Team, "Teams", "icon-users", SubGroup.Local, SubGroup.Global),
            new(Group.Friends, "Friends", "icon-heart"),
        ];
        // The buttons keep the order of the list above, whatever the order of supportGroupTypes.
        // RedrawToggles may only be given a group that is kept here.
        groupBtns = [.. all.Where(b => supportGroupTypes.Contains(b.groupType))];
        foreach (var btn in groupBtns) btn.Clicked = () => OnClickGroup(btn);
        foreach (var btn in subGroupBtns) btn.Clicked = () => OnClickSubGroup(btn);
    }

    public Element Tree() => new Element
    {
        Stretch = true,
        Children = [Groove(560, 76, 47, groupThumb, groupBtns), subGroups = Groove(420, 58, 164, subGroupThumb, subGroupBtns)],
    }.With(this);

    static Element Groove(float width, float height, float top, Image thumb, ChoiceButton[] choices)
    {
        // All choices share the width equally: two subgroups in 420 get 210 each. The thumb gets
        // the same width, and Choose relies on that to work out its position.
        var part = width / choices.Length;
        (thumb.Top, thumb.Height, thumb.Width) = (1, height - 2, part);
        var groove = new Element
        {
            Top = top, Width = width, Height = height,
            Children = [new Image("switch-track") { Stretch = true, TakesTouch = false }, thumb],
        };
        for (var i = 0; i < choices.Length; i++)
        {
            choices[i].Left = i * width / choices.Length;
            choices[i].Width = part;
            choices[i].Top = 0;
            choices[i].Bottom = 0;
            // The choices are added after the track and the thumb, so the thumb lies under them.
            groove.Add(choices[i]);
        }
        return groove;
    }

    public void Init(Group groupType, SubGroup subGroupType)
    {
        // The listener is looked up until one is found and then kept, so later calls only redraw.
        listener ??= Object.GetComponentInParentRecursive<ILeaderboardGroupButtonListener>();
        RedrawToggles(groupType, subGroupType);
    }

    public void RedrawToggles(Group groupType, SubGroup subType)
    {
        currentGroupBtn = Choose(groupBtns, b => b.groupType == groupType, groupThumb);
        // Players and Teams have two subgroups and show the second switch. Friends has none and
        // hides it.
        subGroups.Active = currentGroupBtn.supportSubGroupTypes.Length > 0;
        // The name is set on each redraw, so a change of the country shows at the next one.
        subGroupBtns[0].Title = NameOf(TalmorHelper.Country);
        Choose(subGroupBtns, b => b.subGroupType == subType, subGroupThumb);
    }

    /// <summary>
    /// Styles all choices and moves the thumb under the one that matches. One of them must match,
    /// as the index would otherwise be -1 and the last line would throw.
    /// </summary>
    static T Choose<T>(T[] choices, Predicate<T> isOn, Image thumb) where T : ChoiceButton
    {
        foreach (var choice in choices) choice.SetToggle(isOn(choice));
        var place = Array.FindIndex(choices, isOn);
        // The position counts from the middle of the groove. Two choices of 210 give -105 and 105;
        // with three, the middle one gives 0.
        var x = (place - (choices.Length - 1) / 2f) * thumb.Width;
        // A slide that is still running would go on moving the thumb, so it is stopped before a
        // new position is set.
        Tweens.Current.KillTarget(thumb);
        if (thumb.IsActive) thumb.MoveTo(new(x, thumb.Y), Slides).SetEase(Ease.OutQuad);
        else thumb.X = x;
        return choices[place];
    }

    /// <summary>The country's English name, or "My country" if the device hasn't given a valid code.</summary>
    public static string NameOf(string country)
    {
        try
        {
            var isCode = country.Length == 2 && country == country.ToUpperInvariant();
            // RegionInfo throws an ArgumentException for a code it doesn't know, which leads to
            // the fallback below. Names of up to two letters, such as a repeated code, are refused
            // too. "FR" gives "France", but "fr" never gets as far as the lookup.
            if (isCode && new RegionInfo(country).EnglishName is { Length: > 2 } name && !name.StartsWith("Unknown")) return name;
        }
        catch (ArgumentException) { }
        return "My country";
    }

    void OnClickGroup(GroupButton btn)
    {
        // Choosing a group always goes back to its default subgroup, whichever was chosen before.
        RedrawToggles(btn.groupType, btn.defaultSubGroupType);
        listener?.OnClickGroupButton(btn);
    }

    void OnClickSubGroup(SubGroupButton btn)
    {
        // The group comes from the last redraw, so Init or RedrawToggles must have run before the
        // first click.
        RedrawToggles(currentGroupBtn!.groupType, btn.subGroupType);
        listener?.OnClickSubGroupButton(btn);
    }
}

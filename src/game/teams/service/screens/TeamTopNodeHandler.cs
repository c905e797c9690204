using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

public interface ITeamTopNodeListener
{
    void OnClickTab(TeamTab.TabIndex tabIndex);
}

/// <summary>The buttons for the three ways to a team: join one, search one, create one.</summary>
public sealed class TeamTopNodeHandler : Component
{
    readonly Dictionary<Button, Image> plates = [];
    readonly Button joinButton, searchButton, createButton;
    Button? current;
    ITeamTopNodeListener? listener;

    public TeamTopNodeHandler()
    {
        joinButton = Make("Join", "icon-users");
        searchButton = Make("Search", "icon-search");
        createButton = Make("Create", "icon-flag");
    }

    Button Make(string text, string icon)
    {
        var plate = new Image("team_top_title_bg_dimd") { Stretch = true, TakesTouch = false };
        var words = new Row
        {
            Spacing = 8, Y = 2,
            Children = [new Image(icon) { Width = 30, Height = 30, TakesTouch = false }, new Label(text, TextStyle.Label.At(23))],
        };
        var button = new Button(new Element { Stretch = true, Children = [plate, words] })
        {
            Name = text + "Tab", Sound = "vantle_button_click",
        };
        plates[button] = plate;
        return button;
    }

    public Element Tree()
    {
        Button[] buttons = [joinButton, searchButton, createButton];
        for (var i = 0; i < buttons.Length; i++)
        {
            var tab = (TeamTab.TabIndex)i;
            (buttons[i].Left, buttons[i].Width, buttons[i].Height) = (i * 194, 188, 64);
            buttons[i].Clicked = () => OnClickTab(tab);
        }
        return new Element { Width = 576, Height = 64, Children = buttons }.With(this);
    }

    public void Init() => listener ??= Object.GetComponentInParentRecursive<ITeamTopNodeListener>();

    /// <summary>Starts with "Join". Later the chosen tab stays, also when the player comes back from a level.</summary>
    protected override void OnWake() => SetCurrentTab(TeamTab.TabIndex.Join);

    void OnClickTab(TeamTab.TabIndex tabIndex)
    {
        SetCurrentTab(tabIndex);
        listener?.OnClickTab(tabIndex);
    }

    public void SetCurrentTab(TeamTab.TabIndex tabIndex)
    {
        if (current != null) Dress(current, false);
        Dress(current = GetButton(tabIndex), true);
    }

    void Dress(Button button, bool isOn) =>
        plates[button].Sprite = SpriteCacheHelper.Get(isOn ? "team_top_title_bg" : "team_top_title_bg_dimd");

    public Button GetButton(TeamTab.TabIndex tabIndex) => tabIndex switch
    {
        TeamTab.TabIndex.Join => joinButton,
        TeamTab.TabIndex.Search => searchButton,
        TeamTab.TabIndex.Create => createButton,
        _ => throw new ArgumentOutOfRangeException(nameof(tabIndex), tabIndex.ToString()),
    };
}

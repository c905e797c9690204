using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Rewards;

namespace Glintmoor.Game.Events.Season.Jigsaw;

/// The event greets a player who sees it for the first time.
public sealed class JigsawOpeningPopup : Popup<JigsawOpeningPopup, bool>
{
    /// A window onto the season's moor, with Glint before it.
    readonly Image background = new() { Stretch = true, TakesTouch = false };
    readonly Ribbon title = new("") { Top = -72 };
    readonly Image decoration = new() { Top = -112, TakesTouch = false };
    readonly Image logo = new() { Top = 28, Width = 430, Height = 130, KeepsAspect = true, TakesTouch = false };
    readonly Label description = new("", TextStyle.Heading.At(27)) { Top = 456, Width = 480, Height = 150 };

    static NewSeasonEventManager manager => NewSeasonEventManager.Instance;

    public override SceneObject Tree() => Over(new Element
    {
        Width = 560, Height = 740, TakesTouch = true,
        Children =
        [
            background, logo, description,
            new Button("Let's go!") { Bottom = 26, Width = 290, Height = 92, Name = "Greeted", Clicked = OnClickClose },
            title, decoration,
            new CloseButton { Top = -34, Right = -26, Name = "Close", Clicked = OnClickClose },
        ],
    });

    protected override void Enter()
    {
        var (theme, name) = (manager.Theme, manager.SeasonEventName);
        title.Text = name + " Day";
        description.Text = $"Have a happy {name} Day!\nAnd enjoy playing the games\nwith Glintmoor every day!";
        background.Sprite = theme.Get(Defines.OPENING_POPUPOP_BG);
        decoration.Sprite = theme.Get(Defines.TITLE_DECO);
        logo.Sprite = theme.Get(Defines.LOGO);
    }
}

/// How the puzzle works, in four pictures.
public sealed class JigsawContentInfoPopup : Popup<JigsawContentInfoPopup, bool>
{
    readonly Image second = new() { Stretch = true, KeepsAspect = true, TakesTouch = false };
    readonly Image third = new() { Stretch = true, KeepsAspect = true, TakesTouch = false };
    readonly Image fourth = new() { Stretch = true, KeepsAspect = true, TakesTouch = false };

    static Element Part(int number, Image picture, string text) => new Card("well")
    {
        Width = 222, Height = 252,
        Left = number % 2 == 1 ? 42 : 280,
        Top = number < 3 ? 66 : 330,
        Children =
        [
            new Element { Top = 16, Width = 136, Height = 136, Children = [picture] },
            new Label(text, TextStyle.Label.At(20)) { Bottom = 14, Width = 200, Height = 78, Wraps = true },
            new Element
            {
                Left = -8, Top = -10, Width = 48, Height = 48,
                Children =
                [
                    new Image("badge-number") { Stretch = true, TakesTouch = false },
                    new Label(number.ToString(), TextStyle.Label.At(24)),
                ],
            },
        ],
    };

    static Image Picture(string name, string? before = null)
    {
        var picture = new Image(name) { Stretch = true, KeepsAspect = true, TakesTouch = false };
        if (before != null) picture.Add(new Image(before) { Width = 92, Height = 92, TakesTouch = false });
        return picture;
    }

    public override SceneObject Tree() => Page(500, 716, new Ribbon("How to play"), true,
        Part(1, Picture("level-next", "star-on"), "Win any level."),
        Part(2, second, "Each win brings one of these."),
        Part(3, third, "Use them to lay the pieces."),
        Part(4, fourth, "Every fifth piece opens a chest."),
        new Button("Got it") { Bottom = 26, Width = 250, Height = 92, Name = "GotIt", Clicked = OnClickClose });

    protected override void Enter()
    {
        var theme = NewSeasonEventManager.Instance.Theme;
        second.Sprite = theme.Get(Defines.INFO_POPUP_PART_2);
        third.Sprite = theme.Get(Defines.ICON_JIGSAW);
        fourth.Sprite = theme.Get(Defines.INFO_POPUP_PART_4);
    }

    /// Whatever else is going on.
    public override void OnEscape() => OnClickClose();
}

/// The piece costs more than the player has; a win helps.
public sealed class JigsawNotEnoughPopup : Popup<JigsawNotEnoughPopup, bool>
{
    readonly Card background = new(Defines.NOTENOUGHPOPUP_BG) { Stretch = true, TakesTouch = false };
    readonly Image goods = new() { Top = 60, Width = 210, Height = 210, KeepsAspect = true, TakesTouch = false };
    readonly Label amount = new("", TextStyle.Number.At(36)) { X = 67, Top = 194 };
    readonly Countdown timerText = new(TextStyle.Label.At(24));

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public override SceneObject Tree() => Over(new Element
    {
        Width = 500, Height = 560, TakesTouch = true,
        Children =
        [
            background, goods, amount,
            new Label("Not enough yet!\nWin a level, and one more is yours.", TextStyle.Label.At(25))
            {
                Top = 286, Width = 440, Height = 72,
            },
            timerText.WithClock(top: 372, size: 30),
            new Button("Play")
            {
                Bottom = 36, Width = 280, Height = 100, Name = "PlayOn",
                Clicked = MainSceneCurrentLevButton.OpenNextLevel,
            },
            new Ribbon("More, please!") { Top = -50 },
            new CloseButton { Top = -34, Right = -26, Name = "Close", Clicked = OnClickClose },
        ],
    });

    protected override void Enter()
    {
        var manager = NewSeasonEventManager.Instance;
        background.Sprite = manager.Theme.NameOf(Defines.NOTENOUGHPOPUP_BG);
        goods.Sprite = manager.Theme.Get(Defines.NOTENOUGHPOPUP_GOODS);
        amount.Text = $"{JigsawContentManager.Instance.Currency} / {JigsawContentManager.Instance.Price}";
        timerText.Show(() => manager.RemainTime);
    }
}

/// What was in a chest of the puzzle.
public sealed class JigsawRewardPopup : ChestPopup<JigsawRewardPopup, ChestContent>
{
    protected override ChestContent Content => Question;
}

/*
 * Greets the player, explains the rules, says that a piece can't be paid for yet, and shows a
 * chest's contents. The greeting and the "not enough" popup lay out their elements in `Tree`, and
 * `Enter` then fills those same objects with the current season's texts and pictures. The rules
 * and the chest popup only hand their content to a base class. The rules say "every fifth piece"
 * in plain text, so that line has to follow `Data.PiecesPerChest` if the number changes.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Rewards;

namespace Glintmoor.Game.Events.Season.Jigsaw;

/// <summary>The event greets a player who sees it for the first time.</summary>
public sealed class JigsawOpeningPopup : Popup<JigsawOpeningPopup, bool>
{
    // A picture of the season's moor, with Glint in front of it.
    readonly Image background = new() { Stretch = true, TakesTouch = false };
    readonly Ribbon title = new("") { Top = -72 };
    readonly Image decoration = new() { Top = -118, TakesTouch = false };
    readonly Image logo = new() { Top = 28, Width = 430, Height = 130, KeepsAspect = true, TakesTouch = false };
    readonly Label description = new("", TextStyle.Heading.At(27)) { Top = 456, Width = 480, Height = 150 };

    static NewSeasonEventManager manager => NewSeasonEventManager.Instance;

    /// <summary>
    /// Both buttons run `OnClickClose`, so greeting back and closing have the same effect here.
    /// </summary>
    public override SceneObject Tree() => Over(new Element
    {
        Width = 560, Height = 740, TakesTouch = true,
        Children =
        [
            background, logo, description,
            new Button("Let's go!") { Bottom = 45, Width = 290, Height = 92, Name = "Greeted", Clicked = OnClickClose },
            title, decoration,
            new CloseButton { Top = -34, Right = -26, Name = "Close", Clicked = OnClickClose },
        ],
    });

    /// <summary>
    /// The name is put before "Day" as it stands: "Valentine" gives the title "Valentine Day" and
    /// the line "Have a happy Valentine Day!".
    /// </summary>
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

/// <summary>How the puzzle works, in four pictures.</summary>
public sealed class JigsawContentInfoPopup() : PictureRulesPopup<JigsawContentInfoPopup>("How to play",
    (Group(Picture("level-next"), Picture("star-on", 80)), "Win any level."),
    (Themed(Defines.INFO_POPUP_PART_2), "Each win brings one of these."),
    (Themed(Defines.ICON_JIGSAW), "Use them to lay the pieces."),
    (Themed(Defines.INFO_POPUP_PART_4), "Every fifth piece opens a chest."))
{
    /// <summary>
    /// Static because it runs in the arguments of the base constructor, before there is an
    /// instance. The theme is therefore the one that's current when the popup is constructed.
    /// </summary>
    static Element Themed(string name) => Picture(NewSeasonEventManager.Instance.Theme.NameOf(name));

    /// <summary>Closes the popup even while the screen is locked.</summary>
    public override void OnEscape() => OnClickClose();
}

/// <summary>Shown when the player can't pay for the piece on offer yet.</summary>
public sealed class JigsawNotEnoughPopup : Popup<JigsawNotEnoughPopup, bool>
{
    /// <summary>
    /// Begins with the general name of the picture; `Enter` replaces it with the theme's own name
    /// for it.
    /// </summary>
    readonly Card background = new(Defines.NOTENOUGHPOPUP_BG) { Stretch = true, TakesTouch = false };
    readonly Image goods = new() { Top = 60, Width = 210, Height = 210, KeepsAspect = true, TakesTouch = false };
    readonly Label amount = new("", TextStyle.Number.At(36)) { X = 62, Top = 194 };
    readonly Countdown timerText = new(TextStyle.Label.At(24));

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    /// <summary>
    /// "Play" goes straight to `OpenNextLevel`, while only the close button and the end of the
    /// countdown call `OnClickClose`.
    /// </summary>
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
        // Read once on entering, as what the player has against the price: 2 of a piece that costs
        // 3 shows "2 / 3".
        amount.Text = $"{JigsawContentManager.Instance.Currency} / {JigsawContentManager.Instance.Price}";
        // Set before `Show`, so the handler is in place when the countdown starts. The popup
        // closes when the time runs out.
        timerText.Finished = OnClickClose;
        // Passed as a function, so the remaining time can be read anew instead of being fixed at
        // this moment.
        timerText.Show(() => manager.RemainTime);
    }
}

/// <summary>Shows what was in a chest of the puzzle.</summary>
public sealed class JigsawRewardPopup : ChestPopup<JigsawRewardPopup, ChestContent>
{
    /// <summary>
    /// The question put to the popup is the chest's content itself, so the caller decides what is
    /// shown.
    /// </summary>
    protected override ChestContent Content => Question;
}

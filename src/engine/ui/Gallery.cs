/*
 * Lays out the widgets at rest as one canvas: a popup panel with texts, cards and inputs hangs
 * from the top, and a column of buttons, icons, dots and number styles stands at the bottom. The
 * whole tree is one nested expression, so a widget's place follows from the row or column around
 * it and from its own offsets. Box makes the four small cards that differ only in sprite, caption
 * and style. States, in the same class, builds a second scene for the looks that need preparation.
 */
namespace Glintmoor.Engine.Ui;

/// <summary>Every widget in every state, to be looked at.</summary>
static partial class Gallery
{
    /// <summary>
    /// Each call makes a new tree. The ribbon and the close button have negative offsets so that
    /// they stick out over the panel's edge. The body text is there to try the typesetter: it has a
    /// colour tag, which labels read unless ReadsTags is off, and several scripts, so a font that
    /// lacks letters shows up here. As it wraps and is centred, the label narrows its lines below
    /// 460 as far as it can without needing another line, which makes them about equally long.
    /// </summary>
    [Template("WidgetGallery")]
    static SceneObject Layout() => new Canvas
    {
        Children =
        [
            new Image("bg-lobby") { Height = 1136, Width = 2272, Position = new(0, 0) },
            new PopupPanel(560, 560)
            {
                Top = 60,
                Children =
                [
                    new Ribbon("Level 48") { Top = -46 },
                    new CloseButton { Top = -18, Right = -18 },
                    new Column
                    {
                        Top = 76, Spacing = 14, Align = Align.Center,
                        Children =
                        [
                            new Label("Heading on cream", TextStyle.Heading),
                            new Label(
                                "Body text wraps where its line ends, and <color=#e8439f>tags</color> colour it. "
                                    + "Žluťoučký kůň, Съешь же, Γειά, こんにちは, 안녕하세요, 你好.",
                                TextStyle.Body) { Width = 460, Wraps = true },
                            new Row
                            {
                                Spacing = 12,
                                Children =
                                [
                                    Box("card", "card"),
                                    Box("card-selected", "selected"),
                                    Box("inset", "inset"),
                                    Box("well", "well", TextStyle.Label),
                                ],
                            },
                            new ProgressBar { Width = 440, Value = .6f },
                            new Row
                            {
                                Spacing = 20,
                                Children = [new Switch(), new Switch { IsOn = true }, new Slider { Width = 200, Value = .4f }],
                            },
                            new TextField { Width = 440, Placeholder = "Write your name" },
                        ],
                    },
                ],
            },
            new Column
            {
                Bottom = 40, Spacing = 14,
                Children =
                [
                    new Row
                    {
                        // The two upper rows are meant to look equally wide: two buttons of 270
                        // with a gap of 16 take 556, and three of 180 with gaps of 12 take 564.
                        // Change widths and gaps together.
                        Spacing = 16,
                        Children =
                        [
                            new Button("Primary") { Width = 270, Height = 100 },
                            new Button("Secondary", ButtonStyle.Secondary) { Width = 270, Height = 100 },
                        ],
                    },
                    new Row
                    {
                        Spacing = 12,
                        Children =
                        [
                            new Button("Danger", ButtonStyle.Danger) { Width = 180, Height = 80 },
                            new Button("300", ButtonStyle.Gold, "coin01") { Width = 180, Height = 80 },
                            new Button("Off") { Width = 180, Height = 80, Enabled = false },
                        ],
                    },
                    new Row
                    {
                        Spacing = 12,
                        Children =
                        [
                            new Button("Small") { Width = 130, Height = 52 },
                            new IconButton("icon-settings"),
                            new IconButton("icon-pause"),
                            new IconButton("icon-home") { Enabled = false },
                            new NoticeDot("3"),
                            new NoticeDot(),
                        ],
                    },
                    new Row
                    {
                        Spacing = 20,
                        Children =
                        [
                            new Label("12,450", TextStyle.Number),
                            new Label("Label", TextStyle.Label),
                            new Label("Dazzling!", TextStyle.Praise.At(64)),
                        ],
                    },
                ],
            },
        ],
    };

    /// <summary>
    /// A null style stands for the small heading, since a style made by At can't be a parameter's
    /// default value. The label has no width and so isn't shrunk to the card's 108: keep captions
    /// short. Four boxes with gaps of 12 take 468 of the panel's 560.
    /// </summary>
    static Card Box(string sprite, string text, TextStyle? style = null) =>
        new(sprite) { Width = 108, Height = 64, Children = [new Label(text, style ?? TextStyle.Heading.At(20))] };
}

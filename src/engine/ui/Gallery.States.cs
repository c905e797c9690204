/*
 * Builds one canvas of widgets frozen in states that otherwise come from use: pressed, disabled,
 * selected, filled to the end or cut short. States lays out the whole tree and calls the small
 * helpers for the parts it repeats, while Arch is handed to the title label as its Bend function
 * and runs later, when the label draws. The helpers share nothing but their arguments, so each can
 * be changed by itself as long as its result still fits the row that holds it.
 */
using System.Numerics;

namespace Glintmoor.Engine.Ui;

/// <summary>What the widgets look like while they're used, and those that have no place on a popup.</summary>
static partial class Gallery
{
    [Template("WidgetStates")]
    static SceneObject States()
    {
        // The bar gets its own variable because ShowNotice is a method call, which an object
        // initializer can't hold; it joins the canvas as the last child.
        var tabs = new TabBar(
            ("tab-store", "Shop"), ("tab-events", "Events"), ("tab-home", "Home"), ("tab-team", "Team"), ("tab-rank", "Ranks"))
        {
            Selected = 2,
        };
        tabs.ShowNotice(1, true);
        return new Canvas
        {
            Children =
            [
                new Image("bg-lobby") { Height = 1136, Width = 2272 },
                new Label("Glittering", TextStyle.Praise.At(60)) { Top = 50, Bend = Arch },
                new Row
                {
                    Top = 190, Spacing = 14,
                    Children =
                    [
                        Pressed("Pressed"),
                        new Button("Disabled") { Width = 190, Height = 84, Enabled = false },
                        new IconButton("icon-sound"),
                        new IconButton("icon-sound-off") { Enabled = false },
                    ],
                },
                new Card { Top = 300, Width = 600, Height = 340, Children = [Fields()] },
                new Row
                {
                    Top = 664, Spacing = 16,
                    Children = [Plate("hud-plate", "Moves", "24"), Plate("hud-plate", "Goal", "7"), Toast("Unlocks at level 5")],
                },
                new Row
                {
                    Top = 810, Spacing = 12,
                    Children =
                    [
                        Tile("done", "46"),
                        Tile("done", "47"),
                        Tile("next", "48"),
                        Tile("hard", "49"),
                        Tile("superhard", "50"),
                        Tile("locked", "51"),
                    ],
                },
                tabs,
            ],
        };
    }

    // A title along a circle below it.
    static Matrix3x2 Arch(LetterPlace letter)
    {
        // A larger radius gives a flatter arch. The label calls this for each letter in each pass,
        // so it must depend on the place alone, or shadow, outline and fill would come apart.
        const float radius = 420;
        // Distance from the text's middle becomes arc length: a foot 105 to the right gives 105 /
        // 420 = .25 radians.
        var angle = (letter.Foot.X - letter.Text.Center.X) / radius;
        var (sin, cos) = MathF.SinCos(angle);
        // Y points up, so cos - 1 lowers the outer letters. At .25 radians the shift is about
        // (-1.1, -13.1); in the middle it's zero.
        var shift = new Vector2(letter.Text.Center.X + sin * radius - letter.Foot.X, (cos - 1) * radius);
        // The turn about the foot has to come first, as the foot is given where it stood before
        // the shift. The minus tips letters on the right clockwise.
        return Matrix3x2.CreateRotation(-angle, letter.Foot) * Matrix3x2.CreateTranslation(shift);
    }

    static Button Pressed(string text)
    {
        var button = new Button(text) { Width = 190, Height = 84 };
        // Only the first child shrinks and sinks, so the button keeps its 190 by 84 in the row.
        // This needs a button that has a child as soon as it's made.
        button.Children[0].UniformScale = .96f;
        button.Children[0].Y = -4;
        return button;
    }

    static Column Fields()
    {
        // One group for all three radio buttons ties them together; the check boxes stand outside
        // it.
        var group = new ToggleGroup();
        // The rows are sized for the card of 600: three widgets of 170 with two gaps of 16 take
        // 542.
        return new Column
        {
            Spacing = 14,
            Children =
            [
                new Row
                {
                    Spacing = 16,
                    Children =
                    [
                        new CheckBox { IsOn = true },
                        new CheckBox(),
                        new RadioButton { Group = group, IsOn = true },
                        new RadioButton { Group = group },
                        new RadioButton { Group = group },
                    ],
                },
                new TextField { Width = 540, Text = "A name that is far too long for the field in which it's written" },
                new Row
                {
                    Spacing = 16,
                    Children =
                    [
                        new ProgressBar { Width = 170 },
                        new ProgressBar { Width = 170, Value = .05f },
                        new ProgressBar { Width = 170, Value = 1 },
                    ],
                },
                new Row
                {
                    Spacing = 16,
                    Children =
                    [
                        new Slider { Width = 170 },
                        new Slider { Width = 170, Value = 1 },
                        new Label("Maximiliane of the Moor", TextStyle.Heading) { Width = 170, Ellipsis = true },
                    ],
                },
            ],
        };
    }

    static Card Plate(string sprite, string name, string value) => new(sprite)
    {
        Width = 120, Height = 112,
        Children = [new Label(name, TextStyle.Label) { Top = 16 }, new Label(value, TextStyle.Number.At(44)) { Bottom = 16 }],
    };

    /// <summary>
    /// The label doesn't wrap, so a text wider than 250 is drawn smaller: one of 500 would come out
    /// at half size.
    /// </summary>
    static Card Toast(string text) =>
        new("toast") { Width = 290, Height = 80, Children = [new Label(text, TextStyle.Label.At(24)) { Width = 250 }] };

    /// <summary>
    /// The kind completes the sprite's name, as "done" gives "level-done", so a new kind needs a
    /// sprite to match. Six tiles of 88 with gaps of 12 take 588.
    /// </summary>
    static Card Tile(string kind, string number) => new($"level-{kind}")
    {
        Width = 88, Height = 88,
        Children = [new Label(number, kind == "locked" ? TextStyle.Heading.At(32) : TextStyle.Number.At(34)) { Y = 4 }],
    };
}

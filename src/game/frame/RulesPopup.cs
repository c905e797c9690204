using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// <summary>A popup that explains how something works, in three lines, each with a picture.</summary>
public abstract class RulesPopup<TSelf>(string title, params (string Picture, string Heading, string Text)[] lines)
    : Popup<TSelf> where TSelf : RulesPopup<TSelf>
{
    static Element Line(string picture, string heading, string text) => new Card("well")
    {
        Width = 440, Height = 124,
        Children =
        [
            new Image(picture) { Left = 10, Width = 96, Height = 96, KeepsAspect = true, TakesTouch = false },
            new Label(heading, TextStyle.Label.At(25)) { Left = 116, Top = 18, Width = 306, Height = 32, Align = Align.Start },
            new Label(text, TextStyle.BodyOnDark.At(20))
            {
                Left = 116, Top = 50, Width = 298, Height = 60, Align = Align.Start, Wraps = true,
            },
        ],
    };

    public override SceneObject Tree() => Page(500, 640, new Ribbon(title), true,
        new Column { Top = 74, Spacing = 14, Children = [.. lines.Select(static l => Line(l.Picture, l.Heading, l.Text))] },
        new Button("Got it") { Bottom = 34, Width = 260, Height = 96, Name = "GotIt", Clicked = OnClickClose });
}

/// <summary>A popup that explains how something works, in four numbered pictures.</summary>
public abstract class PictureRulesPopup<TSelf>(string title, params (Element Picture, string Text)[] parts)
    : Popup<TSelf> where TSelf : PictureRulesPopup<TSelf>
{
    protected static Element Picture(string name, float size = 118) =>
        new Image(name) { Width = size, Height = size, KeepsAspect = true, TakesTouch = false };

    protected static Element Group(params Element[] pictures) => new() { Width = 130, Height = 118, Children = pictures };

    static Element Part(int number, Element picture, string text) => new Card("well")
    {
        Width = 222, Height = 236,
        Left = number % 2 == 1 ? 42 : 280,
        Top = number < 3 ? 66 : 314,
        Children =
        [
            new Element { Top = 12, Width = 132, Height = 126, Children = [picture] },
            new Label(text, TextStyle.Label.At(20)) { Bottom = 12, Width = 202, Height = 78, Wraps = true },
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

    public override SceneObject Tree() => Page(500, 690, new Ribbon(title), true,
    [
        .. parts.Select(static (part, i) => Part(i + 1, part.Picture, part.Text)),
        new Button("Got it") { Bottom = 26, Width = 250, Height = 92, Name = "GotIt", Clicked = OnClickClose },
    ]);
}

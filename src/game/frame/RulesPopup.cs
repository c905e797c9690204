using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// How something works, in three lines, each with a picture.
public abstract class RulesPopup<TSelf>(string title, params (string Picture, string Heading, string Text)[] lines)
    : Popup<TSelf> where TSelf : RulesPopup<TSelf>
{
    static Element Line(string picture, string heading, string text) => new Card("well")
    {
        Width = 440, Height = 124,
        Children =
        [
            new Image(picture) { Left = 14, Width = 96, Height = 96, KeepsAspect = true, TakesTouch = false },
            new Label(heading, TextStyle.Label.At(25)) { Left = 124, Top = 18, Width = 306, Height = 32, Align = Align.Start },
            new Label(text, TextStyle.BodyOnDark.At(20))
            {
                Left = 124, Top = 50, Width = 306, Height = 60, Align = Align.Start, Wraps = true,
            },
        ],
    };

    public override SceneObject Tree() => Page(500, 640, new Ribbon(title), true,
        new Column { Top = 74, Spacing = 14, Children = [.. lines.Select(static l => Line(l.Picture, l.Heading, l.Text))] },
        new Button("Got it") { Bottom = 34, Width = 260, Height = 96, Name = "GotIt", Clicked = OnClickClose });
}

using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Session.Popups;

partial class ClearPopup
{
    static readonly string[] confetti = ["shard_r", "shard_y", "shard_g", "shard_b", "shard_p", "shard_o", "stardust"];

    [Template("ClearPopup")]
    static SceneObject Layout()
    {
        // What a star is landing on stays in sight.
        Image[] places = Stars(), stars = Stars();
        Particles[] sparks = [.. stars.Select(static s => new Particles(new ParticleStyle { Sprites = [Sprites.Find("stardust")], Count = 14, Speed = (120, 420), Size = (16, 34), Life = (.4f, .8f), Drag = .15f }) { Position = s.Position })];
        var rays = new Image("fx-rays") { Width = 1500, Height = 1500, Opacity = .16f, Tint = "#ffd28a", TakesTouch = false };
        rays.Add(new ShineRotate { zSpeed = -12 });
        var fireworks = new Particles(new ParticleStyle
        {
            Sprites = [.. confetti.Select(Sprites.Find)], Rate = 22, Duration = 3, Life = (1.6f, 2.6f), Speed = (60, 260), Angle = (200, 340), Size = (14, 30), Area = new(560, 40), Gravity = 120, FadesFrom = .8f, EndSize = 1,
        }) { Position = new(0, 420) };
        var (ribbon, score, gaugeText) = (new Ribbon("", "ribbon-clear"), new Label("0", new TextStyle { Size = 66, Top = "#7a3fa0", Bottom = "#4a1f5e" }) { Top = 100, Width = 440 }, new Label("", TextStyle.Number.At(24)));
        var gauge = new ProgressBar { Width = 300 };
        gauge.Add(gaugeText);
        var chest = new Card("inset")
        {
            Top = 204, Width = 456, Height = 126,
            Children = [new Label("Episode chest", TextStyle.Heading.At(24)) { Left = 28, Top = 16, Height = 34 }, new Element { Left = 24, Bottom = 26, Width = 300, Height = 40, Children = [gauge] }, new Image("chest") { Right = 12, Width = 104, Height = 104, TakesTouch = false }],
        };
        var next = new Button("") { Bottom = 34, Width = 326, Height = 104, Name = "Next" };
        var panel = new PopupPanel(554, TallPage)
        {
            Y = -90,
            Children =
            [
                new Element { Top = -224, Width = 520, Height = 200, Children = [.. places, .. stars, .. sparks] },
                new Label("Score", TextStyle.Heading) { Top = 64 }, score, chest, next,
                new Glint(124) { Right = -46, Bottom = -44, Mood = GlintMood.Happy },
                new CloseButton { Top = -26, Right = -26, Name = "Close" }.Into(out var close),
            ],
        };
        ribbon.Top = -46;
        panel.Add(ribbon);
        var handler = new ClearPopup
        {
            page = panel, title = ribbon, scoreText = score, stars = stars, starEffects = sparks, firework = fireworks, gaugeRoot = chest, gauge = gauge, gaugeText = gaugeText, nextButton = next, closeButton = close,
        };
        next.Clicked = handler.OnClickNext;
        close.Clicked = handler.OnClickClose;
        return Build(handler, new Element { Width = 640, Height = 1136, Children = [rays, panel, fireworks] });
    }

    static Image[] Stars() => [Star(150, new(-152, -10), 8), Star(196, new(0, 24), 0), Star(150, new(152, -10), -8)];

    static Image Star(float size, Vector2 place, float turn) => new("star-off") { Width = size, Height = size, Position = place, Rotation = turn, TakesTouch = false };
}

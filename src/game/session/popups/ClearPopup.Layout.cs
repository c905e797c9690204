using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Session.Popups;

partial class ClearPopup
{
    static readonly string[] confetti = ["shard_r", "shard_y", "shard_g", "shard_b", "shard_p", "shard_o", "stardust"];

    readonly Ribbon title = new("", "ribbon-clear") { Top = -46 };
    readonly Label scoreText = new("0", new TextStyle { Size = 66, Top = "#7a3fa0", Bottom = "#4a1f5e" }) { Top = 100, Width = 440 };
    readonly Image[] stars = Stars();
    readonly Particles[] starEffects = [.. Stars().Select(static s => new Particles(new ParticleStyle
    {
        Sprites = [Sprites.Find("stardust")],
        Count = 14, Speed = (120, 420), Size = (16, 34), Life = (.4f, .8f), Drag = .15f,
    }) { Position = s.Position })];
    readonly Element starRoot = new() { Top = -224, Width = 520, Height = 200 };
    readonly LampRow lampRoot = new(116) { Top = -196 };
    readonly Ring[] starWaves = [.. Stars().Select(static s => new Ring
    {
        Position = s.Position, Tint = "#ffc23a", Heat = .12f,
        Radius = Curve.From(50).To(230, .45f),
        Width = Curve.From(90).To(0, .45f, Ease.InSine),
    })];
    readonly Image rays = new("fx-rays") { Width = 1500, Height = 1500, Tint = "#ffd28a", TakesTouch = false };
    readonly Image chest = new("img_PinkChest_small") { Right = 12, Width = 104, Height = 104, TakesTouch = false };
    readonly Image bankIcon = new("icon_coinbank_mid") { Top = 0, Width = 112, Height = 112, TakesTouch = false };

    // The coins that fly to the coin bank start at `starCoin` and end at `bankMouth`.
    readonly Image starCoin = new("coin01") { Top = -130, Width = 48, Height = 48, Opacity = 0, TakesTouch = false };
    readonly Image bankMouth = new("coin01") { Top = 12, Width = 40, Height = 40, Opacity = 0, TakesTouch = false };
    readonly Label bankText = new("", TextStyle.Number.At(30)) { Bottom = -2, Height = 36 };
    readonly Label bankGain = new("", TextStyle.Number.At(28)) { Top = -32, Height = 36 };
    readonly Button bank;
    readonly Glint host = new(124) { Right = -46, Bottom = -44, Mood = GlintMood.Happy };
    readonly Label gaugeText = new("", TextStyle.Number.At(24));
    readonly ProgressBar gauge = new() { Width = 300 };
    readonly Card gaugeRoot = new("inset") { Top = 204, Width = 456, Height = 126 };
    readonly Button nextButton = new("") { Bottom = 34, Width = 326, Height = 104, Name = "Next" };
    readonly CloseButton closeButton = new() { Top = -26, Right = -26, Name = "Close" };
    readonly PopupPanel page = new(554, TallPage) { Y = PageHeight };
    readonly Particles firework = new(new ParticleStyle
    {
        Sprites = [.. confetti.Select(Sprites.Find)],
        Rate = 22, Duration = 3, Life = (1.6f, 2.6f),
        Speed = (60, 260), Angle = (200, 340), Area = new(560, 40), Gravity = 120,
        Size = (14, 30), EndSize = 1, FadesFrom = .8f,
    }) { Position = new(0, 420) };

    public ClearPopup() => bank = new Button(new Element { Stretch = true, Children = [bankIcon, bankText, bankGain, bankMouth] })
    {
        Left = -40, Bottom = -14, Width = 124, Height = 140, Name = "CoinBank",
    };

    public override SceneObject Tree()
    {
        (nextButton.Clicked, closeButton.Clicked) = (OnClickNext, OnClickClose);
        gauge.Add(gaugeText);
        gaugeRoot.Holding(
            new Label("Episode chest", TextStyle.Heading.At(24)) { Left = 28, Top = 16, Height = 34 },
            new Element { Left = 24, Bottom = 26, Width = 300, Height = 40, Children = [gauge] },
            chest);
        bank.Clicked = OnClickCoinBank;
        page.Holding(
            // Grey stars lie below the others, so that each place can be seen until its star has landed.
            starRoot.Holding([.. Stars(), .. starWaves, .. stars, .. starEffects]), lampRoot,
            new Label("Score", TextStyle.Heading) { Top = 64 }, scoreText, gaugeRoot, nextButton, bank, starCoin,
            host, closeButton, title);
        rays.Add(new ShineRotate { zSpeed = -12 });
        return Over(new Element { Width = 640, Height = 1136, Children = [rays, page, firework] }).With(new AnyPress { Pressed = Hurry });
    }

    static Image[] Stars() => [Star(150, new(-152, -10), 8), Star(196, new(0, 24), 0), Star(150, new(152, -10), -8)];

    static Image Star(float size, Vector2 place, float turn) =>
        new("star-off") { Width = size, Height = size, Position = place, Rotation = turn, TakesTouch = false };
}

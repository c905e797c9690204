using System.Numerics;

namespace Glintmoor.Engine.Ui;

public enum GlintMood { Calm, Happy, Sad }

/// The host of the game, a small flame with a face: it hovers, breathes and blinks by itself.
public sealed class Glint : Element
{
    readonly Element figure;
    readonly Image halo, face;
    Tween? blinking;

    public Glint(float size = 190)
    {
        Width = Height = size;
        Add(halo = new Image("glint-halo") { Stretch = true, TakesTouch = false });
        Add(figure = new Element
        {
            Stretch = true,
            Children = [new Image("glint-body") { Stretch = true, TakesTouch = false }, face = new Image("glint-face") { Stretch = true, TakesTouch = false }],
        });
    }

    public GlintMood Mood { get; set { field = value; ShowFace(); } }

    void ShowFace() => face.Sprite = Sprites.Find(Mood switch { GlintMood.Happy => "glint-face-happy", GlintMood.Sad => "glint-face-sad", _ => "glint-face" });

    protected override void BecameActive()
    {
        base.BecameActive();
        figure.Position = Vector2.Zero;
        figure.MoveTo(new Vector2(0, Size.Y * .05f), 1.6).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
        figure.Rotation = -2;
        figure.RotateTo(2, 2.3).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
        halo.Scale = new(.94f);
        halo.ScaleTo(1.05f, 1.6).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
        blinking = BlinkLater();
    }

    Tween BlinkLater() => TweenVerbs.Later(World!.Effects.Range(3f, 5f), () =>
    {
        if (Mood == GlintMood.Calm) face.Sprite = Sprites.Find("glint-face-blink");
        blinking = TweenVerbs.Later(.12, () =>
        {
            ShowFace();
            blinking = BlinkLater();
        });
    });

    protected override void BecameInactive()
    {
        base.BecameInactive();
        blinking?.Kill();
        Tweens.Current.KillTarget(figure);
        Tweens.Current.KillTarget(halo);
    }
}

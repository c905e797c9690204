/*
 * Draws the figure from stacked pictures and moves it in two layers, so that motions don't disturb
 * each other. The inner figure and the halo run endless loops from BecameActive until
 * BecameInactive, while jumps and shakes move only the outer body, which Land first puts back in
 * place. The face is chosen from the mood, a running cheer and the blink timer, and ShowFace
 * brings it up to date whenever one of them changes.
 */
using System.Numerics;

namespace Glintmoor.Engine.Ui;

/// <summary>
/// Calm comes first and so is the mood of a new Glint.
/// </summary>
public enum GlintMood { Calm, Happy, Worried, Sad }

/// <summary>The host of the game, a small flame with a face: it hovers, breathes and blinks by itself.</summary>
public sealed class Glint : Element, IPointerClick
{
    readonly Element body, figure;
    /// <summary>
    /// The halo lies beside the figure, not in it: it follows jumps but doesn't sway. Face and
    /// dress lie inside and move together.
    /// </summary>
    readonly Image halo, face, dress;
    readonly Vector2 home;
    /// <summary>
    /// Each holds the timer that's pending now, so that BecameInactive can end it. A running cheer
    /// also decides which face is shown.
    /// </summary>
    Tween? blinking, cheering;

    public Glint(float size = 190)
    {
        Width = Height = size;
        // The pivot near the feet makes squashing press the body towards the ground. Home makes up
        // for a pivot .4 below the middle: -76 at size 190.
        Add(body = new Element
        {
            Width = size, Height = size, Pivot = new(.5f, .1f), Position = home = new(0, -.4f * size),
            Children =
            [
                halo = new Image("glint-halo") { Stretch = true, TakesTouch = false },
                figure = new Element
                {
                    Stretch = true,
                    Children =
                    [
                        new Image("glint-body") { Stretch = true, TakesTouch = false },
                        face = new Image("glint-face") { Stretch = true, TakesTouch = false },
                        dress = new Image { Stretch = true, TakesTouch = false },
                    ],
                },
            ],
        });
    }

    /// <summary>The mood that the face shows, except while Glint cheers.</summary>
    public GlintMood Mood
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            ShowFace();
            // An inactive Glint changes only its face.
            if (IsActive) React();
        }
    }

    /// <summary>What Glint wears. The picture covers the same square as the face.</summary>
    public Sprite? Dress { set => dress.Sprite = value; }

    GlintMood Shown => cheering is { IsActive: true } ? GlintMood.Happy : Mood;

    void ShowFace() => face.Sprite = Sprites.Find(Shown switch
    {
        GlintMood.Happy => "glint-face-happy",
        GlintMood.Sad => "glint-face-sad",
        GlintMood.Worried => "glint-face-worried",
        _ => "glint-face",
    });

    public void OnPointerClick(PointerEvent e) => Cheer(.8);

    /// <summary>Is glad for a moment, and jumps.</summary>
    public void Cheer(double seconds = 1.4)
    {
        if (!IsActive) return;
        cheering?.Kill();
        // This must be set before ShowFace, which looks at it to choose the happy face.
        cheering = TweenVerbs.Later(seconds, ShowFace, this);
        ShowFace();
        Jump();
    }

    void React()
    {
        // Worried and sad shake sideways by a twentieth of the width; calm changes only the face.
        if (Mood == GlintMood.Happy) Jump();
        else if (Mood != GlintMood.Calm) Land().Append(body.PunchPosition(new(Size.X * .05f, 0), .5, 14));
    }

    /// <summary>Ducks, jumps up and is squashed a little on landing. Each further jump is lower.</summary>
    public void Jump(int times = 1)
    {
        var jump = Land();
        var up = Size.Y * .38f;
        // Every rise is undone by an equal fall, so the body ends at home. At size 190 the jumps
        // reach 72.2, 50.5 and 35.4.
        for (var i = 0; i < times; i++, up *= .7f)
            jump.Append(body.ScaleTo(new Vector2(1.14f, .84f), .07))
                .Append(body.MoveBy(new(0, up), .17).SetEase(Ease.OutQuad))
                .Join(body.ScaleTo(new Vector2(.93f, 1.1f), .1))
                .Append(body.MoveBy(new(0, -up), .15).SetEase(Ease.InQuad))
                .Append(body.ScaleTo(new Vector2(1.16f, .82f), .06))
                .Append(body.ScaleTo(1, .2).SetEase(Ease.OutBack));
    }

    // Ends the body's motion, puts it back in place and returns a sequence for the next motion.
    Sequence Land()
    {
        Rest();
        return TweenVerbs.Sequence(body);
    }

    void Rest()
    {
        // Motions end first, or they would overwrite the place and scale set next.
        Tweens.Current.KillTarget(body);
        (body.Position, body.Scale) = (home, Vector2.One);
    }

    protected override void BecameActive()
    {
        base.BecameActive();
        // Loops that were cut off leave the figure anywhere, so each starts from a set value.
        figure.AnchoredPosition = Vector2.Zero;
        figure.MoveAnchoredTo(new Vector2(0, Size.Y * .05f), 1.6).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
        figure.Rotation = -2;
        figure.RotateTo(2, 2.3).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
        halo.Scale = new(.94f);
        halo.ScaleTo(1.05f, 1.6).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
        ShowFace();
        blinking = BlinkLater();
    }

    /// <summary>
    /// Each blink plans the next after 3 to 5 seconds. It needs a World, so it starts only once
    /// Glint is active.
    /// </summary>
    Tween BlinkLater() => TweenVerbs.Later(World!.Effects.Range(3f, 5f), () =>
    {
        // Other moods keep their face, but the chain goes on and resumes blinking when calm
        // returns.
        if (Shown == GlintMood.Calm) face.Sprite = Sprites.Find("glint-face-blink");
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
        cheering?.Kill();
        Tweens.Current.KillTarget(figure);
        Tweens.Current.KillTarget(halo);
        Rest();
    }
}

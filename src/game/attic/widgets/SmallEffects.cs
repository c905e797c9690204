using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// A picture with a hole where another one lies over it.
public sealed class InvertMaskImage(string sprite) : Image(sprite)
{
    readonly Hole hole = new();

    /// Its shape and place are the hole's.
    public Image? Mask { get; set; }

    public override Cutout? Cutout { get => hole.In(this, Mask); set { } }
}

public static class TweenAnimationEx
{
    /// Grows (or shrinks) on the spot for half the time, then flies to a place of the world while it takes its last size.
    public static async Task MoveToDestWhileHalfScalingTimeAsync(
        this SceneObject transform, Vector2 dest, float duration, float startScale, float endScale, Ease ease)
    {
        transform.Position = default;
        await TweenVerbs.Sequence(transform)
            .Append(transform.ScaleTo(startScale, duration / 2).SetEase(ease))
            .Append(transform.MoveWorldTo(dest, duration).SetEase(ease))
            .Join(transform.ScaleTo(endScale, duration).SetEase(ease));
    }
}

/// Three thin lines that flash up and turn for a moment.
public sealed class EffectStar : Component
{
    public const float TARGET_TICK = .1f;
    const float Fade = .02f, LineAngle = 20;
    float angleSpeed, myAngle, tick;

    public required IReadOnlyList<Visual> lines { get; init; }

    protected override void OnWake() => Show(false);

    void Show(bool isShown)
    {
        foreach (var line in lines) line.IsShown = isShown;
    }

    public void Act()
    {
        Show(true);
        (angleSpeed, myAngle, tick) = (100, World.Effects.Range(0f, 180f), TARGET_TICK);
        StopAllRoutines();
        StartRoutine(Shine());
    }

    IEnumerator<object?> Shine()
    {
        const float second = 1f / Clock.TicksPerSecond;
        for (; tick > 0; tick -= second, myAngle -= angleSpeed * second)
        {
            for (var i = 0; i < lines.Count; i++)
            {
                lines[i].Rotation = myAngle - LineAngle * i;
                lines[i].Tint = Color.White.WithAlpha(Math.Clamp(Math.Min(TARGET_TICK - tick + second, tick) / Fade, 0, 1));
            }
            yield return null;
        }
        Show(false);
    }
}

/// Lays a mask over as much of the stage as a part of the world takes there.
public sealed class BoardMaskUi : Component
{
    public required Element maskTransform { get; init; }
    public required Element canvas { get; init; }
    public required Element ItemTextTransform { get; init; }

    public void Build(Camera camera, float width, float height)
    {
        var part = camera.ToViewport(new(width, height)) - camera.ToViewport(default);
        maskTransform.AnchoredPosition = default;
        maskTransform.Size = Vector2.Abs(part * canvas.Size);
        ItemTextTransform.AnchoredPosition = new(0, maskTransform.Size.Y / 2);
    }
}

/// A slow endless turn while it's seen.
public sealed class Shining : Component
{
    Tween? turn;

    protected override void OnEnable()
    {
        turn?.Kill();
        Object.Rotation = 0;
        turn = Object.RotateTo(-360, 20).SetEase(Ease.Linear).SetLoops(-1);
    }

    protected override void OnDisable()
    {
        turn?.Kill();
        turn = null;
    }
}

/*
 * Holds two tween effects. `PopupAnimation` slides a popup in and out: its routines start a tween
 * sequence and wait until the sequence's last callback reports the end. Both directions start from
 * values measured on waking, so the camera must be known by then. `PuddingAnimation` wobbles an
 * object's scale and puts the first scale back when it's disabled.
 */
using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Legacy;

public enum DIRECTION { NONE, UP, DOWN, LEFT, RIGHT, RANDOM }

/// <summary>Lets a popup swing in from one side, and out to the same or another one.</summary>
public sealed class PopupAnimation : Component, IAnimationHandler
{
    const float timeAdjustment = .625f;
    /// <summary>
    /// In the order of UP, DOWN, LEFT and RIGHT, because `Way` takes the enum value less 1 as
    /// index: LEFT is 3 and gives entry 2, (-1, 0).
    /// </summary>
    static readonly Vector2[] directions = [new(0, 1), new(0, -1), new(-1, 0), new(1, 0)];
    Vector2 originalPos, screenSize;

    public Camera? Cam { get; set; }
    public required SceneObject Target { get; set; }

    /// <summary>A background that is shown while the popup is open.</summary>
    public SceneObject? BG { get; set; }
    public DIRECTION ShowDirection { get; set; }
    public DIRECTION CloseDirection { get; set; }
    public float ShowDuration { get; set; } = .7f;
    public float CloseDuration { get; set; } = .3f;
    public Ease ShowEase { get; set; } = Ease.OutElastic;
    public Ease CloseEase { get; set; } = Ease.InElastic;

    public float AdjustedShowTime => ShowDuration * timeAdjustment;
    /// <summary>
    /// By default .3 + .3 * .625 = .4875. `AnimateClose` divides by the duration again, so the ease
    /// gets 1.625 for other durations too.
    /// </summary>
    public float AdjustedCloseTime => CloseDuration + CloseDuration * timeAdjustment;

    protected override void OnWake() => (screenSize, originalPos) = (Scene.GetCameraSizeInWorldSpace(Cam ?? Cameras.Main), Target.Position);

    public IEnumerator<object?> CoShowAnimation() => Run(AnimateShow);
    public IEnumerator<object?> CoHideAnimation() => Run(AnimateClose);

    /// <summary>
    /// Turns a callback into a routine that can be waited for. If the callback runs at once, no
    /// frame is spent.
    /// </summary>
    static IEnumerator<object?> Run(Action<Action> animate)
    {
        var isOver = false;
        animate(() => isOver = true);
        while (!isOver) yield return null;
    }

    public void AnimateShow(Action onComplete)
    {
        if (BG != null) BG.Active = true;
        // Showing and closing share this id, so that starting one stops the other and they don't
        // both move `Target`.
        Tweens.Current.Kill(Object.Id);
        Target.Position = originalPos;
        var motion = TweenVerbs.Sequence(Object);
        // `ShowDirection` is the way that the popup moves, so it starts at the opposite side.
        if (ShowDirection != DIRECTION.NONE)
        {
            var way = Target.MoveTo(originalPos, ShowDuration).From(-Way(ShowDirection));
            motion.Append(way.SetEase(ShowEase, AdjustedShowTime / ShowDuration));
        }
        motion.AppendCallback(() =>
        {
            // The limit is a tenth of the screen's diagonal: on a screen of 6 by 8 it's 1. With
            // NONE the distance is 0, as the position was set above.
            if (Vector2.Distance(Target.Position, originalPos) <= .1f * screenSize.Length()) onComplete();
            else TaskManager.DoNextFrame(onComplete, 2);
        }).SetId(Object.Id);
    }

    public void AnimateClose(Action onComplete)
    {
        // Goes before the motion starts, so the popup leaves without its background.
        if (BG != null) BG.Active = false;
        Tweens.Current.Kill(Object.Id);
        var motion = TweenVerbs.Sequence(Object);
        if (CloseDirection != DIRECTION.NONE)
            motion.Append(Target.MoveTo(Way(CloseDirection), CloseDuration).SetEase(CloseEase, AdjustedCloseTime / CloseDuration));
        motion.AppendCallback(onComplete).SetId(Object.Id);
    }

    // The way out of the screen. The screen's height is enough for all four directions, since it's more than the width.
    Vector2 Way(DIRECTION direction)
    {
        if (direction != DIRECTION.RANDOM) return directions[(int)direction - 1] * screenSize.Y;
        // Here each axis is scaled by its own size. On a screen of 6 by 8, a random LEFT is (-6,
        // 0), while a fixed one is (-8, 0).
        var way = World.Effects.Pick(directions);
        return way * screenSize;
    }
}

/// <summary>Squashes and stretches its object all the time, or once with `playOnce`.</summary>
public sealed class PuddingAnimation : Component
{
    /// <summary>
    /// An absolute scale, not a factor on the object's own.
    /// </summary>
    public Vector2 targetScale { get; set; } = new(1.02f, .97f);
    public float duration { get; set; } = 1.2f;
    public bool playOnce { get; set; }
    public float yDelay { get; set; } = .1f;
    public Ease ease { get; set; } = Ease.InOutCubic;
    Vector2 originalScale;

    public static void Do(SceneObject target) => (target.Get<PuddingAnimation>() ?? target.AddComponent<PuddingAnimation>()).Play();

    protected override void OnWake() => originalScale = Object.Scale;
    protected override void OnEnable() => Play();

    protected override void OnDisable()
    {
        Tweens.Current.KillTarget(Object);
        // A tween that is stopped midway would otherwise leave the object squashed.
        Object.Scale = originalScale;
    }

    void Play()
    {
        StopAllRoutines();
        StartRoutine(Wobble());
    }

    IEnumerator<object?> Wobble()
    {
        Tweens.Current.KillTarget(Object);
        // Each tween writes only its own axis and keeps the other, so width and height can run
        // side by side, `yDelay` apart.
        Loop(TweenVerbs.Value(() => Object.Scale.X, x => Object.Scale = new(x, Object.Scale.Y), targetScale.X, duration / 2, Object));
        yield return WaitFor.Seconds(yDelay);
        var height = TweenVerbs.Value(() => Object.Scale.Y, y => Object.Scale = new(Object.Scale.X, y), targetScale.Y, duration / 2, Object);
        var up = Loop(height);
        // The height starts last and takes as long as the width, so its end is the end of both. By
        // default that's after .1 + .6 seconds, and the way back takes another .6.
        if (playOnce) up.OnComplete(() => Object.ScaleTo(originalScale, duration / 2));
    }

    Tween Loop(Tween tween) => playOnce ? tween.SetEase(ease) : tween.SetEase(ease).SetLoops(-1, LoopKind.BackAndForth);
}

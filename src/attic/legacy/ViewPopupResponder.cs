/*
 * Slides and fades popup views with tweens, and lets a coroutine wait until they rest. Each
 * `UIView` raises `IsShowing` or `IsHiding` when a motion starts, and the tween's completion
 * lowers it. `ViewPopupResponder` deactivates its views on waking, starts them together through
 * `Show` or `Hide`, and polls those flags at each step of its enumerator.
 */
using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Legacy;

/// <summary>A part of a screen that slides and fades in and out on its own.</summary>
public sealed class UIView : Component
{
    public enum StartBehaviour { Nothing, PlayShow }

    /// <summary>
    /// Read once on waking. `Show` and `Hide` reckon from it, not from the current position, so a
    /// motion broken off halfway doesn't shift the view's place.
    /// </summary>
    Vector2 home;
    Tween? motion;

    public StartBehaviour behaviourAtStart { get; set; }
    public float delay { get; init; }
    public float duration { get; init; } = .3f;

    /// <summary>Where the view starts when it comes in, relative to its place.</summary>
    public Vector2 from { get; init; } = new(0, -60);
    public bool IsShowing { get; private set; }
    public bool IsHiding { get; private set; }

    protected override void OnWake() => home = Object.Position;

    protected override void OnStart()
    {
        // Without the `IsShowing` test, a `Show` that is already under way would start over from
        // `home + from`.
        if (behaviourAtStart == StartBehaviour.PlayShow && !IsShowing) Show();
    }

    public void Show()
    {
        Object.Active = true;
        (Object.Position, Object.Opacity) = (home + from, 0);
        IsShowing = true;
        Play(home, 1, Ease.OutBack, delay, () => IsShowing = false);
    }

    public void Hide()
    {
        IsHiding = true;
        Play(home + from, 0, Ease.InQuad, 0, () =>
        {
            IsHiding = false;
            Object.Active = false;
        });
    }

    /// <summary>
    /// Kills the previous tween so that two don't pull at the same object. With `after` .1 and
    /// `duration` .3, the fade ends at .25 and the move at .4.
    /// </summary>
    void Play(Vector2 to, float opacity, Ease ease, float after, Action over)
    {
        motion?.Kill();
        motion = TweenVerbs.Sequence(Object)
            .Insert(after, Object.MoveTo(to, duration).SetEase(ease))
            .Insert(after, Object.FadeTo(opacity, duration * .5))
            .OnComplete(over);
    }
}

/// <summary>Shows and hides a popup through its `views`. It's open or closed once all of them have stopped moving.</summary>
public sealed class ViewPopupResponder : Component, IAnimationHandler
{
    public required IReadOnlyList<UIView> views { get; init; }
    public UIView? FormView => views.Count > 0 ? views[0] : null;

    protected override void OnWake()
    {
        foreach (var view in views) view.behaviourAtStart = UIView.StartBehaviour.PlayShow;
        foreach (var view in views) view.Object.Active = false;
    }

    public IEnumerator<object?> CoShowAnimation() => Run(static v => v.Show(), static v => v.IsShowing);
    public IEnumerator<object?> CoHideAnimation() => Run(static v => v.Hide(), static v => v.IsHiding);

    /// <summary>
    /// As an iterator, it starts no view until the enumerator is first advanced.
    /// </summary>
    IEnumerator<object?> Run(Action<UIView> begin, Func<UIView, bool> isMoving)
    {
        foreach (var view in views) begin(view);
        while (views.Any(isMoving)) yield return null;
        yield return null;
    }
}

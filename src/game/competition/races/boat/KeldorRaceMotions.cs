/*
 * Gives the race's popups and clickable objects their motion: shrinking under a press, opening and
 * closing with a curtain, and steady turning. The press effect takes its rest size once on waking
 * and sends both directions through one method, which ignores a target it already has. The popup
 * animation joins the curtain's and the page's tweens into one sequence, and leaves out the part
 * that has no object.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Races.Boat;

/// <summary>Makes an object smaller while it's pressed. For clickable objects that aren't a `Button`.</summary>
public sealed class KeldorRaceButtonTweener : Component, IPointerDown, IPointerUp, IPointerLeave
{
    const float Least = .1f;

    public float scaleDownRatio { get; init; } = .94f;
    public float duration { get; init; } = .01f;
    Vector2 onUpScale, onDownScale, tweenTargetScale = Vector2.One;
    Tween? tween;

    protected override void OnWake()
    {
        var own = Object.Scale;
        // An object that wakes below .1 on either axis gets a rest size of 1, or a release would
        // bring it back to almost nothing.
        onUpScale = own.X < Least || own.Y < Least ? Vector2.One : own;
        onDownScale = onUpScale * scaleDownRatio;
    }

    protected override void OnDisable()
    {
        tween?.Complete();
        // A zero rest size means that OnWake hasn't set it yet.
        if (onUpScale != default) Object.Scale = onUpScale;
    }

    public void OnPointerDown(PointerEvent e) => ButtonDown();
    public void OnPointerUp(PointerEvent e) => ButtonUp();
    public void OnPointerLeave(PointerEvent e) => ButtonUp();

    public void ButtonDown()
    {
        tween?.Complete();
        if (duration > 0) Object.Scale = onUpScale;
        TweenButton(onDownScale);
    }

    public void ButtonUp() => TweenButton(onUpScale);

    void TweenButton(Vector2 target)
    {
        // A release followed by a leave asks for the same size twice. The second call ends here.
        if (tweenTargetScale == target) return;
        tween?.Complete();
        tweenTargetScale = target;
        if (duration <= 0) Object.Scale = target;
        else tween = Object.ScaleTo(target, duration).SetEase(Ease.Linear);
    }
}

/// <summary>How the race's popups open and close: the curtain fades, and the page changes its size.</summary>
public sealed class KeldorRaceCustomScaleAnimation : Component, IPopupAnimation
{
    const float Tiny = .001f, Gone = .01f;

    public Element? curtain { get; init; }
    public SceneObject? root { get; init; }
    public float inCurtainAlpha { get; init; } = .75f;
    public float inCurtainDuration { get; init; } = .2f;
    public float inAfterCurtainDelay { get; init; }
    public Vector2 inStartScale { get; init; } = new(.98f);
    public float inDuration { get; init; } = .25f;
    public Ease inEaseType { get; init; } = Ease.OutBack;
    public float inAmplitude { get; init; } = 10;
    public float outCurtainDuration { get; init; }
    public float outBeforeCurtainDelay { get; init; }
    public float outDuration { get; init; }
    public Ease outEaseType { get; init; } = Ease.InBack;
    public float outAmplitude { get; init; } = 1;

    public Task AnimationIn() => PlayFadeAnim(true);
    public Task AnimationOut() => PlayFadeAnim(false);

    public async Task PlayFadeAnim(bool inAnim)
    {
        if (inAnim)
        {
            // For one tick the page is too small to see and the curtain is clear. Then the page
            // starts at inStartScale.
            if (root != null) root.UniformScale = Tiny;
            if (curtain != null) curtain.Opacity = 0;
            await Wait.Tick();
            if (root != null) root.Scale = inStartScale;
        }
        var motion = TweenVerbs.Sequence(this);
        if (GetCurtainTween(inAnim) is { } dusk) _ = motion.Insert(inAnim ? 0 : outBeforeCurtainDelay, dusk);
        // By default, both tweens start at 0 when opening; the curtain ends after .2 seconds and
        // the page after .25.
        if (GetRootTween(inAnim) is { } size) _ = motion.Insert(inAnim ? inAfterCurtainDelay : 0, size);
        await motion;
        // Closing shrinks the page to .01, so it gets its full size back here as well.
        if (root != null) root.UniformScale = 1;
    }

    public Tween? GetCurtainTween(bool inAnim) =>
        curtain?.FadeTo(inAnim ? inCurtainAlpha : 0, inAnim ? inCurtainDuration : outCurtainDuration).SetEase(Ease.Linear);

    public Tween? GetRootTween(bool inAnim) => inAnim
        ? root?.ScaleTo(1, inDuration).SetEase(inEaseType, inAmplitude)
        : root?.ScaleTo(Gone, outDuration).SetEase(outEaseType, outAmplitude);
}

/// <summary>Rotates its object as long as that's active.</summary>
public sealed class KeldorRaceRotate : Component
{
    public float zSpeed { get; init; }
    /// <summary>
    /// Spreads zSpeed over the ticks of a second: -300 turns the object by -300 per second.
    /// </summary>
    protected override void OnUpdate() => Object.Rotation += zSpeed / Clock.TicksPerSecond;
}

using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Makes an object smaller while it's pressed.</summary>
public abstract class PressScale : Component, IPointerDown, IPointerUp, IPointerEnter, IPointerLeave
{
    bool pressed;

    /// <summary>The target's scale while it isn't pressed, taken when this component wakes.</summary>
    protected Vector2 onUpScale { get; private set; }
    protected abstract SceneObject Target { get; }
    protected abstract Vector2 DownScale { get; }
    protected abstract float Duration { get; }
    protected virtual Ease Ease => Ease.Linear;

    /// <summary>Whether the object also returns to its size when the pointer leaves it.</summary>
    protected virtual bool EndsOutside => true;
    protected virtual bool IsAnimationBlocked() => Object is Button { Enabled: false } or Element { AnswersTouch: false };

    protected override void OnWake() => onUpScale = Target.Scale;

    protected override void OnEnable()
    {
        pressed = false;
        Target.Scale = onUpScale;
    }

    protected override void OnDisable() => Tweens.Current.Kill(Target.Id + 1);

    public void OnPointerDown(PointerEvent e)
    {
        if (IsAnimationBlocked()) return;
        pressed = true;
        Go(DownScale);
    }

    public void OnPointerUp(PointerEvent e)
    {
        if (!pressed) return;
        pressed = false;
        Go(onUpScale);
    }

    public void OnPointerEnter(PointerEvent e)
    {
        if (pressed && EndsOutside && !IsAnimationBlocked()) Go(DownScale);
    }

    public void OnPointerLeave(PointerEvent e)
    {
        if (pressed && EndsOutside) Go(onUpScale);
    }

    void Go(Vector2 scale)
    {
        Tweens.Current.Kill(Target.Id + 1);
        if (Duration > 0) Target.ScaleTo(scale, Duration).SetEase(Ease).SetId(Target.Id + 1);
        else Target.Scale = scale;
    }
}

/// <summary>A small and quick effect, for anything that can be pressed.</summary>
public class ButtonScaleTransition : PressScale
{
    public SceneObject? overrideTargetTransform { get; init; }

    /// <summary>The scale while pressed, as a factor of the target's own scale.</summary>
    public Vector2 onDownScale { get; init; } = new(.94f);
    public float tweenDuration { get; init; } = .05f;

    protected override SceneObject Target => overrideTargetTransform ?? Object;
    protected override Vector2 DownScale => onUpScale * onDownScale;
    protected override float Duration => tweenDuration;
}

/// <summary>A strong effect that swings like jelly for a while.</summary>
public sealed class PmbxButtonTween : PressScale
{
    public SceneObject? target { get; init; }

    /// <summary>The scale while pressed. It replaces the target's own scale, unlike the factor in `ButtonScaleTransition`.</summary>
    public Vector2 onDownScale { get; init; } = new(.9f);
    public float tweenDuration { get; init; } = 1.3f;

    /// <summary>Whether the object stays small until the button is released, even if the pointer has left it.</summary>
    public bool UseOnReleaseInsteadOfOnUp { get; set; }

    protected override SceneObject Target => target ?? Object;
    protected override Vector2 DownScale => onDownScale;
    protected override float Duration => tweenDuration;
    protected override Ease Ease => Ease.OutElastic;
    protected override bool EndsOutside => !UseOnReleaseInsteadOfOnUp;
}

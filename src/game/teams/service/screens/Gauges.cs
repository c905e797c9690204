/*
 * Shows progress and presses by animation: two gauges that move to a value, and a button that
 * shrinks under the pointer. Each component first kills the running tweens of its target before it
 * starts another, or two tweens would write the same value in turn. The UpdateGauge methods return
 * the tween, or null if they made the change at once, so callers must check before they chain
 * anything to it.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>A gauge that fills a picture up to a value.</summary>
public sealed class Gauge : Component
{
    public required Image gaugeMask { get; init; }
    public float minValue { get; init; }
    public float maxValue { get; init; } = 1;

    /// <summary>
    /// Maps 0 to 1 evenly onto the range from minValue to maxValue, without clamping: with .1 and
    /// .9, a value of .25 gives .3.
    /// </summary>
    public float GetValue(float value) => minValue + (maxValue - minValue) * value;

    public Tween? UpdateGauge(float value, bool instant)
    {
        if (instant)
        {
            gaugeMask.Fill = value;
            return null;
        }
        Tweens.Current.KillTarget(gaugeMask);
        return gaugeMask.FillTo(GetValue(value), .5);
    }
}

/// <summary>A progress bar with a text such as "3/10".</summary>
public sealed class GaugeWithText : Component
{
    public required ProgressBar fillImage { get; init; }
    public Label? gaugeText { get; init; }
    /// <summary>
    /// The value shown at this moment. During a tween it lies between the old and the new value, so
    /// an interrupted animation goes on from where it stopped.
    /// </summary>
    float current;

    public int MaxValue { get; private set; }
    /// <summary>
    /// Looks at the shown value, not the target, so it turns true only when the animation arrives.
    /// The tolerance grows with the numbers, as floats may miss the end slightly: at 10 of 10 it's
    /// .00001. The tiny lower limit lets 0 of 0 count as full.
    /// </summary>
    public bool IsFull =>
        MathF.Abs(current - MaxValue) < MathF.Max(.000001f * MathF.Max(MathF.Abs(current), MathF.Abs(MaxValue)), float.Epsilon * 8);

    public Tween? UpdateGauge(int value, int maxValue, bool instant, float duration)
    {
        Tweens.Current.KillTarget(this);
        MaxValue = maxValue;
        // A maximum of 0 can't be divided by, so the bar is emptied, the text reads "0/0" and
        // `current` stays as it was.
        if (maxValue == 0 || instant)
        {
            current = maxValue == 0 ? current : value;
            fillImage.Value = maxValue == 0 ? 0 : value / (float)maxValue;
            UpdateText(maxValue == 0 ? 0 : value, maxValue);
            return null;
        }
        return TweenVerbs.Value(() => current, now =>
        {
            current = now;
            fillImage.Value = now / maxValue;
            // The bar moves smoothly while the text steps through whole numbers. Halves go to the
            // even one: 2.5 shows as 2, 3.5 as 4.
            UpdateText((int)MathF.Round(now, MidpointRounding.ToEven), maxValue);
        }, value, duration, this);
    }

    public void UpdateText(int curValue, int maxValue)
    {
        if (gaugeText != null) gaugeText.Text = $"{curValue}/{maxValue}";
    }
}

/// <summary>Makes an object smaller while it's pressed, and lets it spring back.</summary>
public sealed class ButtonTweener : Component, IPointerDown, IPointerUp
{
    const float Pressed = .94f, Amplitude = 1.2f;

    public float tweenDuration { get; init; } = 1.3f;
    public Vector2 onDownScale { get; private set; } = new(.9f);
    public bool UseOnReleaseInsteadOfOnUp { get; private set; }
    /// <summary>
    /// originScale is the size at waking and stays the base for ChangeScale; onUpScale is the size
    /// to return to after a press.
    /// </summary>
    Vector2 originScale, onUpScale;

    public void InternalSetUseOnReleaseInsteadOfOnUp(bool state) => UseOnReleaseInsteadOfOnUp = state;

    protected override void OnWake()
    {
        originScale = onUpScale = Object.Scale;
        // An object that wakes while scaled down to almost nothing would otherwise spring back to
        // that size.
        if (onUpScale.X < .1f || onUpScale.Y < .1f) onUpScale = Vector2.One;
        onDownScale = onUpScale * Pressed;
    }

    public void OnPointerDown(PointerEvent e)
    {
        // Each press starts from the full size, even if the last one is still springing back.
        if (tweenDuration > 0) Object.Scale = onUpScale;
        Bring(onDownScale);
    }

    public void OnPointerUp(PointerEvent e) => Bring(onUpScale);

    void Bring(Vector2 to)
    {
        Tweens.Current.KillTarget(Object);
        if (tweenDuration <= 0) Object.Scale = to;
        else Object.ScaleTo(to, tweenDuration).SetEase(Ease.OutElastic, Amplitude);
    }

    public void ChangeScale(float targetScale)
    {
        // Starts from the size at waking, so repeated calls don't add up: 1.1 twice still gives
        // 1.1 times, not 1.21.
        Object.Scale = onUpScale = originScale * targetScale;
        onDownScale = onUpScale * Pressed;
    }

    /// <summary>Rows are pooled: the next use must find the usual size.</summary>
    protected override void OnDisable()
    {
        // Must come before the reset, or a running tween could overwrite the size again.
        Tweens.Current.KillTarget(Object);
        Object.Scale = onUpScale;
    }
}

/*
 * Builds a value's course by chaining and reads it at a given time. `To` changes this curve itself
 * and stores each step's end as time since the start, so `At` can walk the steps in order. After
 * the last step its value stays.
 */
namespace Glintmoor.Engine;

/// <summary>A value over time, step after step: <c>Curve.From(0).To(1, .2f, Ease.OutBack).Hold(.5f).To(0, .1f)</c>.</summary>
public sealed class Curve
{
    readonly List<(float Until, float Value, Ease Ease)> steps = [];
    readonly float start;

    Curve(float start) => this.start = start;

    public static Curve From(float value) => new(value);

    public static implicit operator Curve(float always) => new(always);

    public float Length => steps.Count > 0 ? steps[^1].Until : 0;

    public Curve To(float value, float seconds, Ease ease = Ease.OutQuad)
    {
        steps.Add((Length + seconds, value, ease));
        return this;
    }

    public Curve Hold(float seconds) => To(steps.Count > 0 ? steps[^1].Value : start, seconds);

    public float At(float time)
    {
        float from = start, since = 0;
        foreach (var (until, value, ease) in steps)
        {
            // In the example above the class, the steps end at .2, .7 and .8. At .75 the last one
            // is half done, `OutQuad` makes that .75, and the value is .25.
            if (time < until) return from + (value - from) * Eases.At(ease, Math.Max(0, time - since) / (until - since));
            (from, since) = (value, until);
        }
        return from;
    }
}

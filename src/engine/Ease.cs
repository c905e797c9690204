/*
 * Turns even progress into eased progress. `At` computes the simple shapes directly and derives
 * others from an In shape: Out is that shape turned around, and `Both` joins the two at the
 * middle. `overshoot` affects only the back and elastic shapes.
 */
namespace Glintmoor.Engine;

public enum Ease
{
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InCirc, OutCirc, InOutCirc,
    InBack, OutBack, InOutBack,
    OutBounce, InElastic, OutElastic,
}

public static class Eases
{
    public const float DefaultOvershoot = 1.70158f;

    /// <summary>Maps progress from 0 to 1 onto the curve; "back" and "elastic" leave that range on the way.</summary>
    public static float At(Ease ease, float t, float overshoot = DefaultOvershoot) => ease switch
    {
        Ease.Linear => t,
        Ease.InSine => 1 - MathF.Cos(t * MathF.PI / 2),
        Ease.OutSine => MathF.Sin(t * MathF.PI / 2),
        Ease.InOutSine => (1 - MathF.Cos(t * MathF.PI)) / 2,
        Ease.InQuad => t * t,
        Ease.OutQuad => t * (2 - t),
        Ease.InCubic => t * t * t,
        Ease.InQuart => t * t * t * t,
        Ease.InCirc => 1 - MathF.Sqrt(1 - t * t),
        Ease.InBack => t * t * ((overshoot + 1) * t - overshoot),
        Ease.OutCubic => 1 - At(Ease.InCubic, 1 - t),
        Ease.OutQuart => 1 - At(Ease.InQuart, 1 - t),
        Ease.OutCirc => 1 - At(Ease.InCirc, 1 - t),
        Ease.OutBack => 1 - At(Ease.InBack, 1 - t, overshoot),
        Ease.InOutQuad => Both(Ease.InQuad, t, overshoot),
        Ease.InOutCubic => Both(Ease.InCubic, t, overshoot),
        Ease.InOutQuart => Both(Ease.InQuart, t, overshoot),
        Ease.InOutCirc => Both(Ease.InCirc, t, overshoot),
        Ease.InOutBack => Both(Ease.InBack, t, overshoot * 1.525f),
        Ease.OutBounce => Bounce(t),
        Ease.InElastic => 1 - Elastic(1 - t, overshoot),
        Ease.OutElastic => Elastic(t, overshoot),
        _ => t,
    };

    /// <summary>
    /// The second half is the first one turned around: `InCubic` gives .0625 at .25 and .9375 at
    /// .75.
    /// </summary>
    static float Both(Ease half, float t, float overshoot) =>
        t < .5f ? At(half, t * 2, overshoot) / 2 : 1 - At(half, 2 - t * 2, overshoot) / 2;

    /// <summary>
    /// Four pieces of one parabola, which meet at 1, where the value hits the end and bounces off.
    /// </summary>
    static float Bounce(float t)
    {
        const float n = 7.5625f, d = 2.75f;
        if (t < 1 / d) return n * t * t;
        // `t -=` moves the zero point to the middle of this arc, and the second `t` reads the
        // moved value. At .5 it is about -.045, which gives about .766.
        if (t < 2 / d) return n * (t -= 1.5f / d) * t + .75f;
        if (t < 2.5f / d) return n * (t -= 2.25f / d) * t + .9375f;
        return n * (t -= 2.625f / d) * t + .984375f;
    }

    // `overshoot` is the length of one swing, as a part of the whole time, unless it's the default.
    static float Elastic(float t, float overshoot)
    {
        // The swing hasn't quite died down at 1, so the formula would miss the exact end.
        if (t is 0 or 1) return t;
        var (amplitude, period) = overshoot == DefaultOvershoot ? (1.2f, .15f) : (1, overshoot);
        // Shifts the wave so that it starts at -1 after scaling, which the final + 1 lifts to 0.
        // `Asin` needs an amplitude of at least 1.
        var shift = period / MathF.Tau * MathF.Asin(1 / amplitude);
        return amplitude * MathF.Pow(2, -10 * t) * MathF.Sin((t - shift) * MathF.Tau / period) + 1;
    }
}

using System.Numerics;

namespace Glintmoor.Engine;

/// <summary>Reads and writes a value of up to four numbers on a target, without a closure.</summary>
public delegate Vector4 ValueGetter(object target);
public delegate void ValueSetter(object target, Vector4 value);

/// <summary>Changes one value. The start value is read when the tween begins, not when it's made.</summary>
public sealed class ValueTween : Tween
{
    readonly ValueGetter get;
    readonly ValueSetter set;
    readonly object subject;
    readonly float speed;
    Vector4 from, to;
    bool relative, fromGiven;

    internal ValueTween(object subject, ValueGetter get, ValueSetter set, Vector4 to, double seconds, float speed = 0)
    {
        this.subject = subject;
        this.get = get;
        this.set = set;
        this.to = to;
        this.speed = speed;
        Length = Clock.TicksOf(seconds);
    }

    /// <summary>Starts from this value instead of the current one, and shows it at once.</summary>
    public ValueTween From(Vector4 value)
    {
        from = value;
        fromGiven = true;
        set(subject, value);
        return this;
    }

    public ValueTween From(float value) => From(new Vector4(value));
    public ValueTween From(Vector2 value) => From(new Vector4(value, 0, 0));

    /// <summary>The target value is an offset from the start.</summary>
    public ValueTween Relative()
    {
        relative = true;
        return this;
    }

    protected override void Capture()
    {
        if (!fromGiven) from = get(subject);
        if (relative) to += from;
        if (speed > 0) Length = Clock.TicksOf((to - from).Length() / speed);
    }

    protected override void Show(double part, bool callbacks)
    {
        if (IsSeen(part)) set(subject, from + (to - from) * Eases.At(EaseKind, (float)part, Overshoot));
    }
}

/// <summary>A value that follows a function of progress: paths, jumps, punches.</summary>
sealed class CurveTween : Tween
{
    readonly object subject;
    readonly ValueGetter get;
    readonly ValueSetter set;
    readonly Func<Vector4, float, Vector4> curve;
    Vector4 from;

    internal CurveTween(object subject, ValueGetter get, ValueSetter set, Func<Vector4, float, Vector4> curve, double seconds)
    {
        this.subject = subject;
        this.get = get;
        this.set = set;
        this.curve = curve;
        Length = Clock.TicksOf(seconds);
    }

    protected override void Capture() => from = get(subject);

    protected override void Show(double part, bool callbacks)
    {
        if (IsSeen(part)) set(subject, curve(from, Eases.At(EaseKind, (float)part, Overshoot)));
    }
}

/// <summary>Nothing but a span of time: for delayed calls.</summary>
sealed class DelayTween : Tween
{
    internal DelayTween(double seconds) => Length = Clock.TicksOf(seconds);
    protected override void Capture() { }
    protected override void Show(double part, bool callbacks) { }
}

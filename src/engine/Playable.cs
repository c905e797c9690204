namespace Glintmoor.Engine;

/// <summary>An effect that starts with `Play`. How it looks depends only on its age, so it costs nothing while it isn't drawn.</summary>
public abstract class Playable : Visual
{
    protected const long Never = long.MinValue;
    protected long Started { get; private protected set; } = Never;

    /// <summary>Seconds from `Play` until this part of an effect begins.</summary>
    public float After { get; init; }

    /// <summary>Seconds from its beginning until nothing of it is left.</summary>
    public abstract float Length { get; }

    public virtual void Play() => Started = World!.Clock.Ticks;

    public void Clear() => Started = Never;

    protected override void BecameInactive() => Clear();

    protected internal sealed override void Draw(Painter painter)
    {
        if (Started == Never) return;
        var age = (World!.Clock.Ticks - Started) / (float)Clock.TicksPerSecond - After;
        if (age >= 0) Draw(painter, age);
    }

    protected abstract void Draw(Painter painter, float age);
}

namespace Glintmoor.Engine;

/// Shows something from the moment when it's played. How it looks follows from its age alone, so it costs nothing while nobody looks.
public abstract class Playable : Visual
{
    protected const long Never = long.MinValue;
    protected long Started { get; private protected set; } = Never;

    /// How long after the others of its effect it begins.
    public float After { get; init; }

    /// Time from its beginning until nothing of it is left.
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

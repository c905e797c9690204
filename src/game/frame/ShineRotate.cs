using Glintmoor.Engine;

namespace Glintmoor.Game.Frame;

/// Turns for ever at the same speed, in degrees a second.
public sealed class ShineRotate : Component
{
    public float zSpeed { get; init; }
    protected override void OnUpdate() => Object.Rotation += zSpeed / Clock.TicksPerSecond;
}

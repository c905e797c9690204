using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// Turns for ever at the same speed, in degrees a second.
public sealed class ShineRotate : Component
{
    public float zSpeed { get; init; }
    protected override void OnUpdate() => Object.Rotation += zSpeed / Clock.TicksPerSecond;
}

/// Light that turns on a page behind what it's about.
public sealed class PageRays : Clip
{
    public PageRays(float top)
    {
        (Left, Right, Top, Bottom) = (16, 16, 16, 24);
        var rays = new Image("fx-rays") { Top = top, Width = 640, Height = 640, Opacity = .3f, Tint = "#ffb52e", TakesTouch = false };
        Children = [rays.With(new ShineRotate { zSpeed = -10 })];
    }
}

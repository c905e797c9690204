using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// <summary>Turns its object for ever, by `zSpeed` degrees a second.</summary>
public sealed class ShineRotate : Component
{
    public float zSpeed { get; init; }
    protected override void OnUpdate() => Object.Rotation += zSpeed / Clock.TicksPerSecond;
}

/// <summary>Turning rays of light on a popup's page, behind its main picture.</summary>
public sealed class PageRays : Clip
{
    public PageRays(float top)
    {
        (Left, Right, Top, Bottom) = (16, 16, 16, 24);
        var rays = new Image("fx-rays") { Top = top, Width = 640, Height = 640, Opacity = .3f, Tint = "#ffb52e", TakesTouch = false };
        Children = [rays.With(new ShineRotate { zSpeed = -10 })];
    }
}

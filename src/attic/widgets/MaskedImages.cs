using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>A picture with a hole where another one lies over it.</summary>
public sealed class InvertMaskImage(string sprite) : Image(sprite)
{
    readonly Hole hole = new();

    /// <summary>The image that gives the hole its shape and place.</summary>
    public Image? Mask { get; set; }

    public override Cutout? Cutout { get => hole.In(this, Mask); set { } }
}

/// <summary>Gives a mask the size that a part of the world has on the stage.</summary>
public sealed class BoardMaskUi : Component
{
    public required Element maskTransform { get; init; }
    public required Element canvas { get; init; }
    public required Element ItemTextTransform { get; init; }

    public void Build(Camera camera, float width, float height)
    {
        var part = camera.ToViewport(new(width, height)) - camera.ToViewport(default);
        maskTransform.AnchoredPosition = default;
        maskTransform.Size = Vector2.Abs(part * canvas.Size);
        ItemTextTransform.AnchoredPosition = new(0, maskTransform.Size.Y / 2);
    }
}

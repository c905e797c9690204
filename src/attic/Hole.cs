using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Cuts a hole into an element, with the shape and at the place of another image. It follows if that image moves.</summary>
public sealed class Hole
{
    Cutout? cutout;

    public Cutout? In(Element whole, Image? mask)
    {
        if (!mask.Exists() || mask.Sprite is not { } shape) return null;
        if (cutout?.Shape != shape) cutout = new Cutout { Box = default, Shape = shape, Inverse = true };
        Vector2 a = whole.ToLocal(mask.WorldCorners.BottomLeft), b = whole.ToLocal(mask.WorldCorners.TopRight);
        cutout.Box = Box.Between(Vector2.Min(a, b), Vector2.Max(a, b));
        return cutout;
    }
}

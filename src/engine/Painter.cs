using System.Numerics;

namespace Glintmoor.Engine;

/// Takes what visuals draw, in their own coordinates (y up), in the order in which it's seen.
/// Tints are straight colours; the object's opacity is already taken care of.
public abstract class Painter
{
    /// Pixels of the window that one local unit of the visual being drawn takes: letters and art are made for this size.
    public abstract float PixelScale { get; }

    /// A sprite stretched to a box; its borders keep their size.
    public abstract void Sprite(Sprite sprite, Box where, Color tint);

    /// Pixels of a page, stretched to a box.
    public abstract void Region(in Region region, Box where, Color tint);

    /// Pixels of a page over any four corners: bottom-left first, then clockwise.
    public abstract void Region(in Region region, Vector2 bottomLeft, Vector2 topLeft, Vector2 topRight, Vector2 bottomRight, Color tint);

    /// Triangles over a sprite; texture coordinates from 0,0 (upper left) to 1,1.
    public abstract void Mesh(Sprite? sprite, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, Color tint);

    /// Until the matching pop only what lies inside the box is drawn (or outside it, for holes in a dimmer).
    public abstract void PushClip(Box box);
    public abstract void PopClip();

    /// The same with the soft shape of a sprite.
    public abstract void PushMask(Sprite shape, Box box, bool inverse = false);
    public abstract void PopMask();
}

public readonly record struct Vertex(Vector2 Position, Vector2 Texture, Color Color);

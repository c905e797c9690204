using System.Numerics;

namespace Glintmoor.Engine;

/// Takes what visuals draw, in their own coordinates (y up), in the order in which it's seen.
/// Tints are straight colours; the object's opacity is already taken care of.
public abstract class Painter
{
    /// Pixels of the window that one local unit of the visual being drawn takes: letters and art are made for this size.
    public abstract float PixelScale { get; }

    /// A sprite stretched to a box. Its borders keep their size, counted in local units per stage unit.
    public abstract void Sprite(Sprite sprite, Box where, Color tint, float borderScale = 1);

    /// A part of a sprite, from 0,0 (lower left) to 1,1, in a part of its box: gauges and cut-outs.
    public abstract void SpritePart(Sprite sprite, Box where, Box part, Color tint);

    /// Pixels of a page, stretched to a box.
    public abstract void Region(in Region region, Box where, Color tint);

    /// Pixels of a page over any four corners: bottom-left first, then clockwise.
    public abstract void Region(in Region region, Vector2 bottomLeft, Vector2 topLeft, Vector2 topRight, Vector2 bottomRight, Color tint);

    /// Triangles over a sprite, or in plain colours; texture coordinates from 0,0 (upper left) to 1,1.
    public abstract void Mesh(Sprite? sprite, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, Color tint);

    /// A plain box.
    public abstract void Fill(Box where, Color color);
}

public readonly record struct Vertex(Vector2 Position, Vector2 Texture, Color Color);

/// Cuts what an object and its descendants show: to a box, and to (or around) the shape of a sprite.
public sealed class Cutout
{
    /// In the object's own coordinates.
    public required Box Box { get; set; }

    /// Only where this sprite is opaque; its soft edges stay soft.
    public Sprite? Shape { get; init; }

    /// Only outside the shape.
    public bool Inverse { get; init; }
}

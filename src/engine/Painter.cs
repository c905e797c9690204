using System.Numerics;

namespace Glintmoor.Engine;

/// What visuals draw on, in their own coordinates (y up) and from back to front.
/// Tints are straight colours, not premultiplied; the painter adds the object's opacity.
public abstract class Painter
{
    /// Pixels of the window that one local unit of the visual being drawn takes: letters and art are made for this size.
    public abstract float PixelScale { get; }

    /// Pixels of the window that one stage unit takes.
    public abstract float StagePixels { get; }

    /// The letters' pixels.
    internal abstract Ui.GlyphStore Letters { get; }

    /// A sprite stretched to a box. Its borders keep their size; `borderScale` tells how many local units a stage unit takes.
    public abstract void Sprite(Sprite sprite, Box where, Color tint, float borderScale = 1);

    /// A sprite over any four corners.
    public abstract void Sprite(Sprite sprite, in Corners corners, Color tint);

    /// A part of a sprite, from 0,0 (lower left) to 1,1, in a part of its box: gauges and cut-outs.
    public abstract void SpritePart(Sprite sprite, Box where, Box part, Color tint);

    /// Pixels of a page, stretched to a box.
    public abstract void Region(in Region region, Box where, Color tint);

    /// Pixels of a page over any four corners, from one colour at the top to another at the bottom.
    public abstract void Region(in Region region, in Corners corners, Color top, Color bottom);

    /// Triangles over a sprite, or in plain colours; texture coordinates from 0,0 (upper left) to 1,1.
    public abstract void Mesh(Sprite? sprite, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, Color tint);

    /// A plain box.
    public abstract void Fill(Box where, Color color);
}

/// Bottom-left first, then clockwise.
public readonly record struct Corners(Vector2 BottomLeft, Vector2 TopLeft, Vector2 TopRight, Vector2 BottomRight)
{
    public Corners Through(in Matrix3x2 m) => m.IsIdentity
        ? this
        : new(
            Vector2.Transform(BottomLeft, m),
            Vector2.Transform(TopLeft, m),
            Vector2.Transform(TopRight, m),
            Vector2.Transform(BottomRight, m));

    public static Corners Of(Box box) => new(box.Min, new(box.X, box.Top), box.Max, new(box.Right, box.Y));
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

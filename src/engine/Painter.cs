using System.Numerics;

namespace Glintmoor.Engine;

/// <summary>
/// What visuals draw on, in their own coordinates (y up) and from back to front.
/// Tints are straight colours, not premultiplied; the painter adds the object's opacity.
/// </summary>
public abstract class Painter
{
    /// <summary>Pixels of the window that one local unit of the visual being drawn takes: letters and art are made for this size.</summary>
    public abstract float PixelScale { get; }

    /// <summary>Pixels of the window that one stage unit takes.</summary>
    public abstract float StagePixels { get; }

    /// <summary>The letters' pixels.</summary>
    internal abstract Ui.GlyphStore Letters { get; }

    /// <summary>A sprite stretched to a box. Its borders keep their size; `borderScale` tells how many local units a stage unit takes.</summary>
    public abstract void Sprite(Sprite sprite, Box where, Color tint, float borderScale = 1);

    /// <summary>A sprite over any four corners.</summary>
    public abstract void Sprite(Sprite sprite, in Corners corners, Color tint);

    /// <summary>A part of a sprite, from 0,0 (lower left) to 1,1, in a part of its box: gauges and cut-outs.</summary>
    public abstract void SpritePart(Sprite sprite, Box where, Box part, Color tint);

    /// <summary>Pixels of a page, stretched to a box.</summary>
    public abstract void Region(in Region region, Box where, Color tint);

    /// <summary>Pixels of a page over any four corners, from one colour at the top to another at the bottom.</summary>
    public abstract void Region(in Region region, in Corners corners, Color top, Color bottom);

    /// <summary>Triangles over a sprite, or in plain colours; texture coordinates from 0,0 (upper left) to 1,1.</summary>
    public abstract void Mesh(Sprite? sprite, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, Color tint);

    /// <summary>A plain box.</summary>
    public abstract void Fill(Box where, Color color);
}

/// <summary>Bottom-left first, then clockwise.</summary>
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

/// <summary>Cuts what an object and its descendants show: to a box, and to (or around) the shape of a sprite.</summary>
public sealed class Cutout
{
    /// <summary>In the object's own coordinates.</summary>
    public required Box Box { get; set; }

    /// <summary>If set, only what lies where this sprite is opaque is drawn. The sprite's soft edges stay soft.</summary>
    public Sprite? Shape { get; init; }

    /// <summary>True draws only what lies outside `Shape`.</summary>
    public bool Inverse { get; init; }
}

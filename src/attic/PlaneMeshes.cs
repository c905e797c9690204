/*
 * Builds coloured meshes from a few numbers and puts them on the `MeshFilter` that holds the
 * component. Both components build on start and again when a colour setter finds a real change,
 * which `PlaneMeshes.AreSame` decides. Other properties only store their value, so call
 * `BuildMesh` after changing them.
 */
using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>A rectangle with a colour in each corner.</summary>
public sealed class PlaneMeshObject : Component
{
    public Box region { get; set; } = new(-1, -1, 2, 2);
    public Box uv { get; set; } = new(0, 0, 1, 1);
    public Vector2 scale { get; set; } = Vector2.One;

    /// <summary>Lower left, upper left, lower right, upper right.</summary>
    public Color[]? colors { get; set; }

    public Color color
    {
        get => colors is [var first, ..] ? first : Color.White;
        set
        {
            // `Array.Fill` writes into the array that was assigned to `colors`, so its owner sees
            // the new colour too. Without an array there's nothing to fill, and the getter stays
            // white.
            if (colors == null || PlaneMeshes.AreSame(color, value)) return;
            Array.Fill(colors, value);
            BuildMesh();
        }
    }

    protected override void OnStart() => BuildMesh();

    /// <summary>
    /// Both triangles share the diagonal from lower left (0) to upper right (3). `scale` stretches
    /// the corners away from the origin and leaves the texture as it is.
    /// </summary>
    public void BuildMesh() => ((MeshFilter)Object).Mesh = new Mesh
    {
        Vertices =
        [
            region.Min * scale,
            new Vector2(region.X, region.Top) * scale,
            new Vector2(region.Right, region.Y) * scale,
            region.Max * scale,
        ],
        Texture = [uv.Min, new(uv.X, uv.Top), new(uv.Right, uv.Y), uv.Max],
        Colors = colors is { Length: 4 } ? [.. colors] : null,
        Triangles = [0, 1, 3, 0, 3, 2],
    };
}

/// <summary>A disc, or a ring, from one colour inside to another at its rim.</summary>
public sealed class PlaneRoundSpotObject : Component
{
    /// <summary>
    /// Indices are cast to `ushort`. A ring has two points per division, so it can have 32768
    /// divisions at most.
    /// </summary>
    public int divideCount { get; set; } = 36;

    /// <summary>0 makes a disc.</summary>
    public float innerRadius { get; set; }
    public float outerRadius { get; set; } = 1;
    public Color innerColor { get; set; } = Color.White;
    public Color outerColor { get; set; } = Color.Black;

    public Color color { get => innerColor; set => Paint(value, value); }

    /// <summary>Sets the inner colour, which fades out towards the rim.</summary>
    public Color colorOuterBlur { get => innerColor; set => Paint(value, value.WithAlpha(0)); }

    void Paint(Color inner, Color outer)
    {
        if (PlaneMeshes.AreSame(innerColor, inner)) return;
        (innerColor, outerColor) = (inner, outer);
        BuildMesh();
    }

    protected override void OnStart() => BuildMesh();

    public void BuildMesh() => ((MeshFilter)Object).Mesh = innerRadius <= 0 ? Disc() : Ring();

    /// <summary>
    /// Sine comes first, so the angle runs clockwise from straight up. The half step turns flat
    /// sides to the axes: with 4 divisions, point 0 lies at 45 degrees.
    /// </summary>
    Vector2 Way(int i)
    {
        var (sin, cos) = MathF.SinCos((i + .5f) * MathF.Tau / divideCount);
        return new(sin, cos);
    }

    Mesh Disc()
    {
        // The centre comes after the rim, at index `n`. The remainder closes the fan: with 36
        // divisions the last triangle is 36, 35, 0.
        var n = divideCount;
        return new Mesh
        {
            Vertices = [.. Enumerable.Range(0, n).Select(i => outerRadius * Way(i)), default],
            Colors = [.. Enumerable.Repeat(outerColor, n), innerColor],
            Triangles = [.. Enumerable.Range(0, n).SelectMany(i => new[] { (ushort)n, (ushort)i, (ushort)((i + 1) % n) })],
        };
    }

    Mesh Ring()
    {
        var n = divideCount;
        return new Mesh
        {
            Vertices = [.. Enumerable.Range(0, n).SelectMany(i => new[] { innerRadius * Way(i), outerRadius * Way(i) })],
            Colors = [.. Enumerable.Range(0, n).SelectMany(_ => new[] { innerColor, outerColor })],
            Triangles = [.. Enumerable.Range(0, n).SelectMany(i =>
            {
                // Inner points have even indices and outer ones odd. With 36 divisions the last
                // piece joins 70 and 71 to 0 and 1.
                var j = (i + 1) % n;
                return new[] { 2 * i, 2 * i + 1, 2 * j + 1, 2 * i, 2 * j + 1, 2 * j }.Select(static v => (ushort)v);
            })],
        };
    }
}

static class PlaneMeshes
{
    /// <summary>
    /// Compares squared distance, so colours less than .00001 apart count as the same.
    /// </summary>
    internal static bool AreSame(Color a, Color b) => ((Vector4)a - (Vector4)b).LengthSquared() < 1e-10f;
}

/*
 * Turns a closed outline of points into a filled mesh with a clear tint, and offers it as the
 * template "transition/spotImg".
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Attic;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>The shape of Glint, for the hole of the "Custom" transition between rooms.</summary>
static class Flame
{
    const float Radius = 48;
    static readonly Vector2 middle = new(64, 76);

    static readonly Vector2[] rim =
    [
        new(70, 8), new(72, 24), new(82, 40), new(94, 53), new(101, 70), new(102, 84), new(96, 101), new(82, 111),
        new(64, 115), new(46, 111), new(32, 100), new(26, 84), new(28, 62), new(41, 46), new(50, 52), new(51, 40), new(57, 22),
    ];

    /// <summary>
    /// Rim point (70, 8) becomes (6, -68) from the middle, then about (0.125, 1.42) with y turned
    /// upwards. Vertex 0 is the centre and the rim starts at 1, so the last of the 17 triangles is
    /// 0, 17, 1 and closes the shape.
    /// </summary>
    [Template("transition/spotImg")]
    static SceneObject Layout() => new MeshFilter
    {
        Tint = Color.Clear,
        Mesh = new Mesh
        {
            Name = "Flame",
            Vertices = [default, .. rim.Select(static p => (p - middle) * new Vector2(1, -1) / Radius)],
            Triangles =
                [.. Enumerable.Range(1, rim.Length).SelectMany(static i => new[] { (ushort)0, (ushort)i, (ushort)(i % rim.Length + 1) })],
        },
    };
}

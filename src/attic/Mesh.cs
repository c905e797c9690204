using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>A shape of triangles that code calculates. Its texture coordinates count from the lower left.</summary>
public sealed class Mesh
{
    public string Name { get; init; } = "";
    public Vector2[] Vertices { get; init; } = [];
    public Vector2[]? Texture { get; init; }

    /// <summary>One colour for each vertex. Null makes all white.</summary>
    public Color[]? Colors { get; init; }
    public ushort[] Triangles { get; init; } = [];

    public Box Bounds => Vertices.Length == 0 ? default : Box.Between(Vertices.Aggregate(Vector2.Min), Vertices.Aggregate(Vector2.Max));

    /// <summary>Four corners: lower left, lower right, upper left, upper right.</summary>
    public static Mesh Quad(Box box) => new()
    {
        Vertices = [box.Min, new(box.Right, box.Y), new(box.X, box.Top), box.Max],
        Texture = [new(0, 0), new(1, 0), new(0, 1), new(1, 1)],
        Triangles = [0, 2, 3, 0, 3, 1],
    };
}

/// <summary>Shows a mesh, with a sprite on it or in plain colours.</summary>
public class MeshFilter : Visual
{
    Vertex[] vertices = [];

    public MeshFilter() { }

    public MeshFilter(string sprite)
    {
        Sprite = Sprites.Find(sprite);
        if (Sprite != null) Mesh = Mesh.Quad(Box.Around(default, Sprite.Size));
    }

    public Sprite? Sprite { get; init; }

    public Mesh? Mesh
    {
        get;
        set
        {
            field = value;
            vertices = value == null ? [] : [.. value.Vertices.Select((_, i) => VertexOf(value, i))];
        }
    }

    static Vertex VertexOf(Mesh mesh, int i)
    {
        var onPicture = mesh.Texture is { } t ? new Vector2(t[i].X, 1 - t[i].Y) : default;
        var color = mesh.Colors is { } c ? c[i] : Color.White;
        return new(mesh.Vertices[i], onPicture, color);
    }

    public override Box LocalBounds => Mesh?.Bounds ?? default;

    protected override void Draw(Painter painter)
    {
        if (Mesh is { Triangles.Length: > 0 } mesh) painter.Mesh(Sprite, vertices, mesh.Triangles, Tint);
    }
}

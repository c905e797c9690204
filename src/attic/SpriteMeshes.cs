using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Lets a picture grow in the middle while its borders keep their size. Call `Commit` after changing the margins or the scale.</summary>
public sealed class SpriteExpand : Component
{
    Vector2[] corners = [], image = [];
    MeshFilter sprite = null!;

    /// <summary>The part of the picture that grows, in parts of its size.</summary>
    public Box marginRate { get; set; } = new(.1f, .1f, .8f, .8f);

    /// <summary>The part of the picture that is shown, in parts of its size.</summary>
    public Box uvRate { get; set; } = new(0, 0, 1, 1);

    protected override void OnWake()
    {
        sprite = (MeshFilter)Object;
        (corners, image) = (sprite.Mesh!.Vertices, sprite.Mesh.Texture!);
        Commit();
    }

    public void Commit()
    {
        if (sprite?.Mesh == null) return;
        var scale = Vector2.Max(Vector2.Abs(Object.Scale), new(.0001f));
        Vector2 near = marginRate.Min, far = Vector2.One - marginRate.Max;
        sprite.Mesh = new Mesh
        {
            Vertices = Grid(corners, near / scale, far / scale),
            Texture = Grid(Narrow(image, uvRate), near, far),
            Triangles = Triangles,
        };
    }

    // Four rows of four points between the corners `p`. `near` and `far` are the widths of the borders, in parts of the whole.
    static Vector2[] Grid(Vector2[] p, Vector2 near, Vector2 far)
    {
        Vector2 x = p[1] - p[0], y = p[2] - p[0];
        ReadOnlySpan<float> across = [0, near.X, 1 - far.X, 1], up = [0, near.Y, 1 - far.Y, 1];
        var grid = new Vector2[16];
        for (var i = 0; i < 16; i++) grid[i] = p[0] + x * across[i % 4] + y * up[i / 4];
        return grid;
    }

    static Vector2[] Narrow(Vector2[] uv, Box part)
    {
        Vector2 x = uv[1] - uv[0], y = uv[2] - uv[0];
        Vector2 At(float across, float up) => uv[0] + x * across + y * up;
        return [At(part.X, part.Y), At(part.Right, part.Y), At(part.X, part.Top), At(part.Right, part.Top)];
    }

    static readonly ushort[] Triangles =
    [
        .. from cell in Enumerable.Range(0, 9)
           let i = cell / 3 * 4 + cell % 3
           from corner in (int[])[i, i + 4, i + 5, i, i + 5, i + 1]
           select (ushort)corner,
    ];
}

/// <summary>Shows as much of a picture as `value` has reached between `min` and `max`. Call `Commit` after changing them.</summary>
public sealed class SpriteProgress : Component
{
    public enum eSTYLE { eLANDSCAPE, ePORTRATE }

    MeshFilter sprite = null!;
    Mesh? whole;

    public eSTYLE eStyle { get; init; }
    public float min { get; set; }
    public float max { get; set; } = 10;
    public float value { get; set; } = 10;

    protected override void OnWake()
    {
        sprite = (MeshFilter)Object;
        whole = sprite.Mesh;
        Commit();
    }

    public void Commit()
    {
        if (max == min || whole == null) return;
        var part = Math.Clamp((value - min) / (max - min), 0, 1);
        sprite.Mesh = new Mesh
        {
            Vertices = Cut(whole.Vertices, part),
            Texture = Cut(whole.Texture!, part),
            Colors = whole.Colors,
            Triangles = whole.Triangles,
        };
    }

    Vector2[] Cut(Vector2[] corners, float part)
    {
        var cut = corners.ToArray();
        for (var i = 0; i + 3 < cut.Length; i += 4)
            if (eStyle == eSTYLE.eLANDSCAPE) (cut[i + 1].X, cut[i + 3].X) = (Mix(cut[i].X, cut[i + 1].X), Mix(cut[i + 2].X, cut[i + 3].X));
            else (cut[i + 2].Y, cut[i + 3].Y) = (Mix(cut[i].Y, cut[i + 2].Y), Mix(cut[i + 1].Y, cut[i + 3].Y));
        return cut;
        float Mix(float from, float to) => from + part * (to - from);
    }
}

/// <summary>A value that a label shows; the text is made anew only when it has changed.</summary>
public sealed class TextWrap<T>(Label mesh)
{
    T? myValue;
    Func<T, string>? customConv;

    public TextWrap(Label mesh, T initial) : this(mesh)
    {
        myValue = initial;
        mesh.From(initial);
    }

    public void SetCustomConverter(Func<T, string> converter) => customConv = converter;

    public T? Value
    {
        get => myValue;
        set
        {
            if (EqualityComparer<T>.Default.Equals(myValue, value)) return;
            myValue = value;
            if (customConv == null) mesh.From(value);
            else mesh.Text = customConv(value!);
        }
    }
}

public static class TextMeshExt
{
    public static Label From<T>(this Label mesh, T value)
    {
        mesh.Text = value?.ToString() ?? "";
        return mesh;
    }
}

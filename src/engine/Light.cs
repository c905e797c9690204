using System.Numerics;

namespace Glintmoor.Engine;

/// <summary>
/// A band of light with a white-hot middle, drawn as plain triangles and so crisp at any size.
/// It ends by getting thinner: light that fades out on a dark ground looks like grey mist.
/// </summary>
public abstract class Light : Playable
{
    const int Across = 8;

    /// <summary>Most columns of vertices along the band: enough for a ring that fills the window to look round.</summary>
    protected const int MostColumns = 73;

    static readonly ushort[] triangles = Triangles();

    /// <summary>From edge to edge.</summary>
    public Curve Width { get; init; } = 1;

    /// <summary>The part of the width that is white.</summary>
    public Curve Heat { get; init; } = .2f;

    /// <summary>Colours of the band above and below its middle; null means `Tint`.</summary>
    public Color? Above { get; init; }
    public Color? Below { get; init; }

    public override float Length => Width.Length;

    static ushort[] Triangles()
    {
        var list = new List<ushort>();
        for (var column = 0; column < MostColumns - 1; column++)
            for (var row = 0; row < Across - 1; row++)
            {
                int a = column * Across + row, b = a + Across;
                list.AddRange([(ushort)a, (ushort)(a + 1), (ushort)(b + 1), (ushort)a, (ushort)(b + 1), (ushort)b]);
            }
        return [.. list];
    }

    protected sealed override void Draw(Painter painter, float age)
    {
        var width = Width.At(age);
        if (age >= Length || width <= 0) return;
        Span<Vertex> vertices = stackalloc Vertex[Across * MostColumns];
        var columns = Put(vertices, age, width / 2, Heat.At(age));
        if (columns > 1)
            painter.Mesh(null, vertices[..(columns * Across)], triangles.AsSpan(0, (columns - 1) * (Across - 1) * 6), Color.White);
    }

    /// <summary>Fills the columns from one end to the other and tells how many there are.</summary>
    protected abstract int Put(Span<Vertex> vertices, float age, float half, float heat);

    /// <summary>Writes one column of vertices, across the band.</summary>
    protected void Cut(Span<Vertex> vertices, int column, Vector2 middle, Vector2 toEdge, float heat, Color above, Color below)
    {
        const float soft = .6f, glow = .7f;
        var at = vertices[(column * Across)..];
        var body = heat + (soft - heat) * .3f;
        Color hotAbove = Color.Lerp(above, Color.White, .9f), hotBelow = Color.Lerp(below, Color.White, .9f);
        at[0] = new(middle + toEdge, default, above with { A = 0 });
        at[1] = new(middle + toEdge * soft, default, above with { A = above.A * glow });
        at[2] = new(middle + toEdge * body, default, above);
        at[3] = new(middle + toEdge * heat * .6f, default, hotAbove);
        at[4] = new(middle - toEdge * heat * .6f, default, hotBelow);
        at[5] = new(middle - toEdge * body, default, below);
        at[6] = new(middle - toEdge * soft, default, below with { A = below.A * glow });
        at[7] = new(middle - toEdge, default, below with { A = 0 });
    }
}

/// <summary>A straight beam along its x axis, with round ends.</summary>
public sealed class Beam : Light
{
    static readonly (float Way, float Height)[] end = [(0, 0), (.05f, .31f), (.2f, .6f), (.5f, .87f), (1, 1)];

    /// <summary>Where the beam begins and ends on its x axis.</summary>
    public Curve Back { get; set; } = 0;
    public Curve Front { get; set; } = 1;

    /// <summary>Limits on the x axis: the beam is cut off beyond them.</summary>
    public (float Back, float Front) Reach { get; set; } = (float.MinValue, float.MaxValue);

    protected override int Put(Span<Vertex> vertices, float age, float half, float heat)
    {
        float back = Math.Max(Back.At(age), Reach.Back), front = Math.Min(Front.At(age), Reach.Front);
        var tip = Math.Min(half * 1.6f, (front - back) / 2);
        if (tip <= 0) return 0;
        for (var i = 0; i < end.Length; i++)
        {
            var (way, height) = end[i];
            Cut(vertices, i, new(back + way * tip, 0), new(0, half * height), heat, Above ?? Tint, Below ?? Tint);
            Cut(vertices, 2 * end.Length - 1 - i, new(front - way * tip, 0), new(0, half * height), heat, Above ?? Tint, Below ?? Tint);
        }
        return 2 * end.Length;
    }
}

/// <summary>A ring that may be of several colours, one after the other around it.</summary>
public sealed class Ring : Light
{
    public Curve Radius { get; init; } = 1;
    public Color[]? Colors { get; init; }

    protected override int Put(Span<Vertex> vertices, float age, float half, float heat)
    {
        var radius = Radius.At(age);
        half = Math.Min(half, radius);
        for (var i = 0; i < MostColumns; i++)
        {
            var part = i / (float)(MostColumns - 1);
            var (sin, cos) = MathF.SinCos(part * MathF.Tau);
            var way = new Vector2(cos, sin);
            var color = Colors == null ? Tint : Mix(Colors, part + age * .5f);
            Cut(vertices, i, way * radius, way * half, heat, color, color);
        }
        return MostColumns;
    }

    static Color Mix(Color[] colors, float part)
    {
        var place = part % 1 * colors.Length;
        return Color.Lerp(colors[(int)place % colors.Length], colors[((int)place + 1) % colors.Length], place % 1);
    }
}

/// <summary>A picture that appears, changes its size and is gone.</summary>
public sealed class Flash(string sprite) : Playable
{
    readonly Sprite? picture = Sprites.Find(sprite);

    public float Size { get; init; } = 1;
    public Curve Growth { get; set; } = 1;

    /// <summary>In degrees.</summary>
    public Curve Turn { get; init; } = 0;
    public Curve Fade { get; init; } = 1;

    public override float Length => Growth.Length;

    protected override void Draw(Painter painter, float age)
    {
        var half = Size * Growth.At(age) / 2;
        if (picture == null || age >= Length || half <= 0) return;
        var (sin, cos) = MathF.SinCos(Turn.At(age) * (MathF.PI / 180));
        Vector2 right = new Vector2(cos, sin) * half, up = new Vector2(-sin, cos) * half;
        painter.Sprite(picture, new Corners(-right - up, -right + up, right + up, right - up), Tint with { A = Tint.A * Fade.At(age) });
    }
}

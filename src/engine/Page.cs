using System.Numerics;

namespace Glintmoor.Engine;

/// <summary>
/// A texture (premultiplied RGBA) that holds many pictures or letters. New pixels only wait here until the window has copied
/// them to the graphics card.
/// </summary>
public sealed class Page(int width, int height)
{
    List<Patch> waiting = [];

    public int Width { get; } = width;
    public int Height { get; } = height;

    /// <summary>Factor from pixels to texture coordinates, which go from 0 to 1.</summary>
    public Vector2 Unit { get; } = new(1f / width, 1f / height);

    /// <summary>A white spot, for shapes without a picture that are drawn among this page's pictures.</summary>
    public Region White { get; internal set; }

    /// <summary>The window's texture for this page.</summary>
    public object? Texture { get; set; }

    public bool HasNews => waiting.Count > 0;

    /// <summary>Pixels on their way to the texture.</summary>
    public readonly record struct Patch(int X, int Y, int Width, int Height, byte[] Pixels);

    /// <summary>Adds a picture. Its outermost pixels are repeated around it, or scaled pictures would show hairlines at their edges.</summary>
    public void Put(int x, int y, int width, int height, ReadOnlySpan<byte> rgba)
    {
        var pixels = GC.AllocateUninitializedArray<byte>((width + 2) * (height + 2) * 4);
        for (var row = -1; row <= height; row++)
        {
            var from = rgba.Slice(Math.Clamp(row, 0, height - 1) * width * 4, width * 4);
            var to = pixels.AsSpan((row + 1) * (width + 2) * 4, (width + 2) * 4);
            from.CopyTo(to[4..]);
            from[..4].CopyTo(to);
            from[^4..].CopyTo(to[^4..]);
        }
        waiting.Add(new Patch(x - 1, y - 1, width + 2, height + 2, pixels));
    }

    /// <summary>What came since the last time.</summary>
    public List<Patch> TakeNews()
    {
        var news = waiting;
        waiting = [];
        return news;
    }
}

/// <summary>A rectangle of a page, in pixels from its upper left corner.</summary>
public readonly record struct Region(Page Page, int X, int Y, int Width, int Height);

using System.Numerics;

namespace Glintmoor.Engine;

/// Pixels (premultiplied RGBA) that art and letters share. They live where they're drawn from: here they only
/// wait until the window has fetched them.
public sealed class Page(int width, int height)
{
    List<Patch> waiting = [];

    public int Width { get; } = width;
    public int Height { get; } = height;

    /// From pixels to the 0 to 1 of a texture.
    public Vector2 Unit { get; } = new(1f / width, 1f / height);

    /// A white spot, for shapes without a picture that are drawn among this page's pictures.
    public Region White { get; internal set; }

    /// The window's texture for this page.
    public object? Texture { get; set; }

    public bool HasNews => waiting.Count > 0;

    /// Pixels on their way to the texture.
    public readonly record struct Patch(int X, int Y, int Width, int Height, byte[] Pixels);

    /// The outermost pixels are repeated around it, against hairlines.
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

    /// What came since the last time.
    public List<Patch> TakeNews()
    {
        var news = waiting;
        waiting = [];
        return news;
    }
}

/// A rectangle of a page, in pixels from its upper left corner.
public readonly record struct Region(Page Page, int X, int Y, int Width, int Height);

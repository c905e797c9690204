using System.Numerics;

namespace Glintmoor.Engine;

/// A picture known by name. Its size is the one it was drawn for, in stage units, at every resolution
/// and without a window.
public sealed class Sprite
{
    public required string Name { get; init; }
    public required Vector2 Size { get; init; }

    /// Left, top, right and bottom borders, in stage units, that keep their size when the sprite is stretched.
    public Vector4 Border { get; init; }

    /// Numbers all sprites from 0 on, so that an `ArtStore` can keep their pixels in an array.
    internal int Number { get; } = Interlocked.Increment(ref count) - 1;
    static int count;

    /// Pixels made at run time instead of a file: premultiplied RGBA, upper row first.
    public Bitmap? Bitmap { get; init; }

    public override string ToString() => Name;
}

public sealed record Bitmap(int Width, int Height, byte[] Pixels);

using System.Numerics;

namespace Glintmoor.Engine;

/// <summary>A picture known by name. Its size is the one it was drawn for, in stage units, at every resolution and without a window.</summary>
public sealed class Sprite
{
    public required string Name { get; init; }
    public required Vector2 Size { get; init; }

    /// <summary>Left, top, right and bottom borders, in stage units, that keep their size when the sprite is stretched.</summary>
    public Vector4 Border { get; init; }

    /// <summary>Numbers all sprites from 0 on, so that an `ArtStore` can keep their pixels in an array.</summary>
    internal int Number { get; } = Interlocked.Increment(ref count) - 1;
    static int count;

    /// <summary>Pixels made at run time instead of a file: premultiplied RGBA, upper row first.</summary>
    public Bitmap? Bitmap { get; init; }

    public override string ToString() => Name;
}

public sealed record Bitmap(int Width, int Height, byte[] Pixels);

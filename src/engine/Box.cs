/*
 * Computes with upright rectangles as immutable values, so each operation returns a new box.
 * Several work on corners and let `Between` turn these back into corner and size. It doesn't sort
 * its arguments: a `max` below `min` gives a negative size.
 */
using System.Numerics;

namespace Glintmoor.Engine;

/// <summary>A rectangle given by its lower left corner and its size; y points up.</summary>
public readonly record struct Box(float X, float Y, float Width, float Height)
{
    public float Right => X + Width;
    public float Top => Y + Height;
    public Vector2 Center => new(X + Width / 2, Y + Height / 2);
    public Vector2 Size => new(Width, Height);
    public Vector2 Min => new(X, Y);
    public Vector2 Max => new(Right, Top);

    public static Box Around(Vector2 center, Vector2 size) => new(center.X - size.X / 2, center.Y - size.Y / 2, size.X, size.Y);
    public static Box Between(Vector2 min, Vector2 max) => new(min.X, min.Y, max.X - min.X, max.Y - min.Y);

    public bool Contains(Vector2 p) => p.X >= X && p.X <= Right && p.Y >= Y && p.Y <= Top;
    /// <summary>
    /// Strict, unlike `Contains`: boxes that merely share an edge don't touch.
    /// </summary>
    public bool Touches(Box o) => X < o.Right && o.X < Right && Y < o.Top && o.Y < Top;
    public Box Intersect(Box o)
    {
        var min = Vector2.Max(Min, o.Min);
        // Where the boxes lie apart, the outer `Max` lifts the far corner to `min`, so the size is
        // 0, not negative: 0 to 2 and 5 to 6 give 5 to 5.
        return Between(min, Vector2.Max(min, Vector2.Min(Max, o.Max)));
    }

    public Box Union(Box o) => Between(Vector2.Min(Min, o.Min), Vector2.Max(Max, o.Max));
    public Box Grown(float by) => new(X - by, Y - by, Width + 2 * by, Height + 2 * by);

    /// <summary>The upright rectangle that holds the transformed one.</summary>
    public Box Transform(in Matrix3x2 m)
    {
        // A rotation can make any corner the outermost, so all four are needed.
        Vector2 a = Vector2.Transform(Min, m), b = Vector2.Transform(new(Right, Y), m);
        Vector2 c = Vector2.Transform(Max, m), d = Vector2.Transform(new(X, Top), m);
        return Between(Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d)), Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d)));
    }
}

/*
 * Holds whole-number coordinates that are compared by value, which lets DirectionTo find the signs
 * of a difference in the offsets table and cast the index to a direction.
 */
namespace Glintmoor.Game.Toolkit;

/// <summary>A place on the grid.</summary>
public struct Point(int x, int y) : IEquatable<Point>
{
    public static readonly Point Empty = new(0, 0);

    public int x = x, y = y;

    public Point(int x, int y, int min, int max) : this(Math.Clamp(x, min, max), Math.Clamp(y, min, max)) { }
    public Point(Point point) : this(point.x, point.y) { }

    public int X { readonly get => x; set => x = value; }
    public int Y { readonly get => y; set => y = value; }

    /// <summary>The eight neighbours of a cell; y grows towards the south.</summary>
    public enum CardinalDirection { None = -1, N, NE, E, SE, S, SW, W, NW }

    /// <summary>
    /// Index 0 is N, as in the enum, so both must change together. (5, 2) seen from (3, 2) gives
    /// the signs (1, 0), index 2, E; the same place twice gives (0, 0), which isn't here, and the
    /// -1 of IndexOf is None.
    /// </summary>
    static readonly Point[] offsets = [new(0, -1), new(1, -1), new(1, 0), new(1, 1), new(0, 1), new(-1, 1), new(-1, 0), new(-1, -1)];

    public static bool operator ==(Point a, Point b) => a.x == b.x && a.y == b.y;
    public static bool operator !=(Point a, Point b) => !(a == b);
    public static Point operator -(Point a, Point b) => new(a.x - b.x, a.y - b.y);

    public void Set(Point point) => (x, y) = (point.x, point.y);
    public void Set(int newX, int newY) => (x, y) = (newX, newY);
    public void SetFromOffset(Point p1, Point p2) => Set(p1 - p2);
    /// <summary>
    /// Clamps each axis on its own: an offset of (5, -1) within -1 to 1 becomes (1, -1). Math.Clamp
    /// throws if min exceeds max.
    /// </summary>
    public void SetFromOffset(Point p1, Point p2, int min, int max) =>
        Set(Math.Clamp(p1.x - p2.x, min, max), Math.Clamp(p1.y - p2.y, min, max));

    public readonly float DistanceTo(Point other)
    {
        var (dx, dy) = (x - other.x, y - other.y);
        // The squares are added as ints, so differences of up to 32767 on each axis fit.
        return MathF.Sqrt(dx * dx + dy * dy);
    }

    /// <summary>Where this point lies as seen from the other.</summary>
    public readonly CardinalDirection DirectionTo(Point other) =>
        (CardinalDirection)Array.IndexOf(offsets, new Point(Math.Sign(x - other.x), Math.Sign(y - other.y)));

    /// <summary>One of the four orthogonal neighbours.</summary>
    public readonly bool Adjacent(Point other) => Math.Abs(x - other.x) + Math.Abs(y - other.y) == 1;

    public readonly bool Equals(Point other) => this == other;

    public override readonly bool Equals(object? obj)
    {
        Debugger.Assert(obj != null);
        return obj is Point other && this == other;
    }

    public override readonly int GetHashCode() => x ^ y;
    public override readonly string ToString() => $"[{x},{y}]";
}

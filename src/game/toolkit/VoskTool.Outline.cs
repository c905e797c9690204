/*
 * Turns a rectangle or a set of blocks into bands of vertices that follow the edges. For blocks, a
 * bitmap is split into numbered regions, `CreateEdgePointsForLabel` walks round a region from
 * corner to corner, `MakeRound` cuts the right angles, and `CreateLineMesh` gives the ring its
 * width; a rectangle needs only the last two steps. The direction of the walk matters, since it
 * decides on which side of the points the band lies.
 */
using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>Where a line lies relative to the points along which it's drawn.</summary>
public enum LineOffset { Centered, Inner, Outer }

/// <summary>A band along points, with two vertices for each. `Texture` holds how far along the line a vertex lies, in textures, and on which side.</summary>
public sealed class LineMesh
{
    public required Vector2[] Vertices { get; init; }
    public required Vector2[] Texture { get; init; }
    public int Segments => Vertices.Length / 2 - 1;
}

/// <summary>Outlines of rectangles and of any set of blocks, with their holes.</summary>
public static partial class VoskTool
{
    /// <summary>
    /// Points that coincide give zero here, where normalizing would give NaN and spoil the
    /// vertices.
    /// </summary>
    static Vector2 Unit(Vector2 v) => v.Length() > .00001f ? Vector2.Normalize(v) : default;
    /// <summary>
    /// Points to the left of the way between the two, with y upwards: going right gives (0, 1).
    /// </summary>
    static Vector2 NormalOf(Vector2 from, Vector2 to) => Unit(new(from.Y - to.Y, to.X - from.X));

    public static LineMesh CreateLineMesh(
        IReadOnlyList<Vector2> points, float width, float uvScale, bool flip, bool closed, LineOffset offset)
    {
        Platform.Debugger.Assert(points.Count >= 2, $"VoskTool.CreateLineMesh pos lenth fail : {points.Count}");
        var (vertices, texture) = (new Vector2[points.Count * 2], new Vector2[points.Count * 2]);
        if (points.Count < 2) return new LineMesh { Vertices = vertices, Texture = texture };
        var length = 0f;
        for (var i = 1; i < points.Count; i++) length += Vector2.Distance(points[i - 1], points[i]);
        // A whole number of textures, so that a closed line shows no seam.
        var textures = uvScale >= 1 ? (int)(length + .5f) * uvScale : MathF.Max(1, MathF.Round(length * uvScale));
        var repeats = length > 0 ? textures / length : 0;
        // The sides follow the direction of the points, left being positive: `Outer` lies outside
        // a clockwise ring, as from a rectangle, but inside a counter-clockwise one, as from
        // `CreateEdgePointsForLabel`.
        var (low, high) = offset switch
        {
            LineOffset.Centered => (-width / 2, width / 2),
            LineOffset.Inner => (-width, 0f),
            _ => (0f, width),
        };
        // A closed line's first point has the last segment before it; an open one starts from
        // zero, which leaves its own normal alone.
        var before = closed ? NormalOf(points[^2], points[^1]) : default;
        var along = 0f;
        for (var i = 0; i < points.Count; i++)
        {
            var isLast = i == points.Count - 1;
            var own = isLast ? NormalOf(points[i - 1], points[i]) : NormalOf(points[i], points[i + 1]);
            var side = isLast ? own : Unit(before + own);
            if (i > 0) along += Vector2.Distance(points[i - 1], points[i]);
            (vertices[2 * i], vertices[2 * i + 1]) = (points[i] + side * low, points[i] + side * high);
            (texture[2 * i], texture[2 * i + 1]) = (new(along * repeats, flip ? 1 : 0), new(along * repeats, flip ? 0 : 1));
            before = own;
        }
        return new LineMesh { Vertices = vertices, Texture = texture };
    }

    /// <summary>
    /// Rounds the right angles of a closed ring, whose last point repeats its first. That corner is rounded at the end only:
    /// drawn twice, it would show two patterns on each other.
    /// </summary>
    public static List<Vector2> MakeRound(IReadOnlyList<Vector2> points, float radius)
    {
        var round = new List<Vector2>();
        for (var i = 0; i < points.Count; i++)
        {
            var a = Unit(points[i == 0 ? points.Count - 2 : i - 1] - points[i]);
            var b = Unit(points[i == points.Count - 1 ? 1 : i + 1] - points[i]);
            // On a straight stretch a and b are opposite, so their product is -1 and the point
            // stays. A right angle at (0, 0) with arms up and to the right and radius 10 becomes
            // (0, 10), (3, 3), (10, 0). The first point gives only the last of these, which is
            // where the closing corner ends too, so the ring stays closed.
            if (Math.Abs(Vector2.Dot(a, b)) >= .1f) round.Add(points[i]);
            else if (i == 0) round.Add(points[i] + b * radius);
            else round.AddRange([points[i] + a * radius, points[i] + (a + b) * radius * .3f, points[i] + b * radius]);
        }
        return round;
    }

    /// <summary>
    /// Goes up the left side first, hence clockwise, and repeats the first corner as `MakeRound`
    /// requires. Rounding turns the five points into 13.
    /// </summary>
    public static LineMesh CreateBoundMeshFromRect(Box rect, float lineWidth, float radius, float uvScale, LineOffset offset) =>
        CreateLineMesh(
            MakeRound([rect.Min, new(rect.X, rect.Top), rect.Max, new(rect.Right, rect.Y), rect.Min], radius),
            lineWidth,
            uvScale,
            false,
            true,
            offset);

    /// <summary>One line around each shape that the blocks make, and one around each of its holes.</summary>
    public static List<LineMesh> CreateBoundMeshFromBlocks(
        Point[] blocks, float blockWidth, float blockHeight, float round, float lineWidth, float uvScale,
        LineOffset outside, LineOffset inside)
    {
        var lines = new List<LineMesh>();
        // `Max` would throw on an empty set.
        if (blocks.Length == 0) return lines;
        var (width, height) = (blocks.Max(b => b.x) + 1, blocks.Max(b => b.y) + 1);
        void Trace(byte[,] labels, int label, bool flip, LineOffset offset)
        {
            if (CreateEdgePointsForLabel(labels, label) is not { } edge) return;
            // A block's centre lies at its coordinates times its size, so with blocks of 10 by 10
            // the point (-1, -1) lands at (-5, -5), the lower left corner of block (0, 0).
            var ring = edge.ConvertAll(p => new Vector2(blockWidth * p.x + blockWidth / 2, blockHeight * p.y + blockHeight / 2));
            lines.Add(CreateLineMesh(MakeRound(ring, round), lineWidth, uvScale, flip, true, offset));
        }
        var shapes = new byte[width, height];
        // Blocks that touch only at a corner share a line, so gaps mustn't join across one. Blocks
        // at (1, 0), (0, 1), (2, 1) and (1, 2) make one shape, and the gap at (1, 1) stays apart
        // from the empty corners, as a hole.
        var last = ConnectedComponentLabeling(CreateBitMapFromBlocks(blocks, 1, 0, width, height), shapes, width, height, eightWay: true);
        for (var label = 1; label <= last; label++) Trace(shapes, label, false, outside);

        var gaps = new byte[width, height];
        last = ConnectedComponentLabeling(CreateBitMapFromBlocks(blocks, 0, 1, width, height), gaps, width, height, eightWay: false);
        var holes = Enumerable.Range(1, last).ToHashSet();
        // A gap that reaches the edge of the grid is open to the outside and so no hole.
        for (var x = 0; x < width; x++) holes.ExceptWith([gaps[x, 0], gaps[x, height - 1]]);
        for (var y = 0; y < height; y++) holes.ExceptWith([gaps[0, y], gaps[width - 1, y]]);
        foreach (var label in holes) Trace(gaps, label, true, inside);
        return lines;
    }

    public static byte[,] CreateBitMapFromBlocks(Point[] blocks, byte valueOn, byte valueOff, int width, int height)
    {
        var map = new byte[width, height];
        for (var x = 0; x < width; x++)
            for (var y = 0; y < height; y++) map[x, y] = valueOff;
        foreach (var block in blocks) map[block.x, block.y] = valueOn;
        return map;
    }

    /// <summary>Gives every connected region of non-zero cells a number of its own, and returns the largest.</summary>
    public static int ConnectedComponentLabeling(byte[,] data, byte[,] labels, int width, int height, bool eightWay)
    {
        byte largest = 0, next = 0;
        for (var y = height - 1; y >= 0; y--)
            for (var x = 0; x < width; x++)
            {
                // Cells that already bear a number are skipped, so `labels` has to come in all
                // zero. Numbers are bytes, which leaves room for 255 regions.
                if (data[x, y] == 0 || labels[x, y] != 0) continue;
                largest = ++next;
                Fill(data, labels, new(x, y), next, eightWay);
            }
        return largest;
    }

    static void Fill(byte[,] data, byte[,] labels, Point start, byte label, bool eightWay)
    {
        var open = new Stack<Point>([start]);
        while (open.TryPop(out var at))
        {
            // `Grid` is asked first because it gives 0 outside, which keeps `labels` from being
            // indexed there. A cell can be pushed several times; later visits end here.
            if (Grid(data, at) == 0 || labels[at.x, at.y] != 0) continue;
            labels[at.x, at.y] = label;
            for (var dx = -1; dx <= 1; dx++)
                for (var dy = -1; dy <= 1; dy++)
                    if (eightWay || dx == 0 || dy == 0) open.Push(new(at.x + dx, at.y + dy));
        }
    }

    /// <summary>The value of a cell; 0 outside the grid.</summary>
    public static byte Grid(byte[,] grid, Point at) =>
        at.x >= 0 && at.y >= 0 && at.x < grid.GetLength(0) && at.y < grid.GetLength(1) ? grid[at.x, at.y] : (byte)0;

    /// <summary>
    /// Each of the four cells round a corner adds its bit if it holds the value: 12 means both
    /// upper ones do. Cells outside read as 0, so the value must not be 0.
    /// </summary>
    static int MarchingSquareVal(byte[,] grid, Point at, int value)
    {
        int Is(int dx, int dy, int bit) => Grid(grid, new(at.x + dx, at.y + dy)) == value ? bit : 0;
        return Is(0, 0, 1) + Is(1, 0, 2) + Is(1, 1, 4) + Is(0, 1, 8);
    }

    /// <summary>The points around a region; the last one repeats the first. Null if no cell has the label.</summary>
    public static List<Point>? CreateEdgePointsForLabel(byte[,] labels, int label)
    {
        if (FindFirstOccurance(labels, label) is not { x: >= 0 } first) return null;
        // The first cell has none of its region below it or to its left, so the walk starts at its
        // lower left corner with value 4, which needs no earlier move.
        var start = new Point(first.x - 1, first.y - 1);
        var (at, move) = (start, new Point());
        var edge = new List<Point> { start };
        do
        {
            var value = MarchingSquareVal(labels, at, label);
            if (value is 0 or 15)
            {
                Log.Error($"CreateBoundMeshFromBlocks MarchingSquareVal for {at} is {value}");
                return null;
            }
            // The region stays on the left, so a lone cell gives 4, 8, 1, 2: right, up, left,
            // down. In 5 and 10 two cells meet diagonally, and the last move picks the turn that
            // leads from one to the other, which keeps both in one ring.
            move = value switch
            {
                1 or 3 or 7 => new(-1, 0),
                2 or 6 or 14 => new(0, -1),
                4 or 12 or 13 => new(1, 0),
                8 or 9 or 11 => new(0, 1),
                5 => move.y > 0 ? new(1, 0) : new(-1, 0),
                _ => move.x < 0 ? new(0, 1) : new(0, -1),
            };
            at = new(at.x + move.x, at.y + move.y);
            edge.Add(at);
        }
        while (at != start);
        return edge;
    }

    public static Point FindFirstOccurance(byte[,] grid, int value)
    {
        for (var y = 0; y < grid.GetLength(1); y++)
            for (var x = 0; x < grid.GetLength(0); x++)
                if (grid[x, y] == value) return new(x, y);
        return new(-1, -1);
    }
}

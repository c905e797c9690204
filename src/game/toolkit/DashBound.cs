using System.Numerics;
using System.Runtime.InteropServices;
using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>A dashed line around blocks or a rectangle, whose dashes can crawl along it.</summary>
public sealed class DashBound : Visual
{
    const float DashesPerBlock = 3, DashPart = .62f;
    readonly List<Vertex> vertices = [];
    readonly List<ushort> indices = [];
    List<LineMesh> lines = [];
    bool isCrawling;
    double crawlStart;

    public DashBound() => dash = Sprites.Find("dash");
    readonly Sprite? dash;

    /// <summary>Size of one block. Each call of `SetBlockPositions` enlarges it by `border`, so set it before.</summary>
    public float blockScale { get; set; } = 1;

    /// <summary>Radius of the corners in hundredths of a block, or of the rectangle's width after `SetRect`.</summary>
    public float round { get; set; } = 7;
    /// <summary>In hundredths of a block, like `border`.</summary>
    public float lineWidth { get; set; } = 15;
    public float border { get; set; }

    /// <param name="below">how much further down the line goes below the lowest blocks</param>
    public void SetBlockPositions(Point[] blocks, float below = 0)
    {
        var (thin, corner) = (blockScale * lineWidth / 100, blockScale * round / 100);
        blockScale += blockScale * border / 100;
        lines = VoskTool.CreateBoundMeshFromBlocks(
            blocks, blockScale, blockScale, corner, thin, DashesPerBlock / blockScale, LineOffset.Centered, LineOffset.Centered);
        if (below == 0) return;
        var lowest = blocks.Min(static b => b.Y) * blockScale;
        foreach (var line in lines)
            foreach (ref var point in line.Vertices.AsSpan())
                if (point.Y < lowest) point.Y -= below;
    }

    public void SetRect(Box rect)
    {
        var (thin, corner) = (blockScale * lineWidth / 100, rect.Width * round / 100);
        lines = [VoskTool.CreateBoundMeshFromRect(rect, thin, corner, DashesPerBlock / blockScale, LineOffset.Centered)];
    }

    public void AnimateTex()
    {
        isCrawling = true;
        crawlStart = World?.Clock.Time ?? 0;
    }

    /// <summary>Like `AnimateTex`, but the dashes stop when the outline is switched off. Completes then.</summary>
    public async Task AnimateTexAsync()
    {
        AnimateTex();
        await Wait.Until(() => !IsActive);
        isCrawling = false;
    }

    public override Box LocalBounds
    {
        get
        {
            var all = lines.SelectMany(l => l.Vertices).ToArray();
            if (all.Length == 0) return default;
            var (min, max) = (all.Aggregate(Vector2.Min), all.Aggregate(Vector2.Max));
            return new(min.X, min.Y, max.X - min.X, max.Y - min.Y);
        }
    }

    protected override void Draw(Painter painter)
    {
        if (dash == null) return;
        vertices.Clear();
        indices.Clear();
        var offset = isCrawling ? (float)((World!.Clock.Time - crawlStart) % 1) : 0;
        foreach (var line in lines)
            for (var k = 0; k < line.Segments; k++) AddDashes(line, k, offset);
        if (indices.Count > 0) painter.Mesh(dash, CollectionsMarshal.AsSpan(vertices), CollectionsMarshal.AsSpan(indices), Tint);
    }

    // Adds the dashes of one segment of the line. A dash at a corner is drawn in two parts, one on each segment.
    void AddDashes(LineMesh line, int k, float offset)
    {
        var (from, to) = (line.Texture[2 * k].X - offset, line.Texture[2 * k + 2].X - offset);
        if (to <= from) return;
        for (var d = MathF.Floor(from); d < to; d++)
        {
            var (start, end) = (Math.Max(from, d), Math.Min(to, d + DashPart));
            if (end <= start) continue;
            var first = (ushort)vertices.Count;
            foreach (var at in (ReadOnlySpan<float>)[start, end])
            {
                var part = (at - from) / (to - from);
                var across = (at - d) / DashPart;
                vertices.Add(new(Vector2.Lerp(line.Vertices[2 * k], line.Vertices[2 * k + 2], part), new(across, 0), Color.White));
                vertices.Add(new(Vector2.Lerp(line.Vertices[2 * k + 1], line.Vertices[2 * k + 3], part), new(across, 1), Color.White));
            }
            indices.AddRange([first, (ushort)(first + 1), (ushort)(first + 3), first, (ushort)(first + 3), (ushort)(first + 2)]);
        }
    }
}

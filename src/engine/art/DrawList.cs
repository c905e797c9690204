/*
 * Turns what a world shows into vertices, indices and draw calls that a renderer reads after
 * `Build`. For each visual, `Begin` sets the matrix, colour settings, clip and mask, and the
 * visual then draws itself through the `Painter` methods. These take regions from the art store
 * and write through `Quads` or `Reserve` and `Put`, which opens a new call when page or settings
 * change. At the end, `JoinCalls` merges calls without changing what is seen. The arrays are kept
 * from frame to frame and only grow, so the counts tell what is valid.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Glintmoor.Engine.Art;

/// <summary>A vertex as the GPU takes it: stage units, origin at the lower left, premultiplied colour.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct StageVertex
{
    public Vector2 Position;
    public Vector2 Texture;
    /// <summary>
    /// Premultiplied, with red in the lowest byte and alpha in the highest, as `Pack` writes it.
    /// With two floats each for position and texture, a vertex takes 20 bytes.
    /// </summary>
    public uint Color;
}

/// <summary>Triangles that can be drawn in one go.</summary>
public struct DrawCall
{
    public Page Page;
    public float Grey;
    /// <summary>In stage units; none: no clip.</summary>
    public Box? Clip;
    public Mask? Mask;
    public int FirstIndex, IndexCount;
    /// <summary>
    /// Vertices of a call end where the next call's begin. That holds only until `JoinCalls` has
    /// run: a joined call keeps the number of its first member, though its indices point to
    /// vertices of others, too.
    /// </summary>
    internal int FirstVertex;

    /// <summary>
    /// Opacity, tint and additive light are part of each vertex's colour and so don't split calls.
    /// Masks are compared by reference, which is why `Begin` keeps one object for successive
    /// visuals with the same mask.
    /// </summary>
    internal readonly bool IsFor(Page page, float grey, in Box? clip, Mask? mask) =>
        Page == page && Grey == grey && Clip == clip && ReferenceEquals(Mask, mask);
}

/// <summary>The shape of a sprite over the stage: its pixels, and where stage coordinates fall on them (0 to 1, upper left first).</summary>
public sealed record Mask(Region Region, Matrix3x2 StageToShape, bool Inverse);

/// <summary>Walks a world's visuals and turns them into triangles in the order in which they're seen. Needs no GPU.</summary>
public sealed partial class DrawList : Painter
{
    StageVertex[] vertices = new StageVertex[4096];
    int[] indices = new int[6144];
    DrawCall[] calls = new DrawCall[64];
    int vertexCount, indexCount, callCount;

    readonly Sight sight = new();
    /// <summary>
    /// Set by `Build`. Before the first one, `Letters` and the drawing methods have no store to
    /// work with.
    /// </summary>
    ArtStore art = null!;
    float pixelsPerStageUnit, between;
    long tick;

    /// <summary>
    /// From here to `masked`, the state of the visual being drawn. `Begin` sets it, and the
    /// `Painter` methods only read it.
    /// </summary>
    Matrix3x2 matrix;
    float scale, opacity, grey;
    bool additive;
    Box? clip;
    Mask? mask;
    Visual? masked;

    public ReadOnlySpan<StageVertex> Vertices => vertices.AsSpan(0, vertexCount);
    /// <summary>
    /// May be longer than the frame needs: entries from `VertexCount` on are left over or empty.
    /// `Build` can replace this array and that of the indices, so fetch both again after each one.
    /// </summary>
    public StageVertex[] VertexArray => vertices;
    public int[] IndexArray => indices;
    public int VertexCount => vertexCount;
    public int IndexCount => indexCount;
    public ReadOnlySpan<DrawCall> Calls => calls.AsSpan(0, callCount);

    /// <summary>
    /// Pixels per unit of the current visual's own coordinates. A visual at twice its size, with
    /// 1.5 pixels per stage unit, gets 3.
    /// </summary>
    public override float PixelScale => scale * pixelsPerStageUnit;
    public override float StagePixels => pixelsPerStageUnit;
    internal override Ui.GlyphStore Letters => art.Letters;

    /// <summary>
    /// Draws a world. `between` is how much of the way from the tick before to the latest one is shown.
    /// If `only` is set, draws nothing but what that camera sees.
    /// </summary>
    public void Build(World world, ArtStore store, float pixelsPerUnit, float between = 1, Camera? only = null)
    {
        art = store;
        pixelsPerStageUnit = pixelsPerUnit;
        this.between = between;
        tick = world.Clock.Ticks;
        vertexCount = indexCount = callCount = 0;
        // Forgotten with each frame, since the masking visual may have moved and its shape may lie
        // elsewhere on the pages.
        masked = null;
        mask = null;
        sight.Look(world);
        for (var i = 0; i < sight.Count; i++)
        {
            ref readonly var seen = ref sight[i];
            // At an opacity of .002 a full channel comes to .51 of 255, which is about where
            // `Pack` starts to round down to 0.
            if (seen.Scope.Opacity <= .002f || only != null && (seen.Scope.OnStage || seen.Scope.Camera != only)) continue;
            Begin(seen.Visual, seen.Scope);
            // If this throws, triangles that the visual has already added stay in this frame.
            try { seen.Visual.Draw(this); }
            catch (Exception e) { Hide(seen.Visual, e); }
        }
        JoinCalls();
    }

    // What can't be drawn would fail again in every frame.
    static void Hide(Visual visual, Exception e)
    {
        visual.IsShown = false;
        Log.Write(LogKind.Exception, $"'{visual}' can't be drawn and is hidden: {e.Message}", e);
    }

    Matrix3x2 ToStage(Visual visual, in Scope scope)
    {
        // A place on the stage is final. Others are in world units, and the camera's view has to
        // come second in the product, as vectors are multiplied from the left.
        var place = visual.Between(tick, between);
        return scope.OnStage ? place : place * scope.Camera.View;
    }

    void Begin(Visual visual, in Scope scope)
    {
        matrix = ToStage(visual, scope);
        // The root of the area's growth, so rotation and mirroring don't count. Stretching by 2
        // and 8 gives 4.
        scale = MathF.Sqrt(MathF.Abs(matrix.M11 * matrix.M22 - matrix.M12 * matrix.M21));
        opacity = scope.Opacity;
        grey = scope.Material?.Grey ?? 0;
        additive = scope.Material?.Additive ?? false;
        clip = scope.Clip;
        // Works out the mask only when the masking visual changes.
        if (scope.Masked != masked) mask = (masked = scope.Masked) == null ? null : MaskOf(masked, scope);
    }

    Mask? MaskOf(Visual visual, in Scope scope)
    {
        var cutout = visual.Cutout!;
        var region = art.Get(cutout.Shape!, pixelsPerStageUnit);
        // Takes (0, 0) to the box's upper left and (1, 1) to its lower right; the minus turns the
        // shape's downward axis upward. The renderer needs the opposite way, hence the inverse. A
        // box without width or height has none, and the result is null.
        var shapeToStage = new Matrix3x2(cutout.Box.Width, 0, 0, -cutout.Box.Height, cutout.Box.X, cutout.Box.Top) * ToStage(visual, scope);
        return Matrix3x2.Invert(shapeToStage, out var inverse) ? new Mask(region, inverse, cutout.Inverse) : null;
    }

    // The white spot of the page that was drawn from last, so that shapes among its pictures need no call of their own.
    Region White => callCount > 0 ? calls[callCount - 1].Page.White : art.White;

    // ---- Painter ----

    public override void Fill(Box where, Color color) => Region(White, where, color);

    public override void Region(in Region region, Box where, Color tint) => Region(region, Corners.Of(where), tint, tint);

    public override void Region(in Region region, in Corners corners, Color top, Color bottom)
    {
        var unit = region.Page.Unit;
        float left = region.X * unit.X, right = (region.X + region.Width) * unit.X;
        // Rows of a page count downward while the stage's Y points up, so the upper edge has the
        // smaller coordinate.
        float upper = region.Y * unit.Y, lower = (region.Y + region.Height) * unit.Y;
        var at = Quads(region.Page, 1);
        var above = Pack(top);
        var below = top == bottom ? above : Pack(bottom);
        Put(at, corners.BottomLeft, left, lower, below);
        Put(at + 1, corners.TopLeft, left, upper, above);
        Put(at + 2, corners.TopRight, right, upper, above);
        Put(at + 3, corners.BottomRight, right, lower, below);
    }

    public override void Sprite(Sprite sprite, Box where, Color tint, float borderScale = 1)
    {
        if (sprite.Border == default || where.Size == sprite.Size * borderScale)
        {
            // The larger of both ratios, so that a stretched sprite has enough pixels in either
            // direction. One of 100 by 50 units in a box of 200 by 50 has ratios 2 and 1; with
            // scale 1 and 2 pixels per stage unit that makes 4.
            var density = sprite.Size.X <= 0
                ? 1
                : MathF.Max(where.Width / sprite.Size.X, where.Height / MathF.Max(1, sprite.Size.Y)) * scale * pixelsPerStageUnit;
            Region(art.Get(sprite, density), where, tint);
            return;
        }
        Slices(art.Get(sprite, scale * borderScale * pixelsPerStageUnit), sprite, where, tint, borderScale);
    }

    public override void Sprite(Sprite sprite, in Corners corners, Color tint)
    {
        // Only the lower edge decides which size of the art is used.
        var width = Vector2.Distance(corners.BottomLeft, corners.BottomRight);
        Region(art.Get(sprite, width / Math.Max(1, sprite.Size.X) * scale * pixelsPerStageUnit), corners, tint, tint);
    }

    void Slices(in Region region, Sprite sprite, Box where, Color tint, float borderScale)
    {
        var border = sprite.Border * borderScale;
        var across = where.Width / Math.Max(.001f, border.X + border.Z);
        var down = where.Height / Math.Max(.001f, border.Y + border.W);
        // Shrinks all borders alike if opposite ones don't fit. With 10 on either side and a width
        // of 10, `across` is .5: both become 5, and the empty middle column is skipped below.
        border *= Math.Min(1, Math.Min(across, down));
        Span<float> x = [where.X, where.X + border.X, where.Right - border.Z, where.Right];
        // From top to bottom, like `v`, so that row 0 is the upper one in both.
        Span<float> y = [where.Top, where.Top - border.Y, where.Y + border.W, where.Y];
        var unit = region.Page.Unit;
        // Pixels of the region per sprite unit, as the art may be larger or smaller than authored.
        // The texture is cut at the sprite's own border, even where `border` was shrunk.
        float px = region.Width / sprite.Size.X, py = region.Height / sprite.Size.Y;
        Span<float> u =
        [
            region.X * unit.X,
            (region.X + sprite.Border.X * px) * unit.X,
            (region.X + region.Width - sprite.Border.Z * px) * unit.X,
            (region.X + region.Width) * unit.X,
        ];
        Span<float> v =
        [
            region.Y * unit.Y,
            (region.Y + sprite.Border.Y * py) * unit.Y,
            (region.Y + region.Height - sprite.Border.W * py) * unit.Y,
            (region.Y + region.Height) * unit.Y,
        ];
        var color = Pack(tint);
        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 3; column++)
            {
                if (x[column + 1] - x[column] < .001f || y[row] - y[row + 1] < .001f) continue;
                var at = Quads(region.Page, 1);
                Put(at, new(x[column], y[row + 1]), u[column], v[row + 1], color);
                Put(at + 1, new(x[column], y[row]), u[column], v[row], color);
                Put(at + 2, new(x[column + 1], y[row]), u[column + 1], v[row], color);
                Put(at + 3, new(x[column + 1], y[row + 1]), u[column + 1], v[row + 1], color);
            }
    }

    public override void SpritePart(Sprite sprite, Box where, Box part, Color tint)
    {
        // Measured by the whole sprite's box, so the size of the art doesn't depend on how much of
        // it is shown.
        var region = art.Get(sprite, where.Width / Math.Max(1, sprite.Size.X) * scale * pixelsPerStageUnit);
        var unit = region.Page.Unit;
        var box = new Box(
            where.X + where.Width * part.X,
            where.Y + where.Height * part.Y,
            where.Width * part.Width,
            where.Height * part.Height);
        float left = (region.X + region.Width * part.X) * unit.X, right = (region.X + region.Width * part.Right) * unit.X;
        // `part` counts from the bottom and the page from the top, hence the subtraction. For the
        // upper half, with Y .5 and Top 1, the rows run from 0 to half the region's height.
        float top = (region.Y + region.Height * (1 - part.Top)) * unit.Y, bottom = (region.Y + region.Height * (1 - part.Y)) * unit.Y;
        var at = Quads(region.Page, 1);
        var color = Pack(tint);
        Put(at, box.Min, left, bottom, color);
        Put(at + 1, new(box.X, box.Top), left, top, color);
        Put(at + 2, box.Max, right, top, color);
        Put(at + 3, new(box.Right, box.Y), right, bottom, color);
    }

    public override void Mesh(Sprite? sprite, ReadOnlySpan<Vertex> shape, ReadOnlySpan<ushort> triangles, Color tint)
    {
        var region = sprite == null ? White : art.Get(sprite, scale * pixelsPerStageUnit);
        var unit = region.Page.Unit;
        var first = vertexCount;
        Reserve(region.Page, shape.Length, triangles.Length);
        // Texture coordinates from 0 to 1 run from the centre of the first pixel to that of the
        // last, .5 to 31.5 in a region 32 wide, and so stay off the neighbours on the page.
        foreach (var vertex in shape)
            Put(vertexCount++, vertex.Position, (region.X + .5f + (region.Width - 1) * vertex.Texture.X) * unit.X,
                (region.Y + .5f + (region.Height - 1) * vertex.Texture.Y) * unit.Y, Pack((Color)((Vector4)vertex.Color * (Vector4)tint)));
        // The shape's indices start at 0, but those of the list count through all its vertices.
        foreach (var index in triangles) indices[indexCount++] = first + index;
        calls[callCount - 1].IndexCount += triangles.Length;
    }

    /// <summary>
    /// Adds the indices of quads and returns the first one's vertex. The caller must then `Put` all
    /// four corners of each, in the order lower left, upper left, upper right, lower right, because
    /// the array still holds old vertices there.
    /// </summary>
    int Quads(Page page, int count)
    {
        Reserve(page, count * 4, count * 6);
        var first = vertexCount;
        for (var i = 0; i < count; i++)
        {
            var v = vertexCount;
            var to = indices.AsSpan(indexCount, 6);
            (to[0], to[1], to[2], to[3], to[4], to[5]) = (v, v + 1, v + 2, v, v + 2, v + 3);
            vertexCount += 4;
            indexCount += 6;
        }
        calls[callCount - 1].IndexCount += count * 6;
        return first;
    }

    /// <summary>
    /// Makes room and sees to it that the last call fits the current page and settings. The counts
    /// of vertices and indices, and the call's `IndexCount`, are left for the caller to raise.
    /// </summary>
    void Reserve(Page page, int moreVertices, int moreIndices)
    {
        if (vertexCount + moreVertices > vertices.Length)
            Array.Resize(ref vertices, Math.Max(vertices.Length * 2, vertexCount + moreVertices));
        if (indexCount + moreIndices > indices.Length) Array.Resize(ref indices, Math.Max(indices.Length * 2, indexCount + moreIndices));
        if (callCount > 0 && calls[callCount - 1].IsFor(page, grey, clip, mask)) return;
        if (callCount == calls.Length) Array.Resize(ref calls, callCount * 2);
        calls[callCount++] = new DrawCall
        {
            Page = page, Grey = grey, Clip = clip, Mask = mask,
            FirstIndex = indexCount, FirstVertex = vertexCount,
        };
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    void Put(int at, Vector2 local, float u, float v, uint color)
    {
        ref var vertex = ref vertices[at];
        vertex.Position = Vector2.Transform(local, matrix);
        vertex.Texture = new(u, v);
        vertex.Color = color;
    }

    // Premultiplied; without its alpha a colour only adds light.
    uint Pack(Color tint)
    {
        // White with half alpha gives 128 in each channel, or 0 for alpha if additive. Adding .5
        // rounds, and as 255.5 is cut to 255, no channel spills into the next.
        var alpha = Math.Clamp(tint.A * opacity, 0, 1);
        var rgb = Vector3.Clamp(new Vector3(tint.R, tint.G, tint.B), Vector3.Zero, Vector3.One) * alpha * 255 + new Vector3(.5f);
        var a = additive ? 0 : (uint)(alpha * 255 + .5f);
        return (uint)rgb.X | (uint)rgb.Y << 8 | (uint)rgb.Z << 16 | a << 24;
    }
}

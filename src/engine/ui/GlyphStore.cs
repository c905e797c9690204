using SkiaSharp;

namespace Glintmoor.Engine.Ui;

/// <summary>Letters as white shapes, made once for each size in pixels, with and without an outline.</summary>
sealed class GlyphStore
{
    readonly Dictionary<Key, Shape> shapes = [];
    readonly PagePacker packer = new(2048, 2048);

    public IReadOnlyList<Page> Pages => packer.Pages;

    readonly record struct Key(int Face, ushort Glyph, int Size, int Outline);

    /// <summary>A letter's pixels, and their left and lower edge, counted in pixels from where the letter begins on the baseline.</summary>
    public readonly record struct Shape(Region Region, float Left, float Bottom, bool IsEmpty);

    /// <summary>The outline's width is counted outside the letter, in pixels; 0 gives the letter itself.</summary>
    public Shape Get(Face face, ushort glyph, int size, float outline)
    {
        var key = new Key(face.Number, glyph, size, (int)MathF.Round(outline * 8));
        if (shapes.TryGetValue(key, out var known)) return known;
        return shapes[key] = Make(face, glyph, size, outline);
    }

    Shape Make(Face face, ushort glyph, int size, float outline)
    {
        using var font = face.At(size);
        using var path = font.GetGlyphPath(glyph);
        if (path == null || path.IsEmpty) return new Shape(default, 0, 0, true);
        var box = path.Bounds;
        var margin = MathF.Ceiling(outline) + 1;
        float left = MathF.Floor(box.Left) - margin, top = MathF.Floor(box.Top) - margin;
        var width = (int)(MathF.Ceiling(box.Right) + margin - left);
        var height = (int)(MathF.Ceiling(box.Bottom) + margin - top);
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        if (outline > 0) (paint.Style, paint.StrokeWidth, paint.StrokeJoin) = (SKPaintStyle.StrokeAndFill, outline * 2, SKStrokeJoin.Round);
        canvas.Clear(SKColors.Transparent);
        canvas.Translate(-left, -top);
        canvas.DrawPath(path, paint);
        canvas.Flush();
        return new Shape(packer.Add(width, height, bitmap.GetPixelSpan()), left, -(top + height), false);
    }
}

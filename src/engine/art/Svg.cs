/*
 * Draws an SVG at whatever pixel size the caller asks for, or paints a checkerboard in its place;
 * both give four bytes a pixel, row by row, in the order red, green, blue, alpha.
 */
using SkiaSharp;
using Svg.Skia;

namespace Glintmoor.Engine.Art;

/// <summary>Turns the text of an SVG file into pixels.</summary>
static class Svg
{
    public static Bitmap Rasterise(byte[] file, int width, int height)
    {
        using var svg = new SKSvg();
        var picture = svg.Load(new MemoryStream(file)) ?? throw new InvalidDataException("it isn't a readable SVG.");
        var box = picture.CullRect;
        if (box.Width <= 0 || box.Height <= 0) throw new InvalidDataException("it has no size.");
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        // The later call acts on points first: the box's corner moves to 0,0, then the box is
        // stretched to the full bitmap, without keeping its proportions. With a box at 10,20 of 50
        // x 100 and a bitmap of 100 x 100, the point 35,70 becomes 25,50, then 50,50.
        canvas.Scale(width / box.Width, height / box.Height);
        canvas.Translate(-box.Left, -box.Top);
        canvas.DrawPicture(picture);
        canvas.Flush();
        return new Bitmap(width, height, bitmap.GetPixelSpan().ToArray());
    }

    /// <summary>What stands for art that can't be read: seen at once, never mistaken for the real thing.</summary>
    public static Bitmap Placeholder(int width, int height)
    {
        var pixels = new byte[width * height * 4];
        for (var y = 0; y < height; y++)
            for (var x = 0; x < width; x++)
            {
                var at = (y * width + x) * 4;
                // Squares of 8 pixels: at 8,0 the sum is 1, so dark; at 8,8 it's 2, so light.
                var light = (x / 8 + y / 8) % 2 == 0;
                (pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]) = light
                    ? ((byte)255, (byte)0, (byte)200, (byte)255)
                    : ((byte)40, (byte)0, (byte)60, (byte)255);
            }
        return new Bitmap(width, height, pixels);
    }
}

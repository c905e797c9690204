/*
 * Draws a bitmap as a grid of filled boxes around its own origin, with the first row of pixels at
 * the top, and tells which pixel lies at a given place.
 */
using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>Shows a bitmap whose pixels can change, each as a box of `size` units.</summary>
sealed class PixelPicture(Bitmap bitmap, float size) : Visual
{
    public Bitmap Bitmap { get; set; } = bitmap;

    public override Box LocalBounds => Box.Around(default, new Vector2(Bitmap.Width, Bitmap.Height) * size);

    /// <summary>
    /// Places outside the picture give cells outside the bitmap, so callers have to check the
    /// range. Floor makes half a cell left of the edge -1, where a plain cast would give 0.
    /// </summary>
    public (int X, int Y) CellAt(Vector2 place) =>
        ((int)MathF.Floor((place.X - LocalBounds.X) / size), (int)MathF.Floor((LocalBounds.Top - place.Y) / size));

    protected override void Draw(Painter painter)
    {
        var (box, pixels) = (LocalBounds, Bitmap.Pixels);
        for (var i = 0; i < Bitmap.Width * Bitmap.Height; i++)
        {
            var alpha = pixels[i * 4 + 3] / 255f;
            if (alpha == 0) continue;
            // Colours are stored multiplied by alpha, and this undoes it: 64 with alpha 128 gives
            // .5. Alpha 0 was skipped above, so there's no division by zero.
            float Part(int channel) => pixels[i * 4 + channel] / 255f / alpha;
            painter.Fill(
                new(box.X + i % Bitmap.Width * size, box.Top - (i / Bitmap.Width + 1) * size, size, size),
                new(Part(0), Part(1), Part(2), alpha));
        }
    }
}

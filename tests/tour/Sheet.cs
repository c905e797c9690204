using Glintmoor.Engine;

namespace Glintmoor.Tour;

/// Pictures of one size side by side, row after row.
sealed class Sheet(int width, int height, int count, int across)
{
    int next;

    public Bitmap Picture { get; } = new(Math.Min(count, across) * width, (count + across - 1) / across * height, new byte[Math.Min(count, across) * width * ((count + across - 1) / across) * height * 4]);

    /// Adds the part of a picture that begins so many pixels below its upper edge.
    public void Add(Bitmap picture, int top = 0)
    {
        var (x, y) = (next % across * width, next / across * height);
        next++;
        for (var row = 0; row < height; row++)
            picture.Pixels.AsSpan((top + row) * picture.Width * 4, width * 4).CopyTo(Picture.Pixels.AsSpan(((y + row) * Picture.Width + x) * 4));
    }
}

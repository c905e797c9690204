using Glintmoor.Engine;

namespace Glintmoor.Tour;

/// <summary>Pictures of one size side by side, row after row.</summary>
sealed class Sheet(int width, int height, int count, int across)
{
    readonly List<Bitmap> pictures = [];

    public Bitmap Picture
    {
        get
        {
            var (columns, rows) = (Math.Min(count, across), (count + across - 1) / across);
            var sheet = new Bitmap(columns * width, rows * height, new byte[columns * width * rows * height * 4]);
            VoskTool.MergeTexture2D(sheet, pictures, columns, rows);
            return sheet;
        }
    }

    /// <summary>Adds the part of a picture that begins so many pixels below its upper edge.</summary>
    public void Add(Bitmap picture, int top = 0) =>
        pictures.Add(new(width, height, picture.Pixels[(top * picture.Width * 4)..((top + height) * picture.Width * 4)]));
}

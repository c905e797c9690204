using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>Makes and changes pictures pixel by pixel, and reads grids of numbers.</summary>
public static partial class VoskTool
{
    static Span<uint> PixelsOf(Bitmap texture) => MemoryMarshal.Cast<byte, uint>(texture.Pixels.AsSpan());

    public static Bitmap CreateDummyTexture(int width, int height, Color color)
    {
        var texture = new Bitmap(width, height, new byte[width * height * 4]);
        byte Part(float channel) => (byte)MathF.Round(Math.Clamp(channel * color.A, 0, 1) * 255);
        PixelsOf(texture).Fill(Part(color.R) | (uint)Part(color.G) << 8 | (uint)Part(color.B) << 16 | (uint)Part(1) << 24);
        return texture;
    }

    public static Vector2 GetScreenPixelSize() => Phone.Current.ScreenSize;

    /// <summary>Lays pictures side by side, row after row from the top, each as large as its tile.</summary>
    public static void MergeTexture2D(Bitmap target, IReadOnlyList<Bitmap> textures, int columns, int rows)
    {
        var (width, height) = (target.Width / columns, target.Height / rows);
        var to = PixelsOf(target);
        for (var i = 0; i < textures.Count && i < columns * rows; i++)
        {
            var picture = textures[i];
            var from = PixelsOf(picture);
            for (var y = 0; y < height; y++)
            {
                var source = from.Slice(y * picture.Height / height * picture.Width, picture.Width);
                var row = to.Slice((i / columns * height + y) * target.Width + i % columns * width, width);
                if (picture.Width == width) source.CopyTo(row);
                else for (var x = 0; x < width; x++) row[x] = source[x * picture.Width / width];
            }
        }
    }

    /// <summary>Every pixel keeps its colour and covers what lies behind.</summary>
    public static void ConvertToNonTransparent(Bitmap texture)
    {
        var pixels = texture.Pixels;
        for (var i = 0; i < pixels.Length; i += 4)
        {
            var alpha = pixels[i + 3];
            for (var channel = i; channel < i + 3 && alpha > 0; channel++)
                pixels[channel] = (byte)Math.Min(255, pixels[channel] * 255 / alpha);
            pixels[i + 3] = 255;
        }
    }

    /// <summary>Reads a colour from 0xAARRGGBB.</summary>
    public static Color UIntToColor(uint word) =>
        new((word >> 16 & 255) / 255f, (word >> 8 & 255) / 255f, (word & 255) / 255f, (word >> 24) / 255f);

    public static uint ColorToUInt(Color color)
    {
        static uint Part(float channel) => (uint)MathF.Round(Math.Clamp(channel, 0, 1) * 255);
        return Part(color.A) << 24 | Part(color.R) << 16 | Part(color.G) << 8 | Part(color.B);
    }

    // ---- Grids ----

    /// <summary>The values to the left and above. Zeros are left out.</summary>
    public static HashSet<byte> Get3Neighbors(byte[,] grid, Point at) => Values(grid, at, (-1, 0), (0, 1));

    /// <summary>The values to the left, above, and at the two upper corners. Zeros are left out.</summary>
    public static HashSet<byte> Get5Neighbors(byte[,] grid, Point at) => Values(grid, at, (-1, 0), (-1, 1), (0, 1), (1, 1));

    static HashSet<byte> Values(byte[,] grid, Point at, params ReadOnlySpan<(int X, int Y)> steps)
    {
        var found = new HashSet<byte>();
        foreach (var (x, y) in steps)
            if (Grid(grid, new(at.x + x, at.y + y)) is > 0 and var value) found.Add(value);
        return found;
    }

    /// <summary>Writes a grid to the log, its highest row first.</summary>
    public static void Print(byte[,] grid)
    {
        var text = new StringBuilder();
        for (var y = grid.GetLength(1) - 1; y >= 0; y--)
        {
            for (var x = 0; x < grid.GetLength(0); x++) text.Append(grid[x, y]);
            text.Append('\n');
        }
        Log.Info(text.ToString());
    }
}

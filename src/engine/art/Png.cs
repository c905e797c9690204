/*
 * Writes a bitmap's pixels to a PNG file through Skia, which reads the pinned array in place.
 */
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Glintmoor.Engine.Art;

public static class Png
{
    /// <summary>Saves opaque pixels, making the folder if need be. Quick to write rather than small.</summary>
    public static void Save(Bitmap bitmap, string file)
    {
        // `GetFullPath` gives a bare name such as "a.png" a folder; without it the folder would be
        // "", which `CreateDirectory` rejects.
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        var pin = GCHandle.Alloc(bitmap.Pixels, GCHandleType.Pinned);
        try
        {
            using var picture = new SKBitmap();
            var info = new SKImageInfo(bitmap.Width, bitmap.Height, SKColorType.Rgba8888, SKAlphaType.Opaque);
            // Skia only gets an address here, so the pin has to outlast `picture`, which is
            // disposed before `finally` runs.
            picture.InstallPixels(info, pin.AddrOfPinnedObject());
            using var pixels = picture.PeekPixels();
            using var output = File.Create(file);
            pixels.Encode(output, new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 1));
        }
        finally { pin.Free(); }
    }
}

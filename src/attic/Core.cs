/*
 * Passes each call on to `Toolkit.VoskTool` and keeps no state, so a change in behaviour belongs
 * there.
 */
using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>Older names for the methods of `Toolkit.VoskTool`.</summary>
public static class Core
{
    public static class VoskTool
    {
        /// <summary>
        /// The prefix `Toolkit.` is needed: within this class, `VoskTool` alone would mean the
        /// class itself.
        /// </summary>
        public static Bitmap CreateDummyTexture(int width, int height, Color color) =>
            Toolkit.VoskTool.CreateDummyTexture(width, height, color);
        public static Vector2 GetScreenPixelSize() => Toolkit.VoskTool.GetScreenPixelSize();
        /// <summary>
        /// The target's name differs here, and the sequence is gathered into a collection before
        /// the call.
        /// </summary>
        public static void MergeTextures(Bitmap target, IEnumerable<Bitmap> textures, int xCount, int yCount) =>
            Toolkit.VoskTool.MergeTexture2D(target, [.. textures], xCount, yCount);
        public static void ConvertToNonTransparent(Bitmap texture) => Toolkit.VoskTool.ConvertToNonTransparent(texture);
        public static Color UIntToColor(uint word) => Toolkit.VoskTool.UIntToColor(word);
        public static uint ColorToUInt(Color color) => Toolkit.VoskTool.ColorToUInt(color);
    }
}

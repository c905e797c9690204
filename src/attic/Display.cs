/*
 * Builds its conversions on two measures: the screen's DPI gives pixels per millimetre, and the
 * camera's height gives world units per pixel. Lengths in millimetres reach world units through
 * both.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Converts between pixels, millimetres and world units on the player's screen.</summary>
public static class Display
{
    public static class VoskTool
    {
        const float MillimetersPerInch = 25.4f;

        public static float GetScreenDPI()
        {
            const float usual = 160;
            // A density of zero or less counts as unknown and falls through to the usual one.
            if (NativeInterface.ScreenDPI is > 0 and var dpi) return dpi;
            Log.Info("This device is not supported. Default DPI Return.");
            return usual;
        }

        /// <summary>Returns -1 without a camera, like the next two methods.</summary>
        public static float ConvertPixelToMillimeter(Camera? camera, float pixel) => IsUsable(camera) ? pixel / PixelsPerMillimeter : -1;
        public static float ConvertMillimeterToWorldLength(Camera? camera, float millimeter) =>
            IsUsable(camera) ? ConvertPixelToWorldLength(camera, 1) * PixelsPerMillimeter * millimeter : -1;
        /// <summary>
        /// The camera's full height spans the screen's height: with a `HalfHeight` of 5 and 2000
        /// pixels, 100 pixels are 0.5 units.
        /// </summary>
        public static float ConvertPixelToWorldLength(Camera? camera, float pixel) =>
            IsUsable(camera) ? 2 * camera!.HalfHeight / Phone.Current.ScreenSize.Y * pixel : -1;

        /// <summary>Pixels of the screen for each unit of the canvas.</summary>
        public static float GetRateUiCanvasPixel(Canvas? scaler)
        {
            Debugger.Assert(scaler != null, "Canvas is null");
            var screen = Phone.Current.ScreenSize;
            // The longer side decides, height in portrait and width in landscape. The canvas
            // itself is only checked for null and doesn't affect the result.
            return screen.Y >= screen.X ? screen.Y / Camera.Stage.Y : screen.X / Camera.Stage.X;
        }

        static float PixelsPerMillimeter => GetScreenDPI() / MillimetersPerInch;

        static bool IsUsable(Camera? camera)
        {
            Debugger.Assert(camera.Exists(), "Camera is null");
            return camera.Exists();
        }
    }
}

using System.Numerics;
using Glintmoor.Engine;
using XRectangle = Microsoft.Xna.Framework.Rectangle;

namespace Glintmoor.Window;

/// <summary>Where the stage of 640 by 1136 units stands in so many pixels: as large as it fits, in the middle.</summary>
readonly record struct StageFit(int Width, int Height)
{
    public float Scale => Math.Min(Width / Camera.Stage.X, Height / Camera.Stage.Y);

    /// <summary>Size of what the window shows, in stage units. In a window of extreme shape the rest stays dark.</summary>
    public Vector2 Size => Vector2.Min(new Vector2(Width, Height) / Scale, new(Screen.Widest, Screen.Highest));

    /// <summary>The part of the window that isn't left dark, in pixels.</summary>
    public XRectangle Seen
    {
        get
        {
            var seen = Size * Scale;
            // Rounded up: one pixel less is better than a pixel that no picture fills.
            static int Beyond(float all, float seen) => (int)MathF.Ceiling((all - seen) / 2 - .01f);
            var (left, top) = (Beyond(Width, seen.X), Beyond(Height, seen.Y));
            return new(left, top, Width - 2 * left, Height - 2 * top);
        }
    }

    public float Left => (Width - Camera.Stage.X * Scale) / 2;
    public float Bottom => (Height - Camera.Stage.Y * Scale) / 2;

    /// <summary>From window pixels, counted from the upper left, to the stage.</summary>
    public Vector2 ToStage(float x, float y) => new((x - Left) / Scale, (Height - y - Bottom) / Scale);

    /// <summary>From the stage to window pixels, counted from the upper left.</summary>
    public Vector2 ToWindow(Vector2 stage) => new(Left + stage.X * Scale, Height - Bottom - stage.Y * Scale);

    public XRectangle ToPixels(Box box)
    {
        var seen = Seen;
        var left = Math.Clamp((int)MathF.Round(Left + box.X * Scale), seen.Left, seen.Right);
        var right = Math.Clamp((int)MathF.Round(Left + box.Right * Scale), left, seen.Right);
        var top = Math.Clamp((int)MathF.Round(Height - Bottom - box.Top * Scale), seen.Top, seen.Bottom);
        var bottom = Math.Clamp((int)MathF.Round(Height - Bottom - box.Y * Scale), top, seen.Bottom);
        return new(left, top, right - left, bottom - top);
    }
}

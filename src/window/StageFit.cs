using System.Numerics;
using Glintmoor.Engine;
using XRectangle = Microsoft.Xna.Framework.Rectangle;

namespace Glintmoor.Window;

/// Where the stage of 640 by 1136 units stands in so many pixels: as large as it fits, in the middle.
readonly record struct StageFit(int Width, int Height)
{
    public float Scale => Math.Min(Width / Camera.Stage.X, Height / Camera.Stage.Y);

    /// The whole window in stage units.
    public Vector2 Size => new Vector2(Width, Height) / Scale;
    public float Left => (Width - Camera.Stage.X * Scale) / 2;
    public float Bottom => (Height - Camera.Stage.Y * Scale) / 2;

    /// From window pixels, counted from the upper left, to the stage.
    public Vector2 ToStage(float x, float y) => new((x - Left) / Scale, (Height - y - Bottom) / Scale);

    /// The way back.
    public Vector2 ToWindow(Vector2 stage) => new(Left + stage.X * Scale, Height - Bottom - stage.Y * Scale);

    public XRectangle ToPixels(Box box)
    {
        var left = Math.Clamp((int)MathF.Round(Left + box.X * Scale), 0, Width);
        var right = Math.Clamp((int)MathF.Round(Left + box.Right * Scale), left, Width);
        var top = Math.Clamp((int)MathF.Round(Height - Bottom - box.Top * Scale), 0, Height);
        var bottom = Math.Clamp((int)MathF.Round(Height - Bottom - box.Y * Scale), top, Height);
        return new(left, top, right - left, bottom - top);
    }
}

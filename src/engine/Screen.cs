using System.Numerics;

namespace Glintmoor.Engine;

/// What the window shows, in stage units: the stage, and in a window of another shape more beside or above it.
public sealed class Screen
{
    public static Screen Current => World.Current.Get<Screen>();

    /// What fills the window is so wide, which is enough for one six times as wide as high.
    /// `Beside` is what lies on either side of the stage.
    public const float Widest = 6800, Beside = (Widest - 640) / 2;

    /// And so high: five times as high as wide. `Above` is what lies above the stage, and below it.
    public const float Highest = 3400, Above = (Highest - 1136) / 2;

    /// Set by the window.
    public Vector2 Size { get; set; } = Camera.Stage;
}

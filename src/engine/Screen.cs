using System.Numerics;

namespace Glintmoor.Engine;

/// What the window shows, in stage units: the stage, and in a window of another shape more beside or above it.
public sealed class Screen
{
    public static Screen Current => World.Current.Get<Screen>();

    /// What fills the window is so wide, which is enough for one of 32:9 with bars of the system above and below.
    /// `Beside` is what lies on either side of the stage.
    public const float Widest = 5200, Beside = (Widest - 640) / 2;

    /// And so high.
    public const float Highest = 2000;

    /// Set by the window.
    public Vector2 Size { get; set; } = Camera.Stage;
}

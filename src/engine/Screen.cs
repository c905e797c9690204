using System.Numerics;

namespace Glintmoor.Engine;

/// What the window shows, in stage units: the stage, and in a window of another shape more beside or above it.
public sealed class Screen
{
    public static Screen Current => World.Current.Get<Screen>();

    /// Set by the window.
    public Vector2 Size { get; set; } = Camera.Stage;
}

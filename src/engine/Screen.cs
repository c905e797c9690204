using System.Numerics;

namespace Glintmoor.Engine;

/// <summary>What the window shows, in stage units: the stage, and in a window of another shape more beside or above it.</summary>
public sealed class Screen
{
    public static Screen Current => World.Current.Get<Screen>();

    /// <summary>
    /// Width of full-screen pictures in stage units: enough for a window six times as wide as high.
    /// `Beside` is the part of it on either side of the stage.
    /// </summary>
    public const float Widest = 6800, Beside = (Widest - 640) / 2;

    /// <summary>
    /// Height of full-screen pictures in stage units: enough for a window five times as high as wide.
    /// `Above` is the part of it above the stage, and below.
    /// </summary>
    public const float Highest = 3400, Above = (Highest - 1136) / 2;

    /// <summary>Set by the window.</summary>
    public Vector2 Size { get; set; } = Camera.Stage;
}

using System.Numerics;

namespace Glintmoor.Engine;

/// <summary>Looks straight at the world. Its screen is the stage: 640 by 1136 units, origin at the bottom left.</summary>
public sealed class Camera : SceneObject
{
    public static readonly Vector2 Stage = new(640, 1136);

    /// <summary>Half the height that the camera sees, in world units.</summary>
    public float HalfHeight { get; set; } = 5;

    /// <summary>Moves only the picture, to shake it. `ToScreen` and `ToWorldPoint` ignore the shift, so clicks still hit what they aim at.</summary>
    public Vector2 Shift { get; set; }

    /// <summary>Higher depths are drawn later, on top.</summary>
    public float Depth { get; set; }

    public float Aspect => Stage.X / Stage.Y;

    /// <summary>Stage units that one world unit takes.</summary>
    public float PixelsPerUnit => Stage.Y / (2 * HalfHeight);

    public Vector2 ToScreen(Vector2 world) => (world - WorldPosition) * PixelsPerUnit + Stage / 2;
    public Vector2 ToWorldPoint(Vector2 screen) => (screen - Stage / 2) / PixelsPerUnit + WorldPosition;
    public Vector2 ToViewport(Vector2 world) => ToScreen(world) / Stage;
    public Vector2 FromViewport(Vector2 viewport) => ToWorldPoint(viewport * Stage);

    /// <summary>From world to stage coordinates.</summary>
    public Matrix3x2 View =>
        Matrix3x2.CreateTranslation(-WorldPosition - Shift)
        * Matrix3x2.CreateScale(PixelsPerUnit)
        * Matrix3x2.CreateTranslation(Stage / 2);
}

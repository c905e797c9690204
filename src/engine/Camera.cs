using System.Numerics;

namespace Glintmoor.Engine;

/// Looks straight at the world. Its screen is the stage: 640 by 1136 units, origin at the bottom left.
public sealed class Camera : SceneObject
{
    public static readonly Vector2 Stage = new(640, 1136);

    /// Half the height that the camera sees, in world units.
    public float HalfHeight { get; set; } = 5;

    /// Moves only the picture, to shake it. `ToScreen` and `ToWorldPoint` ignore the shift, so clicks still hit what they aim at.
    public Vector2 Shift { get; set; }

    /// Higher depths are drawn later, on top.
    public float Depth { get; set; }

    public float Aspect => Stage.X / Stage.Y;

    /// Stage units that one world unit takes.
    public float PixelsPerUnit => Stage.Y / (2 * HalfHeight);

    public Vector2 ToScreen(Vector2 world) => (world - WorldPosition) * PixelsPerUnit + Stage / 2;
    public Vector2 ToWorldPoint(Vector2 screen) => (screen - Stage / 2) / PixelsPerUnit + WorldPosition;
    public Vector2 ToViewport(Vector2 world) => ToScreen(world) / Stage;
    public Vector2 FromViewport(Vector2 viewport) => ToWorldPoint(viewport * Stage);

    /// From world to stage coordinates.
    public Matrix3x2 View =>
        Matrix3x2.CreateTranslation(-WorldPosition - Shift)
        * Matrix3x2.CreateScale(PixelsPerUnit)
        * Matrix3x2.CreateTranslation(Stage / 2);
}

using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Gallery;

/// What every screen of the theatre has: a camera that decides how high it lies, and a curtain that takes the touches.
static class Member
{
    /// Sees the stage in its own units.
    public static Camera Seen(float depth) =>
        new() { Name = "cam", HalfHeight = Camera.Stage.Y / 2, Position = Camera.Stage / 2, Depth = depth };

    public static SceneObject Make(string name, float depth, Component handler, params SceneObject[] content)
    {
        var cam = Seen(depth);
        return new Canvas
        {
            Name = name, Camera = cam,
            Children = [cam, .. content, new Element { Name = "curtain", TakesTouch = true, Active = false }.With(new Collider())],
        }.With(handler);
    }
}

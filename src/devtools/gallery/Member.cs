using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>Builds the gallery's screens. Each has a camera, whose depth decides what lies on top, and a curtain that catches touches.</summary>
static class Member
{
    /// <summary>Makes a camera that sees the whole stage, in stage units.</summary>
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

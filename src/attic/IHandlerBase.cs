using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// Shows its data anew when it's told to.
public interface IHandlerBase
{
    void DoDataExchange();
}

public static class SceneObjectExtension
{
    public static IHandlerBase? GetHandler(this SceneObject obj) => obj.Components.OfType<IHandlerBase>().FirstOrDefault();

    /// The camera of the screen in which an object stands.
    public static Camera? FindCameraForObject(this SceneObject obj)
    {
        for (SceneObject? at = obj; at != null; at = at.Parent)
            if (at.GetHandler() != null && at.GetInChildren<Camera>() is { } camera) return camera;
        return null;
    }
}

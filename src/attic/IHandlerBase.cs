using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>A component that shows its data again when `DoDataExchange` is called.</summary>
public interface IHandlerBase
{
    void DoDataExchange();
}

public static class SceneObjectExtension
{
    public static IHandlerBase? GetHandler(this SceneObject obj) => obj.Components.OfType<IHandlerBase>().FirstOrDefault();

    /// <summary>The camera of the screen that an object belongs to, or null.</summary>
    public static Camera? FindCameraForObject(this SceneObject obj)
    {
        for (SceneObject? at = obj; at != null; at = at.Parent)
            if (at.GetHandler() != null && at.GetInChildren<Camera>() is { } camera) return camera;
        return null;
    }
}

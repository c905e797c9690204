using Glintmoor.Engine;

namespace Glintmoor.Game.Teams.Service.Screens;

public static class Extensions
{
    /// From its parent up to the root.
    public static IEnumerable<SceneObject> TraverseParents(this SceneObject transform)
    {
        for (var at = transform.Parent; at != null; at = at.Parent) yield return at;
    }

    /// The nearest above it with this name.
    public static SceneObject? FindParentRecursive(this SceneObject transform, string name) =>
        transform.TraverseParents().FirstOrDefault(p => p.Name == name);

    /// The nearest above it; its own components don't count.
    public static T? GetComponentInParentRecursive<T>(this SceneObject transform) where T : class =>
        transform.TraverseParents().Select(static p => p.Get<T>()).FirstOrDefault(static c => c != null);
}

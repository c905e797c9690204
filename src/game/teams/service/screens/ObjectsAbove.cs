using Glintmoor.Engine;

namespace Glintmoor.Game.Teams.Service.Screens;

public static class Extensions
{
    /// <summary>All objects above this one, from its parent up to the root.</summary>
    public static IEnumerable<SceneObject> TraverseParents(this SceneObject transform)
    {
        for (var at = transform.Parent; at != null; at = at.Parent) yield return at;
    }

    /// <summary>The nearest object above this one with a name.</summary>
    public static SceneObject? FindParentRecursive(this SceneObject transform, string name) =>
        transform.TraverseParents().FirstOrDefault(p => p.Name == name);

    /// <summary>The nearest component of a type above this object. The object's own components don't count.</summary>
    public static T? GetComponentInParentRecursive<T>(this SceneObject transform) where T : class =>
        transform.TraverseParents().Select(static p => p.Get<T>()).FirstOrDefault(static c => c != null);
}

using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>Finds, removes and measures what lies below an object.</summary>
public static class PembrelExtention
{
    /// <summary>All objects below an object, without itself. Null if there are none.</summary>
    public static SceneObject[]? GetChildren(this SceneObject transform)
    {
        var found = new List<SceneObject>();
        var open = new Stack<SceneObject>([transform]);
        while (open.TryPop(out var at))
            foreach (var child in at.Children)
            {
                found.Add(child);
                open.Push(child);
            }
        return found.Count > 0 ? [.. found] : null;
    }

    /// <summary>The first `T` of each object below an object. Null if none has one.</summary>
    public static T[]? GetComponentsInChildren<T>(this SceneObject obj) where T : class =>
        obj.GetChildren()?.Select(static child => child.Get<T>()).OfType<T>().ToArray() is { Length: > 0 } found ? found : null;

    public static void RemoveComponents<T>(this SceneObject obj) where T : Component
    {
        foreach (var component in obj.Components.OfType<T>().ToArray()) component.Remove();
    }

    /// <summary>
    /// What an object and all below it cover in the world; what is switched off
    /// doesn't count. With keepCenter the box is mirrored at the object's place.
    /// </summary>
    public static Box GetBoundsRecursive(this SceneObject obj, bool keepCenter = false)
    {
        if (!obj.Active)
        {
            Log.Error($"Bounds can't be calculated from the deactivated object {obj}.");
            return default;
        }
        var box = default(Box);
        var open = new Stack<SceneObject>([obj]);
        while (open.TryPop(out var at))
        {
            if (!at.Active) continue;
            if (at is Visual { Bounds: { Width: > 0, Height: > 0 } own })
                box = box == default ? own : box.Union(own);
            foreach (var child in at.Children) open.Push(child);
        }
        return keepCenter ? Box.Around(2 * obj.WorldPosition - box.Center, box.Size) : box;
    }
}

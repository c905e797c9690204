namespace Glintmoor.Engine;

/// <summary>Methods that return the object itself, so that a whole tree can be written as one expression.</summary>
public static class TreeExtensions
{
    /// <summary>Keeps the object in a variable while it stands inside the tree.</summary>
    public static T Into<T>(this T self, out T variable) where T : SceneObject => variable = self;

    public static T With<T>(this T self, params ReadOnlySpan<Component> components) where T : SceneObject
    {
        foreach (var component in components) self.Add(component);
        return self;
    }

    /// <summary>Adds children to an object that exists already.</summary>
    public static T Holding<T>(this T self, params ReadOnlySpan<SceneObject> children) where T : SceneObject
    {
        foreach (var child in children) self.Add(child);
        return self;
    }

    public static T Named<T>(this T self, string name) where T : SceneObject
    {
        self.Name = name;
        return self;
    }
}

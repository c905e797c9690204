/*
 * Delivers a named call to the components of an active scene object and, if `deep`, of its active
 * descendants, finding methods by reflection and caching each result by component type and name,
 * misses included.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Glintmoor.Engine;

/// <summary>Calls methods by name. No receiver is fine.</summary>
static class Message
{
    static readonly ConcurrentDictionary<(Type, string), MethodInfo?> methods = new();

    /// <summary>Returns whether any component has the method.</summary>
    public static bool Send(SceneObject obj, string name, object? argument, bool deep)
    {
        if (!obj.IsActive) return false;
        var isHeard = false;
        for (var i = 0; i < obj.Components.Count; i++) isHeard |= Call(obj.Components[i], name, argument);
        for (var i = 0; deep && i < obj.Children.Count; i++) isHeard |= Send(obj.Children[i], name, argument, true);
        return isHeard;
    }

    static bool Call(Component target, string name, object? argument)
    {
        var method = methods.GetOrAdd((target.GetType(), name), static key => Find(key.Item1, key.Item2));
        if (method == null) return false;
        // A method without parameters is called without the argument. One that throws is logged
        // and still counts as heard.
        try { method.Invoke(target, method.GetParameters().Length == 0 ? null : [argument]); }
        catch (TargetInvocationException e) { Log.Exception(e.InnerException ?? e); }
        return true;
    }

    static MethodInfo? Find(Type? type, string name)
    {
        const BindingFlags own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        // Climbs from the most derived class one level at a time, since reflection doesn't list a
        // base class's private methods on a derived type. `Component`'s own methods stay out of
        // reach.
        for (; type != null && type != typeof(Component); type = type.BaseType)
            foreach (var method in type.GetMethods(own))
                if (method.Name == name && method.GetParameters().Length <= 1) return method;
        return null;
    }
}

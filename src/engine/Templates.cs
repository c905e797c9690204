using System.Reflection;

namespace Glintmoor.Engine;

/// Marks a static method without parameters that builds a tree, and gives the name by which it's asked for.
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class TemplateAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}

/// An object that builds the tree around itself. It's a template as well, asked for by the name of its class.
public interface ITemplate
{
    SceneObject Tree();
}

/// Makes copies of templates. A copy bears its template's name and wakes when it's added to the world.
public static class Templates
{
    static State state => World.Current.Get<State>();

    /// Makes the templates of an assembly known to this world.
    public static void Register(Assembly assembly)
    {
        foreach (var (name, make) in Catalogue.Of(assembly)) state.Makers[name] = make;
    }

    public static void Register(string name, Func<SceneObject> make) => state.Makers[name] = make;

    public static bool Has(string name) => state.Makers.ContainsKey(name);

    public static IEnumerable<string> Names => state.Makers.Keys;

    /// A new copy outside the world, or nothing and a log line when there's no such template.
    public static SceneObject? Make(string name)
    {
        if (!state.Makers.TryGetValue(name, out var make))
        {
            Log.Error($"There is no template '{name}'.");
            return null;
        }
        var made = make();
        made.Name = name;
        return made;
    }

    /// The same, put under a parent, or at the top of the world.
    public static SceneObject? Make(string name, SceneObject? parent)
    {
        var made = Make(name);
        if (made != null) (parent ?? World.Current.Root).Add(made);
        return made;
    }

    sealed class State { public readonly Dictionary<string, Func<SceneObject>> Makers = []; }

    static class Catalogue
    {
        static readonly System.Collections.Concurrent.ConcurrentDictionary<Assembly, (string, Func<SceneObject>)[]> found = new();

        public static (string, Func<SceneObject>)[] Of(Assembly assembly) => found.GetOrAdd(assembly, static a =>
            (from type in a.GetTypes()
             from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
             from mark in method.GetCustomAttributes<TemplateAttribute>()
             select (mark.Name, method.CreateDelegate<Func<SceneObject>>()))
            .Concat(
             from type in a.GetTypes()
             where !type.IsAbstract && type.IsAssignableTo(typeof(ITemplate))
             select (type.Name, new Func<SceneObject>(() => ((ITemplate)Activator.CreateInstance(type)!).Tree()))).ToArray());
    }
}

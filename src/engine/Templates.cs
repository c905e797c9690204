using System.Collections.Concurrent;
using System.Reflection;

namespace Glintmoor.Engine;

/// <summary>Marks a static method without parameters that builds a tree, and gives the name by which it's asked for.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class TemplateAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}

/// <summary>An object that builds the tree around itself. It's a template as well, asked for by the name of its class.</summary>
public interface ITemplate
{
    SceneObject Tree();
}

/// <summary>Makes copies of templates. A copy bears its template's name and wakes when it's added to the world.</summary>
public static class Templates
{
    static State state => World.Current.Get<State>();

    /// <summary>
    /// Makes the templates of an assembly known to this world. They're gathered
    /// in the background, since looking at every method takes its time.
    /// </summary>
    public static void Register(Assembly assembly) => state.Gathering.Enqueue(Catalogue.Of(assembly));

    public static void Register(string name, Func<SceneObject> make) => Makers[name] = make;

    public static bool Has(string name) => Makers.ContainsKey(name);

    public static IEnumerable<string> Names => Makers.Keys;

    static Dictionary<string, Func<SceneObject>> Makers
    {
        get
        {
            while (state.Gathering.TryDequeue(out var found))
                foreach (var (name, make) in found.Result) state.Makers[name] = make;
            return state.Makers;
        }
    }

    /// <summary>A new copy outside the world, or nothing and a log line when there's no such template.</summary>
    public static SceneObject? Make(string name)
    {
        if (!Makers.TryGetValue(name, out var make))
        {
            Log.Error($"There is no template '{name}'.");
            return null;
        }
        var made = make();
        made.Name = name;
        return made;
    }

    /// <summary>Makes a new copy and adds it to `parent` or, without one, to the top of the world.</summary>
    public static SceneObject? Make(string name, SceneObject? parent)
    {
        var made = Make(name);
        if (made != null) (parent ?? World.Current.Root).Add(made);
        return made;
    }

    sealed class State
    {
        public readonly Dictionary<string, Func<SceneObject>> Makers = [];
        public readonly Queue<Task<(string, Func<SceneObject>)[]>> Gathering = [];
    }

    static class Catalogue
    {
        static readonly ConcurrentDictionary<Assembly, Lazy<Task<(string, Func<SceneObject>)[]>>> found = new();

        public static Task<(string, Func<SceneObject>)[]> Of(Assembly assembly) =>
            found.GetOrAdd(assembly, static a => new(() => Task.Run(() => Gather(a)))).Value;

        static (string, Func<SceneObject>)[] Gather(Assembly a) =>
            (from type in a.GetTypes()
             from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
             from mark in method.GetCustomAttributes<TemplateAttribute>()
             select (mark.Name, method.CreateDelegate<Func<SceneObject>>()))
            .Concat(
             from type in a.GetTypes()
             where !type.IsAbstract && type.IsAssignableTo(typeof(ITemplate))
             select (type.Name, new Func<SceneObject>(() => ((ITemplate)Activator.CreateInstance(type)!).Tree()))).ToArray();
    }
}

using System.Reflection;
using Glintmoor.Engine;

namespace Glintmoor.Game.Devtools.CheatPad;

/// <summary>A shortcut and the object on which it works.</summary>
public sealed record CheatInfo(object caller, MethodInfo method, CheatAttribute attribute)
{
    public void Run()
    {
        var run = method.CreateDelegate<Action>(method.IsStatic ? null : caller);
        run();
    }
}

/// <summary>Knows which screens are in use, and finds their shortcuts when the pad shows them.</summary>
public sealed class CheatManager : Singleton<CheatManager>, IScreenListener
{
    readonly List<object> callers = [];
    readonly Dictionary<Type, (MethodInfo Method, CheatAttribute Mark)[]> marks = [];

    public void OnScreenEnter(object screen) => AddCheatButtons(screen);
    public void OnScreenLeave(object screen) => RemoveCheatButtons(screen);

    public void AddCheatButtons(object caller)
    {
        if (!callers.Exists(c => ReferenceEquals(c, caller))) callers.Add(caller);
    }

    public void RemoveCheatButtons(object caller) => callers.RemoveAll(c => ReferenceEquals(c, caller));

    /// <summary>The shortcuts of all screens in use and of the components in them. Screens come in the order in which they were opened.</summary>
    public List<CheatInfo> GetCheatInfos()
    {
        callers.RemoveAll(static c => c is ILife { IsDestroyed: true });
        return [.. callers.SelectMany(WithComponents).Distinct().SelectMany(Of)];
    }

    static IEnumerable<object> WithComponents(object caller) => caller is Component screen
        ? screen.Object.GetAllInChildren<Component>(true).Where(c => c != screen).Prepend(screen)
        : [caller];

    IEnumerable<CheatInfo> Of(object caller)
    {
        var type = caller.GetType();
        if (!marks.TryGetValue(type, out var known))
        {
            marks[type] = known = Find(type);
            foreach (var (_, mark) in known) Log.Info("attribute: " + mark.ButtonName);
        }
        return known.Select(m => new CheatInfo(caller, m.Method, m.Mark));
    }

    // The shortcuts of a class, then those of its base classes, in the order in which the code has them.
    static (MethodInfo, CheatAttribute)[] Find(Type type) =>
    [
        .. from method in type.GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.Static | BindingFlags.FlattenHierarchy)
           let mark = method.GetCustomAttribute<CheatAttribute>()
           where mark != null
           orderby Depth(type, method.DeclaringType!), method.MetadataToken
           select (method, mark),
    ];

    static int Depth(Type type, Type declaring)
    {
        var depth = 0;
        for (var at = type; at != null && at != declaring; at = at.BaseType) depth++;
        return depth;
    }
}

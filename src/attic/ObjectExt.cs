using System.Collections;
using System.Reflection;

namespace Glintmoor.Game.Attic;

/// <summary>Reads and writes an object's members by their names.</summary>
public static class ObjectExt
{
    const BindingFlags OfInstance = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    public static bool HasProperty(this object obj, string name) => obj.GetType().GetProperty(name) != null;
    public static T? GetPropValue<T>(this object obj, string name) => (T?)Property(obj, name).GetValue(obj);
    public static void SetPropValue<T>(this object obj, string name, T value) => Property(obj, name).SetValue(obj, value);

    /// <summary>Sets a field, whether it's public or not.</summary>
    public static void SetFieldValue<T>(this object obj, string name, T value) =>
        (obj.GetType().GetField(name, OfInstance) ?? throw new MissingFieldException(obj.GetType().Name, name)).SetValue(obj, value);

    static PropertyInfo Property(object obj, string name) =>
        obj.GetType().GetProperty(name) ?? throw new MissingMemberException(obj.GetType().Name, name);
}

/// <summary>Walks through a collection whose type is only known at runtime.</summary>
public static class AotSafe
{
    public static void ForEach<T>(object? enumerable, Action<T> action)
    {
        if (enumerable == null) return;
        if (enumerable is not IEnumerable items) throw new ArgumentException("It holds nothing to walk through.", nameof(enumerable));
        foreach (var item in items) action((T)item);
    }
}

using System.Reflection;
using Glintmoor.Engine;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>Reads and writes members by their names, and finds times of the day.</summary>
public static class PmbxTool
{
    /// <summary>Reads a public field or property with exactly this name and type. Returns false if there is none.</summary>
    public static bool GetMemberValue<T>(object target, string propName, out T? val)
    {
        var value = Field<T>(target, propName) is { } field ? field.GetValue(target)
            : Property<T>(target, propName) is { CanRead: true } property ? property.GetValue(target)
            : null;
        val = value is T found ? found : default;
        return Field<T>(target, propName) != null || Property<T>(target, propName) != null;
    }

    public static bool SetMemberValue<T>(object target, string propName, T val)
    {
        if (Field<T>(target, propName) is { } field) field.SetValue(target, val);
        else if (Property<T>(target, propName) is { } property) property.SetValue(target, val);
        else return false;
        return true;
    }

    static FieldInfo? Field<T>(object target, string name) =>
        target.GetType().GetField(name) is { } field && field.FieldType == typeof(T) ? field : null;
    static PropertyInfo? Property<T>(object target, string name) =>
        target.GetType().GetProperty(name) is { } property && property.PropertyType == typeof(T) ? property : null;

    /// <summary>The next moment at which the device's clock shows this time.</summary>
    public static DateTime GetNextTime(int hour, int min, int sec)
    {
        var now = World.Current.Clock.Now.DateTime;
        var today = now.Date + new TimeSpan(hour, min, sec);
        return today > now ? today : today.AddDays(1);
    }
}

/*
 * Reads and writes public members by name through reflection. Both methods return false if neither
 * a field nor a property fits.
 */
namespace Glintmoor.Game.Devtools.Editor;

/// Public members by name: a field before a property, and only of exactly this type.
static class Members
{
    public static bool GetMemberValue<T>(object target, string propName, out T? val)
    {
        var type = target.GetType();
        val = default;
        // The types must be equal: an int member isn't found with T as long or object.
        if (type.GetField(propName) is { } field && field.FieldType == typeof(T)) val = (T?)field.GetValue(target);
        else if (type.GetProperty(propName) is { } property && property.PropertyType == typeof(T)) val = (T?)property.GetValue(target);
        else return false;
        return true;
    }

    public static bool SetMemberValue<T>(object target, string propName, T val)
    {
        var type = target.GetType();
        // A struct passed as the target is boxed, so the change doesn't reach the caller's
        // variable.
        if (type.GetField(propName) is { } field && field.FieldType == typeof(T)) field.SetValue(target, val);
        else if (type.GetProperty(propName) is { } property && property.PropertyType == typeof(T)) property.SetValue(target, val);
        else return false;
        return true;
    }
}

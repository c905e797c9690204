using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// Keeps whole objects as one text. What is read back is data only, whatever was stored.
public static class PrefsSerializer
{
    static readonly Type[] withoutForm = [typeof(Delegate), typeof(Type), typeof(Stream)];
    static readonly JsonSerializerOptions forgiving =
        new(Json.Options) { TypeInfoResolver = new DefaultJsonTypeInfoResolver().WithAddedModifier(LeaveOut) };
    static State state => World.Current.Get<State>();

    /// Members that have no stored form, such as callbacks, are then left out instead of refused.
    public static bool handleNonSerializable { set => state.Options = value ? forgiving : Json.Options; }

    public static void Save(string prefKey, object obj)
    {
        Debugger.Assert(obj != null, "PrefsSerializer.Save object is null");
        if (obj != null) Preferences.SetString(prefKey, Encode(obj));
    }

    public static T? Load<T>(string prefKey) => Preferences.HasKey(prefKey) ? Decode<T>(Preferences.GetString(prefKey)) : default;

    public static string Encode(object obj) =>
        Convert.ToBase64String(JsonSerializer.SerializeToUtf8Bytes(obj, obj.GetType(), state.Options));
    public static T? Decode<T>(string text) => JsonSerializer.Deserialize<T>(Convert.FromBase64String(text), state.Options);

    static void LeaveOut(JsonTypeInfo info)
    {
        for (var i = info.Properties.Count - 1; i >= 0; i--)
            if (Array.Exists(withoutForm, type => info.Properties[i].PropertyType.IsAssignableTo(type))) info.Properties.RemoveAt(i);
    }

    sealed class State { public JsonSerializerOptions Options = Json.Options; }
}

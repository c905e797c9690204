using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>Stores whole objects in the preferences, each as one text. Loading reads data only: the text can't choose what types are made.</summary>
public static class PrefsSerializer
{
    static readonly Type[] withoutForm = [typeof(Delegate), typeof(Type), typeof(Stream)];
    static readonly JsonSerializerOptions forgiving =
        new(Json.Options) { TypeInfoResolver = new DefaultJsonTypeInfoResolver().WithAddedModifier(LeaveOut) };
    static State state => World.Current.Get<State>();

    /// <summary>True leaves out members that can't be stored, such as callbacks. Otherwise an object with such members can't be saved.</summary>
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

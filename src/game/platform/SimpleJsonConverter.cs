/*
 * Passes JSON calls on to a serializer held in the current world's state, creating the standard
 * one, which uses `Json`, when none has been set. Callers use the static methods and needn't know
 * which serializer is active.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

public interface ISimpleJsonSerializer
{
    string Serialize(object? o);
    T? Deserialize<T>(string jsonString);
}

/// <summary>Converts objects to JSON and back, with a `Serializer` that can be replaced.</summary>
public static class SimpleJsonConverter
{
    /// <summary>
    /// Looked up at each call, so a replacement applies to the world in which it was set.
    /// </summary>
    static State state => World.Current.Get<State>();

    public static ISimpleJsonSerializer Serializer
    {
        get => state.Serializer ??= new StandardSimpleJsonSerializer();
        set => state.Serializer = value;
    }

    public static string Serialize(object? o) => Serializer.Serialize(o);
    public static T? Deserialize<T>(string jsonString) => Serializer.Deserialize<T>(jsonString);

    sealed class State { public ISimpleJsonSerializer? Serializer; }
}

public sealed class StandardSimpleJsonSerializer : ISimpleJsonSerializer
{
    /// <summary>
    /// Replaces whatever serializer the current world has, including a custom one.
    /// </summary>
    public static void Initialize() => SimpleJsonConverter.Serializer = new StandardSimpleJsonSerializer();

    public string Serialize(object? o) => Json.Write(o);
    public string SerializePretty(object? o) => Json.Write(o, pretty: true);
    public T? Deserialize<T>(string jsonString) => Json.Read<T>(jsonString);
}

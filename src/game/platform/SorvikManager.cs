/*
 * Loads tables of rows from JSON resources and caches each list by its row type. Both getters look
 * in the cache first and otherwise pass the resource's text to `Keep`, which parses and stores it.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>Reads the fixed tables that ship with the game, each once. A table has the name of its row's class.</summary>
public sealed class SorvikManager : Singleton<SorvikManager>
{
    const string RootDirectory = "Sorvik";
    readonly Dictionary<Type, object> runtimeData = [];

    public enum LoadType { Resources }

    public IReadOnlyList<T> GetData<T>(LoadType loadType = LoadType.Resources)
    {
        if (runtimeData.TryGetValue(typeof(T), out var known)) return (IReadOnlyList<T>)known;
        return Keep<T>(Resources.Text(NameOf<T>(loadType)));
    }

    public async Task<IReadOnlyList<T>> GetDataAsync<T>(LoadType loadType = LoadType.Resources)
    {
        if (runtimeData.TryGetValue(typeof(T), out var known)) return (IReadOnlyList<T>)known;
        return Keep<T>(await Resources.TextAsync(NameOf<T>(loadType)));
    }

    /// <summary>
    /// Lists already handed out stay usable; the next request parses the resource anew.
    /// </summary>
    public void Reset() => runtimeData.Clear();

    /// <summary>
    /// A row class named `Foo` is read from "Sorvik/Foo", so class and resource must be renamed
    /// together.
    /// </summary>
    static string NameOf<T>(LoadType loadType) =>
        loadType == LoadType.Resources ? $"{RootDirectory}/{typeof(T).Name}" : throw new ArgumentOutOfRangeException(nameof(loadType));

    IReadOnlyList<T> Keep<T>(string? text)
    {
        // A missing resource throws, while the JSON text "null" gives an empty table, which is
        // cached too.
        var table = Json.Read<List<T>>(text ?? throw new FileNotFoundException($"There is no table of {typeof(T).Name}.")) ?? [];
        runtimeData[typeof(T)] = table;
        return table;
    }
}

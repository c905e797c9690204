using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit.Utility;

/// <summary>Base of data that exists once, in a JSON file of the game. The file is read on first use.</summary>
public abstract class SingletonAssetBase<T> where T : SingletonAssetBase<T>, new()
{
    static State state => World.Current.Get<State>();

    public static T? Instance => state.Instance ?? Load();

    /// <summary>Reads the file. Returns null if the game ships without it; then the next use of `Instance` tries again.</summary>
    public static T? Load()
    {
        var loader = new JsonResourceLoader<T?>(new T().GetPathUnderResourcesFolder(), null);
        if (loader.TryLoad(out var loaded)) loaded?.OnInitialize();
        return state.Instance = loaded;
    }

    protected virtual void OnInitialize() { }

    /// <summary>The file's name for <see cref="Resources"/>.</summary>
    protected abstract string GetPathUnderResourcesFolder();

    sealed class State { public T? Instance; }
}

/// <summary>Reads one of the game's JSON files as an object. If it's missing or damaged, the result is the default.</summary>
public sealed class JsonResourceLoader<T>(string path, T defaultInstance)
{
    public bool TryLoad(out T instance)
    {
        instance = defaultInstance;
        if (!Resources.Has(path)) return false;
        var text = Resources.Text(path)!;
        try
        {
            instance = Json.Read<T>(text) ?? defaultInstance;
            return true;
        }
        catch (JsonException)
        {
            ColoredDebug.Log("Reading the Json failed. " + text, DebugColor.Red);
            return false;
        }
    }
}

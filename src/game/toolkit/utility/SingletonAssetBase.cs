using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit.Utility;

/// Data of which the game ships exactly one. It's read when it's first asked for.
public abstract class SingletonAssetBase<T> where T : SingletonAssetBase<T>, new()
{
    static State state => World.Current.Get<State>();

    public static T? Instance => state.Instance ?? Load();

    /// None when the game ships without it; the next question looks again.
    public static T? Load()
    {
        var loader = new JsonResourceLoader<T?>(new T().GetPathUnderResourcesFolder(), null);
        if (loader.TryLoad(out var loaded)) loaded?.OnInitialize();
        return state.Instance = loaded;
    }

    protected virtual void OnInitialize() { }

    /// The name by which <see cref="Resources"/> know it.
    protected abstract string GetPathUnderResourcesFolder();

    sealed class State { public T? Instance; }
}

/// One text of the game as an object; what is missing or damaged leaves the default.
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

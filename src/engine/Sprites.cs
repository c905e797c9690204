namespace Glintmoor.Engine;

/// Finds sprites by exact name.
public static class Sprites
{
    /// Nothing, and one log line per name, when it doesn't exist: code branches on that.
    public static Sprite? Find(string name)
    {
        if (ArtIndex.Shared.TryGet(name, out var sprite)) return sprite;
        if (World.Current.Get<State>().Missed.Add(name)) Log.Error($"There is no sprite '{name}'.");
        return null;
    }

    public static bool Has(string name) => ArtIndex.Shared.TryGet(name, out _);

    sealed class State { public readonly HashSet<string> Missed = []; }
}

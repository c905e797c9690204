namespace Glintmoor.Engine;

/// <summary>Finds sprites by exact name.</summary>
public static class Sprites
{
    /// <summary>Returns null if the sprite doesn't exist, and logs that once for each name. Callers may rely on the null.</summary>
    public static Sprite? Find(string name)
    {
        if (ArtIndex.Shared.TryGet(name, out var sprite)) return sprite;
        if (World.Current.Get<State>().Missed.Add(name)) Log.Error($"There is no sprite '{name}'.");
        return null;
    }

    public static bool Has(string name) => ArtIndex.Shared.TryGet(name, out _);

    sealed class State { public readonly HashSet<string> Missed = []; }
}

using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>Finds an atlas of pictures by its name, and passes it to a callback.</summary>
public static class SpriteAtlasLoader
{
    public static void OnAtlasRequested(string tag, Action<SpriteAtlas>? callback)
    {
        Log.Info("arg1: " + tag);
        var atlas = new SpriteAtlas(tag);
        if (!ArtIndex.Shared.Entries.Any(e => e.Atlas == tag))
        {
            Log.Error("Cannot Resource: " + tag);
            return;
        }
        Log.Info($"Atlas Loaded: {tag}, {atlas}");
        callback?.Invoke(atlas);
    }

    public static void OnAtlasRegistered(SpriteAtlas atlas) => Log.Info($"<color=cyan>OnAtlasRegistered: {atlas}</color>");
}

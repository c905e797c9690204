using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// Sprites by exact name.
public static class SpriteCacheHelper
{
    public static Sprite? Get(string name) => Sprites.Find(name);
}

/// Looks through all pictures once, so that none is searched for during play.
public static class ResourcesCacheHelper
{
    public static async Task InitializeAsync(IProgress<float>? progress = null)
    {
        await Wait.Worker(static () => ArtIndex.Shared);
        progress?.Report(1);
    }
}

using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// Sprites by exact name.
public static class SpriteCacheHelper
{
    public static Sprite? Get(string name) => Sprites.Find(name);
}

using Glintmoor.Engine;

namespace Glintmoor.Game.Data;

/// <summary>Keeps the boards of the last levels in memory, as they're read many times in a frame. All readers share the same objects.</summary>
public sealed partial class Level
{
    const int CACHE_COUNT = 10;
    static Cache cache => World.Current.Get<Cache>();

    public static IGameDataLoader Loader => cache.Loader;
    public static void SetGameDataLoader(IGameDataLoader loader) => cache.Loader = loader;

    public static void ClearCachedGameDatas()
    {
        Array.Clear(cache.Ring);
        (cache.Quick, cache.Next) = (null, 0);
    }

    /// <summary>The level's board, or null if its file is missing or damaged.</summary>
    public GameData? GetGameData()
    {
        if (key == null) return editModeData;
        var own = cache;
        if (own.Quick?.key == key) return own.Quick;
        if (Array.Find(own.Ring, d => d?.key == key) is { } known) return own.Quick = known;
        own.Quick = null;
        if (Loader.LoadFromBinary(ThemeId ?? "", GlobalIndex) is not { } loaded) return null;
        loaded.key = key;
        own.Ring[own.Next] = own.Quick = loaded;
        own.Next = (own.Next + 1) % CACHE_COUNT;
        return loaded;
    }

    public interface IGameDataLoader
    {
        GameData? LoadFromBinary(string themeId, int index);
        GameData? LoadFromText(string themeId, int index);
    }

    sealed class Cache
    {
        public IGameDataLoader Loader = new LevelDataLoader();
        public readonly GameData?[] Ring = new GameData?[CACHE_COUNT];
        public GameData? Quick;
        public int Next;
    }
}

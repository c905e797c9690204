using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>Names of single pictures, and of atlases. A picture in an atlas is found without the atlas's name.</summary>
public class SpriteCacheScriptable
{
    public List<string> atlases = [], sprites = [];
}

/// <summary>Pictures by name. Those in atlases are looked up once and then remembered.</summary>
public sealed class SpriteCacheManager : NameCache<Sprite>
{
    readonly OrderedDictionary<string, List<string>> atlasCache = [];

    public SpriteCacheManager(params IEnumerable<SpriteCacheScriptable> lists)
    {
        foreach (var list in lists) Add(list);
    }

    public void Add(SpriteCacheScriptable list)
    {
        Add(from name in list.sprites let sprite = Sprites.Find(name) where sprite != null select KeyValuePair.Create(name, sprite));
        foreach (var atlas in list.atlases) atlasCache.Add(atlas, []);
    }

    /// <summary>Removes a list, and also the pictures that were found in its atlases.</summary>
    public void Remove(SpriteCacheScriptable list)
    {
        Remove(list.sprites);
        foreach (var atlas in list.atlases)
        {
            Remove(atlasCache[atlas]);
            atlasCache.Remove(atlas);
        }
    }

    public Sprite? Get(string name)
    {
        if (Find(name) is { } known) return known;
        foreach (var (atlas, names) in atlasCache)
            if (new SpriteAtlas(atlas).GetSprite(name) is { } sprite)
            {
                names.Add(name);
                Add([new(name, sprite)]);
                return sprite;
            }
        return null;
    }
}

/// <summary>Finds pictures by name, first in the lists that were added, then among those under assets/art.</summary>
public static class SpriteCacheHelper
{
    static State state => World.Current.Get<State>();

    public static SpriteCacheManager? SpriteCacheManager { get => state.Manager; set => state.Manager = value; }

    public static void InitializeManually(params ReadOnlySpan<SpriteCacheScriptable?> lists)
    {
        foreach (var list in lists)
            if (list != null) AddSpriteCacheScriptable(list);
    }

    public static void AddSpriteCacheScriptable(SpriteCacheScriptable list) => (state.Manager ??= new()).Add(list);

    public static void RemoveSpriteCacheScriptable(SpriteCacheScriptable list) =>
        (state.Manager ?? throw new InvalidOperationException("Nobody has added a list of sprites.")).Remove(list);

    public static Sprite? Get(string name) => state.Manager?.Get(name) ?? Sprites.Find(name);

    sealed class State { public SpriteCacheManager? Manager; }
}

/// <summary>Looks through all pictures once, so that none is searched for during play. The other caches are read when they're first asked.</summary>
public static class ResourcesCacheHelper
{
    public static async Task InitializeAsync(IProgress<float>? progress = null)
    {
        await Wait.Worker(static () => ArtIndex.Shared);
        progress?.Report(1);
    }
}

using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Utility;

/// <summary>The sprites of one screen by name: its own first, then those of its atlases.</summary>
public sealed class SpriteCacheManager : SingletonComponent<SpriteCacheManager>
{
    readonly Toolkit.SpriteCacheManager cache = new();

    public IReadOnlyList<string> atlases { get; init; } = [];
    public IReadOnlyList<string> sprites { get; init; } = [];

    protected override void Init() => cache.Add(new SpriteCacheScriptable { sprites = [.. sprites], atlases = [.. atlases] });

    public Sprite? GetSprite(string spriteName)
    {
        var sprite = cache.Get(spriteName);
        if (sprite == null) Log.Info($"<color=red> CANNOT FIND SPRITE: {spriteName}</color>");
        return sprite;
    }
}

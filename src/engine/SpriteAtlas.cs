namespace Glintmoor.Engine;

/// The pictures of one event. They are called the same as those of every other one.
public sealed record SpriteAtlas(string name)
{
    public string PathOf(string sprite) => $"{name}/{sprite}";
    public Sprite? GetSprite(string sprite) => ArtIndex.Shared.TryGet(PathOf(sprite), out var found) ? found : null;
}

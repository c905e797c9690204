namespace Glintmoor.Engine;

/// <summary>The pictures of one event. Each event has its own pictures under the same names, such as "icon".</summary>
public sealed record SpriteAtlas(string name)
{
    public string PathOf(string sprite) => $"{name}/{sprite}";
    public Sprite? GetSprite(string sprite) => ArtIndex.Shared.TryGet(PathOf(sprite), out var found) ? found : null;
}

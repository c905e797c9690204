namespace Glintmoor.Game.Toolkit;

/// <summary>Objects of one kind by exact name. Adding a name a second time throws.</summary>
public class NameCache<T> where T : class
{
    readonly Dictionary<string, T> cache = new(StringComparer.Ordinal);

    protected void Add(IEnumerable<KeyValuePair<string, T>> list)
    {
        foreach (var (name, item) in list) cache.Add(name, item);
    }

    protected void Remove(IEnumerable<string> names)
    {
        foreach (var name in names) cache.Remove(name);
    }

    protected T? Find(string name) => cache.GetValueOrDefault(name);
}

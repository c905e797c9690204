using System.Collections;

namespace Glintmoor.Game.Attic;

/// Those who watch something, the oldest first. Whoever has news walks through them; they come and go only outside of such a walk.
public sealed class Subject<T> : IEnumerable<T>
{
    readonly List<T> observers = [];

    public void Add(T observer) => observers.Add(observer);
    public void Remove(T observer) => observers.Remove(observer);
    public IEnumerator<T> GetEnumerator() => observers.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

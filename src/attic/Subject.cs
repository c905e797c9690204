using System.Collections;

namespace Glintmoor.Game.Attic;

/// <summary>A list of observers, the oldest first. To tell them something, walk through it. None may be added or removed meanwhile.</summary>
public sealed class Subject<T> : IEnumerable<T>
{
    readonly List<T> observers = [];

    public void Add(T observer) => observers.Add(observer);
    public void Remove(T observer) => observers.Remove(observer);
    public IEnumerator<T> GetEnumerator() => observers.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

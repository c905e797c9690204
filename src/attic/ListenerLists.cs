namespace Glintmoor.Game.Attic;

/// <summary>Listeners in the order in which they were added. None may be added or removed during `Traverse`.</summary>
public class BaseInterfaceList<T>
{
    readonly List<T> list = [];

    public void Add(T newItem) => list.Add(newItem);
    public void Remove(T item) => list.Remove(item);

    public void Traverse(Action<T> updateZone)
    {
        foreach (var item in list) updateZone(item);
    }

    public void Traverse<T1>(Action<T, T1> updateZone, T1 p1)
    {
        foreach (var item in list) updateZone(item, p1);
    }

    public void Traverse<T1, T2>(Action<T, T1, T2> updateZone, T1 p1, T2 p2)
    {
        foreach (var item in list) updateZone(item, p1, p2);
    }
}

/// <summary>A list that keeps only its newest `MaxCount` entries.</summary>
public class CircularQuene<T>(int maxCount) : List<T>
{
    public int MaxCount { get; set; } = maxCount;

    public new void Add(T variable)
    {
        base.Add(variable);
        if (Count > MaxCount) RemoveAt(0);
    }

    /// <summary>Takes the newest entry.</summary>
    public T Pop()
    {
        var last = this[Count - 1];
        RemoveAt(Count - 1);
        return last;
    }
}

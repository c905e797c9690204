using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Makes, fills and takes back the rows of a `VerticalAutoContent`, and knows how high each one is.</summary>
public interface IAutoContentGenerator
{
    void OnRelease(Element createdObject);
    Element? OnInstantiate();
    void OnUpdateItemInfo(int index, Element createdObject);
    float GetTotalSize();
    float GetSize(int index);
}

/// <summary>Added to the content of a scroll view, it shows a long list with rows of different heights. Only rows in sight exist.</summary>
public class VerticalAutoContent : Component
{
    readonly SortedDictionary<int, Element> createdObjects = [];
    float displayedMin, displayedMax;

    // Index of the first row that exists or, while none does, of the row to make next.
    int first;

    public required Element viewRect { get; init; }
    public IAutoContentGenerator? Generator { get; private set; }

    Element content => (Element)Object;
    int Next => first + createdObjects.Count;

    public void SetGenerator(IAutoContentGenerator? generator)
    {
        ClearCells();
        Generator = generator;
        content.Height = generator?.GetTotalSize() ?? 0;
    }

    /// <summary>Releases all rows. The next update makes those in sight again.</summary>
    public void ClearCells()
    {
        ReleaseAll();
        (displayedMin, displayedMax, first) = (0, 0, 0);
    }

    protected override void OnLateUpdate() => UpdateItems();

    public virtual void UpdateItems()
    {
        if (Generator is not { } rows) return;
        var viewMin = Math.Max(0, content.AnchoredPosition.Y);
        var viewMax = Math.Min(rows.GetTotalSize(), viewMin + viewRect.Size.Y);
        while (viewMax > displayedMax) AddLast(viewMin);
        while (createdObjects.Count > 0 && viewMax < displayedMax - SizeOf(Next - 1))
        {
            displayedMax -= SizeOf(Next - 1);
            Release(Next - 1);
        }
        while (viewMin < displayedMin && first > 0) AddFirst(viewMax);
        while (createdObjects.Count > 0 && viewMin > displayedMin + SizeOf(first))
        {
            displayedMin += SizeOf(first);
            Release(first++);
        }
    }

    // The height of a row. Throws if it isn't above 0, or `UpdateItems` would add rows without end.
    float SizeOf(int index) =>
        Generator!.GetSize(index) is > 0 and var size
            ? size
            : throw new InvalidOperationException($"displayedMax Must Increase: {displayedMax}");

    // Adds the next row below. If all of it lies above the view, it's skipped, and the rows before it are released.
    void AddLast(float viewMin)
    {
        var (index, end) = (Next, displayedMax + SizeOf(Next));
        if (end >= viewMin) Create(index, displayedMax);
        else
        {
            ReleaseAll();
            (first, displayedMin) = (index + 1, end);
        }
        displayedMax = end;
    }

    void AddFirst(float viewMax)
    {
        var top = displayedMin - SizeOf(first - 1);
        if (top > viewMax)
        {
            ReleaseAll();
            displayedMax = top;
        }
        else Create(first - 1, top);
        (first, displayedMin) = (first - 1, top);
    }

    void ReleaseAll()
    {
        foreach (var row in createdObjects.Values) Generator?.OnRelease(row);
        createdObjects.Clear();
    }

    void Release(int index)
    {
        if (createdObjects.Remove(index, out var row)) Generator!.OnRelease(row);
    }

    void Create(int index, float top)
    {
        var row = Generator!.OnInstantiate() ?? throw new InvalidOperationException($"Cannot Instantiate: {index}");
        createdObjects.Add(index, row);
        if (row.Parent != content) content.Add(row);
        row.Anchor = new(.5f, 1);
        row.AnchoredPosition = new(0, -top - SizeOf(index) / 2);
        row.UniformScale = 1;
        row.Active = true;
        Generator.OnUpdateItemInfo(index, row);
    }
}

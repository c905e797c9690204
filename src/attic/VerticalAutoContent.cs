using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// Makes, fills and takes back the rows of a list, and knows how high each one is.
public interface IAutoContentGenerator
{
    void OnRelease(Element createdObject);
    Element? OnInstantiate();
    void OnUpdateItemInfo(int index, Element createdObject);
    float GetTotalSize();
    float GetSize(int index);
}

/// Stands on the content of a scroll view. Of a long list with rows of different heights only those in sight exist.
public class VerticalAutoContent : Component
{
    readonly SortedDictionary<int, Element> createdObjects = [];
    float displayedMin, displayedMax;

    /// The first row that exists, or would: rows out of sight are counted as they're passed.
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

    /// All rows are made anew.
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

    /// A row without a height would be added for ever.
    float SizeOf(int index) =>
        Generator!.GetSize(index) is > 0 and var size
            ? size
            : throw new InvalidOperationException($"displayedMax Must Increase: {displayedMax}");

    /// A row that lies wholly above the window is only passed, and so were those before it.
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

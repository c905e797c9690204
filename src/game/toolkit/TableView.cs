using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Toolkit;

/// <summary>Where a list starts.</summary>
public enum ItemAlign { LeftOrTop, RightOrBottom }

/// <summary>
/// A long list that keeps objects only for the cells in sight. Its owner tells how many cells there are and how large,
/// hands out the object for each that comes into sight, and takes back those that leave it.
/// </summary>
public class TableView : ScrollView
{
    // A row of a vertical list, a column of a horizontal one; Start counts from where the list begins.
    readonly record struct CellGroup(float Start, float Length, float Across, int StartIdx, int EndIdx)
    {
        public float End => Start + Length;
    }

    CellGroup[] groups = [];
    Vector2[] itemSizes = [];
    Element?[] cells = [];
    int groupCount, shownFrom, shownTo = -1;
    float length, across;

    public TableView(bool isHorizontal = false) : base(new Element { Name = "Content" })
    {
        Horizontal = isHorizontal;
        Vertical = !isHorizontal;
        Scrolled = ScrollChanged;
    }

    public Func<int>? OnGetTotalCellItemCount { get; set; }
    public Func<int, Vector2>? OnGetCellItemSize { get; set; }
    public required Func<int, Element> OnGetCellItem { get; set; }
    public Action<Element>? OnReleaseCellItem { get; set; }
    public Action<Vector2>? OnScrolling { get; set; }

    public ItemAlign itemAlign { get; init; }

    /// <summary>Space between the cells of a row, and between rows.</summary>
    public Vector2 spacing { get; init; }
    public float contentBottomPadding { get; init; }

    /// <summary>Space above the first row, for a list that begins beneath its page's title.</summary>
    public float contentTopPadding { get; init; }

    bool IsReversed => itemAlign == ItemAlign.RightOrBottom;
    float Along(Vector2 v) => Horizontal ? v.X : v.Y;
    float Cross(Vector2 v) => Horizontal ? v.Y : v.X;
    Vector2 Both(float along, float cross) => Horizontal ? new(along, cross) : new(cross, along);

    // ---- Layout ----

    /// <summary>Asks the owner for all cells again. With `resetPos` the list scrolls to cell `focusIdx`, otherwise it stays where it is.</summary>
    public void RefreshAll(bool resetPos = false, int focusIdx = 0, float focusPosRate = 0, float focusDuration = 0)
    {
        ClearAllCells();
        Arrange(OnGetTotalCellItemCount?.Invoke() ?? 0);
        var content = Both(length, MathF.Max(across, Cross(Size)));
        if (!Horizontal) content.Y += contentBottomPadding;
        // The content is at least as large as the view. Otherwise a short list couldn't stand at the far end.
        if (IsReversed) content = Vector2.Max(content, Size);
        Content.Size = content;
        if (resetPos) FocusItem(focusIdx, focusPosRate, focusDuration);
        else
        {
            Offset = Vector2.Clamp(Offset, default, MaxOffset);
            FillWindow();
        }
    }

    void Arrange(int count)
    {
        if (cells.Length < count) (cells, itemSizes, groups) = (new Element?[count], new Vector2[count], new CellGroup[count]);
        (length, across, groupCount) = (contentTopPadding, 0, 0);
        if (count == 0) return;
        for (var i = 0; i < count; i++) itemSizes[i] = OnGetCellItemSize?.Invoke(i) ?? default;
        var (start, room, gap) = (0, Cross(Size), Cross(spacing));
        var (thick, wide) = (Along(itemSizes[0]), Cross(itemSizes[0]));
        for (var i = 1; i < count; i++)
        {
            var next = itemSizes[i];
            if (wide + gap + Cross(next) > room)
            {
                Close(i - 1);
                length += Along(spacing);
                (start, thick, wide) = (i, Along(next), Cross(next));
            }
            else (thick, wide) = (MathF.Max(thick, Along(next)), wide + gap + Cross(next));
        }
        Close(count - 1);

        void Close(int last)
        {
            groups[groupCount++] = new(length, thick, wide, start, last);
            length += thick;
            across = MathF.Max(across, wide);
        }
    }

    /// <summary>Hands back every cell and forgets the layout.</summary>
    public void ClearAllCells()
    {
        for (; shownFrom <= shownTo; shownFrom++) ReleaseGroup(shownFrom);
        (shownFrom, shownTo, groupCount) = (0, -1, 0);
    }

    // ---- What is in sight ----

    // How much of the list lies before what is in sight.
    float Passed
    {
        get
        {
            var offset = Along(Offset);
            return IsReversed ? Along(Content.Size) - Along(Size) - offset : offset;
        }
    }

    void ScrollChanged()
    {
        OnScrolling?.Invoke(Offset);
        FillWindow();
    }

    void FillWindow()
    {
        if (groupCount == 0) return;
        var (from, margin) = (Passed, Along(spacing));
        var first = FirstEndingAfter(from - margin);
        var last = first - 1;
        while (last + 1 < groupCount && groups[last + 1].Start < from + Along(Size) + margin) last++;
        for (var i = shownFrom; i <= shownTo; i++)
            if (i < first || i > last) ReleaseGroup(i);
        var (oldFrom, oldTo) = (shownFrom, shownTo);
        (shownFrom, shownTo) = (first, last);
        for (var i = first; i <= last; i++)
            if (i < oldFrom || i > oldTo) FillGroup(i);
    }

    int FirstEndingAfter(float place)
    {
        var (low, high) = (0, groupCount);
        while (low < high)
        {
            var middle = (low + high) / 2;
            if (groups[middle].End > place) high = middle;
            else low = middle + 1;
        }
        return low;
    }

    void FillGroup(int index)
    {
        var group = groups[index];
        var along = (IsReversed ? Along(Content.Size) - group.End : group.Start) + group.Length / 2;
        var cross = MathF.Max(0, (Cross(Size) - across) / 2);
        for (var i = group.StartIdx; i <= group.EndIdx; i++)
        {
            var cell = cells[i] = OnGetCellItem(i);
            if (cell.Parent != Content) Content.Add(cell);
            cell.Pivot = Horizontal ? new(.5f, 1) : new(0, .5f);
            cell.Anchor = new(0, 1);
            cell.AnchoredPosition = Horizontal ? new(along, -cross) : new(cross, -along);
            cross += Cross(itemSizes[i]) + Cross(spacing);
        }
    }

    void ReleaseGroup(int index)
    {
        for (var i = groups[index].StartIdx; i <= groups[index].EndIdx; i++)
        {
            if (cells[i] is { } cell) OnReleaseCellItem?.Invoke(cell);
            cells[i] = null;
        }
    }

    // ---- Going to a cell ----

    /// <summary>Scrolls to the row that holds a cell. `posRate` is where the row then stands in the view, from 0 (the list's start) to 1 (its end).</summary>
    public void FocusItem(int index, float posRate = 0, float duration = 0)
    {
        if (groupCount == 0) return;
        var group = groups[GroupOf(index)];
        var free = contentTopPadding + Math.Clamp(posRate, 0, 1) * (Along(Size) - contentTopPadding - contentBottomPadding - group.Length);
        var most = MathF.Max(0, Along(Content.Size) - Along(Size));
        var place = Math.Clamp(group.Start - free, 0, most);
        var target = Both(IsReversed ? most - place : place, 0);
        Stop();
        Tweens.Current.KillTarget(this);
        if (duration > 0) ScrollTo(target, duration).SetEase(Ease.InOutQuad);
        else
        {
            Offset = target;
            FillWindow();
        }
    }

    int GroupOf(int index)
    {
        for (var i = 0; i < groupCount; i++)
            if (groups[i].EndIdx >= index) return i;
        return groupCount - 1;
    }

    /// <summary>The row that holds a cell: its corner nearest to the list's start, and its size.</summary>
    public Box GetGroupRect(int index)
    {
        if (groupCount == 0) return default;
        var group = groups[GroupOf(index)];
        var place = Both(Horizontal == IsReversed ? -group.Start : group.Start, 0);
        var size = Both(group.Length, group.Across);
        return new(place.X, place.Y, size.X, size.Y);
    }

    /// <summary>The object that shows a cell, or null if the cell is out of sight.</summary>
    public Element? GetListItem(int index) => index >= 0 && index < cells.Length ? cells[index] : null;
}

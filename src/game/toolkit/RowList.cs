using System.Diagnostics.CodeAnalysis;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Toolkit;

/// <summary>A row of a `RowList`. While the list scrolls, the same row shows one item after another.</summary>
public interface IRow<in TItem>
{
    void Show(TItem item);
}

/// <summary>A scrolling list of equal rows. It makes only as many as are in sight.</summary>
/// <example><code>readonly RowList&lt;MemberRow, Member&gt; members = new(height: 84) { Top = 200, Bottom = 40, Width = 576 };</code></example>
public sealed class RowList<TRow, TItem> : TableView where TRow : Element, IRow<TItem>, new()
{
    readonly Stack<Element> spare = new();
    IReadOnlyList<TItem> items = [];

    [SetsRequiredMembers]
    public RowList(float height, float gap = 4)
    {
        spacing = new(0, gap);
        OnGetTotalCellItemCount = () => items.Count;
        OnGetCellItemSize = _ => new(Size.X, height);
        OnGetCellItem = Fill;
        OnReleaseCellItem = row =>
        {
            row.Active = false;
            spare.Push(row);
        };
    }

    Element Fill(int index)
    {
        if (!spare.TryPop(out var row)) row = new TRow();
        (row.Active, row.Size) = (true, OnGetCellItemSize!(index));
        ((TRow)row).Show(items[index]);
        return row;
    }

    /// <summary>Shows other items. The list scrolls to the top unless `fromTop` is false.</summary>
    public void Show(IReadOnlyList<TItem> items, bool fromTop = true)
    {
        this.items = items;
        RefreshAll(fromTop);
    }
}

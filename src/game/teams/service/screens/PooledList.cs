/*
 * Wires a table view's callbacks to the pool: the constructor sets them, and Show stores the count
 * that they report before it refreshes the list.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>A list of equal cells that come from the pool and go back to it.</summary>
sealed class PooledList<TCell> : TableView where TCell : Recycler
{
    int count;

    [SetsRequiredMembers]
    public PooledList(string template, Vector2 cell, Action<TCell, int> fill)
    {
        OnGetTotalCellItemCount = () => count;
        OnGetCellItemSize = _ => cell;
        OnGetCellItem = i =>
        {
            // A pooled cell may still have the scale and size of its last use, so both are set
            // before `fill` runs.
            var made = Pool.GetItem<TCell>(template, Content)!;
            (made.Object.UniformScale, ((Element)made.Object).Size) = (1, cell);
            fill(made, i);
            return (Element)made.Object;
        };
        OnReleaseCellItem = Pool.AbandonImmediate;
    }

    public void Show(int count, bool fromTop = false)
    {
        this.count = count;
        RefreshAll(fromTop);
    }
}

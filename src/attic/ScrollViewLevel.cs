using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Fills the pages and cells of a `ScrollViewLevel`.</summary>
public interface IScrollViewLevel
{
    void OnUpdatePage(int pageIndex, Element target);

    /// <summary>`levelIndex` counts the cells of one page, from 0.</summary>
    void OnUpdateLevel(int pageIndex, int levelIndex, Element target);
}

/// <summary>Pages side by side, each a grid of equal cells. It's added to a scroll view that has a <see cref="HorizontalScrollViewSnap"/>.</summary>
public sealed class ScrollViewLevel : Component
{
    readonly List<Element> pages = [], pool = [];
    IScrollViewLevel? listener;

    public SceneObject? EventListener { get; set; }

    /// <summary>Makes a page. If it's null, a page is an empty element as large as the view.</summary>
    public Func<Element>? PageTemplate { get; set; }
    /// <summary>Makes what each cell holds. Nothing is built without it.</summary>
    public Func<Element>? LevelTemplate { get; set; }
    public int PageCount { get; set => field = Math.Max(0, value); }
    public int Width { get; set => field = Math.Max(0, value); }
    public int Height { get; set => field = Math.Max(0, value); }

    ScrollView view => (ScrollView)Object;

    public void Rebuild(int pageCount, int colCount, int rowCount)
    {
        (PageCount, Width, Height) = (pageCount, colCount, rowCount);
        Rebuild();
    }

    public void Rebuild()
    {
        foreach (var page in pool) page.Active = false;
        pages.Clear();
        if (LevelTemplate == null || Width == 0 || Height == 0) return;
        for (var p = 0; p < PageCount; p++)
        {
            if (pool.Find(static page => !page.Active) is not { } page)
            {
                page = PageTemplate?.Invoke() ?? new Element { Size = view.Size };
                page.Name = $"Page {pool.Count}";
                page.Add(new Column { Stretch = true, Name = "Rows", Align = Align.Stretch });
                view.Content.Add(page);
                pool.Add(page);
            }
            page.Active = true;
            Arrange(page);
            pages.Add(page);
        }
        UpdateLevels();
        view.Get<HorizontalScrollViewSnap>()?.Refresh();
    }

    // Lays out a page's rows and cells. Those that aren't needed now are switched off and kept.
    void Arrange(Element page)
    {
        var (rows, cell) = (page.Children[^1], page.Size / new Vector2(Width, Height));
        for (var i = 0; i < Math.Max(Height, rows.Children.Count); i++)
        {
            if (i == rows.Children.Count) rows.Add(new Row());
            var row = (Row)rows.Children[i];
            (row.Name, row.Active, row.Height) = ($"Row {i}", i < Height, cell.Y);
            for (var j = 0; j < Math.Max(Width, row.Children.Count); j++)
            {
                if (j == row.Children.Count) row.Add(new Element());
                var column = (Element)row.Children[j];
                (column.Name, column.Active, column.Size) = ($"Col {j}", j < Width, cell);
                if (column.Children.Count > 0) continue;
                var level = LevelTemplate!();
                (level.Name, level.Anchor, level.Pivot) = ("Level", new(.5f), new(.5f));
                column.Add(level);
            }
        }
    }

    /// <summary>Hands every page and cell to the listener again.</summary>
    public void UpdateLevels()
    {
        listener ??= EventListener?.Get<IScrollViewLevel>();
        if (listener == null) return;
        for (var p = 0; p < pages.Count; p++)
        {
            listener.OnUpdatePage(p, pages[p]);
            foreach (var (r, row) in pages[p].Children[^1].Children.Index())
                foreach (var (c, column) in row.Children.Index()) listener.OnUpdateLevel(p, c + r * Width, (Element)column.Children[0]);
        }
    }
}

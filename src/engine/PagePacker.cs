namespace Glintmoor.Engine;

/// <summary>Places pictures on pages, row by row. The least room is wasted if pictures of the same height follow each other.</summary>
public sealed class PagePacker(int pageWidth, int pageHeight)
{
    const int Spot = 4;
    static readonly byte[] white = [.. Enumerable.Repeat((byte)255, Spot * Spot * 4)];

    readonly List<Page> pages = [];
    Page? open;
    int x, y, rowHeight;

    public IReadOnlyList<Page> Pages => pages;
    public Region White => (open ??= BeginNext()).White;

    /// <summary>What is too large gets a page of its own.</summary>
    public Region Add(int width, int height, ReadOnlySpan<byte> rgba)
    {
        if (width + 2 > pageWidth || height + 2 + Spot + 2 > pageHeight)
            return Put(Begin(Math.Max(width, Spot) + 2, height + 2 + Spot + 2), 0, Spot + 2, width, height, rgba);
        if (open != null) Wrap(width);
        if (open == null || y + height + 2 > pageHeight)
        {
            open = BeginNext();
            // Beside the white spot there may be no room.
            Wrap(width);
        }
        var region = Put(open, x, y, width, height, rgba);
        x += width + 2;
        rowHeight = Math.Max(rowHeight, height + 2);
        return region;
    }

    void Wrap(int width)
    {
        if (x + width + 2 > pageWidth) (x, y, rowHeight) = (0, y + rowHeight, 0);
    }

    Page BeginNext()
    {
        (x, y, rowHeight) = (Spot + 2, 0, Spot + 2);
        return Begin(pageWidth, pageHeight);
    }

    Page Begin(int width, int height)
    {
        var page = new Page(width, height);
        page.White = Put(page, 0, 0, Spot, Spot, white);
        pages.Add(page);
        return page;
    }

    static Region Put(Page page, int x, int y, int width, int height, ReadOnlySpan<byte> rgba)
    {
        page.Put(x + 1, y + 1, width, height, rgba);
        return new Region(page, x + 1, y + 1, width, height);
    }
}

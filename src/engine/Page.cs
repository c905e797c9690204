namespace Glintmoor.Engine;

/// A square of pixels (premultiplied RGBA) that art and letters share. The window uploads what changed.
public sealed class Page(int size)
{
    public int Size { get; } = size;
    public byte[] Pixels { get; } = new byte[size * size * 4];

    /// Rows that changed since the window last took them; empty when From reaches To.
    public int ChangedFrom { get; private set; } = size;
    public int ChangedTo { get; private set; }

    /// The window's texture for this page.
    public object? Texture { get; set; }

    /// The outermost pixels are repeated around it, against hairlines.
    public void Put(int x, int y, int width, int height, ReadOnlySpan<byte> rgba)
    {
        for (var row = -1; row <= height; row++)
        {
            var from = rgba.Slice(Math.Clamp(row, 0, height - 1) * width * 4, width * 4);
            var to = Pixels.AsSpan(((y + row) * Size + x - 1) * 4, (width + 2) * 4);
            from.CopyTo(to[4..]);
            from[..4].CopyTo(to);
            from[^4..].CopyTo(to[^4..]);
        }
        ChangedFrom = Math.Min(ChangedFrom, y - 1);
        ChangedTo = Math.Max(ChangedTo, y + height + 1);
    }

    public void Uploaded() => (ChangedFrom, ChangedTo) = (Size, 0);
}

/// A rectangle of a page, in pixels from its upper left corner.
public readonly record struct Region(Page Page, int X, int Y, int Width, int Height);

/// Places pictures on pages, row by row.
public sealed class PagePacker(int pageSize = 2048)
{
    readonly List<Page> pages = [];
    int x, y, rowHeight;

    public IReadOnlyList<Page> Pages => pages;

    public Region Add(int width, int height, ReadOnlySpan<byte> rgba)
    {
        if (width + 2 > pageSize || height + 2 > pageSize)
        {
            var own = new Page(Math.Max(width, height) + 2);
            pages.Insert(0, own);
            return Put(own, 1, 1, width, height, rgba);
        }
        if (pages.Count == 0 || x + width + 2 > pageSize) NextRow();
        if (pages.Count == 0 || y + height + 2 > pageSize)
        {
            pages.Add(new Page(pageSize));
            x = y = rowHeight = 0;
        }
        var region = Put(pages[^1], x + 1, y + 1, width, height, rgba);
        x += width + 2;
        rowHeight = Math.Max(rowHeight, height + 2);
        return region;
    }

    void NextRow()
    {
        x = 0;
        y += rowHeight;
        rowHeight = 0;
    }

    static Region Put(Page page, int x, int y, int width, int height, ReadOnlySpan<byte> rgba)
    {
        page.Put(x, y, width, height, rgba);
        return new Region(page, x, y, width, height);
    }
}

/*
 * Packs four pictures at a time for many sizes, and checks that the patches a page reports stay
 * inside it and don't overlap.
 */
namespace Glintmoor.Engine.Tests;

public sealed class PagePackerTests
{
    /// <summary>With these sizes some pictures just fit beside each other on a page, and some just don't.</summary>
    [Fact]
    public void Every_picture_lies_inside_its_page_and_on_no_other()
    {
        for (var size = 40; size <= 66; size++)
            foreach (var height in new[] { 9, 50, 54, 55, 62 })
            {
                var packer = new PagePacker(64, 64);
                // Widths alternate between `size` and 20, so at 44 a pair is exactly as wide as
                // the page. Each pixel has four bytes.
                for (var i = 0; i < 4; i++) packer.Add(i % 2 == 0 ? size : 20, height, new byte[size * height * 4]);
                foreach (var page in packer.Pages)
                {
                    var news = page.TakeNews();
                    Assert.All(news, p => Assert.True(
                        p.X >= 0 && p.Y >= 0 && p.X + p.Width <= page.Width && p.Y + p.Height <= page.Height,
                        $"{size} x {height}: {p.X} {p.Y} {p.Width} {p.Height}"));
                    Assert.DoesNotContain(news, a => news.Any(b => a != b && Meet(a, b)));
                }
            }
    }

    /// <summary>
    /// The comparisons are strict, so patches that merely share an edge don't meet.
    /// </summary>
    static bool Meet(Page.Patch a, Page.Patch b) =>
        a.X < b.X + b.Width && b.X < a.X + a.Width
        && a.Y < b.Y + b.Height && b.Y < a.Y + a.Height;
}

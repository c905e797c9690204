/*
 * Checks the scrolling views: a list that makes just the rows in sight, pages that snap into
 * place, and drags that must go to the right one of two nested views. The tests lay out their
 * views in a Canvas and move them by setting the offset, by calling the snap component or by
 * reported pointer events. Ticks after a movement let the view come to rest before its place is
 * compared.
 */
using Glintmoor.Game.Attic;
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Tests.Toolkit;

public class ScrollTests
{
    /// <summary>
    /// Feeds the list with 100 rows of 100 units each and keeps those now shown, sorted by index,
    /// so the first and last key are the ends of the visible range.
    /// </summary>
    sealed class Rows : IAutoContentGenerator
    {
        public readonly SortedDictionary<int, Element> Shown = [];
        public float GetTotalSize() => 100 * 100;
        public float GetSize(int index) => 100;
        public Element OnInstantiate() => new() { Size = new(50, 100) };
        public void OnUpdateItemInfo(int index, Element createdObject) => Shown[index] = createdObject;

        public void OnRelease(Element createdObject)
        {
            // The list hands back only the element, so its index has to be searched for. An
            // element that isn't shown would throw here.
            Shown.Remove(Shown.First(s => s.Value == createdObject).Key);
            createdObject.Destroy();
        }
    }

    [Fact]
    public void A_long_list_makes_only_the_rows_in_sight_each_at_its_place()
    {
        using var world = new World();
        world.Run(() =>
        {
            var (view, rows) = (new ScrollView(new Element { Width = 300 }) { Size = new(300, 450) }, new Rows());
            var list = new VerticalAutoContent { viewRect = view };
            view.Content.Add(list);
            world.Add(new Canvas { Children = [view] });
            list.SetGenerator(rows);
            // The view is 450 high: at offset 120 it shows 120 to 570, which touches rows 1 to 5.
            // The jumps go far ahead and back, and 9550 is the very end, where no row 100 may
            // appear.
            foreach (var (offset, first, last) in new[] { (0, 0, 4), (120, 1, 5), (5030, 50, 54), (40, 0, 4), (9550, 95, 99) })
            {
                view.Offset = new(0, offset);
                list.UpdateItems();
                Assert.Equal((first, last, last - first + 1), (rows.Shown.Keys.First(), rows.Shown.Keys.Last(), rows.Shown.Count));
                // The place is the centre of the row, counted downwards from the top: row 3 lies
                // at -350.
                Assert.All(rows.Shown, row => Assert.Equal(-100 * row.Key - 50, row.Value.AnchoredPosition.Y));
            }
        });
    }

    [Fact]
    public void A_row_of_pages_glides_until_one_stands_in_the_middle()
    {
        using var world = new World();
        world.Run(() =>
        {
            var view = new ScrollView(new Row()) { Size = new(300, 200), Horizontal = true, Vertical = false };
            var snap = new HorizontalScrollViewSnap();
            var grid = new ScrollViewLevel { LevelTemplate = static () => new Element() };
            var heard = new List<int>();
            snap.OnChangeItem += (index, _) => heard.Add(index);
            world.Add(new Canvas { Children = [view.With(snap, grid)] });
            grid.Rebuild(3, 2, 2);
            // Five turns are heard as four changes, since the third Next is already at the last
            // page and reports nothing.
            foreach (var turn in new Action[]
            {
                () => snap.Next(false),
                () => snap.Next(false),
                () => snap.Next(false),
                () => snap.Prev(false),
                () => snap.Move(0, true),
            })
            {
                turn();
                world.Tick(40);
            }
            Assert.Equal([1, 2, 1, 0], heard);
            snap.Next(false);
            world.Tick(40);
            Assert.Equal(new Vector2(300, 0), view.Offset);

            // A quick swipe turns one page, however short it is. After a slow drag the nearest page comes.
            foreach (var (way, ticks, index) in new[] { (-60, 5, 2), (100, 30, 2), (200, 30, 1), (60, 5, 0), (60, 5, 0) })
            {
                // The pages are 300 wide and the start is page 1. The slow drag of 100 is less
                // than half a page and falls back to page 2, while 200 reaches page 1. The last
                // swipe finds no page before 0 and stays.
                Drag(view.Bounds.Center, new(way, 0), ticks);
                world.Tick(60);
                Assert.Equal((index, 300 * index), (snap.CurrentIndex, view.Offset.X));
            }
        });
    }

    /// <summary>
    /// Moves the pointer in equal steps, one per tick, so fewer ticks mean a faster swipe. It needs
    /// a running world, as it takes the input and the clock from there.
    /// </summary>
    static void Drag(Vector2 from, Vector2 way, int ticks)
    {
        var input = Input.Current;
        _ = Pointer.Current;
        input.Report(new(InputKind.PointerDown, from, 1));
        for (var i = 1; i <= ticks; i++)
        {
            // The last step has i equal to ticks and lands exactly where the pointer is then
            // lifted.
            input.Report(new(InputKind.PointerMove, from + way * i / ticks));
            World.Current.Tick();
        }
        input.Report(new(InputKind.PointerUp, from + way, 1));
        World.Current.Tick();
    }

    [Fact]
    public void A_drag_across_a_list_turns_the_page_around_it()
    {
        using var world = new World();
        world.Run(() =>
        {
            var pager = new ScrollPage { Width = 640, Height = 1136, Pages = [new(), new()] };
            var list = new SimpleScrollView(new Element { Width = 600, Height = 4000 }) { Size = new(600, 1000) };
            pager.Pages[0].Add(list.With(new SecondScrollView { otherScrollView = pager }));
            world.Add(new Canvas { Children = [pager] });
            world.Tick();
            // The larger direction decides who gets the drag: upright ones scroll the list,
            // sideways ones turn the page and leave the list where it was. The last drag shows
            // that the list works again after the pages were turned.
            foreach (var (x, y, page, scrolls) in new[] { (5, 200, 0, true), (-200, 10, 1, false), (200, 10, 0, false), (0, 100, 0, true) })
            {
                var before = list.Offset.Y;
                Drag(new(320, 500), new(x, y), 10);
                world.Tick(100);
                Assert.Equal((page, scrolls, true), (pager.CurrentIndex, list.Offset.Y > before, list.enabled));
            }
        });
    }

    /// <summary>
    /// The pages stand 100 apart, so a way of 130 ends on page 1 and 260 on page 2, the last. A
    /// single page has no neighbour and returns to 0.
    /// </summary>
    [Theory]
    [InlineData(3, 130, 1), InlineData(3, 260, 2), InlineData(1, 60, 0)]
    public void A_drag_pulls_in_page_after_page(int pages, float way, int last)
    {
        using var world = new World();
        world.Run(() =>
        {
            var root = new Element { Children = [.. Enumerable.Range(0, pages).Select(static i => new Element { X = i * 100 })] };
            var view = new Attic.Older.ScrollView { itemRoot = root };
            world.Add(new Canvas { Children = [new Element { Stretch = true, TakesTouch = true, Children = [root] }.With(view)] });
            world.Tick();
            _ = Pointer.Current;
            Input.Current.Report(new(InputKind.PointerDown, new(400, 500), 1));
            // Goes 10 units per tick, so the pointer passes several pages within one drag.
            for (var x = 0; x <= way; x += 10)
            {
                Input.Current.Report(new(InputKind.PointerMove, new(400 - x, 500)));
                world.Tick();
            }
            // A single page follows half as far as the pointer.
            if (pages == 1) Assert.Equal(-way / 2, root.X, 3);
            Input.Current.Report(new(InputKind.PointerUp, new(400 - way, 500), 1));
            world.Tick(60);
            // The root moves against the index: on page 2 it rests at -200.
            Assert.Equal((last, -100 * last), (view.currentIndex, root.X));
        });
    }
}

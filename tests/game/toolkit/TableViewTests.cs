/*
 * Checks that long lists show only the cells near the visible part and use those that leave it
 * again. Owner plays the caller: the view takes cells from it and gives them back through the
 * callbacks that Make connects, and its counters tell how many were made and how many are out. The
 * last test asks the same of RowList, which fills its own rows from a list of names.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Tests.Toolkit;

public class TableViewTests
{
    /// <summary>
    /// A cell is made only when Free is empty, so Made is the largest number that was out at once.
    /// Shown falls to 0 only when as many cells came back as were taken.
    /// </summary>
    sealed class Owner
    {
        public readonly Stack<Element> Free = new();
        public int Made, Shown;

        public Element Take(int index)
        {
            Shown++;
            if (Free.TryPop(out var cell)) return cell;
            Made++;
            return new Element { Width = 160, Height = 100 };
        }

        public void GiveBack(Element cell)
        {
            Shown--;
            Free.Push(cell);
        }
    }

    /// <summary>
    /// Three cells and two gaps fill the width exactly, 3 × 160 + 2 × 10 = 500, which gives three
    /// to a row. Rows follow each other every 120 units.
    /// </summary>
    static TableView Make(Owner owner, int count, ItemAlign align = ItemAlign.LeftOrTop) => new()
    {
        Width = 500, Height = 600, spacing = new(10, 20), itemAlign = align,
        OnGetTotalCellItemCount = () => count, OnGetCellItemSize = _ => new(160, 100),
        OnGetCellItem = owner.Take, OnReleaseCellItem = owner.GiveBack,
    };

    [Fact]
    public void Cells_stand_in_rows_from_the_start_of_the_list()
    {
        using var world = new World();
        world.Run(() =>
        {
            var view = Make(new(), 10);
            world.Add(new Canvas { Children = [view] });
            view.RefreshAll();
            // Ten cells need four rows: 4 × 100 + 3 × 20 = 460.
            Assert.Equal(new Vector2(500, 460), view.Content.Size);
            // Item 5 is the third in the second row. X is its left edge, 2 × 170; Y is its middle,
            // 120 + 50 below the top.
            Assert.Equal(new Vector2(340, -170), view.GetListItem(5)!.AnchoredPosition);
            // An index past the end is held to the last row, whose top is 3 × 120 down.
            Assert.Equal(-360, view.GetGroupRect(99).Y);

            var chat = Make(new(), 2, ItemAlign.RightOrBottom);
            world.Add(new Canvas { Children = [chat] });
            chat.RefreshAll();
            // A list aligned to the bottom puts its only row there, so the middle of a cell is 50
            // above the edge.
            Assert.Equal(chat.WorldCorners.BottomLeft.Y + 50, chat.GetListItem(0)!.WorldPosition.Y, 1f);
        });
    }

    [Fact]
    public void Ten_thousand_rows_scroll_with_a_handful_of_cells_and_no_garbage()
    {
        using var world = new World();
        world.Run(() =>
        {
            var owner = new Owner();
            var view = Make(owner, 30000);
            world.Add(new Canvas { Children = [view] });
            view.RefreshAll(true, 15000);
            Assert.Equal(-view.GetGroupRect(15000).Y, view.Offset.Y);
            void Scroll(float by)
            {
                for (var i = 0; i < 400; i++) view.Offset += new Vector2(0, by);
            }
            Scroll(37);
            Scroll(-37);
            // The scrolls there and back come first, so that cells and buffers exist before memory
            // is counted. The limit then allows 100 bytes for each of the 400 steps.
            var before = GC.GetAllocatedBytesForCurrentThread();
            Scroll(37);
            Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 400 * 100);
            // The height of 600 shows five or six rows, 15 to 18 cells; the upper limit leaves
            // room for two more rows.
            Assert.InRange(owner.Made, 18, 24);
            Assert.InRange(owner.Shown, 15, 24);
            view.FocusItem(29999, 1, .5f);
            world.Tick(40);
            Assert.Equal(view.MaxOffset.Y, view.Offset.Y, 1f);
            Assert.NotNull(view.GetListItem(29999));
            view.ClearAllCells();
            Assert.Equal(0, owner.Shown);
        });
    }

    sealed class NameRow : Element, IRow<string>
    {
        readonly Label text = new("");
        public string Text => text.Text;
        public NameRow() => Add(text);
        public void Show(string name) => text.Text = name;
    }

    [Fact]
    public void Rows_of_a_list_are_used_again_for_what_comes_into_sight()
    {
        using var world = new World();
        world.Run(() =>
        {
            var list = new RowList<NameRow, string>(84) { Width = 500, Height = 600 };
            world.Add(new Canvas { Children = [list] });
            // Rows that aren't in use can stay among the children, so inactive ones are left out.
            // The order comes from the position, because reused rows needn't lie in order.
            string[] Seen() =>
                [.. from row in list.Content.Children.OfType<NameRow>() where row.Active orderby -row.AnchoredPosition.Y select row.Text];
            list.Show([.. Enumerable.Range(0, 1000).Select(static i => $"Player {i}")]);
            list.FocusItem(500);
            Assert.Contains("Player 503", Seen());
            Assert.InRange(list.Content.Children.Count, 7, 20);
            // The list is far down when it shrinks to two names: it has to come back to them and
            // hide the rows left over.
            list.Show(["Ann", "Ben"]);
            Assert.Equal(["Ann", "Ben"], Seen());
        });
    }
}

/*
 * Shows parts of the interface by themselves, without starting play: messages and an alert, the
 * notice of a second start, and a long list in a pager. Each stop builds or calls its subject
 * inside visitor.Run, then waits, drags and takes pictures from outside, so that the game can go
 * on drawing in between.
 */
using Glintmoor.Device;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Shell;

namespace Glintmoor.Tour;

static class PlatformStops
{
    [Stop("messages", 5)]
    static void Messages(Visitor visitor)
    {
        visitor.Run(() =>
        {
            var stage = new Canvas { Children = [new Image("bg-lobby") { TakesTouch = false }] };
            visitor.World.Add(stage);
            MessageBoxAnim.Show("Your ID Copied!", 1000, 50);
            var notice = Pool.GetItem<UIVolidateText>("UIVolidateText", stage)!;
            notice.Object.Position = new(320, 420);
            notice.Init("Open at level 20", new(0, 100), 3);
            var outline = new DashBound { blockScale = 70, lineWidth = 9, round = 18, Position = new(110, 110) };
            // The first nine cells surround a hole at (1, 1) and have a tail at (3, 2), and the
            // last two stand apart in column 5. One outline thus has to draw an inner edge and two
            // separate shapes.
            outline.SetBlockPositions(
                [new(0, 0), new(1, 0), new(2, 0), new(0, 1), new(2, 1), new(0, 2), new(1, 2), new(2, 2), new(3, 2), new(5, 0), new(5, 1)]);
            outline.AnimateTex();
            stage.Add(outline);
        });
        visitor.Wait(.8);
        visitor.Photograph("toast");
        visitor.Wait(3);
        visitor.Run(() => Phone.Current.ShowAlert(
            "Hello",
            "A long message of the maker that needs more than one line to say what it has to say.",
            "OK",
            "Later",
            _ => { }));
        visitor.Wait(.3);
        visitor.Photograph("alert");
    }

    [Stop("second-start", 5)]
    static void SecondStart(Visitor visitor)
    {
        visitor.Run(Startup.Refuse);
        visitor.Wait(.3);
        visitor.Photograph();
    }

    [Stop("lists", 6)]
    static void Lists(Visitor visitor)
    {
        TableView list = null!;
        ScrollPage pager = null!;
        visitor.Run(() =>
        {
            // Holds rows that the list has released, for use under another index. The 10000 items
            // thus need only about as many cards as fit in view: 900 / (96 + 12) is a little over
            // 8.
            var free = new Stack<Element>();
            list = new TableView
            {
                Width = 560, Height = 900, spacing = new(0, 12),
                OnGetTotalCellItemCount = static () => 10000,
                OnGetCellItemSize = static _ => new(560, 96),
                OnGetCellItem = i =>
                {
                    // A reused row still shows its old number, so the text is set below for new
                    // and reused rows alike. Index 0 reads "Row 1".
                    if (!free.TryPop(out var row))
                        row = new Card("row-card")
                        {
                            Width = 560, Height = 96,
                            Children = [new Label("", TextStyle.Heading) { Name = "Text" }],
                        };
                    ((Label)row.Find("Text")!).Text = $"Row {i + 1}";
                    return row;
                },
                OnReleaseCellItem = free.Push,
            };
            pager = new ScrollPage(useIndicator: true)
            {
                Width = 640, Height = 980,
                Pages = [new Element { Children = [list] }, new Element { Children = [new PopupPanel(500, 500)] }],
            };
            visitor.World.Add(new Canvas { Children = [new Image("bg-lobby") { TakesTouch = false }, pager] });
            // Comes last, when the callbacks are set and the list is in the world by way of pager
            // and canvas.
            list.RefreshAll(true, 5000);
        });
        // Goes 280 along the list and only 10 across, so the list should scroll. The later drag
        // goes 370 across and 20 along, and should turn the page instead.
        visitor.Drag(new(320, 700), new(330, 420));
        visitor.Wait(1);
        visitor.Photograph();
        visitor.Drag(new(520, 600), new(150, 620));
        visitor.Photograph("next-page");
    }
}

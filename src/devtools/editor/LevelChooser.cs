/*
 * Lets the developer pick a level from cards on pages that turn sideways. `Show` keeps the shelves
 * and the open level, makes a button for each shelf with levels, and passes one shelf to `Turn`.
 * That rebuilds the grid and moves to a page. The grid fills its cards through `Filler`, which
 * reads `shown`, and the snap reports page changes to it for the heading. A click on a card ends
 * in `Chosen`.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>A sheet to choose a level, with twenty on a page, theme by theme.</summary>
sealed class LevelChooser : Element
{
    const int columns = 4, rows = 5, page = columns * rows;
    const float dots = 36;
    readonly Label heading = new("", TextStyle.Heading.At(26)) { Top = 96 };
    readonly Row shelves = new() { Top = 20, Spacing = 8, Name = "Shelves" };
    readonly ScrollView view =
        new(new Row()) { Left = 24, Right = 24, Top = 140, Bottom = 22, Horizontal = true, Vertical = false, Name = "Pages" };
    readonly HorizontalScrollViewSnap snap;
    readonly ScrollViewLevel grid;
    IReadOnlyList<LevelShelf> all = [];
    LevelShelf? shown;
    (string Theme, int Number) current;

    public LevelChooser()
    {
        TakesTouch = true;
        // The sheet names itself as listener below, but it's this component that implements the
        // callbacks.
        var filler = new Filler(this);
        Add<Component>(filler);
        snap = new()
        {
            EventListener = this,
            ItemIndicatorAlign = HorizontalScrollViewSnap.ITEM_INDICATOR_ALIGN.BOTTOM,
            IndicatorOffset = -4,
            SnapSpeed = .25f,
        };
        grid = new()
        {
            EventListener = this,
            PageTemplate = () => new Element { Width = view!.Size.X, Height = view.Size.Y - dots, Pivot = new(.5f, 0) },
            LevelTemplate = static () => new LevelCard(),
        };
        view.With(snap, grid);
        Children =
        [
            new Image("popup-panel") { Left = -6, Right = -6, Top = -6, Bottom = -14 },
            shelves, heading, view,
            new IconButton("icon-back", 56) { Left = 20, Top = 82, Name = "Before", Clicked = () => snap.Prev(false) },
            new IconButton("icon-next", 56) { Right = 20, Top = 82, Name = "After", Clicked = () => snap.Next(false) },
        ];
    }

    /// <summary>
    /// The sheet doesn't close itself. The page's `Open` does that once the developer agrees to
    /// leave the level.
    /// </summary>
    public Action<string, int>? Chosen { get; init; }

    /// <summary>
    /// Needs at least one shelf, since the first one is shown, even if it's empty, when no shelf
    /// with levels has the wanted theme.
    /// </summary>
    public void Show(IReadOnlyList<LevelShelf> shelves, string theme, int number)
    {
        (all, current) = (shelves, (theme, number));
        while (this.shelves.Children.Count > 0) DestroyNow(this.shelves.Children[0]);
        foreach (var shelf in shelves.Where(static s => s.Levels.Count > 0))
            this.shelves.Add(new Button(shelf.Title, ButtonStyle.Secondary)
            {
                Width = 180, Height = 56, TextSize = 22, Name = shelf.Theme,
                Clicked = () => Turn(shelf),
            });
        Turn(shelves.FirstOrDefault(s => s.Theme == theme && s.Levels.Count > 0) ?? shelves[0]);
    }

    void Turn(LevelShelf shelf)
    {
        // Must be set before the grid is rebuilt, because filling a card reads it.
        shown = shelf;
        foreach (var button in shelves.Children.OfType<Button>())
            button.Style = button.Name == shelf.Theme ? ButtonStyle.Gold : ButtonStyle.Secondary;
        // Rounds up: 41 levels give (41 + 19) / 20 = 3 pages, and none give 0.
        grid.Rebuild((shelf.Levels.Count + page - 1) / page, columns, rows);
        // The open level's page: index 45 is on page 2, counted from 0. A level that isn't found
        // gives -1, which becomes page 0.
        var at = shelf.Theme == current.Theme ? Math.Max(0, shelf.Levels.ToList().FindIndex(l => l.Number == current.Number)) / page : 0;
        snap.Move(at, true);
        Tell(at);
    }

    void Tell(int index)
    {
        // The pattern needs two levels or more. A page with one or none shows the shelf's title
        // instead.
        if (shown?.Levels.Skip(index * page).Take(page).ToArray() is [var first, .., var last])
            heading.Text = $"{first.Number} to {last.Number}";
        else heading.Text = shown?.Title ?? "";
    }

    // Fills the cards, and updates the heading when another page is shown.
    sealed class Filler(LevelChooser chooser) : Component, IScrollViewSnap, IScrollViewLevel
    {
        public void OnChangeItem(int itemIndex, Element item) => chooser.Tell(itemIndex);
        public void OnUpdateItem(int itemIndex, Element item) { }
        public void OnUpdatePage(int pageIndex, Element target) { }

        public void OnUpdateLevel(int pageIndex, int levelIndex, Element target)
        {
            var card = (LevelCard)target;
            // Past the shelf's end this gives a default entry, whose number 0 hides the card. With
            // 41 levels, the last page shows one card.
            var level = chooser.shown!.Levels.ElementAtOrDefault(pageIndex * page + levelIndex);
            card.Active = level.Number > 0;
            if (!card.Active) return;
            var isOpen = chooser.current == (chooser.shown.Theme, level.Number);
            // The number is fixed when the card is filled, but the theme is read on the click.
            card.Show(level.Number, level.Name, isOpen, () => chooser.Chosen?.Invoke(chooser.shown.Theme, level.Number));
        }
    }
}

/// <summary>The button that opens a level.</summary>
sealed class LevelCard : Button
{
    readonly Label number, name;
    readonly Image plate;

    public LevelCard() : this(new Element { Stretch = true }) { }

    LevelCard(Element face) : base(face)
    {
        (Width, Height) = (134, 122);
        face.Add(plate = new Image("card") { Stretch = true, TakesTouch = false });
        face.Add(number = new Label("", TextStyle.Heading.At(28)) { Top = 12 });
        face.Add(name = new Label("", TextStyle.Body.At(16)) { Top = 48, Width = 116, Height = 56, Wraps = true, ReadsTags = false });
    }

    /// <summary>
    /// Sets all that differs between levels, so that a card can be filled again.
    /// </summary>
    public void Show(int level, string title, bool isOpen, Action open)
    {
        (number.Text, name.Text, Clicked) = ($"{level}", title, open);
        plate.Sprite = Sprites.Find(isOpen ? "card-selected" : "card");
    }
}

/*
 * Turns a small line-based markup into a scrolling popup page. Showing a matter builds the whole
 * page at once: its text is split into lines, the lines are gathered into cards, and the finished
 * column goes into a scroll view inside a canvas that the world then holds. Presses on buttons and
 * on links in the text both end in `Follow`, which prefers the matter's own actions to opening the
 * link. While the page is enabled it also listens to the keys, and leaving destroys the canvas.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Device;

/// <summary>
/// Something to read. "## " begins a card with a heading, "- " a point of a list, "! " a row of pictures,
/// "! name | text" a picture with its sentence, and "> name | text" is a button.
/// Every other line is a paragraph, with the tags that labels know.
/// </summary>
public sealed record ReadingMatter(string Title, string Text)
{
    /// <summary>What a button or a link does. Those that lead to the web need no entry.</summary>
    public IReadOnlyDictionary<string, Action> Actions { get; init; } = new Dictionary<string, Action>();
}

/// <summary>Shows a `ReadingMatter` in front of everything else. The page scrolls by wheel, drag and keys.</summary>
sealed class ReadingPage : Dialog
{
    public const int InFront = 32000;
    /// <summary>
    /// `Inner` is `Width` less a card's side padding: 552 - 30 - 30 = 492.
    /// </summary>
    const float Width = 552, Inner = 492, PictureSize = 66, TwoLines = 45, SeenAgain = 90;

    readonly ReadingMatter matter;
    readonly ScrollView view;

    public static void Show(ReadingMatter matter) => World.Current.Add(new ReadingPage(matter).Screen);

    ReadingPage(ReadingMatter matter)
    {
        // Must come before `Cards`, which reads the field and not the parameter.
        this.matter = matter;
        view = new ScrollView(Cards()) { Left = 24, Right = 24, Top = PopupFrame.PageTop, Bottom = PopupFrame.PageBottom, Name = "Text" };
        Screen = new Canvas
        {
            Name = "Reading", Layer = SortingLayer.Popup, Order = InFront, Survives = true,
            Children =
            [
                new Shade { Opacity = .88f, Clicked = Leave },
                new PopupPanel(600, 1010)
                {
                    Y = -14,
                    Children =
                    [
                        view,
                        // Hides lines before they would pass behind the title.
                        new Image("page-mist") { Left = 18, Right = 18, Top = PopupFrame.PageTop, Height = 60, TakesTouch = false },
                        new PopupFrame(),
                        new Ribbon(matter.Title) { Top = -50 },
                        new CloseButton { Top = -26, Right = -14, Name = "CloseReading", Clicked = Leave },
                    ],
                },
            ],
        }.With(this);
    }

    SceneObject Screen { get; }

    Column Cards()
    {
        var all = new Column { Width = Width, Spacing = 14, Padding = new(0, 59, 0, 14) };
        Column? card = null;
        foreach (var line in matter.Text.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            // The first line opens a card even without a heading, so `card` is never null below.
            // Blank lines are dropped by the split, and a text without lines gives no cards.
            if (card == null || line.StartsWith("## ")) all.Add(card = Card());
            card.Add(Piece(line));
        }
        return all;
    }

    /// <summary>
    /// The background ignores the layout, so it lies behind the pieces and isn't stacked as one of
    /// them.
    /// </summary>
    static Column Card() => new()
    {
        Width = Width, Spacing = 10, Padding = new(30, 20, 30, 24),
        Children = [new Image("card") { Stretch = true, IgnoresLayout = true, TakesTouch = false }],
    };

    /// <summary>
    /// Order matters: "! name | text" must be tried before the plain "! ", which would take it as a
    /// list of picture names. Both forms with a bar need exactly two parts. A "&gt; " line with any
    /// other number falls through to a paragraph and shows its marker.
    /// </summary>
    Element Piece(string line) => line[..Math.Min(2, line.Length)] switch
    {
        "##" => new Label(line[3..], TextStyle.Heading.At(28)) { Width = Inner, Wraps = true },
        "! " when line[2..].Split('|', StringSplitOptions.TrimEntries) is [var name, var text] => new Row
        {
            Width = Inner, Spacing = 16, Justify = Align.Start,
            Children = [Picture(name), Text(text, Inner - PictureSize - 16)],
        },
        "! " => new Row { Spacing = 14, Children = [.. line[2..].Split(' ').Select(Picture)] },
        "> " when line[2..].Split('|', StringSplitOptions.TrimEntries) is [var name, var text] =>
            new Button(text, ButtonStyle.Secondary) { Width = 330, Height = 76, Name = name, Clicked = () => Follow(name) },
        "- " => new Row
        {
            Width = Inner, Spacing = 10, Align = Align.Start, Justify = Align.Start,
            Children =
            [
                new Image("star-on") { Width = 22, Height = 26, TakesTouch = false, KeepsAspect = true },
                Text(line[2..], Inner - 32),
            ],
        },
        _ => Text(line, Inner),
    };

    static Image Picture(string name) => new(name) { Width = PictureSize, Height = PictureSize, KeepsAspect = true, TakesTouch = false };

    /// <summary>
    /// Callers pass what their row leaves over: beside a picture 492 - 66 - 16 = 410, beside a star
    /// 492 - 22 - 10 = 460.
    /// </summary>
    LinkedText Text(string text, float width) =>
        new(text, TextStyle.Body.At(22)) { Width = width, Wraps = true, Align = Align.Start, Pressed = Follow };

    /// <summary>
    /// An entry in `Actions` wins, even if the phone could open the same link. With neither, the
    /// press does nothing.
    /// </summary>
    void Follow(string link)
    {
        if (matter.Actions.TryGetValue(link, out var action)) action();
        else if (Phone.Current.CanOpen(link)) Phone.Current.Open(link);
    }

    protected override void Leave() => SceneObject.Destroy(Screen);

    protected override void OnEnable()
    {
        base.OnEnable();
        Input.Current.Happened += Take;
    }

    protected override void OnDisable()
    {
        // Pairs with `OnEnable`. Otherwise the input's event would keep calling a page that's
        // gone.
        Input.Current.Happened -= Take;
        base.OnDisable();
    }

    // Scrolls by keys. The event repeats while a key is held.
    void Take(InputEvent happened)
    {
        if (happened.Kind != InputKind.KeyDown || !Input.Current.HasKeys(this)) return;
        // Positive is towards the end. A page step keeps 90 units in sight: a view 800 high moves
        // by 710. Home and End ask for the full content height, which is at least the way to
        // either edge, and leave it to `ScrollBy` to stop there.
        var way = happened.Key switch
        {
            Key.Down => TwoLines,
            Key.Up => -TwoLines,
            Key.PageDown or Key.Space => view.Size.Y - SeenAgain,
            Key.PageUp => SeenAgain - view.Size.Y,
            Key.Home => -view.Content.Size.Y,
            Key.End => view.Content.Size.Y,
            _ => 0,
        };
        if (way != 0) view.ScrollBy(new(0, way));
    }
}

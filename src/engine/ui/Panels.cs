namespace Glintmoor.Engine.Ui;

/// <summary>The cream page on which popups stand.</summary>
public sealed class PopupPanel : Element
{
    public PopupPanel(float width, float height)
    {
        Width = width;
        Height = height;
        TakesTouch = true;
        Add(new Image("popup-panel") { Left = -14, Right = -14, Top = -10, Bottom = -18, Name = "Panel", IgnoresLayout = true });
    }
}

/// <summary>
/// The frame of a `PopupPanel`, drawn once more in front of a list that scrolls behind it.
/// `PageTop` and `PageBottom` are the distances of the page inside the frame from the panel's edges.
/// </summary>
public sealed class PopupFrame : Element
{
    public const float PageTop = 17, PageBottom = 16;

    public PopupFrame()
    {
        Stretch = true;
        Add(new Image("popup-frame") { Left = -14, Right = -14, Top = -10, Bottom = -18, TakesTouch = false });
    }
}

/// <summary>The ribbon with a popup's title.</summary>
public sealed class Ribbon : Element
{
    readonly Label label, tag;
    readonly Image band;
    readonly Row plate;

    public Ribbon(string text, string sprite = "popup-ribbon")
    {
        Width = 400;
        Height = 100;
        Add(band = new Image(sprite) { Stretch = true, TakesTouch = false });
        Add(label = new Label(text, TextStyle.Title.At(42)) { Left = 84, Right = 84, Top = 8, Bottom = 26 });
        Add(plate = new Row
        {
            Top = -17, Height = 36, Padding = new(20, 0, 20, 0), Active = false,
            Children =
            [
                new Image("ribbon-tag") { Stretch = true, IgnoresLayout = true, TakesTouch = false },
                tag = new Label("", TextStyle.Label.At(18)),
            ],
        });
    }

    /// <summary>The title. If it has two lines, the letters are smaller.</summary>
    public string Text
    {
        get => label.Text;
        set
        {
            label.Text = value;
            label.Style = TextStyle.Title.At(value.Contains('\n') ? 25 : 42);
        }
    }

    /// <summary>A word on a small plate at the ribbon's upper edge; empty for none.</summary>
    public string Tag
    {
        set
        {
            tag.Text = value;
            plate.Active = value.Length > 0;
        }
    }

    public string Sprite { set => band.Sprite = Sprites.Find(value); }
}

public sealed class CloseButton : Button
{
    public CloseButton() : base(new Image("button-close") { TakesTouch = false }) => TakesDoubleAsOne = true;
}

/// <summary>A raised card, or a sunken field, that holds other elements.</summary>
public sealed class Card : Element
{
    readonly Image plate;

    public Card(string sprite = "card")
    {
        TakesTouch = true;
        Add(plate = new Image(sprite) { Stretch = true, TakesTouch = false, IgnoresLayout = true });
    }

    public string Sprite { set => plate.Sprite = Sprites.Find(value); }
}

/// <summary>Darkens the whole window behind a popup or a dialog.</summary>
public sealed class Shade : Plane, IPressable
{
    public static readonly Color Night = "#150b38";
    const double Lifts = .18;

    public Shade() => (Width, Height, Tint) = (Screen.Widest, Screen.Highest, Night);

    /// <summary>Lets the dark fade away after a screen has gone: `copy`, which looks like its shade, stays for a moment and catches no clicks.</summary>
    public static void Lift(Canvas screen, Element copy)
    {
        copy.TakesTouch = false;
        var rest = new Canvas { Name = "Lifting", Layer = screen.Layer, Order = screen.Order, Survives = true, Children = [copy] };
        Engine.World.Current.Add(rest);
        rest.FadeTo(0, Lifts).OnComplete(rest.Destroy);
    }

    public Action? Clicked { get; set; }
    public bool DoesSomething => Clicked != null;
    public void OnPointerClick(PointerEvent e) => Clicked?.Invoke();
}

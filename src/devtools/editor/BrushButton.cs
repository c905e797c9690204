/*
 * Builds what the level editor's palette consists of: a toggle for a brush, a panel with its
 * variants, and a number field with arrows. `BrushButton.Make` attaches the `LEItem` and an
 * `EditItem` to the toggle, and a choice in `VariantPanel` finds its way back to the button's
 * picture through them. `Make` has to run before the panel is built, because it creates the
 * `passParamTextField` by which the panel decides whether to offer a `Stepper`.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>A brush on the palette: its picture in a field, and its name below.</summary>
sealed class BrushButton : Toggle
{
    readonly Image field = new("hud-well") { Top = 2, Width = 66, Height = 62, TakesTouch = false };

    Label title = null!;

    public static BrushButton Make(LEItem item, ToggleGroup group)
    {
        // Takes the item's own image, which must not be null. `EditItem.OnSubSelected` looks for
        // the name "Icon" when it swaps the picture, so the name has to stay.
        var icon = item.icon!;
        (icon.Name, icon.Width, icon.Height, icon.Top, icon.TakesTouch) = ("Icon", 48, 48, 9, false);
        icon.KeepsAspect = true;
        var button = new BrushButton { Group = group, Name = item.ObjectName.Length > 0 ? item.ObjectName : item.Title };
        button.Add(button.field);
        button.Add(icon);
        // Runs at most once: a piece gets a copy of its first sub image, and other types get none.
        foreach (var above in item.subImages.Take(item.Type == LEItem.TYPE.PIECE ? 1 : 0))
        {
            var layer = above.Copy();
            (layer.Top, layer.Width, layer.Height) = (7, 52, 52);
            button.Add(layer);
        }
        // A fold in the corner tells of variants.
        if (item.Event_btn_index.Length > 1)
            button.Add(new Image("cell-fold") { Top = 48, Left = 54, Width = 14, Height = 14, TakesTouch = false });
        // With a parameter of 0 no label is made here, and the variant panel then leaves out its
        // stepper.
        if (item.passParameter > 0)
            button.Add(item.passParamTextField = new Label($"{item.passParameter}", TextStyle.Heading.At(16)) { Top = 27, X = -2 });
        button.title = new Label(item.Title, TextStyle.Label.At(16))
        {
            Top = 64, Width = 78, Height = 40, Wraps = true, VerticalAlign = Align.Start,
        };
        button.Add(button.title);
        var pictures = new EditItem
        {
            subImages = item.variantImages,
            IsOpen = () => item.variants is { Active: true },
            SetSubPanelActive = item.SetVariantsActive,
        };
        // Fires when the brush is switched off, too, and that is when `OnSelected` closes the
        // variants.
        button.Changed = _ => pictures.OnSelected();
        return button.With(item, pictures);
    }

    protected override void Show()
    {
        field.Sprite = Sprites.Find(IsOn ? "brush-on" : "hud-well");
        title.Style = TextStyle.Label.At(16).In(IsOn ? "#ffe27a" : "#ffffff");
    }
}

/// <summary>The variants of a brush, above the palette.</summary>
sealed class VariantPanel : Element
{
    const float each = 66;

    public VariantPanel(LEItem item)
    {
        // Three variants give a width of 3 * 66 + 32 = 230. The greater height makes room for the
        // stepper.
        var columns = Math.Min(8, item.Event_btn_index.Length);
        (Bottom, Width, Height) = (362, columns * each + 32, item.passParamTextField == null ? 98 : 158);
        Add(new Image("hud-plate") { Left = -6, Right = -6, Top = -7, Bottom = -10 });
        var row = new Row { Top = 14, Name = "Choices" };
        // `Zip` ends with the shorter list, so a number without a picture gets no button.
        foreach (var (at, (number, picture)) in item.Event_btn_index.Zip(item.variantImages).Index())
        {
            var icon = picture.Copy();
            (icon.Width, icon.Height, icon.KeepsAspect) = (54, 54, true);
            var face = new Element
            {
                Width = each, Height = each,
                Children = [new Image("hud-well") { Width = 62, Height = 62, TakesTouch = false }, icon],
            };
            row.Add(new Button(face)
            {
                Width = each, Height = each,
                Name = $"Variant {number}",
                Clicked = () => Choose(item, number, at),
            });
        }
        Add(row);
        if (item.passParamTextField != null)
            Add(new Stepper
            {
                Bottom = 18, Width = 220,
                Caption = "{0} moves",
                Value = item.PassParameter,
                Most = 99,
                Changed = value => item.PassParameter = value,
                Name = "Moves",
            });
    }

    /// <summary>
    /// `number` is the value from `Event_btn_index`, while `picture` is the position in
    /// `variantImages`, which `EditItem` holds as `subImages`. Swapping them would show the wrong
    /// picture or run past the array.
    /// </summary>
    static void Choose(LEItem item, int number, int picture)
    {
        item.Choose(number);
        item.Object.Require<EditItem>().OnSubSelected(picture);
        LevelEditorPage.Instance?.HideVariants();
    }
}

/// <summary>A number between two arrows, which go on while they're held; the wheel changes it, too.</summary>
sealed class Stepper : Element, IPointerDown, IPointerUp, IWheel
{
    readonly Label text = new("", TextStyle.Heading.At(20)) { Left = 26, Right = 26 };
    readonly Label less = new("–", TextStyle.Heading.At(24)) { Left = 10 };
    readonly Label more = new("+", TextStyle.Heading.At(24)) { Right = 9 };
    /// <summary>
    /// -1 while the left half is held, 1 for the right half, and 0 when nothing is held.
    /// </summary>
    int way;
    /// <summary>
    /// Both are in real time: when the next repeat is due, and when the press began.
    /// </summary>
    double next, since;

    public Stepper()
    {
        (Height, TakesTouch) = (38, true);
        foreach (var part in new Element[] { new Image("inset") { Stretch = true, TakesTouch = false }, text, less, more }) Add(part);
        Add<Component>(new Repeat(this));
    }

    public int Least { get; set; }
    public int Most { get; set; } = 1_000_000;
    public int Step { get; set; } = 1;

    /// <summary>The text around the number, as in "{0} moves". With `Names`, a name is shown instead.</summary>
    public string Caption { get; set { field = value; Show(); } } = "{0}";
    public Func<int, string>? Names { get; set { field = value; Show(); } }
    public Action<int>? Changed { get; set; }

    /// <summary>
    /// Clamps to the limits that hold at the moment of setting; changing `Least` or `Most` later
    /// leaves the number as it is. Setting it doesn't call `Changed`, which only `Go` does.
    /// </summary>
    public int Value
    {
        get;
        set
        {
            field = Math.Clamp(value, Least, Most);
            Show();
        }
    }

    void Show()
    {
        text.Text = Names?.Invoke(Value) ?? string.Format(System.Globalization.CultureInfo.InvariantCulture, Caption, Value);
        text.Opacity = Value == 0 && Names == null ? .45f : 1;
    }

    /// <summary>
    /// Reports only a real change: with `Most` at 99, a step of 10 from 95 reports 99, and a
    /// further one reports nothing.
    /// </summary>
    void Go(int by)
    {
        var before = Value;
        Value += by * Step;
        if (Value != before) Changed?.Invoke(Value);
    }

    public void OnPointerDown(PointerEvent e)
    {
        if (!AnswersTouch) return;
        way = ToLocal(e.Position).X < 0 ? -1 : 1;
        since = World!.Clock.RealTime;
        // The press itself counts at once; only the repeats wait for the delay.
        next = since + LevelEditorPage.KEYBOARD_INPUT_DELAY;
        Go(way);
    }

    public void OnPointerUp(PointerEvent e) => way = 0;

    // A list scrolls on when that has brought the number under the resting mouse.
    public void OnWheel(PointerEvent e)
    {
        // Within 10 units of the place where the list was last wheeled, the wheel still belongs to
        // the list and the number stays.
        if (GetInParents<ScrollView>() is { WheeledAt: { } place } list && Vector2.Distance(place, e.Position) < 10) list.OnWheel(e);
        else if (AnswersTouch) Go(e.Delta.Y < 0 ? 1 : -1);
    }

    // Changes the number again while an arrow is held. After two seconds it goes in steps of ten.
    void GoOn()
    {
        if (way == 0 || World!.Clock.RealTime < next) return;
        // Counts on from the time that was due and not from now, so a late update is made up for,
        // one change per update. That is about 16 changes a second.
        next += .06;
        Go(World.Clock.RealTime - since > 2 ? way * 10 : way);
    }

    sealed class Repeat(Stepper stepper) : Component
    {
        protected override void OnUpdate() => stepper.GoOn();
    }
}

/*
 * Builds the ready-made pieces of popups and menus, such as panels, ribbons, badges, bars, toggles
 * and a slider, out of images, labels and rows. Constructors put the children together once, and
 * later changes go through properties that pass them on to those children. Widgets with a value,
 * like `ProgressBar`, `Toggle` and `Slider`, store it and redraw in `Show`. The bar and the slider
 * also do so in `Resized`, because their drawing depends on their width. Pictures mostly don't
 * take touches, so that these reach the widget around them.
 */
using System.Numerics;

namespace Glintmoor.Engine.Ui;

/// The cream page on which popups stand.
public sealed class PopupPanel : Element
{
    public PopupPanel(float width, float height)
    {
        Width = width;
        Height = height;
        TakesTouch = true;
        // Negative distances let the picture stand out beyond the panel: 14 at each side, 10 above
        // and 18 below. The panel's own size stays the one that was asked for.
        Add(new Image("popup-panel") { Left = -14, Right = -14, Top = -10, Bottom = -18, Name = "Panel", IgnoresLayout = true });
    }
}

/// The ribbon with a popup's title.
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
            Top = -17,
            Height = 36,
            Padding = new(20, 0, 20, 0),
            Active = false,
            Children =
            [
                new Image("ribbon-tag") { Stretch = true, IgnoresLayout = true, TakesTouch = false },
                tag = new Label("", TextStyle.Label.At(18)),
            ],
        });
    }

    /// A second line makes both smaller.
    public string Text
    {
        get => label.Text;
        set
        {
            label.Text = value;
            // The size follows from the new text each time, so going back to one line also brings
            // back 42.
            label.Style = TextStyle.Title.At(value.Contains('\n') ? 25 : 42);
        }
    }

    /// A word on its upper edge.
    public string Tag
    {
        set
        {
            tag.Text = value;
            // An empty text hides the whole plate; null isn't allowed here.
            plate.Active = value.Length > 0;
        }
    }

    public string Sprite { set => band.Sprite = Sprites.Find(value); }
}

/// <summary>
/// The picture lets touches through, so that they arrive at the button itself.
/// </summary>
public sealed class CloseButton() : Button(new Image("button-close") { TakesTouch = false })
{
}

/// A raised card, or a sunken field, that holds others.
public sealed class Card : Element
{
    readonly Image plate;

    public Card(string sprite = "card")
    {
        // The card takes touches on its whole area, while its picture takes none.
        TakesTouch = true;
        Add(plate = new Image(sprite) { Stretch = true, TakesTouch = false, IgnoresLayout = true });
    }

    public string Sprite { set => plate.Sprite = Sprites.Find(value); }
}

/// Dusk over the whole stage, beyond its edges in wide windows too.
public sealed class Shade : Plane, IPointerClick
{
    public static readonly Color Night = "#150b38";

    public Shade() => (Width, Height, Tint) = (4000, 2000, Night);

    public Action? Clicked { get; set; }
    /// <summary>
    /// Without a handler the click ends here and does nothing.
    /// </summary>
    public void OnPointerClick(PointerEvent e) => Clicked?.Invoke();
}

/// The number in the corner of something that can be used so many times.
public sealed class CountBadge : Element
{
    readonly Label number;

    public CountBadge(float textSize = 22)
    {
        (Width, Height) = (44, 40);
        Add(new Image("badge-number") { Stretch = true, TakesTouch = false });
        Add(number = new Label("", TextStyle.Label.At(textSize)) { Y = 1 });
    }

    public string Text { set => number.Text = value; }
    public float TextSize { set => number.Style = TextStyle.Label.At(value); }
}

/// A bar that fills from the left.
public sealed class ProgressBar : Element
{
    /// <summary>
    /// The part of the filling's picture that lies beyond its tip: `TipAt` takes it off, and `Show`
    /// adds it again for the picture's full width.
    /// </summary>
    const float rim = 6;
    readonly Image fill;
    /// <summary>
    /// The height of the track's picture, or 0 without one. It's the bar's height and also the
    /// smallest width of the filling.
    /// </summary>
    readonly float least;
    float part;

    public ProgressBar(string track = "bar-track", string fillSprite = "bar-fill")
    {
        var image = new Image(track) { Stretch = true, TakesTouch = false };
        least = image.Sprite?.Size.Y ?? 0;
        Height = least;
        Add(image);
        Add(fill = new Image(fillSprite) { Left = 0, Top = 0, Bottom = 0, Width = 0, Opacity = 0, TakesTouch = false });
    }

    /// From 0 to 1.
    public float Value
    {
        get => part;
        set
        {
            // Values outside are limited rather than refused: 1.2 is kept as 1.
            part = Math.Clamp(value, 0, 1);
            Show();
        }
    }

    /// Where the filling ends, from the left edge, when so much is full.
    public float TipAt(float part) => least + (Size.X - least) * part - rim;

    void Show()
    {
        // Even at 0 the filling would be `least` wide, so it must be made invisible.
        fill.Opacity = part > 0 ? 1 : 0;
        fill.Width = TipAt(part) + rim;
    }

    /// <summary>
    /// The filling's width comes from `Size.X`, so it's wrong after a change of size until it's
    /// worked out again.
    /// </summary>
    protected override void Resized() => Show();
}

/// A round dot that asks for attention, with a number if there is one.
public sealed class NoticeDot : Element
{
    readonly Label number;

    public NoticeDot(string text = "")
    {
        Width = Height = 36;
        Add(new Image("badge-dot") { Stretch = true, TakesTouch = false });
        Add(number = new Label(text, TextStyle.Label.At(20)) { Width = 26 });
    }

    public string Text { get => number.Text; set => number.Text = value; }
}

/// On or off; tells when it changes, also when code changes it.
public class Toggle : Element, IPointerClick
{
    bool isOn;

    public Toggle() => TakesTouch = true;

    public Action<bool>? Changed { get; set; }
    /// <summary>
    /// A toggle is in one group's list at a time, as the old group is left first.
    /// </summary>
    public ToggleGroup? Group { get; set { field?.Remove(this); field = value; value?.Add(this); } }

    public bool IsOn
    {
        get => isOn;
        set
        {
            if (isOn == value) return;
            // Keeps a group without `AllowsNone` from losing its choice. Another toggle has to be
            // turned on instead, which ends this one through `TurnOff`.
            if (!value && Group is { AllowsNone: false } group && group.On == this) return;
            // Set before the group and the handlers hear of it, so whoever reads `IsOn` from there
            // sees the new state.
            isOn = value;
            if (value) Group?.Turned(this);
            Show();
            Changed?.Invoke(value);
        }
    }

    /// <summary>
    /// For the group only. It doesn't ask whether a choice must remain, since the group calls it
    /// when another toggle is already on.
    /// </summary>
    internal void TurnOff()
    {
        if (!isOn) return;
        isOn = false;
        Show();
        Changed?.Invoke(false);
    }

    protected virtual void Show() { }

    public void OnPointerClick(PointerEvent e)
    {
        // Only clicks depend on `AnswersTouch`; code can set `IsOn` at any time.
        if (AnswersTouch) IsOn = !IsOn;
    }
}

/// At most one of its toggles is on.
public sealed class ToggleGroup
{
    readonly List<Toggle> toggles = [];

    public bool AllowsNone { get; init; }
    public Toggle? On => toggles.Find(t => t.IsOn);

    internal void Add(Toggle toggle) => toggles.Add(toggle);
    internal void Remove(Toggle toggle) => toggles.Remove(toggle);

    internal void Turned(Toggle on)
    {
        // `TurnOff` calls `Changed` while the list is being gone through, so handlers must not add
        // toggles to this group or remove them.
        foreach (var toggle in toggles)
            if (toggle != on) toggle.TurnOff();
    }
}

/// A switch whose knob slides.
public sealed class Switch : Toggle
{
    readonly Image track, knob;

    public Switch()
    {
        Width = 112;
        Height = 64;
        Add(track = new Image("toggle-off") { Stretch = true, TakesTouch = false });
        Add(knob = new Image("toggle-knob") { TakesTouch = false, Position = new(-24, 1) });
    }

    protected override void Show()
    {
        track.Sprite = Sprites.Find(IsOn ? "toggle-on" : "toggle-off");
        var place = new Vector2(IsOn ? 24 : -24, 1);
        // The start place in the constructor, -24, matches a toggle that's off, so `Show` needn't
        // run before the first change.
        if (IsActive) knob.MoveTo(place, .15).SetEase(Ease.OutQuad);
        else knob.Position = place;
    }
}

/// A box with a check mark.
public sealed class CheckBox : Toggle
{
    readonly Image mark = new("icon-check") { Width = 56, Height = 56, Y = 2, TakesTouch = false, IsShown = false };

    public CheckBox()
    {
        Width = Height = 52;
        Add(new Image("checkbox") { Stretch = true, TakesTouch = false });
        Add(mark);
    }

    protected override void Show() => mark.IsShown = IsOn;
}

/// One of several choices; belongs in a group.
public sealed class RadioButton : Toggle
{
    readonly Image picture = new("radio-off") { Stretch = true, TakesTouch = false };

    public RadioButton()
    {
        Width = Height = 52;
        Add(picture);
    }

    protected override void Show() => picture.Sprite = Sprites.Find(IsOn ? "radio-on" : "radio-off");
}

/// A value to drag; whole numbers if asked.
public sealed class Slider : Element, IPointerDown, IDrag
{
    readonly ProgressBar bar = new("gauge-track", "gauge-fill") { Left = 0, Right = 0 };
    readonly Image knob = new("slider-knob") { TakesTouch = false };
    /// <summary>
    /// Kept as it was set, neither rounded nor limited; `Value` does both whenever it's read.
    /// </summary>
    float value;

    public Slider()
    {
        Height = 56;
        TakesTouch = true;
        Add(bar);
        Add(knob);
    }

    public float Min { get; init; }
    public float Max { get; init; } = 1;
    public bool IsWhole { get; init; }
    public Action<float>? Changed { get; set; }

    public float Value
    {
        // Limited when it's read: a description may name the limits after the value.
        get => Math.Clamp(IsWhole ? MathF.Round(value) : value, Min, Max);
        set
        {
            // Compares what readers see, not what's stored: with `IsWhole`, going from 2.2 to 2.4
            // reads as 2 both times, so nothing is redrawn or reported.
            var before = Value;
            this.value = value;
            if (Value == before) return;
            Show();
            Changed?.Invoke(Value);
        }
    }

    /// <summary>
    /// Gives 0 if the limits are equal or the wrong way round, which avoids a division by zero.
    /// </summary>
    float Part => Max > Min ? (Value - Min) / (Max - Min) : 0;

    void Show()
    {
        bar.Value = Part;
        // The knob's middle stays 20 away from either end: at a width of 240 it moves between -100
        // and 100 from the centre.
        knob.Position = new((Part - .5f) * (Size.X - 40), 0);
    }

    protected override void Resized() => Show();
    public void OnPointerDown(PointerEvent e) => Follow(e);
    public void OnDrag(PointerEvent e) => Follow(e);

    void Follow(PointerEvent e)
    {
        // The reverse of the knob's placing in `Show`. At a width of 240, a touch 50 right of the
        // centre gives (50 + 120 - 20) / 200 = .75; touches beyond the ends count as 0 or 1.
        if (AnswersTouch) Value = Min + (Max - Min) * Math.Clamp((ToLocal(e.Position).X + Size.X / 2 - 20) / (Size.X - 40), 0, 1);
    }
}

using System.Numerics;

namespace Glintmoor.Engine.Ui;

public enum ButtonStyle { Primary, Secondary, Danger, Gold, Grey }

/// <summary>A button. While it's disabled it still catches clicks, and calls `Refused` instead of `Clicked`.</summary>
public class Button : Element, IPointerDown, IPointerUp, IPressable, IHover
{
    const double Down = .06, Up = .18;
    const float Raised = 1.04f, WidestRaised = 400;
    static readonly Material grey = new() { Grey = 1 };

    protected Element Face { get; }
    ButtonStyle style;
    readonly Image? plate;
    readonly Label? label;
    readonly Image? picture;
    bool isOn = true, isHovered, isDown;

    /// <summary>Makes a button that looks like `face`.</summary>
    public Button(Element face)
    {
        TakesTouch = true;
        Face = face;
        Add(face);
    }

    public Button(string text, ButtonStyle style = ButtonStyle.Primary, string? icon = null) : this(new Element { Stretch = true })
    {
        plate = new Image { Stretch = true, TakesTouch = false };
        label = new Label(text) { Name = "Text" };
        var row = new Row { Spacing = 8, Bottom = 8, Top = 0, Left = 20, Right = 20 };
        if (icon != null) row.Add(picture = new Image(icon) { TakesTouch = false, Name = "Icon", KeepsAspect = true });
        row.Add(label);
        Face.Add(plate);
        Face.Add(row);
        this.style = style;
        Dress();
    }

    public Action? Clicked { get; set; }

    /// <summary>Called on a click while the button is disabled.</summary>
    public Action? Refused { get; set; }

    /// <summary>A double click counts once: the second one would answer a question that the first has brought.</summary>
    public bool TakesDoubleAsOne { get; init; }
    double lastClick = double.MinValue;

    /// <summary>Name of the sound that the game plays on a click; null for none.</summary>
    public string? Sound { get; set; } = "button_click";

    public string Text
    {
        get => label?.Text ?? "";
        set
        {
            if (label == null || label.Text == value) return;
            label.Text = value;
            Redescribe();
            FitText();
        }
    }

    public float TextSize
    {
        init
        {
            textSize = value;
            if (label != null) label.Style = label.Style.At(value);
        }
    }
    readonly float textSize;

    public bool ShowsIcon { set { if (picture != null) picture.Active = value; } }

    public ButtonStyle Style { get => style; set { style = value; Dress(); } }

    public bool Enabled
    {
        get => isOn;
        set
        {
            if (isOn == value) return;
            isOn = value;
            Dress();
        }
    }

    /// <summary>Updates the look after the style or the state has changed.</summary>
    protected virtual void Dress()
    {
        if (plate == null || label == null)
        {
            Material = isOn ? null : grey;
            Face.Opacity = isOn ? 1 : .85f;
            return;
        }
        var shown = isOn ? style : ButtonStyle.Grey;
        var small = Size.Y is > 0 and < 66 ? "small-" : "";
        plate.Sprite = Sprites.Find($"button-{small}{shown.ToString().ToLowerInvariant()}");
        label.Style = (shown switch
        {
            ButtonStyle.Primary => TextStyle.Button,
            ButtonStyle.Secondary => TextStyle.ButtonBlue,
            ButtonStyle.Danger => TextStyle.ButtonRed,
            ButtonStyle.Gold => TextStyle.ButtonGold,
            _ => TextStyle.ButtonGrey,
        }).At(label.Style.Size);
    }

    protected override void Resized()
    {
        if (label == null) return;
        if (picture != null) picture.Size = new(Size.Y * .58f);
        FitText();
        Dress();
    }

    // Long words stay clear of the round ends, and keep some room on the narrowest button.
    void FitText()
    {
        if (label == null || Size.X <= 0) return;
        var wanted = textSize > 0 ? textSize : Math.Clamp(Size.Y * .42f, 18, 58);
        var room = Math.Max(Size.X / 4, Size.X - Size.Y * .6f - (picture is { Active: true } ? picture.Size.X + 8 : 0));
        label.Style = label.Style.At(wanted * Math.Min(1, room / Math.Max(1, Label.Measure(label.Text, label.Style.At(wanted)).X)));
    }

    /// <summary>Uses the face's `Wanted`, not its `Size`: the face's size may be what's being worked out right now, from this value.</summary>
    protected override Vector2 PreferredSize =>
        plate != null ? new(Math.Max(160, Label.Measure(Text, TextStyle.Button.At(32)).X + 72), 80) : Face.Wanted;

    public virtual void OnPointerDown(PointerEvent e)
    {
        if (!isOn || !AnswersTouch) return;
        isDown = true;
        Tweens.Current.KillTarget(Face);
        Face.ScaleTo(.96f, Down);
        Face.MoveTo(new(0, -4), Down);
    }

    public virtual void OnPointerUp(PointerEvent e)
    {
        // A quick tap comes and goes before the face has moved at all.
        if (isDown) Rest();
        isDown = false;
    }

    void Rest()
    {
        Tweens.Current.KillTarget(Face);
        Face.ScaleTo(isHovered && Size.X < WidestRaised ? Raised : 1, Up).SetEase(Ease.OutBack);
        Face.MoveTo(default, Up).SetEase(Ease.OutBack);
    }

    /// <summary>Grows a little under the mouse, unless it's as wide as the rows of a list.</summary>
    public void OnHover(bool isOver)
    {
        isHovered = isOver && isOn && AnswersTouch;
        Rest();
    }

    protected override void BecameInactive()
    {
        base.BecameInactive();
        isHovered = isDown = false;
        Face.Scale = Vector2.One;
        Face.Position = default;
    }

    // Stage units. If the mouse moves further between press and release, the player was swiping over something that has just closed.
    const float Swipe = 40;

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (!AnswersTouch || (e.Position - e.PressPosition).Length() > Swipe) return;
        var (before, now) = (lastClick, World!.Clock.RealTime);
        lastClick = now;
        if (TakesDoubleAsOne && now - before < Haste.Row) return;
        if (isOn)
        {
            Click();
            return;
        }
        ShakeHead();
        Refused?.Invoke();
    }

    /// <summary>Shakes the button: the click arrived, but the player has to do something else first.</summary>
    public void ShakeHead()
    {
        Tweens.Current.KillTarget(Face);
        (Face.Position, Face.Scale) = (default, Vector2.One);
        _ = Face.PunchPosition(new(6, 0), .35, 8);
    }

    /// <summary>Does the same as a click, with its sound.</summary>
    public void Click()
    {
        World?.Get<ButtonSounds>().Play?.Invoke(this);
        Clicked?.Invoke();
    }
}

/// <summary>The game sets `Play` to a method that plays a button's sound.</summary>
public sealed class ButtonSounds
{
    public Action<Button>? Play { get; set; }
}

/// <summary>A round button with an icon.</summary>
public sealed class IconButton : Button
{
    readonly Image icon;

    public IconButton(string icon, float size = 72, string plate = "button-round") : this(new Image(icon), size, plate) { }

    IconButton(Image icon, float size, string plate) : base(new Image(plate) { Width = size, Height = size, TakesTouch = false })
    {
        this.icon = icon;
        icon.TakesTouch = false;
        icon.Width = icon.Height = size * .52f;
        icon.Y = size * .04f;
        Face.Add(icon);
        Width = Height = size;
    }

    public string Icon { set => icon.Sprite = Sprites.Find(value); }
}

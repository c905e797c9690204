/*
 * Builds the lines that a view of the pad can hold. `Tree` makes a line's element and attaches the
 * component itself to it, so `Object` is that element from then on. When the line wakes, `Load`
 * puts the value stored under `key` into the control, and `Save` writes the current one back when
 * a caller asks for it. Labels and buttons store nothing. Buttons from the pool get their text and
 * action from `Initialize`, and lose the action when they're disabled.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic.Utility;

namespace Glintmoor.Game.Devtools.CheatPad;

/// <summary>A line of the pad: a caption and a control. With a `key` its value is stored in the preferences, which `Save` doesn't flush.</summary>
public abstract class CheatPadElement : Component
{
    protected const float Height = 64, LabelWidth = 250;

    public string key { get; init; } = "";

    /// <summary>The text on the left of the line.</summary>
    public string caption { get; init; } = "";

    public abstract bool Interactable { get; set; }
    public virtual void Load() { }
    public virtual void Save() { }

    /// <summary>
    /// An empty key switches off both loading and saving.
    /// </summary>
    protected bool IsKept => key.Length > 0;
    /// <summary>
    /// Without a stored value `Load` leaves the control's value alone, so a default set by the
    /// caller stays.
    /// </summary>
    protected bool HasKept => IsKept && Preferences.HasKey(key);

    protected override void OnWake() => Load();

    /// <summary>Builds the line, as wide as the list that holds it.</summary>
    public abstract Element Tree();

    /// <summary>
    /// The caption ends at 8 + 234 = 242, which leaves 8 units before a control that begins at
    /// `LabelWidth`.
    /// </summary>
    protected Element Line(params ReadOnlySpan<Element> controls) => new Element
    {
        Left = 0, Right = 0, Height = Height, Name = caption,
        Children = [new Label(caption, TextStyle.Heading.At(22)) { Left = 8, Width = LabelWidth - 16, Align = Align.Start }],
    }.Holding([.. controls]).With(this);
}

/// <summary>A line with nothing but a text.</summary>
public sealed class CheatPadLabel : CheatPadElement
{
    /// <summary>
    /// There is no control to switch, so setting this does nothing and doesn't throw.
    /// </summary>
    public override bool Interactable { get => false; set { } }

    public override Element Tree() => new Element
    {
        Left = 0, Right = 0, Height = 34,
        Children = [new Label(caption, TextStyle.Heading.At(22)) { Left = 8, Right = 8, Align = Align.Start }],
    }.With(this);
}

public sealed class CheatPadInputField : CheatPadElement
{
    readonly TextField inputField;

    public CheatPadInputField(string placeholder = "") =>
        inputField = new() { Left = LabelWidth, Right = 0, Height = Height, Placeholder = placeholder };

    public override bool Interactable { get => !inputField.IsReadOnly; set => inputField.IsReadOnly = !value; }
    public string Text { get => inputField.Text; set => inputField.Text = value; }
    public Action<string, EditEnd>? Ended { set => inputField.Ended = value; }

    public override void Load()
    {
        if (HasKept) Text = new CachedStringPrefs(key).Get(Text);
    }

    public override void Save()
    {
        if (IsKept) new CachedStringPrefs(key).Set(Text);
    }

    public override Element Tree()
    {
        inputField.Name = caption + "Field";
        return Line(inputField);
    }
}

/// <summary>A slider that moves in steps of a tenth, or of one with `isInteger`.</summary>
public sealed class CheatPadSliderField : CheatPadElement
{
    readonly Label sliderText = new("", TextStyle.Heading.At(22)) { Right = 8, Width = 80, Align = Align.End };
    /// <summary>
    /// Made by `Tree`, since it needs `min`, `max` and `isInteger`, which are set after the
    /// constructor has run. `Interactable` can only be used after that.
    /// </summary>
    Slider slider = null!;

    public bool isInteger { get; init; }
    public Action<float>? Changed { get; set; }
    public float min { get; init; }
    public float max { get; init; } = 1;
    /// <summary>
    /// Holds what was set through `Value`, for a slider that isn't built yet. Moves of the slider
    /// don't change it, so read `Value` instead.
    /// </summary>
    float value;

    public override bool Interactable { get => slider.IsInteractable; set => slider.IsInteractable = value; }
    public float Value { get => slider?.Value ?? value; set { this.value = value; if (slider != null) slider.Value = value; } }

    public override void Load()
    {
        if (HasKept) Value = new CachedFloatPrefs(key).Get(Value);
        // Needed without a stored value too, because the text starts empty.
        Redraw();
    }

    public override void Save()
    {
        if (IsKept) new CachedFloatPrefs(key).Set(Value);
    }

    // Rounds the value to a tenth. Halves are rounded to the even one.
    void OnValueChanged(float moved)
    {
        // 0.25 becomes 2.5, then 2, then 0.2, while 0.75 becomes 7.5, then 8, then 0.8. Whole
        // numbers stay as they are.
        var rounded = MathF.Round(moved * 10, MidpointRounding.ToEven) / 10;
        // Moves the handle to the rounded place. An already rounded value isn't written again,
        // which also ends the matter if the assignment calls this method once more.
        if (rounded != moved) slider.Value = rounded;
        Redraw();
        Changed?.Invoke(rounded);
    }

    /// <summary>
    /// Shows 3 as "x3" with `isInteger` and as "x3.0" without. The invariant culture keeps the
    /// decimal point a point in any language.
    /// </summary>
    void Redraw() => sliderText.Text = isInteger ? $"x{(int)Value}" : FormattableString.Invariant($"x{Value:0.0}");

    public override Element Tree()
    {
        // `Changed` comes last, so the starting value doesn't reach `OnValueChanged`. That method
        // would still find `slider` null, as the field is only assigned after the whole
        // initializer.
        slider = new()
        {
            Left = LabelWidth, Right = 96,
            Min = min, Max = max, IsWhole = isInteger, Name = caption + "Slider", Value = value,
            Changed = OnValueChanged,
        };
        return Line(slider, sliderText);
    }
}

public sealed class CheatPadToggle : CheatPadElement
{
    readonly Switch toggle = new() { Left = LabelWidth };

    public override bool Interactable { get => toggle.IsInteractable; set => toggle.IsInteractable = value; }
    public bool IsOn { get => toggle.IsOn; set => toggle.IsOn = value; }
    public Action<bool>? Changed { set => toggle.Changed = value; }

    public override void Load()
    {
        // Any number but 0 counts as on. `Save` writes 1 or 0.
        if (HasKept) IsOn = new CachedIntPrefs(key).Get(0) != 0;
    }

    public override void Save()
    {
        if (IsKept) new CachedIntPrefs(key).Set(IsOn ? 1 : 0);
    }

    public override Element Tree()
    {
        toggle.Name = caption + "Switch";
        return Line(toggle);
    }
}

/// <summary>A button of the pad. After `Initialize` it runs a shortcut, until the list of shortcuts is closed.</summary>
public sealed class CheatPadButton : CheatPadElement
{
    readonly Label buttonName = new("", TextStyle.ButtonBlue.At(20)) { Left = 20, Right = 20, Top = 2, Bottom = 8, Wraps = true };
    readonly Button button;

    /// <summary>
    /// 306 wide and 64 + 6 = 70 high, which is the size of a cell in the grid of `CheatView`.
    /// </summary>
    public CheatPadButton() => button = new(new Element
    {
        Stretch = true,
        Children = [new Image("button-secondary") { Stretch = true, TakesTouch = false }, buttonName],
    }) { Height = Height + 6, Width = 306 };

    public override bool Interactable { get => button.Enabled; set => button.Enabled = value; }
    public Action? Clicked { set => button.Clicked = value; }

    /// <summary>
    /// The `Recycler` also tells `OnDisable` that this button is a pooled one.
    /// </summary>
    [Template(nameof(CheatPadButton))]
    static SceneObject Layout() => new CheatPadButton().Tree().With(new Recycler());

    public override Element Tree()
    {
        buttonName.Text = button.Name = caption;
        return button.With(this);
    }

    /// <summary>Makes the button run a shortcut. `pressed` gets the shortcut's name first, in case the shortcut itself tells nothing.</summary>
    public void Initialize(CheatInfo info, Action<string> pressed)
    {
        button.Scale = System.Numerics.Vector2.One;
        buttonName.Text = info.attribute.ButtonName;
        button.Name = info.attribute.ButtonName;
        // Assigned, not added, so a button that is used again runs only its newest shortcut.
        button.Clicked = () =>
        {
            pressed(info.attribute.ButtonName);
            info.Run();
        };
    }

    protected override void OnDisable()
    {
        // A pooled button lets go of the shortcut and its screen here, and can't run it in a later
        // use. A button without a `Recycler` keeps its action while it's hidden.
        if (Object.Get<Recycler>() != null) button.Clicked = null;
    }
}

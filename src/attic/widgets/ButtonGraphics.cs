/*
 * Tints the visuals of a button by its state. Pointer events, hovering, Dress and a new ColorBlock
 * all end in Transition, which reads Wanted and sets or fades each visual to that colour. The
 * selected button is kept in a Selection that buttons get from their world, so a click can
 * recolour two of them: the one selected before and the new one.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>The colours of a button's states, and the seconds from one to the next.</summary>
public sealed record ColorBlock
{
    public Color normal { get; init; } = Color.White;
    public Color highlighted { get; init; } = Color.White;
    public Color pressed { get; init; } = "#b8a8d8";
    public Color selected { get; init; } = Color.White;
    public Color disabled { get; init; } = "#8a8498c0";
    public float fadeDuration { get; init; } = .1f;
}

/// <summary>A button of which everything takes on the colour of its state: plate, icon and text alike.</summary>
public class ButtonGraphics : Button, IHover
{
    static readonly ValueGetter getTint = static o => ((Visual)o).Tint;
    static readonly ValueSetter setTint = static (o, v) => ((Visual)o).Tint = (Color)v;
    /// <summary>
    /// Collected once, in the constructor, so visuals added to the face later aren't tinted.
    /// </summary>
    readonly List<Visual> graphics;
    bool isDown, isOver;

    public ButtonGraphics(Element face) : base(face) => graphics = face.GetAllInChildren<Visual>();
    public ButtonGraphics(string text, ButtonStyle style = ButtonStyle.Primary, string? icon = null) : base(text, style, icon) =>
        graphics = Face.GetAllInChildren<Visual>();

    /// <summary>
    /// The initial value goes straight to the field; only later assignments run Transition.
    /// </summary>
    public ColorBlock colors
    {
        get;
        set
        {
            field = value;
            Transition(instant: true);
        }
    } = new();

    /// <summary>True for the button that was clicked last, until another one is.</summary>
    public bool IsSelected => World?.Get<Selection>().Button == this;

    /// <summary>
    /// The first state that holds wins: a selected button under the pointer shows `selected`, not
    /// `highlighted`.
    /// </summary>
    Color Wanted =>
        !Enabled ? colors.disabled : isDown ? colors.pressed : IsSelected ? colors.selected : isOver ? colors.highlighted : colors.normal;

    protected override void Dress()
    {
        base.Dress();
        Transition(instant: !IsActive);
    }

    void Transition(bool instant)
    {
        // `graphics` is still null while the base constructor runs, so a Dress called from there
        // tints nothing.
        foreach (var graphic in graphics ?? [])
        {
            // Ends the fade started earlier under this id; otherwise two fades would write the
            // same tint.
            Tweens.Current.Kill(graphic.Id + 1);
            if (instant) graphic.Tint = Wanted;
            else TweenVerbs.Run(graphic, getTint, setTint, Wanted, colors.fadeDuration).SetEase(Ease.Linear).SetId(graphic.Id + 1);
        }
    }

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        isDown = Enabled && AnswersTouch;
        Transition(instant: false);
    }

    public override void OnPointerUp(PointerEvent e)
    {
        base.OnPointerUp(e);
        isDown = false;
        Transition(instant: false);
    }

    void IHover.OnHover(bool over)
    {
        OnHover(over);
        isOver = over;
        Transition(instant: false);
    }

    public override void OnPointerClick(PointerEvent e)
    {
        if (Enabled && AnswersTouch && World!.Get<Selection>() is var selection && selection.Button != this)
        {
            var before = selection.Button;
            // Must come before both transitions, since Wanted reads it through IsSelected; else
            // the old button would keep its selected colour.
            selection.Button = this;
            if (before.Exists()) before.Transition(instant: false);
            Transition(instant: false);
        }
        base.OnPointerClick(e);
    }

    sealed class Selection { public ButtonGraphics? Button; }
}

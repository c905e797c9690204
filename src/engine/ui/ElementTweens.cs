/*
 * Starts motions of layout, colour and fill by handing `TweenVerbs.Run` a getter, a setter, the
 * target value and the seconds. Values of every kind travel as four numbers: unused ones are
 * filled with 0, and the setter ignores them. The delegates get their object as an argument, so
 * one pair serves all objects.
 */
using System.Numerics;

namespace Glintmoor.Engine.Ui;

/// <summary>Motions of what only widgets have.</summary>
public static class ElementTweens
{
    /// <summary>
    /// Counted from the anchor, whose place is worked out anew on each call.
    /// </summary>
    static readonly ValueGetter getAnchored = static o => new(((Element)o).AnchoredPosition, 0, 0);
    static readonly ValueSetter setAnchored = static (o, v) => ((Element)o).AnchoredPosition = new(v.X, v.Y);
    static readonly ValueGetter getSize = static o => new(((Element)o).Size, 0, 0);
    /// <summary>
    /// This sets a length on both axes, so the element stops following its `PreferredSize`, even
    /// after the motion.
    /// </summary>
    static readonly ValueSetter setSize = static (o, v) => ((Element)o).Size = new(v.X, v.Y);
    static readonly ValueGetter getTint = static o => ((Visual)o).Tint;
    static readonly ValueSetter setTint = static (o, v) => ((Visual)o).Tint = (Color)v;
    static readonly ValueGetter getFill = static o => new(((Image)o).Fill, 0, 0, 0);
    static readonly ValueSetter setFill = static (o, v) => ((Image)o).Fill = v.X;
    static readonly ValueGetter getValue = static o => new(((ProgressBar)o).Value, 0, 0, 0);
    static readonly ValueSetter setValue = static (o, v) => ((ProgressBar)o).Value = v.X;

    public static ValueTween MoveAnchoredTo(this Element o, Vector2 to, double seconds) =>
        TweenVerbs.Run(o, getAnchored, setAnchored, new(to, 0, 0), seconds);
    public static ValueTween SizeTo(this Element o, Vector2 to, double seconds) =>
        TweenVerbs.Run(o, getSize, setSize, new(to, 0, 0), seconds);
    public static ValueTween TintTo(this Visual o, Color to, double seconds) => TweenVerbs.Run(o, getTint, setTint, to, seconds);
    public static ValueTween FillTo(this Image o, float to, double seconds) =>
        TweenVerbs.Run(o, getFill, setFill, new(to, 0, 0, 0), seconds);
    /// <summary>
    /// Moves `Value`, whereas the overload for `Image` moves `Fill`.
    /// </summary>
    public static ValueTween FillTo(this ProgressBar o, float to, double seconds) =>
        TweenVerbs.Run(o, getValue, setValue, new(to, 0, 0, 0), seconds);
}

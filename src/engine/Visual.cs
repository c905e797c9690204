using System.Numerics;

namespace Glintmoor.Engine;

public enum SortingLayer { Default, Particle, Popup }

/// An object that can be seen. What is drawn in front is decided by camera depth, layer, order,
/// z (lower in front) and place in the hierarchy, in this order.
public class Visual : SceneObject
{
    SortingLayer? layer;
    int? order;

    /// The layer, which is the parent's unless it's set. The same holds for `Order`.
    public SortingLayer Layer
    {
        get => layer ?? VisualParent?.Layer ?? SortingLayer.Default;
        set => layer = value;
    }

    public int Order
    {
        get => order ?? VisualParent?.Order ?? 0;
        set => order = value;
    }

    internal SortingLayer? OwnLayer => layer;
    internal int? OwnOrder => order;

    Visual? VisualParent
    {
        get
        {
            var up = Parent;
            while (up != null && up is not Visual) up = up.Parent;
            return up as Visual;
        }
    }

    /// True keeps the subtree together: no other visual is drawn between its parts.
    public bool SortsAsOne { get; set; }

    /// The camera that shows the visual and its descendants. Null means the parent's or, at the top, the main camera.
    public Camera? Camera { get; set; }

    /// Lives in stage units, whatever the camera looks at: the roots of user interfaces.
    public virtual bool IsOnStage => false;

    /// False hides the visual and its descendants, but they stay active.
    public bool IsShown { get; set; } = true;

    /// Colour by which everything that the visual draws is multiplied. Children have their own tint.
    public Color Tint { get; set; } = Color.White;

    public Material? Material { get; set; }

    public virtual Cutout? Cutout { get; set; }

    /// The rectangle that the visual covers, in its own coordinates. Right at any moment, also without a window.
    public virtual Box LocalBounds => default;

    public Box Bounds => LocalBounds.Transform(Matrix);

    /// Draws the visual itself, but not its children.
    protected internal virtual void Draw(Painter painter) { }

    // ---- Places of the last two drawn ticks, for displays faster than the ticks ----

    Matrix3x2 before, latest;
    long latestTick = -9;

    internal Matrix3x2 Between(long tick, float part)
    {
        var now = Matrix;
        if (latestTick != tick)
        {
            before = latestTick == tick - 1 ? latest : now;
            latest = now;
            latestTick = tick;
        }
        return part >= 1 || before == latest ? now : Matrix3x2.Lerp(before, latest, part);
    }

    protected override void BecameActive() => latestTick = -9;
}

/// How pixels are combined with those below. It can't be changed, so visuals may share one.
public sealed record Material
{
    /// 0 keeps the colours, 1 makes them grey.
    public float Grey { get; init; }

    /// Added light instead of paint.
    public bool Additive { get; init; }
}

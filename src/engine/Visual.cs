using System.Numerics;

namespace Glintmoor.Engine;

public enum SortingLayer { Default, Particle, Popup }

/// <summary>
/// An object that can be seen. What is drawn in front is decided by camera depth, layer, order,
/// z (lower in front) and place in the hierarchy, in this order.
/// </summary>
public class Visual : SceneObject
{
    SortingLayer? layer;
    int? order;

    /// <summary>The layer, which is the parent's unless it's set. The same holds for `Order`.</summary>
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

    /// <summary>True keeps the subtree together: no other visual is drawn between its parts.</summary>
    public bool SortsAsOne { get; set; }

    /// <summary>The camera that shows the visual and its descendants. Null means the parent's or, at the top, the main camera.</summary>
    public Camera? Camera { get; set; }

    /// <summary>Lives in stage units, whatever the camera looks at: the roots of user interfaces.</summary>
    public virtual bool IsOnStage => false;

    /// <summary>False hides the visual and its descendants, but they stay active.</summary>
    public bool IsShown { get; set; } = true;

    /// <summary>Colour by which everything that the visual draws is multiplied. Children have their own tint.</summary>
    public Color Tint { get; set; } = Color.White;

    public Material? Material { get; set; }

    public virtual Cutout? Cutout { get; set; }

    /// <summary>The rectangle that the visual covers, in its own coordinates. Right at any moment, also without a window.</summary>
    public virtual Box LocalBounds => default;

    public Box Bounds => LocalBounds.Transform(Matrix);

    /// <summary>Draws the visual itself, but not its children.</summary>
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

/// <summary>How pixels are combined with those below. It can't be changed, so visuals may share one.</summary>
public sealed record Material
{
    /// <summary>0 keeps the colours, 1 makes them grey.</summary>
    public float Grey { get; init; }

    /// <summary>Added light instead of paint.</summary>
    public bool Additive { get; init; }
}

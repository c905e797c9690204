using System.Numerics;

namespace Glintmoor.Engine;

public enum SortingLayer { Default, Particle, Popup }

/// An object that can be seen. What is drawn in front is decided by camera depth, layer, order,
/// z (lower in front) and place in the hierarchy, in this order.
public class Visual : SceneObject
{
    SortingLayer? layer;
    int? order;

    /// Unless set, its parent's.
    public SortingLayer Layer
    {
        get => layer ?? (Parent as Visual)?.Layer ?? SortingLayer.Default;
        set => layer = value;
    }

    public int Order
    {
        get => order ?? (Parent as Visual)?.Order ?? 0;
        set => order = value;
    }

    /// Its subtree is sorted among the others as one thing.
    public bool SortsAsOne { get; set; }

    /// Multiplied with what it draws; children have their own.
    public Color Tint { get; set; } = Color.White;

    public Material? Material { get; set; }

    /// What it covers, in its own coordinates; right at once, with or without a window.
    public virtual Box LocalBounds => default;

    public Box Bounds => LocalBounds.Transform(Matrix);

    /// Puts its own quads; children follow by themselves.
    protected internal virtual void Draw(Painter painter) { }
}

/// How pixels are combined. Shared until a copy is asked for.
public sealed record Material
{
    /// 0 keeps the colours, 1 makes them grey.
    public float Grey { get; init; }

    /// Added light instead of paint.
    public bool Additive { get; init; }

    /// Moves the texture under the shape, in parts of its size; with <see cref="Repeats"/> it goes round.
    public Vector2 Offset { get; init; }
    public bool Repeats { get; init; }
}

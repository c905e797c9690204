using System.Numerics;

namespace Glintmoor.Engine.Ui;

/// <summary>
/// A rectangle of the user interface. Without further words it stands in the middle of its parent, as large
/// as what it shows. Left, Right, Top and Bottom are distances from the parent's edges; two opposite ones stretch it.
/// </summary>
public class Element : Visual
{
    Span across = new(), up = new();
    Vector2 pivot = new(.5f);
    Vector2 size;

    // ---- Description ----

    public float Left { set { across.Near = value; Redescribe(); } }
    public float Right { set { across.Far = value; Redescribe(); } }
    public float Bottom { set { up.Near = value; Redescribe(); } }
    public float Top { set { up.Far = value; Redescribe(); } }

    public float Width { get => Size.X; set { across.Length = value; Redescribe(); } }
    public float Height { get => Size.Y; set { up.Length = value; Redescribe(); } }

    /// <summary>Fills its parent.</summary>
    public bool Stretch
    {
        set
        {
            if (!value) return;
            across.Near = across.Far = up.Near = up.Far = 0;
            Redescribe();
        }
    }

    /// <summary>The part of the parent, from 0,0 to 1,1, to which the element is tied. It moves and grows with that part.</summary>
    public (Vector2 Min, Vector2 Max) Anchors
    {
        get => (new(across.AnchorMin, up.AnchorMin), new(across.AnchorMax, up.AnchorMax));
        set
        {
            (across.AnchorMin, up.AnchorMin) = (value.Min.X, value.Min.Y);
            (across.AnchorMax, up.AnchorMax) = (value.Max.X, value.Max.Y);
            Redescribe();
        }
    }

    public Vector2 Anchor { set => Anchors = (value, value); }

    public Vector2 Pivot
    {
        get => pivot;
        set
        {
            pivot = value;
            Redescribe();
        }
    }

    /// <summary>Position of the element's pivot, counted from its anchor.</summary>
    public Vector2 AnchoredPosition
    {
        get => Position - Reference;
        set => Position = Reference + value;
    }

    Vector2 Reference => new(across.Reference(ParentSize.X, ParentPivot.X, pivot.X), up.Reference(ParentSize.Y, ParentPivot.Y, pivot.Y));

    /// <summary>True if a parent `Layout` doesn't move the element.</summary>
    public bool IgnoresLayout { get; init; }

    /// <summary>The size that the content needs, used where no other size is set.</summary>
    protected virtual Vector2 PreferredSize => default;
    protected virtual float PreferredHeight(float width) => PreferredSize.Y;

    /// <summary>The size that the element asks its layout for.</summary>
    internal Vector2 Wanted
    {
        get
        {
            var width = across.Length ?? PreferredSize.X;
            return new(width, up.Length ?? PreferredHeight(width));
        }
    }

    // ---- Result ----

    public Vector2 Size
    {
        get
        {
            if (PlaceStale) Settle();
            return size;
        }
        set
        {
            (across.Length, up.Length) = (value.X, value.Y);
            Redescribe();
        }
    }

    public override Box LocalBounds
    {
        get
        {
            var s = Size;
            return new(-pivot.X * s.X, -pivot.Y * s.Y, s.X, s.Y);
        }
    }

    /// <summary>Bottom-left first, then clockwise, in world coordinates.</summary>
    public Corners WorldCorners => Corners.Of(LocalBounds).Through(Matrix);

    // ---- Touch ----

    /// <summary>Whether the element catches clicks, even if it's transparent. False for elements that only group others.</summary>
    public bool TakesTouch { get; set; }

    /// <summary>False: the element and its descendants still catch clicks, but don't react.</summary>
    public bool IsInteractable { get; set; } = true;

    /// <summary>Whether a point inside the rectangle belongs to the element. False where it has a hole, through which clicks pass.</summary>
    protected internal virtual bool Covers(Vector2 local) => true;

    public bool AnswersTouch
    {
        get
        {
            for (SceneObject? at = this; at != null; at = at.Parent)
                if (at is Element { IsInteractable: false }) return false;
            return true;
        }
    }

    // ---- Layout ----

    Vector2 ParentSize => Parent is Element p ? p.Size : default;
    Vector2 ParentPivot => Parent is Element p ? p.pivot : new(.5f);

    protected override void Settle()
    {
        if (!IgnoresLayout && Parent is Layout layout && layout.Arrange() && !PlaceStale) return;
        PlaceStale = false;
        var (parent, parentPivot) = (ParentSize, ParentPivot);
        var (x, width) = across.Resolve(parent.X, parentPivot.X, pivot.X, across.Length == null ? PreferredSize.X : 0);
        var (y, height) = up.Resolve(parent.Y, parentPivot.Y, pivot.Y, up.Length == null ? PreferredHeight(width) : 0);
        Put(new(x, y), new(width, height));
    }

    /// <summary>Sets the place and size that `Settle` or a layout has worked out.</summary>
    internal void Put(Vector2 place, Vector2 newSize)
    {
        PlaceStale = false;
        SetPlace(place);
        if (size == newSize) return;
        size = newSize;
        Moved();
        for (var i = 0; i < Children.Count; i++)
            if (Children[i] is Element child) child.Restage();
        Resized();
    }

    protected virtual void Resized() { }

    protected override void Placed()
    {
        var place = Position;
        across.MoveTo(place.X, ParentSize.X, ParentPivot.X, pivot.X);
        up.MoveTo(place.Y, ParentSize.Y, ParentPivot.Y, pivot.Y);
    }

    /// <summary>Marks the place and size as out of date, also those of the children and of the layout around the element.</summary>
    protected internal void Restage()
    {
        if (PlaceStale) return;
        PlaceStale = true;
        Moved();
        for (var i = 0; i < Children.Count; i++)
            if (Children[i] is Element child) child.Restage();
        if (!IgnoresLayout && Parent is Layout layout) layout.Disturb();
    }

    /// <summary>
    /// Called when the wanted place or size has changed. An element that's out of date anyway may still have been measured
    /// by its layout, which then has to measure again.
    /// </summary>
    protected void Redescribe()
    {
        if (PlaceStale && !IgnoresLayout && Parent is Layout layout) layout.Remeasure();
        Restage();
    }

    protected override void ParentChanged() => Restage();

    public Element() => PlaceStale = true;
}

using System.Numerics;

namespace Glintmoor.Engine.Ui;

/// A rectangle of the user interface. Without further words it stands in the middle of its parent, as large
/// as what it shows. Left, Right, Top and Bottom are distances from the parent's edges; two opposite ones stretch it.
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

    /// Fills its parent.
    public bool Stretch
    {
        set
        {
            if (!value) return;
            across.Near = across.Far = up.Near = up.Far = 0;
            Redescribe();
        }
    }

    /// The part of the parent, from 0,0 to 1,1, to which it holds.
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

    /// Where its pivot stands, counted from its anchor.
    public Vector2 AnchoredPosition
    {
        get => Position - Reference;
        set => Position = Reference + value;
    }

    Vector2 Reference => new(across.Reference(ParentSize.X, ParentPivot.X, pivot.X), up.Reference(ParentSize.Y, ParentPivot.Y, pivot.Y));

    /// Layouts leave it where it is.
    public bool IgnoresLayout { get; init; }

    /// What it needs when nobody gives it a size.
    protected virtual Vector2 PreferredSize => default;
    protected virtual float PreferredHeight(float width) => PreferredSize.Y;

    /// The size it asks its layout for.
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

    /// Bottom-left first, then clockwise, in world coordinates.
    public Corners WorldCorners => Corners.Of(LocalBounds).Through(Matrix);

    // ---- Touch ----

    /// Whether the pointer finds it, even if it's transparent. What only groups others lets it through.
    public bool TakesTouch { get; set; }

    /// Off, it and all below still take touches but don't answer them.
    public bool IsInteractable { get; set; } = true;

    /// Whether a point inside its rectangle really belongs to it: cut-outs let the pointer through.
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

    /// A layout gives place and size directly.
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

    /// Its place or size has to be worked out anew, and so has what is arranged around it.
    protected internal void Restage()
    {
        if (PlaceStale) return;
        PlaceStale = true;
        Moved();
        for (var i = 0; i < Children.Count; i++)
            if (Children[i] is Element child) child.Restage();
        if (!IgnoresLayout && Parent is Layout layout) layout.Disturb();
    }

    /// It wants another place or size. A layout may have measured it without ever giving it a place.
    protected void Redescribe()
    {
        if (PlaceStale && !IgnoresLayout && Parent is Layout layout) layout.Remeasure();
        Restage();
    }

    protected override void ParentChanged() => Restage();

    public Element() => PlaceStale = true;
}

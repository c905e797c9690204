namespace Glintmoor.Engine.Ui;

/// <summary>
/// One axis of a rectangle's place in its parent: by distances from the edges, or by an offset from an anchor.
/// Near is left or bottom, far is right or top.
/// </summary>
struct Span()
{
    public float AnchorMin = .5f, AnchorMax = .5f;
    public float Offset;
    public float? Length, Near, Far;

    /// <summary>Place of the pivot, counted from the parent's pivot, and the length.</summary>
    public readonly (float Place, float Length) Resolve(float parent, float parentPivot, float pivot, float preferred)
    {
        var start = -parentPivot * parent;
        if (Near is { } n && Far is { } f)
        {
            var between = parent - n - f;
            return (start + n + pivot * between, between);
        }
        var length = (Length ?? (AnchorMin == AnchorMax ? preferred : 0)) + (AnchorMax - AnchorMin) * parent;
        if (Near is { } near) return (start + near + pivot * length, length);
        if (Far is { } far) return (start + parent - far - (1 - pivot) * length, length);
        return (Reference(parent, parentPivot, pivot) + Offset, length);
    }

    public readonly float Reference(float parent, float parentPivot, float pivot) =>
        -parentPivot * parent + (AnchorMin + (AnchorMax - AnchorMin) * pivot) * parent;

    /// <summary>
    /// Called when the element was moved. If it's stretched between two edges, it stays so, with both distances shifted.
    /// Otherwise its place only depends on the anchor from now on.
    /// </summary>
    public void MoveTo(float place, float parent, float parentPivot, float pivot)
    {
        if (Near is not null && Far is not null)
        {
            var by = place - Resolve(parent, parentPivot, pivot, 0).Place;
            (Near, Far) = (Near + by, Far - by);
            return;
        }
        Near = Far = null;
        Offset = place - Reference(parent, parentPivot, pivot);
    }

    /// <summary>Whether a parent of another length changes anything.</summary>
    public readonly bool DependsOnParent => Near != null || Far != null || AnchorMin != AnchorMax || AnchorMin != .5f;
}

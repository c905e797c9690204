using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Which ways a view scrolls, and whether it follows drags.</summary>
public interface IScrollView
{
    bool horizontal { get; }
    bool vertical { get; }
    bool enabled { get; set; }
}

/// <summary>A scroll view whose <see cref="SecondScrollView"/> can pass a drag on to another view.</summary>
public sealed class SimpleScrollView(Element content) : ScrollView(content), IScrollView, IBeginDrag, IDrag, IEndDrag
{
    public bool horizontal => Horizontal;
    public bool vertical => Vertical;
    public bool enabled { get; set; } = true;

    void IBeginDrag.OnBeginDrag(PointerEvent e)
    {
        Get<SecondScrollView>()?.OnBeginDrag(e);
        if (enabled) OnBeginDrag(e);
    }

    void IDrag.OnDrag(PointerEvent e)
    {
        if (enabled) OnDrag(e);
        else Get<SecondScrollView>()?.OnDrag(e);
    }

    void IEndDrag.OnEndDrag(PointerEvent e)
    {
        if (enabled) OnEndDrag(e);
        Get<SecondScrollView>()?.OnEndDrag(e);
    }
}

/// <summary>Passes drags that go across its own view's direction on to another view. So a drag on a list can turn the pages around it.</summary>
public sealed class SecondScrollView : Component
{
    IScrollView scrollView = null!;
    Vector2 beginPos;
    bool scrollOther, isOnBegin;

    /// <summary>The view that gets the drags that are passed on. It must have components that follow drags.</summary>
    public required Element otherScrollView { get; init; }
    public int orderScrollDragThreshold { get; init; } = 5;

    /// <summary>True if the own view scrolls up and down. Then the other one gets the drags to the sides.</summary>
    public bool ScrollOtherHorizontally => scrollView.vertical;

    protected override void OnWake()
    {
        scrollView = Object.Require<IScrollView>();
        if (scrollView.horizontal && scrollView.vertical)
            Log.Warning($"'{Object}' scrolls both ways and leaves nothing to '{otherScrollView}'.");
    }

    internal void OnBeginDrag(PointerEvent e)
    {
        var way = Vector2.Abs(e.Position - e.PressPosition);
        if (ScrollOtherHorizontally ? way.X <= way.Y : way.Y <= way.X) return;
        beginPos = e.Position;
        scrollOther = true;
        scrollView.enabled = false;
    }

    internal void OnDrag(PointerEvent e)
    {
        if (!scrollOther) return;
        var way = Vector2.Abs(e.Position - beginPos);
        if (!isOnBegin && (ScrollOtherHorizontally ? way.X : way.Y) <= orderScrollDragThreshold) return;
        if (!isOnBegin) otherScrollView.Get<IBeginDrag>()?.OnBeginDrag(e);
        isOnBegin = true;
        otherScrollView.Get<IDrag>()?.OnDrag(e);
    }

    internal void OnEndDrag(PointerEvent e)
    {
        if (isOnBegin) otherScrollView.Get<IEndDrag>()?.OnEndDrag(e);
        if (scrollOther) scrollView.enabled = true;
        scrollOther = isOnBegin = false;
    }
}

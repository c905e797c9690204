using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic.Older;

/// <summary>
/// Shows one of several pages, which can lie anywhere around each other. A drag towards the previous or next page goes there,
/// and a longer drag also past that page. All other drags spring back.
/// </summary>
public sealed class ScrollView : Component, IPossibleDrag, IBeginDrag, IDrag, IEndDrag
{
    // `LeastLikeness` is the least cosine of the angle between a drag and the way to a page. Other drags move nothing.
    const float LeastLikeness = .5f, SecondsPerStep = .012f;
    Vector2 initPosition, rootPosition, downPosition, drag;
    int targetIndex;

    // True until a drag has gone beyond `margin`.
    bool marginLock;

    /// <summary>The object that moves. Its children are the pages.</summary>
    public required SceneObject itemRoot { get; init; }
    public float scrollSensitivity { get; init; } = 1;
    public float bounceBackSpeed { get; init; } = 1;
    public float bounceBackRate { get; init; } = .25f;

    /// <summary>How far a drag has to go before anything moves.</summary>
    public float margin { get; init; }

    /// <summary>If there's only one page, the line along which it can be pulled. The page follows half as far as the pointer, and springs back.</summary>
    public Vector2 defaultDirection { get; init; } = Vector2.UnitX;

    public event Action<ScrollView>? onScrollBegin, onScroll, onScrollEnd;

    /// <summary>An object whose methods are called together with the events above. The next three properties hold their names.</summary>
    public SceneObject? targetObject { get; init; }
    public string messageScrollBegin { get; init; } = "";
    public string messageScroll { get; init; } = "";
    public string messageScrollEnd { get; init; } = "";

    void Tell(string message, Action<ScrollView>? listeners)
    {
        if (targetObject.Exists() && message.Length > 0) targetObject.Send(message, Object);
        listeners?.Invoke(this);
    }

    public int currentIndex { get; private set; }
    IReadOnlyList<SceneObject> items => itemRoot.Children;

    protected override void OnWake()
    {
        if (itemRoot.Parent != Object) Log.Warning("Item Root's Parent must be ScrollView!!!");
        if (itemRoot.Scale != Vector2.One) Log.Warning("Item Root's LocalScale must be Vector3.one!!!");
        initPosition = itemRoot.Position;
        SetScrollIndex(currentIndex, 0);
    }

    public int GetScrollIndex() => currentIndex;

    /// <summary>Goes to a page within `time` seconds, or at once if `time` is 0.</summary>
    public void SetScrollIndex(int index, float time)
    {
        Tweens.Current.CompleteTarget(itemRoot);
        index = Math.Clamp(index, 0, Math.Max(0, items.Count - 1));
        if (index != currentIndex) Tell(messageScroll, onScroll);
        currentIndex = targetIndex = index;
        var place = items.Count > 0 ? initPosition - items[index].Position : initPosition;
        if (time > 0) itemRoot.MoveTo(place, time).SetEase(Ease.InOutCubic).OnComplete(ScrollEnd);
        else
        {
            itemRoot.Position = place;
            ScrollEnd();
        }
    }

    public void ScrollEnd() => Tell(messageScrollEnd, onScrollEnd);

    public void OnPossibleDrag(PointerEvent e) => Tweens.Current.CompleteTarget(itemRoot);

    public void OnBeginDrag(PointerEvent e)
    {
        marginLock = true;
        (rootPosition, downPosition) = (itemRoot.Position, e.PressPosition);
        Tell(messageScrollBegin, onScrollBegin);
    }

    public void OnDrag(PointerEvent e)
    {
        drag = (e.Position - downPosition) * scrollSensitivity;
        if (items.Count == 0 || drag == default || marginLock && drag.Length() <= margin) return;
        if (marginLock) Tell(messageScroll, onScroll);
        marginLock = false;
        var (way, likeness) = Towards(drag);
        if (Math.Abs(likeness) < LeastLikeness) return;
        itemRoot.Position = rootPosition + Vector2.Normalize(way) * drag.Length() * (likeness < 0 ? likeness / 2 : likeness);
        if (likeness < 0 || drag.Length() <= way.Length() || targetIndex == currentIndex) return;
        // The page is fully in view now. The same drag goes on from here, and can pull in the page after it.
        SetScrollIndex(targetIndex, 0);
        (rootPosition, downPosition, drag) = (itemRoot.Position, e.Position, default);
    }

    // Chooses the previous or next page, whichever the drag pulls more into view.
    (Vector2 Way, float Likeness) Towards(Vector2 drag)
    {
        var (before, after) = (Math.Max(0, currentIndex - 1), Math.Min(items.Count - 1, currentIndex + 1));
        if (before == after) return Compare(Vector2.Dot(defaultDirection, drag) > 0 ? -defaultDirection : defaultDirection);
        var (back, on) = (Way(before), Way(after));
        targetIndex = before == currentIndex || after != currentIndex && on.Likeness >= back.Likeness ? after : before;
        return targetIndex == after ? on : back;

        (Vector2 Way, float Likeness) Way(int index) => Compare(items[currentIndex].Position - items[index].Position);
        (Vector2 Way, float Likeness) Compare(Vector2 way) => (way, Vector2.Dot(Vector2.Normalize(way), Vector2.Normalize(drag)));
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (items.Count == 0) return;
        var way = items[currentIndex].Position - items[targetIndex].Position;
        var index = Vector2.Dot(way, drag) > 0 && drag.Length() > way.Length() * bounceBackRate ? targetIndex : currentIndex;
        var left = (itemRoot.Position - initPosition + items[index].Position).Length();
        drag = default;
        SetScrollIndex(index, bounceBackSpeed > 0 ? MathF.Sqrt(left) * SecondsPerStep / bounceBackSpeed : 0);
    }
}

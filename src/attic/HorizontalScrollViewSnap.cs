using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Told by a `HorizontalScrollViewSnap` which of its items moves into the middle.</summary>
public interface IScrollViewSnap
{
    void OnChangeItem(int itemIndex, Element item);

    /// <summary>Called for each item at each refresh, before the item takes its place.</summary>
    void OnUpdateItem(int itemIndex, Element item);
}

/// <summary>Added to a scroll view whose content is a row, it lets one item glide into the middle after each drag.</summary>
public sealed class HorizontalScrollViewSnap : Component, IBeginDrag, IDrag, IEndDrag
{
    public enum ITEM_INDICATOR_ALIGN { DISABLE, TOP, BOTTOM }

    readonly List<Element> items = [];
    readonly List<Image> icons = [];
    Element? indicator, target;
    IScrollViewSnap? listener;
    int lastIndex;
    bool dragging;
    double startTime;
    float startX;

    public SceneObject? EventListener { get; set; }
    public ITEM_INDICATOR_ALIGN ItemIndicatorAlign { get; set { if (field != value) { field = value; RefreshIndicator(); } } }
    public string ActiveIcon { get; set; } = "pager-dot-on";
    public string DeactiveIcon { get; set; } = "pager-dot-off";
    public float IndicatorInterval { get; set { if (field != value) { field = value; RefreshIndicator(); } } }
    public float IndicatorOffset { get; set { if (field != value) { field = value; RefreshIndicator(); } } }

    /// <summary>Whether there is as much room between two items as beside the first one.</summary>
    public bool UseScreenSpacing { get; set; }

    /// <summary>While an item glides into the middle, each frame covers this part of the way that is left.</summary>
    public float SnapSpeed { get; set; } = .5f;
    public bool UseSwipeBySpeed { get; set; } = true;
    public float SwipeThresholdTime { get; set; } = .2f;

    /// <summary>The least speed of a swipe, in widths of the view per second.</summary>
    public float SwipeSensitivity { get; set; } = .3f;

    public event Action<int, Element>? OnChangeItem;

    ScrollView view => (ScrollView)Object;
    Row? content => view.Content as Row;
    float Shift { get => -view.Offset.X; set => view.Offset = new(-value, 0); }
    float ViewWidth => view.Size.X;
    IScrollViewSnap? Listener => listener ??= EventListener?.Get<IScrollViewSnap>();

    // Distance from the first item to another one.
    float PlaceOf(Element item) => item.X - items[0].X;

    protected override void OnStart() => Flow.Run(this, async () =>
    {
        await Wait.Tick();
        Refresh();
    });

    // ---- Layout ----

    public void Refresh()
    {
        if (content is not { } row) return;
        (view.Movement, view.HasInertia) = (ScrollMovement.Free, false);
        (row.Justify, row.Align) = (Align.Start, Align.Center);
        items.Clear();
        foreach (var item in row.Children.OfType<Element>().Where(static c => c.Active))
        {
            Listener?.OnUpdateItem(items.Count, item);
            items.Add(item);
        }
        if (items.Count > 0)
        {
            var left = MathF.Truncate((ViewWidth - items[0].Width) / 2);
            row.Padding = new(left, row.Padding.Y, MathF.Truncate((ViewWidth - items[^1].Width) / 2), row.Padding.W);
            if (UseScreenSpacing) row.Spacing = left;
        }
        RefreshIndicator();
    }

    void RefreshIndicator()
    {
        if (!Object.Exists() || Object.World == null) return;
        if (indicator == null) Object.Add(indicator = new Element { Name = "Indicator", Width = 0, Height = 0 });
        indicator.Active = ItemIndicatorAlign != ITEM_INDICATOR_ALIGN.DISABLE;
        foreach (var icon in icons) icon.Active = false;
        if (!indicator.Active || items.Count == 0) return;
        while (icons.Count < items.Count)
        {
            icons.Add(new Image { Name = "Icon", KeepsAspect = true, TakesTouch = false });
            indicator.Add(icons[^1]);
        }
        var size = Sprites.Find(DeactiveIcon)?.Size ?? default;
        var isTop = ItemIndicatorAlign == ITEM_INDICATOR_ALIGN.TOP;
        indicator.Anchor = new(.5f, isTop ? 1 : 0);
        indicator.AnchoredPosition = new(0, (size.Y / 2 - IndicatorOffset) * (isTop ? -1 : 1));
        var step = size.X + IndicatorInterval;
        // Many dots are drawn smaller, so that they all fit into the view's width.
        indicator.UniformScale = Math.Min(1, ViewWidth * .9f / (items.Count * step));
        for (var i = 0; i < items.Count; i++) (icons[i].Active, icons[i].Position) = (true, new((i - (items.Count - 1) / 2f) * step, 0));
        UpdateIcons();
    }

    void UpdateIcons()
    {
        for (var i = 0; i < icons.Count; i++) icons[i].Sprite = Sprites.Find(i == lastIndex ? ActiveIcon : DeactiveIcon);
    }

    // ---- The item in the middle ----

    /// <summary>The item that glides into the middle, null once it's there. Setting another one tells the listeners.</summary>
    public Element? TargetItem
    {
        get => target;
        set
        {
            target = value;
            if (value == null || items.IndexOf(value) is var index && index == lastIndex) return;
            OnChangeItem?.Invoke(index, value);
            Listener?.OnChangeItem(index, value);
            lastIndex = index;
            UpdateIcons();
        }
    }

    public int CurrentIndex => lastIndex;

    Element? Closest => items.MinBy(i => MathF.Abs(PlaceOf(i) + Shift));

    public void Prev(bool immediately) => Turn(-1, immediately);
    public void Next(bool immediately) => Turn(1, immediately);
    public void Move(int index, bool immediately) => Go(items[index], immediately);

    void Turn(int by, bool immediately)
    {
        if ((target ?? Closest) is not { } current) return;
        if (items.ElementAtOrDefault(items.IndexOf(current) + by) is { } next && items.Contains(current)) Go(next, immediately);
        else TargetItem = current;
    }

    void Go(Element item, bool immediately)
    {
        if (immediately) Shift = -PlaceOf(item);
        TargetItem = item;
    }

    protected override void OnUpdate()
    {
        if (target == null || items.Count == 0 || content is not { } row) return;
        var (place, end) = (-PlaceOf(target), ViewWidth - row.Width);
        if (MathF.Abs(Shift - place) < 1)
        {
            Shift = place;
            target = null;
            return;
        }
        var goal = Shift > 0 ? 0 : Shift < end - 1 ? end : place;
        Shift += (goal - Shift) * Math.Clamp(SnapSpeed, 0, 1);
    }

    // ---- Dragging ----

    public void OnBeginDrag(PointerEvent e)
    {
        (dragging, target, startTime, startX) = (true, null, World.Clock.RealTime, e.Position.X);
    }

    public void OnDrag(PointerEvent e)
    {
        if (!dragging) (dragging, target) = (true, null);
    }

    public void OnEndDrag(PointerEvent e)
    {
        dragging = false;
        var seconds = World.Clock.RealTime - startTime;
        var speed = (startX - e.Position.X) / Math.Max(seconds, 1.0 / Clock.TicksPerSecond);
        if (!UseSwipeBySpeed || seconds > SwipeThresholdTime || Math.Abs(speed) < ViewWidth * SwipeSensitivity) TargetItem = Closest;
        else Turn(speed >= 0 ? 1 : -1, false);
    }
}

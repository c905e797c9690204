using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Toolkit;

/// <summary>Pages side by side. A short flick moves one page, a longer drag settles on the nearest one.</summary>
public sealed class ScrollPage : Element, IBeginDrag, IDrag, IEndDrag
{
    const float Arrived = .05f;

    // A wide window would show the pages beside the middle one. So a page fades out over `Fading` of the width,
    // and is invisible when it covers less than `Gone` of the width.
    const float Fading = .45f, Gone = .08f;

    readonly Element content = new() { Name = "Content", Anchor = new(.5f), Pivot = new(0, .5f) };
    readonly List<Element> pages = [];
    readonly List<float> places = [];
    readonly HashSet<int> visiblePages = [];
    readonly Row? indicators;
    readonly Clock clock = World.Current.Clock;
    float shift, destination, downValue;
    double pressTime;
    int beginDragIndex;
    bool dragging;

    /// <summary>Pages keep their own widths, or take the view's.</summary>
    public enum CONTENT_SIZE { LOCAL, VIEWPORT }

    /// <summary>The edge at which the dots stand.</summary>
    public enum INDICATOR_POSITION { TOP, BOTTOM }

    public CONTENT_SIZE contentSize { get; init; } = CONTENT_SIZE.VIEWPORT;
    public INDICATOR_POSITION indicatorPosition { get; init { field = value; PlaceIndicators(); } } = INDICATOR_POSITION.BOTTOM;
    public float indicatorFromScroll { get; init { field = value; PlaceIndicators(); } } = 10;
    public string indicatorSelected { get; init; } = "pager-dot-on";
    public string indicatorUnselected { get; init; } = "pager-dot-off";

    void PlaceIndicators()
    {
        if (indicators == null) return;
        var isOnTop = indicatorPosition == INDICATOR_POSITION.TOP;
        indicators.Anchor = new(.5f, isOnTop ? 1 : 0);
        indicators.Pivot = new(.5f, isOnTop ? 0 : 1);
        indicators.AnchoredPosition = new(0, isOnTop ? indicatorFromScroll : -indicatorFromScroll);
    }

    public ScrollPage(bool useIndicator = false)
    {
        TakesTouch = true;
        Add(content);
        if (useIndicator) Add(indicators = new Row { Name = "Indicators", Spacing = 10 });
        PlaceIndicators();
        Add<Component>(new Glide(this));
    }

    public int pageGap { get; init; }

    /// <summary>How fast pages glide: each tick covers `transferSpeed` sixtieths of the way that is left.</summary>
    public float transferSpeed { get; init; } = 10;
    public float swipeMoveThreshold { get; init; } = 5;
    public float swipeTimeThreshold { get; init; } = .3f;

    public Action<int, Element>? onAppearPage { get; set; }
    public Action<int, Element>? onDisappearPage { get; set; }
    public Action<int>? onMoveTo { get; set; }

    public IReadOnlyList<Element> Pages
    {
        get => pages;
        init
        {
            foreach (var page in value) AddPage(page);
        }
    }

    public int PageCount => pages.Count;

    /// <summary>True unless the player drags the pages or they still glide.</summary>
    public bool IsAtRest => !dragging && shift == destination;

    /// <summary>The page nearest to the middle. Setting it jumps there.</summary>
    public int CurrentIndex
    {
        get
        {
            var nearest = -1;
            for (var i = 0; i < places.Count; i++)
                if (nearest < 0 || MathF.Abs(PlaceOf(i) - shift) < MathF.Abs(PlaceOf(nearest) - shift)) nearest = i;
            return nearest;
        }
        set
        {
            if (value < 0 || value >= PageCount) return;
            destination = PlaceOf(value);
            MoveContent(destination);
        }
    }

    // Where a page's middle stands, counted from the first one's.
    float PlaceOf(int index) => places[index];

    public void AddPage(Element page)
    {
        content.Add(page);
        pages.Add(page);
        indicators?.Add(new Image(indicatorUnselected) { TakesTouch = false });
        ArrangePages();
    }

    public Element? RemovePage(int index)
    {
        if (index < 0 || index >= PageCount)
        {
            Debugger.Error("UScrollPage.RemovePage : Out of index");
            return null;
        }
        var page = pages[index];
        pages.RemoveAt(index);
        // The last index is free: the next page that gets it appears anew.
        visiblePages.Remove(PageCount);
        // Pages out of sight are hidden, but this one may be shown elsewhere.
        (page.IsShown, page.Opacity) = (true, 1);
        page.SetParent(null);
        if (indicators != null) DestroyNow(indicators.Children[^1]);
        ArrangePages();
        return page;
    }

    void ArrangePages()
    {
        var current = places.Count > 0 ? Math.Min(CurrentIndex, PageCount - 1) : 0;
        places.Clear();
        for (var i = 0; i < pages.Count; i++)
        {
            pages[i].Pivot = new(.5f);
            pages[i].Anchor = new(0, .5f);
            if (contentSize == CONTENT_SIZE.VIEWPORT) pages[i].Size = Size;
            places.Add(i == 0 ? 0 : places[i - 1] + (pages[i - 1].Size.X + pages[i].Size.X) / 2 + pageGap);
            pages[i].AnchoredPosition = new(places[i], 0);
        }
        if (current >= 0) CurrentIndex = current;
    }

    protected override void Resized()
    {
        var (index, before) = (CurrentIndex, dragging);
        dragging = false;
        ArrangePages();
        CurrentIndex = index;
        dragging = before;
    }

    /// <summary>Glides to a page; setting `CurrentIndex` jumps there.</summary>
    public void MoveTo(int index)
    {
        if (index < 0 || index >= PageCount) return;
        destination = PlaceOf(index);
        onMoveTo?.Invoke(index);
    }

    public void MoveNext() => CurrentIndex++;
    public void MovePrev() => CurrentIndex--;

    void MoveContent(float to)
    {
        shift = to;
        content.AnchoredPosition = new(-to, 0);
        InvalidatePages();
    }

    // Pages out of sight aren't drawn.
    void InvalidatePages()
    {
        for (var i = 0; i < pages.Count; i++)
        {
            var inside = (Size.X + pages[i].Size.X) / 2 - MathF.Abs(PlaceOf(i) - shift);
            var visible = inside > 0;
            pages[i].IsShown = visible;
            if (visible) pages[i].Opacity = Math.Clamp((inside / Size.X - Gone) / Fading, 0, 1);
            if (visible && visiblePages.Add(i)) onAppearPage?.Invoke(i, pages[i]);
        }
        for (var i = 0; i < pages.Count; i++)
            if (!pages[i].IsShown && visiblePages.Remove(i)) onDisappearPage?.Invoke(i, pages[i]);
        for (var i = 0; i < indicators?.Children.Count; i++)
            ((Image)indicators.Children[i]).Sprite = Sprites.Find(i == CurrentIndex ? indicatorSelected : indicatorUnselected);
    }

    void Step()
    {
        if (dragging || shift == destination) return;
        var way = destination - shift;
        MoveContent(MathF.Abs(way) < Arrived ? destination : shift + way * Math.Clamp(transferSpeed / Clock.TicksPerSecond, 0, 1));
    }

    // ---- Dragging ----

    /// <summary>Ignores drags that go more up or down than sideways.</summary>
    public void OnBeginDrag(PointerEvent e)
    {
        var way = e.Position - e.PressPosition;
        if (MathF.Abs(way.X) <= MathF.Abs(way.Y)) return;
        dragging = true;
        beginDragIndex = CurrentIndex;
        downValue = shift;
        pressTime = clock.RealTime;
    }

    public void OnDrag(PointerEvent e)
    {
        if (dragging) MoveContent(shift - e.Delta.X);
    }

    public void OnEndDrag(PointerEvent e) => EndDrag();

    void EndDrag()
    {
        if (!dragging) return;
        dragging = false;
        var seconds = Math.Max(clock.RealTime - pressTime, 1.0 / Clock.TicksPerSecond);
        if (CurrentIndex == beginDragIndex && seconds < swipeTimeThreshold) FastSwipe(seconds);
        else MoveTo(CurrentIndex);
    }

    void FastSwipe(double seconds)
    {
        var speed = (shift - downValue) / seconds / Clock.TicksPerSecond;
        if (Math.Abs(speed) <= swipeMoveThreshold) return;
        MoveTo(Math.Clamp(CurrentIndex + Math.Sign(speed), 0, PageCount - 1));
    }

    sealed class Glide(ScrollPage view) : Component
    {
        protected override void OnEnable() => ApplicationEvents.Current.Paused += Paused;
        protected override void OnDisable() => ApplicationEvents.Current.Paused -= Paused;
        protected override void OnUpdate() => view.Step();
        void Paused(bool paused) => view.EndDrag();
    }
}

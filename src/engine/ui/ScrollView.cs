using System.Numerics;

namespace Glintmoor.Engine.Ui;

public enum ScrollMovement { Free, Elastic, Clamped }

/// <summary>A window onto larger content, moved by drag, flick, wheel or code.</summary>
public class ScrollView : Clip, IPossibleDrag, IBeginDrag, IDrag, IEndDrag, IWheel
{
    const float Stiffness = .18f, Slowdown = .135f, StopSpeed = 4, WheelStep = 90;

    // Stage units a second. A press in a list that moves faster only stops it: nobody can aim at a row at that speed.
    const float Aimable = 120;
    Vector2 aim, speed, dragStart, contentStart, lastOffset, seenOffset, seenMove, seenSize;
    bool dragging;
    Tween? glide;

    public ScrollView(Element content)
    {
        TakesTouch = true;
        Content = content;
        content.Pivot = new(0, 1);
        content.Anchor = new(0, 1);
        Add(content);
        Mover = new Motion(this);
        Add<Component>(Mover);
    }

    public Element Content { get; }
    Motion Mover { get; }
    public bool Horizontal { get; init; }
    public bool Vertical { get; init; } = true;
    public bool HasInertia { get; set; } = true;
    public ScrollMovement Movement { get; set; } = ScrollMovement.Elastic;

    /// <summary>After every move of the content, by drag, glide or code, and after the view's size has changed: lists fill their rows here.</summary>
    public Action? Scrolled { get; set; }

    /// <summary>How far the content is pushed to the left and up.</summary>
    public Vector2 Offset
    {
        get => new(-Content.AnchoredPosition.X, Content.AnchoredPosition.Y);
        set
        {
            if (value == Offset) return;
            Content.AnchoredPosition = new(-value.X, value.Y);
            Scrolled?.Invoke();
        }
    }

    public Vector2 MaxOffset => Vector2.Max(default, Content.Size - Size);

    /// <summary>Ends every motion of the content.</summary>
    public void Stop()
    {
        speed = default;
        glide?.Kill();
        glide = null;
    }

    /// <summary>Brings a place of the content into view.</summary>
    public Tween ScrollTo(Vector2 offset, double seconds = .3)
    {
        Stop();
        var to = Vector2.Clamp(offset, default, MaxOffset);
        aim = to;
        return glide = TweenVerbs.Run(this,
            static o => new(((ScrollView)o).Offset, 0, 0),
            static (o, v) => ((ScrollView)o).Offset = new(v.X, v.Y),
            new(to, 0, 0),
            seconds);
    }

    /// <summary>A touch stops the glide, also on a button in the list.</summary>
    public void OnPossibleDrag(PointerEvent e)
    {
        e.HasStopped |= seenMove.Length() * Clock.TicksPerSecond > Aimable;
        Stop();
    }

    /// <summary>A drag along the axis that this view doesn't scroll goes to a view around it, if there is one.</summary>
    public void OnBeginDrag(PointerEvent e)
    {
        var moved = e.Position - e.PressPosition;
        var outward = !Horizontal && MathF.Abs(moved.X) > MathF.Abs(moved.Y) || !Vertical && MathF.Abs(moved.Y) > MathF.Abs(moved.X);
        if (outward && Pointer.Current.PassDragUp(this)) return;
        dragging = true;
        dragStart = e.Position;
        contentStart = Offset;
    }

    public void OnDrag(PointerEvent e)
    {
        if (!dragging) return;
        var moved = e.Position - dragStart;
        var wanted = contentStart + new Vector2(Horizontal ? -moved.X : 0, Vertical ? moved.Y : 0);
        var inside = Vector2.Clamp(wanted, default, MaxOffset);
        Offset = Movement switch
        {
            ScrollMovement.Free => wanted,
            ScrollMovement.Clamped => inside,
            _ => inside + Rubber(wanted - inside),
        };
    }

    // How far the content follows a drag beyond its edge: less and less, the longer the drag gets.
    Vector2 Rubber(Vector2 over)
    {
        static float One(float v, float room) => room <= 0 ? 0 : MathF.Sign(v) * (1 - 1 / (MathF.Abs(v) * .55f / room + 1)) * room;
        return new(One(over.X, Size.X), One(over.Y, Size.Y));
    }

    public void OnEndDrag(PointerEvent e)
    {
        dragging = false;
        if (!HasInertia) speed = default;
    }

    /// <summary>Where the mouse was when its wheel last scrolled the content.</summary>
    public Vector2? WheeledAt { get; private set; }

    public void OnWheel(PointerEvent e)
    {
        WheeledAt = e.Position;
        var by = Horizontal && !Vertical ? new Vector2(-e.Delta.Y, 0) : new Vector2(0, -e.Delta.Y);
        ScrollBy(by * WheelStep, .16);
    }

    /// <summary>Scrolls on from where a running motion will end. Does nothing while the player drags the list.</summary>
    public void ScrollBy(Vector2 way, double seconds = .3)
    {
        if (!dragging) ScrollTo((glide is { IsActive: true } ? aim : Offset) + way, seconds);
    }

    void Step()
    {
        const float second = 1f / Clock.TicksPerSecond;
        if (dragging)
        {
            var now = (Offset - lastOffset) / second;
            speed = Vector2.Lerp(speed, now, .35f);
            lastOffset = Offset;
            return;
        }
        lastOffset = Offset;
        var inside = Vector2.Clamp(Offset, default, MaxOffset);
        var over = Offset - inside;
        if (speed == default && over == default) return;
        speed *= MathF.Pow(Slowdown, second);
        if (speed.Length() < StopSpeed) speed = default;
        if (Movement == ScrollMovement.Elastic && over != default)
        {
            speed *= .8f;
            Offset = over.Length() < .5f ? inside : Offset - over * Stiffness + speed * second;
            return;
        }
        var next = Offset + speed * second;
        var end = Movement == ScrollMovement.Clamped ? Vector2.Clamp(next, default, MaxOffset) : next;
        if (end != next) speed = default;
        Offset = end;
    }

    sealed class Motion(ScrollView view) : Component
    {
        protected override void OnUpdate()
        {
            view.Step();
            view.seenMove = view.Offset - view.seenOffset;
            if (view.seenMove == default) return;
            view.seenOffset = view.Offset;
            Pointer.Current.Hover();
        }

        /// <summary>Here, a new size is noticed in the tick in which it was set, so no frame is drawn without the new rows.</summary>
        protected override void OnLateUpdate()
        {
            if (view.seenSize == view.Size) return;
            var isNew = view.seenSize == default;
            view.seenSize = view.Size;
            if (!isNew) view.Scrolled?.Invoke();
        }
    }
}

using System.Numerics;

namespace Glintmoor.Engine.Ui;

/// <summary>What the pointer did, in stage units.</summary>
public sealed class PointerEvent
{
    public Vector2 Position { get; internal set; }
    public Vector2 Delta { get; internal set; }
    public Vector2 PressPosition { get; internal set; }
    public int Button { get; internal set; }

    /// <summary>The object that was hit, not necessarily the one that handles the event.</summary>
    public SceneObject? Target { get; internal set; }
    public SceneObject? Pressed { get; internal set; }
    public bool IsDragging { get; internal set; }

    /// <summary>Set to true if the press has stopped a moving list. It then clicks nothing.</summary>
    public bool HasStopped { get; set; }

    /// <summary>Real seconds since the press.</summary>
    public double Held { get; internal set; }
}

public interface IPointerDown { void OnPointerDown(PointerEvent e); }
public interface IPointerUp { void OnPointerUp(PointerEvent e); }
public interface IPointerEnter { void OnPointerEnter(PointerEvent e); }
public interface IPointerLeave { void OnPointerLeave(PointerEvent e); }
public interface IPointerClick { void OnPointerClick(PointerEvent e); }

/// <summary>A button, or a row that's clicked like one. After a click on it, whatever appears under the mouse ignores the rest of a double click.</summary>
public interface IPressable : IPointerClick
{
    /// <summary>Whether anything comes of a click.</summary>
    bool DoesSomething => true;
}

/// <summary>Told when the mouse, with no button held, comes over the object or leaves it.</summary>
public interface IHover { void OnHover(bool isOver); }

/// <summary>Told at every press on the object or inside it, before the mouse has moved.</summary>
public interface IPossibleDrag { void OnPossibleDrag(PointerEvent e); }
public interface IBeginDrag { void OnBeginDrag(PointerEvent e); }
public interface IDrag { void OnDrag(PointerEvent e); }
public interface IEndDrag { void OnEndDrag(PointerEvent e); }
public interface IWheel { void OnWheel(PointerEvent e); }

/// <summary>
/// Brings the mouse to elements and objects: the topmost element takes the touch, and its nearest ancestor
/// with a handler answers. Only where there's no element do objects of the world follow.
/// </summary>
public sealed class Pointer
{
    const float DragDistance = 10, Stride = 8, SamePlace = 24;
    const double LongestRow = 2.5;

    // Where a mouse is that has left the window: over nothing.
    static readonly Vector2 outside = new(-100000);

    readonly World world = World.Current;
    readonly Sight sight = new();
    readonly PointerEvent now = new();
    long lookedAt = -1, hoveredAt = -1, clickedAt = -1;
    SceneObject? over, hovered, pressHandler, dragHandler, lastClicked;
    Vector2 lastPlace;
    double pressTime, rowTime, lastTime = double.MinValue;
    bool hasMovedOn;

    public Pointer()
    {
        Input.Current.Happened += Take;
        Input.Current.Settled += Settle;
    }

    /// <summary>The running world's pointer. The mouse only works there after the first use of this property.</summary>
    public static Pointer Current => World.Current.Get<Pointer>();

    void Take(InputEvent happened)
    {
        switch (happened.Kind)
        {
            case InputKind.PointerDown when happened.Button <= 1: Press(happened); break;
            case InputKind.PointerUp when happened.Button <= 1: Release(happened.Position); break;
            case InputKind.PointerMove: Move(happened.Position); break;
            case InputKind.PointerLeave when now.Pressed == null: Move(outside); break;
            case InputKind.Wheel: Wheel(happened.Position); break;
        }
    }

    /// <summary>What lies under a point of the stage.</summary>
    public SceneObject? HitTest(Vector2 point)
    {
        if (lookedAt != world.Clock.Ticks || !now.IsDragging)
        {
            sight.Look(world);
            lookedAt = world.Clock.Ticks;
        }
        for (var i = sight.Count - 1; i >= 0; i--)
        {
            ref readonly var seen = ref sight[i];
            if (seen.Visual is not Element { TakesTouch: true } element || seen.Scope.Clip is { } clip && !clip.Contains(point)) continue;
            var at = seen.Scope.OnStage ? point : seen.Scope.Camera.ToWorldPoint(point);
            if (element.TryToLocal(at, out var local) && element.LocalBounds.Contains(local) && element.Covers(local)) return element;
        }
        return world.Get<Colliders>().At(Cameras.Main.ToWorldPoint(point))?.Object;
    }

    void Press(in InputEvent happened)
    {
        var hit = HitTest(happened.Position);
        pressTime = world.Clock.RealTime;
        (now.Position, now.PressPosition, now.Delta, now.Button) = (happened.Position, happened.Position, default, happened.Button);
        (now.Target, now.Pressed, now.IsDragging, now.HasStopped) = (hit, hit, false, false);
        Enter(hit);
        dragHandler = HandlerOf<IDrag>(hit);
        if (dragHandler != null) Call<IPossibleDrag>(dragHandler, static (h, e) => h.OnPossibleDrag(e));
        pressHandler = now.HasStopped ? null : Tell<IPointerDown>(hit, static (h, e) => h.OnPointerDown(e)) ?? HandlerOf<IPointerClick>(hit);
    }

    // A fast mouse jumps over things: what lies on its way is entered too.
    void Move(Vector2 to)
    {
        var from = now.Position;
        if (from == to) return;
        now.Held = world.Clock.RealTime - pressTime;
        if (now.Pressed == null)
        {
            (now.Delta, now.Position) = (to - from, to);
            Hover();
            return;
        }
        var steps = Math.Max(1, (int)((to - from).Length() / Stride));
        for (var i = 1; i <= steps && now.Pressed != null; i++)
        {
            now.Position = Vector2.Lerp(from, to, (float)i / steps);
            Enter(HitTest(now.Position));
        }
        (now.Delta, now.Position) = (to - from, to);
        if (now.Pressed != null) Drag();
    }

    /// <summary>Finds out what the mouse is over. That's done for the first and the last move of a tick, and when a list scrolls under the mouse.</summary>
    internal void Hover()
    {
        if (now.Pressed != null || hoveredAt == world.Clock.Ticks)
        {
            hasMovedOn = now.Pressed == null;
            return;
        }
        hoveredAt = world.Clock.Ticks;
        var next = HandlerOf<IHover>(HitTest(now.Position));
        if (next == hovered) return;
        var before = hovered;
        hovered = next;
        if (before.Exists()) Call<IHover>(before, static (h, _) => h.OnHover(false));
        if (next != null) Call<IHover>(next, static (h, _) => h.OnHover(true));
    }

    void Settle()
    {
        if (!hasMovedOn) return;
        (hasMovedOn, hoveredAt) = (false, -1);
        Hover();
    }

    void Drag()
    {
        if (!dragHandler.Exists()) return;
        if (!now.IsDragging)
        {
            if ((now.Position - now.PressPosition).Length() < DragDistance) return;
            now.IsDragging = true;
            LetGoOfPress();
            Call<IBeginDrag>(dragHandler, static (h, e) => h.OnBeginDrag(e));
        }
        Call<IDrag>(dragHandler, static (h, e) => h.OnDrag(e));
    }

    // Whether a click counts. Quick clicks in one place are all meant for the button that the first one hit, not for anything that
    // has appeared under the mouse since then: a double click that closes a window must not press what lay behind it.
    bool IsMeant(SceneObject clicked, Vector2 at)
    {
        var isMeant = clicked == lastClicked || !IsInRow(at);
        (rowTime, clickedAt) = (world.Clock.RealTime, world.Clock.Ticks);
        if (isMeant && clicked.Get<IPressable>() is { DoesSomething: true }) (lastClicked, lastPlace, lastTime) = (clicked, at, rowTime);
        return isMeant;
    }

    /// <summary>A key has just done what this button does: clicks that are still on their way to it press nothing behind it.</summary>
    public void Answered(Element button)
    {
        // If there was a click in this tick, it has pressed the button, not a key. `IsMeant` has already noted the click.
        if (clickedAt == world.Clock.Ticks) return;
        (lastClicked, lastPlace) = (button, button.Bounds.Center);
        lastTime = rowTime = world.Clock.RealTime;
    }

    // Whether a click follows others in the same place too quickly. After `LongestRow` seconds clicks count in any case.
    bool IsInRow(Vector2 at) => (at - lastPlace).Length() < SamePlace && world.Clock.RealTime - lastTime is var since
        && (since < Haste.Reads || since < LongestRow && world.Clock.RealTime - rowTime < Haste.Row);

    /// <summary>The last press only stopped what was moving.</summary>
    public bool HasStopped => now.HasStopped;

    /// <summary>Whether a click there would be ignored, because it would follow others too quickly.</summary>
    public bool IsImpatient(Vector2 at) => IsInRow(at) && HandlerOf<IPointerClick>(HitTest(at)) != lastClicked;

    // A button in a list comes up again as soon as the list moves.
    void LetGoOfPress()
    {
        if (pressHandler == dragHandler || !pressHandler.Exists()) return;
        var let = pressHandler;
        pressHandler = null;
        Call<IPointerUp>(let, static (h, e) => h.OnPointerUp(e));
    }

    void Release(Vector2 at)
    {
        if (now.Pressed == null) return;
        Move(at);
        now.Held = world.Clock.RealTime - pressTime;
        var hit = HitTest(at);
        now.Target = hit;
        var (wasPressed, wasDragged) = (pressHandler, now.IsDragging ? dragHandler : null);
        (now.Pressed, pressHandler, dragHandler) = (null, null, null);
        if (wasPressed.Exists())
        {
            Call<IPointerUp>(wasPressed, static (h, e) => h.OnPointerUp(e));
            var clicked = HandlerOf<IPointerClick>(hit);
            var isClick = clicked != null
                && clicked == HandlerOf<IPointerClick>(wasPressed)
                && (wasDragged == null || wasDragged == wasPressed)
                && IsMeant(clicked, at);
            if (isClick) Call<IPointerClick>(clicked!, static (h, e) => h.OnPointerClick(e));
        }
        if (wasDragged.Exists()) Call<IEndDrag>(wasDragged, static (h, e) => h.OnEndDrag(e));
        now.IsDragging = false;
        Enter(null);
    }

    void Wheel(Vector2 by)
    {
        now.Delta = by;
        Tell<IWheel>(HitTest(now.Position), static (h, e) => h.OnWheel(e));
    }

    void Enter(SceneObject? hit)
    {
        if (hit == over) return;
        var before = over;
        over = hit;
        if (before.Exists()) Tell<IPointerLeave>(before, static (h, e) => h.OnPointerLeave(e));
        now.Target = hit;
        if (hit != null) Tell<IPointerEnter>(hit, static (h, e) => h.OnPointerEnter(e));
    }

    /// <summary>Called by a handler that has no use for a drag: gives it to the next handler above. Returns false if there is none.</summary>
    public bool PassDragUp(SceneObject from)
    {
        if (HandlerOf<IDrag>(from.Parent) is not { } next) return false;
        dragHandler = next;
        Call<IBeginDrag>(next, static (h, e) => h.OnBeginDrag(e));
        return true;
    }

    static SceneObject? HandlerOf<T>(SceneObject? at) where T : class
    {
        for (; at != null; at = at.Parent)
            if (at.Get<T>() != null) return at;
        return null;
    }

    SceneObject? Tell<T>(SceneObject? target, Action<T, PointerEvent> call) where T : class
    {
        var handler = HandlerOf<T>(target);
        if (handler != null) Call(handler, call);
        return handler;
    }

    // The object itself and every component that listens.
    void Call<T>(SceneObject handler, Action<T, PointerEvent> call) where T : class
    {
        if (handler is T self) Guard(self, call);
        for (var i = 0; i < handler.Components.Count; i++)
            if (handler.Components[i] is T component && handler.Components[i].IsActiveAndEnabled) Guard(component, call);
    }

    void Guard<T>(T handler, Action<T, PointerEvent> call)
    {
        try { call(handler, now); }
        catch (Exception e) { Log.Exception(e); }
    }
}

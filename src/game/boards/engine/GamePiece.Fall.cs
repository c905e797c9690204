using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>
/// How a piece falls: cell by cell, ever faster, with a little bounce at the end. `GameManager` moves all falling pieces once a tick,
/// without tweens, so that a cascade creates no garbage.
/// </summary>
public sealed partial class GamePiece
{
    enum Motion { None, Falling, Landing, Leaving }

    const float SquashTicks = 12, LeastSqueeze = .05f, MostSqueeze = .12f, MostStretch = .1f, RelaxTicks = 3;

    Motion motion;
    Vector2 from, to;
    int tick, ticks;

    // The view's scale at rest, and how much its speed makes it longer than wide.
    float fit = 1, stretch;
    float velocity;
    bool lands, startsFromRest;

    // Hides the part of the view that is still beyond the edge through which the piece comes or goes.
    readonly Cutout door = new() { Box = default };
    Vector2 edge, outward;
    bool crosses;
    Board? receiver;

    /// <summary>Whether the piece is in `GameManager.Moving`.</summary>
    public bool IsListed { get; internal set; }

    /// <summary>Resets the speed, so that the next fall starts slowly.</summary>
    internal void ComeToRest() => velocity = GM.startVelocity;

    /// <summary>Starts the fall to the place of the cell that owns the piece by now.</summary>
    public void Drop(bool isEndOfDrop, bool isDropFromSide)
    {
        if (motion == Motion.Landing)
        {
            motion = Motion.None;
            view!.WorldPosition = to;
        }
        lands = isEndOfDrop && !isDropFromSide;
        State = STATE.DROP;
        receiver = owner;
        Move(Motion.Falling, owner.Position);
        crosses = from.Y - to.Y > GameManager.Size * 1.5f;
    }

    // Speed of the last step, from 0 for `startVelocity` to 1 for `maxVelocity`.
    float Speed => stretch / MostStretch;

    void Move(Motion kind, Vector2 target)
    {
        startsFromRest = velocity <= GM.startVelocity;
        velocity = Math.Min(velocity + GM.gravity / Clock.TicksPerSecond, GM.maxVelocity);
        from = view!.WorldPosition;
        to = target;
        tick = 0;
        stretch = MostStretch * Math.Clamp((velocity - GM.startVelocity) / (GM.maxVelocity - GM.startVelocity), 0, 1);
        ticks = Math.Max(1, (int)Clock.TicksOf(Vector2.Distance(from, to) / velocity));
        motion = kind;
        List();
    }

    void List()
    {
        if (IsListed) return;
        IsListed = true;
        GM.Moving.Add(this);
    }

    /// <summary>Lets the piece sink through the portal's lower edge. The rules don't wait for it.</summary>
    internal void LeaveThroughPortal(Board portal)
    {
        if (view == null) return;
        StopMoving();
        view.Z -= .15f;
        var below = portal.Position - new Vector2(0, GameManager.Size);
        PassEdge(portal.Position, below);
        Move(Motion.Leaving, below);
    }

    /// <summary>Moves the piece by one tick. Returns false once it rests.</summary>
    internal bool Step()
    {
        var resizes = Resize();
        if (motion == Motion.None)
        {
            if (resizes) Shape(0);
            return resizes;
        }
        if (motion == Motion.Landing) return Squash() || resizes;
        tick++;
        if (tick < ticks && !GM.World.IsWatched) return true;
        var way = (float)tick / ticks;
        view!.WorldPosition = Vector2.Lerp(from, to, startsFromRest ? way * (1 + way) / 2 : way);
        Shape(stretch);
        if (crosses) CrossGap();
        else FollowEdge();
        if (tick < ticks) return true;
        if (motion == Motion.Leaving)
        {
            motion = Motion.None;
            Remove();
            return false;
        }
        Arrive();
        return motion != Motion.None || room != owner.Room;
    }

    void Arrive()
    {
        State = STATE.STABLE;
        var cell = receiver;
        receiver = null;
        view!.WorldPosition = owner.Position;
        crosses = false;
        ForgetEdge();
        tick = 0;
        motion = Motion.Landing;
        if (!GM.World.IsWatched) StopBounce();
        if (lands)
        {
            VoskSoundHelper.Play("stack", .4f + .6f * Speed);
            ComeToRest();
        }
        cell?.OnPieceArrived();
    }

    // ---- Ways in and out ----

    const float Doorway = GameManager.Size * (1 + GameManager.BOARD_PADDING) / 2;

    internal void EnterFromAbove() => EnterFrom(owner.Position + new Vector2(0, GameManager.Size));

    /// <summary>Places the piece at `outside`, next to its cell. It becomes visible as it crosses the edge between them.</summary>
    internal void EnterFrom(Vector2 outside)
    {
        Position = outside;
        PassEdge(owner.Position, outside);
    }

    /// <summary>Shows only the part of the piece that is on the inner side of the edge between the two places.</summary>
    internal void PassEdge(Vector2 inside, Vector2 outside)
    {
        if (view is not Visual visual) return;
        outward = Vector2.Normalize(outside - inside);
        (edge, visual.Cutout) = (inside + Doorway * outward, door);
        FollowEdge();
    }

    // Hides the piece while it falls past a hole in the board.
    void CrossGap()
    {
        if (view!.WorldPosition.Y < (from.Y + to.Y) / 2) PassEdge(to, from);
        else PassEdge(from, to);
    }

    internal void FollowEdge()
    {
        const float far = 9;
        if (view is not Visual { Cutout: not null }) return;
        door.Box = Box.Around((edge - view.WorldPosition) / view.Scale - far * outward, new(2 * far));
    }

    internal void ForgetEdge()
    {
        if (view is Visual { Cutout: not null } visual) visual.Cutout = null;
    }

    // ---- Shape ----

    // Size of the piece, 1 for a whole cell. `Resize` brings it to `Board.Room` step by step.
    float room = 1;

    /// <summary>Lets the piece grow or shrink to the size that its cell allows.</summary>
    internal void Refit()
    {
        if (view != null && room != owner.Room) List();
    }

    bool Resize()
    {
        const float perTick = .05f;
        if (view == null || room == owner.Room) return false;
        room += Math.Clamp(owner.Room - room, -perTick, perTick);
        return true;
    }

    /// <summary>Gives the view its proper size again, after an animation has changed it.</summary>
    internal void RestoreSize()
    {
        if (view != null) Shape(0);
    }

    /// <summary>Factor by which the piece is drawn larger than its cell allows.</summary>
    internal float Swell
    {
        get;
        set
        {
            field = value;
            if (view != null && motion == Motion.None) Shape(0);
        }
    } = 1;

    // Stretches the view to its height, or to its width if `longer` is negative.
    void Shape(float longer) => view!.Scale = fit * room * Swell * new Vector2(1 - longer, 1 + longer);

    // Squashes a piece that has landed for a moment, with its lower edge on the floor. One that falls on only loses its stretch. It stays
    // at `to`, though a butterfly that rises may have given it another cell by now.
    bool Squash()
    {
        tick++;
        var part = tick / SquashTicks;
        var squeeze = lands
            ? (LeastSqueeze + (MostSqueeze - LeastSqueeze) * Speed) * MathF.Sin(part * 1.6f * MathF.PI) * (1 - part) * 1.5f
            : 0;
        Shape(stretch * Math.Max(0, 1 - tick / RelaxTicks) - squeeze);
        view!.WorldPosition = to - new Vector2(0, GameManager.Size * squeeze / 2);
        if (tick < SquashTicks) return true;
        StopBounce();
        return false;
    }

    // Ends the bounce at the place where the piece has landed, even if it belongs to another cell by now.
    void StopBounce()
    {
        if (motion != Motion.Landing) return;
        motion = Motion.None;
        if (view == null) return;
        Shape(0);
        view.WorldPosition = to;
    }

    /// <summary>Stops every motion. The cell that waits for the piece counts it as arrived.</summary>
    internal void StopMoving()
    {
        StopBounce();
        if (motion == Motion.None) return;
        motion = Motion.None;
        State = STATE.STABLE;
        var cell = receiver;
        receiver = null;
        cell?.OnPieceArrived();
    }
}

using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>Moves the views of many jewels for a while. For the rules, the jewels stay in their cells.</summary>
public abstract class Sway : Recycler
{
    IReadOnlyList<Board> cells = [];
    long started;
    int play;
    float ticks;

    protected Vector2 Middle { get; private set; }

    protected static void Begin(string name, IReadOnlyList<Board> cells, Vector2 middle, float seconds)
    {
        if (!World.Current.IsWatched || cells.Count == 0 || Pool.GetItem<Sway>(name, GorvUtils.GM.Object) is not { } sway) return;
        (sway.cells, sway.Middle, sway.started, sway.ticks, sway.play) =
            (cells, middle, sway.World.Clock.Ticks, (float)Clock.TicksOf(seconds), GorvUtils.GM.Play);
    }

    /// <summary>Runs after the tick's routines, as these may put new jewels into the cells.</summary>
    protected override void OnLateUpdate()
    {
        // A new play has begun, whose jewels mustn't move.
        if (play != GorvUtils.GM.Play)
        {
            Pool.Abandon(Object);
            return;
        }
        var part = Math.Min(1, (World.Clock.Ticks - started) / ticks);
        foreach (var cell in cells)
        {
            if (cell.Piece is not { GO: { } view, IsStable: true } piece) continue;
            (view.WorldPosition, piece.Swell) = part < 1 ? Place(cell.Position, part) : (cell.Position, 1);
        }
        if (part >= 1) Pool.Abandon(Object);
    }

    /// <summary>Place and size of a jewel's view. `home` is the place of its cell, `part` the share of the time that has passed.</summary>
    protected abstract (Vector2 Place, float Size) Place(Vector2 home, float part);
}

/// <summary>Lets jewels run together in a spiral and out again during a shuffle.</summary>
public sealed class Whirl : Sway
{
    public static void Show(IReadOnlyList<Board> cells, float seconds) => Begin("Whirl", cells, default, seconds);

    protected override (Vector2, float) Place(Vector2 home, float part)
    {
        part = Eases.At(Ease.InOutSine, part);
        var (inwards, turn) = (MathF.Sin(part * MathF.PI), part * MathF.Tau);
        // The spiral turns slowly while it's wide, so that no corner leaves the board.
        turn -= .7f * MathF.Sin(turn);
        return (Vector2.Transform(home, Matrix3x2.CreateRotation(-turn)) * (1 - .85f * inwards), 1 - .3f * inwards);
    }
}

/// <summary>Draws all jewels towards a place that is about to burst, and lets them tremble.</summary>
public sealed class Pull : Sway
{
    public static void Show(IReadOnlyList<Board> cells, Vector2 middle, float seconds) => Begin("Pull", cells, middle, seconds);

    protected override (Vector2, float) Place(Vector2 home, float part)
    {
        const float most = .45f, tremor = .05f;
        var way = Middle - home;
        var strength = part * part;
        var phase = home.X * 7 + home.Y * 13 + part * 90;
        var trembling = new Vector2(MathF.Sin(phase), MathF.Cos(phase * 1.3f)) * tremor;
        return (home + way / (1 + way.Length()) * most * strength + trembling * strength, 1);
    }
}

using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Toolkit;

namespace Glintmoor.Game.Boards.Elements;

/// Jewels that are dealt anew run together in a spiral and out again, so that nobody sees how they change.
public sealed class Whirl : Recycler
{
    const float Inwards = .85f, Shrinks = .3f;

    IReadOnlyList<Board> cells = [];
    long started;
    float ticks;

    public static void Show(IReadOnlyList<Board> cells, float seconds)
    {
        if (!World.Current.IsWatched || cells.Count == 0 || Pool.GetItem<Whirl>("Whirl", GorvUtils.GM.Object) is not { } whirl) return;
        (whirl.cells, whirl.started, whirl.ticks) = (cells, whirl.World.Clock.Ticks, (float)Clock.TicksOf(seconds));
    }

    /// After the tick's routines, which put new jewels on their cells.
    protected override void OnLateUpdate()
    {
        var part = Math.Min(1, (World.Clock.Ticks - started) / ticks);
        Place(Eases.At(Ease.InOutSine, part));
        if (part >= 1) Pool.Abandon(Object);
    }

    void Place(float part)
    {
        var inwards = part < 1 ? MathF.Sin(part * MathF.PI) : 0;
        var turn = part < 1 ? Matrix3x2.CreateRotation(-part * MathF.Tau) * (1 - Inwards * inwards) : Matrix3x2.Identity;
        foreach (var cell in cells)
        {
            if (cell.Piece is not { GO: { } view, IsStable: true } piece) continue;
            view.WorldPosition = Vector2.Transform(cell.Position, turn);
            piece.Swell = 1 - Shrinks * inwards;
        }
    }
}

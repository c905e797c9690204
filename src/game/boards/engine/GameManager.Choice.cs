using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

/// Two clicks do what a swipe does: on a jewel, then on the neighbour with which it changes places.
public sealed partial class GameManager
{
    ChoiceMark? chosen;

    /// The player has clicked on a piece.
    public void Choose(Point pt)
    {
        var before = chosen?.PT;
        Unchoose();
        if (before is { } from && from.Adjacent(pt)) Swipe(from, pt);
        else if (before != pt && State == GORV_GAMESTATE.PLAY && canMove && this[pt] is { IsFilled: true } cell && cell.IsSwitchable())
        {
            chosen = Pool.GetItem<ChoiceMark>(nameof(ChoiceMark), Object);
            chosen?.Show(cell);
        }
    }

    internal void Unchoose()
    {
        if (chosen != null) Pool.Abandon(chosen.Object);
        chosen = null;
    }
}

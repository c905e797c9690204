using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Boards.Engine;

/// Turns a touch on a piece into a move or a tap. A drag is over when the pointer enters another piece.
public sealed class PieceTracker : Component, IPointerDown, IPointerEnter, IPointerUp, IPointerClick
{
    static Drag drag => World.Current.Get<Drag>();

    public Point PT { get; private set; }

    internal void Follow(Point point) => PT = point;

    public void OnPointerDown(PointerEvent e)
    {
        (drag.Origin, drag.IsBeingDragged, drag.HasLeft) = (PT, true, false);
        GorvUtils.GM.AnswerTouch(PT);
    }

    public void OnPointerEnter(PointerEvent e)
    {
        var now = drag;
        if (!now.IsBeingDragged || PT == now.Origin) return;
        (now.IsBeingDragged, now.HasLeft) = (false, true);
        if (PT.Adjacent(now.Origin)) GorvUtils.GM.Swipe(now.Origin, PT);
    }

    public void OnPointerUp(PointerEvent e) => drag.IsBeingDragged = false;

    /// A piece that was swiped may lie under the pointer again when it's let go.
    public void OnPointerClick(PointerEvent e)
    {
        if (e.Target == Object && !drag.HasLeft) GorvRelay.FireOnClickPiece(PT);
    }

    sealed class Drag
    {
        public Point Origin;
        public bool IsBeingDragged, HasLeft;
    }
}

/// Tells which cell's panel was tapped.
public sealed class PanelTracker : Component, IPointerClick
{
    public Point PT { get; private set; }

    internal void Follow(Point point) => PT = point;

    public void OnPointerClick(PointerEvent e) => GorvRelay.FireOnClickPanel(PT);
}

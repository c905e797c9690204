using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>Turns a touch on a piece into a move or a tap. A drag is over when the pointer enters another piece.</summary>
public sealed class PieceTracker : Component, IPointerDown, IPointerEnter, IPointerClick
{
    static Drag drag => World.Current.Get<Drag>();

    public Point PT { get; private set; }
    internal void Follow(Point point) => PT = point;

    public void OnPointerDown(PointerEvent e)
    {
        (drag.Piece, drag.Origin) = (Object, PT);
        GorvUtils.GM.AnswerTouch(PT);
    }

    /// <summary>
    /// Makes the move when the pointer enters another piece. A press raises this event, too, and the piece pressed before may have been
    /// destroyed without a release: only the piece that is still pressed counts.
    /// </summary>
    public void OnPointerEnter(PointerEvent e)
    {
        var now = drag;
        if (now.Piece == null || now.Piece != e.Pressed || e.Pressed == Object || PT == now.Origin) return;
        now.Piece = null;
        if (PT.Adjacent(now.Origin)) GorvUtils.GM.Swipe(now.Origin, PT);
    }

    /// <summary>After a swipe, the same piece may lie under the pointer again when it's released. That's no click.</summary>
    public void OnPointerClick(PointerEvent e)
    {
        if (e.Target == Object && drag.Piece == Object) GorvRelay.FireOnClickPiece(PT);
    }

    // The piece that was pressed, until it's swiped, and where it stood.
    sealed class Drag
    {
        public SceneObject? Piece;
        public Point Origin;
    }
}

/// <summary>Tells which cell's panel was tapped.</summary>
public sealed class PanelTracker : Component, IPointerClick
{
    public Point PT { get; private set; }

    internal void Follow(Point point) => PT = point;

    public void OnPointerClick(PointerEvent e) => GorvRelay.FireOnClickPanel(PT);
}

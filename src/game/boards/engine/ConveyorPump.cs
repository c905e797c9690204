/*
 * Moves the pieces on belts and turning plates one cell on, then hands over to the match pump.
 * ResetPump collects the belts, so it has to run before Next finds anything to move. Next starts a
 * step through MoveBelts, which reassigns the pieces to their new cells at once, while SendOut and
 * Settle start the tweens with which the views catch up. Both raise moveCount and lower it on
 * completion, and Next keeps returning this pump until the count is back at zero.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>Belts carry their pieces one cell on after each move.</summary>
public sealed class ConveyorPump(GameManager gm) : GamePump(gm)
{
    const double time = .5;

    // Each belt from its first cell to its last.
    readonly List<List<Board>> conveyors = [];
    int moveCount;
    /// <summary>
    /// Set once a step has started, so that the call after its last tween goes to matchPump instead
    /// of starting another step.
    /// </summary>
    bool isMoved;

    public override PUMP_STATE State => PUMP_STATE.CONVEYOR;

    public override GamePump Next()
    {
        if (moveCount >= 1) return this;
        if (isMoved)
        {
            isMoved = false;
            return GM.matchPump;
        }
        if (conveyors.Count == 0) return GetNextPhaseOfEnd();
        if (!GM.IsAllBoardStable) return this;
        MoveBelts();
        // No tween has begun, as when each belt is blocked or empty, so there's nothing to wait
        // for.
        if (moveCount < 1) return GetNextPhaseOfEnd();
        isMoved = true;
        return this;
    }

    // ---- One step of all belts ----

    void MoveBelts()
    {
        var pending = new List<List<Board>>(conveyors);
        List<Board>? next = null;
        // `carried` keeps the piece that left the first belt of a portal chain, because that
        // belt's last cell is overwritten before the chain closes. If belts A and B feed each
        // other, A takes B's last piece, then B takes A's from `carried`.
        var (isCarrying, carried) = (false, (GamePiece?)null);
        while (pending.Count > 0)
        {
            var belt = next ?? pending[0];
            pending.Remove(belt);
            next = null;
            // A single cell with another kind of panel holds the whole belt still for this step.
            if (!belt.TrueForAll(b => b.PND is BasicPanel)) continue;
            GamePiece? leaving = null;
            // Goes from last to first, so that each cell takes its predecessor's piece before that
            // one is overwritten.
            for (var i = belt.Count - 1; i >= 0; i--)
            {
                var cell = belt[i];
                if (i == belt.Count - 1 && i > 0)
                {
                    leaving = cell.Piece;
                    if (!isCarrying) carried = leaving;
                    isCarrying = true;
                    if (leaving?.GO != null && ConveyorControl.GetType(cell) == ConveyorControl.TYPE.END) SendOut(leaving, cell);
                    cell.Piece = belt[i - 1].Piece;
                }
                else if (i > 0) cell.Piece = belt[i - 1].Piece;
                else Enter(cell, leaving, pending, ref next, ref isCarrying, ref carried);
                Settle(cell);
            }
        }
    }

    // Puts the next piece onto a belt's first cell.
    void Enter(
        Board cell, GamePiece? leaving, List<List<Board>> pending,
        ref List<Board>? next, ref bool isCarrying, ref GamePiece? carried)
    {
        var info = cell.ConveyorInfo!;
        // Without a BEGIN the belt counts as a ring: the last piece itself moves to the first
        // cell, and no copy is made.
        if (info.Type != ConveyorControl.TYPE.BEGIN) cell.Piece = leaving;
        else if (info.PortalIndex == 0) Copy(cell, leaving);
        else if (pending.Find(b => b[^1].ConveyorInfo!.PortalIndex == info.PortalIndex) is { } partner)
        {
            // The partner has to move next. It's still pending, so its last cell holds the piece
            // that is about to leave.
            next = partner;
            Copy(cell, partner[^1].Piece);
            return;
        }
        else
        {
            // No pending belt ends in this portal, so the piece comes from the belt that opened
            // the chain.
            Copy(cell, carried);
            if (carried == null) return;
        }
        (isCarrying, carried) = (false, null);
    }

    // Puts a copy of `source` onto a belt's first cell, where it slides in. `source` itself may be leaving the board at the same time.
    void Copy(Board cell, GamePiece? source)
    {
        cell.Piece = null;
        if (source == null || (source.PD ?? departed.GetValueOrDefault(source).Kind) is not { } kind) return;
        // This is the piece's FallBackTime; it hides the field `time`, the length of the tweens.
        var time = source.PD == null ? departed[source].Time : source.FallBackTime;
        source.HandOver();
        cell.Piece = new GamePiece(cell, kind, source.ColorIndex);
        cell.Piece.FallBackTime = time;
        cell.Piece.EnterFrom(ConveyorControl.GetInPosition(cell));
        if (cell.Conveyor is { } belt) belt.IsLightIsOn = true;
    }

    /// <summary>
    /// Kind and FallBackTime of pieces on their way out. Copy reads them when the source's PD is
    /// already null.
    /// </summary>
    readonly Dictionary<GamePiece, (PieceDefinition Kind, int Time)> departed = [];

    void SendOut(GamePiece piece, Board cell)
    {
        moveCount++;
        departed[piece] = (piece.PD!, piece.FallBackTime);
        var (view, outside) = (piece.GO!, ConveyorControl.GetOutPosition(cell));
        // In front of the front panels, which have a Z of -2.
        view.Z = -3;
        piece.StopMoving();
        piece.PassEdge(cell.Position, outside);
        GM.Own(view.MoveWorldTo(outside, time)).SetEase(Ease.Linear).OnUpdate(piece.FollowEdge).OnComplete(() =>
        {
            departed.Remove(piece);
            moveCount--;
        }).OnKill(() => piece.Remove());
    }

    void Settle(Board cell)
    {
        cell.Conveyor?.Move((float)time);
        if (!cell.IsFilled || cell.Piece!.GO is not { } view)
        {
            // An empty cell has no tween and doesn't count in moveCount; it only asks for a drop
            // check.
            cell.IsNeedDropCheck = true;
            return;
        }
        // The cell stays in SWAP until its tween completes, which also asks for a match check.
        cell.State = Board.STATE.SWAP;
        moveCount++;
        cell.Piece.StopMoving();
        GM.Own(Carry(view, cell)).SetEase(Ease.Linear).OnUpdate(cell.Piece.FollowEdge).OnComplete(() =>
        {
            if (cell.IsFilled)
            {
                cell.Piece!.Position = cell.Position;
                cell.Piece.ForgetEdge();
                cell.Piece.GO!.Z = 0;
                cell.IsNeedMatchCheck = true;
            }
            cell.State = Board.STATE.STABLE;
            if (cell.Conveyor is { } belt) belt.IsLightIsOn = false;
            moveCount--;
        });
    }

    // Moves the view to its new cell: straight on a belt, in a quarter circle on a plate.
    static Tween Carry(SceneObject view, Board cell)
    {
        if (ConveyorControl.GetHub(cell) is not { } hub) return view.MoveWorldTo(cell.Position, time);
        var arm = view.WorldPosition - hub;
        // Y points up, so a clockwise turn is negative: an arm of (-1, 1) ends at (1, 1), from
        // upper left to upper right.
        var quarter = MathF.PI / (cell.ConveyorInfo!.ImageType == ConveyorControl.IMAGE_TYPE.PLATE_CLOCKWISE ? -2 : 2);
        void TurnTo(float part) => view.WorldPosition = hub + Vector2.Transform(arm, Matrix3x2.CreateRotation(quarter * part));
        return TweenVerbs.Value(static () => 0, TurnTo, 1, time, view);
    }

    // ---- The belts of a level ----

    public override void ResetPump()
    {
        (moveCount, isMoved) = (0, false);
        departed.Clear();
        conveyors.Clear();
        var visited = new HashSet<Board>();
        foreach (var cell in GM.Boards)
            if (cell.ConveyorInfo?.Type == ConveyorControl.TYPE.BEGIN) Follow(cell, visited);
        // Belts with a BEGIN are already collected from their first cell. What remains is mainly
        // rings, which may start anywhere: one of four cells ends when the fourth leads back to
        // the visited first.
        foreach (var cell in GM.Boards)
            if (cell.IsConveyor && !visited.Contains(cell)) Follow(cell, visited);
    }

    // Collects the cells of one belt. Stops at cells that were visited or have no belt, so a wrong level file can't cause an endless loop.
    void Follow(Board first, HashSet<Board> visited)
    {
        var belt = new List<Board>();
        for (var at = first; at is { IsConveyor: true } && visited.Add(at); at = ConveyorControl.GetNext(at)) belt.Add(at);
        conveyors.Add(belt);
    }
}

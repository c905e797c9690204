using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>The player's moves, and which cells stand in a line.</summary>
public sealed partial class GameManager
{
    static readonly List<Board> none = [];

    /// <summary>The board rests and waits for a move or a booster.</summary>
    public bool IsPlayersTurn => IsStable
        && State == GORV_GAMESTATE.PLAY
        && canMove
        && !AwaitsBlow
        && Moves < AllowedMoves
        && !isOperateMagicScroll
        && IsFinishDropAndMatch;

    /// <summary>True from the use of a booster until it hits the board. Meanwhile the board stands still and takes no move.</summary>
    public bool AwaitsBlow { get; set; }

    /// <summary>Lets a piece that can be moved bounce a little when it's pressed. The bounce is over before a swap can end.</summary>
    public void AnswerTouch(Point pt)
    {
        if (!IsPlayersTurn || this[pt] is not { IsFilled: true } cell || !cell.IsSwitchable()) return;
        if (cell.Piece!.GO is not { } view || Tweens.Current.IsRunningOn(view)) return;
        // The view may still be squashed from its landing.
        cell.Piece.StopMoving();
        view.PunchScale(view.Scale * .14f, .15, elasticity: 0);
    }

    // ---- Swipes ----

    // Ticks for which `Swipe` remembers a move that came too early, as quick players don't wait for the end of a turn.
    const int patience = 90;
    (Point From, Point To, int FromId, int ToId) early;
    long earlyUntil = -1;

    /// <summary>A player's move. If it comes a moment too early, it's made as soon as the board is ready.</summary>
    public void Swipe(Point from, Point to)
    {
        earlyUntil = -1;
        if (IsPlayersTurn) DragFromHere(from, to);
        else if (State == GORV_GAMESTATE.PLAY && canMove && this[from]?.Piece is { } a && this[to]?.Piece is { } b)
            (early, earlyUntil) = ((from, to, a.PieceInstanceId, b.PieceInstanceId), World.Clock.Ticks + patience);
    }

    // Makes the early move once the board is ready, but only if the same two pieces still lie in the two cells.
    void TakeEarlySwipe()
    {
        if (earlyUntil < 0) return;
        if (World.Clock.Ticks > earlyUntil) earlyUntil = -1;
        else if (IsPlayersTurn)
        {
            earlyUntil = -1;
            if (this[early.From]?.Piece?.PieceInstanceId == early.FromId && this[early.To]?.Piece?.PieceInstanceId == early.ToId)
                DragFromHere(early.From, early.To);
        }
    }

    /// <summary>A move from one cell to its neighbour. Refused silently while the board is busy.</summary>
    public void DragFromHere(Point pt1, Point pt2)
    {
        if (!IsPlayersTurn) return;
        if (this[pt1] is not { } from || this[pt2] is not { } to) return;
        if (!from.IsFilled || !to.IsFilled || !from.IsSwitchable() || !to.IsSwitchable()) return;
        EffectManager.Sparkle(from.Position);
        StopSuggestPiece();
        StopSuggestSpecialToSpecialPiece();
        var (a, b) = (from.Piece!, to.Piece!);
        if (a.PD!.IsCombinable(a, b)) Merge(from, to, () => Combine(a.PD!, from, to, a, b));
        else if (b.PD!.IsCombinable(b, a)) Merge(from, to, () => Combine(b.PD!, from, to, b, a));
        else Switch(from, to);
    }

    void Combine(PieceDefinition kind, Board from, Board to, GamePiece gp, GamePiece other)
    {
        waitStablePump.MinWaitTime = kind.PerformCombinationPower(from, to, gp, other);
        Pump = waitStablePump;
    }

    void Merge(Board from, Board to, Action onComplete)
    {
        from.State = to.State = Board.STATE.SWAP;
        from.Piece!.GO!.Z = -1;
        Own(from.Piece.GO.MoveWorldTo(to.Position, switchSpeed)).SetEase(Ease.OutQuad).OnComplete(() =>
        {
            if (from.Piece?.GO is { } view) view.Z = 0;
            from.State = to.State = Board.STATE.STABLE;
            from.IsNeedMatchCheck = to.IsNeedMatchCheck = true;
            OnPlayerMove();
            onComplete();
        });
    }

    // Swaps two pieces, or shows that the swap leads nowhere.
    void Switch(Board bdA, Board bdB)
    {
        VoskSoundHelper.Play("blockchange");
        var matches = bdB.Piece!.IsMatchable && CanBeMatched(bdA, bdB.ColorIndex, bdA.GetNeighborDirection(bdB))
            || bdA.Piece!.IsMatchable && CanBeMatched(bdB, bdA.ColorIndex, bdB.GetNeighborDirection(bdA));
        bdA.State = bdB.State = Board.STATE.SWAP;
        var (a, b) = (bdA.Piece!.GO!, bdB.Piece.GO!);
        a.Z = -1;
        var sequence = TweenVerbs.Sequence(this)
            .Append(a.MoveWorldTo(bdB.Position, switchSpeed).SetEase(Ease.InOutSine))
            .Join(b.MoveWorldTo(bdA.Position, switchSpeed).SetEase(Ease.InOutSine));
        if (!matches)
            sequence.Append(a.MoveWorldTo(bdA.Position, switchSpeed).SetEase(Ease.InOutSine))
                .Join(b.MoveWorldTo(bdB.Position, switchSpeed).SetEase(Ease.InOutSine));
        sequence.OnComplete(() =>
        {
            a.Z = 0;
            bdA.State = bdB.State = Board.STATE.STABLE;
            if (!matches)
            {
                Refuse(a);
                Refuse(b);
                return;
            }
            (bdA.Piece, bdB.Piece) = (bdB.Piece, bdA.Piece);
            bdA.IsNeedMatchCheck = bdB.IsNeedMatchCheck = true;
            OnPlayerMove();
        });
    }

    // Shakes the piece to show that its swap makes no match.
    static void Refuse(SceneObject view)
    {
        if (view.World!.IsWatched) view.PunchRotation(10, .3, 14);
    }

    public void OnPlayerMove()
    {
        StopSuggestPiece();
        StopSuggestSpecialToSpecialPiece();
        Moves++;
        playMoved = true;
        GorvRelay.FireOnPlayerMove();
    }

    public bool IsCombinable(Board? bdA, Board? bdB)
    {
        if (bdA is not { IsFilled: true, IsStable: true } || bdB is not { IsFilled: true, IsStable: true }) return false;
        if (!bdA.IsSwitchable() || !bdB.IsSwitchable()) return false;
        var (a, b) = (bdA.Piece!, bdB.Piece!);
        return a.PD!.IsCombinable(a, b) || b.PD!.IsCombinable(b, a);
    }

    /// <summary>Whether a piece of that colour on the cell would stand in a line of three.</summary>
    public bool CanBeMatched(Board bd, int colorIndex, GORV_DIRECTION except) => IsInLine(bd, colorIndex, except);

    // ---- Lines ----

    int Run(Board bd, int color, int dx, int dy)
    {
        var count = 0;
        for (int x = bd.X + dx, y = bd.Y + dy; this[x, y] is { } at && at.IsMatchable && at.Piece!.ColorIndex == color; x += dx, y += dy)
            count++;
        return count;
    }

    bool IsInLine(Board bd, int color, GORV_DIRECTION except)
    {
        var row = (except == GORV_DIRECTION.LEFT ? 0 : Run(bd, color, -1, 0)) + (except == GORV_DIRECTION.RIGHT ? 0 : Run(bd, color, 1, 0));
        if (row >= 2) return true;
        return (except == GORV_DIRECTION.DOWN ? 0 : Run(bd, color, 0, -1)) + (except == GORV_DIRECTION.UP ? 0 : Run(bd, color, 0, 1)) >= 2;
    }

    void AddRun(List<Board> into, Board bd, int color, int dx, int dy)
    {
        for (int x = bd.X + dx, y = bd.Y + dy; this[x, y] is { } at && at.IsMatchable && at.Piece!.ColorIndex == color; x += dx, y += dy)
            into.Add(at);
    }

    /// <summary>The cells of that colour to the left, nearest first, then to the right; empty unless they make a line with the cell.</summary>
    public List<Board> GetRowMatchableBoards(Board bd, int color, GORV_DIRECTION except = GORV_DIRECTION.NONE)
    {
        var found = new List<Board>();
        AddRow(bd, color, except, found);
        return found;
    }

    /// <summary>The cells of that colour below, nearest first, then above; empty unless they make a line with the cell.</summary>
    public List<Board> GetColMatchableBoards(Board bd, int color, GORV_DIRECTION except = GORV_DIRECTION.NONE)
    {
        var found = new List<Board>();
        AddColumn(bd, color, except, found);
        return found;
    }

    /// <summary>Adds the row and the column that the cell would complete.</summary>
    public void AddLines(Board bd, int color, GORV_DIRECTION except, List<Board> into)
    {
        AddRow(bd, color, except, into);
        AddColumn(bd, color, except, into);
    }

    internal void AddRow(Board bd, int color, GORV_DIRECTION except, List<Board> into)
    {
        var start = into.Count;
        if (except != GORV_DIRECTION.LEFT) AddRun(into, bd, color, -1, 0);
        if (except != GORV_DIRECTION.RIGHT) AddRun(into, bd, color, 1, 0);
        if (into.Count - start < 2) into.RemoveRange(start, into.Count - start);
    }

    internal void AddColumn(Board bd, int color, GORV_DIRECTION except, List<Board> into)
    {
        var start = into.Count;
        if (except != GORV_DIRECTION.DOWN) AddRun(into, bd, color, 0, -1);
        if (except != GORV_DIRECTION.UP) AddRun(into, bd, color, 0, 1);
        if (into.Count - start < 2) into.RemoveRange(start, into.Count - start);
    }

    public bool IsMatchableBoardByColor(Board? bd, int color, GORV_DIRECTION except) =>
        bd is { IsFilled: true } && bd.IsSwitchable() && IsInLine(bd, color, except);

    // ---- Splashes ----

    readonly List<Board> targets = [], cakes = [];

    /// <summary>Hits what stands around a match, each cell and each large object once.</summary>
    public void SplashHit(List<Board> baseBoards, int matchColorIndex, List<Board> cageList)
    {
        targets.Clear();
        cakes.Clear();
        for (var b = 0; b < baseBoards.Count; b++)
            for (var n = 0; n < baseBoards[b].Neighbours.Count; n++)
            {
                var (from, near) = (baseBoards[b], baseBoards[b].Neighbours[n]);
                if (baseBoards.Contains(near) || targets.Contains(near)) continue;
                if (near.PND is BurstCakePanel cake)
                {
                    var root = cake.GetRootCake(near.Panel);
                    if (root == null || cakes.Contains(root)) continue;
                    cakes.Add(root);
                }
                if (near.PND?.IsSplashHitableBy(near.Panel, matchColorIndex) == false) continue;
                if (near.PND is MagicScrollPanel && !cageList.Contains(from)) MagicScrollPanel.Strike(near);
                else targets.Add(near);
            }
        foreach (var target in targets) target.SplashHit(matchColorIndex);
    }

    readonly List<Board> aroundBoards = [];
    int aroundMark;

    /// <summary>The direct neighbours of the given cells, each once. The next call overwrites the list.</summary>
    public List<Board> GetAroundBoards(IReadOnlyList<Board> subBoards)
    {
        aroundBoards.Clear();
        var mark = ++aroundMark;
        for (var i = 0; i < subBoards.Count; i++)
        {
            var neighbours = subBoards[i].Neighbours;
            for (var k = 0; k < neighbours.Count; k++)
            {
                if (neighbours[k].AroundMark == mark) continue;
                neighbours[k].AroundMark = mark;
                aroundBoards.Add(neighbours[k]);
            }
        }
        return aroundBoards;
    }
}

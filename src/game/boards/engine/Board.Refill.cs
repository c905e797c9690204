using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>How a cell gets its next piece: from above, from the side, through a portal, or a new one.</summary>
public sealed partial class Board
{
    readonly List<int> portalUsedInstanceIds = [];

    /// <summary>True if the current pass over the board has visited this cell already. `DropPump` resets it after each pass.</summary>
    public bool IsStolen { get; set; }

    /// <summary>The cell from which pieces fall into this one: the other end of its portal, or the next cell above that isn't `isPassed`.</summary>
    public Board? GetTopBoard()
    {
        if (PortalType == PORTAL_TYPE.OUT) return GM.GetPortalOfTheOtherSide(this);
        var above = Top;
        while (above is { PND.isPassed: true }) above = above.Top;
        return above;
    }

    /// <summary>Fills the cell if it's empty. `DropPump` calls this for every cell in each pass over the board.</summary>
    internal void Refill()
    {
        if (IsFillable) StealPiece();
        else (IsNeedDropCheck, IsStolen) = (false, true);
    }

    /// <summary>Fills the cell if it can be filled now. True when it holds or will get a piece for the cell below.</summary>
    public bool StealPiece()
    {
        IsNeedDropCheck = false;
        if (IsStolen) return false;
        IsStolen = true;
        if (!IsFillable) return IsStealable;
        var source = GetTopBoard();
        if (source == null) return IsBelowSource ? SpawnFromAbove() : SlideIn();
        if (source.IsStealable && source.IsStable && IsFedBy(source)) return TakeFrom(source, false);
        var supplied = source.StealPiece();
        if (supplied && source.IsDropable) return true;
        return SlideIn();
    }

    // Whether new pieces enter above this cell. If the level feeds only some columns, the others are filled from the side.
    bool IsBelowSource => GM.Definition.defaultSpawnColumn is not { } columns || columns.Contains(X);

    bool SlideIn() => GetSideBoardToSteal(this) is { } side && TakeFrom(side, true);

    // A piece in a portal's entry may only go on to the portal's exit, never to the cell below the entry.
    bool IsFedBy(Board source) => source.PortalType != PORTAL_TYPE.IN || PortalType == PORTAL_TYPE.OUT;

    bool SpawnFromAbove()
    {
        if (!SpawnSpecial()) SpawnPiece(GM.Normal, GM.GetRandomColorIndex(-1));
        return Fall(false);
    }

    bool TakeFrom(Board source, bool isDropFromSide)
    {
        if (source.PND is CreatorPanel creator)
        {
            var spawned = creator is CreatorPiecePanel ? SpawnCustomPiece() : SpawnSpecial();
            if (!spawned) SpawnPiece(GM.Normal, GM.GetRandomColorIndex(-1));
            source.panel[BoardPanel.TYPE.FRONT]?.Get<Creator>()?.Spin();
        }
        else if (source.PortalType == PORTAL_TYPE.IN) CopyThroughPortal(source);
        else
        {
            if (!source.IsStable) return true;
            Piece = source.piece;
            source.piece = null;
        }
        return Fall(isDropFromSide);
    }

    bool Fall(bool isDropFromSide)
    {
        if (piece?.GO == null) return true;
        UnstableCount++;
        piece.Drop(BottomUnfilledCount == 0, isDropFromSide);
        return true;
    }

    internal void OnPieceArrived()
    {
        UnstableCount--;
        IsNeedMatchCheck = true;
    }

    // Puts a copy of the piece in the portal's entry into this cell, at most once per drop. The copy keeps its `PieceInstanceId`.
    void CopyThroughPortal(Board source)
    {
        if (!source.IsFilled || portalUsedInstanceIds.Contains(source.piece!.PieceInstanceId)) return;
        var original = source.piece;
        portalUsedInstanceIds.Add(original.PieceInstanceId);
        var time = original.FallBackTime;
        SpawnPiece(original.PD!, original.ColorIndex, -.15f, original);
        piece!.FallBackTime = time;
        source.MoveOutPiece();
    }

    // The cell at the upper left or right whose piece may slide in here, or null. The side that's tried first alternates at each call.
    static Board? GetSideBoardToSteal(Board cell)
    {
        var (first, second) = cell.GM.TryRightFirst ? (cell.TopRight, cell.TopLeft) : (cell.TopLeft, cell.TopRight);
        cell.GM.TryRightFirst = !cell.GM.TryRightFirst;
        return CanGive(first) ? first : CanGive(second) ? second : null;
    }

    static bool CanGive(Board? side) => side is { IsStealable: true, BottomUnfilledCount: 0 };

    public void SpawnPiece(PieceDefinition pd, int colorIndex, float depth = 0, GamePiece? previous = null)
    {
        if (piece == null) Piece = new GamePiece(this, pd, colorIndex, previous);
        else piece.Reset(pd, colorIndex, previous: previous);
        piece!.EnterFromAbove();
        if (piece.GO is { } view) view.Z = depth;
        IsNeedMatchCheck = true;
    }

    /// <summary>Puts in a piece of the first kind that wants to appear here, from the highest id down. Returns false if none does.</summary>
    public bool SpawnSpecial()
    {
        for (var i = GM.PieceTypes.Length - 1; i >= 0; i--)
        {
            if (GM.PieceTypes[i].GetSpawnableDefinition(PT) is not { } pd) continue;
            SpawnPiece(pd, pd.GetColorIndex());
            return true;
        }
        return false;
    }

    public bool SpawnCustomPiece()
    {
        if (GM.State == GORV_GAMESTATE.BONUS) return false;
        var index = GM.GetPanelType<CreatorPiecePanel>().GetPieceIndex();
        if (index < 0 || index >= GM.PieceTypes.Length) return false;
        var pd = GM.PieceTypes[index];
        SpawnPiece(pd, pd.GetColorIndex());
        return true;
    }

    // The piece leaves the board through this portal; its copy has already come out at the other side.
    void MoveOutPiece()
    {
        var leaving = piece!;
        Piece = null;
        leaving.LeaveThroughPortal(this);
    }

    public void OnDropFinished()
    {
        IsNeedDropCheck = false;
        piece?.ComeToRest();
        if (PortalType == PORTAL_TYPE.OUT) portalUsedInstanceIds.Clear();
    }

    /// <summary>The cells at which new pieces enter this level.</summary>
    public static List<Board> GetSpawnableTopBoards(GameManager gm)
    {
        var found = new List<Board>();
        for (var x = 0; x < GameManager.WIDTH; x++)
        {
            Board? previous = null;
            var at = gm[x, 0]!.GetTopBoard();
            for (var steps = 0; at != null && steps < 81; steps++)
            {
                var kind = at.PND?.GetType();
                if (kind == typeof(EmptyPanel) || kind == typeof(CreatorPanel) || kind == typeof(CreatorPiecePanel)) Offer(previous, x);
                previous = at;
                at = at.GetTopBoard();
            }
            if (at == null) Offer(previous ?? gm[x, 0], x);
        }
        return found;

        void Offer(Board? cell, int column)
        {
            if (cell == null || found.Contains(cell)) return;
            if (gm.Definition.defaultSpawnColumn is { } columns
                    && cell.Top?.PND?.GetType() != typeof(CreatorPanel)
                    && !columns.Contains(column))
                return;
            found.Add(cell);
        }
    }
}

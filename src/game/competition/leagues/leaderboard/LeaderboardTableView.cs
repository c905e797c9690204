using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Leagues.Leaderboard;

/// <summary>One of the two objects of a `DoubleBufferingObject`.</summary>
public interface IBufferObject
{
    void SetActiveObject(bool isActive);
    void OnChangedToFrontBuffer();
    void OnChangedToBackBuffer();
}

/// <summary>Two objects that take turns: `FrontBuffer` is visible, and `BackBuffer` is hidden and can be filled meanwhile.</summary>
public sealed class DoubleBufferingObject<T> where T : IBufferObject
{
    public T FrontBuffer { get; private set; }
    public T BackBuffer { get; private set; }

    public DoubleBufferingObject(T first, T second)
    {
        (FrontBuffer, BackBuffer) = (first, second);
        first.SetActiveObject(true);
        second.SetActiveObject(false);
    }

    public void SwapBuffer()
    {
        (FrontBuffer, BackBuffer) = (BackBuffer, FrontBuffer);
        FrontBuffer.SetActiveObject(true);
        BackBuffer.SetActiveObject(false);
        FrontBuffer.OnChangedToFrontBuffer();
        BackBuffer.OnChangedToBackBuffer();
    }
}

/// <summary>A board's list. While the player's own line is out of sight it's pinned to the edge beyond which it lies.</summary>
public sealed class LeaderboardTableView : IBufferObject
{
    const float Step = LeaderboardItem.Height + 4, Over = -1, Foot = -3;

    readonly TableView tableView;
    readonly Element root = new() { Stretch = true };
    readonly Element myItemsRoot =
        new() { Width = LeaderboardItem.Width, Height = LeaderboardItem.Height, Active = false, Name = "OwnRow" };
    readonly Dictionary<Group, LeaderboardItem> myItems = [];
    Group groupType;
    Board? board;

    public LeaderboardTableView()
    {
        tableView = new TableView
        {
            Left = 0, Right = 0, Top = 0, Bottom = 0,
            spacing = new(0, Step - LeaderboardItem.Height),
            contentBottomPadding = 8, Name = "Board",
            OnGetTotalCellItemCount = () => board?.Rows.Count ?? 0,
            OnGetCellItemSize = static _ => new(LeaderboardItem.Width, LeaderboardItem.Height),
            OnGetCellItem = i => (Element)LeaderboardItem.Create(tableView!.Content, groupType, board!.Rows[i])!.Object,
            OnReleaseCellItem = LeaderboardItem.Destroy,
            OnScrolling = _ => CheckMyItem(),
        };
        root.Add(tableView);
        root.Add(myItemsRoot);
    }

    public Element Tree() => root;
    public void SetActiveObject(bool isActive) => root.Active = isActive;
    public void OnChangedToFrontBuffer() { }
    public void OnChangedToBackBuffer() => Abandon();

    public void Abandon()
    {
        board = null;
        tableView.ClearAllCells();
        myItemsRoot.Active = false;
    }

    float Offset => tableView.Offset.Y;

    /// <summary>Shows a board from its top, or from the present scroll position if `stays` is true.</summary>
    public void Show(Group groupType, Board board, bool stays = false)
    {
        (this.groupType, this.board) = (groupType, board);
        tableView.RefreshAll(resetPos: !stays);
        foreach (var (group, item) in myItems) item.Object.Active = group == groupType;
        if (board.Mine != null) MyItem.SetData(board.Mine);
        CheckMyItem();
        LeaderboardItem.Expect(board.Rows);
    }

    /// <summary>Lets the visible lines slide in, one after another.</summary>
    public void Arrive()
    {
        for (var (i, order) = ((int)(Offset / Step), 0); tableView.GetListItem(i) is { } cell; i++, order++)
            cell.Get<LeaderboardItem>()?.Rise(order);
    }

    LeaderboardItem MyItem
    {
        get
        {
            if (myItems.TryGetValue(groupType, out var known)) return known;
            var made = myItems[groupType] = LeaderboardItem.Create(myItemsRoot, groupType, null)!;
            // Lines are pooled, so this one may still have its position from a list.
            var row = (Element)made.Object;
            (row.Anchor, row.Pivot, row.AnchoredPosition) = (new(.5f), new(.5f), default);
            return made;
        }
    }

    // Pins the player's own line to the upper or lower edge while its place in the list is out of sight.
    void CheckMyItem()
    {
        var mine = board is { Rows.Count: > 0 } ? board.Mine : null;
        var (place, last) = ((mine?.Rank - 1) * Step - Offset, tableView.Height - LeaderboardItem.Height - Foot);
        var (isAbove, isBelow) = (place < 0, place > last);
        (myItemsRoot.Top, myItemsRoot.Active) = (isAbove ? Over : last, isAbove || isBelow);
        // The pinned line has round corners. Lines behind it end at its middle, or they would show there.
        tableView.CoveredAbove = isAbove ? LeaderboardItem.Height / 2 : 0;
        tableView.CoveredBelow = isBelow ? LeaderboardItem.Height / 2 : 0;
    }
}

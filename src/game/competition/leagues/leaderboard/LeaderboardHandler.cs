using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Leagues.Leaderboard;

public enum LeaderboardState { None, Loading, Connected, Disconnected }

public interface ILeaderboardStateListener
{
    void OnChangeLeaderboardState(LeaderboardState state);
}

/// Brings the chosen board into the list: at once if it's at hand, else as soon as it comes.
public sealed class LeaderboardHandler(ILeaderboardStateListener stateListener)
{
    const double Patience = 1;

    readonly LeaderboardTableView firstTable = new(), secondTable = new();
    DoubleBufferingObject<LeaderboardTableView> bufferObject = null!;
    int turn;

    public Element Tree()
    {
        bufferObject = new(firstTable, secondTable);
        return new Element { Width = LeaderboardItem.Width + 40, Name = "Boards", Children = [firstTable.Tree(), secondTable.Tree()] };
    }

    public LeaderboardState State
    {
        get;
        private set
        {
            if (field == value) return;
            field = value;
            stateListener.OnChangeLeaderboardState(value);
        }
    }

    /// Whatever is still on its way doesn't matter any more.
    public void Abandon()
    {
        turn++;
        State = LeaderboardState.None;
    }

    /// News of the player's own may be on their way to the service: the board is read after them. An empty page doesn't wait for long.
    /// <param name="stays">where the player has been reading</param>
    public void Redraw(Group groupType, SubGroup subGroupType, Task? news = null, bool stays = false) => Flow.Run(async () =>
    {
        var own = ++turn;
        var known = LeaderboardDataHelper.Known(groupType, subGroupType);
        if (known != null && stays) Renew(groupType, known);
        else if (known != null) Show(groupType, known);
        else if (State != LeaderboardState.Disconnected)
        {
            bufferObject.SwapBuffer();
            State = LeaderboardState.Loading;
        }
        if (news != null) await (known != null ? news : Task.WhenAny(news, Wait.RealSeconds(Patience)));
        if (own != turn || known != null && !LeaderboardDataHelper.IsWillUpdate(groupType)) return;
        Board? board = null;
        try { board = await LeaderboardDataHelper.GetLeaderboardData(groupType, subGroupType); }
        catch (Exception e) when (e is not OperationCanceledException) { Log.Exception(e); }
        if (own != turn) return;
        if (board != null && known != null) Renew(groupType, board);
        else if (board != null)
        {
            Show(groupType, board);
            bufferObject.FrontBuffer.Arrive();
        }
        else if (known == null) State = LeaderboardState.Disconnected;
    });

    /// One board takes the other's place in a single step.
    void Show(Group groupType, Board board)
    {
        bufferObject.BackBuffer.SetActiveObject(true);
        bufferObject.BackBuffer.Show(groupType, board);
        bufferObject.SwapBuffer();
        State = LeaderboardState.Connected;
    }

    /// The same board with its latest places: the list that the player may just be drawing goes on under his hand.
    void Renew(Group groupType, Board board)
    {
        bufferObject.FrontBuffer.Show(groupType, board, stays: true);
        State = LeaderboardState.Connected;
    }
}

using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Leagues.Leaderboard;

public enum LeaderboardState { None, Loading, Connected, Disconnected }

public interface ILeaderboardStateListener
{
    void OnChangeLeaderboardState(LeaderboardState state);
}

/// <summary>Shows the chosen board: at once if it's known, else as soon as the service has sent it.</summary>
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

    /// <summary>Ignores the answers to all pending requests.</summary>
    public void Abandon()
    {
        turn++;
        State = LeaderboardState.None;
    }

    /// <summary>
    /// Shows the known board at once, then loads the latest one. Before that it waits for `news`, an upload of the player's data:
    /// to its end if a board is shown already, else only `Patience` seconds.
    /// </summary>
    /// <param name="stays">true keeps the scroll position</param>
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

    // Fills the hidden list and then swaps it with the visible one, so that no half-filled list is seen.
    void Show(Group groupType, Board board)
    {
        bufferObject.BackBuffer.SetActiveObject(true);
        bufferObject.BackBuffer.Show(groupType, board);
        bufferObject.SwapBuffer();
        State = LeaderboardState.Connected;
    }

    // Updates the visible list in place, as the player may just be scrolling it.
    void Renew(Group groupType, Board board)
    {
        bufferObject.FrontBuffer.Show(groupType, board, stays: true);
        State = LeaderboardState.Connected;
    }
}

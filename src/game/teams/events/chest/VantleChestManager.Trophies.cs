using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Teams.Events.Chest.Server;
using static Glintmoor.Game.Teams.Events.Chest.QarnVantleChestDataConverter;

namespace Glintmoor.Game.Teams.Events.Chest;

/// Trophies are stored with the win that brought them, and leave the list once the service has them.
public sealed partial class VantleChestManager
{
    const string UnsentKey = "VantleChest_Unsent";
    const int Most = 400;

    sealed record Won(long At, int Trophies);

    /// <param name="Count">the first so many wins of the list, with these trophies, are on their way to that chest</param>
    /// <param name="Before">so many had arrived earlier</param>
    sealed record Sending(string Chest, int Count, int Trophies, int Before);

    sealed record Unsent(List<Won> Wins, Sending? Way = null);

    bool isDelivering;

    /// How often something was sent, and how many of the player's trophies the service has.
    int sent, arrived;

    static Unsent? Waiting
    {
        get => PrefsUtil.GetObject<Unsent>(UnsentKey);
        set
        {
            if (value is { Wins.Count: > 0 }) PrefsUtil.SetObject(UnsentKey, value);
            else Preferences.DeleteKey(UnsentKey);
        }
    }

    static long Now => ServerTime.Instance.GetServerTime().ToTimestamp();
    string Chest => $"{Progress.EventId}|{Progress.TeamId}";

    public static int TrophiesOf(Level level) => level.isSuperHardLevel ? 3 : level.isHardLevel ? 2 : 1;

    /// Comes within the win's own write. Every win counts, also one that's played again.
    public static void OnWon(ClearInfo win) => Instance.UpdateVantleChestPoint(TrophiesOf(win.level));

    public void UpdateVantleChestPoint(int trophies)
    {
        // Where the player belongs may not be known yet.
        if (!IsUnlockedLevel || !teams.IsOpen || teams.IsKnown && !teams.HasTeam || IsKnown && !IsOver && !CanHelp) return;
        var waiting = Waiting ?? new([]);
        if (waiting.Wins.Count < Most) Waiting = waiting with { Wins = [.. waiting.Wins, new(Now, trophies)] };
        _ = Deliver();
    }

    /// After the last goal nothing counts any more.
    bool CanHelp => IsKnown && Progress.CanAccessPublicReward && Progress.TotalPoints < Progress.LargestGoalCount();

    /// Until all are there or nobody answers. The next win, or the next look at the chest, goes on with it.
    async Task Deliver()
    {
        if (isDelivering || Waiting == null || string.IsNullOrWhiteSpace(TorvaneHelper.SessionKey)) return;
        isDelivering = true;
        try
        {
            while (Waiting is { } wins && await Advance(wins)) { }
        }
        finally { isDelivering = false; }
    }

    async Task<bool> Advance(Unsent waiting)
    {
        if (waiting.Way is { } way)
        {
            // The answer got lost: how the chest stands now tells whether they have arrived.
            if (!await RefreshAsync() || !IsKnown) return false;
            Settle(way, way.Chest != Chest || arrived >= way.Before + way.Trophies);
            return true;
        }
        // An ended chest stays until the player has taken what is his, and the next one waits behind it.
        if ((!IsKnown || IsOver) && !await RefreshAsync() || !IsKnown || IsOver) return false;
        List<Won> wins = [.. Waiting!.Wins.Where(w => w.At >= State.ChestStartTime)];
        if (wins.Count == 0 || !CanHelp)
        {
            Waiting = null;
            return false;
        }
        way = new(Chest, wins.Count, wins.Sum(static w => w.Trophies), arrived);
        Waiting = new(wins, way);
        var news = new UpdatePointRequest(Progress.EventId, Progress.TeamId, way.Trophies);
        if (!await Preferences.Saved()) return false;
        sent++;
        var error = (await QarnVantlechestServerConnector.UpdatePointAsync(TorvaneHelper.SessionKey, news)).error;
        if (error == DBErrorCode.UnknownError) return false;
        sent++;
        Settle(way, error == DBErrorCode.None);
        if (error != DBErrorCode.None) return false;
        arrived = way.Before + way.Trophies;
        return true;
    }

    void Settle(Sending way, bool hasArrived)
    {
        if (Waiting is not { } waiting) return;
        Waiting = new(hasArrived ? waiting.Wins[Math.Min(way.Count, waiting.Wins.Count)..] : waiting.Wins);
        if (hasArrived) VantleChestPoint += way.Trophies;
    }
}

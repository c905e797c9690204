using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Teams.Events.Chest.Server;
using static Glintmoor.Game.Teams.Events.Chest.QarnVantleChestDataConverter;

namespace Glintmoor.Game.Teams.Events.Chest;

/// Trophies are stored with the win that brought them, and go to the service from there.
public sealed partial class VantleChestManager
{
    const int MostAtOnce = 1000;

    readonly Outbox outbox;

    /// How often something was sent, and how many of the player's trophies the service has.
    int sent, arrived;

    public VantleChestManager() => outbox = new("VantleChest_Unsent", MostAtOnce, FindSeason, RefreshAsync);

    public static int TrophiesOf(Level level) => level.isSuperHardLevel ? 3 : level.isHardLevel ? 2 : 1;

    /// Comes within the win's own write. Every win counts, also one that's played again.
    public static void OnWon(ClearInfo win) => Instance.UpdateVantleChestPoint(TrophiesOf(win.level));

    public void UpdateVantleChestPoint(int trophies)
    {
        // Where the player belongs may not be known yet. Teams are open long before the chest is.
        if (DataManager.PlayedMaxLevel < unlockLevel || teams.IsKnown && !teams.HasTeam || IsKnown && !IsOver && !CanHelp) return;
        outbox.Add(trophies);
    }

    /// After the last goal nothing counts any more.
    bool CanHelp => IsKnown && Progress.CanAccessPublicReward && Progress.TotalPoints < Progress.LargestGoalCount();

    /// An ended chest stays until the player has taken what is his, and the next one waits behind it.
    Outbox.Season? FindSeason()
    {
        if (!IsKnown || string.IsNullOrWhiteSpace(TorvaneHelper.SessionKey)) return null;
        var (chest, team) = (Progress.EventId, Progress.TeamId);
        var start = CanHelp ? State.ChestStartTime : long.MaxValue;
        return new($"{chest}|{team}", !IsOver, start, arrived, trophies => Send(new(chest, team, trophies)));
    }

    async Task<bool?> Send(UpdatePointRequest news)
    {
        sent++;
        var error = (await QarnVantlechestServerConnector.UpdatePointAsync(TorvaneHelper.SessionKey, news)).error;
        if (error == DBErrorCode.UnknownError) return null;
        sent++;
        if (error == DBErrorCode.None) arrived += news.point;
        return error == DBErrorCode.None;
    }
}

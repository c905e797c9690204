using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Teams.Events.Chest.Server;
using static Glintmoor.Game.Teams.Events.Chest.QarnVantleChestDataConverter;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>Trophies are saved together with the win that earned them, and then sent to the service.</summary>
public sealed partial class VantleChestManager
{
    const int MostAtOnce = 1000;

    readonly Outbox outbox;

    // `sent` changes when trophies are sent and when they arrive; `arrived` is how many of the player's trophies the service has.
    int sent, arrived;

    public VantleChestManager() => outbox = new("VantleChest_Unsent", MostAtOnce, FindSeason, RefreshAsync);

    public static int TrophiesOf(Level level) => level.isSuperHardLevel ? 3 : level.isHardLevel ? 2 : 1;

    /// <summary>Called while a win is being saved. Every win counts, also in a level that was won before.</summary>
    public static void OnWon(ClearInfo win) => Instance.UpdateVantleChestPoint(TrophiesOf(win.level));

    public void UpdateVantleChestPoint(int trophies)
    {
        // While the player's team isn't known yet, trophies are kept.
        if (!IsUnlockedLevel || teams.IsKnown && !teams.HasTeam || IsKnown && !IsOver && !CanHelp) return;
        outbox.Add(trophies);
    }

    // Whether the player can add trophies: not after the last goal, nor after opening boxes with another team.
    bool CanHelp => IsKnown && Progress.CanAccessPublicReward && Progress.TotalPoints < Progress.LargestGoalCount();

    // The chest that gets the player's trophies; null if it isn't known. A chest that's over stays until the player has taken their
    // prizes, and the next one only comes after that.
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

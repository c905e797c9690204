/*
 * Offers developers shortcuts that add event currency or chest points, or move the clock ahead. A
 * jump shifts the client's time, then restarts the timers, the season, the premium pass and the
 * level page if that is the current one.
 */
using Glintmoor.Game.Account;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Events.Season.Jigsaw;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Teams.Events.Chest;

namespace Glintmoor.Game.Devtools;

/// What developers do to the lobby to see another day of it.
public static class LobbyOperations
{
    const int Day = 86400;

    public static void IncreaseSeasonalCurrency()
    {
        JigsawContentManager.Instance.IncreaseCurrencyRuntime();
        LevelPage.coreFlowPage?.Refresh();
    }

    /// As a hundred trophies of the player's.
    public static void UpdateVantleChestPoint()
    {
        var teams = Vantle.TeamDBController.Instance;
        // Does nothing without a team. The request isn't awaited, so the method returns before it
        // has finished.
        if (teams.HasTeam) _ = QarnVantlechestServerConnector.UpdatePointAsync(TorvaneHelper.SessionKey, new(VantleChestManager.Instance.State.EventId, teams.MyData.TeamId, 100));
    }

    public static void JumpDay() => Jump(Day);
    public static void Jump30Days() => Jump(30 * Day);

    static void Jump(int seconds)
    {
        // Comes before the restarts, so that they meet the new time. Jumps add up: two of a day
        // make 172800 seconds.
        ClientTime.JumpSec += seconds;
        Debugger.Debug($"Today is {ServerTime.Instance.GetClientTime().DayOfWeek}");
        TimeManager.StopAllTimer();
        _ = SeasonManager.Instance.Init();
        PremiumPassManager.Instance.Init();
        if (PageManager.CurrentPage is not LevelPage page) return;
        page.OnWillLeave();
        page.OnWillEnter(null);
    }
}

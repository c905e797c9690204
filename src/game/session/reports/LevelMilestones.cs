using Glintmoor.Game.Analytics;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Session.Reports;

/// <summary>Reports how far players have come.</summary>
public static class LevelMilestones
{
    static readonly int[] counts = [1, 25, 49, 89, 127, 187, 257];

    public static void OnWon(Level level)
    {
        ActionEventManager.AddValue(Constants.AEO_Events.CLEAR_LEVEL, 1);
        Send(level, true);
    }

    public static void OnLost(Level level) => Send(level, false);

    static void Send(Level level, bool isClear)
    {
        AppsFlyerLogger.SendLevelPlayed(level, 1, isClear);
        foreach (var n in counts) AppsFlyerLogger.SendLevelCleared(level, n, isClear);
        FirebaseLogger.SendLevelCleared(level, isClear);
    }
}

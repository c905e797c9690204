namespace Glintmoor.Game.Data;

/// <summary>Corrects saved records that contradict each other, always in the player's favour.</summary>
public sealed partial class DataManager
{
    public static void CheckTotalClearCount()
    {
        if (Game.TotalClearedLevelCount >= PlayedMaxLevel) return;
        Game.TotalClearedLevelCount = PlayedMaxLevel;
        Root.gameData.SaveContext();
    }

    /// <summary>Marks the first levels as cleared: as many as `TotalClearedLevelCount` says, or `forceLevelToClearCount` if it's above 0.</summary>
    public static void FixMissingClearedLevels(int forceLevelToClearCount)
    {
        var recorded = Game.TotalClearedLevelCount;
        if (forceLevelToClearCount <= 0 && Root.TotalClearedLevelCount >= recorded) return;
        var count = forceLevelToClearCount == 0 ? recorded : forceLevelToClearCount;
        foreach (var level in BaseTheme.levels.Take(count))
        {
            if (level.record.Cleared) continue;
            (level.record.Cleared, level.record.Played, level.record.Grade) = (true, true, 3);
            Services.TellCleared(level);
            level.SaveContext();
        }
        if (Root.TotalClearedLevelCount is var counted && recorded < counted)
        {
            Game.TotalClearedLevelCount = counted;
            Root.gameData.SaveContext();
        }
        BaseTheme.SaveContext();
        Services.UploadClientDatas("usergamedata", "userleveldata");
    }

    /// <summary>Gives one star to levels that were cleared without any, although they aren't open.</summary>
    public static void DebugLevelData()
    {
        foreach (var level in BaseTheme.levels)
        {
            if (level.Opened || level.record is not { Cleared: true, Grade: 0 } || Services.FindRecordPlayRecent(level.GlobalIndex) >= 1)
                continue;
            level.record.Grade = 1;
            level.SaveContext();
        }
    }
}

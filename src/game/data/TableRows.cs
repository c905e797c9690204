namespace Glintmoor.Game.Data;

// Rows of the game's fixed tables. Each class has the name of its table, and each field that of a column.

/// <summary>A player's name that is refused, in small letters.</summary>
public sealed class Blacklist { public string key = ""; }

/// <summary>A player's name that is always accepted, in small letters.</summary>
public sealed class WhiteList { public string key = ""; }

/// <summary>A word that players can't send to teammates, in small letters.</summary>
public sealed class BadWord { public string key = ""; }

public sealed class DifficultyPattern
{
    public string? PatternIndex;
    public List<int> Difficulty = [];
}

public sealed class LevelDifficultyIndex
{
    /// <summary>Position among the regular levels, from 0.</summary>
    public int LevelIndex;
    public int DifficultyIndex;
}

public enum FirebaseLogType { LevelClear, RewardCount, PlayTimeDay, PlayTimeMinute }

/// <summary>Numbers of a kind, such as cleared levels, that are reported to the statistics when the player reaches them.</summary>
public sealed class FirebaseLogData
{
    public FirebaseLogType LogType;
    public List<int> NValue = [];
}

public enum SeasonEventType { None, Challenge, JigsawPuzzle }

/// <summary>One event of the calendar. It runs from its start to its end, both included.</summary>
public sealed class SeasonEvent
{
    public int index;

    /// <summary>Also part of the keys under which the event's progress is saved.</summary>
    public string name = "";
    public string startDate = "", endDate = "";

    /// <summary>The bundles that the shop sells during the event. An empty id means that there's none.</summary>
    public string normalBundleTitle = "", normalBundleID = "", normalBundleHarrowby = "";
    public List<string> serialBundleID = [];
    public string serialBundleHarrowby = "";
    public int unlockLevel;
    public SeasonEventType eventType;
}

/// <summary>Whether the level with the number `levelInfo` is a hard one.</summary>
public sealed class Hard_Count
{
    public int levelInfo;
    public bool isHardLevel;
}

public sealed class PremiumPassSchedule
{
    public int index;
    public string? platform, startDate, endDate;
}

public sealed class StarScore
{
    public int Level;
    public int star1, star2, star3;
}

/// <summary>How an episode is called on the map; episodes count from 1 in their theme.</summary>
public sealed class EpisodeName
{
    public string Theme = "";
    public int Episode;
    public string Name = "";
}

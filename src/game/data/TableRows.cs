namespace Glintmoor.Game.Data;

// Rows of the game's fixed tables. Each class has the name of its table, and each field that of a column.

/// A player's name that is refused, in small letters.
public sealed class Blacklist { public string key = ""; }

/// A player's name that is always accepted, in small letters.
public sealed class WhiteList { public string key = ""; }

/// A word that players can't send to teammates, in small letters.
public sealed class BadWord { public string key = ""; }

public sealed class DifficultyPattern
{
    public string? PatternIndex;
    public List<int> Difficulty = [];
}

public sealed class LevelDifficultyIndex
{
    /// Position among the regular levels, from 0.
    public int LevelIndex;
    public int DifficultyIndex;
}

public enum FirebaseLogType { LevelClear, RewardCount, PlayTimeDay, PlayTimeMinute }

/// Numbers of a kind, such as cleared levels, that are reported to the statistics when the player reaches them.
public sealed class FirebaseLogData
{
    public FirebaseLogType LogType;
    public List<int> NValue = [];
}

public enum SeasonEventType { None, Challenge, JigsawPuzzle }

/// One event of the calendar. It runs from its start to its end, both included.
public sealed class SeasonEvent
{
    public int index;

    /// Also part of the keys under which the event's progress is saved.
    public string name = "";
    public string startDate = "", endDate = "";

    /// The bundles that the shop sells during the event. An empty id means that there's none.
    public string normalBundleTitle = "", normalBundleID = "", normalBundleHarrowby = "";
    public List<string> serialBundleID = [];
    public string serialBundleHarrowby = "";
    public int unlockLevel;
    public SeasonEventType eventType;
}

/// Whether the level with the number `levelInfo` is a hard one.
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

/// How an episode is called on the map; episodes count from 1 in their theme.
public sealed class EpisodeName
{
    public string Theme = "";
    public int Episode;
    public string Name = "";
}

namespace Glintmoor.Services.Chests;

/// Somebody who fills a chest. What an invented member brings follows from the clock: only between which of his levels it counts is kept.
public sealed class Helper
{
    public string Id { get; set; } = "";
    public int From { get; set; }

    /// He has left the team, and brings nothing more.
    public int? Until { get; set; }

    /// A player's, and when the last of them came.
    public int Trophies { get; set; }
    public long Updated { get; set; }

    /// What he has taken: boxes by their number, and the prize of his place.
    public List<int> Taken { get; set; } = [];
    public bool IsRewarded { get; set; }
}

/// A team's chest in one week, as it's kept. Times are milliseconds of UTC.
public sealed class TeamChest
{
    public const int Boxes = 3, Levels = 10;

    public string Id { get; set; } = "";
    public int Week { get; set; }
    public string Team { get; set; } = "";

    /// The trophy's level: who fills his chest rises.
    public int Level { get; set; } = 1;

    /// So many trophies open each box, and when the team had them.
    public List<int> Goals { get; set; } = [];
    public List<long> Opened { get; set; } = [];
    public List<Helper> Helpers { get; set; } = [];

    /// Until then all is known that happened.
    public long Seen { get; set; }

    /// How many full chests fortune owes the team; too many are a minus.
    public double Owed { get; set; }

    public static string IdOf(Week week, string team) => $"{week.Number}|{team}";
    public bool IsFull => Opened.Count == Boxes;
    public Helper? Find(string id) => Helpers.Find(h => h.Id == id);
}

/// What is kept of a player who fills chests: the last ones, from which his pace follows.
public sealed class Giver
{
    public const int Remembered = 8;

    public string Id { get; set; } = "";
    public List<string> Chests { get; set; } = [];
}

namespace Glintmoor.Services.Chests;

/// <summary>
/// A member who fills a chest. What invented members bring follows from the clock: of them only `From`
/// and `Until` are stored, the numbers of new levels between which their wins count.
/// </summary>
public sealed class Helper
{
    public string Id { get; set; } = "";
    public int From { get; set; }

    /// <summary>Set when an invented member has left the team, else null.</summary>
    public int? Until { get; set; }

    /// <summary>A real player's trophies. `Updated` is when the last of them came.</summary>
    public int Trophies { get; set; }
    public long Updated { get; set; }

    /// <summary>Boxes that the member has taken, by their number from 0 on. `IsRewarded` is about the prize for their place.</summary>
    public List<int> Taken { get; set; } = [];
    public bool IsRewarded { get; set; }
}

/// <summary>A team's chest in one week, as it's kept. Times are milliseconds of UTC.</summary>
public sealed class TeamChest
{
    public const int Boxes = 3, Levels = 10;

    public string Id { get; set; } = "";
    public int Week { get; set; }
    public string Team { get; set; } = "";

    /// <summary>From 1 to `Levels`. If the chest gets full, the team's next one is a level higher, otherwise a level lower.</summary>
    public int Level { get; set; } = 1;

    /// <summary>How many trophies open each box. `Opened` holds when the team had them.</summary>
    public List<int> Goals { get; set; } = [];
    public List<long> Opened { get; set; } = [];
    public List<Helper> Helpers { get; set; } = [];

    /// <summary>The moment up to which `Opened` is complete.</summary>
    public long Seen { get; set; }

    /// <summary>Expected full chests less those that were full, from -2 to 2. `Goals` adjusts the next chest with it.</summary>
    public double Owed { get; set; }

    public static string IdOf(Week week, string team) => $"{week.Number}|{team}";
    public bool IsFull => Opened.Count == Boxes;
    public Helper? Find(string id) => Helpers.Find(h => h.Id == id);
}

/// <summary>The last chests that a real player has helped to fill. `ChestService.Pace` follows from them.</summary>
public sealed class Giver
{
    public const int Remembered = 8;

    public string Id { get; set; } = "";
    public List<string> Chests { get; set; } = [];
}

namespace Glintmoor.Services.Chests;

/// A member who fills a chest. What invented members bring follows from the clock: of them only `From`
/// and `Until` are stored, the numbers of new levels between which their wins count.
public sealed class Helper
{
    public string Id { get; set; } = "";
    public int From { get; set; }

    /// Set when an invented member has left the team, else null.
    public int? Until { get; set; }

    /// A real player's trophies. `Updated` is when the last of them came.
    public int Trophies { get; set; }
    public long Updated { get; set; }

    /// Boxes that the member has taken, by their number from 0 on. `IsRewarded` is about the prize for their place.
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

    /// From 1 to `Levels`. If the chest gets full, the team's next one is a level higher, otherwise a level lower.
    public int Level { get; set; } = 1;

    /// How many trophies open each box. `Opened` holds when the team had them.
    public List<int> Goals { get; set; } = [];
    public List<long> Opened { get; set; } = [];
    public List<Helper> Helpers { get; set; } = [];

    /// The moment up to which `Opened` is complete.
    public long Seen { get; set; }

    /// Expected full chests less those that were full, from -2 to 2. `Goals` adjusts the next chest with it.
    public double Owed { get; set; }

    public static string IdOf(Week week, string team) => $"{week.Number}|{team}";
    public bool IsFull => Opened.Count == Boxes;
    public Helper? Find(string id) => Helpers.Find(h => h.Id == id);
}

/// The last chests that a real player has helped to fill. `ChestService.Pace` follows from them.
public sealed class Giver
{
    public const int Remembered = 8;

    public string Id { get; set; } = "";
    public List<string> Chests { get; set; } = [];
}

namespace Glintmoor.Services.Chests;

/// <summary>The prizes of the team chest, written as the game reads them: items with their numbers.</summary>
public static class ChestPrizes
{
    // By place, for the members who have brought most trophies.
    static readonly string[] places =
    [
        "coin:50", "coin:30", "coin:20", "rainbow:1", "hammer:1", "hammer:1", "ready_rainbow:1", "ready_bombbreaker:1",
        "ready_linebreaker:1", "ready_linebreaker:1",
    ];

    public static string? Place(int place) => places.ElementAtOrDefault(place - 1);
    public static int Places => places.Length;

    /// <summary>What a box holds. `box` counts from 0, `level` is that of the chest.</summary>
    public static string Box(int box, int level) => box switch
    {
        0 => $"coin:{10 + 2 * level}|ready_linebreaker:1",
        1 => $"coin:{15 + 3 * level}|ready_bombbreaker:{1 + level / 6}",
        _ => $"coin:{30 + 5 * level}|{(level < 4 ? "hammer" : level < 8 ? "cross_hammer" : "rainbow")}:1|ready_rainbow_timer:15",
    };
}

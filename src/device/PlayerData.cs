using Glintmoor.Engine;

namespace Glintmoor.Device;

/// Everything that the game keeps about its player on this machine.
public static class PlayerData
{
    /// What the game writes into his folder, with every copy, journal and damaged file that it puts beside. Whoever writes
    /// another file there adds it. Anything else is the player's own: he may have chosen a folder in which he keeps other things.
    static readonly (string Folder, string[] Names)[] own =
    [
        ("", ["preferences.json.*", "purchases.json*", "services.log*", "ChampionsLeagueInfo*.db*", "analyticspirwicksender*.db*"]),
        ("", ["AssetBundleCaches", "shot.png"]),
        ("private", ["secrets.json*", "services.json*"]),
        ("services", ["running", "services*.db*", "gifts", "notices", "sheets"]),
    ];

    static readonly EnumerationOptions all = new() { AttributesToSkip = 0 };

    /// The game starts as if it had never run here. Comes before anybody reads what lies there; the preferences go last,
    /// since they hold the wish, and a start that is cut off must see it again.
    public static void Erase()
    {
        Secrets.Clear();
        if (World.Current.Options.DataFolder is { } home)
            foreach (var (folder, names) in own)
                if (Path.Combine(home, folder) is var place && Directory.Exists(place))
                    foreach (var entry in names.SelectMany(n => Directory.GetFileSystemEntries(place, n, all))) Delete(entry);
        Preferences.DeleteAll();
        Preferences.Flush();
    }

    static void Delete(string entry)
    {
        try
        {
            if (Directory.Exists(entry)) Directory.Delete(entry, recursive: true);
            else File.Delete(entry);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"'{Path.GetFileName(entry)}' can't be deleted: {e.Message}");
        }
    }
}

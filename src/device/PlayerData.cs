using Glintmoor.Engine;

namespace Glintmoor.Device;

/// <summary>Everything that the game keeps about its player on this machine.</summary>
public static class PlayerData
{
    // All files that the game writes into the player's folder, with their copies, journals and damaged versions. New
    // files must be added here. Anything else in the folder belongs to the player, and is never deleted.
    static readonly (string Folder, string[] Names)[] own =
    [
        ("", ["preferences.json.*", "purchases.json*", "services.log*", "ChampionsLeagueInfo*.db*", "analyticspirwicksender*.db*"]),
        ("", ["AssetBundleCaches", "shot.png"]),
        ("private", ["secrets.json*", "services.json*"]),
        ("services", ["running", "services*.db*", "gifts", "notices", "sheets"]),
    ];

    static readonly EnumerationOptions all = new() { AttributesToSkip = 0 };

    /// <summary>
    /// Deletes all data of the player. Call it before anything reads the data. The preferences go last, since
    /// they hold the wish to delete: if this is cut off, the next start must see it again.
    /// </summary>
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

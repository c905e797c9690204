using Glintmoor.Engine;

namespace Glintmoor.Device;

/// Everything that the game keeps about its player on this machine.
public static class PlayerData
{
    /// The game starts as if it had never run here. Comes before anybody reads what lies there; the preferences go last,
    /// since they hold the wish, and a start that is cut off must see it again.
    public static void Erase()
    {
        Secrets.Clear();
        if (World.Current.Options.DataFolder is { } folder && Directory.Exists(folder))
            foreach (var entry in Directory.GetFileSystemEntries(folder))
                if (Path.GetFileName(entry) is not ("preferences.json" or "running")) Delete(entry);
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

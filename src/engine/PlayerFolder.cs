namespace Glintmoor.Engine;

/// <summary>The folder with a player's data. Only this player can read it, and only one running game uses it at a time.</summary>
public sealed class PlayerFolder : IDisposable
{
    const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    // What the systems answer when another program holds the file.
    static readonly int[] taken = [unchecked((int)0x80070020), 11, 35];

    readonly FileStream? mark;

    /// <summary>Locks the folder. On a full or read-only disk that isn't possible; the game then runs without a lock.</summary>
    public PlayerFolder(string path)
    {
        try
        {
            Make(path);
            mark = new FileStream(Path.Combine(path, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException e) when (taken.Contains(e.HResult)) { IsTaken = true; }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }

    /// <summary>True if another running game uses the folder. It would write over whatever this one saves.</summary>
    public bool IsTaken { get; }

    /// <summary>Whether the game may use the folder: it's missing, empty, or already the game's. Files of other programs stay untouched.</summary>
    public static bool IsFree(string path) => !Path.Exists(path) || Directory.Exists(path) && !Directory.EnumerateFileSystemEntries(path).Any()
        || File.Exists(Path.Combine(path, "running")) || File.Exists(Path.Combine(path, "preferences.json"));

    public static void Make(string path)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(path);
        else
        {
            Directory.CreateDirectory(path, OwnerOnly);
            File.SetUnixFileMode(path, OwnerOnly);
        }
    }

    /// <summary>Frees the folder for the next game. If this one is killed, the system does so.</summary>
    public void Dispose() => mark?.Dispose();
}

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

    /// <summary>Another game runs in it and would write over whatever this one saves.</summary>
    public bool IsTaken { get; }

    /// <summary>Whether the game may use the folder: it's missing, empty, or already the game's. Files of other programs stay untouched.</summary>
    public static bool IsFree(string path) => !Directory.Exists(path) || !Directory.EnumerateFileSystemEntries(path).Any()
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

    /// <summary>The system does so too when the game is killed.</summary>
    public void Dispose() => mark?.Dispose();
}

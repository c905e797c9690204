namespace Glintmoor.Engine;

/// The folder in which a player's game lives: for his eyes only, and for one running game.
public sealed class PlayerFolder : IDisposable
{
    const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    /// What the systems answer when another program holds the file.
    static readonly int[] taken = [unchecked((int)0x80070020), 11, 35];

    readonly FileStream? mark;

    /// On a full or protected disk nobody can hold the folder; the game runs all the same.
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

    /// Another game runs in it and would write over whatever this one saves.
    public bool IsTaken { get; }

    /// Nothing else lies there: the game's files and those of others don't get in each other's way.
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

    /// The system does so too when the game is killed.
    public void Dispose() => mark?.Dispose();
}

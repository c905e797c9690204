namespace Glintmoor.Engine;

/// <summary>Finds the game's shipped files: beside the program, or in the source tree above it.</summary>
public static class Assets
{
    static readonly Lazy<string> root = new(FindRoot);

    public static string Root => root.Value;
    public static string Folder(string name) => Path.Combine(Root, name);

    static string FindRoot()
    {
        for (var at = new DirectoryInfo(AppContext.BaseDirectory); at != null; at = at.Parent)
            if (Directory.Exists(Path.Combine(at.FullName, "assets", "art"))) return Path.Combine(at.FullName, "assets");
        throw new DirectoryNotFoundException("The folder 'assets' is missing beside the game.");
    }
}

namespace Glintmoor.Engine;

/// <summary>Texts and data that ship with the game, by exact name: "name" or "folder/name", never a file's path.</summary>
public static class Resources
{
    static readonly string[] folders = ["paths", "config", "tables", "strings", "built/resources"];
    static readonly Lazy<Dictionary<string, string>> index = new(Index);

    public static bool Has(string name) => Own.TryGetValue(name, out var own) ? own != null : index.Value.ContainsKey(name);

    /// <summary>The text, or nothing and a log line.</summary>
    public static string? Text(string name)
    {
        if (Own.TryGetValue(name, out var own)) return own;
        if (index.Value.TryGetValue(name, out var file)) return File.ReadAllText(file);
        Log.Warning($"There is no text '{name}'.");
        return null;
    }

    /// <summary>A file that isn't a text, or nothing and a log line.</summary>
    public static byte[]? Bytes(string name)
    {
        if (index.Value.TryGetValue(name, out var file)) return File.ReadAllBytes(file);
        Log.Warning($"There is no resource '{name}'.");
        return null;
    }

    public static Task<string?> TextAsync(string name) =>
        Own.ContainsKey(name) || !index.Value.TryGetValue(name, out var file) ? Task.FromResult(Text(name)) : Read(file);

    static async Task<string?> Read(string file) => await File.ReadAllTextAsync(file);

    /// <summary>The names inside a folder.</summary>
    public static IEnumerable<string> Names(string folder) =>
        index.Value.Keys.Concat(Own.Keys)
            .Where(n => n.StartsWith(folder + "/", StringComparison.Ordinal))
            .Distinct()
            .Order(StringComparer.Ordinal);

    /// <summary>Puts another text, or nothing, in a text's place for this world.</summary>
    public static void Replace(string name, string? text) => Own[name] = text;

    static Dictionary<string, string?> Own => World.Current.Get<State>().Texts;

    static Dictionary<string, string> Index()
    {
        var found = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var root in folders.Select(Assets.Folder).Where(Directory.Exists))
            foreach (var file in Directory.EnumerateFiles(root, "*", SearchOption.AllDirectories))
                found[Path.ChangeExtension(Path.GetRelativePath(root, file), null).Replace('\\', '/')] = file;
        return found;
    }

    sealed class State { public readonly Dictionary<string, string?> Texts = []; }
}

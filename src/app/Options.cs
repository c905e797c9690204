using Glintmoor.Services.People;

/// <summary>
/// The options that the game knows. Unknown and incomplete ones are refused: if a
/// mistyped --data were ignored, a developer would change their own progress.
/// </summary>
static class Options
{
    static readonly string[] alone = ["--consent-form", "--developer", "--gallery", "--sign-in"];
    static readonly Dictionary<string, string> withValue = new()
    {
        ["--cleared"] = "NUMBER", ["--country"] = "GB", ["--data"] = "FOLDER", ["--date"] = "2027-04-01T07:59",
        ["--gallery"] = "ROOM", ["--level"] = "NUMBER", ["--services"] = "URL",
    };
    static readonly Dictionary<string, string> beforeFile = new() { ["--board"] = "LEVEL.txt", ["--photo"] = "FILE.png" };

    /// <summary>Returns what is wrong with the options, or null. Links and NAME=VALUE have no dashes, and aren't checked.</summary>
    public static string? FaultIn(string[] arguments)
    {
        foreach (var (at, word) in arguments.Index())
        {
            if (!word.StartsWith("--") || alone.Contains(word)) continue;
            var name = word.Split('=')[0];
            if (withValue.TryGetValue(name, out var value))
            {
                if (word.Length <= name.Length + 1) return $"{name} needs a value. Write {name}={value}, without a space.";
                if (name == "--level" && !(int.TryParse(word.Split('=')[1], out var level) && level > 0 && level <= Rivals.BuiltLevels))
                    return $"There is no such level: {word}. The last one is {Rivals.BuiltLevels}.";
            }
            else if (word == name && beforeFile.TryGetValue(name, out var file))
            {
                if (at + 1 == arguments.Length || arguments[at + 1].StartsWith("--")) return $"{name} needs a file: {name} {file}";
            }
            else return $"The game doesn't know '{word}'.";
        }
        return null;
    }
}

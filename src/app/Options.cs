using System.Globalization;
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

    /// <summary>Returns what is wrong with the options, or null. Links have no dashes, nor has NAME=VALUE, which starts a tool.</summary>
    public static string? FaultIn(string[] arguments)
    {
        foreach (var (at, word) in arguments.Index())
        {
            if ((word.StartsWith("--level=") || word.StartsWith("LevelEditor=", StringComparison.OrdinalIgnoreCase))
                    && !(int.TryParse(word.Split('=')[1], out var level) && level > 0 && level <= Rivals.BuiltLevels))
                return $"There is no such level: {word}. The last one is {Rivals.BuiltLevels}.";
            if (!word.StartsWith("--"))
            {
                // Perhaps an option whose dashes were forgotten.
                var meant = $"--{word.TrimStart('-')}";
                if (word.Contains('=') && withValue.ContainsKey(meant.Split('=')[0])) return $"The game doesn't know '{word}'. Write {meant}.";
                continue;
            }
            if (alone.Contains(word)) continue;
            var name = word.Split('=')[0];
            if (withValue.TryGetValue(name, out var value))
            {
                if (word.Length <= name.Length + 1) return $"{name} needs a value. Write {name}={value}, without a space.";
                if (!Fits(name, word[(name.Length + 1)..])) return $"The game can't use '{word}'. Write {name}={value}.";
            }
            else if (word == name && beforeFile.TryGetValue(name, out var file))
            {
                if (at + 1 == arguments.Length || arguments[at + 1].StartsWith("--") || name == "--photo" && !arguments[at + 1].EndsWith(".png"))
                    return $"{name} needs a file: {name} {file}";
            }
            else return $"The game doesn't know '{word}'.";
        }
        return null;
    }

    static bool Fits(string name, string value) => name switch
    {
        "--cleared" => int.TryParse(value, out var count) && count >= 0,
        "--date" => DateTime.TryParse(value, CultureInfo.InvariantCulture, out _),
        "--services" => value == "off" || Uri.TryCreate(value, UriKind.Absolute, out var address) && address.Scheme.StartsWith("http"),
        _ => true,
    };
}

using System.Text.Json;
using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Stress;

/// <summary>What a player would miss, read from the saved values: wallet, levels with their chests, running boosters, and the free continue.</summary>
public sealed record Progress(string Text)
{
    static readonly string[] timers = ["Infiniteready_linebreaker", "Infiniteready_bombbreaker", "Infiniteready_rainbow"];

    /// <summary>The keys under which the records of all levels are stored.</summary>
    public static string[] LevelKeys => [.. DataManager.BaseTheme.levels.Select(static l => l.key!)];

    public static Progress Of(Func<string, object?> value, string[] levelKeys)
    {
        var levels = levelKeys.Select((key, i) => value(key) is string record ? Level(i + 1, record) : null);
        var isFree = (value("PLAYER_CONFIG") as string)?.Contains("\"OneTimeFreeContinue\":true") == true;
        return new(
            $"{value("wallet_inventory")} | {string.Join(' ', levels.OfType<string>())} | {string.Join(' ', timers.Select(value))} | {isFree}");
    }

    // A level's number and stars, with "c" if it's cleared and "g" if its chest was taken; null if neither is true.
    static string? Level(int number, string record)
    {
        using var json = JsonDocument.Parse(record);
        bool Is(string name) => json.RootElement.TryGetProperty(name, out var flag) && flag.ValueKind == JsonValueKind.True;
        var (isCleared, isRewarded) = (Is("Cleared"), Is("GainedReward"));
        if (!isCleared && !isRewarded) return null;
        return $"{number}:{json.RootElement.GetProperty("Grade")}{(isCleared ? "c" : "")}{(isRewarded ? "g" : "")}";
    }

    public static Progress Now(string[] levelKeys) => Of(
        static key => key.StartsWith("Infinite") ? Preferences.GetInt(key) : Preferences.HasKey(key) ? Preferences.GetString(key) : null,
        levelKeys);

    public static Progress On(string folder, string[] levelKeys)
    {
        var saved = new PreferenceFile(Path.Combine(folder, "preferences.json")).Load();
        return Of(key => saved.GetValueOrDefault(key) ?? (key.StartsWith("Infinite") ? 0 : null), levelKeys);
    }

    public string Levels => Text.Split(" | ")[1];

    /// <summary>The first level whose chest was taken without its win, or the other way round. Null if there's none.</summary>
    public string? Fault => Levels.Split(' ').FirstOrDefault(static l => l.Split(':') is [var number, var flags]
        && int.Parse(number) is 8 or 20 or 40 or 60
        && flags.Contains('c') != flags.Contains('g'));
}

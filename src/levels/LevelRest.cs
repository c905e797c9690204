/*
 * Carries old rules between a level's text and its data by reflection, so that they aren't lost.
 * The list of names decides which fields take part; Take sets such a field from a "rule" line, and
 * Write gives back the name and value of those that differ from false, 0 or empty. What Write
 * returns can be read again by Take.
 */
using System.Globalization;
using System.Reflection;
using Glintmoor.Game.Data;

namespace Glintmoor.Levels;

/// <summary>
/// Old rules that the level data still has, but the game doesn't read: "rule scoreEndsGame", "rule
/// specialPieces 0 2". Those with their ordinary value aren't written.
/// </summary>
static class LevelRest
{
    /// <summary>
    /// Also sets the order in which Write returns the rules. Each name must be a public field, as
    /// GetField finds no properties.
    /// </summary>
    static readonly string[] names =
    [
        nameof(Level.GameData.scoreRequiredWin),
        nameof(Level.GameData.scoreEndsGame),
        nameof(Level.GameData.isScoreGame),
        nameof(Level.GameData.shadesRequiredWin),
        nameof(Level.GameData.shadesEndsGame),
        nameof(Level.GameData.chocolateRequiredWin),
        nameof(Level.GameData.chocolateEndsGame),
        nameof(Level.GameData.typesRequiredWin),
        nameof(Level.GameData.typesEndsGame),
        nameof(Level.GameData.treasureRequiredWin),
        nameof(Level.GameData.treasureEndsGame),
        nameof(Level.GameData.isCollectBoosterGame),
        nameof(Level.GameData.specialPieces),
        nameof(Level.GameData.easyProbability),
        nameof(Level.GameData.bonusTypeIndex),
    ];

    /// <summary>
    /// Has to stay below names, because static fields are initialised in the order of the text.
    /// </summary>
    static readonly Dictionary<string, FieldInfo> fields = names.ToDictionary(n => n, n => typeof(Level.GameData).GetField(n)!);

    public static void Take(Level.GameData level, string[] words)
    {
        if (words.Length == 0 || !fields.TryGetValue(words[0], out var field))
            throw new LevelException($"'{words.FirstOrDefault()}' is no rule; {string.Join(", ", names)} are.");
        var numbers = words[1..].Select(Legend.Number).ToArray();
        // A switch needs only its name, and false is expressed by leaving the line out. A list
        // takes any number of values, a plain number exactly one.
        if (field.FieldType == typeof(bool)) field.SetValue(level, true);
        else if (field.FieldType == typeof(int[])) field.SetValue(level, numbers);
        else field.SetValue(level, numbers.Length == 1 ? numbers[0] : throw new LevelException("A number is missing."));
    }

    /// <summary>
    /// A set switch gives an empty text, which is kept; null marks what is left out. The list 0, 2
    /// gives "0 2", while one of zeros gives nothing.
    /// </summary>
    public static IEnumerable<(string Name, string Value)> Write(Level.GameData level) =>
        from name in names
        let value = fields[name].GetValue(level)
        let text = value switch
        {
            true => "",
            int number and not 0 => number.ToString(CultureInfo.InvariantCulture),
            int[] list when list.Any(n => n != 0) => string.Join(' ', list),
            _ => null,
        }
        where text != null
        select (name, text);
}

using System.Text.RegularExpressions;

namespace Glintmoor.Services.Teams;

/// <summary>How an invented member writes. Each keeps to their own way: some leave out capitals, some like emojis, some end each sentence properly.</summary>
public sealed partial class Voice
{
    readonly Dice dice;
    readonly int number;
    readonly bool isSmall, isLazy, hasStops;
    readonly double joy, signs;

    public Voice(Dice dice, int number)
    {
        (this.dice, this.number) = (dice, number);
        var way = dice.Chance(number, 31);
        (isSmall, isLazy, hasStops) = (way < .45, way < .25, way > .85);
        joy = dice.Chance(number, 32) is var cheer && cheer < .3 ? .6 : cheer < .6 ? .15 : 0;
        signs = dice.Chance(number, 33) is var love && love < .45 ? 0 : love < .85 ? .15 : .4;
    }

    [GeneratedRegex(@"\{\w+\}|[^{]+")] private static partial Regex Parts();
    [GeneratedRegex(@"(?<=n)'(?=t\b)|(?<=\bI)'(?=m\b)|(?<=\b(?:that|it|what|there))'(?=s\b)", RegexOptions.IgnoreCase)]
    private static partial Regex Needless();

    /// <summary>Writes a line in the member's way. Gaps such as "{player}" stay as they are.</summary>
    public string Write(string text, string[] mood, int moment)
    {
        if (isLazy) text = Needless().Replace(text, "");
        if (isSmall)
            text = string.Concat(Parts().Matches(text).Select(static p => p.Value[0] == '{' ? p.Value : p.Value.ToLowerInvariant()));
        if (char.IsLetterOrDigit(text[^1]) || text[^1] == '}')
        {
            if (mood.Length > 0 && dice.Chance(number, moment) < joy) text += "!";
            else if (hasStops && text.Contains(' ')) text += ".";
        }
        // Each member has a favourite emoji.
        if (mood.Length > 0 && dice.Chance(number, moment + 1) < signs)
            text += " " + mood[dice.Bits(number, dice.Chance(number, moment + 2) < .7 ? 34 : moment) % (ulong)mood.Length];
        return text;
    }
}

using System.Text;
using System.Text.RegularExpressions;

namespace Glintmoor.Services.Teams;

/// Something that invented members can say, and what others may answer.
public sealed record Saying(int Number, string Text)
{
    public List<Saying> Replies { get; } = [];
}

/// All that invented members have to say, by occasion, and what they understand of what players write.
public sealed partial class Talk
{
    const int FewWords = 4;

    /// In the order of the file: whoever is hurt is heard before a greeting.
    readonly List<(string Occasion, string[] Words, string[] Signs, int Longest, bool CanAsk)> topics = [];
    readonly Dictionary<string, List<Saying>> sayings = [];
    readonly HashSet<string> personal = [];
    readonly Dictionary<int, Saying> byNumber = [];

    public Talk(params string[] texts)
    {
        List<Saying>? occasion = null;
        foreach (var line in texts.SelectMany(static t => t.Split('\n')).Select(static l => l.Trim()).Where(static l => l.Length > 0 && l[0] != '#'))
        {
            if (line[0] == '[')
            {
                var end = line.IndexOf(']');
                var name = line[1..end].TrimEnd('!', '~', '?');
                if (line[end - 1] == '!') personal.Add(name);
                sayings[name] = occasion = [];
                var words = line[(end + 1)..].Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
                // Some scripts leave no blanks between words.
                if (words.Length > 0) topics.Add((name, [.. words.Where(IsSpaced).Select(static w => Plain(w))], [.. words.Where(static w => !IsSpaced(w))], line[end - 1] is '~' or '?' ? FewWords : int.MaxValue, line[end - 1] != '~'));
                continue;
            }
            var saying = new Saying(byNumber.Count + 1, line.TrimStart('>', ' '));
            byNumber.Add(saying.Number, saying);
            (line[0] == '>' ? occasion![^1].Replies : occasion!).Add(saying);
        }
    }

    /// Everybody has one answer of his own to it.
    public bool IsPersonal(string occasion) => personal.Contains(occasion);

    public IReadOnlyList<Saying> For(string occasion) => sayings[occasion];
    public Saying? Find(int number) => byNumber.GetValueOrDefault(number);
    public IEnumerable<Saying> All => byNumber.Values;

    static bool IsSpaced(string word) => word.All(static c => c < 0x0e00 && (char.IsLetterOrDigit(c) || c is ' ' or '\''));

    /// Small letters, one blank around each word.
    static string Plain(string text)
    {
        var plain = new StringBuilder(" ");
        foreach (var c in text.ToLowerInvariant().Replace('’', '\''))
            if (char.IsLetterOrDigit(c)) plain.Append(c);
            else if (c != '\'' && plain[^1] != ' ') plain.Append(' ');
        return plain[^1] == ' ' ? plain.ToString() : plain.Append(' ').ToString();
    }

    /// A level, not an age or a time.
    [GeneratedRegex(@"(?:\b(?:levels?|lvl|lv|stage|on|am at|i'm at|im at|past|beat|beaten|passed|cleared|reached|finished|won|did)\W{0,3}(?:level\s|number\s|nr\s)?|^\W*)(\d{1,3})\b(?!\s*(?:times|years|moves|coins|days|hours|minutes|stars|%|am\b|pm\b|:|o'clock))", RegexOptions.IgnoreCase)]
    private static partial Regex Level();

    /// What a player's words are about, and the level that they name.
    public (string Occasion, int Number) Understand(string text)
    {
        var (plain, asks) = (Plain(text), text.Contains('?'));
        var number = Level().Match(text) is { Success: true } match ? int.Parse(match.Groups[1].Value) : 0;
        var length = plain.Count(static c => c == ' ') - 1;
        foreach (var (occasion, words, signs, longest, canAsk) in topics)
            if (length <= longest && (canAsk || !asks) && (words.Any(plain.Contains) || signs.Any(text.Contains))) return (occasion, number);
        if (number is > 0 and <= Rivals.Rivals.Levels) return ("number", number);
        if (!text.Any(char.IsLetterOrDigit)) return (asks ? "why" : "signs", 0);
        if (text.Any(char.IsLetter) && !text.Any(static c => c < 0x250 && char.IsLetter(c))) return ("script", 0);
        return (asks ? "question" : "more", number);
    }

    public static bool Names(string text, string name) => Plain(text).Contains(Plain(name));
}

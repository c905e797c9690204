using System.Text;
using System.Text.RegularExpressions;

namespace Glintmoor.Services.Teams;

/// <summary>Something that invented members can say, and what others may answer.</summary>
public sealed partial record Saying(int Number, string Occasion, string Text)
{
    public List<Saying> Replies { get; } = [];

    /// <summary>Whether only members of lower levels can say it, since others would know better.</summary>
    public bool IsNaive { get; init; }

    /// <summary>Whether players would notice the same line in two teams, as it's long. Then only some teams use it.</summary>
    public bool IsMemorable { get; } = Text.Split('(')[0].Length > 24;

    /// <summary>Chooses one of the words in each pair of brackets, so that members say the same thing differently.</summary>
    public string Vary(ulong chance)
    {
        var text = Choice().Replace(Text, m =>
        {
            var words = m.Groups[1].Value.Split('|');
            chance = Dice.Mix(chance);
            return words[chance % (ulong)words.Length];
        }).Trim();
        return char.ToUpperInvariant(text[0]) + text[1..];
    }

    /// <summary>Only the letters of a text, without its gaps. Lines with the same core are the same to a player.</summary>
    public static string Core(string text) =>
        string.Concat(Gap().Replace(text, "").Where(char.IsLetter)).ToLowerInvariant() is { Length: > 0 } core ? core : text;

    [GeneratedRegex(@"\(([^()]*)\)")] private static partial Regex Choice();
    [GeneratedRegex(@"\{\w+\}")] public static partial Regex Gap();
}

/// <summary>All that invented members have to say, by occasion, and what they understand of what players write.</summary>
public sealed partial class Talk
{
    const int FewWords = 4;

    // What players may write about, in the order of the file: the first that fits counts, so that a crisis comes before a greeting.
    readonly List<(string Occasion, string[] Words, string[] Signs, int Longest, bool? Asks, bool IsClosed)> topics = [];
    readonly Dictionary<string, string[]> moods = [];
    readonly Dictionary<string, List<Saying>> sayings = [];
    readonly HashSet<string> personal = [];
    readonly Dictionary<int, Saying> byNumber = [];

    public Talk(params string[] texts)
    {
        var (name, occasion) = ("", new List<Saying>());
        var lines = texts.SelectMany(static t => t.Split('\n')).Select(static l => l.Trim());
        foreach (var line in lines.Where(static l => l.Length > 0 && l[0] != '#'))
        {
            if (line[0] == '*')
            {
                moods[name] = line[1..].Split(' ', StringSplitOptions.RemoveEmptyEntries);
                continue;
            }
            if (line[0] == '[')
            {
                var end = line.IndexOf(']');
                name = line[1..end].TrimEnd('!', '~', '?', '.', '-');
                var kind = line[(1 + name.Length)..end];
                if (kind == "!") personal.Add(name);
                sayings[name] = occasion = [];
                var words = line[(end + 1)..].Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
                // Some writing systems leave no blanks between words.
                if (words.Length > 0)
                    topics.Add((
                        name,
                        [.. words.Where(static w => IsSpaced(w.TrimStart('='))).Select(static w => (w[0] == '=' ? "=" : "") + Plain(w))],
                        [.. words.Where(static w => !IsSpaced(w.TrimStart('=')))],
                        kind.StartsWith('~') ? FewWords : int.MaxValue,
                        kind switch { "." or "~" => false, "?" or "-" => true, _ => null },
                        kind == "-"));
                continue;
            }
            var saying = new Saying(byNumber.Count + 1, name, line.TrimStart('>', ' ', '~')) { IsNaive = line[0] == '~' };
            byNumber.Add(saying.Number, saying);
            (line[0] == '>' ? occasion[^1].Replies : occasion).Add(saying);
        }
    }

    /// <summary>Whether an occasion is about the members themselves, so that each has one answer of their own.</summary>
    public bool IsPersonal(string occasion) => personal.Contains(occasion);

    /// <summary>The emojis that go with an occasion.</summary>
    public string[] Mood(string occasion) => moods.GetValueOrDefault(occasion, []);

    public IReadOnlyList<Saying> For(string occasion) => sayings[occasion];
    public Saying? Find(int number) => byNumber.GetValueOrDefault(number);
    public IEnumerable<Saying> All => byNumber.Values;

    static bool IsSpaced(string word) => word.All(static c => c < 0x0e00 && (char.IsLetterOrDigit(c) || c is ' ' or '\''));

    // Small letters, one blank around each word.
    static string Plain(string text)
    {
        var plain = new StringBuilder(" ");
        foreach (var c in text.ToLowerInvariant().Replace('’', '\''))
            if (char.IsLetterOrDigit(c)) plain.Append(c);
            else if (c != '\'' && plain[^1] != ' ') plain.Append(' ');
        return plain[^1] == ' ' ? plain.ToString() : plain.Append(' ').ToString();
    }

    // Finds a number that is a level, not an age or a time. Other scripts' digits, which `\d` finds too, can't be parsed.
    [GeneratedRegex(
        @"(?:\b(?:levels?|lvl|lv|stage|on|am at|i'm at|im at|past|beat|beaten|passed|cleared|reached|finished|won|did|with|for|is)"
        + @"\W{0,3}(?:level\s|number\s|nr\s)?|^\W*)"
        + @"([0-9]{1,3})\b"
        + @"(?!\s*(?:times|years|moves|coins|days|hours|minutes|stars|%|am\b|pm\b|:|o'clock))",
        RegexOptions.IgnoreCase)]
    private static partial Regex Level();

    // Finds questions. Many players leave out the question mark.
    [GeneratedRegex(
        @"\?|^\W*(?:(?:hi|hey|hello|so|and|but|ok)\W+)?"
        + @"(?:what|whats|what's|who|whos|who's|where|when|why|how|hows|which"
        + @"|do you|does|did you|are you|is it|is there|is this|is the|are we|are there|am i"
        + @"|can i|can you|can we|can someone|can anyone|should|will you|have you|any tips|any advice)\b",
        RegexOptions.IgnoreCase)]
    private static partial Regex Question();

    // Finds questions that a yes or a no can't answer.
    [GeneratedRegex(@"\b(?:what|who|where|when|why|how|which)\b", RegexOptions.IgnoreCase)]
    private static partial Regex Open();

    [GeneratedRegex(@"\b([0-9]{1,3})\s*([-+*x])\s*([0-9]{1,3})\b(?!\s*[-+*x])")]
    private static partial Regex Sum();

    // Finds a question about the other's level, as in "I'm at level 54. And you?"
    [GeneratedRegex(@"\d\W+(?:(?:and|what about|how about)\s+)?(?:you|u|wbu|hbu)\W*$", RegexOptions.IgnoreCase)]
    private static partial Regex Returned();

    // Finds letters that are no words, as after a slip on the keyboard.
    [GeneratedRegex(@"\b[bcdfghjklmnpqrstvwxz]{5,}\b|[bcdfghjklmnpqrstvwxz]{6,}", RegexOptions.IgnoreCase)]
    private static partial Regex Noise();

    /// <summary>What a player's words are about, and the level that they name.</summary>
    public (string Occasion, int Number) Understand(string text, int levels)
    {
        var (plain, asks) = (Plain(text), Question().IsMatch(text));
        var number = Level().Match(text) is { Success: true } match ? int.Parse(match.Groups[1].Value) : 0;
        var length = plain.Count(static c => c == ' ') - 1;
        if (number > 0 && Returned().IsMatch(text)) return ("yourlevel", number);
        foreach (var (occasion, words, signs, longest, isQuestion, isClosed) in topics)
        {
            if (length > longest || (isQuestion ?? asks) != asks || isClosed && Open().IsMatch(text)) continue;
            if (words.Any(w => w[0] == '=' ? plain == w[1..] : plain.Contains(w)) || signs.Any(text.Contains)) return (occasion, number);
        }
        if (Sum().Match(text) is { Success: true } sum)
        {
            var (a, b) = (int.Parse(sum.Groups[1].Value), int.Parse(sum.Groups[3].Value));
            return ("sum", sum.Groups[2].Value switch { "+" => a + b, "-" => a - b, _ => a * b });
        }
        if (number > 0 && number <= levels) return ("number", number);
        if (!text.Any(char.IsLetterOrDigit)) return (asks ? "why" : "signs", 0);
        if (text.Any(char.IsLetter) && !text.Any(static c => c < 0x250 && char.IsLetter(c))) return ("script", 0);
        return (Noise().IsMatch(text) ? "nonsense" : asks ? "question" : length <= FewWords ? "short" : "more", number);
    }

    public static bool Names(string text, string name) => Plain(text).Contains(Plain(name));
}

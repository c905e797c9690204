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
    readonly List<(string Occasion, string[] Words, string[] Signs, int Longest)> topics = [];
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
                var name = line[1..end].TrimEnd('!', '~');
                if (line[end - 1] == '!') personal.Add(name);
                sayings[name] = occasion = [];
                var words = line[(end + 1)..].Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
                // Some scripts leave no blanks between words.
                if (words.Length > 0) topics.Add((name, [.. words.Where(IsSpaced).Select(static w => Plain(w))], [.. words.Where(static w => !IsSpaced(w))], line[end - 1] == '~' ? FewWords : int.MaxValue));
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

    [GeneratedRegex(@"(?<![\d.,])\d{1,4}(?![\d%])")] private static partial Regex Number();

    /// What a player's words are about, and the number in them.
    public (string Occasion, int Number) Understand(string text)
    {
        var plain = Plain(text);
        var number = Number().Match(text) is { Success: true } match ? int.Parse(match.Value) : 0;
        var length = plain.Count(static c => c == ' ') - 1;
        foreach (var (occasion, words, signs, longest) in topics)
            if (length <= longest && (words.Any(plain.Contains) || signs.Any(text.Contains))) return (occasion, number);
        if (number is > 0 and <= Rivals.Rivals.Levels) return ("number", number);
        if (text.Any(char.IsLetter) && !text.Any(static c => c < 0x250 && char.IsLetter(c))) return ("foreign", 0);
        return (text.Contains('?') ? "question" : "more", number);
    }

    public static bool Names(string text, string name) => Plain(text).Contains(Plain(name));
}

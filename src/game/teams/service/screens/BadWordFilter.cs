using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>Keeps ugly words out of what players say to each other. Only whole words count: there's nothing wrong with "class".</summary>
public static partial class BadWordFilter
{
    static readonly (char, char)[] disguises =
    [
        ('0', 'o'), ('1', 'i'), ('3', 'e'), ('4', 'a'), ('5', 's'), ('7', 't'), ('@', 'a'), ('$', 's'), ('!', 'i'),
    ];

    sealed class Words
    {
        readonly HashSet<string> whole = [.. SorvikManager.Instance.GetData<BadWord>().Select(static w => Plain(w.key))];
        readonly string[] inside;

        /// <summary>`inside` has the words that also count within others, as some languages attach endings to words, or write no spaces.</summary>
        public Words() => inside = [.. whole.Where(static w => w[0] > '\u0e00')];

        public bool HasPart(string text) => Array.Exists(inside, w => text.Contains(w, StringComparison.Ordinal));
        public bool Has(string word) => whole.Contains(word) || Repeated().IsMatch(word) && (HasAs(word, "$1") || HasAs(word, "$1$1"));
        bool HasAs(string word, string repeated) => whole.Contains(Repeated().Replace(word, repeated));
    }

    public static bool IsContainBadWord(string? text)
    {
        if (string.IsNullOrWhiteSpace(text)) return false;
        var (words, plain) = (World.Current.Get<Words>(), Spaced().Replace(Plain(text), ""));
        return words.HasPart(plain) || Word().Matches(plain).Any(m => IsBad(m.Value));

        bool IsBad(string word) =>
            words.Has(word.Trim('!', '$', '@')) || words.Has(Undisguised(word)) || words.Has(Undisguised(word.TrimEnd('!')));
    }

    // The text in small letters, without accents.
    static string Plain(string text) =>
        string.Concat(text.Normalize(NormalizationForm.FormKD).Where(static c => !IsMark(c))).Normalize().ToLowerInvariant();

    static bool IsMark(char c) =>
        c is >= '\u0300' and <= '\u036f' || CharUnicodeInfo.GetUnicodeCategory(c) == UnicodeCategory.Format;

    static string Undisguised(string word) => disguises.Aggregate(word, static (w, d) => w.Replace(d.Item1, d.Item2));

    [GeneratedRegex(@"[\p{L}\p{N}@$!]+")] private static partial Regex Word();

    // Finds what stands between single letters: "s o" is read as "so".
    [GeneratedRegex(@"(?<=\b\p{L})[\s.\-_*]+(?=\p{L}\b)")] private static partial Regex Spaced();

    // Finds a character that's repeated more than twice: "sooo" is read as "so".
    [GeneratedRegex(@"(.)\1{2,}")] private static partial Regex Repeated();
}

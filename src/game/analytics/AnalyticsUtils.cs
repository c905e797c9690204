/*
 * Checks and repairs names with one regular expression, and rewrites the query of a web address.
 * AddEventQueries2Uri numbers its values and passes them to AddDict2Uri, which parses the old
 * query, sets the new entries and puts the address together again. Nothing is escaped on the way,
 * so names and values must arrive escaped.
 */
using System.Text.RegularExpressions;

namespace Glintmoor.Game.Analytics;

/// <summary>Rules for names, and small work on web addresses.</summary>
public static partial class AnalyticsUtils
{
    public const string NotAlphanumericPattern = "[^A-Za-z0-9_]";

    [GeneratedRegex(NotAlphanumericPattern)]
    public static partial Regex NotAlphanumericOrUnderscoreRegex();

    /// <summary>
    /// An empty string passes, since it holds no forbidden character.
    /// </summary>
    public static bool IsAlphanumericOrUnderscore(string str) => !NotAlphanumericOrUnderscoreRegex().IsMatch(str);
    /// <summary>
    /// Each forbidden character gives one underscore, so the length stays: "a-b c" becomes "a_b_c".
    /// </summary>
    public static string Convert2AlphanumericOrUnderscore(string str) => NotAlphanumericOrUnderscoreRegex().Replace(str, "_");

    /// <summary>The result is never longer than asked, its suffix included.</summary>
    public static string TruncateText(string? text, int maxLen, string suffix) =>
        text == null ? "" : text.Length > maxLen ? text[..(maxLen - suffix.Length)] + suffix : text;

    /// <summary>The names and values of a query. Empty if any piece isn't "name=value", or if a name occurs twice.</summary>
    public static Dictionary<string, string> ConvertUriQuery2Dict(string queryStr)
    {
        var pairs = new Dictionary<string, string>();
        if (queryStr.Length == 0) return pairs;
        // Skips the leading "?". "?a=1&b=2" gives two entries; "?a=1&a=2" gives none, as the
        // second TryAdd fails.
        foreach (var piece in queryStr[1..].Split('&'))
            if (piece.Split('=') is not [var key, var value, ..] || !pairs.TryAdd(key, value)) return [];
        return pairs;
    }

    /// <summary>Values must be escaped already.</summary>
    public static string ConvertDict2UriQuery(Dictionary<string, string> dict) =>
        dict.Count == 0 ? "" : "?" + string.Join('&', dict.Select(p => $"{p.Key}={p.Value}"));

    public static string AddDict2Uri(string uri, IEnumerable<KeyValuePair<string, string>> dict)
    {
        var address = new Uri(uri);
        var query = ConvertUriQuery2Dict(address.Query);
        foreach (var (key, value) in dict) query[key] = value;
        // The left part ends before the query, so query and fragment are added back, in that
        // order.
        return address.GetLeftPart(UriPartial.Path) + ConvertDict2UriQuery(query) + address.Fragment;
    }

    public static string AddEventQueries2Uri(string uri, string eventName, params object?[] values)
    {
        if (ConvertUriQuery2Dict(new Uri(uri).Query).ContainsKey("e"))
            throw new ArgumentException("The address has an event already.", nameof(uri));
        // Numbers start at 1 and null becomes empty: "buy" with 5 and null gives e=buy, v1=5 and
        // v2=.
        var numbered = values.Select(static (v, i) => KeyValuePair.Create($"v{i + 1}", v?.ToString() ?? ""));
        return AddDict2Uri(uri, numbered.Prepend(KeyValuePair.Create("e", eventName)));
    }
}

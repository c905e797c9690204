namespace Glintmoor.Services.People;

/// <summary>Compares countries. The game sends the code of the player's country, or at least of their language.</summary>
static class Countries
{
    static readonly Dictionary<string, string> tongues = new(StringComparer.OrdinalIgnoreCase)
    {
        ["en"] = "US",
        ["de"] = "DE",
        ["fr"] = "FR",
        ["ja"] = "JP",
        ["ko"] = "KR",
        ["pt"] = "BR",
        ["es"] = "ES",
        ["it"] = "IT",
        ["pl"] = "PL",
        ["nl"] = "NL",
    };

    public static readonly IReadOnlyDictionary<string, string> Names = new Dictionary<string, string>
    {
        ["US"] = "the States",
        ["DE"] = "Germany",
        ["GB"] = "Britain",
        ["FR"] = "France",
        ["JP"] = "Japan",
        ["KR"] = "Korea",
        ["BR"] = "Brazil",
        ["ES"] = "Spain",
        ["IT"] = "Italy",
        ["CA"] = "Canada",
        ["MX"] = "Mexico",
        ["PL"] = "Poland",
        ["NL"] = "the Netherlands",
    };

    /// <summary>
    /// Whether `country` is the one that the game asked for. An empty one always
    /// fits: rivals without a country live wherever the player does.
    /// </summary>
    public static bool IsSame(string? asked, string country)
    {
        if (country.Length == 0) return true;
        var last = (asked ?? "").Split('-', '_')[^1];
        return last.Equals(country, StringComparison.OrdinalIgnoreCase)
            || tongues.GetValueOrDefault(last) == country && !Names.ContainsKey(last.ToUpperInvariant());
    }
}

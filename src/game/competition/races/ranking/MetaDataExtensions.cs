using System.Globalization;

namespace Glintmoor.Game.Competition.Races.Ranking;

/// Reads the `metaData` that a service sends with a ranking or a player.
static class MetaDataExtensions
{
    /// Returns null without a number. Some services write numbers as texts.
    public static int? Number(this Dictionary<string, object?>? data, string key)
    {
        var text = Convert.ToString(data?.GetValueOrDefault(key), CultureInfo.InvariantCulture);
        return int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : null;
    }
}

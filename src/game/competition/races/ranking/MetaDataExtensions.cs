using System.Globalization;

namespace Glintmoor.Game.Competition.Races.Ranking;

/// <summary>Reads the `metaData` that a service sends with a ranking or a player.</summary>
static class MetaDataExtensions
{
    /// <summary>Returns null without a number. Some services write numbers as texts.</summary>
    public static int? Number(this Dictionary<string, object?>? data, string key)
    {
        var text = Convert.ToString(data?.GetValueOrDefault(key), CultureInfo.InvariantCulture);
        return int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : null;
    }
}

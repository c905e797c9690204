using System.Globalization;

namespace Glintmoor.Game.Competition.Races.Ranking;

/// What a service has noted beside a ranking or a racer.
static class MetaDataExtensions
{
    /// Some services write numbers as texts.
    public static int? Number(this Dictionary<string, object?>? data, string key)
    {
        var text = Convert.ToString(data?.GetValueOrDefault(key), CultureInfo.InvariantCulture);
        return int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : null;
    }
}

using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Events.Season.Jigsaw;

namespace Glintmoor.Game.Events.Season;

/// Something that an event sells.
public sealed record SeasonStoreItem(string ItemId, SeasonStoreItem.Type type, string ItemName)
{
    public enum Type { BUNDLE, SERIAL }

    /// The bundle's place in the chain, from 1 on.
    public int Number => ItemId[^1] - '0';
}

/// An event of the calendar: it comes back every year on the same days.
public sealed record SeasonEventData(
    string Name, string StartDateStr, string EndDateStr, string[] AtlasArray, SeasonStoreItem[] StoreItemArray)
{
    /// Set if an earlier version had a later end in one year. Players who had begun the event with it keep that end.
    public FormerEnd? Former { get; init; }
    public sealed record FormerEnd(int Year, string EndDateStr);

    /// The first day.
    public DateTime StartDate(int year) => Read(StartDateStr, year);

    /// The first day after the event.
    public DateTime EndDate(int year) =>
        Read(Former is { } former && former.Year == year && SaveToPrefsPolicy.HasBegun(this, year) ? former.EndDateStr : EndDateStr, year);

    /// The beginning of all keys under which the event of that year is stored.
    public string KeyIn(int year) => FormattableString.Invariant($"{year}_{Name}");

    public bool Holds(DateTime now) => StartDate(now.Year) <= now && now < EndDate(now.Year);

    static DateTime Read(string date, int year) => DateTime.ParseExact($"{year:0000}-{date}", "yyyy-MM-dd", CultureInfo.InvariantCulture);
}

public sealed class SeasonEventScriptable
{
    public SeasonEventData[] seasonEventDataArray = [];

    /// The pictures that an event's lobby needs first, by name. Null without an event.
    public static string[]? FirstArt(DateTime now)
    {
        if (Array.Find(Load(), e => e.Holds(now)) is not { } running) return null;
        var theme = new SeasonEventThemeController();
        theme.Init(running);
        return [.. new[] { Defines.BACKGROUND, Defines.LOGO, Defines.GLINT, Defines.DRIFT }.Select(theme.NameOf)];
    }

    public static SeasonEventData[] Load()
    {
        Debugger.Log("SeasonEvent::LoadScriptable");
        return Resources.Text(nameof(SeasonEventScriptable)) is { } text
            ? Json.Read<SeasonEventScriptable>(text)?.seasonEventDataArray ?? []
            : [];
    }
}

using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Events.Season.Jigsaw;

namespace Glintmoor.Game.Events.Season;

/// <summary>Something that an event sells.</summary>
public sealed record SeasonStoreItem(string ItemId, SeasonStoreItem.Type type, string ItemName)
{
    public enum Type { BUNDLE, SERIAL }

    /// <summary>The bundle's place in the chain, from 1 on.</summary>
    public int Number => ItemId[^1] - '0';
}

/// <summary>An event of the calendar: it comes back every year on the same days.</summary>
public sealed record SeasonEventData(
    string Name, string StartDateStr, string EndDateStr, string[] AtlasArray, SeasonStoreItem[] StoreItemArray)
{
    /// <summary>Set if the event used to end later in one year. Players who have begun it in that year may still play until then.</summary>
    public FormerEnd? Former { get; init; }
    public sealed record FormerEnd(int Year, string EndDateStr);

    /// <summary>The first day.</summary>
    public DateTime StartDate(int year) => Read(StartDateStr, year);

    /// <summary>The first day after the event.</summary>
    public DateTime EndDate(int year) =>
        Read(Former is { } former && former.Year == year && SaveToPrefsPolicy.HasBegun(this, year) ? former.EndDateStr : EndDateStr, year);

    /// <summary>The event's name with a year. All keys of that year's event begin with it.</summary>
    public string KeyIn(int year) => FormattableString.Invariant($"{year}_{Name}");

    public bool Holds(DateTime now) => StartDate(now.Year) <= now && now < EndDate(now.Year);

    static DateTime Read(string date, int year) => DateTime.ParseExact($"{year:0000}-{date}", "yyyy-MM-dd", CultureInfo.InvariantCulture);
}

public sealed class SeasonEventScriptable
{
    public SeasonEventData[] seasonEventDataArray = [];

    /// <summary>The names of the running event's pictures that the start needs first. Null without an event.</summary>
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

using Glintmoor.Game.Events.Season.Jigsaw;

namespace Glintmoor.Game.Events.Season;

/// <summary>What the player does during an event.</summary>
public interface ISeasonEventContent
{
    void Open();
    void EventEnd();
    bool IsAvailable();
    bool IsFirstParticipation();
    void StartContents();

    /// <summary>Whether there's something for the player to do now.</summary>
    bool CanNext();
    string GetContentName();
    string GetContentDescription();
    void Initialize();
}

/// <summary>The event of the season. It changes how the lobby looks, has a puzzle to play, and sells bundles.</summary>
public sealed class NewSeasonEventManager : Singleton<NewSeasonEventManager>
{
    ISeasonEventContent? processingEvent;
    SeasonEventData[] seasonEventMetaDatas = [];
    SeasonEventData? currentSeasonEventData;

    // The year in which the event began. It's part of the keys under which the event is stored, whenever that happens.
    int year;

    public SeasonEventThemeController Theme { get; } = new();
    public SeasonEventIAPController Store { get; } = new();

    /// <summary>How the lobby looks during the event. Null means as usual.</summary>
    public MoorLook? Look { get; private set; }

    // ---- The calendar ----

    public static DateTime TodayDate => DatePrefsUtils.GetStandardTime();

    public Task InitAsync()
    {
        seasonEventMetaDatas = SeasonEventScriptable.Load();
        Begin();
        return Task.CompletedTask;
    }

    /// <summary>Ends the event or begins another if the date says so. Called at each visit to the lobby, and at midnight in it.</summary>
    public Task CheckSeasonChangedAsync()
    {
        var now = TodayDate;
        var isRight = currentSeasonEventData is { } running
            ? running.Holds(now) && year == now.Year
            : !Array.Exists(seasonEventMetaDatas, e => e.Holds(now));
        if (isRight) return Task.CompletedTask;
        processingEvent?.EventEnd();
        Begin();
        MoorLook.TellChanged();
        return Task.CompletedTask;
    }

    // Begins today's event, if there's one. If the calendar has several, the first one counts.
    void Begin()
    {
        var now = TodayDate;
        currentSeasonEventData = Array.Find(seasonEventMetaDatas, e => e.Holds(now));
        year = now.Year;
        processingEvent = null;
        Look = null;
        if (currentSeasonEventData is not { } data) return;
        Store.Init(data);
        Theme.Init(data);
        processingEvent = JigsawContentManager.Instance;
        processingEvent.Initialize();
        if (Theme.Get(Defines.BACKGROUND) is not { } background) return;
        var weather = SeasonWeather.Of(data.Name, Theme.Get(Defines.DRIFT));
        Look = new(background, Theme.Get(Defines.LOGO), Theme.Get(Defines.GLINT), weather);
    }

    // ---- What's on ----

    public bool ExistSeasonEvent() => processingEvent != null;
    public bool IsAvailable => processingEvent?.IsAvailable() == true;
    public bool IsFirstParticipation => processingEvent?.IsFirstParticipation() == true;
    public bool IsPossibleNext => processingEvent?.CanNext() == true;
    public string ContentName => processingEvent?.GetContentName() ?? "";
    public string ContentDescription => processingEvent?.GetContentDescription() ?? "";
    public string SeasonEventName => currentSeasonEventData?.Name ?? "";

    /// <summary>The event's year and name. All keys of this event's data begin with them.</summary>
    public string SeasonInfo => currentSeasonEventData?.KeyIn(year) ?? "";

    public DateTime EventEndDate => currentSeasonEventData?.EndDate(year) ?? default;

    public TimeSpan RemainTime => EventEndDate is var end && end == default ? default : Midnight.Until(end);

    /// <summary>True once the event's time has run out, and without an event. Its screens may still be open then.</summary>
    public bool IsOver => RemainTime <= TimeSpan.Zero;

    public void StartEvent()
    {
        if (IsFirstParticipation) processingEvent!.StartContents();
    }

    public void OpenContentPopup() => processingEvent?.Open();
    public void OpenBundlePopup() => Store.OpenBundlePopup();
    public void OpenSerialBundlePopup(bool pending) => Store.OpenSerialBundlePopup(pending);
    public Task CheckTodayShownBundle() => ExistSeasonEvent() ? Store.TodayShowBundle() : Task.CompletedTask;
}

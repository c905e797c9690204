using Glintmoor.Game.Events.Season.Jigsaw;

namespace Glintmoor.Game.Events.Season;

/// What the player does during an event.
public interface ISeasonEventContent
{
    void Open();
    void EventEnd();
    bool IsAvailable();
    bool IsFirstParticipation();
    void StartContents();

    /// There's something for him to do now.
    bool CanNext();
    string GetContentName();
    string GetContentDescription();
    void Initialize();
}

/// The event of the time of year. It dresses the moor, has a content of its own, and sells its bundles.
public sealed class NewSeasonEventManager : Singleton<NewSeasonEventManager>
{
    ISeasonEventContent? processingEvent;
    SeasonEventData[] seasonEventMetaDatas = [];
    SeasonEventData? currentSeasonEventData;

    /// The year in which it began: whatever is stored of it bears that one, whenever it's stored.
    int year;

    public SeasonEventThemeController Theme { get; } = new();
    public SeasonEventIAPController Store { get; } = new();

    /// Nothing while the moor wears its own colours.
    public MoorLook? Look { get; private set; }

    // ---- The calendar ----

    public static DateTime TodayDate => DatePrefsUtils.GetStandardTime();

    public Task InitAsync()
    {
        seasonEventMetaDatas = SeasonEventScriptable.Load();
        Begin();
        return Task.CompletedTask;
    }

    /// Whenever the player comes to the lobby, and at midnight if he rests there.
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

    /// The first in the calendar's order.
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

    /// What is stored of the event begins so.
    public string SeasonInfo => currentSeasonEventData?.KeyIn(year) ?? "";

    public DateTime EventEndDate => currentSeasonEventData?.EndDate(year) ?? default;

    public TimeSpan RemainTime => EventEndDate is var end && end == default ? default : Midnight.Until(end);

    /// Before a screen that has outlasted it.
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

using Glintmoor.Engine;
using Glintmoor.Game.Monetization.Ads;

namespace Glintmoor.Game.Events.Daily.Challenge;

/// <summary>Each level costs a try. Tries come back with time, and for videos.</summary>
partial class ChallengeManager
{
    public const int DailyCap = 3;
    const string AdCountKey = "CHALLENGE_AD_COUNT", AdCapKey = "CHALLENGE_AD_CAP", TimerStartKey = "CHALLENGE_TIMER_START_TIME";

    int dailyAdCount;

    string tryPrefsKey => EventName + "_CHALLENGE_TRYCOUNT";
    public int LeftTryCount { get; set; }

    /// <summary>The countdown to the next try. Null if no screen shows one.</summary>
    public CustomDDayViewerUi? TryTimer { get; set; }

    public static bool IsOutOfTry => own.LeftTryCount == 0;
    public static bool IsAvailableRewardVideoAds => Reachability.Current.IsReachable && AdManager.Instance.IsPossibleToShowVideo();
    public static bool IsUsableADChance => IsOutOfTry && own.dailyAdCount < DailyCap && IsAvailableRewardVideoAds;

    /// <summary>Uses up a try, and returns the index of the level to play. Returns -1 if no try is left.</summary>
    public int OnPlayProcess(int challengeLevelLength, int weeknum)
    {
        if (LeftTryCount == 0) return -1;
        if (LeftTryCount == DS.MaxTryCount) StartInterval();
        LeftTryCount--;
        UpdatePrefs();
        return ChangeLevelWithInt(challengeLevelLength, weeknum);
    }

    void StartInterval()
    {
        Preferences.SetString(TimerStartKey, Text(Now));
        ShowNext(Now.AddHours(DS.TryRecoverHour));
    }

    void ShowNext(DateTime due)
    {
        if (TryTimer is not { } timer) return;
        timer.DueDate = due;
        timer.Refresh();
    }

    // Adds the tries that came back while the game was closed. A clock that was set back takes none away.
    void RecoverTries()
    {
        if (!Preferences.HasKey(TimerStartKey))
        {
            if (LeftTryCount < DS.MaxTryCount) StartInterval();
            return;
        }
        var start = Time(Preferences.GetString(TimerStartKey)) ?? Now;
        var regained = Math.Min(Math.Abs((int)(Now - start).TotalHours / DS.TryRecoverHour), DS.MaxTryCount - LeftTryCount);
        LeftTryCount = Math.Clamp(LeftTryCount + regained, 0, DS.MaxTryCount);
        var isFull = LeftTryCount == DS.MaxTryCount;
        if (!isFull) Preferences.SetString(TimerStartKey, Text(Now));
        ShowNext(isFull ? start : start.AddHours(DS.TryRecoverHour * (regained + 1)));
        UpdatePrefs();
        RefreshUI(false);
    }

    /// <summary>Called every second while the challenge's page is open. Adds a try when `TryTimer` has run out.</summary>
    public void UpdateTimer()
    {
        if (TryTimer is not { LeftSeconds: <= 0 } || LeftTryCount >= DS.MaxTryCount) return;
        AddMoreTry(1);
        ShowNext(Now.AddHours(DS.TryRecoverHour));
    }

    public void AddMoreTry(int count)
    {
        LeftTryCount += count;
        UpdatePrefs();
        RefreshUI(false);
    }

    /// <summary>Adds a try for a watched video. With `hasDailyCap`, a day must pass after `DailyCap` videos before more are offered.</summary>
    public void AddOneMoreTryWithAdvertisement(bool hasDailyCap)
    {
        // Comes first, as it sets `dailyAdCount` back if the last cap is over.
        AddMoreTry(1);
        Preferences.SetInt(AdCountKey, ++dailyAdCount);
        if (dailyAdCount >= DailyCap && hasDailyCap) Preferences.SetString(AdCapKey, Text(Now));
        RefreshUI(false);
    }

    public void RefreshUI(bool shouldSetTime)
    {
        if (dailyAdCount >= DailyCap && Time(Preferences.GetString(AdCapKey)) is { } reached && (Now - reached).TotalDays >= 1)
            Preferences.SetInt(AdCountKey, dailyAdCount = 0);
        OnUpdateUI?.Invoke();
        if (shouldSetTime) StartInterval();
    }
}

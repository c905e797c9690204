// No event has a puzzle of this kind, so players never see it. The one in tests/tour/puzzle shows how it's played.
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Events.Season.Puzzle;

/// <summary>Each level costs a try. One comes back every few hours, all of them for coins, one for a video.</summary>
partial class JigsawPuzzleEventHandler
{
    const string VideoZone = "DailyDoubleRewardAds";

    // The trusted time, in the player's own time zone.
    static DateTime Now => DatePrefsUtils.GetStandardTime();

    public int CurrentTryCount
    {
        get => Number("_CurrentTryCount", MaxTryCount);
        private set => Keep("_CurrentTryCount", Math.Clamp(value, 0, MaxTryCount));
    }
    public int CurrentTryCost { get => Number("_CurrentTryCost", BaseTryCost); private set => Keep("_CurrentTryCost", value); }
    int CurrentAdvertisementTryCount
    {
        get => Number("_CurrentAdvertisementTryCount", 0);
        set => Keep("_CurrentAdvertisementTryCount", value);
    }
    int TotalPlayCount { get => Number("_TotalPlayCount", 1); set => Keep("_TotalPlayCount", value); }
    int TotalCoinTryCount { get => Number("_TotalCoinTryCount", 0); set => Keep("_TotalCoinTryCount", value); }
    int TotalAdvertisementTryCount { get => Number("_TotalAdvertisementTryCount", 0); set => Keep("_TotalAdvertisementTryCount", value); }

    public bool IsRecovering => CurrentTryCount != MaxTryCount;
    public bool IsOutOfTry => CurrentTryCount == 0;
    public bool CanAdvertisementTryMore => CurrentAdvertisementTryCount < MaxAdvertisementTryCount;

    // ---- With time ----

    // When the wait for the next try began.
    DateTime RecoverStartingTime
    {
        get
        {
            var key = ThemeName + "_RecoverStartingTime";
            if (!Preferences.HasKey(key)) return Now;
            if (long.TryParse(Preferences.GetString(key), NumberStyles.None, CultureInfo.InvariantCulture, out var ms))
                return DateTime.UnixEpoch.AddMilliseconds(ms);
            return RecoverStartingTime = Now;
        }
        set => Preferences.SetString(ThemeName + "_RecoverStartingTime", value.ToTimestamp().ToString(CultureInfo.InvariantCulture));
    }

    public DateTime RecoverCompleteTime => RecoverStartingTime.AddHours(RefreshHourPerTry);

    public void UpdateTryTimer() => Preferences.Together(() =>
    {
        while (CurrentTryCount < MaxTryCount && RecoverCompleteTime < Now) AddTryCount();
    });

    public void AddTryCount() => Preferences.Together(() =>
    {
        RecoverStartingTime = RecoverCompleteTime;
        CurrentTryCount++;
    });

    /// <summary>Called when a level begins.</summary>
    public void DecreaseTryCount() => Preferences.Together(() =>
    {
        if (CurrentTryCount == MaxTryCount) RecoverStartingTime = Now;
        CurrentTryCount--;
        TotalPlayCount++;
    });

    // ---- For coins and videos ----

    DateTime Time(string key) => DateTime.TryParseExact(
        Preferences.GetString(ThemeName + key), "o", CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var time)
        ? time
        : Now;
    void Mark(string key) => Preferences.SetString(ThemeName + key, Now.ToString("o", CultureInfo.InvariantCulture));

    public void ResetTryCount(TryMoreType type) => Preferences.Together(() =>
    {
        if (type == TryMoreType.VideoAds)
        {
            CurrentAdvertisementTryCount++;
            TotalAdvertisementTryCount++;
            Mark("_AdvertiseTryResetTime");
            CurrentTryCount++;
            return;
        }
        CurrentTryCost += IncreaseTryCost;
        Mark("_TryResetTime");
        CurrentTryCount = MaxTryCount;
        TotalCoinTryCount += MaxTryCount;
    });

    /// <summary>On a new day, sets the price of tries back, and offers videos again.</summary>
    public void UpdateTryCount() => Preferences.Together(() =>
    {
        if (Now > Time("_AdvertiseTryResetTime").Date.AddDays(1)) CurrentAdvertisementTryCount = 0;
        if (Now > Time("_TryResetTime").Date.AddDays(1)) CurrentTryCost = BaseTryCost;
    });

    /// <summary>Gets more tries for coins or for a video. Coins and tries change in one write.</summary>
    public async Task OnResetTryMoreAsync(TryMoreType type)
    {
        if (type == TryMoreType.VideoAds) await WatchForTry();
        else if (!PayForTries()) await StoreRePopup.Ask();
        MasterOverlay.Coin?.UpdateCoin();
    }

    bool PayForTries()
    {
        var place = $"season_{Now.Year}{ThemeName}_eventpopup";
        return Trade.Make(place, pay: (Goods.Coin, CurrentTryCost), with: () => ResetTryCount(TryMoreType.Coin));
    }

    async Task WatchForTry()
    {
        if (!CanAdvertisementTryMore || !RewardVideoAds.IsAvailableRewardVideoAds()) return;
        AnalyticsHelper.LogEvent("RewardAD", "PuzzleBonusTry", "Impression");
        if (!await RewardVideo.Watch(VideoZone, "JigsawPuzzleEvent")) return;
        AnalyticsHelper.LogEvent("RewardAD", "PuzzleBonusTry", "Complete");
        ResetTryCount(TryMoreType.VideoAds);
    }
}

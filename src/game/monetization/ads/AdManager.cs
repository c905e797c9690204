/*
 * Gates, shows and closes rewarded videos and interstitials. Initialize reads the configuration,
 * creates the units and starts the service; interstitials then wait for Run, while videos need
 * only a loaded unit. Both kinds take the same path: the check, OnPrevShow, the screen lock, the
 * unit's Show and at last Close, which unlocks the screen and tells the caller. Close stamps
 * lastDisplayTime for both kinds, so a video also postpones the next interstitial. Revenue reports
 * go separately into the statistics and the player's running totals.
 */
using System.Globalization;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Data;
using Pf = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Monetization.Ads;

/// <summary>Decides whether an advertisement may show now, shows it, and tells how it ended.</summary>
[SendInterface(typeof(IModuleContext))]
public sealed class AdManager : Singleton<AdManager>, IModuleContext
{
    public enum AdType { NONE, INTERSTITIAL, BANNER, VIDEO }

    [Flags]
    public enum AdManagerMode { Banner = 1, Interstitial = 16, Video = 256 }

    const double CancelCountsAfter = 30;
    const float InterstitialDelay = 1;

    Promotion.Configuration? config;
    Video? video;
    Interstitial? interstitial;
    bool useInterstitial, skipInterstitial;
    /// <summary>
    /// Starting far in the past lets the first interstitial through: with the clock at 5 the
    /// difference is 1005, well over an interval of 60.
    /// </summary>
    double lastDisplayTime = -1000, timeOfEndSkip;

    static double now => World.Current.Clock.RealTime;

    /// <summary>
    /// A refused request raises none of these. OnClosed comes after the caller's own callback.
    /// </summary>
    public event Action<AdType>? OnPrevShow, OnShown, OnClosed;

    /// <summary>Whether interstitials may show. Videos don't depend on it.</summary>
    public bool Running { get; private set; }
    /// <summary>
    /// Stays true after the video has closed. OnReturn reads it to spare the player one
    /// interstitial and then clears it, as ShowInterstitial does.
    /// </summary>
    public bool VideoAdShown { get; private set; }

    public void Initialize()
    {
        config = Promotion.Configuration.GetConfig();
        Debugger.Assert(config != null, "AdManager.Initialize configuration is null");
        if (config == null) return;
        var ads = OutsideServices.Current.Ads;
        // Moved to the main thread because CountRevenue reads, adds to and writes back shared
        // totals.
        ads.RevenuePaid += (unit, dollars, network) => TaskManager.ExecuteOnMainThread(() => CountRevenue(unit, dollars, network));
        Pf.OnChangeConsentAgree += (_, isAgreed) => ads.SetConsent(isAgreed);
        Pf.OnEnterFromApplicationPause += OnReturn;
        foreach (var unit in config.order)
        {
            // A unit without a real key is switched off: its field stays null, and the checks
            // below then answer false.
            if (string.IsNullOrEmpty(unit.primaryKey) || unit.primaryKey.Equals("none", StringComparison.OrdinalIgnoreCase)) continue;
            // Units subscribe to the service's steps in their constructor, so they are made before
            // the service starts.
            if (unit.adType == AdType.VIDEO) video = new();
            else if (unit.adType == AdType.INTERSTITIAL) interstitial = new();
            else Debugger.Assert(false, $"AdManager.CreateAdsInstance {unit.adType} is not supported");
        }
        // Loading waits for the start to finish. Only the video loads here; the interstitial loads
        // in Run.
        Flow.Run(async () =>
        {
            await ads.Start(config.mediationKey);
            video?.Load();
        });
    }

    public void Run(AdManagerMode mode)
    {
        // A second call while running changes nothing, so a new mode needs Stop first.
        if (Profile.IsBigMouth || Running) return;
        Running = true;
        // Only the Interstitial bit is read. Without it Running is true, yet no interstitial
        // passes the check.
        useInterstitial = mode.HasFlag(AdManagerMode.Interstitial);
        if (useInterstitial) interstitial?.Load();
    }

    public void Stop() => Running = false;

    // ---- Rewarded videos ----

    public bool IsPossibleToShowVideo() => video is { IsLoaded: true };

    /// <summary>Shows a rewarded video. `zone` names the screen that offers it.</summary>
    public Task<Video.Result> ShowVideo(string zone)
    {
        var answer = new TaskCompletionSource<Video.Result>();
        // SetResult would throw if called twice; the video clears its callback before calling it,
        // so one show gives one answer.
        ShowVideo(zone, answer.SetResult);
        return Wait.For(answer.Task);
    }

    public void ShowVideo(string zone, Action<Video.Result> onClose)
    {
        if (!IsPossibleToShowVideo())
        {
            CallbackNextFrame(onClose, Video.Result.NOT_POSSIBLE_TO_SHOW);
            return;
        }
        OnPrevShow?.Invoke(AdType.VIDEO);
        VideoAdShown = true;
        ScreenLock.Lock(PlatformContext.appDisplayName);
        var clock = World.Current.Clock;
        var began = clock.Time;
        video!.Show(zone, () => OnShown?.Invoke(AdType.VIDEO), result =>
        {
            // Half a minute is enough for the reward, whatever the service says. The clock stands still while the window is minimised.
            if (result == Video.Result.USER_CANCELED && clock.Time - began >= CancelCountsAfter)
            {
                AnalyticsHelper.LogEvent("UserCanceledRewardAds", "USER_CANCELED", "VIDEO", zone);
                result = Video.Result.COMPLETE_SHOW;
            }
            if (result == Video.Result.COMPLETE_SHOW) ActionEventManager.AddValue(Constants.AEO_Events.VIDEO, 1);
            Close(AdType.VIDEO, onClose, result);
        });
    }

    // ---- Interstitials ----

    /// <summary>Whether the store sells an end of interstitials: only if there are any, and not to players who have ended them by a purchase.</summary>
    public static bool IsAdsFreeForSale => OutsideServices.Current.Ads.Has(AdUnit.Interstitial) && !DataManager.IsRich;

    /// <summary>Asking uses up <see cref="SkipInterstitialOnce"/>.</summary>
    public bool IsPossibleToShowInterstitial(string zone, bool isEnter)
    {
        // Answering here before the skip is read keeps a pending SkipInterstitialOnce for the time
        // after Run.
        if (!Running) return false;
        if (skipInterstitial)
        {
            skipInterstitial = false;
            return false;
        }
        if (!useInterstitial || now < timeOfEndSkip || interstitial is not { IsLoaded: true }) return false;
        // An unknown zone gives no interstitial. The interval runs from the last close and must be
        // exceeded: closed at 100 with an interval of 60, the answer is still no at 160.
        return config?.GetZoneByCondition(zone, isEnter) is { } found && now - lastDisplayTime > found.Interval;
    }

    public void ShowInterstitial(string zone, bool isEnter, Action<Interstitial.Result>? onClose)
    {
        if (!IsPossibleToShowInterstitial(zone, isEnter))
        {
            CallbackNextFrame(onClose, Interstitial.Result.NOT_POSSIBLE_TO_SHOW);
            return;
        }
        OnPrevShow?.Invoke(AdType.INTERSTITIAL);
        VideoAdShown = false;
        ScreenLock.Lock(PlatformContext.appDisplayName);
        // The lock is already held during this delay, and Close is what releases it.
        TaskManager.DoSecondsAfter(() => interstitial!.Show(zone, () => OnShown?.Invoke(AdType.INTERSTITIAL), result =>
        {
            if (result is Interstitial.Result.CLICKED or Interstitial.Result.CLOSED)
                ActionEventManager.AddValue(Constants.AEO_Events.INTERSTITIAL, 1);
            Close(AdType.INTERSTITIAL, onClose, result);
        }), InterstitialDelay);
    }

    /// <summary>Shows an interstitial and completes when it has closed, or at once if none is due. Players who have bought anything see none.</summary>
    public async Task PassInterstitial(string zone)
    {
        // ShowInterstitial checks again. A pending skip is used up by this first check, which also
        // ends the method, so the second can't slip past it. The zone must be configured as OUT,
        // since isEnter is false.
        if (DataManager.IsRich || !IsPossibleToShowInterstitial(zone, false)) return;
        var closed = new TaskCompletionSource();
        ShowInterstitial(zone, false, _ => closed.TrySetResult());
        await closed.Task;
    }

    /// <summary>
    /// A later call replaces the end even if that is sooner: 60 seconds followed at once by 10
    /// leaves 10.
    /// </summary>
    public void SkipInterstitial(float seconds) => timeOfEndSkip = now + seconds;
    public void SkipInterstitialOnce() => skipInterstitial = true;

    // Shows an interstitial to players who return to the game, but not if they come back from a video.
    void OnReturn()
    {
        // The usual checks still apply, so this needs a "resume" zone configured as IN.
        if (!VideoAdShown) TaskManager.DoNextFrame(() => ShowInterstitial("resume", true, null));
        VideoAdShown = false;
    }

    // ---- Both ----

    void Close<T>(AdType type, Action<T>? onClose, T result)
    {
        // Unlocking first leaves the callback free to lock the screen again. The time is stamped
        // after a failed show too. If the callback throws, OnClosed is still raised before the
        // exception goes on.
        ScreenLock.Unlock();
        lastDisplayTime = now;
        try { onClose?.Invoke(result); }
        finally { OnClosed?.Invoke(type); }
    }

    /// <summary>
    /// The delay means a refused caller gets its answer after its own call has returned, not in the
    /// middle of it.
    /// </summary>
    public static void CallbackNextFrame<T>(Action<T>? callback, T value)
    {
        if (callback != null) TaskManager.DoNextFrame(() => callback(value));
    }

    // Sums above a dollar are mistakes of the service.
    static void CountRevenue(AdUnit unit, double dollars, string network)
    {
        if (dollars is < 0 or >= 1) return;
        // The totals grow by whole thousandths: 0.0126 becomes 0.013, and 0.0004 adds nothing. The
        // event above all this is sent with the unrounded sum.
        var rounded = MathF.Round((float)(dollars * 1000), MidpointRounding.ToEven) * .001f;
        var name = unit.ToString().ToLowerInvariant();
        AnalyticsHelper.LogEvent(Constants.AFInAppEvents.IMPRESSION, ANALYTICS_TYPE.APPSFLYER, new Dictionary<string, string?>
        {
            [Constants.AFInAppEvents.STATUS] = "ilrd",
            ["ad_unit_name"] = name,
            ["ad_unit_format"] = name,
            ["ad_unit_network_name"] = network,
            ["imp_level_revenue"] = dollars.ToString(CultureInfo.InvariantCulture),
            [Constants.AFInAppEvents.REVENUE] = "0",
            [Constants.AFInAppEvents.CURRENCY] = "USD",
        });
        // The addition is stored and its result sent, so the property carries the running total
        // and not this one payment.
        AnalyticsHelper.SetUserProperty("iaa_revenue", Text(Pf.IAARevenue += rounded));
        AnalyticsHelper.SetUserProperty("ltv", Text(Pf.LTV += rounded));
        if (unit != AdUnit.Video) return;
        AnalyticsHelper.SetUserProperty("iaa_reward_imp", Text(++Pf.IAARewardImp));
        AnalyticsHelper.SetUserProperty("iaa_reward_revenue", Text(Pf.IAARewardRevenue += rounded));
    }

    static string Text(float number) => number.ToString(CultureInfo.InvariantCulture);
}

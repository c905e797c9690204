/*
 * Takes one kind of advertisement through loading, showing and closing, driven by the service's
 * steps. A unit picks out the steps of its own kind and handles them on the main thread in Take.
 * When an advertisement ends or fails to display, Leave restores the sound, requests the next one
 * and lets the subclass choose the result. Video may wait a moment for a late reward, whereas
 * Interstitial answers at once. Both clear their callback before calling it, so a show answers at
 * most once.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Pf = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Monetization.Ads;

/// <summary>One kind of advertisement: kept loaded, shown on demand, and always closed with a result.</summary>
public abstract class Unit
{
    readonly IAdService ads = OutsideServices.Current.Ads;
    readonly AdUnit kind;
    readonly string name;
    Action? shown;
    bool isLoaded, wasPaused;

    protected Unit(AdUnit kind, string name)
    {
        (this.kind, this.name) = (kind, name);
        ads.Stepped += (unit, step) =>
        {
            if (unit == kind) TaskManager.ExecuteOnMainThread(() => Take(step));
        };
    }

    protected static double Now => World.Current.Clock.RealTime;

    /// <summary>The advertisement's network, as the statistics name it. The service doesn't tell which one it is.</summary>
    protected const string Network = "unknown";
    protected string Zone { get; private set; } = "";
    protected bool IsClicked { get; private set; }
    protected double ShownAt { get; private set; }

    /// <summary>
    /// Two conditions: isLoaded falls as soon as a show begins, and the service is asked afresh
    /// each time.
    /// </summary>
    public bool IsLoaded => isLoaded && ads.IsReady(kind);

    public void Load()
    {
        if (!isLoaded) ads.Load(kind);
    }

    /// <summary>
    /// Doesn't check IsLoaded, so callers must. Clearing isLoaded here is what lets the Load in
    /// Leave go through.
    /// </summary>
    protected void Show(string zone, Action shown)
    {
        (Zone, this.shown, IsClicked, isLoaded) = (zone, shown, false, false);
        Log("chance");
        (wasPaused, ShownAt) = (SoundOutput.Current.IsPaused, Now);
        // The earlier state was noted just above, so sound that was already paused stays paused
        // after the advertisement.
        SoundOutput.Current.IsPaused = true;
        ads.Show(kind);
    }

    protected void Log(string outcome) => AnalyticsHelper.LogEvent(Constants.AFInAppEvents.IMPRESSION, outcome, Zone, Network, name);

    void Take(AdStep step)
    {
        switch (step)
        {
            case AdStep.Loaded:
                isLoaded = true;
                OnLoaded();
                break;
            case AdStep.LoadFailed:
                isLoaded = false;
                TaskManager.DoSecondsAfter(Load, RetrySeconds());
                break;
            case AdStep.Displayed:
                // ShownAt is the moment of the request, not of the appearance, so the difference
                // is the wait. Video's watched time includes this wait as well.
                AnalyticsHelper.LogEvent(Constants.AFInAppEvents.IMPRESSION, "delay", Zone, Network, name, Now - ShownAt);
                Pf.SetRecoverPoint("rewardvideoads");
                shown?.Invoke();
                break;
            case AdStep.DisplayFailed: Leave(false); break;
            case AdStep.Clicked: IsClicked = true; break;
            case AdStep.Rewarded: OnRewarded(); break;
            case AdStep.Hidden: Leave(true); break;
        }
    }

    void Leave(bool wasSeen)
    {
        SoundOutput.Current.IsPaused = wasPaused;
        // The next load is requested before the caller hears of the end. Zone, IsClicked and
        // ShownAt keep their values until the next Show, so OnClosed can still read them.
        Load();
        OnClosed(wasSeen);
    }

    protected virtual void OnLoaded() { }
    protected virtual void OnRewarded() { }
    protected abstract float RetrySeconds();
    protected abstract void OnClosed(bool wasSeen);
}

/// <summary>A video that earns the player something if they watch it to its end.</summary>
public sealed class Video() : Unit(AdUnit.Video, "VIDEO")
{
    public enum Result { COMPLETE_SHOW, USER_CANCELED, SHOW_FAILED, NOT_POSSIBLE_TO_SHOW, LOAD_TIMEOUT }

    const double EarlyClose = 10, RewardDelay = 1;
    Action<Result>? closed;
    bool isRewarded;

    public void Show(string zone, Action shown, Action<Result> closed)
    {
        (this.closed, isRewarded) = (closed, false);
        // The callback and the cleared reward must be in place before this starts the
        // advertisement, or its steps could meet those of the last show.
        Show(zone, shown);
    }

    protected override float RetrySeconds() => 30;
    protected override void OnRewarded() => isRewarded = true;

    protected override void OnClosed(bool wasSeen) => Flow.Run(async () =>
    {
        // Watched time is taken before any waiting, so the extra second isn't counted. Closed
        // after 12 seconds without a reward, the video waits up to one second for it; closed after
        // 6, it answers at once.
        var (end, watched) = (Now + RewardDelay, Now - ShownAt);
        // The reward may be told a moment after the end.
        if (wasSeen && watched >= EarlyClose) await Wait.Until(() => isRewarded || Now >= end);
        Log(isRewarded ? "success" : "fail");
        if (wasSeen && !isRewarded && watched < EarlyClose) AnalyticsHelper.LogEvent("earlyclose", Zone, Network, (int)watched);
        // Cleared before the call, so that a callback which starts another video doesn't have its
        // new callback wiped.
        var answer = closed;
        closed = null;
        // A reward outweighs everything else, then it matters whether the video was seen.
        answer?.Invoke(isRewarded ? Result.COMPLETE_SHOW : wasSeen ? Result.USER_CANCELED : Result.SHOW_FAILED);
    });
}

/// <summary>An advertisement between two screens.</summary>
public sealed class Interstitial() : Unit(AdUnit.Interstitial, "INTERSTITIAL")
{
    public enum Result { CLICKED, CLOSED, SHOW_FAILED, NOT_POSSIBLE_TO_SHOW, NOT_LOADED }

    const int LongestRetry = 6;
    Action<Result>? closed;
    int retryAttempt;

    public void Show(string zone, Action shown, Action<Result> closed)
    {
        this.closed = closed;
        Show(zone, shown);
    }

    protected override void OnLoaded() => retryAttempt = 0;
    /// <summary>
    /// Waits double with each failure in a row: 2, 4, 8, 16, 32, then 64 seconds from the sixth on.
    /// A successful load starts over at 2.
    /// </summary>
    protected override float RetrySeconds() => MathF.Pow(2, Math.Min(LongestRetry, ++retryAttempt));

    protected override void OnClosed(bool wasSeen)
    {
        // For the statistics only a click is a success; an interstitial that was merely seen logs
        // "fail" but still returns CLOSED.
        Log(IsClicked ? "success" : "fail");
        var answer = closed;
        closed = null;
        answer?.Invoke(IsClicked ? Result.CLICKED : wasSeen ? Result.CLOSED : Result.SHOW_FAILED);
    }
}

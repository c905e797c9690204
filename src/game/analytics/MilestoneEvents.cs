/*
 * Events that count over the whole life of the installation and differ mainly in the key and
 * milestones they pass to LifetimeEvent. The plain counters only supply such settings. PriceEvent
 * and PlayTimeEvent also work out their value, from a sum of money or from the time played, keep
 * the running total in the preferences and pass the result to SetValue.
 */
using Glintmoor.Engine;
using static Glintmoor.Game.Analytics.Constants;

namespace Glintmoor.Game.Analytics;

/// <summary>An event whose count goes on for as long as the game is installed.</summary>
public abstract class LifetimeEvent(
    string key, IReadOnlyList<int> milestones, CallResponsibility responsibility,
    bool fit = false, string? description = null) : ActionEventBase
{
    /// <summary>
    /// `tens` is computed from `toTen`, so `toTen` must stay first: static fields are initialized
    /// in the order they are written. They hold 1 to 10 and 10 to 100.
    /// </summary>
    protected static readonly int[] toTen = [.. Enumerable.Range(1, 10)], tens = [.. toTen.Select(n => n * 10)];

    public override ActionEventType Type => ActionEventType.LT;
    public override string Key => key;
    public override CallResponsibility Responsibility => responsibility;
    public override string? Description => description;
    public override IReadOnlyList<int> AllowedPostfixes => milestones;
    public override bool UseSendWithOnChangeValue => true;
    public override bool UseInterpolation => true;
    public override bool UseFitToAllowedPostfix => fit;
    public override bool UsePostfix => true;
}

[SendInterface(typeof(ActionEventBase))]
public sealed class ClearLevelEvent()
    : LifetimeEvent(AEO_Events.CLEAR_LEVEL, tens, CallResponsibility.STUDIO, description: "- AEO_Events.CLEAR_LEVEL: Level clear count");
[SendInterface(typeof(ActionEventBase))]
public sealed class ContinueEvent()
    : LifetimeEvent(AEO_Events.CONTINUE, toTen, CallResponsibility.STUDIO, description: "- AEO_Events.CONTINUE : total continue count");
[SendInterface(typeof(ActionEventBase))]
public sealed class InterstitialEvent() : LifetimeEvent(AEO_Events.INTERSTITIAL, toTen, CallResponsibility.PLATFORM);
[SendInterface(typeof(ActionEventBase))]
public sealed class SessionEvent() : LifetimeEvent(AEO_Events.SESSION, toTen, CallResponsibility.PLATFORM);
[SendInterface(typeof(ActionEventBase))]
public sealed class VideoEvent() : LifetimeEvent(AEO_Events.VIDEO, toTen, CallResponsibility.PLATFORM);

/// <summary>Adds up money and counts it in hundredths.</summary>
public abstract class PriceEvent(string key, int milestone) : LifetimeEvent(key, [milestone], CallResponsibility.PLATFORM, fit: true)
{
    /// <summary>
    /// Saved under a name built from Key, so the sum survives restarts; a changed key would begin
    /// again from nothing.
    /// </summary>
    public float TotalPrice { get => Preferences.GetFloat(Key + "_TotalPrice"); set => Preferences.SetFloat(Key + "_TotalPrice", value); }

    public virtual void AddPrice(float price)
    {
        TotalPrice += price;
        // Converts the sum rather than each price, so small amounts aren't lost: three prices of
        // 0.004 make 0.012 and give 1, while each alone would be cut to 0.
        SetValue((int)(TotalPrice * 100));
    }
}

/// <summary>
/// The milestone is in hundredths like the value, so 99 means a total of 0.99.
/// </summary>
[SendInterface(typeof(ActionEventBase))]
public sealed class PurchaseEvent() : PriceEvent(AEO_Events.PURCHASE, 99);

/// <summary>Adds up the worth of coins, which always have a price.</summary>
public abstract class CoinPriceEvent(string key, int milestone) : PriceEvent(key, milestone)
{
    public override void AddPrice(float price)
    {
        // A price of 0 fails this check as well. PriceEvent itself accepts any amount.
        Debugger.Assert(price > 0, "must price > 0f, check coin's unit price");
        base.AddPrice(price);
    }
}

[SendInterface(typeof(ActionEventBase))]
public sealed class GainCoinPriceEvent() : CoinPriceEvent(AEO_Events.GAIN_COIN_PRICE, 500);
[SendInterface(typeof(ActionEventBase))]
public sealed class UseCoinPriceEvent() : CoinPriceEvent(AEO_Events.USE_COIN_PRICE, 250);

/// <summary>Counts the minutes for which the game was open, in steps of ten.</summary>
[SendInterface(typeof(ActionEventBase))]
public sealed class PlayTimeEvent() : LifetimeEvent(AEO_Events.PLAY_TIME, tens, CallResponsibility.PLATFORM), IApplicationEventListener
{
    /// <summary>
    /// In seconds, so one step is ten minutes.
    /// </summary>
    const double Step = 600;
    /// <summary>
    /// The clock reading from which time isn't yet part of AccumulatedPlayTime. Start and OnPause
    /// move it.
    /// </summary>
    double since;
    static double now => World.Current.Clock.RealTime;

    public float AccumulatedPlayTime
    {
        // The spelling of this name is part of the saved data: correcting it would lose the time
        // that players already have.
        get => Preferences.GetFloat(Key + "_Accumultated");
        set => Preferences.SetFloat(Key + "_Accumultated", value);
    }
    public int callbackOrder => 0;

    public override void Start()
    {
        ApplicationEventHelper.AddListener(this);
        // Must be set before Update starts, which reads Played at once.
        since = now;
        Flow.Run(Update);
    }

    /// <summary>
    /// Runs without end and sleeps until just after the next step: at 1450 seconds played, it waits
    /// 600 - 250 + 0.1 = 350.1 seconds.
    /// </summary>
    async Task Update()
    {
        while (true)
        {
            UpdateValue();
            // The value only changes with the next step.
            await Wait.Seconds(Step - Played % Step + .1);
        }
    }

    double Played => AccumulatedPlayTime + now - since;
    /// <summary>
    /// Counts full steps only, as multiples of ten that match `tens`: 1450 seconds hold two steps
    /// and give 20.
    /// </summary>
    void UpdateValue() => SetValue(10 * (int)(Played / Step));

    public void OnFocus(bool focused) { }
    public void OnQuit() { }

    public void OnPause(bool paused)
    {
        // Saves the stretch that ends with the pause. Moving `since` each time keeps Played from
        // counting that stretch twice, and on return leaves out the pause itself.
        if (paused) AccumulatedPlayTime += (float)(now - since);
        since = now;
    }
}

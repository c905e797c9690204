/*
 * Events about the player's first day, of two kinds. Those based on ActionEventCV30Base subscribe
 * to a related event in Start and set their value to 1 when it reaches BoundaryForSend.
 * FirstDayPlayTimeEvent follows no other event: its own loop reads PlayedSeconds, converts the
 * time with GetPlayConversionValue and sets each number in turn.
 */
using Glintmoor.Engine;
using static Glintmoor.Game.Analytics.Constants;

namespace Glintmoor.Game.Analytics;

/// <summary>Logged once when another event passes a bound within the first day. The bound can be set from outside.</summary>
public abstract class ActionEventCV30Base(string key, string related) : ActionEventBase
{
    /// <summary>
    /// Null until Start finds the related event, and for good if the time is already over or no
    /// event has that key.
    /// </summary>
    ActionEventBase? _relatedEvent;

    public override ActionEventType Type => ActionEventType.INST;
    public override string Key => key;
    public override IReadOnlyList<int> AllowedPostfixes => [];
    public override bool UseInterpolation => false;
    public override bool UseFitToAllowedPostfix => false;
    public override bool UsePostfix => false;
    public override bool UseSendWithOnChangeValue => false;
    public virtual string RelatedEventKey => related;

    public int BoundaryForSend
    {
        get
        {
            // The configured bound wins. Without one, the related event's first postfix serves, or
            // 0 if there is no related event.
            if (Config != null) return Config.cv30BoundaryValue;
            Debugger.Verbose("ActionEventCV30Base::BoundaryForSend _ config is null");
            return _relatedEvent?.FirstPostfixValue ?? 0;
        }
    }

    public override void Start()
    {
        if (IsTimeout) return;
        _relatedEvent = ActionEventManager.GetActionEvent(RelatedEventKey);
        if (_relatedEvent != null) _relatedEvent.OnChangeValue += OnChangeRelatedEvent;
    }

    void OnChangeRelatedEvent(string key, int value)
    {
        // The time is tested again because the subscription outlasts it. The test is `>=` since a
        // value may jump past the bound; further changes just set the same 1 again.
        if (!IsTimeout && value >= BoundaryForSend) SetValue(1);
    }
}

[SendInterface(typeof(ActionEventBase))]
public sealed class ClearLevelCV30Event() : ActionEventCV30Base(AEO_CV30_Events.CLEAR_LEVEL, AEO_Events.CLEAR_LEVEL);
[SendInterface(typeof(ActionEventBase))]
public sealed class ContinueCV30Event() : ActionEventCV30Base(AEO_CV30_Events.CONTINUE, AEO_Events.CONTINUE);
[SendInterface(typeof(ActionEventBase))]
public sealed class GainCoinPriceCV30Event() : ActionEventCV30Base(AEO_CV30_Events.GAIN_COIN_PRICE, AEO_Events.GAIN_COIN_PRICE);
[SendInterface(typeof(ActionEventBase))]
public sealed class InterstitialCV30Event() : ActionEventCV30Base(AEO_CV30_Events.INTERSTITIAL, AEO_Events.INTERSTITIAL);
[SendInterface(typeof(ActionEventBase))]
public sealed class PlayTimeCV30Event() : ActionEventCV30Base(AEO_CV30_Events.PLAY_TIME, AEO_Events.PLAY_TIME);
[SendInterface(typeof(ActionEventBase))]
public sealed class PurchaseCV30Event() : ActionEventCV30Base(AEO_CV30_Events.PURCHASE, AEO_Events.PURCHASE);
[SendInterface(typeof(ActionEventBase))]
public sealed class SessionCV30Event() : ActionEventCV30Base(AEO_CV30_Events.SESSION, AEO_Events.SESSION);
[SendInterface(typeof(ActionEventBase))]
public sealed class UseCoinPriceCV30Event() : ActionEventCV30Base(AEO_CV30_Events.USE_COIN_PRICE, AEO_Events.USE_COIN_PRICE);
[SendInterface(typeof(ActionEventBase))]
public sealed class VideoCV30Event() : ActionEventCV30Base(AEO_CV30_Events.VIDEO, AEO_Events.VIDEO);

/// <summary>Tells how long the player has played on the first day, as a number from 1 to 63 that grows ever more slowly.</summary>
[SendInterface(typeof(ActionEventBase))]
public sealed class FirstDayPlayTimeEvent : ActionEventBase
{
    const int Highest = 63;
    /// <summary>
    /// Covers 1 to 63 without gaps, so each number that CheckPlayTime sets is an allowed postfix.
    /// </summary>
    static readonly int[] allowedPostfixes = [.. Enumerable.Range(1, Highest)];
    PlayedSeconds? played;

    public override ActionEventType Type => ActionEventType.INST;
    public override string Key => AEO_Events.FIRSTDAY_PLAY_TIME;
    public override IReadOnlyList<int> AllowedPostfixes => allowedPostfixes;
    public override bool UseInterpolation => true;
    public override bool UseFitToAllowedPostfix => false;
    public override bool UsePostfix => true;
    public override bool UseSendWithOnChangeValue => false;

    public override void Start()
    {
        // Must come before the loop starts, because GetTotalSeconds reads `played` without a null
        // check.
        played = new PlayedSeconds();
        Flow.Run(UpdatePlayTime);
    }

    /// <summary>
    /// Sleeps until just after the next whole minute: at 130 seconds played, it waits 60 - 10 + 0.1
    /// = 50.1 seconds. The extra tenth keeps it from waking a moment too early. The loop ends when
    /// CheckPlayTime returns false.
    /// </summary>
    async Task UpdatePlayTime()
    {
        // The number only changes with whole minutes.
        while (CheckPlayTime()) await Wait.Seconds(60 - GetTotalSeconds() % 60 + .1);
    }

    bool CheckPlayTime()
    {
        // This limit is on the time since the installation, not on the time played.
        if (SinceInstallTime.TotalHours > 24)
        {
            Debugger.Verbose($"ConversionValue: {SinceInstallTime.TotalHours} : 24");
            return false;
        }
        if (Value >= Highest) return false;
        var value = Math.Min(GetPlayConversionValue(GetTotalSeconds()), Highest);
        // Sets the numbers in between too: from 5 to a new value of 8, it sets 6, 7 and 8. If the
        // number hasn't grown, nothing is set.
        for (var n = Value + 1; n <= value; n++)
        {
            Debugger.Verbose($"SendConversionValue: {n}, {value}, {GetTotalSeconds()}");
            SetValue(n);
        }
        return true;
    }

    float GetTotalSeconds() => played!.Total;

    /// <summary>
    /// Skan uses this too, so a change here alters both series. Neither caller relies on a cap
    /// here; both limit the result to 63 themselves.
    /// </summary>
    public static int GetPlayConversionValue(float totalSeconds)
    {
        // Drops the started minute: 119 seconds count as 1, and less than 60 as 0, for which the
        // callers' loops send nothing.
        var minutes = (int)(totalSeconds / 60);
        // Up to 10, the number is the minutes themselves. From 11 on, it's the logarithm to base
        // 1.1 less 14, which joins without a gap: 11 minutes give 25.16 - 14, so 11. After that,
        // 20 minutes give 17, 60 give 28 and 1440, a whole day, give 62.
        return minutes < 11 ? minutes : (int)MathF.Floor((float)Math.Log(minutes, 1.1f) - 14);
    }
}

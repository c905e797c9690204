/*
 * Gives the lobby three ways into the weekend challenge: a badge, a banner in the events tab and a
 * banner at the bottom. The badge and the bottom banner call `WeekendRun.Renew` before they read
 * the run's state, and both can lead to `MainFlowPage.OnClickChallengeButton`. The events tab goes
 * through `ChallengeNotiPopup`. Their countdowns use the weekend sale's times from
 * `PackSaleHelper`, not the challenge's data source.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;

namespace Glintmoor.Game.Events.Daily.Challenge;

/// <summary>The button at the lobby's edge that leads to the challenge. The first click of a weekend may show `ChallengeNotiPopup` instead.</summary>
public sealed class ChallengeBadge() : BadgeHandler("lamp-on", "Weekend")
{
    public override void UpdateActivation()
    {
        WeekendRun.Renew();
        // The pattern is also false when `DS` is still null, so the badge stays hidden before
        // `Init`.
        IsShown = ChallengeManager.Instance.DS is { IsInEvent: true };
        if (WeekendRun.IsComplete) Info = "Completed!";
        else CountDown(static () => PackSaleHelper.WeekendBundleSaleLeft);
    }

    protected override void OnClickBadge()
    {
        if (!PageManager.IsInFront) return;
        // `ChallengeNotiPopup` sets this key to 1 when it opens, so the next click goes straight
        // on.
        if (Preferences.GetInt(WeekendRun.NoticeKey) == 0) _ = ChallengeNotiPopup.Ask();
        else MainFlowPage.OnClickChallengeButton();
    }
}

/// <summary>The weekend challenge's banner in the events tab.</summary>
public sealed class WeekendEventBanner() : EventBanner(
    new("Weekend Challenge", "Five wins in a row open a treasure", "lamp-on", SummerChallegenDataSource.LastLevelBefore + 1)
    {
        Card = "bg_banner_blue",
    })
{
    public override bool CheckActivation() => PackSaleHelper.IsWeekendDay;
    protected override bool UpdateNotify => false;
    // A completed run has no countdown, even if the weekend still lasts.
    protected override Func<TimeSpan>? Left => WeekendRun.IsComplete ? null : static () => PackSaleHelper.WeekendBundleSaleLeft;
    protected override string AdditionalInfo => "Completed!";
    protected override void OnTap() => Flow.Run(ChallengeNotiPopup.AskLater);
}

/// <summary>Invites to the challenge at the bottom of the lobby, unless the invitation to sign in needs the place.</summary>
public sealed class ChallengeBanner : BottomBanner
{
    /// <summary>
    /// Even the larger scale is below 1, so the pulsing plate stays within its full size.
    /// </summary>
    static readonly Vector2 minScale = new(.9f), maxScale = new(.95f);
    const float animDuration = .8f;
    static readonly string[] descList =
    [
        "WEEKEND CHALLENGE",
        "Can you get all rewards?",
        "Only 1% can clear all",
        "Challenge your limits!",
        "Try to clear hard levels",
        "Please turn on all lanterns",
    ];

    readonly Label text =
        new("", TextStyle.Label.At(22).In("#ffeec0")) { Left = 70, Top = 8, Width = 320, Height = 28, Align = Align.Start };
    readonly Label left =
        new("", TextStyle.Label.At(18).In("#ffd56a")) { Left = 70, Bottom = 8, Width = 320, Height = 24, Align = Align.Start };
    readonly CustomDDayViewerUi customDDayViewerUi;
    Element plate = null!;

    /// <summary>
    /// Created in the constructor because a field initializer can't refer to `left`. Only the short
    /// format is replaced: with 80 hours left the label says "3 Days", and below 72 hours it uses
    /// `Countdown.Format`.
    /// </summary>
    public ChallengeBanner() => customDDayViewerUi = new()
    {
        text = left,
        Setting = new() { LeftTimeFormat = Countdown.Format },
        TimerEndCallback = static () => LevelPage.coreFlowPage?.Refresh(),
    };

    /// <summary>
    /// The null check must come before `IsEventPlayable`, which reads `DS` itself. A run whose last
    /// reward was taken no longer gets a banner.
    /// </summary>
    public override bool CanShowBanner()
    {
        WeekendRun.Renew();
        return !DataSyncManager.CanShowBanner && ChallengeManager.Instance.DS != null && ChallengeManager.IsEventPlayable;
    }

    public override Element Tree()
    {
        var face = new Element
        {
            Stretch = true,
            Children =
            [
                new Image("name-plate") { Stretch = true, TakesTouch = false },
                new Image("lamp-on") { Left = 12, Width = 52, Height = 52, TakesTouch = false },
                text,
                left,
            ],
        };
        // `OnEnable` animates this plate, so `Tree` has to run first.
        plate = new Button(face) { Stretch = true, Name = nameof(ChallengeBanner), Clicked = MainFlowPage.OnClickChallengeButton };
        return new Element { Stretch = true, Active = false, Children = [plate] }.With(this, customDDayViewerUi);
    }

    protected override void OnEnable()
    {
        text.Text = World.Effects.Pick(descList);
        // Set anew each time, as the timer's initial date is the Unix epoch, which counts as over.
        customDDayViewerUi.Init(PackSaleHelper.WeekendBundleSaleEndTime);
        // Starts from the small scale again, wherever the last animation stopped. Growing takes .8
        // seconds and shrinking as long.
        plate.Scale = minScale;
        plate.ScaleTo(maxScale, animDuration).SetEase(Ease.Linear).SetLoops(-1, LoopKind.BackAndForth);
    }

    /// <summary>
    /// The animation repeats without end, so it must be stopped here. Otherwise the next `OnEnable`
    /// would add a second one to the same plate.
    /// </summary>
    protected override void OnDisable() => Tweens.Current.KillTarget(plate);
}

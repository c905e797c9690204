/*
 * Shows the running event in two places, as a badge at the lobby's edge and as a banner in the
 * events tab. Neither keeps event data: name, art, remaining time and availability are read from
 * NewSeasonEventManager at each call. UpdateActivation refreshes the badge and may also launch the
 * gain animation, which JigsawContentManager asks for and which ends with a reset call back to it.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Events.Season.Jigsaw;

namespace Glintmoor.Game.Events.Season;

/// <summary>The running event at the lobby's edge. What a win has brought hops into it.</summary>
public sealed class SeasonEventBadge() : BadgeHandler(Defines.EVENT_BANNER, "Event")
{
    readonly Image gain = new() { Width = 62, Height = 62, KeepsAspect = true, TakesTouch = false, Active = false };
    /// <summary>
    /// True while PlayGainAnimation runs, so that a repeated UpdateActivation doesn't start a
    /// second run on the same picture.
    /// </summary>
    bool isGaining;

    static NewSeasonEventManager manager => NewSeasonEventManager.Instance;
    static JigsawContentManager content => JigsawContentManager.Instance;

    protected override void OnWake() => Object.Add(gain);

    public override void UpdateActivation()
    {
        IsShown = manager.IsAvailable && manager.Store.IsSerialOnSale;
        if (!Object.Active) return;
        Show(manager.Theme.Get(Defines.EVENT_BANNER), manager.SeasonEventName);
        CountDown(static () => manager.RemainTime);
        manager.StartEvent();
        Notice = manager.IsPossibleNext ? "" : null;
        if (content.NeedPlayGainAnimation && !isGaining && Object.IsActive) Flow.Run(this, PlayGainAnimation);
    }

    protected override void OnClickBadge() => manager.OpenContentPopup();

    async Task PlayGainAnimation()
    {
        isGaining = true;
        try
        {
            gain.Sprite = manager.Theme.Get(Defines.ICON);
            (gain.Active, gain.Scale, gain.Position) = (true, default, new(-112, -6));
            // The appended steps before the stretch that the jump joins add up to .6 seconds.
            await TweenVerbs.Sequence(gain)
                .Append(gain.ScaleTo(1.1f, .15).SetEase(Ease.OutQuad))
                .Append(gain.ScaleTo(.9f, .1))
                .Append(gain.ScaleTo(1.05f, .1))
                .Append(gain.ScaleTo(1, .1))
                .AppendInterval(.05)
                .Append(gain.ScaleTo(new Vector2(1.2f, .8f), .1))
                .Append(gain.ScaleTo(new Vector2(.8f, 1.2f), .1))
                .Join(gain.JumpTo(new Vector2(0, 18), 50, 1, .4))
                .Append(gain.ScaleTo(0, .1));
            // Reached once the hop has run through. If the hop throws, this is skipped while the
            // finally block still clears isGaining, so a later UpdateActivation can play it again.
            content.ResetAnimationState();
            await Picture.PunchScale(new(.3f), .15, 1, 1);
        }
        finally
        {
            (gain.Active, Picture.Scale, isGaining) = (false, Vector2.One, false);
        }
    }
}

/// <summary>The event in the events tab.</summary>
public sealed class SeasonEventBanner()
    : EventBanner(new("Event", "", Defines.ICON_JIGSAW, Jigsaw.Data.UnlockLevel) { Card = "bg_banner_red" })
{
    static NewSeasonEventManager manager => NewSeasonEventManager.Instance;

    public override bool CheckActivation() => manager.IsAvailable;
    protected override bool UpdateNotify => manager.IsPossibleNext;
    protected override string Title => manager.SeasonEventName + " Event";
    protected override string Description => manager.ContentDescription;
    protected override Sprite? Icon => manager.Theme.Get(Defines.ICON_JIGSAW);
    // Hands out a function instead of a value, so the time left is read anew at each call.
    protected override Func<TimeSpan> Left => static () => manager.RemainTime;
    protected override void OnTap() => manager.OpenContentPopup();
}

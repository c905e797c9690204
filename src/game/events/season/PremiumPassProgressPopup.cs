using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Rewards;

namespace Glintmoor.Game.Events.Season;

/// <summary>
/// The pass's whole track. It opens as the player last saw it, then shows what has happened since.
/// `Question` is true for the player's first pass.
/// </summary>
public sealed partial class PremiumPassProgressPopup : Popup<PremiumPassProgressPopup, bool, bool>
{
    const string PrefsSeasonIdKey = "CurrentPremiumPassProgressPopupOpenSeasonId";
    const string PrefsPrevStepKey = "CurrentPremiumPassProgressPopupPrevStep";
    const string PrefsPrevProgressKey = "CurrentPremiumPassProgressPopupPrevProgress";
    const double WholeBar = .3, StarFlies = .5, StepOpens = .33, LockMelts = .5;
    const int MeltingRows = 4;

    // The last step after which the next chain drops in. After later steps the chain is there at once.
    const int LastDrop = 18;

    static PremiumPassManager pass => PremiumPassManager.Instance;
    static CustomPremiumPass table => CustomPremiumPass.Instance;

    readonly PremiumPassStepView?[] stepViews = new PremiumPassStepView?[table.CustomSteps.Length];
    PremiumPassLockView? frontier;

    // The step and the ticket that the rows show. While new rows open one by one, `pass` knows more already.
    int drawnStep;
    bool isDrawnPremium;

    // Gifts from this step on are still being presented, and can't be taken until nothing covers them any more.
    int firstPresented = int.MaxValue;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    protected override void Enter()
    {
        firstPresented = int.MaxValue;
        seasonText.Text = $"Season {PremiumPassManager.CurrentSeason}";
        endTimer.Show(static () => pass.Left);
        var prev = GenerateData();
        Redraw(prev);
        MoveScroll(prev.step - 1, 0);
        Flow.Run(this, () => Begin(prev));
        Flow.Run(this, End);
    }

    // When the season ends, leads back to the lobby. It tells the player, and hands out the gifts they didn't take.
    async Task End()
    {
        await Wait.Until(() => pass.IsOver && !IsBusy && !ScreenMultiLock.IsLock && IsInFront);
        LevelPage.coreFlowPage?.OnClickTab(CoreFlowPageType.Main);
        OnClickClose();
    }

    public override void OnWillLeave()
    {
        base.OnWillLeave();
        RewardBubble.AbandonImmediate(Object);
    }

    public override void OnDidLeave() => Clear();

    // The place on the track that the player saw last, or the start in a new season.
    static ProgressData GenerateData()
    {
        var config = DataManager.Config;
        if (config.Get(PrefsSeasonIdKey, -1) != PremiumPassManager.CurrentSeason)
        {
            config.Set(PrefsSeasonIdKey, PremiumPassManager.CurrentSeason);
            SaveData(default);
        }
        var step = config.Get(PrefsPrevStepKey, 0);
        return new(step, config.Get(PrefsPrevProgressKey, 0), pass.GetRequirement(step));
    }

    static void SaveData(ProgressData data)
    {
        DataManager.Config.Set(PrefsPrevStepKey, data.step);
        DataManager.Config.Set(PrefsPrevProgressKey, data.progress);
    }

    // Announces the new season, then explains the pass, then shows the new stars.
    async Task Begin(ProgressData prev)
    {
        await PopupManager.Settled();
        if (!PremiumPassManager.IsNotified)
        {
            await PremiumPassStartPopup.Ask(null);
            PremiumPassManager.IsNotified = true;
        }
        if (Question) await PremiumPassInfoPopup.Ask();
        await PopupManager.Settled();
        await CoAnimateGauge(prev);
        MoveScrollToReceivableStep();
    }

    // Called at any click or key: skips the animations that the track is still showing.
    void Hurry()
    {
        bool IsShowing() => ScreenMultiLock.IsLock && IsInFront;
        if (IsShowing()) World.RunAhead(() => !IsShowing());
    }

    // ---- The track ----

    void Redraw(ProgressData place)
    {
        (drawnStep, isDrawnPremium) = (place.step, pass.IsPremium);
        progressView.Redraw(place);
        ShowNextGift(place.step);
        Clear();
        frontier = Pool.GetItem<PremiumPassLockView>(nameof(PremiumPassLockView), lockParent);
        PlaceFrontier();
        frontier?.LockIdle();
        RedrawTicket();
        ShowRows();
    }

    void PlaceFrontier()
    {
        if (frontier == null) return;
        frontier.Object.Active = drawnStep < stepViews.Length;
        ((Element)frontier.Object).Top = RowTop(drawnStep) - 5;
    }

    // Creates the rows that are in sight, and removes all others. Closes an open bubble, as its box may have moved.
    void ShowRows()
    {
        RewardBubble.AbandonImmediate(Object);
        var (from, to) = (scroll.Offset.Y - First, scroll.Offset.Y - First + scroll.Size.Y);
        for (var i = 0; i < stepViews.Length; i++)
        {
            var isSeen = (i + 1) * PremiumPassStepView.Height > from && i * PremiumPassStepView.Height < to;
            if (isSeen == (stepViews[i] != null)) continue;
            if (!isSeen) Pool.AbandonImmediate(stepViews[i]!.Object);
            stepViews[i] = isSeen ? Pool.GetItem<PremiumPassStepView>(nameof(PremiumPassStepView), stepParent) : null;
            if (stepViews[i] is not { } row) continue;
            ((Element)row.Object).Top = RowTop(i);
            Draw(i, 0);
        }
    }

    void Draw(int step, double seconds) => stepViews[step]?.Redraw(
        step, table.CustomSteps[step], drawnStep, isDrawnPremium, seconds, step < firstPresented ? OnClaim : null);

    void RedrawStepViews()
    {
        for (var i = 0; i < stepViews.Length; i++) Draw(i, 0);
    }

    void Clear()
    {
        for (var i = 0; i < stepViews.Length; i++)
        {
            if (stepViews[i] is { } row) Pool.AbandonImmediate(row.Object);
            stepViews[i] = null;
        }
        if (frontier != null) Pool.AbandonImmediate(frontier.Object);
        frontier = null;
    }

    // Scrolls to a step, with the row above it still in sight.
    Task MoveScroll(int step, double duration)
    {
        var offset = new Vector2(0, Math.Clamp(RowTop(step - 1) - Edge, 0, scroll.MaxOffset.Y));
        if (duration > 0) return Run();
        scroll.Stop();
        scroll.Offset = offset;
        return Task.CompletedTask;

        async Task Run() => await scroll.ScrollTo(offset, duration).SetEase(Ease.InOutSine);
    }

    // Scrolls up to the first gift that can be taken, so that the player doesn't overlook it.
    void MoveScrollToReceivableStep()
    {
        var first = Array.FindIndex([.. Enumerable.Range(0, stepViews.Length)], static s => pass.CanClaimFree(s) || pass.CanClaimPremium(s));
        if (first >= 0 && RowTop(first) < scroll.Offset.Y) _ = MoveScroll(first, .3);
    }

    // ---- New stars ----

    async Task CoAnimateGauge(ProgressData prev)
    {
        var curr = pass.GetCurrentData();
        if (curr == prev) return;
        using var held = new ScreenMultiLock();
        await Wait.Seconds(.25);
        for (var target = prev; target.step < curr.step; target = new(target.step + 1, 0, pass.GetRequirement(target.step + 1)))
        {
            progressView.Redraw(target);
            ShowNextGift(target.step);
            await progressView.AnimateMax((1 - target.progress / (double)target.requirement) * WholeBar);
        }
        ShowNextGift(curr.step);
        await progressView.AnimateCurrent(curr, curr.progress * WholeBar / curr.requirement);
        SaveData(curr);
        if (prev.step >= curr.step) return;
        firstPresented = prev.step;
        await CoOpenStep(prev, curr);
        await PremiumPassUnlockPopup.Ask(new(PremiumPassUnlockPopup.UnlockType.STAGE, null));
        firstPresented = int.MaxValue;
        for (var step = prev.step; step < curr.step; step++) Draw(step, .2);
        RedrawLast();
    }

    async Task CoOpenStep(ProgressData prev, ProgressData curr)
    {
        if (prev.step > 0)
        {
            await MoveScroll(prev.step - 1, .2);
            VoskSoundHelper.Play("Christmas_progressfull");
            await FlyStar();
            VoskSoundHelper.Play("Christmas_stageunlock");
        }
        if (frontier != null) await frontier.AnimateStepUnlock();
        _ = MoveScroll(curr.step - 1, (curr.step - prev.step) * StepOpens);
        for (var step = prev.step; step < curr.step; step++)
        {
            drawnStep = step + 1;
            stepViews[step]?.AnimateShine();
            Draw(step, .5);
            await Wait.Seconds(StepOpens);
        }
        PlaceFrontier();
        if (curr.step >= stepViews.Length || frontier == null) return;
        frontier.LockIdle();
        if (curr.step > LastDrop) return;
        VoskSoundHelper.Play("Christmas_rewardunlock");
        await frontier.AnimateStepLock();
    }

    // A star flies from the full bar to the chain, and hits it.
    async Task FlyStar()
    {
        if (frontier == null) return;
        starBullet.Active = true;
        starBullet.WorldPosition = progressView.Medal.WorldPosition;
        var way = frontier.Object.WorldPosition - starBullet.WorldPosition;
        starBullet.Rotation = MathF.Atan2(way.Y, way.X) * 180 / MathF.PI - 90;
        starBullet.Scale = new(.6f);
        _ = starBullet.ScaleTo(1.2f, StarFlies);
        await starBullet.MoveWorldTo(frontier.Object.WorldPosition, StarFlies).SetEase(Ease.InQuad);
        starBullet.Active = false;
        hit.WorldPosition = frontier.Object.WorldPosition;
        hit.Play();
    }

    // ---- Gifts ----

    // Gives the player a gift at once, and then shows it.
    void OnClaim(int step, bool isPremium)
    {
        if (IsBusy || ScreenMultiLock.IsLock || PopupManager.IsChanging) return;
        if ((isPremium ? pass.ClaimPremium(step) : pass.ClaimFree(step)) is not { } reward) return;
        Flow.Run(this, async () =>
        {
            // The coin display needs the info button's place meanwhile.
            _ = info.FadeTo(0, .12);
            await Once(() => reward is CustomCompositeReward box
                ? RewardGetExPopup.Ask(new(box.Items, step < stepViews.Length ? $"Step {step + 1}" : "The last gift", box.Chest))
                : PremiumPassRewardPopup.Ask(reward));
            _ = info.FadeTo(1, .12);
            if (step < stepViews.Length) stepViews[step]?.Stamp(isPremium);
        });
        RedrawStepViews();
        RedrawLast();
    }

    // ---- The ticket ----

    void OnClickPurchase() => Flow.Run(this, () => Once(async () =>
    {
        var season = PremiumPassManager.CurrentSeason;
        var isBought = await PremiumPassPurchasePopup.Ask();
        if (!isBought && !pass.IsPremium) return;
        await PremiumPassUnlockPopup.Ask(new(PremiumPassUnlockPopup.UnlockType.MAGIC_TICKET, ticket));
        await PopupManager.Settled();
        // Buying the ticket has begun a new season. The lobby opens its track.
        if (season != PremiumPassManager.CurrentSeason) Answer(true);
        else await CoAnimateAfterPurchase();
    }));

    // The ticket's light runs down the right track, and melts the locks there.
    async Task CoAnimateAfterPurchase()
    {
        using var held = new ScreenMultiLock();
        var melted = 0;
        try
        {
            RedrawTicket();
            await MoveScroll(0, .3);
            light.Position = new(178, 176);
            light.Play();
            _ = light.MoveBy(new Vector2(0, -4.2f * PremiumPassStepView.Height), MeltingRows * LockMelts).SetEase(Ease.Linear);
            for (; melted < MeltingRows && stepViews[melted]?.AnimatePremiumUnlock(LockMelts) == true; melted++)
                await Wait.Seconds(LockMelts);
            await Wait.Seconds(.15);
        }
        finally
        {
            isDrawnPremium = true;
            for (var i = 0; i < stepViews.Length; i++) Draw(i, i < melted ? 0 : .2);
        }
    }

    public override void OnClickClose()
    {
        if (!IsBusy && CanEscape()) Answer(true);
    }
}

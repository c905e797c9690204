using Glintmoor.Engine;
using Glintmoor.Game.Analytics.CommonLog;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Offers;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Events.Daily.Challenge;

/// <summary>The weekend challenge: its lanterns, its treasures, and the way into the next level.</summary>
public sealed partial class ChallengePage : PageHandler
{
    const string Music = "SummerIntro_bgm";
    const double Glance = .5, Pause = .75;

    static ChallengeManager manager => ChallengeManager.Instance;
    bool canClick, isLeaving;
    int visits;
    long last;

    // Outside the weekend only developers can play.
    static bool IsOpen => manager.DS.IsInEvent || Profile.IsEnableCheat;

    public override void OnWillEnter(object? param)
    {
        Debugger.Verbose(":OnWillEnter()");
        var visit = param as ChallengeVisit ?? new(false, "");
        manager.OnUpdateUI += OnUpdateUI;
        WeekendRun.Renew();
        ChallengeNotiPopup.CountToday();
        VideoShowFailHandleGuide.ResetFailCount();
        PlayPage.Mode = GameMode.Challenge;
        MasterOverlay.SetMode(MasterOverlay.OverlayMode.VisibleInformationOnly);
        PageMusic.Name = Music;
        VoskSoundHelper.PlayBGM(Music, 0, loop: true, useFade: false);
        HarrowbyStage.SetStageName($"{WeekendRun.WeekOf(WeekendRun.FirstDay)}_WEEK{WeekendRun.FirstDay.Year}");
        // The player owns the treasure of the last phase already, but hasn't seen it yet.
        var treasure = WeekendRun.Unseen;
        MasterOverlay.Coin?.HoldBack(treasure?.Reward.coin ?? 0);
        canClick = treasure == null && IsOpen && !WeekendRun.Instance.needWeekendPopup;
        var place = treasure == null ? WeekendRun.Instance.Place : new(treasure.Phase, manager.DS.PhaseLength);
        Show(place, manager.CurrentLevel - (visit.IsWon ? 1 : 0));
        if (treasure != null) lampController.Set(visit.IsWon ? manager.DS.PhaseLength - 1 : 0);
        else if (visit.IsWon) lampController.Set(LanternsNow - 1);
        // After a loss the lanterns stay lit here, and `CoWillEnter` puts them out while the player watches.
        else if (visit.From is not ("fail_level" or "quit_level")) lampController.Set(LanternsNow);
        var number = ++visits;
        Flow.Run(this, () => CoWillEnter(treasure, visit.IsWon, () => visits == number));
    }

    public override void OnWillLeave()
    {
        visits++;
        manager.OnUpdateUI -= OnUpdateUI;
        VoskSoundHelper.StopBGM(0, useFade: false);
        PlayPage.Mode = GameMode.Default;
    }

    /// <summary>Leaves the page. A treasure that the player hasn't seen yet opens first.</summary>
    public override void OnEscape()
    {
        if (isLeaving) return;
        isLeaving = true;
        visits++;
        Flow.Run(this, async () =>
        {
            try
            {
                await PopupManager.Settled();
                if (WeekendRun.Unseen is { } treasure) await ChallengeRewardPopup.Open(treasure);
                PageManager.Change("LevelPage");
            }
            finally { isLeaving = false; }
        });
    }

    void OnClickBack() => OnEscape();
    static void OnClickInfoButton() => _ = ChallengeInfoPopup.Ask();

    // ---- What the page shows ----

    // After the last treasure all lanterns stay lit, as dark ones would mean a loss.
    static int LanternsNow => WeekendRun.IsComplete ? manager.DS.PhaseLength : WeekendRun.Instance.Place.Step - 1;

    // Called when the run has changed, for example because another save has replaced this one.
    void OnUpdateUI()
    {
        if (!canClick) return;
        Show(WeekendRun.Instance.Place, manager.CurrentLevel);
        lampController.Set(LanternsNow);
    }

    // Shows a place in the run. `place` stays in a completed phase until its treasure was opened.
    void Show(PhasePlace place, int won)
    {
        var isComplete = place.Phase > Phases;
        var phase = Math.Min(place.Phase, Phases);
        currentPhaseText.Text = isComplete ? "CHALLENGE Phase Completed" : $"CHALLENGE {place} Level";
        eventDescription.Text = !IsOpen ? "The weekend is over.\nNew treasures wait for you next Saturday!"
            : isComplete ? "You found all the treasures!\nPlease look forward to the next week."
            : "Clear 5 levels at once to turn on all Glint Lanterns and find the treasure!";
        playButton.Active = canClick && !isComplete && IsOpen;
        completeButton.Active = canClick && (isComplete || !IsOpen);
        boatImage.Sprite = SpriteCacheHelper.Get(PictureOf(phase));
        completeMark.Active = isComplete;
        for (var i = 0; i < Phases; i++) gaugeIcons[i].Active = i + 1 >= place.Phase;
        gauge.Value = won / (float)manager.DS.MaxLevel;
    }

    // ---- Coming in ----

    // Lights or puts out the lanterns and opens a treasure. If a win led here, the next phase then begins by itself.
    async Task CoWillEnter(Treasure? treasure, bool isWon, Func<bool> isHere)
    {
        await Wait.Until(static () => !PageManager.IsChanging && !PopupManager.IsChanging);
        await Wait.Seconds(Glance);
        // The player may have opened `ChallengeInfoPopup`.
        await Wait.Until(static () => PageManager.IsIdle);
        if (!isHere()) return;
        if (WeekendRun.Instance.needWeekendPopup)
        {
            WeekendRun.Instance.needWeekendPopup = false;
            // The sale may have ended since `needWeekendPopup` was set.
            if (PackSaleHelper.IsWeekendDay)
            {
                await PackagePromotionPopup.AskWeekend();
                await PopupManager.Settled();
                await Wait.Seconds(Glance);
            }
            if (!isHere()) return;
        }
        var won = manager.CurrentLevel / (float)manager.DS.MaxLevel;
        _ = TweenVerbs.Value(() => gauge.Value, v => gauge.Value = v, won, .5, gauge).SetEase(Ease.InOutSine);
        if (treasure != null && !await Open(treasure, isHere)) return;
        if (treasure == null)
        {
            await lampController.TurnOff(LanternsNow);
            await lampController.TurnOnAll(LanternsNow);
        }
        if (!isHere()) return;
        canClick = true;
        Show(WeekendRun.Instance.Place, manager.CurrentLevel);
        if (treasure == null || !IsOpen || WeekendRun.IsComplete) return;
        await CoCompleteAction(isWon, isHere);
    }

    // Opens the treasure with its animation. Returns false if the player has left the page meanwhile.
    async Task<bool> Open(Treasure treasure, Func<bool> isHere)
    {
        await lampController.TurnOnAll(manager.DS.PhaseLength);
        await boatImage.PunchRotation(7, Pause, 12);
        await Wait.Until(static () => PageManager.IsIdle);
        if (!isHere()) return false;
        await ChallengeRewardPopup.Open(treasure);
        if (!isHere()) return false;
        Show(WeekendRun.Instance.Place, manager.CurrentLevel);
        _ = boatImage.PunchScale(new(.15f), .4, 5, .5f);
        return true;
    }

    // Prepares the next phase: the lanterns go out and the title jumps. With `goesOn` its first level opens.
    async Task CoCompleteAction(bool goesOn, Func<bool> isHere)
    {
        await Wait.Seconds(Pause);
        _ = lampController.TurnOff();
        await Wait.Seconds(1);
        if (!isHere()) return;
        _ = currentPhaseText.PunchScale(new(.3f), .5, 1);
        await Wait.Seconds(1);
        if (goesOn && isHere()) Play();
    }

    /// <summary>Checks once a second whether the weekend has ended while the page is open. The player can't play then, but may stay.</summary>
    protected override void OnUpdate()
    {
        var now = (long)World.Clock.RealTime;
        if (now == last) return;
        last = now;
        if (PopupManager.CurrentPopup == null) manager.UpdateTimer();
        if (!canClick || IsOpen || PageManager.IsChanging || PopupManager.IsChanging) return;
        if (PopupManager.CurrentPopup is ReadyPopup next) next.OnClickClose();
        if (playButton.Active) Show(WeekendRun.Instance.Place, manager.CurrentLevel);
    }

    // ---- For developers ----

    [Cheat("Challenge Reset")]
    public void Reset() => Restart(0);

    [Cheat("Challenge Reset progress 14")]
    public void ResetCheat() => Restart(14);

    void Restart(int won)
    {
        WeekendRun.Reset();
        manager.CurrentLevel = won;
        ChallengeManager.UpdatePrefs();
        OnWillLeave();
        OnWillEnter(new ChallengeVisit(false, "test"));
        Shortcut.Say($"{won} levels are won");
    }

    // ---- Going on ----

    void OnClickPlay()
    {
        if (canClick) Play();
    }

    static void Play()
    {
        if (!PageManager.IsInFront) return;
        if (!IsOpen || WeekendRun.IsComplete || Root.Data!.challengeThemes is not [var theme, ..]) return;
        manager.LeftTryCount = manager.DS.MaxTryCount;
        if (manager.OnPlayProcess(theme.LevelCount, WeekendRun.WeekOf(WeekendRun.FirstDay)) is >= 0 and var index)
            LevelChoice.Open(new(theme, theme.levels[index], GameMode.Challenge));
    }
}

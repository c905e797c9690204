/*
 * Shows the day's goal and, once it's reached, the coins for it. Both popups fill their empty
 * fields from `DailyMission` and its source on entry, listen to `Midnight.Passed` while they're
 * open, and stop listening in `OnDidLeave`. Their nested `Step` classes decide whether to open
 * them when the player enters the level page, while `OpenToday` picks one of the two on request.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Daily.Weekday;

/// <summary>How far the day's goal has come: what counts, the bar, and the coins at its end.</summary>
public sealed class DailyMissionGauge : Element
{
    readonly Image missionIconGauge = new() { Left = 0, Width = 76, Height = 76, KeepsAspect = true, TakesTouch = false };
    readonly ProgressBar gauge = new() { Left = 34, Right = 34 };
    readonly Label progressText = new("", TextStyle.Label.At(26));
    readonly Label rewardCount = new("", TextStyle.Number.At(25)) { Right = -2, Bottom = -8, Width = 70, Height = 32 };

    public DailyMissionGauge()
    {
        (Width, Height) = (440, 80);
        var reward = new Element
        {
            Right = 0, Width = 76, Height = 76,
            Children = [new Image("coin01") { Stretch = true, TakesTouch = false }, rewardCount],
        };
        // The bar goes in first, then the icon and the coin that overlap its ends: it starts at
        // 34, while the icon reaches from 0 to 76.
        foreach (var part in new Element[] { gauge, progressText, missionIconGauge, reward }) Add(part);
    }

    public void Redraw(DailyMissionDataSource source)
    {
        missionIconGauge.Sprite = SpriteCacheHelper.Get(source.GetMissionProgressItemSpriteName());
        // Any progress must be visible: .01 is drawn as .1, while 0 leaves the bar empty. From .1
        // on, the value is drawn as it is.
        gauge.Value = DailyMission.TodayProgressValue is > 0 and var part ? Math.Max(.1f, part) : 0;
        progressText.Text = DailyMission.TodayProgressString;
        rewardCount.Text = source.GetRewardCoin().ToString(CultureInfo.CurrentCulture);
    }
}

/// <summary>Today's goal. Answers whether the player wants to play.</summary>
public sealed class DailyMissionPopup : Popup<DailyMissionPopup, bool>
{
    readonly Ribbon title = new("") { Width = 452 };
    readonly Label description = new("", TextStyle.Heading.At(25)) { Top = 252, Width = 450, Height = 70 };
    readonly Image missionIconTop = new() { Top = 52, Width = 196, Height = 196, KeepsAspect = true, TakesTouch = false };
    readonly DailyMissionGauge gauge = new() { Top = 336 };
    readonly Countdown timer = new(TextStyle.Heading.At(24));

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public override SceneObject Tree()
    {
        // The middle of the rays lies 150 below the top of the clip (-110 + 260). The clip below
        // cuts off what reaches past its edges, as the picture is wider than the 486 it leaves.
        var rays = new Image("fx-rays") { Width = 520, Height = 520, Top = -110, Opacity = .4f, Tint = "#ffc95c", TakesTouch = false }
            .With(new ShineRotate { zSpeed = -10 });
        return Page(510, 610, title, true,
            new Clip { Left = 12, Right = 12, Top = 12, Height = 320, Children = [rays] },
            missionIconTop, description, gauge,
            timer.WithClock(top: 430),
            new Button("Play") { Bottom = 36, Width = 300, Height = 108, Name = "PlayGoal", Clicked = () => Answer(true) });
    }

    protected override void Enter()
    {
        // Stored on entry and not on "Play", so leaving without playing also uses up the day's
        // showing, which `Step` checks.
        CollectionSystem.Instance.SaveCollectionPopupOpenDate();
        Redraw();
        // If the popup is still open at midnight, it stays and changes to the next day's goal.
        // Every subscription here needs its removal in `OnDidLeave`, or a closed popup would go on
        // being redrawn.
        Midnight.Passed += Redraw;
    }

    public override void OnDidLeave() => Midnight.Passed -= Redraw;

    void Redraw()
    {
        // Without a source the popup keeps what it showed before.
        if (DailyMission.Source is not { } source) return;
        (title.Text, description.Text) = (source.GetDayOfWeekMissionTitle(), source.GetDayOfWeekMissionDescription());
        missionIconTop.Sprite = SpriteCacheHelper.Get(source.GetPopupItemSpriteName());
        gauge.Redraw(source);
        // Passes a function and not a value, so that the time left can be read anew.
        timer.Show(static () => CollectionSystem.Instance.Left);
    }

    /// <summary>Opens the popup, and then the next level if the player wants to play. Returns whether that has opened.</summary>
    public static async Task<bool> Open()
    {
        if (!await AskLater()) return false;
        // The page is checked only after the popups have settled, since the player may have gone
        // elsewhere during the wait.
        await PopupManager.Settled();
        if (!LevelPage.IsCurrent) return false;
        MainSceneCurrentLevButton.OpenNextLevel();
        return true;
    }

    /// <summary>Opens the popup for today's goal or, if the goal is reached, the one with its coins.</summary>
    public static void OpenToday() => Flow.Run(static async () =>
    {
        if (CollectionSystem.Instance.IsMissionComplete) await DailyMissionClearPopup.AskLater();
        else await Open();
    });

    /// <summary>Opens the popup once a day.</summary>
    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            var counter = CollectionSystem.Instance;
            if (!DailyMission.IsEventOpen || counter.IsTodayOpenPopup || counter.IsMissionComplete) return FlowResult.WorkNothing;
            // Asked last, so the greeting's turn is taken only if this popup would really open.
            if (!DailyGreeting.Take()) return FlowResult.WorkNothing;
            // If a level has opened, the lobby's remaining popups must not follow. If the player
            // declined, the next one gets its turn.
            return await Open() ? FlowResult.StopFlow : FlowResult.GoToNext;
        }

        public bool ComesBeforeNext(LevelPage.Parameter won) =>
            DailyMission.IsEventOpen && !CollectionSystem.Instance.IsTodayOpenPopup;
    }
}

/// <summary>Shown when the goal is reached. The player owns the coins already; here they only fly to the coin display.</summary>
public sealed class DailyMissionClearPopup : Popup<DailyMissionClearPopup, bool>
{
    readonly Ribbon title = new("") { Width = 452 };
    readonly Image missionIconTop = new() { Top = 50, Width = 196, Height = 196, KeepsAspect = true, TakesTouch = false };

    // Moved up, since the heap of coins is drawn low in its picture.
    readonly Image coin = new("img_coin_s") { Y = 13, Width = 104, Height = 104, KeepsAspect = true, TakesTouch = false };
    readonly Label rewardCount = new("", TextStyle.Number.At(58));
    readonly Card prize = new("well") { Top = 300, Width = 300, Height = 112 };
    readonly Button claimButton = new("Claim") { Bottom = 34, Width = 290, Height = 106, Name = "ClaimGoal" };
    /// <summary>
    /// `objCount` is the number of flying pictures, not of coins won. `Fly` passes it to the coin
    /// display as the whole that each arrival is a part of.
    /// </summary>
    readonly TrackerHandler trackerHandler = new()
    {
        trackerName = "coinbank",
        createObject = static () => new Image("coin01") { Width = 52, Height = 52, TakesTouch = false },
        objCount = 10,
        createDelay = .06f,
        duration = .7f,
        endDelay = 0,
    };
    /// <summary>
    /// Set in `Enter` and read when the popup closes. 0 means that nothing flies.
    /// </summary>
    int reward;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;

    public override SceneObject Tree()
    {
        // Connected here because a field's initializer can't refer to a method of its own
        // instance.
        claimButton.Clicked = OnClickClose;
        var rays = new Image("fx-rays") { Width = 560, Height = 560, Top = -130, Opacity = .5f, Tint = "#ffc95c", TakesTouch = false }
            .With(new ShineRotate { zSpeed = -12 });
        prize.Add(new Row { Spacing = 18, Children = [new Element { Width = 104, Height = 104, Children = [coin] }, rewardCount] });
        return Page(510, 560, title, true,
            new Clip { Left = 12, Right = 12, Top = 12, Height = 360, Children = [rays] },
            missionIconTop,
            new Image("icon-check") { Top = 170, Left = 300, Width = 76, Height = 76, TakesTouch = false },
            new Label("You've reached today's goal!", TextStyle.Heading.At(26)) { Top = 254, Height = 36 },
            prize,
            claimButton).With(trackerHandler);
    }

    protected override void Enter()
    {
        // Closing switches the button off and fades the prize out, so both are restored here in
        // case the popup is shown again.
        claimButton.Active = true;
        prize.Opacity = 1;
        var counter = CollectionSystem.Instance;
        // 0 if the player has seen the coins before. They don't fly again then.
        reward = DailyMission.CoinsToShow;
        counter.SaveCollectionPopupOpenDate();
        // `reward` is read before the two dates are stored, so that this visit's own marks can't
        // affect it.
        counter.SaveRewardDate();
        if (DailyMission.Source is { } source)
        {
            title.Text = source.GetDayOfWeekMissionTitle();
            missionIconTop.Sprite = SpriteCacheHelper.Get(source.GetPopupItemSpriteName());
        }
        // Shows the full prize even if `reward` is 0 and no coins fly.
        rewardCount.Text = counter.GetRewardCoin().ToString(CultureInfo.CurrentCulture);
        // The balance already contains the coins, so the display has to leave them out until they
        // land.
        MasterOverlay.Coin?.HoldBack(reward);
        // Tomorrow has another goal, so the popup closes at midnight.
        Midnight.Passed += OnClickClose;
    }

    public override void OnDidLeave() => Midnight.Passed -= OnClickClose;

    /// <summary>Closing is the same as "Claim". A second click does nothing.</summary>
    public override void OnClickClose() => Flow.Run(this, () => Once(async () =>
    {
        claimButton.Active = false;
        // Skips the flight if there's nothing to show or no coin display to fly to. The popup
        // answers only after the flight, so it stays open until the coins have landed.
        if (reward > 0 && MasterOverlay.Coin is { } bar) await Fly(bar);
        Answer(true);
    }));

    async Task Fly(CoinDisplayer bar)
    {
        // Not awaited, so the prize fades while the coins are flying.
        _ = prize.FadeTo(0, .5);
        // Must be set before the flight starts, so that the first arrival is reported too.
        trackerHandler.FinishEachCallback = arrived =>
        {
            VoskSoundHelper.Play("coin_collect");
            bar.Land(arrived, trackerHandler.objCount);
        };
        await trackerHandler.StartTracking(coin.WorldPosition, bar.IconTransform);
        // Each arrival has called `Land` with its number. This last call, without one, follows
        // when the whole flight is over.
        bar.Land();
    }

    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            await DailyMission.Ready();
            // Whether there's a reward is read only after both waits, so the answer is that of the
            // moment in which the popup would open.
            if (!await LobbyRest.Turn() || !DailyMission.IsRewardable) return FlowResult.WorkNothing;
            await Ask();
            return FlowResult.GoToNext;
        }

        public bool ComesBeforeNext(LevelPage.Parameter won) => DailyMission.IsRewardable;
    }
}

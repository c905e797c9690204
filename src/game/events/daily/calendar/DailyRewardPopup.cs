/*
 * Shows the calendar, lets the player open today's chest, and decides when the calendar opens by
 * itself. `Redraw` derives tiles, buttons and countdown from the saved progress; it runs on
 * entering, at midnight, when the countdown ends and after a video offer. A button leads through
 * `Take` to `Open`, which claims the chest first and then lets `ShowGain` play the animation and
 * answer. `rewardDayIndex` links these steps: `Redraw` or a new start sets it, and the animation
 * and the mark on the next chest follow it. `Step` brings up the popup in the lobby, while the
 * last two classes open a single chest and list the calendar among the events.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Rewards;

namespace Glintmoor.Game.Events.Daily.Calendar;

/// <summary>The calendar of seven chests. A click on "Open" gives the player the chest's contents at once; the popups only show them.</summary>
public sealed class DailyRewardPopup : Popup<DailyRewardPopup, bool>
{
    const string Zone = nameof(DailyRewardPopup);
    const float PageWidth = 520, PageHeight = 808, TilesLeft = 29, TilesTop = 80, StepX = 172, StepY = 190;

    readonly DailyRewardItem[] rewardItems =
        [.. Enumerable.Range(1, GlintmoorDailyRewardV2.Days).Select(static day => new DailyRewardItem(day))];
    readonly Image rays = new("fx-rays") { Width = 620, Height = 620, Opacity = .45f, Tint = "#ffc95c", TakesTouch = false };
    readonly Button openButton = new("Open") { Bottom = 44, Width = 300, Height = 108, TextSize = 54, Name = "Open" };
    readonly Button resetButton =
        new("Start over", ButtonStyle.Secondary) { Bottom = 50, Left = 29, Width = 190, Height = 96, TextSize = 30, Name = "StartOver" };

    // The only button after a missed day if no video is available.
    readonly Button onlyButton = new("Start over") { Bottom = 44, Width = 300, Height = 108, Name = "StartOver" };
    readonly VideoButton goButton = new("", Zone) { Bottom = 44, Right = 29, Width = 298, Height = 108, TextSize = 32, Name = "GoOn" };
    readonly Countdown timerText = new(TextStyle.Number.At(34));
    readonly Element timerRoot;
    readonly Glint host = new(120) { Right = 8, Bottom = 40 };
    /// <summary>
    /// Counts from 0, while the days in `GlintmoorDailyRewardV2` count from 1.
    /// </summary>
    int rewardDayIndex;
    bool isShown;

    public DailyRewardPopup()
    {
        var time = new Row
        {
            Stretch = true, Spacing = 14,
            Children = [new Image("icon-clock") { Width = 42, Height = 42, TakesTouch = false }, timerText],
        };
        timerRoot = new Element
        {
            Bottom = 36, Width = 300, Height = 130,
            Children =
            [
                new Label("Next chest in", TextStyle.Heading.At(26)) { Top = 4, Height = 36 },
                new Element
                {
                    Bottom = 10, Width = 228, Height = 66,
                    Children = [new Image("bar-track") { Stretch = true, TakesTouch = false }, time],
                },
            ],
        };
    }

    /// <summary>
    /// A gap breaks only a row that has begun. If chest 2 was opened on Monday, the row is broken
    /// on Wednesday. If the first chest is next anyway, there's nothing to lose, and it opens as
    /// usual.
    /// </summary>
    static bool IsBroken =>
        GlintmoorDailyRewardV2.IsRewardDay() && GlintmoorDailyRewardV2.IsExpireReward() && GlintmoorDailyRewardV2.GetRewardDay() > 1;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;

    public override SceneObject Tree()
    {
        openButton.Clicked = OnClickOpen;
        resetButton.Clicked = onlyButton.Clicked = OnClickReset;
        goButton.Watch = OnClickGO;
        timerText.Finished = Redraw;
        var tiles = new Element { Stretch = true };
        // Places three tiles to a row. The seventh, with index 6, starts the third row at (29,
        // 460) and has it to itself.
        for (var i = 0; i < rewardItems.Length; i++)
        {
            (rewardItems[i].Left, rewardItems[i].Top) = (TilesLeft + i % 3 * StepX, TilesTop + i / 3 * StepY);
            tiles.Add(rewardItems[i]);
        }
        var page = Page(PageWidth, PageHeight, new Ribbon("Daily Reward"), true,
            new Clip { Left = 12, Right = 12, Top = 12, Bottom = 12, Children = [rays.With(new ShineRotate { zSpeed = -12 })] },
            tiles, host, timerRoot, resetButton, onlyButton, goButton, openButton);
        // Leaves room for the coin display above the ribbon.
        Panel.Top = 167;
        return page;
    }

    protected override void Enter()
    {
        // Must come before `Redraw`, which does nothing while this is false.
        isShown = true;
        VideoShowFailHandleGuide.ResetFailCount();
        if (GlintmoorDailyRewardV2.IsRewardDay()) AnalyticsHelper.LogEvent("RewardAD", "DailyRewardPopupImpression", "Impression");
        Redraw();
        Midnight.Passed += Redraw;
    }

    public override void OnWillLeave()
    {
        base.OnWillLeave();
        isShown = false;
        // Undoes the subscription made in `Enter`. Otherwise the event would hold on to this popup
        // and keep calling it.
        Midnight.Passed -= Redraw;
    }

    // ---- What it shows ----

    void Redraw()
    {
        // Midnight or the end of the countdown can come during a claim. Redrawing then would reset
        // the tiles in the middle of their animation.
        if (IsBusy || !isShown) return;
        var (isDay, isBroken) = (GlintmoorDailyRewardV2.IsRewardDay(), IsBroken);
        // Has to run before the loop: `GetRewardDay` clears the marks of a finished row, and the
        // tiles are drawn from those marks.
        rewardDayIndex = GlintmoorDailyRewardV2.GetRewardDay() - 1;
        var present = !isDay ? DayState.Next : isBroken ? DayState.Missed : DayState.Today;
        for (var i = 0; i < rewardItems.Length; i++)
        {
            var other = GlintmoorDailyRewardV2.IsReceivedOnDay(i + 1) ? DayState.Received : DayState.Coming;
            rewardItems[i].InitDay(i == rewardDayIndex ? present : other);
        }
        PutInFront(isDay);
        SetActiveButtons(true);
        timerRoot.Active = !isDay;
        if (!isDay) timerText.Show(static () => Midnight.Left);
        host.Mood = isBroken ? GlintMood.Worried : GlintMood.Happy;
        host.Active = !isBroken;
    }

    // Today's tile stands out, in a light of its own.
    void PutInFront(bool isDay)
    {
        rays.Active = isDay;
        rays.Position = rewardItems[rewardDayIndex].Position;
        // As the last sibling, the tile is drawn over its neighbours. The array keeps its order,
        // so an index still means the same day.
        rewardItems[rewardDayIndex].SiblingIndex = rewardItems.Length - 1;
    }

    /// <summary>
    /// With false, hides the buttons and the countdown. With true, shows "Open" for a chest in an
    /// unbroken row; after a missed day, "Go on" beside "Start over" if there's a video, or "Start
    /// over" alone; and no button if today has no chest. `rewardDayIndex` must be set before, as
    /// the text of `goButton` uses it.
    /// </summary>
    void SetActiveButtons(bool value)
    {
        var isDay = GlintmoorDailyRewardV2.IsRewardDay();
        var isBroken = value && IsBroken;
        openButton.Active = value && isDay && !isBroken;
        goButton.Active = isBroken && AdManager.Instance.IsPossibleToShowVideo();
        resetButton.Active = isBroken && goButton.Active;
        onlyButton.Active = isBroken && !goButton.Active;
        goButton.Text = $"Go on Day {rewardDayIndex + 1}";
        goButton.Refresh();
        // Can only hide the countdown. Showing it is up to `Redraw` and `ShowNext`.
        timerRoot.Active &= value;
    }

    // ---- Opening ----

    void OnClickOpen() => Take(false);

    void OnClickReset() => Take(true);

    /// <summary>
    /// `Once` keeps a second click from starting another claim while the first one runs.
    /// </summary>
    void Take(bool startsAnew) => Flow.Run(this, () => Once(() => Open(startsAnew)));

    async Task Open(bool startsAnew)
    {
        if (!GlintmoorDailyRewardV2.IsRewardDay()) return;
        SetActiveButtons(false);
        if (startsAnew)
        {
            rewardDayIndex = 0;
            // Matches what `Claim` is about to do: it clears the row and opens day 1. The tiles
            // are drawn before the claim because `Today` looks at the wallet to decide whether to
            // show coins, and the gift may lift the player above the limit.
            for (var i = 0; i < rewardItems.Length; i++) rewardItems[i].InitDay(i == 0 ? DayState.Today : DayState.Coming);
            PutInFront(true);
        }
        if (GlintmoorDailyRewardV2.Claim(startsAnew) is { } chest) await ShowGain(chest);
        else Answer(false);
    }

    /// <summary>
    /// Each step waits for the one before: the reward popup closes, the tile turns over, the next
    /// chest is marked, and the calendar stays for 1.2 seconds before it answers.
    /// </summary>
    async Task ShowGain(ChestContent chest)
    {
        await RewardGetExPopup.Ask(chest);
        VoskSoundHelper.Play("daily_reward");
        rays.Active = false;
        await rewardItems[rewardDayIndex].RewardCheckOnAsync();
        ShowNext();
        host.Jump(2);
        await Wait.Seconds(1.2);
        Answer(true);
    }

    // Marks tomorrow's chest, and counts down to it.
    void ShowNext()
    {
        // After the seventh chest there's no tile left to mark, so only the countdown appears.
        if (rewardDayIndex + 1 < rewardItems.Length) rewardItems[rewardDayIndex + 1].InitDay(DayState.Next);
        timerRoot.Active = host.Active = true;
        host.Mood = GlintMood.Happy;
        timerText.Show(static () => Midnight.Left);
    }

    // After a missed day, watching a video lets the player go on with the row.
    void OnClickGO() => Flow.Run(this, async () =>
    {
        await Once(async () =>
        {
            // `Claim` doesn't look at missed days, so without a new start it gives the next chest
            // of the row. A player who had opened three gets the fourth.
            if (await RewardVideo.Watch(Zone)) await Open(startsAnew: false);
        });
        // Catches up on redraws that were skipped meanwhile, and checks again whether a video is
        // available.
        Redraw();
    });

    /// <summary>Closing also opens today's chest. After a missed day the row stays as it is, so nobody loses it by the back key.</summary>
    public override void OnClickClose()
    {
        if (IsBusy || PopupManager.IsChanging) return;
        // This button is active only if a chest is waiting and the row isn't broken, so it stands
        // for both checks.
        if (openButton.Active) Take(false);
        else
        {
            // Keeps `Step` from opening the calendar again today. Tomorrow's date differs, so it's
            // offered again then.
            if (IsBroken) World.Get<Declined>().Day = Midnight.Today;
            Answer(false);
        }
    }

    /// <summary>
    /// Starts as `DateTime.MinValue`, which equals no present day, so nothing counts as declined at
    /// first.
    /// </summary>
    sealed class Declined { public DateTime Day; }

    /// <summary>Opens the calendar in the lobby on each day that has a chest for the player.</summary>
    public sealed class Step : IPopupFlow
    {
        public Task<FlowResult> OnLevelPageEnter() => CheckDailyReward();

        static bool IsDue => GlintmoorDailyRewardV2.IsAvailableLevel
            && GlintmoorDailyRewardV2.IsRewardDay()
            && World.Current.Get<Declined>().Day != Midnight.Today;

        static async Task<FlowResult> CheckDailyReward()
        {
            // `IsDue` is checked first, so `DailyGreeting.Take` isn't called on a day without a
            // chest.
            if (!IsDue || !DailyGreeting.Take()) return FlowResult.WorkNothing;
            await Ask();
            return FlowResult.GoToNext;
        }

        /// <summary>Called at midnight, for players who are in the lobby and stay there.</summary>
        public static void GreetAtRest() => Flow.Run(static async () =>
        {
            // Passes the check itself and not its result, so it can be made at the time of the
            // greeting.
            if (await DailyGreeting.TakeAtRest(static () => IsDue)) await Ask();
        });
    }
}

/// <summary>Opens the chest of one day without the calendar. `Question` is the day, from 0 on.</summary>
public sealed class DailyRewardGetPopup : ChestPopup<DailyRewardGetPopup, int>
{
    /// <summary>
    /// Only puts the contents together. Giving them and marking the day happen in `Claim`, which
    /// isn't called here.
    /// </summary>
    protected override ChestContent Content => GlintmoorDailyRewardV2.GenerateRewardExParameter(Question + 1);
}

/// <summary>The calendar in the events tab.</summary>
public sealed class DailyRewardBanner()
    : EventBanner(new("Daily Reward", "A chest for each day", "img_GoldChest_small", 20) { Card = "bg_banner_red" })
{
    public override bool CheckActivation() => ServerTime.Instance.IsValidServerTime;
    protected override bool UpdateNotify => GlintmoorDailyRewardV2.IsRewardDay();
    protected override Func<TimeSpan> Left => static () => Midnight.Left;
    protected override void OnTap() => Flow.Run(DailyRewardPopup.AskLater);
}

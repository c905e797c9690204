/*
 * Gives the player up to three chests a day, each for a completed video, and offers them from a
 * popup, a lobby badge and a store card. A click on the popup's button waits for the video, then
 * `Open` grants the gift together with a raised daily count, and `Refresh` redraws the chests. The
 * popup keeps no count of its own: `Left` works it out from the count in `RewardVideoAds` on each
 * read, and the badge and the card read it too.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Ads;

namespace Glintmoor.Game.Monetization.Rewards;

/// <summary>Three chests a day, one for each video.</summary>
public sealed class DailyRewardBoxPopup : Popup<DailyRewardBoxPopup, bool>
{
    public const int WatchLimit = 3;
    const string ShowTimeKey = "DailyRewardBoxPopupTime", Where = nameof(DailyRewardBoxPopup);
    /// <summary>
    /// The pause runs from the last time the popup opened. If no readable time is stored, the popup
    /// is due at once.
    /// </summary>
    const int Coins = 7, PauseMinutes = 15;
    /// <summary>
    /// Each name becomes part of picture names: "Sky" needs `img_SkyChest_small` here, and
    /// `img_SkyChest_top_open` and `img_SkyChest_bottom` when the chest opens.
    /// </summary>
    static readonly string[] chests = ["Sky", "Violet", "Gold"];

    readonly Image[] boxes =
        [.. chests.Select(static c => new Image($"img_{c}Chest_small") { Width = 112, Height = 112, TakesTouch = false })];
    readonly Image[] marks =
        [.. chests.Select(static _ => new Image("icon-check") { Right = -4, Bottom = -4, Width = 46, Height = 46, TakesTouch = false })];
    readonly Label watchCount = new("", TextStyle.Heading.At(26)) { Top = 250 };
    readonly Countdown timerText = new(TextStyle.Body.At(22));
    /// <summary>
    /// The zone must be the one passed to `RewardVideo.Watch`, because the button turns grey by the
    /// failures counted there.
    /// </summary>
    readonly VideoButton adButton = new("Watch", Where) { Bottom = 34, Width = 300, Height = 104 };

    /// <summary>
    /// A count of 1 leaves 2. A count above the limit gives 0, not a negative number.
    /// </summary>
    public static int Left => Math.Max(0, WatchLimit - RewardVideoAds.GetDailyFreeCoinCount());
    public static bool IsOpen => Left > 0 && AdManager.Instance.IsPossibleToShowVideo();

    /// <summary>Whether the popup may open by itself: at most every quarter of an hour.</summary>
    public static bool IsFreeCoinPopupShowTime() =>
        !DateTime.TryParse(Preferences.GetString(ShowTimeKey), CultureInfo.InvariantCulture, out var last)
            || World.Current.Clock.Now.DateTime - last >= TimeSpan.FromMinutes(PauseMinutes);

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public override SceneObject Tree()
    {
        adButton.Watch = () => Flow.Run(OnClickWatchAD);
        var row = new Row { Spacing = 22 };
        for (var i = 0; i < boxes.Length; i++) row.Add(boxes[i].Holding(marks[i]));
        return Page(500, 490, new Ribbon("Daily Gift"), true,
            new Label("A chest for each video", TextStyle.Body.At(24)) { Top = 70 },
            new Card("well") { Top = 108, Width = 440, Height = 136, Children = [row] },
            watchCount,
            new Row { Top = 290, Height = 30, Spacing = 8, Children = [new Label("New chests in", TextStyle.Body.At(22)), timerText] },
            adButton);
    }

    protected override void Enter()
    {
        // Comes before `Refresh`, which asks the same guide whether the button is grey.
        VideoShowFailHandleGuide.ResetFailCount();
        // Written on every opening, so one by a click also puts off the next automatic one. The
        // culture has to match the one used for parsing.
        Preferences.SetString(ShowTimeKey, World.Clock.Now.DateTime.ToString(CultureInfo.InvariantCulture));
        RewardVideoAds.ResetNotify();
        Refresh();
        Midnight.Passed += Refresh;
    }

    /// <summary>
    /// Pairs with `Enter`. Without it, midnight would go on redrawing a popup that has left.
    /// </summary>
    public override void OnDidLeave() => Midnight.Passed -= Refresh;

    void Refresh()
    {
        // With 2 left, `opened` is 1: the first chest gets its mark, the second is large and
        // bright, the third is dim. With 0 left it's 3, so no chest stands out.
        var opened = WatchLimit - Left;
        for (var i = 0; i < boxes.Length; i++)
        {
            (marks[i].Active, boxes[i].Opacity) = (i < opened, i == opened ? 1 : .55f);
            boxes[i].Scale = new(i == opened ? 1.06f : .9f);
        }
        watchCount.Text = Left > 0 ? $"({Left}/{WatchLimit})" : "Come back tomorrow!";
        timerText.Show(static () => Midnight.Left);
        adButton.Refresh();
        // Separate from the grey style: a grey button must still take clicks to tell that there's
        // no video.
        adButton.Enabled = Left > 0;
    }

    Task OnClickWatchAD() => Once(async () =>
    {
        if (Left < 1) return;
        if (await RewardVideo.Watch(Where)) await Open();
        // The popup may have gone during the video or the chest. `Open` is static and comes first,
        // so the gift doesn't depend on this check.
        if (!this.Exists()) return;
        Refresh();
        if (Left == 0) Answer(true);
    });

    // Opens today's next chest, even if its video began yesterday. If the clock was put right meanwhile and today's chests are all
    // open already, the last one opens again. The gift and the count are saved together.
    static async Task Open()
    {
        // Read before `Trade.Give` raises the count, or the next chest would be picked. With 3
        // left it's 0, with 1 left it's 2.
        var number = Math.Min(WatchLimit - Left, chests.Length - 1);
        RewardData.Item reward = new(Coins, Goods.Ready[number]) { Where = Where };
        Trade.Give([reward], HarrowbyStatus.EARN_AD, with: RewardVideoAds.AddDailyFreeCoinCount);
        // Only shows the gift, which was granted above, so closing this popup loses nothing.
        await ItemAcquisitionPopup.Ask(new([reward], "Daily Gift", chests[number] + "Chest"));
    }
}

/// <summary>The lobby's button for the daily chests.</summary>
public sealed class DailyRewardBoxBadge() : BadgeHandler("img_RedChest_small", "Daily gift")
{
    public override void UpdateActivation()
    {
        // Needs a video that can be shown as well as a chest, so the badge can be hidden while
        // chests are left.
        IsShown = DailyRewardBoxPopup.IsOpen;
        CountDown(static () => Midnight.Left);
        Notice = DailyRewardBoxPopup.Left.ToString();
    }

    protected override void OnClickBadge() => Flow.Run(DailyRewardBoxPopup.AskLater);
}

/// <summary>The store's card for the daily chests, among the coins.</summary>
public sealed class RewardBoxStoreItem : Recycler, ITemplate
{
    readonly NoticeDot left = new() { Right = -12, Top = -12 };

    /// <summary>Told when a chest may have been opened.</summary>
    public Action? OnItemCallback { get; set; }

    public SceneObject Tree() => new Card("card-selected")
    {
        Width = 196, Height = 212,
        Children =
        [
            new Card("well") { Left = 14, Right = 14, Top = 14, Height = 122, TakesTouch = false },
            new Image("img_RedChest_small") { Top = 14, Width = 86, Height = 86, TakesTouch = false },
            new Label("Daily gift", TextStyle.Number.At(24)) { Top = 93, Height = 34 },
            new Button("Free", ButtonStyle.Primary, "icon-video")
            {
                Bottom = 14, Width = 168, Height = 60, TextSize = 28, Name = "DailyBox",
                Clicked = () => Flow.Run(Open),
            },
            left,
        ],
    }.With(this);

    async Task Open()
    {
        await DailyRewardBoxPopup.Ask();
        // Runs whatever the popup answered: its `true` comes only after the last chest and would
        // miss the ones before.
        OnItemCallback?.Invoke();
    }

    public static Element? Take(SceneObject parent, Action changed)
    {
        // `IsOpen` is tested first, so no card is taken from the pool when there's nothing to
        // offer.
        if (!DailyRewardBoxPopup.IsOpen || Pool.GetItem<RewardBoxStoreItem>(nameof(RewardBoxStoreItem), parent) is not { } card)
            return null;
        card.left.Text = DailyRewardBoxPopup.Left.ToString();
        // Assigned, not added, so a card that is used again calls only its latest owner.
        card.OnItemCallback = changed;
        return (Element)card.Object;
    }
}

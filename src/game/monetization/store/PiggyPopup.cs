/*
 * Lets the player see the coin bank and buy its contents, from a popup and a lobby badge that both
 * read `PiggyBankInfo`. The popup opens by itself through `Step` when the level page is entered,
 * or by a click on the badge. `Enter` fills it anew from the bank's state, and `OnClickBuy` leads
 * through `InAppPurchaseEx.PurchaseAsync`, which has the goods granted before it returns true.
 * Only then do coins fly to the top bar, so the flight is mere show and the counts on both sides
 * are set by hand while it lasts.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Rewards;

namespace Glintmoor.Game.Monetization.Store;

/// <summary>Shows how full the coin bank is, and sells it. `Question` is true if the player has just unlocked the bank.</summary>
public sealed class PiggyPopup : Popup<PiggyPopup, bool, bool>
{
    const string Place = "iap_coinbank";
    /// <summary>
    /// Indexed by grade, like `descriptions`: 0 is too little to buy, 1 can be bought, 2 is full. A
    /// new grade needs an entry in both arrays. A bank with 0 coins has its own picture, which
    /// `PictureOf` picks before it looks here.
    /// </summary>
    static readonly string[] pictures = ["icon_coinbank_low", "icon_coinbank_mid", "icon_coinbank_full"];
    static readonly string[] descriptions = ["Keep winning to fill it!", "It can be yours now!", "It's full! Nothing more fits in."];

    readonly Ribbon titleText = new("");
    readonly Image piggyBankIcon = new() { Top = 70, Width = 190, Height = 190, KeepsAspect = true, TakesTouch = false };
    readonly Image sizeUpBadge = new("icon-arrow-up") { X = 92, Top = 72, Width = 66, Height = 66, TakesTouch = false };
    readonly Label sumCoinText = new("", TextStyle.Number.At(54)) { Top = 250 };
    readonly ProgressBar slider = new() { Top = 326, Width = 400 };
    readonly Label minCoinText = new("", TextStyle.Heading.At(20)) { Top = 372 };
    readonly Label maxCoinText = new("", TextStyle.Heading.At(20)) { Top = 372, Width = 400, Align = Align.End };
    readonly Label description = new("", TextStyle.Heading.At(26)) { Top = 404 };
    /// <summary>
    /// Shares its place with `ok`; `Enter` shows just one of the two.
    /// </summary>
    readonly Button buy = new("", ButtonStyle.Gold) { Bottom = 34, Width = 300, Height = 100, Name = "BuyBank" };
    readonly Button ok = new("OK") { Bottom = 34, Width = 260, Height = 100, Name = "OK" };
    readonly RemoveAdsSign removeAdsSign = new() { Right = 22, Bottom = 38 };
    readonly TrackerHandler trackerHandler = new()
    {
        trackerName = "coinbank",
        createObject = static () => new Image("coin01") { Width = 52, Height = 52, TakesTouch = false },
        objCount = 12,
        createDelay = .07f,
        duration = .8f,
        endDelay = 0,
    };

    /// <summary>The picture of a bank with so many coins in it.</summary>
    public static Sprite? PictureOf(int coins) =>
        SpriteCacheHelper.Get(coins == 0 ? "icon_coinbank_empty" : pictures[PiggyBankInfo.GradeOf(coins)]);

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleInformationOnly;

    public override SceneObject Tree()
    {
        buy.Clicked = () => Flow.Run(OnClickBuy);
        ok.Clicked = OnClickClose;
        var rule = $"Clear levels and save bonus coins.\nCollect {PiggyBankInfo.GetMinCoin} or more coins to buy it!";
        var page = Page(500, 620, titleText, true,
            piggyBankIcon, sizeUpBadge, sumCoinText, slider, minCoinText, maxCoinText, description,
            new Label(rule, TextStyle.Body.At(20)) { Top = 442, Width = 440 },
            buy, ok, removeAdsSign).With(trackerHandler);
        // Higher than other pages, like all offers that open by themselves: its button isn't where players click out of habit.
        Panel.AnchoredPosition = new(0, 92);
        return page;
    }

    /// <summary>
    /// After unlocking, the popup only announces the bank and offers OK. Otherwise it offers the
    /// purchase.
    /// </summary>
    protected override void Enter()
    {
        (titleText.Text, titleText.Width) = Question ? ("Coin Bank has opened!", 456) : ("Coin Bank", 400);
        (ok.Active, buy.Active) = (Question, !Question);
        minCoinText.Text = PiggyBankInfo.GetMinCoin.ToString();
        maxCoinText.Text = PiggyBankInfo.GetMaxCoin.ToString();
        // The cast keeps the fraction: dividing whole numbers would give 0 for any minimum below
        // the maximum, and the label would no longer mark where buying begins.
        minCoinText.X = slider.TipAt(PiggyBankInfo.GetMinCoin / (float)PiggyBankInfo.GetMaxCoin) - slider.Size.X / 2;
        var item = HarrowbyInstance.Instance?.GetShopItemByID(PiggyBankInfo.ShopID);
        buy.Text = item?.GetPriceString().Trim() ?? "";
        sizeUpBadge.Active = PiggyBankInfo.IsPiggySizeUp;
        Show(PiggyBankInfo.GetSumCoin);
        ShowOffer();
    }

    /// <summary>
    /// Called on entering and again after a purchase, because button, sign and description all
    /// depend on the grade, which buying can change.
    /// </summary>
    void ShowOffer()
    {
        buy.Enabled = PiggyBankInfo.Grade > 0;
        removeAdsSign.SetUI(buy.Enabled);
        description.Text = descriptions[PiggyBankInfo.Grade];
    }

    void Show(int coins)
    {
        piggyBankIcon.Sprite = PictureOf(coins);
        sumCoinText.Text = coins.ToString();
        // A bank that holds anything fills at least a tenth of the bar, so a few coins don't look
        // like none: 3% is drawn as .1, 50% as .5, and only 0 coins as 0.
        slider.Value = coins == 0 ? 0 : MathF.Max(.1f, coins / (float)PiggyBankInfo.GetMaxCoin);
    }

    /// <summary>Closes the popup, but not while its coins are flying.</summary>
    public override void OnClickClose()
    {
        // False tells the caller that nothing was bought; `OnClickBuy` answers true.
        if (!IsBusy) Answer(false);
    }

    Task OnClickBuy() => Once(async () =>
    {
        if (PiggyBankInfo.Grade == 0) return;
        // Both counts must be read before buying, since the wallet already holds the goods
        // afterwards. The flight below counts down from `coins` and up from `had`.
        var (coins, had) = (PiggyBankInfo.GetSumCoin, Wallet.GetItemCount(Goods.Coin));
        // No picture is passed, so `PurchaseAsync` starts no flight of its own beside the one
        // below. If it fails, it has already told the player why, and this popup stays open.
        if (!await InAppPurchaseEx.PurchaseAsync(PiggyBankInfo.ShopID, Place)) return;
        ShowOffer();
        // While the coins fly out, none of the descriptions is true.
        description.Text = "";
        if (MasterOverlay.Coin is { } bar)
        {
            // Has to come before the flight, or the bar would show the new total before a coin
            // arrives. `Land` ends this.
            bar.HoldBack(coins);
            trackerHandler.FinishEachCallback = arrived =>
            {
                VoskSoundHelper.Play("coin_collect");
                // Multiplying first loses less to rounding: of 1000 coins, 83 have landed after
                // the first of 12 pictures and all 1000 after the twelfth, whereas 1000 / 12 * 12
                // would end at 996.
                var landed = coins * arrived / trackerHandler.objCount;
                Show(coins - landed);
                bar.Show(had + landed);
            };
            await trackerHandler.StartTracking(piggyBankIcon.WorldPosition, bar.IconTransform);
            bar.Land();
        }
        Answer(true);
    });

    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            // Comes first because a newly unlocked bank is shown in any case;
            // `CheckPiggyBankPopup` is then not even called.
            var isNew = PiggyBankInfo.IsClearPiggyBank();
            if (!isNew && !PiggyBankInfo.CheckPiggyBankPopup()) return FlowResult.WorkNothing;
            // The answer isn't needed: bought or not, the flow goes on once the popup is closed.
            await Ask(isNew);
            return FlowResult.GoToNext;
        }
    }
}

/// <summary>The lobby's button for the coin bank.</summary>
public sealed class PiggyBankBadge() : BadgeHandler("icon_coinbank_mid", "Coin bank")
{
    readonly Image sizeUpMark = new("icon-arrow-up") { Position = new(36, 32), Width = 36, Height = 36, TakesTouch = false };

    protected override void OnWake() => Object.Add(sizeUpMark);

    public override void UpdateActivation()
    {
        // Level 10 still hides the badge, level 11 shows it.
        IsShown = DataManager.PlayedMaxLevel > 10;
        Show(PiggyPopup.PictureOf(PiggyBankInfo.GetSumCoin), "Coin bank");
        Info = PiggyBankInfo.IsFull ? "FULL" : PiggyBankInfo.GetSumCoin.ToString();
        Notice = PiggyBankInfo.IsFull ? "" : null;
        sizeUpMark.Active = PiggyBankInfo.IsPiggySizeUp;
    }

    /// <summary>
    /// False opens the popup as an offer with its buy button, not as the news of an unlocked bank.
    /// </summary>
    protected override void OnClickBadge() => Flow.Run(static () => PiggyPopup.Ask(false));
}

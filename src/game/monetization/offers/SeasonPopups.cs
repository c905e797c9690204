/*
 * Announces a season and sells its bundles: a single one through the shared offer popup, and a
 * chain of up to three rows on a page of its own. The nested `Step` classes open these popups when
 * the level page is entered, and the badges open the two bundle popups on a click. The season
 * comes from `SeasonManager.Instance`, and whether a row of the chain was bought from
 * `DataManager.Config`. In the chain, `Enter` gives each row its product and the row before it; a
 * purchase calls back to the popup, which redraws the rows so that the next one unlocks.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Monetization.Store;

namespace Glintmoor.Game.Monetization.Offers;

/// <summary>Tells of a new season, once.</summary>
public sealed class SeasonNewsPopup : Popup<SeasonNewsPopup, bool>
{
    readonly Ribbon title = new("");

    public override SceneObject Tree() => Page(500, 520, title, true,
        new Image("img_christmas_gift") { Top = 66, Width = 210, Height = 210, KeepsAspect = true, TakesTouch = false },
        new Label("A new season has begun!\nIts offers wait for you in the lobby.", TextStyle.Body.At(25))
        {
            Top = 288, Width = 420, Wraps = true,
        },
        new Button("OK") { Bottom = 34, Width = 260, Height = 100, Name = "OK", Clicked = OnClickClose });

    protected override void Enter()
    {
        title.Text = SeasonManager.Instance.NormalBundleEvent?.name ?? "News";
        // Set on opening rather than on closing, so the news counts as seen however the player
        // leaves it, and `Step` passes it over from then on.
        SeasonManager.Instance.HasSeenNewsPopup = true;
    }

    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            // A null `Instance` fails the pattern too, so without a manager the step reports that
            // it did nothing.
            if (SeasonManager.Instance is not { HasNormalBundle: true, HasSeenNewsPopup: false }) return FlowResult.WorkNothing;
            await Ask();
            return FlowResult.GoToNext;
        }

        public Task<FlowResult> OnLevelPageContinue(LevelPage.Parameter parameter) => Task.FromResult(FlowResult.WorkNothing);
    }
}

/// <summary>The season's single bundle.</summary>
public sealed class SeasonNormalBundlePurchasePopup : OfferPopup<SeasonNormalBundlePurchasePopup>
{
    /// <summary>
    /// Needs a `NormalBundleEvent`, since the ids and texts are read from it at once. The time left
    /// is bound to that same event; when it runs out, the base popup's countdown disables the buy
    /// button.
    /// </summary>
    public static Task<bool> Ask()
    {
        var season = SeasonManager.Instance.NormalBundleEvent!;
        return Ask(new(
            season.normalBundleID,
            season.normalBundleHarrowby,
            season.normalBundleTitle,
            "img_popup_bundle",
            "bg_popup_bundle",
            "season_store_bg_item")
        {
            Seal = "350%", Left = season.GetTimeLeft,
        });
    }

    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            if (LevelPage.Visits > 1 && SeasonManager.Instance.IsNormalBundleDue)
            {
                // Marked before the popup opens, so the day counts even if the player closes it
                // without buying.
                SeasonManager.MarkNormalBundleToday();
                await Ask();
            }
            return FlowResult.GoToNext;
        }

        public bool ComesBeforeNext(LevelPage.Parameter won) => SeasonManager.Instance.IsNormalBundleDue;
    }
}

public sealed class SeasonNormalBundleBadge() : BadgeHandler("icon_bundle", "Season")
{
    public override void UpdateActivation()
    {
        IsShown = SeasonManager.Instance is { HasNormalBundle: true, HasBoughtNormalBundle: false };
        if (SeasonManager.Instance.NormalBundleEvent is { } season) CountDown(season.GetTimeLeft);
    }

    protected override void OnClickBadge() => Flow.Run(static () => SeasonNormalBundlePurchasePopup.Ask());
}

/// <summary>Three bundles in a chain: each unlocks the next. If the chain has four, players who have paid before see the larger three.</summary>
public sealed class SeasonSerialBundlePurchasePopup : Popup<SeasonSerialBundlePurchasePopup, bool>
{
    const string DataSetKey = "SerialBundleDataSet", BonusPlace = "season_2022birthday_iap_birthdayofferbonus";
    /// <summary>
    /// The two table numbers are saved in the preferences, so changing them would change choices
    /// already made. They start at 1 because 0 stands for a season without a choice.
    /// </summary>
    const int RowCount = 3, BonusItemCount = 3, StandardTable = 1, SpecialTable = 2;

    readonly Ribbon title = new("");
    readonly Countdown timerText = new(TextStyle.Heading.At(24)) { Ended = "Finished" };
    /// <summary>
    /// The rows start at 96, 282 and 468. Each is 178 high, which leaves a gap of 8.
    /// </summary>
    readonly SeasonSerialBundleItem[] bundles =
        [.. Enumerable.Range(0, RowCount).Select(static i => new SeasonSerialBundleItem(i) { Top = 96 + i * 186 })];
    readonly RemoveAdsSign removeAdsSign = new() { Right = 22, Bottom = 22 };
    readonly Button bonus =
        new(new Image("img_GoldChest_small") { TakesTouch = false }) { Bottom = 18, Width = 104, Height = 104, Name = "Bonus" };
    readonly Label speechBubble = new("Buy all three, and this gift is yours!", TextStyle.Heading.At(20)) { Bottom = 120, Opacity = 0 };

    static SeasonEvent season => SeasonManager.Instance.SerialBundleEvent!;

    /// <summary>
    /// Decides how the chain ends. With a gift, the chain is marked as bought when the gift is
    /// taken in `GetBonus`; without one, `OnSuccessPurchase` marks it after the last purchase. It
    /// looks at all the season's ids, not just the three shown.
    /// </summary>
    static bool HasBonus => season.serialBundleID.Any(static id => id.Contains(SeasonEventEx.BonusChain));

    /// <summary>Which of two sets of products the player sees: "b" for those who have paid before, "a" for others. Chosen once and kept.</summary>
    public static string DataSet
    {
        get
        {
            if (!Preferences.HasKey(DataSetKey)) Preferences.SetString(DataSetKey, DataManager.IsRich ? "b" : "a");
            return Preferences.GetString(DataSetKey);
        }
    }

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;

    public override SceneObject Tree()
    {
        foreach (var row in bundles) row.onSuccessPurchase = OnSuccessPurchase;
        // When the time runs out, the refresh lets `UpdateUI` disable the buy buttons.
        timerText.Finished = Refresh;
        bonus.Clicked = OnClickBonusIcon;
        return Page(560, 740, title, true, [timerText.WithClock(top: 53), .. bundles, bonus, speechBubble, removeAdsSign]);
    }

    /// <summary>
    /// Keeps the order of the season's ids, on which both the choice of three and the unlocking
    /// depend.
    /// </summary>
    public static string[] GetIAPKeys() =>
        DataSet == "b" ? [.. season.serialBundleID.Select(SeasonEventEx.ForPayers)] : [.. season.serialBundleID];

    // The ids of the chain's first three bundles or, for players who have paid before, of the last three. The choice holds all season.
    static string[] ChooseKeys()
    {
        var (keys, tableKey) = (GetIAPKeys(), "SPECIAL_TABLE_" + season.name);
        // The key holds the season's name, so each season gets a choice of its own. With four ids,
        // a player who is `IsRich` now gets the second to the fourth, and others the first to the
        // third. With three ids or fewer the standard table is saved for everyone.
        if (Preferences.GetInt(tableKey) == 0)
            Preferences.SetInt(tableKey, DataManager.IsRich && keys.Length > RowCount ? SpecialTable : StandardTable);
        return [.. Preferences.GetInt(tableKey) == SpecialTable ? keys.TakeLast(RowCount) : keys.Take(RowCount)];
    }

    protected override void Enter()
    {
        title.Text = season.name;
        timerText.Show(season.GetTimeLeft);
        var keys = ChooseKeys();
        for (var i = 0; i < bundles.Length; i++)
        {
            bundles[i].Active = i < keys.Length;
            // The first row has no prerequisite and so is never locked. With only two ids the
            // third row is hidden, and neither `Refresh` nor `IsFinished` counts it.
            if (i < keys.Length) bundles[i].Init(keys[i], i > 0 ? bundles[i - 1] : null);
        }
        // Must come before the height is set, since it decides whether the gift and the sign are
        // active, and the panel is taller if either is.
        Refresh();
        Panel.Height = bonus.Active || removeAdsSign.Active ? 762 : 688;
    }

    bool IsFinished => bundles.Where(static b => b.Active).All(static b => b.IsPurchased);

    void Refresh()
    {
        foreach (var row in bundles.Where(static b => b.Active)) row.UpdateUI();
        removeAdsSign.SetUI(true);
        bonus.Active = HasBonus;
    }

    void OnSuccessPurchase()
    {
        // Comes first, so that the next row unlocks even when the chain goes on or a gift is still
        // to be taken.
        Refresh();
        if (HasBonus || !IsFinished) return;
        // Set before the pause, so the chain counts as bought even if the popup goes away within
        // those two seconds.
        SeasonManager.Instance.HasBoughtSerialBundle = true;
        Flow.Run(this, async () =>
        {
            await Wait.Seconds(2);
            Answer(true);
        });
    }

    // ---- The gift at the end ----

    void OnClickBonusIcon()
    {
        // Before the chain is finished, a click only shows the hint, for 2.4 seconds in all.
        // Clicks during that time do nothing, since the bubble's opacity isn't 0 then.
        if (IsFinished) Flow.Run(GetBonus);
        else if (speechBubble.Opacity == 0)
            _ = TweenVerbs.Sequence(speechBubble)
                .Append(speechBubble.FadeTo(1, .25))
                .AppendInterval(2)
                .Append(speechBubble.FadeTo(0, .15));
    }

    // Grants the gift. The mark that it was taken is saved in the same write.
    async Task GetBonus()
    {
        // Keeps the gift from being granted twice: once the mark is set, another click ends here.
        if (SeasonManager.Instance.HasBoughtSerialBundle) return;
        RewardData.Item[] gifts =
            [.. Goods.Boosters.Select(static id => new RewardData.Item(0, id) { itemCount = BonusItemCount, Where = BonusPlace })];
        Trade.Give(gifts, HarrowbyStatus.EARN_IAP, with: static () => SeasonManager.Instance.HasBoughtSerialBundle = true);
        // The gifts are granted before this popup opens, so the grant doesn't depend on how it's
        // closed.
        await ItemAcquisitionPopup.Ask(new(gifts, season.name, "GoldChest"));
        Answer(true);
    }

    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            if (LevelPage.Visits <= 1 || !SeasonManager.Instance.IsSerialBundleDue) return FlowResult.WorkNothing;
            SeasonManager.MarkSerialBundleToday();
            // A finished chain isn't shown again, but the day is marked all the same.
            if (!SeasonManager.Instance.HasBoughtSerialBundle) await Ask();
            return FlowResult.GoToNext;
        }

        public bool ComesBeforeNext(LevelPage.Parameter won) => SeasonManager.Instance.IsSerialBundleDue;
    }
}

/// <summary>One bundle of the chain.</summary>
public sealed class SeasonSerialBundleItem : Element
{
    readonly int number;
    readonly Label coin = new("", TextStyle.Number.At(34)), lockText = new("", TextStyle.Label.At(20)) { Wraps = true, Width = 250 };
    readonly GoodsView[] items = [.. Enumerable.Range(0, 4).Select(static _ => new GoodsView())];
    readonly Image icon, purchased = new("icon-check") { Right = 62, Bottom = 16, Width = 64, Height = 64, TakesTouch = false };
    readonly Button buyButton = new("", ButtonStyle.Gold) { Right = 16, Bottom = 14, Width = 180, Height = 62, TextSize = 28 };
    readonly Element lockSceneObject;
    SeasonSerialBundleItem? prerequisite;

    public Action? onSuccessPurchase { get; set; }
    string iapKey = "";

    public SeasonSerialBundleItem(int number)
    {
        this.number = number;
        (Width, Height) = (520, 178);
        icon = new Image($"img_serial_{number + 1}") { Left = 14, Width = 137, Height = 145, KeepsAspect = true, TakesTouch = false };
        var padlock = new Image("lock") { Width = 40, Height = 40, TakesTouch = false };
        lockSceneObject = new Element
        {
            Right = 16, Bottom = 14, Width = 330, Height = 62,
            Children = [new Row { Spacing = 8, Children = [padlock, lockText] }],
        };
        buyButton.Clicked = () => Flow.Run(Buy);
        Add(new Card("bg_item_serial") { Stretch = true, TakesTouch = false });
        Add(icon);
        var coins = new Image("coin01") { Width = 48, Height = 48, TakesTouch = false };
        Add(new Card("bg_bundle_item")
        {
            Left = 156, Right = 14, Top = 14, Height = 82, TakesTouch = false,
            Children = [new Row { Spacing = 7, Children = [coins, coin, .. items] }],
        });
        foreach (var part in new Element[] { purchased, buyButton, lockSceneObject }) Add(part);
    }

    public bool IsPurchased => DataManager.Config.Get(iapKey, 0) == 1;
    /// <summary>
    /// Looks only at the row directly before. As that row was locked until its own predecessor was
    /// bought, the chain holds from the top down.
    /// </summary>
    bool IsLocked => prerequisite is { IsPurchased: false };

    public void Init(string iapKey, SeasonSerialBundleItem? prerequisite)
    {
        (this.iapKey, this.prerequisite, buyButton.Name) = (iapKey, prerequisite, iapKey);
        var item = HarrowbyInstance.Instance?.GetShopItemByID(iapKey);
        coin.Text = (item?.Coins ?? 0).ToString("n0", CultureInfo.CurrentCulture);
        GoodsView.ShowAll(items, item);
        InAppPurchaseEx.UpdateItemServerPrice(item, buyButton.GetInChildren<Label>());
        // `number` counts from 0, so it names the row above as the player counts: the third row
        // has 2 and asks for offer 2.
        lockText.Text = $"Purchase offer {number} to unlock this offer!";
    }

    public void UpdateUI()
    {
        // Just one of the three shows: the check mark if bought, otherwise the padlock or the
        // button. A bought row never shows the padlock, even if the row before it isn't bought.
        purchased.Active = IsPurchased;
        lockSceneObject.Active = IsLocked && !IsPurchased;
        buyButton.Active = !IsPurchased && !IsLocked;
        // Without a season event the time left is null, and the comparison is false, so the button
        // is disabled.
        buyButton.Enabled = SeasonManager.Instance.SerialBundleEvent?.GetTimeLeft() > TimeSpan.Zero;
    }

    async Task Buy()
    {
        if (IsLocked || IsPurchased) return;
        var place = SeasonManager.Instance.SerialBundleEvent!.serialBundleHarrowby;
        // Calls back only after a successful purchase; the popup then redraws every row, not just
        // this one. A cancelled or failed one leaves the row as it was.
        if (await InAppPurchaseEx.PurchaseAsync(iapKey, place, icon)) onSuccessPurchase?.Invoke();
    }
}

public sealed class SeasonSerialBundleBadge() : BadgeHandler("img_serial_3", "Season")
{
    static readonly string[] christmasOffers =
        ["merrychristmasoffer", "happychristmasoffer", "hollyjollychristmasoffer", "miraclechristmasoffer"];

    // True once the player has bought three of the four Christmas offers. The badge is hidden then.
    static bool IsPurchasedChristmasOffer =>
        SeasonManager.Instance.IsChristmas && christmasOffers.Count(static id => DataManager.Config.Get(id, 0) == 1) >= 3;

    public override void UpdateActivation()
    {
        // `HasSerialBundle` is tested first, because the event is read right after it without a
        // null check.
        IsShown = SeasonManager.Instance is { HasSerialBundle: true, HasBoughtSerialBundle: false } seasons
            && seasons.SerialBundleEvent!.HasUnlock() && !IsPurchasedChristmasOffer;
        if (SeasonManager.Instance.SerialBundleEvent is { } season) CountDown(season.GetTimeLeft);
    }

    protected override void OnClickBadge() => Flow.Run(SeasonSerialBundlePurchasePopup.Ask);
}

/*
 * Sells the running event's bundle and its serial chain, and records in Preferences what has been
 * bought. Init sorts the event's items and names their products; popups, badge and store entry
 * then reach them through NewSeasonEventManager.Store. The keys of bought goods begin with a
 * season string, so each season counts separately. BeginPurchase must come before a purchase: the
 * place it returns later tells OnBoughtBundle or OnBoughtSerial which season to credit. In the
 * chain's popup, each item reports a finished attempt to the popup, which redraws the active items
 * from the stored state.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Offers;
using Glintmoor.Game.Monetization.Store;

namespace Glintmoor.Game.Events.Season;

/// <summary>What an event sells: one bundle, and a chain in which each opens the next. Every event sells them anew.</summary>
public sealed class SeasonEventIAPController
{
    public const string BundleId = "seasonalbundle1", SerialId = "seasonalserial";
    /// <summary>
    /// The number of rows that the chain's popup builds. A shorter chain leaves the remaining rows
    /// inactive.
    /// </summary>
    public const int SerialCount = 3;
    const string From = "seasonevent_", dateKey = "SEASON_EVENT_SAVED_DATE_KEY", BuyingKey = "SEASON_EVENT_BUYING";

    /// <summary>
    /// Read at each use, so the keys built from it follow the season that the manager reports at
    /// that moment.
    /// </summary>
    static string info => NewSeasonEventManager.Instance.SeasonInfo;

    /// <summary>
    /// Null when the event has no item of type BUNDLE; IsBundleOnSale is false then.
    /// </summary>
    public SeasonStoreItem? seasonBundleItem { get; private set; }
    public SeasonStoreItem[] serialBundleItemArray { get; private set; } = [];

    public void Init(SeasonEventData data)
    {
        seasonBundleItem = Array.Find(data.StoreItemArray, static i => i.type == SeasonStoreItem.Type.BUNDLE);
        // Ids that differ just in their last digit sort in the order of Number, which reads that
        // digit. Position 0 then holds number 1, as the popup's rows and the check for a finished
        // chain expect.
        serialBundleItemArray = [.. data.StoreItemArray
            .Where(static i => i.type == SeasonStoreItem.Type.SERIAL)
            .OrderBy(static i => i.ItemId, StringComparer.Ordinal)];
        // A bundle is named after the event and its own ItemName isn't used here; a serial item
        // keeps its ItemName.
        foreach (var item in data.StoreItemArray)
            ShopItem.Call(item.ItemId, item.type == SeasonStoreItem.Type.BUNDLE ? data.Name + " Bundle" : item.ItemName);
    }

    // ---- What is bought ----

    static string BundleKey(string season) => season + "_Bundle_Purchased";
    /// <summary>
    /// Formatted without the device's culture, so the key stays the same when the language changes.
    /// Season "S" and number 2 give "S_Serial_2_Purchased".
    /// </summary>
    static string SerialKey(string season, int number) => FormattableString.Invariant($"{season}_Serial_{number}_Purchased");
    static string NextKey(string season) => season + "_Purchased_Bundle_index";

    public bool BundlePurchased => Preferences.GetInt(BundleKey(info)) == 1;
    public bool IsSerialBundlePurchased(int number) => Preferences.GetInt(SerialKey(info, number)) == 1;
    /// <summary>
    /// Counts from 1, unlike an array index. With nothing stored it is 1, which puts the first
    /// bundle on offer.
    /// </summary>
    public int CurrentPurchasableSerialIndex => Preferences.GetInt(NextKey(info), 1);
    /// <summary>
    /// With three items, buying the third stores 4, and 4 &gt; 3 ends the chain. An empty chain is
    /// finished at once, as 1 &gt; 0.
    /// </summary>
    public bool AlreadyPurchasedAllSerialItem => CurrentPurchasableSerialIndex > serialBundleItemArray.Length;

    /// <summary>Whether there's something left of the chain, and time to buy it.</summary>
    public bool IsSerialOnSale => !NewSeasonEventManager.Instance.IsOver && !AlreadyPurchasedAllSerialItem;

    /// <summary>Whether the player can buy the event's bundle now.</summary>
    public bool IsBundleOnSale => NewSeasonEventManager.Instance.IsAvailable && seasonBundleItem != null && !BundlePurchased;

    /// <summary>
    /// Stores the event's name before a purchase, and returns it as the purchase's `place`.
    /// The goods may only be delivered after a restart, when another event runs.
    /// </summary>
    public static string BeginPurchase()
    {
        // Skips the write if this season is already stored.
        if (Preferences.GetString(BuyingKey) != info) Preferences.SetString(BuyingKey, info);
        return From + info;
    }

    /// <summary>
    /// Cuts the season out of a place made by BeginPurchase: "seasonevent_S" gives "S". Any other
    /// place falls back to the season stored last, and to the current one if none is stored.
    /// </summary>
    static string SeasonOf(string place) =>
        place.StartsWith(From, StringComparison.Ordinal) ? place[From.Length..] : Preferences.GetString(BuyingKey, info);

    /// <summary>Called within the write that saves the purchase, like `OnBoughtSerial`.</summary>
    public static void OnBoughtBundle(string place) => Preferences.SetInt(BundleKey(SeasonOf(place)), 1);

    public static void OnBoughtSerial(int number, string place)
    {
        var season = SeasonOf(place);
        Preferences.SetInt(SerialKey(season, number), 1);
        // The maximum keeps the chain from moving back when a lower number is delivered late or
        // twice. If 3 is stored and bundle 1 arrives, max(2, 3) leaves 3.
        Preferences.SetInt(NextKey(season), Math.Max(number + 1, Preferences.GetInt(NextKey(season), 1)));
    }

    /// <summary>
    /// Throws the same exception whether the shop has no instance or doesn't know the id, so
    /// callers never get null.
    /// </summary>
    public static ShopItem GetShopItem(SeasonStoreItem item) =>
        HarrowbyInstance.Instance?.GetShopItemByID(item.ItemId) ?? throw new InvalidOperationException("Seasonal Bundle Product is null");

    /// <summary>Returns true if the player has bought the item. Its goods then fly from `picture`.</summary>
    public static async Task<bool> PurchaseSeasonIAP(string shopItemId, SceneObject picture, Action? landed = null) =>
        !ScreenLock.IsLock && await InAppPurchaseEx.PurchaseAsync(shopItemId, BeginPurchase(), picture, landed);

    // ---- Popups ----

    public void OpenBundlePopup() => Flow.Run(SeasonEventBundlePopup.Offer);

    public void OpenSerialBundlePopup(bool withPending) =>
        Flow.Run(withPending ? SeasonEventSerialBundlePopup.AskLater : SeasonEventSerialBundlePopup.Ask);

    /// <summary>
    /// A fixed pattern and the invariant culture make equal days equal strings, whatever calendar
    /// the device uses.
    /// </summary>
    static string today => Midnight.Today.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    public static bool TodayHaveShownBundlePopup => Preferences.GetString(dateKey) == today;

    /// <summary>Offers the bundle at most once a day, and not in the first two visits to the lobby.</summary>
    public async Task TodayShowBundle()
    {
        // These exits leave the stored date alone, so an offer held back now can still come later
        // the same day.
        if (TodayHaveShownBundlePopup || LevelPage.Visits < 3 || !IsBundleOnSale) return;
        // Stored before the popup opens: a second call while it's open stops at the first check,
        // and declining uses up the day's offer too.
        Preferences.SetString(dateKey, today);
        await SeasonEventBundlePopup.Offer();
    }
}

/// <summary>Offers the event's bundle.</summary>
public sealed class SeasonEventBundlePopup : OfferPopup<SeasonEventBundlePopup>
{
    readonly Image decoration = new() { Top = -104, TakesTouch = false };

    static NewSeasonEventManager manager => NewSeasonEventManager.Instance;

    protected override bool OffersAgain => false;

    /// <summary>
    /// Needs an event with a bundle, as a null seasonBundleItem would throw here. TodayShowBundle
    /// makes sure of it through IsBundleOnSale.
    /// </summary>
    public static Task<bool> Offer()
    {
        var theme = manager.Theme;
        // BeginPurchase runs as the popup opens, not at the tap on the price, so the purchase is
        // tied to the season in which it was offered.
        return Ask(new(
            manager.Store.seasonBundleItem!.ItemId,
            SeasonEventIAPController.BeginPurchase(),
            SeasonEventIAPController.GetShopItem(manager.Store.seasonBundleItem!).Title,
            theme.NameOf(Defines.BUNDLE_POPUP_ICON),
            theme.NameOf(Defines.BUNDLE_POPUP_FRAME),
            theme.NameOf(Defines.STORE_ITEM_FRAME))
        {
            Left = static () => manager.RemainTime,
        });
    }

    public override SceneObject Tree()
    {
        var tree = base.Tree();
        // Relies on the base tree having an element named "Root" and, below, a RemoveAdsSign;
        // without either, building the popup throws.
        tree.Find("Root")!.Add(decoration);
        // Keeps the sign off the decoration in the page's corners.
        var sign = tree.GetInChildren<RemoveAdsSign>()!;
        (sign.Right, sign.Bottom) = (22, 66);
        return tree;
    }

    /// <summary>
    /// The art is set on entering and not in Tree, so it's taken from the theme current at that
    /// time.
    /// </summary>
    protected override void Enter()
    {
        base.Enter();
        decoration.Sprite = manager.Theme.Get(Defines.TITLE_DECO);
    }

    public sealed class Step : IPopupFlow
    {
        /// <summary>
        /// Holds the lobby's flow until the manager's check is done, then goes on to the next step
        /// whatever the player chose.
        /// </summary>
        public async Task<FlowResult> OnLevelPageEnter()
        {
            await manager.CheckTodayShownBundle();
            return FlowResult.GoToNext;
        }

        /// <summary>Offers nothing between two levels.</summary>
        public Task<FlowResult> OnLevelPageContinue(LevelPage.Parameter parameter) => Task.FromResult(FlowResult.GoToNext);
    }
}

/// <summary>The event's bundle at the lobby's edge.</summary>
public sealed class SeasonEventBundleBanner() : BadgeHandler(Defines.BUNDLE_BANNER, "Bundle")
{
    static NewSeasonEventManager manager => NewSeasonEventManager.Instance;

    public override void UpdateActivation()
    {
        IsShown = manager.Store.IsBundleOnSale;
        Show(manager.Theme.Get(Defines.BUNDLE_BANNER), "Bundle");
    }

    protected override void OnClickBadge() => manager.OpenBundlePopup();
}

/// <summary>The event's bundle in the store.</summary>
public sealed class StoreSeasonEventItem : StoreSpecialItem
{
    static NewSeasonEventManager manager => NewSeasonEventManager.Instance;

    protected override BundleLook LookOf(ShopItem item) => new(
        item.Title,
        manager.Theme.NameOf(Defines.STORE_BUNDLE_ICON),
        manager.Theme.NameOf(Defines.STORE_BUNDLE_FRAME),
        manager.Theme.NameOf(Defines.STORE_ITEM_FRAME))
    {
        Left = static () => manager.RemainTime,
    };

    /// <summary>
    /// Reading this also writes: BeginPurchase stores the current season for the delivery.
    /// </summary>
    protected override string Place => SeasonEventIAPController.BeginPurchase();
}

/// <summary>Bundles that unlock one another.</summary>
public sealed class SeasonEventSerialBundlePopup : Popup<SeasonEventSerialBundlePopup, bool>, IPurchaseListener
{
    readonly Ribbon title = new("");
    readonly Image decoration = new() { Top = -92, TakesTouch = false };
    readonly Countdown timerText = new(TextStyle.Heading.At(24));
    /// <summary>
    /// The rows start at 100, 316 and 532. Each is 194 high, which leaves gaps of 22 and ends the
    /// last at 726, within the page's 748.
    /// </summary>
    readonly SeasonEventSerialBundleItem[] bundleItems = [.. Enumerable.Range(0, SeasonEventIAPController.SerialCount)
        .Select(static i => new SeasonEventSerialBundleItem { Top = 100 + i * 216 })];

    static NewSeasonEventManager manager => NewSeasonEventManager.Instance;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;

    public override SceneObject Tree()
    {
        // The end of the countdown redraws the rows as a purchase does, since Redraw disables the
        // buy buttons once the event is over.
        timerText.Finished = OnCompletePurchase;
        return Page(560, 748, title, true, [decoration, timerText.WithClock(top: 56), .. bundleItems]);
    }

    protected override void Enter()
    {
        title.Text = manager.SeasonEventName + " bundle";
        decoration.Sprite = manager.Theme.Get(Defines.TITLE_DECO);
        timerText.Show(static () => manager.RemainTime);
        var items = manager.Store.serialBundleItemArray;
        for (var i = 0; i < bundleItems.Length; i++)
        {
            bundleItems[i].Active = i < items.Length;
            // The previous item's name goes into the hint of a locked row. The first row has no
            // predecessor and gets an empty name.
            if (i < items.Length) bundleItems[i].Init(this, items[i], i > 0 ? items[i - 1].ItemName : "");
        }
    }

    /// <summary>
    /// Redraws all active rows, because one purchase changes two of them: the bought one and the
    /// one it unlocks.
    /// </summary>
    public void OnCompletePurchase()
    {
        foreach (var item in bundleItems.Where(static i => i.Active)) item.Redraw(true);
    }

    /// <summary>Does nothing while a purchase is running.</summary>
    public override void OnClickClose()
    {
        if (!Array.Exists(bundleItems, static i => i.IsBuying)) Answer(true);
    }
}

public interface IPurchaseListener
{
    /// <summary>
    /// Called after an attempt that ended without an exception, even if nothing was bought, so read
    /// the stored state instead of assuming success.
    /// </summary>
    void OnCompletePurchase();
}

/// <summary>One bundle of the event's chain.</summary>
public sealed class SeasonEventSerialBundleItem : Element
{
    readonly Card frame = new(Defines.SERIAL_ITEM_FRAME) { Stretch = true, TakesTouch = false };
    readonly Card titleBackground = new(Defines.SERIAL_ITEM_TITLE) { Left = 164, Top = -8, Width = 300, Height = 50, TakesTouch = false };
    readonly Label titleText = new("", TextStyle.Label.At(25)) { Left = 164, Top = -2, Width = 300, Height = 34 };
    readonly Label coins = new("", TextStyle.Number.At(32));
    readonly Image picture = new() { Left = 9, Width = 152, Height = 160, KeepsAspect = true, TakesTouch = false };
    readonly Card field = new(Defines.STORE_ITEM_FRAME) { Left = 164, Right = 16, Top = 45, Height = 67, TakesTouch = false };
    readonly GoodsView[] goods = [.. Enumerable.Range(0, 3).Select(static _ => new GoodsView { Scale = new(.86f) })];
    readonly Button buy = new("", ButtonStyle.Gold) { Right = 18, Bottom = 16, Width = 186, Height = 64, TextSize = 28 };
    readonly Image padlock = new("lock") { Left = 172, Bottom = 20, Width = 54, Height = 54, TakesTouch = false };
    readonly Image purchased = new("icon-check") { Right = 28, Bottom = 14, Width = 70, Height = 70, TakesTouch = false };
    readonly Label hint =
        new("", TextStyle.Label.At(19)) { Left = 232, Right = 20, Bottom = 16, Height = 62, Align = Align.Start, Wraps = true };
    readonly Label thanks = new("Purchased!", TextStyle.Label.At(24)) { Left = 176, Bottom = 32, Height = 34, Align = Align.Start };
    IPurchaseListener? listener;
    /// <summary>
    /// Until Init runs, the id "0" gives Number 0. The purchasable index starts at 1, so a tap does
    /// nothing. An empty id would make Number throw.
    /// </summary>
    SeasonStoreItem item = new("0", default, "");

    static SeasonEventIAPController store => NewSeasonEventManager.Instance.Store;

    /// <summary>
    /// While this is true for any row, the popup ignores its close button.
    /// </summary>
    public bool IsBuying { get; private set; }

    public SeasonEventSerialBundleItem()
    {
        (Width, Height) = (520, 194);
        buy.Clicked = () => Flow.Run(OnClickPurchaseButton);
        field.Add(new Row
        {
            Spacing = 8,
            Children = [new Image("coin01") { Width = 46, Height = 46, TakesTouch = false }, coins, .. goods],
        });
        foreach (var part in new Element[] { frame, field, picture, titleBackground, titleText, buy, padlock, purchased, hint, thanks })
            Add(part);
    }

    /// <summary>
    /// Runs for each active row whenever the popup is entered, so it must reset what an earlier
    /// event left in the row. Throws if the shop doesn't know the item.
    /// </summary>
    public void Init(IPurchaseListener listener, SeasonStoreItem item, string prevItemName)
    {
        (this.listener, this.item, IsBuying) = (listener, item, false);
        var (theme, product) = (NewSeasonEventManager.Instance.Theme, SeasonEventIAPController.GetShopItem(item));
        frame.Sprite = theme.NameOf(Defines.SERIAL_ITEM_FRAME);
        titleBackground.Sprite = theme.NameOf(Defines.SERIAL_ITEM_TITLE);
        field.Sprite = theme.NameOf(Defines.STORE_ITEM_FRAME);
        picture.Sprite = theme.Get(item.Number switch
        {
            1 => Defines.SERIAL_ITEM_ICON_1,
            2 => Defines.SERIAL_ITEM_ICON_2,
            _ => Defines.SERIAL_ITEM_ICON_3,
        });
        (titleText.Text, buy.Name) = (item.ItemName, item.ItemId);
        hint.Text = $"Purchase <color=yellow>{prevItemName}</color> to unlock this offer!";
        InAppPurchaseEx.UpdateItemServerPrice(product, buy.GetInChildren<Label>());
        // Uses the player's culture, as this number is for reading; the stored keys use the
        // invariant one.
        coins.Text = product.Coins.ToString("n0", CultureInfo.CurrentCulture);
        GoodsView.ShowAll(goods, product);
        // Draws without animation, since differences from the row's earlier content aren't
        // something the player has just caused.
        Redraw(false);
    }

    /// <summary>Shows the bundle as bought, on offer or locked. `isSeen` animates what changes, as the player is looking.</summary>
    public void Redraw(bool isSeen)
    {
        Debugger.Debug(FormattableString.Invariant($"Purchase {store.CurrentPurchasableSerialIndex}  Curr {item.Number}"));
        // Must be read before the lines below overwrite both flags, as the animations depend on
        // what has changed.
        var (wasOnOffer, wasBought) = (buy.Active, purchased.Active);
        purchased.Active = thanks.Active = store.IsSerialBundlePurchased(item.Number);
        // A row is bought, on offer or locked, never two at once. After the first purchase the
        // index is 2: row 1 shows the check mark, row 2 the button and row 3 the padlock.
        buy.Active = !purchased.Active && item.Number == store.CurrentPurchasableSerialIndex;
        buy.Enabled = !NewSeasonEventManager.Instance.IsOver;
        padlock.Active = hint.Active = !purchased.Active && !buy.Active;
        picture.Opacity = padlock.Active ? .75f : 1;
        if (!isSeen) return;
        // The check mark shrinks into place from double size, while the button grows from nothing.
        if (purchased.Active && !wasBought) Pop(purchased, 2);
        if (buy.Active && !wasOnOffer) Pop(buy, 0);
    }

    static void Pop(Element part, float from)
    {
        part.Scale = new(from);
        part.ScaleTo(1, .3).SetEase(Ease.OutBack);
    }

    async Task OnClickPurchaseButton()
    {
        // Stops a second tap during a purchase, and a tap on a bundle whose turn it isn't.
        if (IsBuying || item.Number != store.CurrentPurchasableSerialIndex) return;
        IsBuying = true;
        // The result isn't needed, since the redraw reads what was stored. The finally block
        // matters: if IsBuying stayed true after an exception, the popup could no longer be closed
        // with its button.
        try { await SeasonEventIAPController.PurchaseSeasonIAP(item.ItemId, picture); }
        finally { IsBuying = false; }
        listener?.OnCompletePurchase();
    }
}

using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Rewards;
using Pf = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Monetization.Store;

/// <summary>The list of the store: what this player is offered now. It begins short; a button brings the rest.</summary>
public sealed class StoreComponentHandler : ScrollView
{
    public enum DISPLAY_MODE { SHORT, LONG }

    const int FewSpecials = 2, FewCards = 3, PerRow = 3, MostComing = 8;
    const float Gap = 4, RowHeight = StoreItem.Height + 24, MoreHeight = 64, Foot = 24, Appearing = .04f, Glides = .25f;

    // Ids of offers that come and go, in the order of the list. After them it has the bundles of the jewels in `rising`, then `coins`.
    static readonly string[] timed =
    [
        MegaSaleManager.BundleID, SeasonBundle, "seasonalbundle1", "magicticketvol2",
        "starterbundle", "weekendbundle1", "weekendbundle2",
    ];
    static readonly string[] rising = ["crystal", "amethyst", "ruby", "emerald", "sapphire", "diamond"];
    static readonly string[] coins = ["70coins", "new350coins", "new700coins", "new1750coins", "new3500coins", "new7000coins"];

    public static readonly string[] SHOP_ITEM_KEYS = [.. timed, .. rising.Select(Bright), "adsfree2", DailyBox, .. coins];
    public static readonly string[] WHALE_USER_SHOP_ITEM_KEYS_FOLDED =
    [
        .. timed,
        .. new[] { "ruby", "emerald", "crystal", "amethyst", "sapphire", "diamond" }.Select(Bright),
        "adsfree2", DailyBox,
        coins[2], coins[3], coins[0], coins[1], coins[4], coins[5],
    ];
    public static readonly string[] WHALE_USER_SHOP_ITEM_KEYS_OPENED =
        [.. timed, .. rising.Reverse().Select(Bright), "adsfree2", DailyBox, .. coins];

    // Entries of the lists that are no items of the catalogue: the daily chests, and the bundle of whatever season runs.
    const string DailyBox = "7", SeasonBundle = "seasonnormaliap";

    static string Bright(string jewel) => $"bright{jewel}bundle";

    readonly List<SceneObject> poolItems = [];
    readonly float top;
    DISPLAY_MODE displayMode;
    float height;
    int specials, normals, purchasesBefore;

    /// <summary>The first card stands `top` units below the list's upper edge.</summary>
    public StoreComponentHandler(float top) : base(new Element { Name = "Cards" }) => this.top = top;

    /// <summary>The width of the shelves on which the coins' cards stand.</summary>
    public float ShelfWidth { get; init; } = Screen.Widest;

    /// <summary>Told each time the cards have found their places.</summary>
    public Action? Arranged { get; set; }

    // Whether the player had bought anything before the store opened. It's only read then, so that a purchase doesn't change
    // the order of the list.
    bool isRich;

    string[] Keys(DISPLAY_MODE mode) =>
        !isRich ? SHOP_ITEM_KEYS
            : mode == DISPLAY_MODE.LONG ? WHALE_USER_SHOP_ITEM_KEYS_OPENED
            : WHALE_USER_SHOP_ITEM_KEYS_FOLDED;

    // ---- Coming and going ----

    /// <summary>Called when the lobby or the store's popup opens. Players who buy something after that aren't reminded of gifts when they leave.</summary>
    public void Begin() => purchasesBefore = Pf.TotalPurchaseCount;

    public void StoreOpen()
    {
        isRich = DataManager.IsRich;
        Forget();
        ClearItems();
        Midnight.Passed += Refresh;
        PopupEvent.OnDidLeave += Renew;
        displayMode = DISPLAY_MODE.SHORT;
        Refresh();
        Offset = default;
    }

    /// <summary>Called when the player leaves the store. Its cards stay until `ClearItems`, as they can still be seen.</summary>
    public void StoreClose()
    {
        Forget();
        if (!PopupHelper.IsPopupOpen()) Flow.Run(RemindAtHome);
    }

    void Forget()
    {
        Midnight.Passed -= Refresh;
        PopupEvent.OnDidLeave -= Renew;
    }

    // A popup in front may have sold what can be had only once.
    void Renew()
    {
        if (IsActive) Refresh();
    }

    // Reminds players who leave the store without buying anything of the daily gift. Not too often, not over another page that they have
    // just chosen, and not if they have opened the gifts in the store.
    async Task RemindAtHome()
    {
        // Until the next tick the store is still the current tab.
        await Wait.Tick();
        // True if the player has begun something else, or has come back to the store.
        static bool HasGoneOn() => !LevelPage.IsCurrent || LevelPage.coreFlowPage is { Current: CoreFlowPageType.Store }
            || LevelPage.coreFlowPage is { IsHome: true } && PopupHelper.IsPopupOpen();
        await Wait.Until(static () => LobbyRest.IsIdle || HasGoneOn());
        var isDue = Pf.TotalPurchaseCount == purchasesBefore && DailyRewardBoxPopup.IsOpen && DailyRewardBoxPopup.IsFreeCoinPopupShowTime();
        if (LobbyRest.IsIdle && isDue) await DailyRewardBoxPopup.Ask();
    }

    public void ClearItems()
    {
        foreach (var item in poolItems)
        {
            // The item may still be moving to its place.
            Tweens.Current.KillTarget(item);
            item.Opacity = 1;
            Pool.AbandonImmediate(item);
        }
        poolItems.Clear();
    }

    /// <summary>Asks the platform's store for lasting purchases. The list shows no button for it, since each start asks, too.</summary>
    public async Task OnClickRestore()
    {
        using (new ScreenMultiLock("Loading"))
            if (!(await Harrowby.Restore()).ok) return;
        Preferences.SetInt("PellorinPlatform.Harrowby.Restored", 1);
        Refresh();
    }

    // ---- The list ----

    public void Refresh()
    {
        var before = Cards.ToDictionary(static c => c.Id, static c => c.Card.WorldPosition);
        ClearItems();
        (height, specials, normals) = (top, 0, 0);
        List<Element> packs = [];
        var hasMore = false;
        foreach (var key in Keys(displayMode))
        {
            hasMore = displayMode == DISPLAY_MODE.SHORT && normals == FewCards;
            if (hasMore) break;
            if (key == DailyBox)
            {
                if (RewardBoxStoreItem.Take(Content, Refresh) is { } card) AddPack(card, packs);
            }
            else if (key == SeasonBundle)
            {
                if (SeasonManager.Instance.NormalBundleOnSale is { } id && Product(id) is { } item && HasRoom) PlaceBundle(item);
            }
            else if (InAppPurchaseEx.Features.TryGetValue(key, out var feature))
            {
                if (Product(key) is { } special && HasRoom && feature.IsOnSale()) PlaceBundle(special, feature.Card);
            }
            else if (Product(key) is { } item) Add(item, packs);
        }
        foreach (var row in packs.Chunk(PerRow)) PlaceRow(row);
        if (hasMore) PlaceMore();
        Content.Size = new(640, height + Foot);
        Arranged?.Invoke();
        Appear(before);
    }

    static ShopItem? Product(string id) => HarrowbyInstance.Instance?.GetShopItemByID(id) is { enabled: true } item ? item : null;

    bool HasRoom => displayMode == DISPLAY_MODE.LONG || specials < FewSpecials;

    void PlaceBundle(ShopItem item, string card = nameof(StoreSpecialItem))
    {
        specials++;
        Place(Take<StoreCard>(item, card));
    }

    void Add(ShopItem item, List<Element> packs)
    {
        if (BundleLook.StoreSpecialItemSetUpStrategies.ContainsKey(item.id))
        {
            if (HasRoom && IsOffered(item.id)) PlaceBundle(item);
        }
        else if (item.id == "adsfree2")
        {
            if (AdManager.IsAdsFreeForSale) Place(Take<StoreAdsFreeItem>(item));
        }
        else AddPack(Take<StoreItem>(item), packs);
    }

    static bool IsOffered(string bundle) => bundle switch
    {
        MegaSaleManager.BundleID => MegaSaleManager.IsMegaSalePromotionTime(),
        "starterbundle" => !PackSaleHelper.IsStarterBundleBought,
        "weekendbundle1" or "weekendbundle2" => PackSaleHelper.IsWeekendDay && bundle == PackSaleHelper.SelectWeekendBundle(),
        _ => true,
    };

    Element Take<T>(ShopItem item, string? template = null) where T : StoreCard
    {
        var card = Pool.GetItem<T>(template ?? typeof(T).Name, Content)!;
        card.UpdateUI(item);
        card.OnOutdated = Refresh;
        card.OnCompleteBuy = () =>
        {
            Refresh();
            DataSyncManager.OfferAfterPurchase();
        };
        return (Element)card.Object;
    }

    void AddPack(Element card, List<Element> packs)
    {
        normals++;
        packs.Add(card);
    }

    void Place(Element card)
    {
        (card.Left, card.Top) = ((640 - card.Width) / 2, height);
        poolItems.Add(card);
        height += card.Height + Gap;
    }

    void PlaceRow(Element[] row)
    {
        var shelf = Pool.GetItem("StoreShelf", Content)!;
        shelf.SiblingIndex = 0;
        var plank = (Element)shelf;
        (plank.Left, plank.Width, plank.Top) = ((640 - ShelfWidth) / 2, ShelfWidth, height + StoreItem.Height - 12);
        poolItems.Add(shelf);
        const float step = StoreItem.Width + 10;
        var left = (640 - (row.Length - 1) * step - StoreItem.Width) / 2;
        for (var i = 0; i < row.Length; i++)
        {
            (row[i].Left, row[i].Top) = (left + i * step, height);
            poolItems.Add(row[i]);
        }
        height += RowHeight;
    }

    void PlaceMore()
    {
        var more = Pool.GetItem("QarnMoreOfferItem", Content)!;
        more.GetInChildren<Button>()!.Clicked = () =>
        {
            displayMode = DISPLAY_MODE.LONG;
            Refresh();
        };
        ((Element)more).Top = height;
        poolItems.Add(more);
        height += MoreHeight;
    }

    // The list's cards and shelves with names that stay the same after a `Refresh`: that of a card's button, or a shelf's number.
    IEnumerable<(string Id, SceneObject Card)> Cards
    {
        get
        {
            var shelves = 0;
            foreach (var item in poolItems) yield return (item.GetInChildren<Button>()?.Name ?? $"shelf {++shelves}", item);
        }
    }

    // Cards that stood there before glide to their new places; then the others come in from below, one after the other.
    void Appear(Dictionary<string, Vector2> before)
    {
        bool HasMoved(string id, SceneObject card) => before.TryGetValue(id, out var old) && Vector2.Distance(old, card.WorldPosition) >= 1;
        var (coming, later) = (0, Cards.Any(c => HasMoved(c.Id, c.Card)) ? Glides : 0);
        foreach (var (id, card) in Cards)
        {
            var place = card.Position;
            if (HasMoved(id, card))
            {
                card.WorldPosition = before[id];
                card.MoveTo(place, Glides).SetEase(Ease.OutCubic);
            }
            else if (!before.ContainsKey(id) && coming < MostComing)
            {
                var delay = later + coming++ * Appearing;
                (card.Opacity, card.Position) = (0, place - new Vector2(0, 60));
                card.FadeTo(1, .2).SetDelay(delay);
                card.MoveTo(place, Glides).SetDelay(delay).SetEase(Ease.OutCubic);
            }
        }
    }

    [Template("StoreShelf")]
    static SceneObject Shelf() =>
        new Clip { Height = 40, Children = [new Image("store-shelf") { TakesTouch = false }] }
            .With(new Recycler());

    [Template("QarnMoreOfferItem")]
    static SceneObject More()
    {
        var button = new Button("More offers", ButtonStyle.Secondary, "icon-arrow-down")
        {
            Width = 250, Height = 56, TextSize = 26, Name = "MoreOffers",
        };
        return new Element { Left = 0, Width = 640, Height = MoreHeight, Children = [button] }.With(new Recycler());
    }
}

/// <summary>The store as a tab of the lobby: a market stall.</summary>
public sealed class StoreFlowPage : Component, ICoreFlowPage
{
    const float Awning = 84, FirstCard = 80;
    readonly StoreComponentHandler list =
        new(FirstCard) { Left = 0, Right = 0, Top = Awning, Bottom = 112, Name = "Store", Overhang = Screen.Beside };

    public CoreFlowPageType PageType => CoreFlowPageType.Store;

    public static Element Make()
    {
        var page = new StoreFlowPage();
        return new Element
        {
            Name = "StorePage",
            Children =
            [
                new Image("fx-rays") { Width = 2600, Height = 2600, Opacity = .07f, TakesTouch = false },
                page.list,
                new Image("store-awning") { Top = Awning, IsEndless = true, TakesTouch = false },
            ],
        }.With(page);
    }

    public void Init(CoreFlowPages pages) => list.Begin();

    public void OnEnter()
    {
        ConnectionStepLogHelper.SendEnterStore();
        list.StoreOpen();
    }

    public void OnExit() => list.StoreClose();
    public void OnDisappear() => list.ClearItems();
}

/// <summary>The store as a popup, for players who run out of coins.</summary>
public sealed class StoreRePopup : Popup<StoreRePopup, bool>
{
    const float Head = 51, Foot = 21, Tallest = 846, CardSize = .86f;
    readonly StoreComponentHandler list =
        new(14) { Left = -34, Width = 640, Top = Head, Pivot = new(.5f, 1), ShelfWidth = 628, Name = "Store", Scale = new(CardSize) };

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;

    public override SceneObject Tree()
    {
        list.Arranged = Fit;
        return Page(528, 824, new Ribbon("Shop"), true, list);
    }

    // The page is as long as the list, which grows when the player wants to see more.
    void Fit()
    {
        var length = Math.Min(Tallest, Head + list.Content.Size.Y * CardSize + Foot);
        list.Height = (length - Head - Foot) / CardSize;
        if (PopupManager.IsChanging) Panel.Height = length;
        else Panel.SizeTo(new(Panel.Size.X, length), .2).SetEase(Ease.OutCubic);
    }

    protected override void Enter()
    {
        list.Begin();
        list.StoreOpen();
    }

    public override void OnDidLeave()
    {
        list.StoreClose();
        list.ClearItems();
    }

    /// <summary>Opens the store as a popup, but not in the lobby, where it has a tab.</summary>
    public static void CheckStoreRePopup()
    {
        if (PopupHelper.IsPopupOpen(nameof(StoreRePopup)) || LevelPage.IsCurrent && !PopupHelper.IsPopupOpen()) return;
        Flow.Run(Ask);
    }
}

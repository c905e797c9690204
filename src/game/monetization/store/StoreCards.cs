/*
 * Shows the store's offers as pooled cards and sells them. `Tree` builds a card around the `Face`
 * of its subclass and wires the button; `UpdateUI` then fills it with a `ShopItem`, and does so
 * again when the card is reused. `StoreComponentHandler` takes a card from the pool, calls
 * `UpdateUI` and only then sets the callbacks, through which the card makes the list refresh after
 * a purchase or when its time is over. `RemoveAdsSign` stands apart: it is no card and is only
 * shown or hidden.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Ads;

namespace Glintmoor.Game.Monetization.Store;

/// <summary>A card of the store, for one thing on sale.</summary>
public abstract class StoreCard : Recycler, ITemplate
{
    /// <summary>
    /// An empty item until the first `UpdateUI`. A click reads it at that moment, so a reused card
    /// buys what it shows now.
    /// </summary>
    protected ShopItem Item { get; private set; } = new();
    protected Label Price => price ??= Buy.GetInChildren<Label>()!;
    protected Button Buy { get; } = new("", ButtonStyle.Gold) { TextSize = 28 };
    Label? price;

    /// <summary>Told when the goods have landed, and the list may look different.</summary>
    public Action? OnCompleteBuy { get; set; }

    /// <summary>Called when the item's time is over.</summary>
    public Action? OnOutdated { get; set; }

    protected abstract SceneObject Picture { get; }
    /// <summary>
    /// Has to include `Buy`: `Tree` doesn't add it, and the list tells cards apart by the first
    /// button it finds in them.
    /// </summary>
    protected abstract Element Face();

    public SceneObject Tree()
    {
        Buy.Clicked = () => Flow.Run(OnClickBuy);
        return Face().With(this);
    }

    /// <summary>The place where the item is bought, for the statistics and for `InAppPurchaseEx.Extras`.</summary>
    protected virtual string Place => HarrowbyWhere.SHOP;

    /// <summary>
    /// `OnCompleteBuy` is read when the purchase completes, not when it starts, so a card released
    /// in between tells nobody.
    /// </summary>
    protected virtual Task OnClickBuy() => InAppPurchaseEx.PurchaseAsync(Item.id, Place, Picture, () => OnCompleteBuy?.Invoke());

    public virtual void UpdateUI(ShopItem item)
    {
        // The button's name is also the card's identity: after a refresh the list finds the old
        // position under this id and lets the card glide from there.
        Item = item;
        (Buy.Name, Buy.Text) = (item.id, item.GetPriceString().Trim());
    }

    public override void Release()
    {
        // A purchase or countdown that ends late must not reach the list that had the card before.
        // `Take` sets both again at the next use.
        OnCompleteBuy = OnOutdated = null;
        base.Release();
    }
}

/// <summary>A card that sells coins.</summary>
public sealed class StoreItem : StoreCard
{
    /// <summary>
    /// The list computes its rows from these. With a gap of 10, three cards take 3 * 196 + 2 * 10 =
    /// 608 units, as wide as a bundle, which leaves 16 on either side of the 640.
    /// </summary>
    internal const float Width = 196, Height = 212;
    readonly Image icon = new() { Top = 18, Width = 150, Height = 92, KeepsAspect = true, TakesTouch = false };
    readonly Label coinText = new("", TextStyle.Number.At(30)) { Top = 89, Height = 40 };

    protected override SceneObject Picture => icon;

    protected override Element Face()
    {
        (Buy.Bottom, Buy.Width, Buy.Height) = (14, 168, 60);
        return new Card
        {
            Width = Width, Height = Height,
            Children = [new Card("well") { Left = 14, Right = 14, Top = 14, Height = 122, TakesTouch = false }, icon, coinText, Buy],
        };
    }

    public override void UpdateUI(ShopItem item)
    {
        base.UpdateUI(item);
        // The item needs at least one reward, and the first must be the coins: it gives both the
        // number and the picture.
        var count = item.rewards[0].count;
        coinText.Text = count.ToString("n0", CultureInfo.CurrentCulture);
        // The bounds are exclusive and tried from the top: 99 gives the small picture, 100 the
        // next one, and 5000 or more the last.
        icon.Sprite = SpriteCacheHelper.Get(count switch
        {
            < 100 => "img_coin_s",
            < 500 => "img_coin_m",
            < 1000 => "img_coin_heap",
            < 2000 => "img_coin_l",
            < 5000 => "img_coin_chest",
            _ => "img_coin_hoard",
        });
    }
}

/// <summary>A bundle: its picture, what's in it, and how long it is there.</summary>
public class StoreSpecialItem : StoreCard
{
    internal const float Width = 608, Height = 222;
    const int MostGoods = 4;

    readonly Card background = new();
    readonly Card itemBackground = new("bg_bundle_item") { Left = 198, Top = 56, Width = 394, Height = 82, TakesTouch = false };
    readonly Image icon = new() { Left = 12, Top = 26, Width = 176, Height = 176, KeepsAspect = true, TakesTouch = false };
    readonly Image badge = new() { Left = -12, Top = -12, Width = 96, Height = 96, Rotation = 10, TakesTouch = false };
    readonly Label badgeText = new("", TextStyle.Label.At(24)) { Left = -12, Top = 20, Width = 96, Height = 32, Rotation = 10 };
    readonly Label titleText = new("", TextStyle.Title.At(34)) { Left = 198, Top = 11, Width = 394, Height = 42 };
    readonly Label coinText = new("", TextStyle.Number.At(34));
    readonly GoodsView[] goods = [.. Enumerable.Range(0, MostGoods).Select(static _ => new GoodsView())];
    readonly Image purchaseTimerIcon = new("icon-clock") { Width = 28, Height = 28, TakesTouch = false };
    readonly Countdown purchaseText = new(TextStyle.Label.At(22));

    protected override SceneObject Picture => icon;
    protected override string Place => HarrowbyWhere.BUNDLES;
    /// <summary>
    /// A derived card can override this to change the look, and keep the way `UpdateUI` fills it.
    /// </summary>
    protected virtual BundleLook LookOf(ShopItem item) => BundleLook.Of(item);

    protected override Element Face()
    {
        (Buy.Right, Buy.Bottom, Buy.Width, Buy.Height) = (14, 17, 192, 64);
        var coin = new Image("coin01") { Width = 52, Height = 52, TakesTouch = false };
        var coins = new Row { Spacing = 4, Children = [coin, coinText] };
        // Adds to a field that outlives this call, so `Face` may run only once per card; a second
        // run would add another row.
        itemBackground.Add(new Row { Spacing = 14, Children = [coins, .. goods] });
        background.Stretch = true;
        return new Element
        {
            Width = Width, Height = Height,
            Children =
            [
                background,
                itemBackground,
                icon,
                badge,
                badgeText,
                titleText,
                new Row { Left = 200, Bottom = 31, Width = 186, Height = 36, Spacing = 6, Children = [purchaseTimerIcon, purchaseText] },
                Buy,
            ],
        };
    }

    public override void UpdateUI(ShopItem item)
    {
        base.UpdateUI(item);
        var look = LookOf(item);
        (background.Sprite, itemBackground.Sprite) = (look.Background, look.Field);
        icon.Sprite = SpriteCacheHelper.Get(look.Picture);
        titleText.Text = look.Title;
        // A reused card may still have the last bundle's badge, so it's hidden here and its text
        // emptied below.
        badge.Active = look.Badge != null;
        if (look.Badge != null) badge.Sprite = SpriteCacheHelper.Get(look.Badge);
        badgeText.Text = look.BadgeText?.Invoke() ?? "";
        // The bonus is part of the number shown: 1000 coins with a bonus of 200 read 1200, without
        // the group separators that `StoreItem` uses.
        coinText.Text = (item.Coins + look.Bonus()).ToString(CultureInfo.CurrentCulture);
        GoodsView.ShowAll(goods, item);
        purchaseTimerIcon.Active = look.Left != null;
        // Looks up `OnOutdated` only when the countdown ends, since the list sets it after
        // `UpdateUI`.
        purchaseText.Finished = () => OnOutdated?.Invoke();
        purchaseText.HasSeconds = look.HasSeconds;
        // Also called for a bundle without an end: `Left` is null then, the clock is hidden and
        // `Info`, if any, is passed as the text.
        purchaseText.Show(look.Left, look.Info ?? "");
    }
}

/// <summary>A card that sells an end of the advertisements between two screens.</summary>
public sealed class StoreAdsFreeItem : StoreCard
{
    internal const float Width = 608, Height = 88;
    readonly Image icon = new("img_adsfree") { Left = 14, Width = 76, Height = 76, TakesTouch = false };

    protected override SceneObject Picture => icon;
    protected override string Place => HarrowbyWhere.BUNDLES;

    /// <summary>
    /// Picture and words are fixed here, so the base's `UpdateUI` is enough: it sets the price and
    /// the id.
    /// </summary>
    protected override Element Face()
    {
        (Buy.Right, Buy.Width, Buy.Height) = (14, 192, 64);
        return new Card("bg_defaultbundle")
        {
            Width = Width, Height = Height,
            Children =
            [
                icon,
                new Label("No more ads", TextStyle.Title.At(30)) { Left = 106, Top = 12, Width = 290, Height = 38, Align = Align.Start },
                // Only these advertisements end. Videos for gifts stay, as players choose to watch them.
                new Label("Between levels, not before gifts", TextStyle.Label.At(18))
                {
                    Left = 106, Top = 50, Width = 290, Height = 24, Align = Align.Start,
                },
                Buy,
            ],
        };
    }
}

/// <summary>Tells that any purchase ends the advertisements between two screens. Hidden from players who have bought something before.</summary>
public sealed class RemoveAdsSign : Element
{
    public RemoveAdsSign()
    {
        (Width, Height) = (84, 92);
        Add(new Image("img_adsfree") { Top = 0, Width = 66, Height = 66, TakesTouch = false });
        Add(new Label("No ads", TextStyle.Label.At(18)) { Bottom = 0, Width = 90, Height = 24 });
    }

    /// <summary>
    /// `IsAdsFreeForSale` also decides whether the list has a `StoreAdsFreeItem`. `canBuy` lets the
    /// caller hide the sign even while that is on sale.
    /// </summary>
    public void SetUI(bool canBuy) => Active = canBuy && AdManager.IsAdsFreeForSale;
}

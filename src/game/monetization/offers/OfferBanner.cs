using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Monetization.Offers;

/// <summary>A bundle on a strip below a popup: what's in it, what it costs, and what it brings besides.</summary>
public class OfferBanner : Element
{
    public const float BannerHeight = 144;
    const int MostGoods = 4;

    readonly Card background = new() { Stretch = true };
    readonly Label title = new("", TextStyle.Title.At(30)) { Height = 36, Align = Align.Start };
    readonly Label extra = new("", TextStyle.Number.At(27)) { Right = 18, Top = 18, Width = 176, Height = 34 };
    readonly Label coins = new("", TextStyle.Number.At(28));
    readonly Element coinRoot, row;
    readonly Image special = new() { Left = 22, Width = 108, Height = 108, KeepsAspect = true, TakesTouch = false };
    readonly GoodsView[] goods = [.. Enumerable.Range(0, MostGoods).Select(static _ => new GoodsView())];
    readonly Button buy =
        new("", ButtonStyle.Gold) { Right = 18, Bottom = 20, Width = 176, Height = 66, TextSize = 28, Name = "BuyBanner" };

    protected OfferBanner(float width)
    {
        (Width, Height) = (width, BannerHeight);
        var coin = new Image("coin01") { Width = 46, Height = 46, TakesTouch = false };
        coinRoot = new Row { Height = 60, Spacing = 6, Children = [coin, coins] };
        buy.Clicked = OnClickBuy;
        Add(background);
        Add(row = new Row
        {
            Left = 28, Bottom = 20, Width = width - 226, Height = 72, Spacing = 8, Justify = Align.Start,
            Pivot = new(0, .5f),
            Children = [coinRoot, .. goods],
        });
        foreach (var part in new Element[] { special, title, extra, buy }) Add(part);
    }

    /// <summary>The place from which bought goods fly to the top bar.</summary>
    protected Element Origin => special.Active ? special : coinRoot;
    protected virtual void OnClickBuy() { }

    /// <summary>
    /// Shows an item. An item without goods comes with a `picture`, and has a page of its own that tells the price. Such an item,
    /// and one that's only coins, is shown as a picture beside its name.
    /// </summary>
    protected void Show(ShopItem item, string name, string sprite, string more = "", string? picture = null)
    {
        buy.Text = picture == null ? item.GetPriceString().Trim() : "Activate";
        if (item.rewards.All(static r => r.itemId == Goods.Coin)) picture ??= Goods.Of(Goods.Coin).PictureOf(item.Coins);
        (special.Active, coinRoot.Active) = (picture != null, picture == null);
        if (picture != null) special.Sprite = Sprites.Find(picture);
        (Active, background.Sprite, title.Text, extra.Text) = (true, sprite, name, more);
        var (left, top) = picture != null ? (142, 54) : (30, 20);
        (title.Left, title.Top, title.Width) = (left, top, Width - left - (more.Length > 0 ? 206 : 30));
        coins.Text = item.Coins.ToString("n0", CultureInfo.CurrentCulture);
        GoodsView.ShowAll(goods, item);
        // Four kinds are wider than the room before the price.
        row.UniformScale = goods[^1].Active ? .8f : 1;
    }
}

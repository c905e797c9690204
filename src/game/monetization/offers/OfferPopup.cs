using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Store;

namespace Glintmoor.Game.Monetization.Offers;

/// <summary>What an offer's page says. Its goods and its price are those of the shop item.</summary>
public sealed record Offer(string Id, string Place, string Title, string Picture, string Background, string Field = "bg_bundle_item")
{
    /// <summary>How much more the offer holds than its price would usually buy, as in "350%".</summary>
    public string? Seal { get; init; }

    /// <summary>The number of coins that the price would usually buy. It's shown crossed out.</summary>
    public int Regular { get; init; }

    /// <summary>Coins that this player gets in addition to the shop item's; 0 for most players.</summary>
    public int Bonus { get; init; }

    /// <summary>The time left, shown below the page beside the words "Special offer!".</summary>
    public Func<TimeSpan>? SpecialLeft { get; init; }

    /// <summary>The line above the price. If `Left` is set, that line shows the time left instead.</summary>
    public string Info { get; init; } = "";
    public Func<TimeSpan>? Left { get; init; }
    public bool HasSeconds { get; init; }
}

/// <summary>Sells one thing, once. Answers whether it was bought; by then the goods have landed.</summary>
public abstract class OfferPopup<TSelf> : Popup<TSelf, Offer, bool> where TSelf : OfferPopup<TSelf>
{
    const float PageWidth = 540, PageHeight = 650;
    const int MostGoods = 4;

    readonly Card background = new() { Stretch = true, TakesTouch = false };
    readonly Card coinField = new() { Top = 248, Left = 30, Right = 30, Height = 100, TakesTouch = false };
    readonly Card goodsField = new() { Top = 358, Left = 30, Right = 30, Height = 116, TakesTouch = false };
    readonly Ribbon title = new("") { Top = -58 };
    readonly Image picture = new() { Top = 34, Width = 214, Height = 214, KeepsAspect = true, TakesTouch = false };
    readonly Image rays = new("fx-rays") { Top = -96, Width = 520, Height = 520, Opacity = .22f, TakesTouch = false };
    readonly Element seal;
    readonly Label sealText = new("", TextStyle.Label.At(30)) { Width = 76, Height = 40 };
    readonly Label regular = new("", TextStyle.Number.At(34)) { Opacity = .8f }, coins = new("", TextStyle.Number.At(64));
    readonly Element regularRoot;
    readonly GoodsView[] goods = [.. Enumerable.Range(0, MostGoods).Select(static _ => new GoodsView { Scale = new(1.35f) })];
    readonly Image clock = new("icon-clock") { Width = 32, Height = 32, TakesTouch = false };
    readonly Countdown info = new(TextStyle.Label.At(26)) { Ended = "Finished" };
    readonly Countdown specialTime = new(TextStyle.Label.At(24)) { Ended = "Finished" };
    readonly Card specialRoot;
    readonly Button buy = new("", ButtonStyle.Gold) { Bottom = 32, Width = 310, Height = 98, Name = "BuyOffer" };
    readonly RemoveAdsSign removeAdsSign = new() { Right = 20, Bottom = 36 };

    protected OfferPopup()
    {
        seal = new Element
        {
            Left = 26, Top = 60, Width = 130, Height = 130, Rotation = 10,
            Children = [new Image("bdg_blankvalue") { Stretch = true, TakesTouch = false }, sealText],
        };
        regularRoot = new Element
        {
            Width = 78, Height = 50,
            Children = [regular, new Plane { Width = 78, Height = 5, Rotation = -8, Tint = "#ff5a6e", TakesTouch = false }],
        };
        specialRoot = new Card("bg_banner_red")
        {
            Bottom = -84, Width = 430, Height = 74,
            Children = [new Row { Spacing = 10, Children = [new Label("Special offer!", TextStyle.Title.At(26)), specialTime] }],
        };
    }

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;

    /// <summary>Whether the popup stays open if the purchase was cancelled or has failed.</summary>
    protected virtual bool OffersAgain => true;

    public override SceneObject Tree()
    {
        buy.Clicked = () => Flow.Run(OnClickBuy);
        info.Finished = specialTime.Finished = () => buy.Enabled = false;
        coinField.Add(new Row
        {
            Spacing = 14,
            Children = [new Image("coin01") { Width = 78, Height = 78, TakesTouch = false }, regularRoot, coins],
        });
        goodsField.Add(new Row { Spacing = 40, Children = goods });
        rays.Add(new ShineRotate { zSpeed = -10 });
        return Over(new Element
        {
            // Higher than other pages: where "Next", "Play" and the lobby's level stand, a hurried click buys nothing.
            Y = 92, Width = PageWidth, Height = PageHeight, TakesTouch = true,
            Children =
            [
                background,
                new Clip { Left = 12, Right = 12, Top = 12, Bottom = 16, Children = [rays] },
                picture, seal, coinField, goodsField,
                new Row { Top = 482, Height = 36, Spacing = 8, Children = [clock, info] },
                buy, removeAdsSign, specialRoot, title,
                new CloseButton { Top = -34, Right = -26, Name = "Close", Clicked = OnClickClose },
            ],
        });
    }

    protected override void Enter()
    {
        var item = HarrowbyInstance.Instance?.GetShopItemByID(Question.Id);
        title.Text = Question.Title;
        background.Sprite = Question.Background;
        coinField.Sprite = Question.Field;
        goodsField.Sprite = Question.Field;
        picture.Sprite = SpriteCacheHelper.Get(Question.Picture);
        seal.Active = Question.Seal != null;
        sealText.Text = Question.Seal ?? "";
        regularRoot.Active = Question.Regular > 0;
        regular.Text = Question.Regular.ToString("n0", CultureInfo.CurrentCulture);
        ShowCoins(item?.Coins ?? 0);
        GoodsView.ShowAll(goods, item);
        clock.Active = Question.Left != null;
        info.HasSeconds = specialTime.HasSeconds = Question.HasSeconds;
        info.Show(Question.Left, Question.Info);
        specialRoot.Active = Question.SpecialLeft != null;
        specialTime.Show(Question.SpecialLeft);
        buy.Enabled = true;
        InAppPurchaseEx.UpdateItemServerPrice(item, buy.GetInChildren<Label>());
        removeAdsSign.SetUI(true);
    }

    // Shows the coins. If the player gets a bonus, it's added after a second, so that they see it.
    void ShowCoins(int count)
    {
        Tweens.Current.KillTarget(coins);
        coins.Scale = new(1);
        coins.Text = count.ToString("n0", CultureInfo.CurrentCulture);
        if (Question.Bonus == 0) return;
        Flow.Run(this, async () =>
        {
            await Wait.Seconds(1);
            await coins.ScaleTo(0, .3).SetEase(Ease.InBack);
            coins.Text = (count + Question.Bonus).ToString("n0", CultureInfo.CurrentCulture);
            VoskSoundHelper.Play("coin_collect");
            await coins.ScaleTo(1, .4).SetEase(Ease.OutBack);
            while (true)
            {
                await coins.ScaleTo(1.12f, .8).SetEase(Ease.InOutSine);
                await coins.ScaleTo(1, .8).SetEase(Ease.InOutSine);
            }
        });
    }

    // `Once` makes sure that nothing is bought twice, and that the popup stays open while the goods fly.
    Task OnClickBuy() => Once(async () =>
    {
        var landed = new TaskCompletionSource();
        var isBought = await InAppPurchaseEx.PurchaseAsync(Question.Id, Question.Place, picture, landed.SetResult);
        if (isBought) await landed.Task;
        if (isBought || !OffersAgain) Answer(isBought);
    });

    public override void OnClickClose()
    {
        if (!IsBusy) Answer(false);
    }
}

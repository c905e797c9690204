using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Monetization.Rewards;

/// One kind of item that jumps out of a chest.
public sealed class UIRewardDisplayItem : Component
{
    public required Image itemImage { get; init; }
    public required Label itemCountField { get; init; }
    public required Image shineObject { get; init; }
    public string ItemKey { get; private set; } = "";
    Vector2 home;

    internal static Element Make(out UIRewardDisplayItem made)
    {
        var shine = new Image("glint-halo") { Width = 190, Height = 190, TakesTouch = false };
        var icon = new Image { Width = 108, Height = 108, KeepsAspect = true, TakesTouch = false };
        var count = new Label("", TextStyle.Number.At(32)) { Bottom = -16 };
        made = new UIRewardDisplayItem { itemImage = icon, itemCountField = count, shineObject = shine };
        return new Element { Width = 118, Height = 118, Children = [shine, icon, count] }.With(made);
    }

    public void Init(string itemKey, int displayItemCount, Vector2 place)
    {
        (ItemKey, home) = (itemKey, place);
        itemImage.Sprite = SpriteCacheHelper.Get(Goods.Of(itemKey).Picture);
        itemCountField.Text = displayItemCount > RewardData.Item.TimerBase
            ? $"{displayItemCount - RewardData.Item.TimerBase}M"
            : displayItemCount.ToString();
        itemCountField.Active = shineObject.Active = false;
        Object.Active = true;
        Object.Opacity = 0;
    }

    public void Ready(Vector2 start)
    {
        (Object.Position, Object.Scale, Object.Opacity) = (start, default, 1);
    }

    public async Task Play()
    {
        _ = Object.JumpTo(home, 150, 1, .4);
        await Object.ScaleTo(1, .4).SetEase(Ease.OutBack);
        itemCountField.Active = shineObject.Active = true;
        shineObject.Scale = new(.3f);
        _ = shineObject.ScaleTo(1, .3).SetEase(Ease.OutBack);
        itemCountField.Scale = new(.3f);
        _ = itemCountField.ScaleTo(1, .2).SetEase(Ease.OutBack);
    }
}

/// What was in a chest, and how it looks.
public sealed record ChestContent(IReadOnlyList<RewardData.Item> rewardItems, string title, string chest)
{
    /// A heading of its own in place of the ribbon.
    public string? TitleImage { get; init; }

    /// The player has them already, but they belong to a chest that opens next.
    public int CoinsToCome { get; init; }
}

/// A chest opens and shows what was in it. It gives nothing: that has happened together with what it was given for.
public abstract class ChestPopup<TSelf, TQuestion> : Popup<TSelf, TQuestion, bool> where TSelf : ChestPopup<TSelf, TQuestion>
{
    const float Spread = 132;

    readonly Ribbon title = new("") { Top = 190, Width = 520 };
    readonly Image titleImage = new() { Top = 204, TakesTouch = false };
    readonly Button claim = new("Claim") { Bottom = 210, Width = 300, Height = 108, Name = "Claim" };
    readonly Image lid = Part(), body = Part(), closed = Part();
    readonly Ring burst = new()
    {
        Position = new(0, -60), Tint = "#ffc23a",
        Radius = Curve.From(60).To(420, .5f),
        Width = Curve.From(150).To(0, .5f, Ease.InSine),
        Heat = .12f,
    };
    readonly Flash flash =
        new("dust") { Position = new(0, -60), Tint = "#ffe9b0", Size = 620, Growth = Curve.From(.3f).To(1, .12f).To(0, .3f, Ease.InQuad) };
    readonly Particles sparks = new(new ParticleStyle
    {
        Sprites = [Sprites.Find("stardust"), Sprites.Find("fx-spark")],
        Count = 30, Life = (.6f, 1.2f),
        Speed = (250, 900), Angle = (50, 130), Gravity = 900, Drag = .3f,
        Size = (16, 40),
    }) { Position = new(0, -60) };
    readonly UIRewardDisplayItem[] rewardDisplayItems = new UIRewardDisplayItem[7];
    UIRewardDisplayItem[] shown = [];
    bool isClaimed;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;
    protected override string EnterSound => "giftbox_reward";
    protected override float Darkness => NearlyNight;

    protected abstract ChestContent Content { get; }

    public override SceneObject Tree()
    {
        claim.Clicked = OnClickClose;
        var rays = new Image("fx-rays") { Width = 1300, Height = 1300, Opacity = .2f, Tint = "#ffd28a", TakesTouch = false }
            .With(new ShineRotate { zSpeed = -12 });
        Element[] items =
            [.. Enumerable.Range(0, rewardDisplayItems.Length).Select(i => UIRewardDisplayItem.Make(out rewardDisplayItems[i]))];
        return Over(new Element
        {
            Width = 640, Height = 1136,
            Children = [rays, burst, lid, flash, body, closed, sparks, .. items, title, titleImage, claim],
        });
    }

    /// The plain boxes of the season pass have names of their own.
    static (string Lid, string Body) PartsOf(string chest) => chest switch
    {
        "BrownChest" => ("box_brown_open", "box_brown_bottom"),
        "GreenChest" => ("box_green_open", "box_green_bottom"),
        "WhiteChest" => ("box_white_open", "box_white_bottom"),
        "BlackChest" => ("box_black_open", "box_black_bottom"),
        _ => ($"img_{chest}_top_open", $"img_{chest}_bottom"),
    };

    static Image Part() => new() { Y = -110, Width = 240, Height = 240, TakesTouch = false };

    protected override void Enter()
    {
        var given = Content;
        isClaimed = false;
        claim.Active = false;
        title.Text = given.title;
        (title.Active, titleImage.Active) = (given.TitleImage == null, given.TitleImage != null);
        if (given.TitleImage != null) titleImage.Sprite = SpriteCacheHelper.Get(given.TitleImage);
        MasterOverlay.Coin?.HoldBack(given.rewardItems.Sum(static i => i.coinCount) + given.CoinsToCome);
        Arrange(given.rewardItems);
        Flow.Run(this, () => Open(given.chest));
    }

    void Arrange(IReadOnlyList<RewardData.Item> items)
    {
        OrderedDictionary<string, int> counts = [];
        foreach (var item in items.Where(static i => i.itemCount > 0 && i.itemName is { Length: > 0 }))
            counts[item.itemName!] = counts.GetValueOrDefault(item.itemName!) + item.itemCount;
        if (items.Sum(static i => Math.Max(0, i.coinCount)) is > 0 and var coins)
            counts[Goods.Coin] = counts.GetValueOrDefault(Goods.Coin) + coins;
        foreach (var view in rewardDisplayItems) view.Object.Active = false;
        shown = rewardDisplayItems[..Math.Min(counts.Count, rewardDisplayItems.Length)];
        for (var i = 0; i < shown.Length; i++)
        {
            var across = (i - (shown.Length - 1) / 2f) * Math.Min(Spread, 540f / shown.Length);
            shown[i].Init(counts.GetAt(i).Key, counts.GetAt(i).Value, new(across, 120 - MathF.Abs(across) * .12f));
        }
    }

    async Task Open(string chest)
    {
        var hasChest = chest.Length > 0;
        closed.Active = hasChest;
        lid.Active = body.Active = false;
        if (hasChest)
        {
            closed.Sprite = SpriteCacheHelper.Get($"img_{chest}_small");
            closed.Scale = Vector2.One;
            _ = closed.ScaleTo(new Vector2(1.12f, .9f), .5).SetEase(Ease.InQuad);
            await closed.PunchRotation(9, .5, 14);
            closed.Active = false;
            lid.Active = body.Active = true;
            var (top, bottom) = PartsOf(chest);
            (lid.Sprite, body.Sprite) = (SpriteCacheHelper.Get(top), SpriteCacheHelper.Get(bottom));
            body.Scale = lid.Scale = new(.92f, 1.12f);
            _ = body.ScaleTo(1, .3).SetEase(Ease.OutBack);
            _ = lid.ScaleTo(1, .3).SetEase(Ease.OutBack);
        }
        burst.Play();
        flash.Play();
        sparks.Play();
        foreach (var view in shown)
        {
            view.Ready(new(0, hasChest ? -60 : -150));
            _ = view.Play();
        }
        await Wait.Seconds(.5);
        claim.Active = true;
        claim.Scale = default;
        await claim.ScaleTo(1, .2).SetEase(Ease.OutQuad);
    }

    /// Closing is claiming, once.
    public override void OnClickClose()
    {
        if (isClaimed || !claim.Active) return;
        isClaimed = true;
        _ = claim.ScaleTo(0, .15).SetEase(Ease.InBack);
        Flow.Run(this, async () =>
        {
            foreach (var view in shown)
            {
                if (MasterOverlay.Coin is not { } coins) break;
                coins.GainAnimationUi(view.Object.WorldPosition, view.ItemKey);
                view.Object.Active = false;
            }
            await Wait.Seconds(1.4);
            Answer(true);
        });
    }
}

/// For what seasons and events give.
public sealed class RewardGetExPopup : ChestPopup<RewardGetExPopup, ChestContent>
{
    protected override ChestContent Content => Question;
}

/// For chests of all other kinds.
public sealed class ItemAcquisitionPopup : ChestPopup<ItemAcquisitionPopup, ChestContent>
{
    protected override ChestContent Content => Question;
}

/// The chest at the end of an episode.
public sealed class RewardGetPopup : ChestPopup<RewardGetPopup, RewardData.Item>
{
    protected override ChestContent Content => new([Question], "Episode chest", "PinkChest");
}

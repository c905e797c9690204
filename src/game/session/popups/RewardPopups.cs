using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Platform;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Toolkit;

namespace Glintmoor.Game.Session.Popups;

/// One kind of item that jumps out of a chest.
public sealed class UIRewardDisplayItem : Component
{
    static readonly Dictionary<string, string> sprites = new() { ["coin"] = "img_coin_m", ["cross_hammer"] = "cross_hammer" };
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
        return new Element { Width = 118, Height = 118, Children = [shine, icon, count] }.With(made = new UIRewardDisplayItem { itemImage = icon, itemCountField = count, shineObject = shine });
    }

    public void Init(string itemKey, int displayItemCount, Vector2 place)
    {
        (ItemKey, home) = (itemKey, place);
        itemImage.Sprite = SpriteCacheHelper.Get(sprites.GetValueOrDefault(itemKey, itemKey));
        itemCountField.Text = displayItemCount > RewardData.Item.TimerBase ? $"{displayItemCount - RewardData.Item.TimerBase}M" : displayItemCount.ToString();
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
        _ = Object.MoveTo(home, .4).SetEase(Ease.OutQuad);
        await Object.ScaleTo(1, .4).SetEase(Ease.OutBack);
        itemCountField.Active = shineObject.Active = true;
    }
}

/// A chest opens and shows what was in it. The player owns it from the first moment; the button only lets it fly.
public abstract class ChestPopup : GamePopup
{
    public sealed record Parameter(IReadOnlyList<RewardData.Item> rewardItems, string title, string chest, HarrowbyStatus? status = null);

    const float Spread = 132;
    bool isClaimed;
    UIRewardDisplayItem[] shown = [];

    public Ribbon title { get; private set; } = null!;
    public Button claim { get; private set; } = null!;
    public Image lid { get; private set; } = null!;
    public Image body { get; private set; } = null!;
    public Image closed { get; private set; } = null!;
    public UIRewardDisplayItem[] rewardDisplayItems { get; private set; } = [];

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;
    protected override string EnterSound => "giftbox_reward";

    protected static SceneObject Make(ChestPopup handler)
    {
        handler.title = new Ribbon("");
        handler.claim = new Button("Claim") { Bottom = 210, Width = 300, Height = 108, Name = "Claim", Clicked = handler.OnClickClaim };
        (handler.lid, handler.body, handler.closed) = (Part(), Part(), Part());
        var items = new UIRewardDisplayItem[7];
        var root = new Element { Width = 640, Height = 1136, Children = [new Image("fx-rays") { Width = 1300, Height = 1300, Opacity = .2f, Tint = "#ffd28a", TakesTouch = false }.With(new ShineRotate { zSpeed = -12 })] };
        foreach (var part in new[] { handler.lid, handler.body, handler.closed }) root.Add(part);
        for (var i = 0; i < items.Length; i++) root.Add(UIRewardDisplayItem.Make(out items[i]));
        handler.rewardDisplayItems = items;
        handler.title.Top = 190;
        root.Add(handler.title);
        root.Add(handler.claim);
        return Build(handler, root);
    }

    static Image Part() => new() { Y = -110, Width = 240, Height = 240, TakesTouch = false };

    public override void OnWillEnter(object? param)
    {
        base.OnWillEnter(param);
        if (param is not Parameter given)
        {
            Debugger.Assert(false, $"{GetType().Name}: OnWillEnter : currentParameter is null");
            return;
        }
        isClaimed = false;
        claim.Active = false;
        title.Text = given.title;
        var logger = new HarrowbyTransactionLogger();
        foreach (var item in given.rewardItems) item.DoTransaction(false, logger, given.status);
        Arrange(given.rewardItems);
        Flow.Run(this, () => Open(given.chest));
    }

    void Arrange(IReadOnlyList<RewardData.Item> items)
    {
        OrderedDictionary<string, int> counts = [];
        foreach (var item in items.Where(static i => i.itemCount > 0 && i.itemName is { Length: > 0 })) counts[item.itemName!] = counts.GetValueOrDefault(item.itemName!) + item.itemCount;
        if (items.Sum(static i => Math.Max(0, i.coinCount)) is > 0 and var coins) counts["coin"] = counts.GetValueOrDefault("coin") + coins;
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
            await closed.PunchRotation(8, .5, 8);
            closed.Active = false;
            lid.Active = body.Active = true;
            lid.Sprite = SpriteCacheHelper.Get($"img_{chest}_top_open");
            body.Sprite = SpriteCacheHelper.Get($"img_{chest}_bottom");
            _ = body.PunchScale(new(.15f), .3, 6);
        }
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

    public override void OnEscape()
    {
        if (claim.Active && CanEscape()) OnClickClaim();
    }

    /// Closing is claiming, once.
    void OnClickClaim()
    {
        if (isClaimed) return;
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
            Close();
        });
    }
}

/// For what seasons and events give.
public sealed class RewardGetExPopup : ChestPopup
{
    [Template("RewardGetExPopup")]
    static SceneObject Layout() => Make(new RewardGetExPopup());
}

/// For chests of all other kinds.
public sealed class ItemAcquisitionPopup : ChestPopup
{
    [Template("ItemAcquisitionPopup")]
    static SceneObject Layout() => Make(new ItemAcquisitionPopup());
}

/// The chest at the end of an episode. Its reward depends on the level just won.
public sealed class RewardGetPopup : ChestPopup
{
    [Template("RewardGetPopup")]
    static SceneObject Layout() => Make(new RewardGetPopup());

    public override void OnWillEnter(object? param)
    {
        var number = (int)param!;
        var item = RewardData.Instance.GetEpisodeRewardItem(number);
        // Marked together with the gift: a reward is never lost and never given twice.
        var level = DataManager.BaseTheme.levels[number - 1];
        level.record.GainedReward = true;
        level.SaveContext();
        base.OnWillEnter(new Parameter([item], "Episode chest", "RedChest"));
    }
}

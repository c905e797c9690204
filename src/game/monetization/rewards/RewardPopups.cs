using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Monetization.Rewards;

/// <summary>One kind of thing in a chest, and how many of it.</summary>
/// <param name="HasClock">true if `Count` is in minutes of unlimited use</param>
public sealed record ChestPrize(string Id, Sprite? Picture, string Count, bool HasClock);

/// <summary>A prize that comes out of its chest.</summary>
public sealed class UIRewardDisplayItem : Element
{
    const float Picture = 108;
    readonly Image shineObject = new("glint-halo") { Width = 190, Height = 190, TakesTouch = false };
    readonly Image itemImage = new() { Width = Picture, Height = Picture, KeepsAspect = true, TakesTouch = false };
    readonly Image clock = new("reward_timer") { Width = Picture, Height = Picture, TakesTouch = false };
    readonly Label itemCountField = new("", TextStyle.Number.At(32)) { Y = -70 };
    Vector2 home;

    public UIRewardDisplayItem()
    {
        (Width, Height) = (118, 118);
        Children = [shineObject, itemImage, clock, itemCountField];
    }

    public string ItemKey { get; private set; } = "";

    public void Init(ChestPrize prize, Vector2 place)
    {
        (ItemKey, itemImage.Sprite, itemCountField.Text, home) = (prize.Id, prize.Picture, prize.Count, place);
        clock.Active = prize.HasClock;
        itemImage.Active = true;
        Opacity = 1;
    }

    /// <summary>Lets the prize jump from the chest to its place.</summary>
    public async Task Play(Vector2 start)
    {
        (Active, Position, Scale) = (true, start, default);
        itemCountField.Active = shineObject.Active = false;
        _ = this.JumpTo(home, 150, 1, .4);
        await this.ScaleTo(1, .4).SetEase(Ease.OutBack);
        itemCountField.Active = shineObject.Active = true;
        shineObject.Scale = itemCountField.Scale = new(.3f);
        _ = shineObject.ScaleTo(1, .3).SetEase(Ease.OutBack);
        _ = itemCountField.ScaleTo(1, .2).SetEase(Ease.OutBack);
    }

    /// <summary>Lets the prize glide out slowly, a little past its place and back.</summary>
    public async Task Glide(Vector2 start)
    {
        (Active, Position, Scale) = (true, start, default);
        _ = this.ScaleTo(1, .2).SetEase(Ease.Linear);
        await this.MoveTo(home, 1).SetEase(Ease.OutBack);
    }

    /// <summary>Lets the prize fly to the top bar. Coins fly one by one, while the picture of the pile fades.</summary>
    public void FlyAway()
    {
        MasterOverlay.Coin?.GainAnimationUi(WorldPosition, ItemKey, Picture);
        itemImage.Active = ItemKey == Goods.Coin;
        clock.Active = false;
        this.FadeTo(0, .15).OnComplete(() => Active = false);
    }
}

/// <summary>What was in a chest, and how it looks.</summary>
public sealed record ChestContent(IReadOnlyList<RewardData.Item> rewardItems, string title, string chest)
{
    /// <summary>A heading of its own in place of the ribbon.</summary>
    public string? TitleImage { get; init; }

    /// <summary>Coins that the player has already, but that come out of the next chest. The top bar doesn't show them yet.</summary>
    public int CoinsToCome { get; init; }
}

/// <summary>
/// A chest that opens, shows its prizes and lets them fly to the top bar. Answers whether the player has got them.
/// Derived classes draw the chest and open its lid.
/// </summary>
public abstract class PrizeChest<TSelf, TQuestion> : Popup<TSelf, TQuestion, bool> where TSelf : PrizeChest<TSelf, TQuestion>
{
    const float Spread = 140;
    const double Patience = 2;
    protected static readonly Vector2 Place = new(0, -110);
    static readonly Vector2 mouth = new(0, -60);

    readonly Button claimButton = new("Claim") { Bottom = 180, Width = 300, Height = 108, Name = "Claim" };
    readonly Image waiting =
        new Image("spinner") { Bottom = 198, Width = 72, Height = 72, TakesTouch = false }.With(new ShineRotate { zSpeed = -300 });
    readonly Ring burst = new()
    {
        Position = mouth, Tint = "#ffc23a",
        Radius = Curve.From(60).To(430, .5f),
        Width = Curve.From(150).To(0, .5f, Ease.InSine),
        Heat = .12f,
    };
    readonly Flash flash =
        new("dust") { Position = mouth, Tint = "#ffe9b0", Size = 640, Growth = Curve.From(.3f).To(1, .12f).To(0, .3f, Ease.InQuad) };
    readonly Particles sparks = new(Sparkle.Burst with { Angle = (50, 130), Gravity = 900 }) { Position = mouth };
    readonly UIRewardDisplayItem[] rewardDisplayItems = [.. Enumerable.Range(0, 7).Select(static _ => new UIRewardDisplayItem())];
    protected readonly Ribbon title = new("") { Top = 190, Width = 520 };
    UIRewardDisplayItem[] shown = [];
    double? claimed;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;
    protected override string EnterSound => "giftbox_reward";
    public override float Darkness => NearlyNight;

    /// <param name="behind">what the light that bursts out shines on</param>
    protected SceneObject Stage(Element behind, params Element[] before)
    {
        claimButton.Clicked = Claim;
        var rays = new Image("fx-rays")
        {
            Position = Place, Width = 1300, Height = 1300,
            Opacity = .22f, Tint = "#ffd28a", TakesTouch = false,
        }.With(new ShineRotate { zSpeed = -12 });
        // Catches clicks where the button for the claim is about to appear, and where a derived class had its own one before.
        var slot = new Element { Bottom = 180, Width = 300, Height = 108, TakesTouch = true };
        return Over(new Element
        {
            Width = 640, Height = 1136,
            Children = [rays, slot, burst, behind, flash, .. before, sparks, .. rewardDisplayItems, title, claimButton, waiting],
        });
    }

    /// <summary>Puts the prizes into the chest, which is still closed.</summary>
    /// <param name="areGiven">true if the player has the prizes already</param>
    protected void Fill(IReadOnlyList<ChestPrize> prizes, bool areGiven = false)
    {
        claimButton.Active = waiting.Active = false;
        claimed = null;
        // A click on a prize isn't one beside the popup, which would leave the prizes in the chest.
        foreach (var item in rewardDisplayItems) (item.Active, item.TakesTouch) = (false, !areGiven);
        shown = rewardDisplayItems[..Math.Min(prizes.Count, rewardDisplayItems.Length)];
        foreach (var (i, item) in shown.Index())
        {
            var across = (i - (shown.Length - 1) / 2f) * Math.Min(Spread, 540f / shown.Length);
            item.Init(prizes[i], new(across, 150 - MathF.Abs(across) * .12f));
        }
    }

    /// <summary>Lets the prizes jump or glide out of the open chest, all at once or so many seconds `apart`.</summary>
    protected async Task LetOut(double apart = 0, bool glides = false)
    {
        var last = Task.CompletedTask;
        burst.Play();
        flash.Play();
        sparks.Play();
        foreach (var (i, item) in shown.Index())
        {
            last = glides ? item.Glide(mouth) : item.Play(mouth);
            if (apart == 0) continue;
            VoskSoundHelper.Play("coin_get", pitch: Notes.Up(i));
            await Wait.Seconds(apart);
        }
        await last;
        (claimButton.Active, claimButton.Scale) = (true, default);
        await claimButton.ScaleTo(1, .2).SetEase(Ease.OutBack);
    }

    /// <summary>
    /// Closing the popup before the claim leaves the prizes in the chest. During a claim the player can leave after `Patience`
    /// seconds if a service doesn't answer; the prizes come later then.
    /// </summary>
    public override void OnClickClose()
    {
        if (claimed == null || waiting.Active && World.Clock.Time >= claimed + Patience) Answer(false);
    }

    /// <summary>Claims the prizes once they are out of the chest. They only fly to the top bar if they were granted.</summary>
    protected void Claim()
    {
        if (!claimButton.Active) return;
        claimButton.Active = false;
        claimed = World.Clock.Time;
        Flow.Run(this, async () =>
        {
            var isGiven = false;
            try
            {
                var given = Give();
                waiting.Active = !given.IsCompleted;
                isGiven = await given;
            }
            // The player must be able to leave the popup all the same.
            catch (Exception e) when (e is not OperationCanceledException) { Log.Exception(e); }
            waiting.Active = false;
            if (isGiven) await Fly();
            else MasterOverlay.Coin?.Land();
            Answer(isGiven);
        });
    }

    /// <summary>Grants the prizes, unless that has happened before. Returns whether the player has them now.</summary>
    protected abstract Task<bool> Give();

    async Task Fly()
    {
        foreach (var item in shown)
        {
            item.FlyAway();
            await Wait.Seconds(.1);
        }
        await Wait.Seconds(1.1);
    }
}

/// <summary>A chest that opens by itself. It only shows its prizes: they were granted together with what earned them.</summary>
public abstract class ChestPopup<TSelf, TQuestion> : PrizeChest<TSelf, TQuestion> where TSelf : ChestPopup<TSelf, TQuestion>
{
    readonly Image titleImage = new() { Top = 204, TakesTouch = false };
    readonly Image lid = Part(), body = Part(), closed = Part();

    protected abstract ChestContent Content { get; }

    public override SceneObject Tree() => Stage(lid, body, closed, titleImage);

    // The plain boxes of the season pass have names of their own.
    static (string Lid, string Body) PartsOf(string chest) => chest switch
    {
        "BrownChest" => ("box_brown_open", "box_brown_bottom"),
        "GreenChest" => ("box_green_open", "box_green_bottom"),
        "WhiteChest" => ("box_white_open", "box_white_bottom"),
        "BlackChest" => ("box_black_open", "box_black_bottom"),
        _ => ($"img_{chest}_top_open", $"img_{chest}_bottom"),
    };

    static Image Part() => new() { Position = Place, Width = 240, Height = 240, TakesTouch = false };

    protected override void Enter()
    {
        var given = Content;
        title.Text = given.title;
        (title.Active, titleImage.Active) = (given.TitleImage == null, given.TitleImage != null);
        if (given.TitleImage != null) titleImage.Sprite = SpriteCacheHelper.Get(given.TitleImage);
        MasterOverlay.Coin?.HoldBack(given.rewardItems.Sum(static i => i.coinCount) + given.CoinsToCome);
        Fill([.. CountsOf(given.rewardItems).Select(static c => Prize(c.Key, c.Value))], areGiven: true);
        Flow.Run(this, () => Open(given.chest));
    }

    static ChestPrize Prize(string id, int count) => new(
        id, SpriteCacheHelper.Get(Goods.Of(id).Picture),
        RewardData.Item.NumberOf(id, count), RewardData.Item.IsTimed(id, count));

    static OrderedDictionary<string, int> CountsOf(IReadOnlyList<RewardData.Item> items)
    {
        OrderedDictionary<string, int> counts = [];
        foreach (var item in items.Where(static i => i.itemCount > 0 && i.itemName is { Length: > 0 }))
            counts[item.itemName!] = counts.GetValueOrDefault(item.itemName!) + item.itemCount;
        if (items.Sum(static i => Math.Max(0, i.coinCount)) is > 0 and var coins)
            counts[Goods.Coin] = counts.GetValueOrDefault(Goods.Coin) + coins;
        return counts;
    }

    async Task Open(string chest)
    {
        closed.Active = chest.Length > 0;
        lid.Active = body.Active = false;
        if (closed.Active)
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
        await LetOut();
    }

    protected override Task<bool> Give() => Task.FromResult(true);

    /// <summary>The prizes are the player's already, so closing the open chest lets them fly, too.</summary>
    public override void OnClickClose() => Claim();
}

/// <summary>Shows gifts of seasons and events.</summary>
public sealed class RewardGetExPopup : ChestPopup<RewardGetExPopup, ChestContent>
{
    protected override ChestContent Content => Question;
}

/// <summary>Shows the contents of all other chests.</summary>
public sealed class ItemAcquisitionPopup : ChestPopup<ItemAcquisitionPopup, ChestContent>
{
    protected override ChestContent Content => Question;
}

/// <summary>The chest at the end of an episode. What's in it is the player's already.</summary>
public sealed class RewardGetPopup : ChestPopup<RewardGetPopup, RewardData.Item>
{
    const string UnseenKey = "EPISODE_CHEST_UNSEEN";

    sealed record Kept(int Coins, string Item);

    protected override ChestContent Content => new([Question], "Episode chest", "PinkChest");

    /// <summary>The chest that waits to be opened.</summary>
    public static RewardData.Item? Unseen
    {
        get => PrefsUtil.GetObject<Kept>(UnseenKey) is { } kept ? new(kept.Coins, kept.Item) : null;
        set
        {
            if (value == null) Preferences.DeleteKey(UnseenKey);
            else PrefsUtil.SetObject(UnseenKey, new Kept(value.coinCount, value.itemName ?? ""));
        }
    }

    public static async Task Open(RewardData.Item reward)
    {
        await Ask(reward);
        Unseen = null;
    }

    /// <summary>Opens the chest in the lobby, if the game was closed before the player saw it.</summary>
    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            if (Unseen is not { } reward) return FlowResult.WorkNothing;
            await Open(reward);
            return FlowResult.GoToNext;
        }
    }
}

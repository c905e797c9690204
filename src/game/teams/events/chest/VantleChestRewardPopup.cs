using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Races.Boat;

namespace Glintmoor.Game.Teams.Events.Chest;

/// Opens one of the boxes. Answers whether the player has now what was in it.
public sealed class VantleChestRewardPopup : Popup<VantleChestRewardPopup, VantleChestRewardPopup.Box, bool>
{
    /// <param name="Number">from 0 to 2</param>
    public sealed record Box(int Number, IReadOnlyList<VantleChestRewardInfo> Rewards);

    readonly RewardHolderHandler rewardHolderHandler = new();
    readonly Button openButton = new("Open") { Bottom = 180, Width = 300, Height = 108, Name = "OpenChest" };
    readonly Button claimButton = new("Claim") { Bottom = 180, Width = 300, Height = 108, Name = "Claim" };
    readonly Image waiting =
        new Image("spinner") { Bottom = 198, Width = 72, Height = 72, TakesTouch = false }.With(new ShineRotate { zSpeed = -300 });
    bool isClaiming;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;
    protected override string EnterSound => "vantleChest_popup";
    protected override float Darkness => NearlyNight;

    public override SceneObject Tree()
    {
        (openButton.Clicked, claimButton.Clicked) = (OnClickOpen, OnClickClaim);
        return Over(new Element
        {
            Width = 640, Height = 1136,
            Children =
            [
                rewardHolderHandler.Tree(),
                new Ribbon("Well done, team!") { Top = 190, Width = 520 },
                openButton,
                claimButton,
                waiting,
            ],
        });
    }

    protected override void Enter()
    {
        rewardHolderHandler.Redraw(Question.Number);
        rewardHolderHandler.SetupAllRewards(Question.Rewards);
        (isClaiming, claimButton.Active, waiting.Active, openButton.Active) = (false, false, false, true);
    }

    void OnClickOpen()
    {
        openButton.Active = false;
        Flow.Run(this, async () =>
        {
            await rewardHolderHandler.OpenRewards();
            (claimButton.Active, claimButton.Scale) = (true, default);
            await claimButton.ScaleTo(1, .2).SetEase(Ease.OutBack);
        });
    }

    /// One claim for each popup. Only what was given flies to the counter.
    void OnClickClaim()
    {
        if (isClaiming) return;
        isClaiming = true;
        claimButton.Active = false;
        Flow.Run(this, async () =>
        {
            MasterOverlay.Coin?.Expect(Question.Rewards.Where(static r => r.itemId == Goods.Coin).Sum(static r => r.count));
            var claim = VantleChestManager.Instance.ClaimBoxAsync(Question.Number);
            waiting.Active = !claim.IsCompleted;
            var isGiven = await Wait.For(claim);
            waiting.Active = false;
            if (isGiven) await rewardHolderHandler.AnimateGain();
            else
            {
                MasterOverlay.Coin?.Land();
                KeldorRaceToastMessageAnimPopup.Show("That didn't work. Try again:\nyour prize waits for you.");
            }
            Answer(isGiven);
        });
    }

    /// Whatever the player presses opens the box, and then claims. A silent service keeps nobody: its prizes come all the same.
    public override void OnClickClose()
    {
        if (openButton.Active) OnClickOpen();
        else if (claimButton.Active) OnClickClaim();
        else if (waiting.Active) Answer(false);
    }
}

/// The box with its lid, and what flies out of it.
sealed class RewardHolderHandler : Component
{
    const int Slots = 4;
    const float Size = 290, Spread = 150;
    static readonly Vector2 place = new(0, -110), rewardStartPosition = new(0, -60);

    readonly Image chestHeadClosed = Part(), chestHeadOpened = Part(), chestBody = Part();
    readonly Element chest = new() { Position = place, Width = Size, Height = Size };
    readonly Slot[] itemsRoot = [.. Enumerable.Range(0, Slots).Select(static _ => new Slot())];
    readonly Ring burst = new()
    {
        Position = rewardStartPosition, Tint = "#ffc23a", Heat = .12f,
        Radius = Curve.From(60).To(430, .5f),
        Width = Curve.From(150).To(0, .5f, Ease.InSine),
    };
    readonly Flash flash = new("dust")
    {
        Position = rewardStartPosition, Tint = "#ffe9b0", Size = 640,
        Growth = Curve.From(.3f).To(1, .12f).To(0, .3f, Ease.InQuad),
    };
    readonly Particles sparks = new(new ParticleStyle
    {
        Sprites = [Sprites.Find("stardust"), Sprites.Find("fx-spark")],
        Count = 36, Life = (.6f, 1.3f),
        Speed = (250, 900), Angle = (50, 130), Gravity = 900, Drag = .3f,
        Size = (16, 40),
    }) { Position = rewardStartPosition };
    IReadOnlyList<VantleChestRewardInfo>? rewardInfos;
    bool isDone;

    static Image Part() => new() { Stretch = true, TakesTouch = false };

    public Element Tree()
    {
        foreach (var part in new[] { chestHeadOpened, chestBody, chestHeadClosed }) chest.Add(part);
        var rays = new Image("fx-rays")
        {
            Position = place, Width = 1300, Height = 1300, Opacity = .22f, Tint = "#ffd28a", TakesTouch = false,
        }.With(new ShineRotate { zSpeed = -12 });
        return new Element
        {
            Width = 640, Height = 1136,
            Children = [rays, burst, chest, flash, sparks, .. itemsRoot],
        }.With(this);
    }

    public void Redraw(int number)
    {
        chestBody.Sprite = SpriteCacheHelper.Get($"chest_body_{number}");
        chestHeadClosed.Sprite = SpriteCacheHelper.Get($"chest_head_close_{number}");
        chestHeadOpened.Sprite = SpriteCacheHelper.Get($"chest_head_open_{number}");
    }

    /// Closed, and it can't wait.
    public void SetupAllRewards(IReadOnlyList<VantleChestRewardInfo> infos)
    {
        Debugger.Assert(infos.Count > 0, $"{nameof(RewardHolderHandler)} :: {nameof(SetupAllRewards)} :: infos is empty.");
        (chestHeadClosed.Active, chestHeadOpened.Active, rewardInfos, isDone) = (true, false, infos, false);
        (chest.Position, chest.Scale, chest.Rotation) = (place, Vector2.One, 0);
        var shown = Math.Min(infos.Count, Slots);
        for (var i = 0; i < Slots; i++)
        {
            var aside = i - (shown - 1) / 2f;
            itemsRoot[i].Show(i < shown ? infos[i] : null, new(aside * Spread, 150 - MathF.Abs(aside) * 18));
        }
        Flow.Run(this, async () =>
        {
            while (chestHeadClosed.Active && !isOpening)
            {
                await Wait.Seconds(1.1);
                if (!isOpening) await chest.PunchRotation(6, .5, 14);
            }
        });
    }

    bool isOpening;

    public async Task OpenRewards()
    {
        var infos = rewardInfos ?? throw new NullReferenceException("need call SetupRewards()");
        isOpening = true;
        Tweens.Current.KillTarget(chest);
        chest.Rotation = 0;
        PlayOpenBoxSound();
        // It jumps twice, and the second time its lid flies open.
        await TweenVerbs.Sequence(chest)
            .Append(chest.ScaleTo(new Vector2(1.12f, .86f), .1))
            .Append(chest.ScaleTo(new Vector2(.92f, 1.1f), .1))
            .Join(chest.JumpTo(place, 60, 1, .3))
            .Append(chest.ScaleTo(new Vector2(1.16f, .8f), .12))
            .Append(chest.ScaleTo(new Vector2(.9f, 1.14f), .1))
            .Join(chest.JumpTo(place, 110, 1, .36));
        (chestHeadClosed.Active, chestHeadOpened.Active) = (false, true);
        _ = TweenVerbs.Sequence(chest)
            .Append(chest.ScaleTo(new Vector2(1.12f, .88f), .08))
            .Append(chest.ScaleTo(1, .3).SetEase(Ease.OutBack));
        burst.Play();
        flash.Play();
        sparks.Play();
        foreach (var (i, slot) in itemsRoot[..Math.Min(infos.Count, Slots)].Index())
        {
            slot.FlyOut(rewardStartPosition);
            VoskSoundHelper.Play("coin_get", pitch: Notes.Up(i));
            await Wait.Seconds(.14);
        }
        await Wait.Seconds(.7);
        OnCompleteAnim();
    }

    public void OnCompleteAnim() => isDone = true;
    public static void PlayOpenBoxSound() => VoskSoundHelper.Play("vantleChest_sfx_reward_chest_jump");

    /// All of it, to the player's own things.
    public async Task AnimateGain()
    {
        if (!isDone) return;
        foreach (var slot in itemsRoot.Where(static s => s.Active))
        {
            MasterOverlay.Coin?.GainAnimationUi(slot.WorldPosition, slot.ItemId);
            slot.Active = false;
            await Wait.Seconds(.12);
        }
        await Wait.Seconds(1.1);
    }

    sealed class Slot : Element
    {
        readonly Image halo = new("glint-halo") { Width = 190, Height = 190, TakesTouch = false };
        readonly Image rewardItems = new() { Width = 104, Height = 104, KeepsAspect = true, TakesTouch = false };
        readonly Image rewardInfinityFrontBG = new("reward_timer") { Position = new(34, -28), Width = 56, Height = 56, TakesTouch = false };
        readonly Label rewardItemsCount = new("", TextStyle.Number.At(32)) { Y = -70 };
        Vector2 home;

        public Slot()
        {
            (Width, Height) = (118, 118);
            foreach (var part in new Element[] { halo, rewardItems, rewardInfinityFrontBG, rewardItemsCount }) Add(part);
        }

        public string ItemId { get; private set; } = "";

        public void Show(VantleChestRewardInfo? info, Vector2 to)
        {
            (Active, home, ItemId) = (false, to, info?.itemId ?? "");
            if (VantleChestManager.GetSpriteName(info) is { } name) rewardItems.Sprite = SpriteCacheHelper.Get(name);
            rewardInfinityFrontBG.Active = ItemId.Contains("timer");
            rewardItemsCount.Text = rewardInfinityFrontBG.Active ? $"{info?.count}m" : $"x{info?.count}";
        }

        public void FlyOut(Vector2 from)
        {
            (Active, Position, Scale) = (true, from, default);
            _ = this.ScaleTo(1, .2);
            _ = this.MoveTo(home, 1).SetEase(Ease.OutBack);
        }
    }
}

using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Races.Boat;

/// The chest of a place: it comes in, waits for a tap, and lets its prizes out one by one. Answers whether the player has them now.
public sealed class KeldorRaceRewardPopup : Popup<KeldorRaceRewardPopup, KeldorRaceData, bool>
{
    const int Drawers = 4;
    const float ChestSize = 250, Spread = 140;
    static readonly Vector2 chestPlace = new(0, -120), openPlace = new(0, -60);

    readonly KeldorRaceRewardPopupItemDrawer[] drawers =
        [.. Enumerable.Range(0, Drawers).Select(static _ => new KeldorRaceRewardPopupItemDrawer())];
    readonly Label description = new("", TextStyle.Label.At(32)) { Top = 302, Width = 600, Height = 44 };
    readonly Label hint = new("Click to open!", TextStyle.Label.At(28)) { Y = -300 };
    readonly Image closedChest = new() { Position = chestPlace, Width = ChestSize, Height = ChestSize, TakesTouch = false };
    readonly Image openChest = new() { Position = chestPlace, Width = ChestSize, Height = ChestSize, TakesTouch = false };
    readonly Button clickableCurtain =
        new(new Element { Width = 400, Height = 400 }) { Position = chestPlace, Width = 400, Height = 400, Name = "Chest", Sound = null };
    readonly Button claimButton = new("Claim") { Bottom = 170, Width = 300, Height = 108, Name = "Claim" };
    readonly Image buffering = new Image("spinner") { Bottom = 190, Width = 72, Height = 72, TakesTouch = false, Active = false }
        .With(new KeldorRaceRotate { zSpeed = -300 });
    readonly Ring burst = new()
    {
        Position = openPlace, Tint = "#ffc23a",
        Radius = Curve.From(60).To(430, .5f),
        Width = Curve.From(150).To(0, .5f, Ease.InSine),
        Heat = .12f,
    };
    readonly Flash flash =
        new("dust") { Position = openPlace, Tint = "#ffe9b0", Size = 640, Growth = Curve.From(.3f).To(1, .12f).To(0, .3f, Ease.InQuad) };
    readonly Particles sparks = new(new ParticleStyle
    {
        Sprites = [Sprites.Find("stardust"), Sprites.Find("fx-spark")],
        Count = 36, Life = (.6f, 1.3f),
        Speed = (250, 900), Angle = (50, 130), Gravity = 900, Drag = .3f,
        Size = (16, 40),
    }) { Position = openPlace };
    Dictionary<string, int> rewardDictionary = [];
    bool isClaiming;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;
    protected override string EnterSound => "giftbox_reward";
    protected override float Darkness => NearlyNight;

    public override SceneObject Tree()
    {
        (clickableCurtain.Clicked, claimButton.Clicked) = (OnClickChestCurtain, OnClickClaim);
        var rays = new Image("fx-rays")
        {
            Position = chestPlace, Width = 1300, Height = 1300,
            Opacity = .22f, Tint = "#ffd28a", TakesTouch = false,
        }.With(new KeldorRaceRotate { zSpeed = -12 });
        return Over(new Element
        {
            Width = 640, Height = 1136,
            Children =
            [
                rays, burst, openChest, flash, closedChest, sparks, .. drawers,
                new Ribbon("Congratulations!") { Top = 190, Width = 520 },
                description, hint, clickableCurtain, claimButton, buffering,
            ],
        });
    }

    protected override void Enter()
    {
        isClaiming = false;
        SetData(Question);
    }

    public void SetData(KeldorRaceData data)
    {
        if (data.Mine is not { } mine || !KeldorRaceDataHelper.HasReward(data.ReceiveRewardResult?.rewardInfo))
        {
            Debugger.Error("KeldorRaceRewardPopup :: SetData : rewardInfo is empty");
            Answer(false);
            return;
        }
        description.Text = $"You finished {KeldorRaceDataHelper.RankToString(mine.Rank)} in the race!";
        closedChest.Sprite = SpriteCacheHelper.Get($"icon_rank{mine.Rank}_box_close");
        openChest.Sprite = SpriteCacheHelper.Get($"icon_rank{mine.Rank}_box_open");
        rewardDictionary = new(data.ReceiveRewardResult!.rewardInfo!);
        Flow.Run(this, () => AnimateChestOn(rewardDictionary));
    }

    async Task AnimateChestOn(Dictionary<string, int> rewardDict)
    {
        claimButton.Active = clickableCurtain.Enabled = openChest.Active = hint.Active = false;
        closedChest.Active = true;
        foreach (var drawer in drawers) drawer.Active = false;
        if (rewardDict.Count > drawers.Length) Debugger.Error("KeldorRaceRewardPopup :: AnimateChestOn : Out of range");
        foreach (var (drawer, (id, count)) in drawers.Zip(rewardDict)) drawer.DrawReward(id, count);
        // It falls in and lands heavily.
        (closedChest.Position, closedChest.Scale) = (chestPlace + new Vector2(0, 620), new(.9f, 1.1f));
        _ = TweenVerbs.Sequence(closedChest)
            .Append(closedChest.MoveTo(chestPlace, .34).SetEase(Ease.InQuad))
            .Append(closedChest.ScaleTo(new Vector2(1.16f, .82f), .07))
            .Append(closedChest.ScaleTo(new Vector2(.95f, 1.07f), .09))
            .Append(closedChest.ScaleTo(1, .1));
        await Wait.Seconds(.6);
        (clickableCurtain.Enabled, hint.Active) = (true, true);
        _ = hint.PunchScale(new(.2f), .3, 3);
        // It can't wait.
        while (closedChest.Active)
        {
            await closedChest.PunchRotation(7, .5, 14);
            await Wait.Seconds(1.1);
        }
    }

    void OnClickChestCurtain()
    {
        clickableCurtain.Enabled = false;
        if (claimButton.Active) OnClickClaim();
        else Flow.Run(this, AnimateChestOpen);
    }

    async Task AnimateChestOpen()
    {
        hint.Active = false;
        Tweens.Current.KillTarget(closedChest);
        closedChest.Rotation = 0;
        VoskSoundHelper.Play("key_drop");
        _ = closedChest.ScaleTo(new Vector2(1.14f, .84f), .4).SetEase(Ease.InQuad);
        await closedChest.PunchRotation(8, .42, 16);
        (closedChest.Active, openChest.Active, openChest.Scale) = (false, true, new(.9f, 1.14f));
        _ = openChest.ScaleTo(1, .35).SetEase(Ease.OutBack);
        burst.Play();
        flash.Play();
        sparks.Play();
        await Wait.Seconds(.12);
        var shown = drawers[..Math.Min(rewardDictionary.Count, drawers.Length)];
        foreach (var (i, drawer) in shown.Index())
        {
            var across = (i - (shown.Length - 1) / 2f) * Spread;
            drawer.Jump(openPlace, new(across, 150 - MathF.Abs(across) * .12f));
            VoskSoundHelper.Play("coin_get", pitch: Notes.Up(i));
            await Wait.Seconds(.14);
        }
        await Wait.Seconds(.4);
        (claimButton.Active, claimButton.Scale, clickableCurtain.Enabled) = (true, default, true);
        await claimButton.ScaleTo(1, .2).SetEase(Ease.OutBack);
    }

    /// One claim for each popup. Only what was given flies to the counter.
    void OnClickClaim()
    {
        if (isClaiming) return;
        isClaiming = true;
        (claimButton.Active, clickableCurtain.Enabled) = (false, false);
        Flow.Run(this, async () =>
        {
            MasterOverlay.Coin?.Expect(rewardDictionary.GetValueOrDefault(Goods.Coin));
            var given = KeldorRaceHelper.ClaimAsync(Question);
            buffering.Active = !given.IsCompleted;
            var isGiven = await Wait.For(given);
            buffering.Active = false;
            if (isGiven) await Fly();
            else
            {
                MasterOverlay.Coin?.Land();
                KeldorRaceToastMessageAnimPopup.Show("You need an Internet\n connection to claim reward");
            }
            Answer(isGiven);
        });
    }

    async Task Fly()
    {
        foreach (var drawer in drawers.Where(static d => d.Active))
        {
            MasterOverlay.Coin?.GainAnimationUi(drawer.WorldPosition, drawer.RewardId);
            drawer.Active = false;
            await Wait.Seconds(.1);
        }
        await Wait.Seconds(1.1);
    }

    /// Whatever the player presses opens the chest, and then claims. A silent service keeps nobody: its prizes come all the same.
    public override void OnClickClose()
    {
        if (clickableCurtain.Enabled) OnClickChestCurtain();
        else if (buffering.Active) Answer(false);
    }
}

/// One kind of prize.
public sealed class KeldorRaceRewardPopupItemDrawer : Element
{
    readonly Image halo = new("glint-halo") { Width = 190, Height = 190, TakesTouch = false };
    readonly Image itemImage = new() { Width = 108, Height = 108, KeepsAspect = true, TakesTouch = false };
    readonly Label countText = new("", TextStyle.Number.At(32)) { Y = -70 };

    public KeldorRaceRewardPopupItemDrawer()
    {
        (Width, Height) = (118, 118);
        foreach (var part in new Element[] { halo, itemImage, countText }) Add(part);
    }

    public string RewardId { get; private set; } = "";

    public void DrawReward(string rewardId, int count)
    {
        RewardId = rewardId;
        itemImage.Sprite = KeldorRaceHelper.GetRewardSprite(rewardId);
        countText.Text = rewardId.Contains("_timer") ? $"{count}min" : $"x{count}";
    }

    public void Jump(Vector2 from, Vector2 to)
    {
        (Active, Position, Scale) = (true, from, default);
        _ = this.JumpTo(to, 130, 1, .4);
        _ = this.ScaleTo(1, .3).SetEase(Ease.OutBack);
    }
}

using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Toolkit;

namespace Glintmoor.Game.Session.Popups;

/// A video has earned two moves. Another one makes it three, a third one five. Asked how often this play went on before.
public sealed class ContinueRewardPopup : Popup<ContinueRewardPopup, int, int>
{
    const int oneMoveCoin = 12;
    static readonly int[] moves = [2, 3, 5];

    readonly Card[] steps = [.. moves.Select(static _ => new Card { Width = 126, Height = 138, TakesTouch = false })];
    readonly VideoButton watch = new("One more", "") { Width = 264, Height = 96, TextSize = 32 };
    readonly Button play = new("Play") { Width = 180, Height = 96, Name = "Play" };
    int rewardCount;
    bool isWatching;

    int Moves => moves[rewardCount - 1];

    public override SceneObject Tree()
    {
        (watch.Watch, play.Clicked) = (() => Flow.Run(OnClickWatchAD), OnClickClose);
        for (var i = 0; i < steps.Length; i++)
        {
            steps[i].Add(new Label($"+{moves[i]}", TextStyle.Praise.At(58)) { Y = 10 });
            steps[i].Add(new Label("moves", TextStyle.Heading.At(20)) { Bottom = 12 });
        }
        return Page(510, 420, new Ribbon("More moves!"), false,
            new Label("Each video brings more", TextStyle.Body.At(24)) { Top = 68 },
            new Row { Top = 112, Height = 150, Spacing = 18, Children = steps },
            new Row { Bottom = 36, Height = 100, Spacing = 14, Children = [watch, play] });
    }

    protected override void Enter()
    {
        (rewardCount, isWatching) = (1, false);
        ShowSteps();
    }

    void ShowSteps()
    {
        for (var i = 0; i < steps.Length; i++)
        {
            steps[i].Sprite = i == rewardCount - 1 ? "card-selected" : "card";
            steps[i].Opacity = i < rewardCount ? 1 : .55f;
        }
        watch.Active = rewardCount < moves.Length;
        watch.Zone = ContinueVideoGuide.ChanceInfoZone;
        watch.Refresh();
        var step = steps[rewardCount - 1];
        step.Scale = new(.4f);
        _ = step.ScaleTo(1, .35).SetEase(Ease.OutBack, 3);
        VoskSoundHelper.Play("touch");
        SendInventoryLog();
    }

    void SendInventoryLog()
    {
        var (name, worth, logger) = ($"continue_{Question + 1}_{rewardCount}_ad", Moves * oneMoveCoin, new HarrowbyTransactionLogger());
        HarrowbyLogHelper.InventoryLog(logger, HarrowbyStatus.EARN_AD, name, Goods.Coin, worth, true);
        HarrowbyLogHelper.InventoryLog(logger, HarrowbyStatus.USE, name, Goods.Coin, worth, false);
    }

    async Task OnClickWatchAD()
    {
        if (isWatching) return;
        isWatching = true;
        if (await RewardVideo.Watch(ContinueVideoGuide.ChanceInfoZone))
        {
            ContinueVideoGuide.OnShowVideo();
            RewardCapHelper.MarkToday();
            rewardCount++;
            ShowSteps();
        }
        isWatching = false;
        watch.Refresh();
    }

    /// Whoever leaves plays on: the moves are his.
    public override void OnClickClose()
    {
        if (!isWatching) Answer(Moves);
    }
}

/// Before a level: a booster for a video. Answers whether it was earned.
public sealed class FreeBoosterPopup : Popup<FreeBoosterPopup, bool>
{
    static readonly FreeBoosterConditionChecker checker = new("ready", 2, TimeSpan.FromMinutes(30), TimeSpan.FromHours(2));

    readonly VideoButton watch = new("Watch", nameof(FreeBoosterPopup)) { Bottom = 96, Width = 300, Height = 100 };
    bool isWatching;

    public static bool CanShow => checker.CanShowFreeBooster();

    public override SceneObject Tree()
    {
        watch.Watch = () => Flow.Run(OnClickVideoAD);
        return Page(480, 470, new Ribbon("Free booster!"), true,
            new Row { Top = 84, Height = 110, Spacing = 14, Children = [.. ReadyPopup.readyIds.Select(static id => new Image(id) { Width = 104, Height = 104, TakesTouch = false })] },
            new Label("Watch a video, and one of them\nhelps you in this level.", TextStyle.Body.At(24)) { Top = 206, Width = 420 },
            watch, new Button("No, thanks", ButtonStyle.Secondary) { Bottom = 28, Width = 190, Height = 58, TextSize = 24, Name = "NoThanks", Clicked = OnClickClose });
    }

    protected override void Enter()
    {
        isWatching = false;
        VideoShowFailHandleGuide.ResetFailCount();
        watch.Refresh();
    }

    async Task OnClickVideoAD()
    {
        if (isWatching) return;
        isWatching = true;
        var isEarned = await RewardVideo.Watch(nameof(FreeBoosterPopup));
        isWatching = false;
        watch.Refresh();
        if (!isEarned) return;
        checker.ShowAd();
        Answer(true);
    }

    public override void OnClickClose()
    {
        if (isWatching) return;
        checker.Skip();
        Answer(false);
    }
}

/// In the middle of a level: the booster that was tapped, for a video. Only for players who have none at all.
public sealed class PlayRewardItemPopup : Popup<PlayRewardItemPopup, GAME_ITEM, bool>
{
    static readonly FreeBoosterConditionChecker checker = new("play", 2, TimeSpan.FromMinutes(30), TimeSpan.FromHours(2));

    readonly Ribbon title = new("");
    readonly Image itemIcon = new() { Width = 136, Height = 136, TakesTouch = false };
    readonly Label desc = new("", TextStyle.Body.At(23)) { Top = 238, Width = 410, Wraps = true };
    readonly VideoButton watch = new("Watch", nameof(PlayRewardItemPopup)) { Bottom = 96, Width = 300, Height = 100 };
    bool isShownVideoAd;

    public static bool CanShow => PlayPage.IsAllGameItemEmpty() && checker.CanShowFreeBooster();

    public override SceneObject Tree()
    {
        watch.Watch = () => Flow.Run(OnClickGet);
        return Page(480, 530, title, true, new Card("well") { Top = 74, Width = 180, Height = 152, Children = [itemIcon] }, desc,
            watch, new Button("No, thanks", ButtonStyle.Secondary) { Bottom = 28, Width = 190, Height = 58, TextSize = 24, Name = "NoThanks", Clicked = OnClickClose });
    }

    protected override void Enter()
    {
        isShownVideoAd = false;
        VideoShowFailHandleGuide.ResetFailCount();
        watch.Refresh();
        var booster = Booster.Of(Question);
        (title.Text, desc.Text, itemIcon.Sprite) = ($"Free {booster.Title}!", booster.Description, Sprites.Find(booster.Sprite));
    }

    async Task OnClickGet()
    {
        if (isShownVideoAd) return;
        isShownVideoAd = true;
        var isEarned = await RewardVideo.Watch(nameof(PlayRewardItemPopup));
        isShownVideoAd = false;
        watch.Refresh();
        if (!isEarned) return;
        PlayOverlay.Instance?.SetFreeItem(Question);
        RewardVideoAds.SavePlayBoosterRewardWatchDate();
        HarrowbyLogHelper.InventoryLog(HarrowbyStatus.EARN_AD, "EVENT_SURPRISE", Booster.Of(Question).Id, 1);
        checker.ShowAd();
        Answer(true);
    }

    public override void OnClickClose()
    {
        if (isShownVideoAd) return;
        checker.Skip();
        Answer(false);
    }
}

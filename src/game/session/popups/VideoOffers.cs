using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Session.Popups;

/// <summary>
/// Shown after a video that has earned two moves. A second one makes it three, a third one five. `Question` tells how often
/// the level was continued before.
/// </summary>
public sealed class ContinueRewardPopup : Popup<ContinueRewardPopup, int, int>
{
    const int oneMoveCoin = 12;
    static readonly int[] moves = [2, 3, 5];
    public static int MovesForOne => moves[0];

    readonly Card[] steps = [.. moves.Select(static _ => new Card { Width = 126, Height = 138, TakesTouch = false })];
    readonly VideoButton watch = new("One more", "") { Width = 264, Height = 96, TextSize = 32 };
    readonly Button play = new("Play") { Width = 180, Height = 96, Name = "Play" };
    int rewardCount;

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
            new Label("Another video takes you a step further", TextStyle.Body.At(24)) { Top = 68 },
            new Row { Top = 112, Height = 150, Spacing = 18, Children = steps },
            new Row { Bottom = 36, Height = 100, Spacing = 14, Children = [watch, play] });
    }

    protected override void Enter()
    {
        rewardCount = 1;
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

    Task OnClickWatchAD() => Once(async () =>
    {
        if (await RewardVideo.Watch(ContinueVideoGuide.ChanceInfoZone))
        {
            ContinueVideoGuide.OnShowVideo();
            RewardCapHelper.MarkToday();
            rewardCount++;
            ShowSteps();
        }
        watch.Refresh();
    });

    /// <summary>A click beside the popup doesn't close it, as that would cost the player the chance of more moves.</summary>
    public override void OnClickCurtain() { }

    /// <summary>Closing the popup continues the level with the moves earned so far.</summary>
    public override void OnClickClose()
    {
        if (!IsBusy) Answer(Moves);
    }
}

/// <summary>A booster for a video. Answers whether it was earned; by then it's the player's.</summary>
public abstract class VideoOfferPopup<TSelf, TBooster>(FreeBoosterConditionChecker checker)
    : Popup<TSelf, TBooster, bool> where TSelf : VideoOfferPopup<TSelf, TBooster>
{
    readonly VideoButton watch = new("Watch", typeof(TSelf).Name) { Bottom = 96, Width = 300, Height = 100 };

    /// <summary>Decides when the offer may come again: half an hour after a video, two hours after a refusal.</summary>
    protected static FreeBoosterConditionChecker Rests(string key) => new(key, 2, TimeSpan.FromMinutes(30), TimeSpan.FromHours(2));

    protected SceneObject Offer(float height, Ribbon title, params SceneObject[] content)
    {
        watch.Watch = () => Flow.Run(Watch);
        var refuse = new Button("No, thanks", ButtonStyle.Secondary)
        {
            Bottom = 28, Width = 190, Height = 58, TextSize = 24, Name = "NoThanks",
            Clicked = OnClickClose,
        };
        return Page(480, height, title, true, [.. content, watch, refuse]);
    }

    protected override void Enter()
    {
        VideoShowFailHandleGuide.ResetFailCount();
        watch.Refresh();
    }

    protected abstract void Give();

    Task Watch() => Once(async () =>
    {
        var isEarned = await RewardVideo.Watch(typeof(TSelf).Name);
        watch.Refresh();
        if (!isEarned) return;
        _ = Preferences.Together(() =>
        {
            Give();
            checker.ShowAd();
        });
        Answer(true);
    });

    public override void OnClickClose()
    {
        if (IsBusy) return;
        checker.Skip();
        Answer(false);
    }
}

/// <summary>Offers a booster before a level. `Question` is the booster's id. The player keeps it, even if they don't play the level now.</summary>
public sealed class FreeBoosterPopup() : VideoOfferPopup<FreeBoosterPopup, string>(checker)
{
    static readonly FreeBoosterConditionChecker checker = Rests("ready");

    public static bool CanShow => checker.CanShowFreeBooster();

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;

    public override SceneObject Tree() => Offer(470, new Ribbon("Free booster!"),
        new Row
        {
            Top = 84, Height = 110, Spacing = 14,
            Children = [.. ReadyPopup.readyIds.Select(static id => new Image(id) { Width = 104, Height = 104, TakesTouch = false })],
        },
        new Label("Watch a video, and one of them\nhelps you in this level.", TextStyle.Body.At(24)) { Top = 206, Width = 420 });

    protected override void Give() => Trade.Make("EVENT_FREEBOOSTER", get: (Question, 1), earned: HarrowbyStatus.EARN_AD);
}

/// <summary>In the middle of a level: the booster that was tapped. Only for players who have none at all.</summary>
public sealed class PlayRewardItemPopup() : VideoOfferPopup<PlayRewardItemPopup, GAME_ITEM>(checker)
{
    static readonly FreeBoosterConditionChecker checker = Rests("play");

    readonly Ribbon title = new("");
    readonly Image itemIcon = new() { Width = 136, Height = 136, TakesTouch = false };
    readonly Label desc = new("", TextStyle.Body.At(23)) { Top = 238, Width = 410, Wraps = true };

    public static bool CanShow => PlayPage.IsAllGameItemEmpty() && checker.CanShowFreeBooster();

    public override SceneObject Tree() =>
        Offer(530, title, new Card("well") { Top = 74, Width = 180, Height = 152, Children = [itemIcon] }, desc);

    protected override void Enter()
    {
        base.Enter();
        var booster = Booster.Of(Question);
        (title.Text, desc.Text, itemIcon.Sprite) = ($"Free {booster.Title}!", booster.Description, Sprites.Find(booster.Sprite));
    }

    protected override void Give()
    {
        PlayOverlay.Instance?.SetFreeItem(Question);
        RewardVideoAds.SavePlayBoosterRewardWatchDate();
        HarrowbyLogHelper.InventoryLog(HarrowbyStatus.EARN_AD, "EVENT_SURPRISE", Booster.Of(Question).Id, 1);
    }
}

using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Ads;

namespace Glintmoor.Game.Monetization.Rewards;

/// <summary>Shows a video that a screen offers, and tells the player if that fails.</summary>
public static class RewardVideo
{
    /// <summary>True when the player has earned what was promised.</summary>
    /// <param name="name">the offer's name in the statistics, if it isn't the zone's</param>
    public static async Task<bool> Watch(string zone, string? name = null)
    {
        if (!RewardVideoAds.IsAvailableRewardVideoAds())
        {
            RewardVideoAds.WriteRewardVideoCustomLog(name ?? zone, Video.Result.NOT_POSSIBLE_TO_SHOW);
            await RewardAdFailPopup.Ask("ErrNetwork");
            return false;
        }
        var result = await AdManager.Instance.ShowVideo(zone);
        VideoShowFailHandleGuide.RecordVideoShowResult(result, zone);
        RewardVideoAds.WriteRewardVideoCustomLog(name ?? zone, result);
        if (result == Video.Result.COMPLETE_SHOW) RewardCapHelper.CountAdView();
        else if (VideoShowFailHandleGuide.IsRewardNeed()) await VideoShowFailRewardPopup.Ask(zone);
        else if (result != Video.Result.USER_CANCELED) await RewardAdFailPopup.Ask("ErrVideoAD");
        return result == Video.Result.COMPLETE_SHOW;
    }
}

/// <summary>The button that starts a video. After two failures it's grey, and a click only tells that there's no video now.</summary>
public sealed class VideoButton : Button
{
    Action? wanted;

    public VideoButton(string text, string zone) : base(text, ButtonStyle.Primary, "icon-video")
    {
        (Zone, Name) = (zone, "Watch");
        Clicked = () =>
        {
            if (Style == ButtonStyle.Grey) MessageBoxAnim.Show("The Ad is currently unavailable!", 500);
            else wanted?.Invoke();
        };
    }

    /// <summary>The zone in which failures of the button's videos are counted.</summary>
    public string Zone { get; set; }
    public Action? Watch { set => wanted = value; }

    public void Refresh() => Style = VideoShowFailHandleGuide.IsVideoButtonEnabled(Zone) ? ButtonStyle.Primary : ButtonStyle.Grey;
}

/// <summary>Why there was no video.</summary>
public sealed class RewardAdFailPopup : Popup<RewardAdFailPopup, string, bool>
{
    readonly Label description = new("", TextStyle.Body.At(24)) { Top = 214, Width = 400, Wraps = true };

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public override SceneObject Tree() => Page(480, 450, new Ribbon("No video"), true,
        new Glint(150) { Top = 54, Mood = GlintMood.Sad }, description,
        new Button("OK") { Bottom = 30, Width = 220, Height = 88, Name = "OK", Clicked = OnClickClose });

    protected override void Enter() => description.Text = Question == "ErrVideoAD"
        ? "Video AD is currently unavailable,\ncould you try again in a minute?"
        : "Please check\nyour internet connection\nand try again.";
}

/// <summary>Makes up for videos that didn't show: time with a booster, a booster or coins, in turns.</summary>
public sealed class VideoShowFailRewardPopup : Popup<VideoShowFailRewardPopup, string, bool>
{
    const string showFailRewardKey = "SHOW_FAIL_REWARD_KEY";
    const int Kinds = 3, Coins = 21, Minutes = 15;

    readonly GoodsView reward = new() { Scale = new(1.8f) };
    readonly Label rewardName = new("", TextStyle.Heading.At(24)) { Top = 380 };
    Amount given;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public override SceneObject Tree() => Page(480, 560, new Ribbon("Sorry!"), true,
        new Glint(140) { Top = 44, Mood = GlintMood.Happy },
        new Label("No video came. Take this instead!", TextStyle.Body.At(24)) { Top = 178, Width = 420 },
        new Card("well") { Top = 222, Width = 190, Height = 150, Children = [reward] }, rewardName,
        new Button("Get") { Bottom = 34, Width = 260, Height = 96, Name = "Get", Clicked = OnClickClose });

    /// <summary>The gift is granted when the popup opens, not when the player closes it.</summary>
    protected override void Enter()
    {
        var kind = Preferences.GetInt(showFailRewardKey);
        var booster = World.Effects.Range(1, 100) switch { < 45 => Goods.Ready[0], < 80 => Goods.Ready[1], _ => Goods.Ready[2] };
        given = kind == 2 ? (Goods.Coin, Coins) : kind == 1 ? (booster, 1) : (booster + "_timer", Minutes);
        Trade.Make(nameof(VideoShowFailRewardPopup), get: given, place: Question + "_showfail", earned: HarrowbyStatus.EARN_AD, with: () =>
        {
            Preferences.SetInt(showFailRewardKey, (kind + 1) % Kinds);
            VideoShowFailHandleGuide.RecordAfterFailRewardGranted();
        });
        reward.Show(given.Id, given.Count);
        rewardName.Text = given.Id == Goods.Coin ? "Coins" : Goods.Of(given.Id).Title;
    }

    public override void OnClickClose() => Flow.Run(() => Once(async () =>
    {
        MasterOverlay.SetMode(MasterOverlay.OverlayMode.VisibleCoinWithoutPlus);
        if (MasterOverlay.Coin is { } bar)
        {
            bar.HoldBack(given.Id == Goods.Coin ? given.Count : 0);
            var flight = bar.GainAnimationUiAsync(reward.WorldPosition, given.Id, null);
            reward.Active = false;
            await flight;
        }
        Answer(true);
    }));
}

// Only developers can buy tries: players never run out, as each click on "Play" fills them up.
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Monetization.Store;

namespace Glintmoor.Game.Events.Daily.Challenge;

/// <summary>One more try, for coins or for a video.</summary>
partial class ChallengePage
{
    const int TryPrice = 30;
    const string TryId = "eventplay";

    [Cheat("One more try for coins")]
    public void OnClickTryMoreCoin()
    {
        // The try is added inside the trade, so a player who can't pay gets none and is led to
        // `StoreRePopup` instead.
        var isPaid = Trade.Make(TryId, pay: (Goods.Coin, TryPrice), with: static () =>
        {
            WeekendRun.Instance.CountCoins(TryPrice);
            manager.AddMoreTry(1);
        });
        if (isPaid)
        {
            TellTry(Goods.Coin);
            return;
        }
        Shortcut.StepAside();
        Flow.Run(StoreRePopup.Ask);
    }

    [Cheat("One more try for a video")]
    public void OnClickTryMoreAd() => Flow.Run(static async () =>
    {
        // Checked before the "Impression" event, so that only videos that can be shown are counted
        // there.
        if (!ChallengeManager.IsAvailableRewardVideoAds)
        {
            RewardVideoAds.WriteRewardVideoCustomLog(ChallengeVisit.Page, Video.Result.NOT_POSSIBLE_TO_SHOW);
            Shortcut.Say("There's no video");
            return;
        }
        Shortcut.StepAside();
        AnalyticsHelper.LogEvent("RewardAD", "ChallengeBonusTry", "Impression");
        // A video that doesn't count as watched ends here, with neither a try nor a "Complete"
        // event.
        if (!await RewardVideo.Watch(ChallengeVisit.Page)) return;
        manager.AddOneMoreTryWithAdvertisement(true);
        AnalyticsHelper.LogEvent("RewardAD", "ChallengeBonusTry", "Complete");
        TellTry("ads");
    });

    /// <summary>
    /// Call it after the try was added, because the message reads the new `LeftTryCount`. `price`
    /// names what was given for the try: the coin goods or "ads".
    /// </summary>
    static void TellTry(string price)
    {
        AnalyticsHelper.LogItemEarn(TryId, 1, 1, price, 0);
        // The coin display may be missing, and then only the message appears.
        MasterOverlay.Coin?.UpdateCoin();
        Shortcut.Say($"{manager.LeftTryCount} tries");
    }
}

using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Shell;

/// Everything that hangs into lobby and levels. A feature comes and goes with its folder and its lines here.
/// The order is the one in which players meet them; where it doesn't matter, a line above the list says so.
static class Features
{
    static LobbyTab[] Tabs =>
    [
        new("tab-store", "Shop", StoreFlowPage.Make) { IsIndoors = true },
        new("tab-home", "Home", static () => MainFlowPage.Make(LeftBadges, RightBadges)),
    ];

    static BadgeHandler[] LeftBadges => [new DailyRewardBoxBadge(), new PiggyBankBadge()];
    static BadgeHandler[] RightBadges => [];

    /// Each waits for the one before, and may end the row.
    static IPopupFlow[] Greetings =>
    [
        new SorryPopup.Step(),
        new PiggyPopup.Step(),
        new ReadyPopup.Step(),
    ];

    /// Who hears of levels, in any order.
    public static void Listen()
    {
        Grant();
        LevelEvents.Won += static win => LevelMilestones.OnWon(win.level);
        MasterOverlay.WantsCoins = static () =>
        {
            LevelPage.coreFlowPage?.OnMoveToSceneByIndex(CoreFlowPageType.Store);
            StoreRePopup.CheckStoreRePopup();
        };
        RewardCapHelper.Counted += FirebaseLogger.SendRewardWatchCount;
        LevelEvents.Lost += static (level, _, _) => LevelMilestones.OnLost(level);
    }

    /// What purchases bring besides their goods.
    static void Grant()
    {
        var extras = InAppPurchaseEx.Extras;
        extras["starterbundle"] = static () =>
        {
            PackSaleHelper.TakeStarterBundle();
            AppsFlyerLogger.SendSimpleLog("starterbundle");
        };
        extras[PiggyBankInfo.ShopID] = PiggyBankInfo.Empty;
        InAppPurchaseEx.Contents[PiggyBankInfo.ShopID] = PiggyBankInfo.Contents;
        extras["brightrubybundle"] = static () => AppsFlyerLogger.SendSimpleLog("brightrubybundle");
    }

    [Template("LevelPage")]
    static SceneObject Lobby() => LevelPage.Make(new(Tabs, Greetings));
}

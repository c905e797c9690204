using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Offers;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Shell;

/// Everything that hangs into lobby and levels. A feature comes and goes with its folder and its lines here.
/// The order is the one in which players meet them; where it doesn't matter, a line above the list says so.
public static class Features
{
    static LobbyTab[] Tabs =>
    [
        new("tab-store", "Shop", StoreFlowPage.Make) { IsIndoors = true },
        new("tab-home", "Home", static () => MainFlowPage.Make(LeftBadges, RightBadges)),
    ];

    static BadgeHandler[] LeftBadges => [new DailyRewardBoxBadge(), new PiggyBankBadge(), new EpisodeBundleBadge()];
    static BadgeHandler[] RightBadges => [new WeekendBundleBadge(), new BeginnerBadge(), new SeasonSerialBundleBadge(), new SeasonNormalBundleBadge(), new MegaSaleBadge()];

    /// Each waits for the one before, and may end the row.
    static IPopupFlow[] Greetings =>
    [
        new SorryPopup.Step(),
        new EpisodeBundlePopup.Step(),
        new PiggyPopup.Step(),
        new PackagePromotionPopup.Step(),
        new SeasonNewsPopup.Step(), new SeasonNormalBundlePurchasePopup.Step(), new SeasonSerialBundlePurchasePopup.Step(),
        new ReadyPopup.Step(),
    ];

    /// Who hears of levels, in any order.
    public static void Listen()
    {
        Grant();
        LevelEvents.Begun += static (level, _) => ContinueVideoGuide.OnLevelStartWithoutContinue(level.GlobalIndex - 1);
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
        extras["starterbundle"] = static where =>
        {
            PackagePromotionPopup.OnBoughtStarter(where);
            AppsFlyerLogger.SendSimpleLog("starterbundle");
        };
        extras["weekendbundle1"] = extras["weekendbundle2"] = static _ => PackSaleHelper.ForgetWeekendViews();
        extras[EpisodeBundleSystem.BundleID] = EpisodeBundleSystem.OnBought;
        extras[MegaSaleManager.BundleID] = static _ => MegaSaleManager.SetMegaSalePurchaseTime();
        extras["dontgiveupbundlevol1"] = extras["dontgiveupbundlevol2"] = static _ => PackSaleHelper.EndDontGiveup(true);
        extras["starterpack"] = StarterPackPopup.OnBought;
        extras[PiggyBankInfo.ShopID] = static _ => PiggyBankInfo.Empty();
        InAppPurchaseEx.Contents[PiggyBankInfo.ShopID] = PiggyBankInfo.Contents;
        extras["brightrubybundle"] = static _ => AppsFlyerLogger.SendSimpleLog("brightrubybundle");
    }

    [Template("LevelPage")]
    static SceneObject Lobby() => LevelPage.Make(new(Tabs, Greetings));
}

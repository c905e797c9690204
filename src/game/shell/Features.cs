using System.Globalization;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Competition.Leagues.Leaderboard;
using Glintmoor.Game.Competition.Leagues.Master;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Competition.Races.Star;
using Glintmoor.Game.Consent;
using Glintmoor.Game.Consent.Notifications;
using Glintmoor.Game.Consent.Popups;
using Glintmoor.Game.Consent.Support;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events;
using Glintmoor.Game.Events.Daily;
using Glintmoor.Game.Events.Daily.Calendar;
using Glintmoor.Game.Events.Daily.Challenge;
using Glintmoor.Game.Events.Daily.Notices;
using Glintmoor.Game.Events.Daily.Weekday;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Events.Season.Jigsaw;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Offers;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Teams.Events.Chest;

namespace Glintmoor.Game.Shell;

/// <summary>
/// Connects all features with the lobby and the levels. To remove a feature, remove its folder and its lines here.
/// Each list is in the order in which players meet its entries.
/// </summary>
public static class Features
{
    static LobbyTab[] Tabs =>
    [
        new("tab-store", "Shop", StoreFlowPage.Make) { IsIndoors = true },
        new("tab-events", "Events", static () => EventsFlowPage.Make(Banners)),
        new("tab-home", "Home",
            static () => MainFlowPage.Make(LeftBadges, RightBadges, new PremiumPassStatus(), new DataSyncBanner(), new ChallengeBanner())),
        new("tab-team", "Team", Vantle.Screens.TeamFlowPage.Make),
        new("tab-rank", "Ranks", LeaderboardFlowPage.Make),
    ];

    static EventBanner[] Banners =>
    [
        new PremiumPassBanner(),
        new SeasonEventBanner(),
        new WeekendEventBanner(),
        new MasterLeagueBanner(),
        new StarRaceBanner(),
        new DedizErurBanner(),
        new TeamTrophyBanner(),
        new DailyMissionBanner(),
        new DailyRewardBanner(),
        new DailyGiftBanner(),
    ];
    static BadgeHandler[] LeftBadges =>
    [
        new MasterLeagueBadge(),
        new StarRaceBadge(),
        new KeldorRaceSceneBanner(),
        new PiggyBankBadge(),
        // So far down because the events tab leads to the daily gifts, too.
        new DailyRewardBoxBadge(),
        new EpisodeBundleBadge(),
    ];
    static BadgeHandler[] RightBadges =>
    [
        new SeasonEventBadge(),
        new ChallengeBadge(),
        new VantleChestBanner(),
        new DailyMissionBadge(),
        new WeekendBundleBadge(),
        new BeginnerBadge(),
        new SeasonSerialBundleBadge(),
        new SeasonNormalBundleBadge(),
        new MegaSaleBadge(),
        new DataSyncBadge(),
        new SeasonEventBundleBanner(),
    ];

    // These run one after another. Each may end the row with `FlowResult.StopFlow`.
    static IPopupFlow[] Greetings =>
    [
        new SaveQuestion(),
        new ChallengeRewardPopup.Step(), new RewardGetPopup.Step(),
        new JigsawContentManager.Greeting(),
        new SorryPopup.Step(),
        new WelcomeBackPopup.Step(), new DailyRewardPopup.Step(), new DailyMissionClearPopup.Step(),
        new PremiumPassSeasonIsOverPopup.Step(), new PremiumPassStatus.Step(),
        new MasterLeagueBoardPopup.Step(),
        new Endings.Step(),
        new KeldorRaceEnterPopup.Step(),
        new EpisodeBundlePopup.Step(),
        new PiggyPopup.Step(),
        new PackagePromotionPopup.Step(),
        new SeasonNewsPopup.Step(), new SeasonNormalBundlePurchasePopup.Step(), new SeasonSerialBundlePurchasePopup.Step(),
        new DataSyncLoginPopup.Step(),
        new SeasonEventBundlePopup.Step(),
        new MasterLeagueCheckNetworkPopup.Step(), new MasterLeagueNotiPopup.Step(),
        new StarRaceNotiPopup.Step(), new VantleChestTutorialPopup.Step(),
        new DailyMissionPopup.Step(), new ChallengeNotiPopup.Step(),
        new ReadyPopup.Step(),
    ];

    /// <summary>Lets the features know of levels, the lobby, purchases and the account. The order doesn't matter.</summary>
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
        AdManager.Instance.OnPrevShow += static type =>
        {
            if (type == AdManager.AdType.INTERSTITIAL) ConnectionStepLogHelper.SendInterstitialStart();
        };
        AdManager.Instance.OnClosed += static type =>
        {
            if (type == AdManager.AdType.INTERSTITIAL) ConnectionStepLogHelper.SendInterstitialEnd();
        };
        LevelEvents.Lost += static (level, _, _) => LevelMilestones.OnLost(level);
        LevelPage.Entered += static () =>
        {
            _ = Vantle.TeamDBController.Instance.UpdateMyInfoAsync();
            // The team's place in the ranks depends on the player's score.
            _ = Vantle.TeamDBController.Instance.UpdateMyScoreAsync(Vantle.Screens.VantleCustom.ClearedLevels, -1);
        };
        ListenToDays();
        ListenToSeasons();
        ListenToChallenge();
        ListenToRaces();
        ListenToLeague();
        KeepWithAccount();
        Settle();
    }

    static void ListenToDays()
    {
        Midnight.Passed += DailyRewardPopup.Step.GreetAtRest;
        LevelPage.Entered += static () =>
        {
            if (LevelPage.Visits > 1) return;
            // Prizes that weren't shown before the game ended are shown now. Until then the coin display leaves out their coins.
            var (treasure, chest) = (WeekendRun.Unseen?.Reward.coin ?? 0, RewardGetPopup.Unseen?.coinCount ?? 0);
            MasterOverlay.Coin?.Recall(treasure + chest + DailyMission.CoinsToShow);
        };
        LevelEvents.Begun += static (_, _) => WelcomeBackPopup.OnBegun();
        LevelEvents.Begun += DailyMission.OnBegun;
        LevelEvents.Won += DailyMission.OnWon;
        Interludes.BeforeClear.Add(static _ =>
        {
            var gains = AchieveProgressPopup.After(DailyMission.TakeGain(), StarRace.TakeGain(), MasterLeague.TakeTrophy());
            return AchieveProgressPopup.ShowAsync(gains);
        });
        ContinuePopup.LastWords.Add(static () =>
        {
            if (!DailyMission.CanShowProgress) return null;
            var gained = (CollectionSystem.Instance.GetMissionItemSpriteName(), $"+{DailyMission.ApplyProgressCount}");
            return new LossWarning("Are you sure? You will lose it.", gained);
        });
        ControlCenterResponder.OnHandledPushItem += static (_, _) =>
        {
            MasterOverlay.Coin?.UpdateCoin();
            LevelPage.coreFlowPage?.Refresh();
        };
    }

    static void ListenToSeasons()
    {
        MoorLook.Find = static () =>
        {
            _ = NewSeasonEventManager.Instance.CheckSeasonChangedAsync();
            return NewSeasonEventManager.Instance.Look;
        };
        MoorLook.Changed += static () =>
        {
            if (LevelPage.IsCurrent && !PageManager.IsChanging) LevelPage.coreFlowPage?.Refresh();
        };
        // There's no event until the server's time is known, so the lobby has to be updated now.
        ServerTime.onServerTimeStateChangedHandler += static state =>
        {
            if (state == ServerTimeState.Valid && LevelPage.IsCurrent && !PageManager.IsChanging) LevelPage.coreFlowPage?.Refresh();
        };
        LevelPage.Music = static () => SeasonManager.Instance.IsChristmas ? "bgm_ingame_brindel" : "intro_bgm";
        InAppPurchaseEx.Features[SeasonEventIAPController.BundleId] = new(
            static () => NewSeasonEventManager.Instance.Store.IsBundleOnSale, nameof(StoreSeasonEventItem));
        LevelEvents.Won += PremiumPassManager.OnWon;
        ReadyPopup.HasNews = static () => PremiumPassManager.Instance.UpdateNewStep();
        InAppPurchaseEx.Features[PremiumPassPurchasePopup.ShopID] = new(
            static () => PremiumPassManager.Instance.IsTicketOnSale, nameof(StoreTicketItem))
        {
            Buy = PremiumPassContinueBanner.Activate,
        };
        FennickHelper.OnSuccessDataSync += static () => PremiumPassManager.Instance.TakeOver();
    }

    static void ListenToChallenge()
    {
        LevelEvents.Won += WeekendRun.OnWon;
        FennickHelper.OnSuccessDataSync += WeekendRun.TakeOver;
        ContinuePopup.LastWords.Add(static () =>
        {
            if (PhasedRun.Played is not { Place: { Step: > 1 } place } run) return null;
            return new LossWarning(
                $"Are you sure?\nYou will go back to level Phase\u00a0{place.Phase}\u00a0-\u00a01 and all lanterns will turn off.",
                [.. Enumerable.Range(1, run.PhaseLength).Select(i => (i < place.Step ? "lamp-on" : "lamp-off", ""))]);
        });
    }

    // Every win moves the player's boat in the boat race, even in a level that was cleared before.
    static void ListenToRaces()
    {
        LevelEvents.Won += static win => { _ = KeldorRaceHelper.SubmitAsync(); };
        LevelEvents.Won += static win => { _ = LeaderboardDataHelper.UploadPlayerData(); };
        LevelPage.Entered += LeaderboardDataHelper.IntroducePlayer;
        LevelEvents.Won += StarRace.OnWon;
        StarRaceBadge.Listen();
        LevelEvents.Won += VantleChestManager.OnWon;
        VantleChestManager.Listen();
        LevelPage.Entered += static () => _ = StarRace.ReadyAsync(true, true, false);
        ReadyPopup.Companion = new(KeldorRacePopupBanner.Make, KeldorRaceHelper.IsUnlockedLevel);
    }

    static void ListenToLeague()
    {
        LevelEvents.Won += MasterLeague.OnWon;
        MasterLeagueBadge.Listen();
        LevelEx.SeasonNumber = MasterLeague.GetSeasonNumber;
        UserDataDeleteHelper.Services.Add(static async id =>
            await MasterLeague.RequestDelete(id) ? ErrorReason.Ok : new(false, "fail to delete champions league userinfo"));
    }

    // Adds what the features offer in the settings, and the question that may come between two levels.
    static void Settle()
    {
        SettingPopup.Switches.Add(new("Reminders", "icon-alarm", "Reminders", static () => Reminders.IsOn, SwitchReminders)
        {
            IsShown = static () => Reminders.IsAvailable,
        });
        AccountDialog.Translate = static page => page.With(new FindAndLocalizeAllText());
        SettingPopup.Buttons.Insert(0, new("Help", static () => "Help", ShowHelp));
        SettingPopup.Buttons.Insert(1, new(
            "AdChoices",
            static () => "Ad choices",
            static () => VoskConsentHelper.ShowOptOutAdsSetting(null))
        {
            IsShown = static () => OutsideServices.Current.ConsentForms.IsAvailable && Platform.Platform.IsNeedTargetingAdsAgree(),
        });
        ReadyPopup.BeforeNext = static level => HavingFunPopup.IsDue(level.GlobalIndex)
            ? HavingFunPopup.CheckHavingFunPopup(level.GlobalIndex)
            : null;
    }

    static void SwitchReminders(bool on)
    {
        VoskSoundHelper.Play("button_click");
        Reminders.IsOn = on;
    }

    // Opens the help, and tells the support what it has to know about the player.
    static void ShowHelp()
    {
        var tier = UserTierInfo.Instance.GetUserTier();
        Help.SetCustomMetaData("tier", ((int)tier).ToString(CultureInfo.InvariantCulture));
        Help.SetCustomMetaData("RFM", tier.ToString());
        Help.SetCustomMetaData("userId", TorvaneHelper.UserId ?? "");
        Help.SetCustomMetaData("DeviceMemory", Phone.Current.MemoryMegabytes.ToString(CultureInfo.InvariantCulture));
        Help.ShowHelp();
    }

    // Connects the game with the player's account: cloud saves, signing in and the support.
    static void KeepWithAccount()
    {
        TorvaneHelper.OnCompleteInit += static (result, type) => Flow.Run(() => Director.FollowLogin(result, type));
        TorvaneHelper.OnCompleteInit += TellSupport;
        TorvaneHelper.OnCompleteSocialLogin += TellSupport;
        SaveQuestion.Watch();
        LevelEvents.Won += static _ =>
        {
            FennickHelper.UploadClientData(UserLevelDataConverter.Name, DataManager.GetThemeIdx());
            if (UserIdManager.Instance.GetCurrentUserId() is { } id) TeamDBController.Instance.UpdateLevel(id, DataManager.PlayedMaxLevel);
        };
        Wallet.itemChangedCallback += static (_, _) => FennickHelper.UploadClientData(UserWalletDataConverter.Name, -1);
        // `PlayerConfig` marks what the player has taken or bought, so it has to be uploaded like the wallet.
        PlayerConfig.OnConfigUpdated += static _ => FennickHelper.UploadClientData(UserGameDataConverter.Name, -1);
        FennickHelper.OnSuccessDataSync += static () =>
        {
            MasterOverlay.Coin?.UpdateCoin();
            LevelPage.coreFlowPage?.Refresh();
        };
        FennickHelper.OnCompleteDataSync += static (result, choice) =>
        {
            if (result == SyncResult.Success && choice == ResolveDataConflictResult.SelectServer) Flow.Run(CloseWhatIsOld);
        };
        SettingPopup.PlayerId = static () => TorvaneHelper.IsReady ? TorvaneHelper.UserId : null;
        SettingPopup.Buttons.Add(new(
            "DataSync",
            static () => DataSyncManager.IsLogin ? "Sign out" : "Sign in",
            static () => PopupManager.Show(nameof(DataSyncLoginPopup)))
        {
            IsShown = static () => MultiPlatformUtility.IsDataSyncSupported,
        });
        SettingPopup.Buttons.Add(new(
            "DeleteAccount",
            static () => "Delete account",
            static () => Flow.Run(UserDataDeleteHelper.ShowDeleteAccountPopup))
        {
            IsQuiet = true,
        });
    }

    // Closes the lobby's popups after another save has replaced the player's: they may still show a level or a gift of the old one.
    // If the popup for signing in is open, none of them does, and all stay.
    static async Task CloseWhatIsOld()
    {
        await PopupManager.Settled();
        if (LevelPage.IsCurrent && !PopupHelper.IsPopupOpen(nameof(DataSyncLoginPopup))) PopupManager.CloseAll(destroy: true);
    }

    // Gives the support the player's id, under another key if signing in has failed.
    static void TellSupport(LoginResult result, LoginBridge.TYPE type)
    {
        if (TorvaneHelper.UserId is not { } id) return;
        var isIn = result is LoginResult.Success or LoginResult.SuccessWithResolveDuplicateLogin;
        Help.SetCustomMetaData(isIn ? TorvaneHelper.TORVANE_USER_ID_KEY : TorvaneHelper.TORVANE_FAIL_USER_ID_KEY, id);
    }

    // Registers what happens after single purchases, besides giving the goods.
    static void Grant()
    {
        var extras = InAppPurchaseEx.Extras;
        extras["starterbundle"] = static where =>
        {
            PackagePromotionPopup.OnBoughtStarter(where);
            AppsFlyerLogger.SendSimpleLog("starterbundle");
        };
        extras[PremiumPassPurchasePopup.ShopID] = static _ =>
        {
            PremiumPassManager.Instance.BuyPremium();
            PremiumPassLogger.Purchase();
        };
        extras[SeasonEventIAPController.BundleId] = SeasonEventIAPController.OnBoughtBundle;
        for (var i = 1; i <= SeasonEventIAPController.SerialCount; i++)
        {
            var number = i;
            extras[SeasonEventIAPController.SerialId + number] = place => SeasonEventIAPController.OnBoughtSerial(number, place);
        }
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
    static SceneObject Lobby() => LevelPage.Make(new(Tabs, Greetings) { Scenery = [LevelPagePresenter.Make()] });
}

using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Analytics.CommonLog;
using Glintmoor.Game.Competition.Leagues.Leaderboard;
using Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Consent;
using Glintmoor.Game.Consent.Notifications;
using Glintmoor.Game.Consent.Support;
using Glintmoor.Game.Data;
using Glintmoor.Game.Data.Bundles;
using Glintmoor.Game.Events.Daily.Notices;
using Glintmoor.Game.Events.Daily.Weekday;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Navigation.Badges;
using Glintmoor.Game.Platform.Backend;
using AnalyticsHelper = Glintmoor.Game.Analytics.AnalyticsHelper;

namespace Glintmoor.Game.Shell;

/// <summary>Registers what is called in each phase of a start. The order matters.</summary>
static class RuntimeGeneratedInitializer
{
    public static void Register()
    {
        var phases = Phases.Current;
        phases.Add(Phase.SubsystemRegistration,
            UserDataDeleteHelper.CheckAccountDeletion,
            TorvaneHelper.CheckAccountDeletion,
            static () => Debugger.DebuggerInitializer = new DebuggerInitializer());
        phases.Add(Phase.AfterAssembliesLoaded,
            RegisterActionEvents,
            FennickHelper.Init,
            RegisterSignIn,
            RegisterCloudSave,
            RegisterConsentForm,
            VuzoduRUHelper.AfterAssembliesLoaded,
            KeldorHelper.SetTorvaneCallback,
            static () => KeldorHelper.SetKeldorUser(new KeldorRaceUser()),
            TalmorHelper.SetTorvaneCallback,
            static () => TalmorHelper.SetExternalFunctionsDelegate(new ExternalFunctionsDelegate()),
            ExternalFunctionsDelegate.Init);
        phases.Add(Phase.BeforeSceneLoad,
            EnvironmentArgumentHelper.StartApplication,
            StandardSimpleJsonSerializer.Initialize,
            PublisherTransfer.Init,
            BadgeManager.Initialize,
            ApplicationEventHelper.Initialize,
            static () => DataManager.Services = new DataServices(),
            static () => Module.AddModuleContext(new AppsFlyerManager()),
            static () => Module.AddModuleContext(new PlatformContext()),
            static () => Module.AddModuleContext(new HarrowbyInstance()),
            static () => Module.AddModuleContext(new HelpShiftManager()),
            static () => Module.AddModuleContext(AdManager.Instance),
            RegisterSenders,
            AnalyticsManager.BindEvents,
            FirebaseInitializer.Bind,
            AppsFlyerAdRevenueInitializer.Bind,
            CrashlyticsInitializer.InitCrashlytics,
            FacebookInitializer.Begin,
            ActionEventManager.Begin,
            BootTimeLogger.RegisterEvent,
            ControlCenter.Bind,
            Features.Listen,
            TorvaneHelper.Init,
            static () => DeepLinkReceiver.CallIfActivated(null));
        phases.Add(Phase.AfterSceneLoad,
            static () => (AssetBundleHelper.Storage, AssetBundleHelper.Database) = (new FirebaseStorage(), new FirebaseDatabase()),
            Watchdog.Start,
            static () => World.Current.Add(new SceneObject { Name = nameof(SendStacktrace) }.With(new SendStacktrace())),
            BackupHandler.AfterSceneLoad,
            PerformanceInfoLogger.Initialize,
            static () => PushHelper.AddPush(new DailyMissionPush(static () => DailyMission.IsEventOpen)),
            static () => PushHelper.AddPush(new DailyPush()),
            static () => PushHelper.AddPush(new DedizErurRacePush(KeldorRaceHelper.IsUnlockedLevel)));
    }

    // The events with "CV30" in their names come first: each listens to a later one, and has to do so before that one starts.
    static void RegisterActionEvents()
    {
        ActionEventBase[] all =
        [
            new ClearLevelCV30Event(),
            new ContinueCV30Event(),
            new GainCoinPriceCV30Event(),
            new InterstitialCV30Event(),
            new PlayTimeCV30Event(),
            new PurchaseCV30Event(),
            new SessionCV30Event(),
            new UseCoinPriceCV30Event(),
            new VideoCV30Event(),
            new FirstDayPlayTimeEvent(),
            new ClearLevelEvent(),
            new ContinueEvent(),
            new GainCoinPriceEvent(),
            new InterstitialEvent(),
            new PlayTimeEvent(),
            new PurchaseEvent(),
            new SessionEvent(),
            new UseCoinPriceEvent(),
            new VideoEvent(),
        ];
        foreach (var actionEvent in all) ActionEventManager.SetActionEvent(actionEvent);
        ActionEventManager.SetActionEventConfigHelper(new FirebaseActionEventConfigHelper());
    }

    // On a desktop there are no advertisements, so nobody is asked about them. With "--consent-form" developers see the questions.
    static void RegisterConsentForm()
    {
        if (LaunchArguments.Has("consent-form")) OutsideServices.Current.ConsentForms = new ConsentFormForDevelopment();
        OutsideServices.Current.Support = new HelpPages();
        var form = new MaxUmpConsent();
        form.Load();
        UmpHelper.SetUmpConsent(form);
    }

    // On a desktop there's no service to sign in with. With "--sign-in" developers get one of their own.
    static void RegisterSignIn()
    {
        if (LaunchArguments.Has("sign-in") && ConfigManager.GetConfig<SignInConfig>("signin") is { url: { } url })
        {
            var outside = OutsideServices.Current;
            var place = new SignInForDevelopment(url);
            (outside.SocialNetwork, outside.MachineAccount) = (place, place);
        }
        TorvaneHelper.AddLoginBridge(new FacebookLoginBridge());
        TorvaneHelper.AddLoginBridge(new GoogleLoginBridge());
    }

    sealed record SignInConfig(string? url);

    // The order is the one in which a restored save is written.
    static void RegisterCloudSave()
    {
        FennickHelper.SetDataConflictResolver(new DataConflictResolver());
        FennickHelper.AddDataConverter(new UserGameDataConverter());
        FennickHelper.AddDataConverter(new UserLevelDataConverter());
        FennickHelper.AddDataConverter(new UserWalletDataConverter());
        TorvaneHelper.SetDuplicateLoginResolver(new DuplicateLoginResolver());
    }

    static void RegisterSenders()
    {
        AnalyticsHelper.AddSender(new AnalyticsAppsflyerSender());
        AnalyticsHelper.AddSender(new AnalyticsFirebaseSender());
        AnalyticsHelper.AddSender(new AnalyticsPirwickSender());
    }
}

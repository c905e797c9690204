/*
 * Brings up the attribution service once consent is given, and ties other work to its start.
 * Initialize waits a tick, checks consent and adds an object whose script starts the service; the
 * script then calls TellStarted, which raises OnAfterInitialize. The retention events and the
 * count of advertisement revenue hang on that event, so they must be subscribed before the script
 * starts. The static properties keep their values in State, which is looked up in the current
 * world.
 */
using System.Globalization;
using Glintmoor.Device;
using Glintmoor.Engine;
using Pf = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Analytics;

/// <summary>Starts the service that knows from which campaign a player came.</summary>
[SendInterface(typeof(IModuleContext))]
public sealed class AppsFlyerManager : IModuleContext
{
    static readonly int[] retentionDays = [1, 2, 3, 7, 14, 28];
    static State state => World.Current.Get<State>();

    public AppsFlyerManager()
    {
        OnAfterInitialize += LogAFRetentionEvent;
        Pf.OnChangeConsentAgree += (_, agreed) => Instance?.TrackingONOFF(!agreed);
        FirebaseInitializer.OnTokenReceived += (_, token) => OutsideServices.Current.Attribution.UpdateUninstallToken(token);
    }

    public static AppsFlyerManager? Instance => state.Instance;
    public static event Action OnAfterInitialize { add => state.OnAfterInitialize += value; remove => state.OnAfterInitialize -= value; }

    /// <summary>The campaign and the purchase that features may add to their events.</summary>
    public static string CampaignName { get => state.CampaignName; set => state.CampaignName = value; }
    public static string PurchaseID { get => state.PurchaseID; set => state.PurchaseID = value; }
    public static string PurchaseItem { get => state.PurchaseItem; set => state.PurchaseItem = value; }

    /// <summary>
    /// Called after the service's Start, so subscribers find it started.
    /// </summary>
    internal static void TellStarted() => state.OnAfterInitialize?.Invoke();

    public bool IsInitialized { get; private set; }

    public void Initialize() => Flow.Run(InitializeAsync);

    async Task InitializeAsync()
    {
        await Wait.Tick();
        // The checks come after the wait, so they see the consent as it stands then.
        if (IsInitialized || !AnalyticsManager.IsConsentGiven) return;
        state.Instance = this;
        CreateObject();
        IsInitialized = true;
        AnalyticsHelper.SetUserProperty("af_id", OutsideServices.Current.Attribution.Id);
    }

    static void CreateObject()
    {
        if (Templates.Make("AppsFlyerObject") is not { } made) return;
        var table = PlatformContext.ConfigurationTable;
        var script = made.Get<AppsFlyerObjectScript>()!;
        // OnStart reads these fields, so they're filled before the object is added to the world.
        script.devKey = table.appsflyer_appid ?? "";
        script.appID = GetAppId(table);
        script.getConversionData = true;
        made.Survives = true;
        World.Current.Add(made);
    }

    /// <summary>
    /// Turning on goes through Initialize, so the consent check applies here too.
    /// </summary>
    public void TrackingONOFF(bool turnOff)
    {
        if (turnOff) OutsideServices.Current.Attribution.Stop();
        else if (!IsInitialized) Initialize();
        Debugger.Verbose(turnOff ? "AppsFlyer off" : "AppsFlyer on");
    }

    public static string GetAppId(ConfigurationTable table)
    {
        // Apple and Windows stores identify the app by storekey, the others by bundle; a missing
        // entry gives an empty string.
        var hasStoreKey = table.storeType is PlatformContext.StoreType.AppleStore or PlatformContext.StoreType.WindowsStore;
        return (hasStoreKey ? table.storekey : table.bundle) ?? "";
    }

    /// <summary>Logs an event on certain days after the installation, to tell how many players come back.</summary>
    public static void LogAFRetentionEvent()
    {
        // Whole spans of 24 hours, not calendar days: 2.9 days after the installation count as 2,
        // which is in the list.
        var days = (int)(World.Current.Clock.Now.DateTime - Profile.InstallTime).TotalDays;
        if (!retentionDays.Contains(days)) return;
        // On day 7 this is "d7": AppsFlyer gets "af_d7", and the default services get "d7".
        var name = string.Create(CultureInfo.InvariantCulture, $"d{days}");
        AnalyticsHelper.LogEvent("af_" + name, ANALYTICS_TYPE.APPSFLYER, new EventParameters().Add("af_" + name, "1"));
        AnalyticsHelper.LogEvent(name, "1");
    }

    /// <summary>
    /// Lives in the world and not in static fields, so that each world has its own instance,
    /// handlers and purchase data.
    /// </summary>
    sealed class State
    {
        public AppsFlyerManager? Instance;
        public Action? OnAfterInitialize;
        public string CampaignName = "none", PurchaseID = "", PurchaseItem = "";
    }
}

/// <summary>Starts the attribution service together with the object, and keeps what the service finds out about the player's campaign.</summary>
public sealed class AppsFlyerObjectScript : Component
{
    public string devKey = "", appID = "";
    public bool isDebug, getConversionData;

    [Template("AppsFlyerObject")]
    public static SceneObject Make() => new SceneObject().With(new AppsFlyerObjectScript());

    protected override void OnStart()
    {
        Debugger.Verbose($"AppsFlyer start: {appID}, {getConversionData}");
        // Without getConversionData no callback is passed, and the profile's campaign fields stay
        // as they are.
        OutsideServices.Current.Attribution.Start(devKey, appID, isDebug, getConversionData ? OnConversionDataSuccess : null);
        AppsFlyerManager.TellStarted();
    }

    /// <summary>
    /// A key that is absent leaves the profile's value alone, while one present with null clears
    /// it.
    /// </summary>
    static void OnConversionDataSuccess(IReadOnlyDictionary<string, string?> data)
    {
        if (data.TryGetValue("campaign", out var campaign)) Profile.Campaign = campaign ?? "";
        if (data.TryGetValue("af_siteid", out var site)) Profile.AFSiteID = site ?? "";
        if (data.TryGetValue("media_source", out var source)) Profile.MediaSource = source ?? "";
        if (data.TryGetValue("af_keywords", out var keywords)) Profile.AFKeywords = keywords ?? "";
    }
}

/// <summary>Starts the count of what advertisements earn, together with the attribution service.</summary>
public static class AppsFlyerAdRevenueInitializer
{
    /// <summary>
    /// Must run before the script's OnStart, as the event isn't repeated for late subscribers.
    /// </summary>
    public static void Bind() => AppsFlyerManager.OnAfterInitialize += Init;
    public static void Init() => OutsideServices.Current.Attribution.StartAdRevenue();
}

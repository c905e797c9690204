/*
 * Bind hooks the start to the platform's events; DelayInit then prepares the analytics service and
 * ends in OnSuccessInitialize or OnFailInitialize. Until then, callbacks and user properties wait
 * in two queues of the world's State, which Publish empties through SafeInvoke. Push messages take
 * a path of their own: RegisterMessaging subscribes the handlers, and a device token reaches
 * Report either from the service's event or from the request in SendDeviceTokenDaily.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Pf = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Analytics;

public enum FirebaseType { Mock, Implemented }

public sealed record FirebaseMessageArgs(string NotificationTitle, string NotificationBody, IReadOnlyDictionary<string, string> Data);

/// <summary>Starts the analytics and messaging services, and keeps what depends on them waiting until then.</summary>
public static class FirebaseInitializer
{
    /// <summary>
    /// REGISTERED_FBM_TOKEN names a flag that is set to 1 once RegisterAtStart has been requested;
    /// the token itself isn't stored under it.
    /// </summary>
    public const string REGISTERED_FBM_TOKEN = "registered_fbm_token", DEVICE_TOKEN = "firebase_devicetoken";
    /// <summary>
    /// Names the day of the last report, without a time, so that SendDeviceTokenDaily can compare
    /// whole days.
    /// </summary>
    public const string DEVICE_TOKEN_SENDDATE = "firebase_devicetoken_senddate";
    const string CheckedPermissionKey = "checked_noti_permission";
    const ANALYTICS_TYPE TokenReceivers = ANALYTICS_TYPE.PIRWICK | ANALYTICS_TYPE.FIREBASE;

    /// <summary>
    /// Looked up on each use, so the queues, flags and handlers belong to the world that is current
    /// at that moment.
    /// </summary>
    static State state => World.Current.Get<State>();
    static OutsideServices services => OutsideServices.Current;

    public static event Action<object?, string> OnTokenReceived
    {
        add => state.TokenReceived += value;
        remove => state.TokenReceived -= value;
    }
    public static event Action<object?, FirebaseMessageArgs> OnMessageReceived
    {
        add => state.MessageReceived += value;
        remove => state.MessageReceived -= value;
    }

    /// <summary>Whether the services have started successfully.</summary>
    public static bool CheckAndFixedFirebase => state.checkAndFixedFirebase;

    /// <summary>Whether the start is over, successfully or not.</summary>
    public static bool FinishedCheckFirebase => state.finishedCheckFirebase;
    /// <summary>
    /// Empty until OnFIRTokenReceived runs. A token that SendDeviceTokenDaily fetches goes to
    /// Report but isn't kept here.
    /// </summary>
    public static string FirebaseDeviceToken => state.firebaseDeviceToken;
    public static FirebaseType Type => FirebaseType.Implemented;

    /// <summary>Before the first scene.</summary>
    public static void Bind()
    {
        Pf.InitBAAS += Init;
        // With `always`, the request goes through even if Pf.AutoPushPermission is off. The result
        // is ignored, so this path doesn't start the daily report.
        Pf.OnShowPushPermission += () => RegisterMessaging(always: true);
    }

    /// <summary>Calls `callback` at once or, if the services don't run yet, as soon as they do. If they can't start, it's never called.</summary>
    public static void InvokeWithInitSafety(Action callback)
    {
        // Tests whether the start is over, not whether it succeeded: after a failure the callback
        // must reach SafeInvoke and be dropped there, because nothing would empty the queue again.
        if (state.finishedCheckFirebase) SafeInvoke(callback);
        else state.OnFinishInitialize.Enqueue(callback);
    }

    static void SafeInvoke(Action? callback)
    {
        // The work is posted to the world rather than called here, so a caller can't rely on it
        // having run when the method returns.
        if (state.checkAndFixedFirebase && callback != null) World.Current.Post(callback);
    }

    /// <summary>Properties are written before other waiting work runs.</summary>
    public static void SetUserPropertyWithInitSafety(string key, string value)
    {
        // Write captures the key and value, so a queued write uses what was passed in at the time
        // of the call.
        if (state.finishedCheckFirebase) SafeInvoke(Write);
        else state.SetUserPropertyAfterInit.Enqueue(Write);

        void Write()
        {
            Debugger.Verbose($"FirebaseInitializer.SetUserPropertyWithInitSafety::key: {key}, value: {value}");
            services.Analytics.SetUserProperty(key, value);
        }
    }

    static void Init() => TaskManager.DoNextFrame(() => Flow.Run(DelayInit), 5);

    static async Task DelayInit()
    {
        // The Apple store counts as ready without Prepare. Google and Amazon depend on its result,
        // and an exception leaves `ready` false. Any other store also ends in OnFailInitialize.
        var ready = ApplicationUtil.IsAppleStore;
        if (ApplicationUtil.IsGoogleStore || ApplicationUtil.IsAmazonStore)
        {
            try { ready = await services.Analytics.Prepare(); }
            catch (Exception e) { Debugger.Error($"Firebase Initialize Exception: {e}"); }
        }
        if (ready) OnSuccessInitialize();
        else OnFailInitialize();
    }

    static void OnSuccessInitialize()
    {
        Debugger.Verbose("FirebaseInitializer.OnSuccessInitialize::");
        // Collection is set to the player's consent before Publish, so queued work can't run ahead
        // of it. The handler then follows later changes of that consent.
        if (Pf.IsNeedTargetingAdsAgree())
        {
            services.Analytics.SetCollection(Pf.IsTOSAgreed);
            Pf.OnChangeConsentAgree += static (_, agreed) => services.Analytics.SetCollection(agreed);
        }
        if (RegisterMessaging(always: false)) Flow.Run(SendDeviceTokenDaily);
        // Both flags must be set before Publish: SafeInvoke drops whatever it gets while
        // checkAndFixedFirebase is false.
        state.checkAndFixedFirebase = state.finishedCheckFirebase = true;
        if (AnalyticsManager.IsConsentGiven) services.Analytics.SetUserId(Profile.VID);
        Publish();
    }

    static void OnFailInitialize()
    {
        Debugger.Verbose("FirebaseInitializer.OnFailInitialize::");
        // Only the end of the start is recorded, so Publish empties the queues and SafeInvoke
        // discards each entry. The daily token is still requested.
        state.finishedCheckFirebase = true;
        Publish();
        Flow.Run(SendDeviceTokenDaily);
    }

    static void Publish()
    {
        foreach (var queue in new[] { state.SetUserPropertyAfterInit, state.OnFinishInitialize })
            while (queue.TryDequeue(out var work)) SafeInvoke(work);
    }

    /// <summary>
    /// Returns false if messaging doesn't apply: on stores other than Google and Apple, even with
    /// `always`, or if neither `always` nor Pf.AutoPushPermission allows it.
    /// </summary>
    static bool RegisterMessaging(bool always)
    {
        var isAndroid = ApplicationUtil.IsGoogleStore;
        if (!isAndroid && !ApplicationUtil.IsAppleStore || !always && !Pf.AutoPushPermission) return false;
        var messages = services.PushMessages;
        // The start and OnShowPushPermission can both get here. Without the flag, the handlers
        // would be subscribed twice and each token reported twice.
        if (!state.IsListening)
        {
            state.IsListening = true;
            messages.TokenReceived += OnFIRTokenReceived;
            messages.MessageReceived += OnFIRMessageReceived;
        }
        // From API level 33 on, Android shows notifications only after the player has granted a
        // permission at run time. The saved key limits the question to one time.
        if (isAndroid && !Preferences.HasKey(CheckedPermissionKey) && NativeInterface.GetAndroidAPILevel() > 32)
        {
            messages.AskPermission();
            Preferences.SetInt(CheckedPermissionKey, 1);
        }
        if (!Preferences.HasKey(REGISTERED_FBM_TOKEN))
        {
            Preferences.SetInt(REGISTERED_FBM_TOKEN, 1);
            messages.RegisterAtStart();
        }
        return true;
    }

    static void OnFIRTokenReceived(string token)
    {
        Debugger.Verbose("FirebaseInitializer.OnFIRTokenReceived::");
        state.firebaseDeviceToken = token;
        Report(services.PushMessages, token);
    }

    static async Task SendDeviceTokenDaily()
    {
        var today = World.Current.Clock.Now.Date;
        // A date never saved reads as MinValue and so counts as long ago. Only a difference of 0
        // days skips the request; if the clock was set back by a day, the difference is -1 and the
        // token is sent.
        if (ApplicationUtil.IsAmazonStore || (today - PrefsUtil.GetDateTime(DEVICE_TOKEN_SENDDATE, DateTime.MinValue)).Days == 0) return;
        try
        {
            Debugger.Verbose("FirebaseInitializer.SendDeviceTokenDaily: GetTokenAsync");
            var token = await services.PushMessages.GetToken();
            Debugger.Verbose("FirebaseInitializer.SendDeviceTokenDaily: GetTokenAsync complete");
            // An empty token or an exception leaves the saved date as it was, so the next start of
            // the services tries again on the same day.
            if (string.IsNullOrEmpty(token)) Debugger.Error("FirebaseInitializer.SendDeviceTokenDaily.GetTokenAsync failed result null");
            else Report(null, token);
        }
        catch (Exception e) { Debugger.Error($"FirebaseInitializer.SendDeviceTokenDaily.GetTokenAsync failed {e}"); }
    }

    /// <summary>
    /// The date is saved last, so a handler that throws leaves the report due. `sender` is the
    /// message service for a token event and null for the daily request.
    /// </summary>
    static void Report(object? sender, string token)
    {
        AnalyticsHelper.LogEvent("devicetoken", TokenReceivers, [.. AnalyticsHelper.SplitStrByPartLen(token, 64)]);
        state.TokenReceived?.Invoke(sender, token);
        PrefsUtil.SetDateTime(DEVICE_TOKEN_SENDDATE, World.Current.Clock.Now.Date);
    }

    static void OnFIRMessageReceived(PushMessage message)
    {
        Debugger.Verbose("FirebaseInitializer.OnFIRMessageReceived::");
        // A missing title or body becomes an empty string, so handlers needn't check these for
        // null.
        state.MessageReceived?.Invoke(services.PushMessages, new(message.Title ?? "", message.Body ?? "", message.Data));
    }

    /// <summary>Called when the game ends.</summary>
    internal static void Release()
    {
        services.PushMessages.TokenReceived -= OnFIRTokenReceived;
        services.Analytics.Release();
    }

    sealed class State
    {
        public readonly Queue<Action> SetUserPropertyAfterInit = new(), OnFinishInitialize = new();
        public Action<object?, string>? TokenReceived;
        public Action<object?, FirebaseMessageArgs>? MessageReceived;
        /// <summary>
        /// The first two flags together tell the stage: both false while waiting, only
        /// finishedCheckFirebase after a failure, both true when the services run.
        /// </summary>
        public bool checkAndFixedFirebase, finishedCheckFirebase, IsListening;
        public string firebaseDeviceToken = "";
    }
}

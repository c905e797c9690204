using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Analytics;

/// <summary>Passes the log and every failed assertion on to the crash reporter.</summary>
public static class CrashlyticsInitializer
{
    static ICrashReporter reporter => OutsideServices.Current.CrashReporter;

    public static void InitCrashlytics()
    {
        Debugger.OnSendAllowedLog += OnSendAllowedLog;
        World.Current.Get<State>().Watch(World.Current);
    }

    // Tells the crash reporter something, but only with the player's consent. Before the first line it gets the player's id
    // and the installed version.
    static void Tell(Action line) => FirebaseInitializer.InvokeWithInitSafety(() =>
    {
        if (!AnalyticsManager.IsConsentGiven) return;
        var state = World.Current.Get<State>();
        if (!state.IsIntroduced)
        {
            state.IsIntroduced = true;
            reporter.SetUserId(Profile.VID);
            reporter.SetKey("it", Profile.InstallTimeStr);
            reporter.SetKey("iv", Profile.InstallVersion + Profile.InstallPrefix);
        }
        line();
    });

    static void OnSendAllowedLog(LogLevel level, string message)
    {
        if (level == LogLevel.Assert) ReportCrashlyticsNonFatal(new Exception(message));
        else Tell(() => reporter.Log(message));
    }

    static void OnUnresolvedExceptionHandler(UnhandledExceptionEventArgs? arguments)
    {
        try
        {
            if (arguments?.ExceptionObject is Exception e && e.GetType() == typeof(Exception)) ReportCrashlyticsNonFatal(e);
        }
        catch (Exception) { Log.Error("CrashlyticsInitializer.OnUnresolvedExceptionHandler:: Failed to resolve exception"); }
    }

    public static void ReportCrashlyticsNonFatal(Exception exception) => Tell(() => reporter.Record(exception));

    // Removes the handler when the world ends. Otherwise the process would keep the world in memory for ever.
    sealed class State : IDisposable
    {
        public bool IsIntroduced;
        UnhandledExceptionEventHandler? handler;

        public void Watch(World world)
        {
            Dispose();
            handler = (_, arguments) => world.Run(() => OnUnresolvedExceptionHandler(arguments));
            AppDomain.CurrentDomain.UnhandledException += handler;
        }

        public void Dispose() => AppDomain.CurrentDomain.UnhandledException -= handler;
    }
}

/// <summary>Tells the social network once that it may make limited use only of the player's data.</summary>
public static class FacebookInitializer
{
    const string LimitedUseKey = "ZaraDavazuzo_FacebookLduFlagEnabled";
    static ISocialNetwork network => OutsideServices.Current.SocialNetwork;

    public static void Begin() => Flow.Run(LimitDataUse);

    static async Task LimitDataUse()
    {
        if (Preferences.HasKey(LimitedUseKey))
        {
            Debugger.Verbose("FacebookSDK LDU already enabled");
            return;
        }
        await Wait.Until(static () => network.IsInitialized);
        network.SetDataProcessingOptions(["LDU"], 0, 0);
        Preferences.SetInt(LimitedUseKey, 1);
        Debugger.Verbose("FacebookSDK LDU enabled");
    }

    public static void Initialize()
    {
        if (network.IsInitialized) network.ActivateApp();
        else network.Initialize(network.ActivateApp);
    }
}

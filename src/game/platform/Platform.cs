using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

public interface IModuleContext
{
    void Initialize();
}

/// <summary>What the game stands on: its start, the player's consent, and what they have brought in by purchases and advertisements.</summary>
public static partial class Platform
{
    const float LongTask = .1f;
    static State state => World.Current.Get<State>();

    public enum CONSENT { TOS_Agreed, Targeting_Ads_Agreed }

    /// <summary>Keys under which older builds saved the player's agreement.</summary>
    public enum CONSENT_DEPRECATED { GDPR_Agreed, Vosk_TermsAgree }

    public delegate void OnChangeConsentAgreeEvent(CONSENT type, bool isAgreed);
    public delegate void ATTAgreeEvent(bool isAgreed);
    public delegate void InitBAASEvent();
    public delegate Task OnCompleteInitializeEvent(IProgress<float>? progress);
    public delegate void OnEnterFromApplicationPauseEvent();

    public static event OnChangeConsentAgreeEvent OnChangeConsentAgree
    {
        add => state.ConsentChanged.Add(value);
        remove => state.ConsentChanged.Remove(value);
    }
    public static event OnCompleteInitializeEvent OnCompleteInitialize
    {
        add => state.Completed.Add(value);
        remove => state.Completed.Remove(value);
    }
    public static event ATTAgreeEvent ATTAgree { add => state.ATTAgree += value; remove => state.ATTAgree -= value; }
    public static event InitBAASEvent InitBAAS { add => state.InitBAAS += value; remove => state.InitBAAS -= value; }
    public static event OnEnterFromApplicationPauseEvent OnEnterFromApplicationPause
    {
        add => state.Entered += value;
        remove => state.Entered -= value;
    }
    public static event Action OnShowPushPermission
    {
        add => state.ShowPushPermission += value;
        remove => state.ShowPushPermission -= value;
    }

    public static bool AutoPushPermission { get => state.AutoPushPermission; set => state.AutoPushPermission = value; }
    public static bool IsInitialized => state.IsInitialized;

    // ---- Start ----

    /// <summary>Runs six steps, each worth a sixth of the progress. If one fails, the start fails, and the later ones don't run.</summary>
    public static async Task InitAsync(IProgress<float>? progress)
    {
        (string Name, Func<IProgress<float>, Task> Run)[] steps =
        [
            ("Platform.PreventInvalidCalendarException", PreventInvalidCalendarException),
            ("Platform.InitConsentAsync", InitConsentAsync),
            ("Platform.InvokeInitBass", InvokeInitBass),
            ("Module.InitAsync", Module.InitAsync),
            ("Profile.Init", Profile.Init),
            ("Platform.InvokeOnCompleteInitializeAsync", InvokeOnCompleteInitializeAsync),
        ];
        await AsyncUtility.RunActions("InitAsync", steps.Length, i =>
        {
            Debugger.Verbose($"RunActions: Platform.InitAsync Called: {steps[i].Name}");
            return steps[i].Run(AsyncUtility.Part(progress, i, steps.Length));
        }, LongTask);
        state.IsInitialized = true;
    }

    // Creates the calendar of the player's culture before the first date is written or read.
    static Task PreventInvalidCalendarException(IProgress<float> progress)
    {
        _ = CultureInfo.CurrentCulture.Name switch
        {
            "ar-SA" or "ar" => new UmAlQuraCalendar(),
            "th-TH" or "th" => new ThaiBuddhistCalendar(),
            "ps-AF" or "ps" => new HijriCalendar(),
            _ => (Calendar?)null,
        };
        progress.Report(1);
        return Task.CompletedTask;
    }

    static async Task InitConsentAsync(IProgress<float> progress)
    {
        Log.Info($"Pellorin.GDPR.Promotion.GDPRAgreeAdvertisement::IsTOSAgreed: {IsTOSAgreed}");
        await InvokeOnChangeConsentAgreeAsync(CONSENT.TOS_Agreed, IsTOSAgreed, AsyncUtility.Part(progress, 0, 2));
        if (IsNeedTargetingAdsAgree())
        {
            Log.Info($"Pellorin.GDPR.Promotion.GDPRAgreeAdvertisement::IsTargetingAdsAgreed: {IsTargetingAdsAgreed}");
            await InvokeOnChangeConsentAgreeAsync(CONSENT.Targeting_Ads_Agreed, IsTargetingAdsAgreed, progress);
        }
        progress.Report(1);
    }

    /// <summary>Like `InitConsentAsync`, but calls all listeners at once, not over several frames.</summary>
    public static void InitConsent()
    {
        Tell(CONSENT.TOS_Agreed, IsTOSAgreed);
        if (IsNeedTargetingAdsAgree()) Tell(CONSENT.Targeting_Ads_Agreed, IsTargetingAdsAgreed);
    }

    static void Tell(CONSENT type, bool isAgree)
    {
        foreach (var handler in state.ConsentChanged.ToArray()) handler(type, isAgree);
    }

    static Task InvokeOnChangeConsentAgreeAsync(CONSENT type, bool isAgree, IProgress<float> progress)
    {
        var handlers = state.ConsentChanged.ToArray();
        return AsyncUtility.RunActions("InvokeOnChangeConsentAgreeAsync", handlers.Length, i =>
        {
            Debugger.Verbose($"RunActions: Platform.InvokeOnChangeConsentAgreeAsync: Called {i}: {NameOf(handlers[i])}");
            handlers[i](type, isAgree);
            progress.Report((i + 1f) / handlers.Length);
            return Task.CompletedTask;
        }, LongTask);
    }

    static Task InvokeInitBass(IProgress<float> progress)
    {
        state.InitBAAS?.Invoke();
        progress.Report(1);
        return Task.CompletedTask;
    }

    static Task InvokeOnCompleteInitializeAsync(IProgress<float> progress)
    {
        var handlers = state.Completed.ToArray();
        return AsyncUtility.RunActions("InvokeOnCompleteInitializeAsync", handlers.Length, i =>
        {
            Debugger.Verbose($"RunActions: Platform.InvokeOnCompleteInitializeAsync: Called {i}: {NameOf(handlers[i])}");
            return handlers[i](AsyncUtility.Part(progress, i, handlers.Length));
        }, LongTask);
    }

    /// <summary>Starts all listeners of `OnCompleteInitialize` without waiting for them.</summary>
    public static void InvokeOnCompleteInitialize()
    {
        foreach (var handler in state.Completed.ToArray()) Flow.Run(() => handler(null));
    }

    static string NameOf(Delegate handler) => $"{handler.Method.DeclaringType?.Name}.{handler.Method.Name}";

    internal static void InvokeOnEnterFromApplicationPause() => state.Entered?.Invoke();

    // ---- Way out and back ----

    internal static string RecoverPoint { get => state.RecoverPoint; set => state.RecoverPoint = value; }

    /// <summary>Call this before something takes the player out of the game. Their next return then doesn't raise `OnEnterFromApplicationPause`.</summary>
    public static void SetRecoverPoint(string name)
    {
        Debugger.Assert(!string.IsNullOrEmpty(name), "Platform.SetRecoverPoint is null or empty");
        RecoverPoint = name ?? "";
    }

    /// <summary>Calls the method with this name on every component that has one.</summary>
    public static void BroadcastMessage(string msg, object? param = null)
    {
        foreach (var root in World.Current.Root.Children.ToArray()) root.Broadcast(msg, param);
    }

    public static void SystemAlert(string title, string message, string positiveButton, string? negativeButton, Action<bool>? callback)
    {
        Debugger.Assert(!string.IsNullOrEmpty(title), "Platform.SystemAlert title instance is null or empty");
        Debugger.Assert(!string.IsNullOrEmpty(message), "Platform.SystemAlert message instance is null or empty");
        Debugger.Assert(!string.IsNullOrEmpty(positiveButton), "Platform.SystemAlert positiveButton instance is null or empty");
        NativeInterface.SystemAlert(title, message, positiveButton, negativeButton, callback);
    }

    public static void ShowPushPermission() => state.ShowPushPermission?.Invoke();

    public static void SafeCallback(Action? action) => action?.Invoke();
    public static void SafeCallback<T>(Action<T>? action, T p1) => action?.Invoke(p1);
    public static void SafeCallback<T1, T2>(Action<T1, T2>? action, T1 p1, T2 p2) => action?.Invoke(p1, p2);

    sealed class State
    {
        public readonly List<OnChangeConsentAgreeEvent> ConsentChanged = [];
        public readonly List<OnCompleteInitializeEvent> Completed = [];
        public ATTAgreeEvent? ATTAgree;
        public InitBAASEvent? InitBAAS;
        public OnEnterFromApplicationPauseEvent? Entered;
        public Action? ShowPushPermission;
        public bool AutoPushPermission = true;
        public bool IsInitialized;
        public string RecoverPoint = "";
    }
}

/// <summary>Modules that are initialised while the platform starts, one after another.</summary>
public static class Module
{
    static List<IModuleContext> moduleContexts => World.Current.Get<State>().Contexts;

    [ReceiveInterfaceMethod(ReceiveInterfaceLoadType.BeforeSceneLoad)]
    public static void AddModuleContext(IModuleContext context) => moduleContexts.Add(context);

    public static Task InitAsync(IProgress<float> progress)
    {
        var contexts = moduleContexts.ToArray();
        if (contexts.Length == 0) progress.Report(1);
        return AsyncUtility.RunActions("Module.InitAsync", contexts.Length, i =>
        {
            Debugger.Verbose($"RunActions: Module.InitAsync: Called {i}: {contexts[i].GetType().FullName}");
            contexts[i].Initialize();
            progress.Report((i + 1f) / contexts.Length);
            return Task.CompletedTask;
        }, .1f);
    }

    sealed class State { public readonly List<IModuleContext> Contexts = []; }
}

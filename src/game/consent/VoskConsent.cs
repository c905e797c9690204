using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Pf = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Consent;

/// <summary>The game's publisher and its legal pages. An address is the name of one of the game's own pages, or a web address.</summary>
public sealed class VoskConsentSetting
{
    public string companyDisplayName = "";
    public string termsOfServiceURL = "";
    public string privacyPolicyURL = "";
    public string advertisingPartnersURL = "";
    public string emailAddressForCRM = "";
    public string termsOfServiceKRURL = "";
    public string privacyPolicyKRURL = "";

    public bool DidFillEverything
    {
        get
        {
            string[] all =
            [
                companyDisplayName, termsOfServiceURL, privacyPolicyURL, advertisingPartnersURL, emailAddressForCRM,
                termsOfServiceKRURL, privacyPolicyKRURL,
            ];
            return !all.Contains("");
        }
    }

    public static VoskConsentSetting Load()
    {
        const string company = "Glintmoor";
        var setting = Resources.Has(company) ? Json.Read<VoskConsentSetting>(Resources.Text(company)!) ?? new() : new();
        Debugger.Assert(setting.DidFillEverything, "VoskConsent : Fill everything!");
        return setting;
    }
}

/// <summary>The questions that the player answers before they play. If one fails, the game goes on, and the next start asks again.</summary>
public static class VoskConsentHelper
{
    static VoskConsentBehaviour host => VoskConsentBehaviour.Instance;

    /// <summary>Asks the player to agree to the terms, once.</summary>
    public static Task BeginAsync() => Pf.IsTOSAgreed ? Task.CompletedTask : host.Begin();

    /// <summary>Asks whether advertisers may use the player's data, if the game has advertisements.</summary>
    public static Task BeginCmpAsync() => host.BeginCmp();

    /// <summary>Asks whether the player may be tracked in other apps, on systems that have this question.</summary>
    public static Task BeginATTAsync() => host.CanShowATT() ? host.BeginATT() : Task.CompletedTask;

    /// <summary>Asks all three questions, one after another.</summary>
    public static async Task BeginAllAsync()
    {
        await BeginAsync();
        await BeginCmpAsync();
        await BeginATTAsync();
    }

    /// <summary>Lets the player change their answer about advertisements.</summary>
    public static Task ShowOptOutAdsSettingAsync() => host.ShowOptOutAdsSetting();

    public static async void ShowOptOutAdsSetting(Action? callback)
    {
        await ShowOptOutAdsSettingAsync();
        callback?.Invoke();
    }
}

/// <summary>Holds the consent windows. They're in front of the lock that keeps clicks from the scene behind.</summary>
public sealed partial class VoskConsentBehaviour : Component
{
    public enum WindowType { ConsentKR, ConsentEU, ConsentWorld, TargetingAds, ATT }

    const string IS_GDPR_REJECTED_KEY = "VOSKCONSENT_IS_GDPR_REJECTED";
    const int InFront = 31000;
    const double Patience = 3;

    public static VoskConsentBehaviour Instance
    {
        get
        {
            var known = World.Current.Get<State>();
            if (known.Instance.Exists()) return known.Instance!;
            var stage = Templates.Make("VoskConsent")!;
            World.Current.Add(stage);
            return known.Instance = stage.Require<VoskConsentBehaviour>();
        }
    }

    [Template("VoskConsent")]
    static SceneObject Layout() =>
        new Canvas { Layer = SortingLayer.Popup, Order = InFront, Survives = true }.With(new VoskConsentBehaviour());

    public static bool IsGdprRejected
    {
        get => PrefsUtil.GetBool(IS_GDPR_REJECTED_KEY);
        private set => PrefsUtil.SetBool(IS_GDPR_REJECTED_KEY, value);
    }

    public VoskConsentSetting Setting => field ??= VoskConsentSetting.Load();

    /// <summary>Asks the player to agree to the terms. Players in Korea have a window of their own.</summary>
    public Task Begin() => NativeInterface.GetCurrentLocaleID().Contains("KR") ? ShowTOSKR() : ShowTOSWorld();

    public Task ShowTOSKR() => Ask("ConsentKR_Portrait");
    public Task ShowTOSWorld() => Ask("ConsentWorld");
    public Task ShowTOSEU() => Ask("ConsentEU_Portrait");
    public Task ShowTargetingAds() => Ask("ConsentTargetingAds");

    // Shows a window, and waits for the player's answer as long as it takes. Throws if there's no such window.
    async Task Ask(string template)
    {
        var answered = new TaskCompletionSource();
        SceneObject? made = null;
        TextField.BlurAny();
        ScreenLock.Lock();
        try
        {
            made = Templates.Make(template) ?? throw new InvalidOperationException($"There is no window '{template}'.");
            Object.Add(made);
            var window = made.Require<ConsentWindow>();
            window.Initialize(Setting);
            window.OnDidClickStartPlaying += () => answered.TrySetResult();
            await Wait.Until(() => answered.Task.IsCompleted);
        }
        finally
        {
            ScreenLock.Unlock();
            SceneObject.Destroy(made);
        }
    }

    // ---- The form about advertisements ----

    public Task BeginCmp() => Follow(nameof(BeginCmp), UmpHelper.ShowConsent);
    public Task ShowOptOutAdsSetting() => Follow(nameof(ShowOptOutAdsSetting), UmpHelper.ShowConsentAgain);

    static async Task Follow(string step, Func<Task<UmpResult>> show)
    {
        ScreenLock.Lock();
        try
        {
            var (status, message) = await show();
            Debugger.Log($"{step} :: {status} : {message}");
            if (status is not (UmpStatusType.Agreed or UmpStatusType.Rejected)) return;
            Pf.IsTargetingAdsAgreed = status == UmpStatusType.Agreed;
            if (status == UmpStatusType.Rejected) IsGdprRejected = true;
        }
        catch (Exception e) when (e is not OperationCanceledException) { Log.Exception(e); }
        finally { ScreenLock.Unlock(); }
    }

    sealed class State { public VoskConsentBehaviour? Instance; }
}

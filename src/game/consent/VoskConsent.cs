using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Pf = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Consent;

/// Who publishes the game, and what his players can read. A page of the game is named, anything else is a web address.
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

/// What a player is asked before he plays. Whatever goes wrong with a question, the game goes on, and the next start asks again.
public static class VoskConsentHelper
{
    static VoskConsentBehaviour host => VoskConsentBehaviour.Instance;

    /// The terms, once.
    public static Task BeginAsync() => Pf.IsTOSAgreed ? Task.CompletedTask : host.Begin();

    /// Whether advertisements may follow him, where somebody shows any.
    public static Task BeginCmpAsync() => host.BeginCmp();

    /// Whether the system may recognise him elsewhere, where it can.
    public static Task BeginATTAsync() => host.CanShowATT() ? host.BeginATT() : Task.CompletedTask;

    /// He wants to change his mind about advertisements.
    public static async void ShowOptOutAdsSetting(Action? callback)
    {
        await host.ShowOptOutAdsSetting();
        callback?.Invoke();
    }
}

/// Holds the windows. They stand above the lock that keeps touches from the scene behind.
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

    /// Players in Korea decide line by line.
    public Task Begin() => NativeInterface.GetCurrentLocaleID().Contains("KR") ? ShowTOSKR() : ShowTOSWorld();

    public Task ShowTOSKR() => Ask("ConsentKR_Portrait");
    public Task ShowTOSWorld() => Ask("ConsentWorld");
    public Task ShowTOSEU() => Ask("ConsentEU_Portrait");
    public Task ShowTargetingAds() => Ask("ConsentTargetingAds");

    /// He reads as long as he likes. A window that can't be made asks nothing.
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

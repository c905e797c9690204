using Glintmoor.Device;
using Glintmoor.Engine;
using Pf = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Consent;

public enum UmpStatusType
{
    NoInstance, BeforeLoad, UpdateError, LoadError, ShowError, NotRequired, Obtained, ReadyToShow, Agreed, Rejected,
}

public sealed record UmpResult(UmpStatusType status, string message);

/// <summary>Asks whether advertisers may use the player's data.</summary>
public interface IUmpConsent
{
    Task<UmpResult> Show();

    /// <summary>Asks even if the player has answered before.</summary>
    Task<UmpResult> ShowAgain();
}

/// <summary>Passes requests on to the game's `IUmpConsent`. Without one the answer is `NoInstance`.</summary>
public static class UmpHelper
{
    static readonly UmpResult none = new(UmpStatusType.NoInstance, "IUmpConsent impl does not exist");

    [ReceiveInterfaceMethod(ReceiveInterfaceLoadType.AfterAssembliesLoaded)]
    public static void SetUmpConsent(IUmpConsent consent) => World.Current.Get<State>().Consent = consent;
    public static Task<UmpResult> ShowConsent() => World.Current.Get<State>().Consent?.Show() ?? Task.FromResult(none);
    public static Task<UmpResult> ShowConsentAgain() => World.Current.Get<State>().Consent?.ShowAgain() ?? Task.FromResult(none);

    sealed class State { public IUmpConsent? Consent; }
}

/// <summary>Shows the form of the service that delivers the advertisements. It's loaded in advance, and waited for only a few seconds.</summary>
[SendInterface(typeof(IUmpConsent))]
public sealed class MaxUmpConsent : IUmpConsent
{
    const double Patience = 3;
    IConsentForm? consentForm;

    static IConsentForms forms => OutsideServices.Current.ConsentForms;

    public UmpStatusType Status { get; private set; } = UmpStatusType.BeforeLoad;
    public string Message { get; private set; } = "";

    /// <summary>Loads the form. The answer may come on any thread, so it only sets properties, which `Show` checks once a tick.</summary>
    public void Load() => Ask(isAgain: false, (status, message, form) => (consentForm, Message, Status) = (form, message, status));

    static void Ask(bool isAgain, Action<UmpStatusType, string, IConsentForm?> done) => forms.Update(error =>
    {
        if (error != null) done(UmpStatusType.UpdateError, error, null);
        else if (forms.Status == ConsentStatus.NotRequired) done(UmpStatusType.NotRequired, "ConsentStatus is NotRequired", null);
        else if (forms.Status == ConsentStatus.Obtained && !isAgain) done(UmpStatusType.Obtained, "ConsentStatus is Obtained", null);
        else forms.Load((form, problem) =>
        {
            if (form == null) done(isAgain ? UmpStatusType.ShowError : UmpStatusType.LoadError, problem ?? "", null);
            else done(UmpStatusType.ReadyToShow, "", form);
        });
    });

    public async Task<UmpResult> Show()
    {
        await Soon(() => Status != UmpStatusType.BeforeLoad);
        return Status == UmpStatusType.ReadyToShow ? await Show(consentForm!) : new(Status, Message);
    }

    public async Task<UmpResult> ShowAgain()
    {
        (UmpStatusType Status, string Message, IConsentForm? Form)? answer = null;
        Ask(isAgain: true, (status, message, form) => answer = (status, message, form));
        await Soon(() => answer != null);
        if (answer is not { } came) return new(UmpStatusType.BeforeLoad, "");
        return came.Form is { } form ? await Show(form) : new(came.Status, came.Message);
    }

    static Task Soon(Func<bool> condition)
    {
        var end = World.Current.Clock.RealTime + Patience;
        return Wait.Until(() => condition() || World.Current.Clock.RealTime >= end);
    }

    // Shows the form, and waits for the player's answer as long as it takes.
    static async Task<UmpResult> Show(IConsentForm form)
    {
        UmpResult? result = null;
        form.Show(error => result = error != null ? new(UmpStatusType.ShowError, error)
            : CMPDataAccess.IsAgreed() ? new(UmpStatusType.Agreed, "Agreed") : new(UmpStatusType.Rejected, "Reject"));
        await Wait.Until(() => result != null);
        return result!;
    }
}

/// <summary>The answers that a consent form has stored, under the keys that advertisers have agreed on.</summary>
public static class CMPDataAccess
{
    static readonly (string Key, object Default)[] values =
    [
        ("IABTCF_CmpSdkID", -1),
        ("IABTCF_CmpSdkVersion", -1),
        ("IABTCF_PolicyVersion", -1),
        ("IABTCF_gdprApplies", -1),
        ("IABTCF_PublisherCC", "AA"),
        ("IABTCF_PurposeOneTreatment", 0),
        ("IABTCF_UseNonStandardTexts", 0),
        ("IABTCF_TCString", ""),
        (VendorConsents, ""),
        ("IABTCF_VendorLegitimateInterests", ""),
        ("IABTCF_PurposeConsents", ""),
        ("IABTCF_PurposeLegitimateInterests", ""),
        ("IABTCF_SpecialFeaturesOptIns", ""),
        ("IABTCF_PublisherRestrictions", ""),
        ("IABTCF_PublisherConsent", ""),
        ("IABTCF_PublisherLegitimateInterests", ""),
        ("IABTCF_PublisherCustomPurposesConsents", ""),
        ("IABTCF_PublisherCustomPurposesLegitimateInterests", ""),
    ];

    public const string VendorConsents = "IABTCF_VendorConsents";

    public static string GetVendorConsents() => Preferences.GetString(VendorConsents);
    public static bool IsAgreed() => GetVendorConsents().Length > 1;

    public static string GetHumanReadableTCString() => string.Join('\n', values.Select(static v => $"{v.Key}: {Read(v.Key, v.Default)}"));

    static object Read(string key, object other) =>
        other is int number ? Preferences.GetInt(key, number) : Preferences.GetString(key, (string)other);
}

/// <summary>Asks whether the player may be tracked in other apps. Only some systems have that question.</summary>
public sealed partial class VoskConsentBehaviour
{
    static readonly Version ATTVersion = new(14, 5);

    static ITrackingPermission? tracking => OutsideServices.Current.TrackingPermission;

    public bool CanShowATT() => tracking is { } system && !IsGdprRejected && system.SystemVersion >= ATTVersion;

    /// <summary>Shows the system's own question. Players of an earlier version get an explanation first.</summary>
    public async Task BeginATT()
    {
        TrackingStatus? status = null;
        void Answered(TrackingStatus given) => status = given;
        ScreenLock.Lock();
        tracking!.Answered += Answered;
        try
        {
            if (!ATTHelper.isFirstRun) await ShowATTPrePrompt();
            tracking.Request();
            await Wait.Until(() => status != null);
            OnAuthorizationRequestDone(status!.Value);
        }
        finally
        {
            tracking.Answered -= Answered;
            ScreenLock.Unlock();
        }
    }

    static void OnAuthorizationRequestDone(TrackingStatus status)
    {
        Analytics.AnalyticsHelper.LogEvent("att_agree", status.ToString().ToLowerInvariant());
        Pf.SetATTAgree(status == TrackingStatus.AUTHORIZED);
    }

    public Task ShowATTPrePrompt() => Ask("ATTHelper");
}

/// <summary>Says what the system will ask next.</summary>
public sealed class ATTHelper : ConsentWindow
{
    internal static bool isFirstRun =>
        Preferences.GetString("InstallVersion", NativeInterface.GetBundleVersion()) == NativeInterface.GetBundleVersion();

    [Template("ATTHelper")]
    static SceneObject Layout() => new ATTHelper().Window("ATT", "One question", "", "Go on");

    protected override void Store() { }
}

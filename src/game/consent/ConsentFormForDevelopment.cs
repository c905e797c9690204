/*
 * Answers each step of the consent form at once, without a service, and puts the question in a
 * phone alert whose stored answer decides the later `Status`.
 */
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Consent;

/// <summary>Stands in for an advertiser's form, so that everything around it can be tried.</summary>
public sealed class ConsentFormForDevelopment : IConsentForms, IConsentForm
{
    public bool IsAvailable => Platform.Platform.IsNeedTargetingAdsAgree();
    public ConsentStatus Status => !IsAvailable ? ConsentStatus.NotRequired
        : Preferences.HasKey(CMPDataAccess.VendorConsents) ? ConsentStatus.Obtained
        : ConsentStatus.Required;
    public void Update(Action<string?> done) => done(null);
    public void Load(Action<IConsentForm?, string?> done) => done(this, null);

    public void Show(Action<string?> dismissed)
    {
        const string question =
            "May advertisers remember what you like, and show you what suits you? You can change your mind in the settings.";
        Phone.Current.ShowAlert("Advertisements", question, "Yes", "No", agreed =>
        {
            // Stored before `dismissed`, whose handler in `MaxUmpConsent` reads it back:
            // `IsAgreed` needs more than one character, so "1111" agrees and "0" rejects. Either
            // way the key then exists.
            Preferences.SetString(CMPDataAccess.VendorConsents, agreed ? "1111" : "0");
            dismissed(null);
        });
    }
}

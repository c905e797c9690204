/*
 * Keeps the player's consents and spending totals in the preferences and decides by country
 * whether consent must be asked for. A consent is saved as "yes" or "no" under the name of its
 * CONSENT member. SetConsentAgree writes it, maintains the time of the advertising consent and
 * then tells others, while reading IsTOSAgreed first takes over agreements in the old format.
 * DebuggerInitializer combines the country and the terms to hold back crash reports.
 */
using System.Collections.Frozen;
using System.Globalization;
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

public static partial class Platform
{
    const string AgreedTimeKey = "targeting_ads_agreed_time";
    /// <summary>
    /// The member names are themselves the keys of the old preferences, so renaming a member would
    /// lose the agreements saved under it.
    /// </summary>
    static readonly string[] oldKeys = Enum.GetNames<CONSENT_DEPRECATED>();

    // Countries in which players must be asked before they get personalised
    // advertisements: the European Union, the United Kingdom and Brazil.
    static readonly FrozenSet<string> consentRegions =
        "BE FR IT LU NL DE DK IE GB GR PT ES AT FI SE HU CY CZ EE LV LT MT PL SK SI BG RO HR BR".Split(' ')
            .ToFrozenSet(StringComparer.Ordinal);

    public static bool IsTOSAgreed
    {
        get
        {
            // Reading can therefore write to the preferences. GetConsentAgree alone doesn't take
            // over an old agreement.
            AdoptOldAgreement();
            return GetConsentAgree(CONSENT.TOS_Agreed);
        }
        set => SetConsentAgree(CONSENT.TOS_Agreed, value);
    }

    // Takes over the agreement that older builds have saved. It's called for every
    // line of the log, so it writes only if something has changed.
    static void AdoptOldAgreement()
    {
        var known = 0;
        foreach (var key in oldKeys) known += Preferences.GetInt(key) == 1 ? 1 : 0;
        // One old key with the value 1 is enough to count as agreement. With two old keys of which
        // one is set, known is 1, so the new consent and both old keys are written. The next call
        // finds known at 2 and the consent at "yes", and returns without writing.
        if (known == 0 || known == oldKeys.Length && GetConsentAgree(CONSENT.TOS_Agreed)) return;
        Preferences.SetString(nameof(CONSENT.TOS_Agreed), "yes");
        foreach (var key in oldKeys) Preferences.SetInt(key, 1);
        Preferences.Flush();
    }

    public static bool IsTargetingAdsAgreed
    {
        get => GetConsentAgree(CONSENT.Targeting_Ads_Agreed);
        set => SetConsentAgree(CONSENT.Targeting_Ads_Agreed, value);
    }

    /// <summary>
    /// Anything but "yes" counts as not agreed, whether the player refused or was never asked.
    /// IsShownTargetingAdsAgreed can tell these two apart.
    /// </summary>
    public static bool GetConsentAgree(CONSENT type) => Preferences.GetString(type.ToString()) == "yes";

    public static void SetConsentAgree(CONSENT type, bool isAgree)
    {
        Preferences.SetString(type.ToString(), isAgree ? "yes" : "no");
        if (type == CONSENT.Targeting_Ads_Agreed)
        {
            // A refusal deletes the time, and agreeing again gets a new one. Agreeing twice in a
            // row keeps the first time.
            if (!isAgree) Preferences.DeleteKey(AgreedTimeKey);
            else if (!Preferences.HasKey(AgreedTimeKey))
                Preferences.SetString(AgreedTimeKey, World.Current.Clock.Now.ToString("MM/dd/yyyy HH:mm:ss", CultureInfo.InvariantCulture));
        }
        Preferences.Flush();
        Log.Info($"Pellorin.GDPR.Promotion.GDPRAgreeAdvertisement::GDPRAgree : {isAgree}");
        // Comes last, when the new answer has already been saved.
        Tell(type, isAgree);
    }

    /// <summary>
    /// Asks whether the key exists, not what it holds, since a refusal is saved too.
    /// </summary>
    public static bool IsShownTargetingAdsAgreed() => Preferences.HasKey(nameof(CONSENT.Targeting_Ads_Agreed));
    public static string GetTargetingAdsAgreedTime() => Preferences.GetString(AgreedTimeKey);

    /// <summary>
    /// Without a country the device's locale id decides. The comparison is exact, so "DE" is found
    /// but "de" isn't.
    /// </summary>
    public static bool IsNeedTargetingAdsAgree(string? countryCode = null) =>
        consentRegions.Contains(countryCode ?? NativeInterface.GetCurrentLocaleID());
    /// <summary>
    /// Uses the whole consent list, so it's true for GB and BR as well.
    /// </summary>
    public static bool IsEU(string countryCode) => consentRegions.Contains(countryCode);

    public static void SetATTAgree(bool isAgree)
    {
        Log.Info($"Pellorin.Promotion.ATTAgree : {isAgree}");
        state.ATTAgree?.Invoke(isAgree);
    }

    // ---- What the player has brought in ----

    public static int TotalPurchaseCount { get => Preferences.GetInt("total_purchase_count"); set => Keep("total_purchase_count", value); }
    public static int TotalPurchaseAmount
    {
        get => Preferences.GetInt("total_purchase_amount");
        set => Keep("total_purchase_amount", value);
    }
    public static float LTV { get => Preferences.GetFloat("ltv"); set => Keep("ltv", value); }
    public static int IAARewardImp { get => Preferences.GetInt("iaa_reward_imp"); set => Keep("iaa_reward_imp", value); }
    public static float IAARevenue { get => Preferences.GetFloat("iaa_revenue"); set => Keep("iaa_revenue", value); }
    public static float IAARewardRevenue { get => Preferences.GetFloat("iaa_reward_revenue"); set => Keep("iaa_reward_revenue", value); }

    /// <summary>
    /// Each change is flushed at once, so that a total isn't lost if the game ends abruptly.
    /// </summary>
    static void Keep(string key, int value)
    {
        Preferences.SetInt(key, value);
        Preferences.Flush();
    }

    static void Keep(string key, float value)
    {
        Preferences.SetFloat(key, value);
        Preferences.Flush();
    }
}

/// <summary>Allows no reports to the crash reporter until the player has agreed, in countries where they must be asked.</summary>
[SendInterface(typeof(IDebuggerInitializer))]
public sealed class DebuggerInitializer : IDebuggerInitializer
{
    /// <summary>
    /// Worked out anew at each call, so reports are allowed as soon as the player agrees. The
    /// country is tested first, and elsewhere the saved agreement isn't even read.
    /// </summary>
    public bool IsDebuggerBlocked() => Platform.IsNeedTargetingAdsAgree() && !Platform.IsTOSAgreed;

    /// <summary>Writes which game runs on which device.</summary>
    public static void Initialize() => Log.Info(Json.Write(new Dictionary<string, string>
    {
        ["app_id"] = NativeInterface.GetBundleIdentifier(), ["app_ver"] = NativeInterface.GetBundleVersion(),
        ["device_model"] = Phone.Current.Model, ["store_type"] = PlatformContext.storeType.ToString(),
    }));
}

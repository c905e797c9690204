/*
 * Withdraws consent when the configured publisher id differs from the one recorded in the
 * preferences. `Init` drives it: `GetTransferState` compares the two ids, then `Init` records the
 * current one and, depending on the state, calls `DeleteConsent`. Once the id is recorded, a later
 * run with the same id matches and returns early.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>When the game gets another publisher, withdraws the player's consent, so that they're asked again.</summary>
public static class PublisherTransfer
{
    const string BEFORE_PUBLISHER_KEY = "publishertransfer_before_publisher_key";

    public enum PublisherTransferState { NotInitialized, NotInitializedQuenra, PublisherMatched, PublisherNotMatched }

    public static void Init()
    {
        var transfer = GetTransferState(out var current);
        Debugger.Verbose($"PublisherTransfer. state:{transfer}");
        // An unreadable configuration names no publisher. That's no reason to withdraw what the player agreed to.
        if (string.IsNullOrWhiteSpace(current) || transfer == PublisherTransferState.PublisherMatched) return;
        Preferences.SetString(BEFORE_PUBLISHER_KEY, current);
        // With nothing recorded, an id such as "abc" is only noted down, while "quenra" also
        // withdraws consent, as does a change from one recorded id to another.
        if (transfer != PublisherTransferState.NotInitialized) DeleteConsent();
        Preferences.Flush();
    }

    public static PublisherTransferState GetTransferState(out string currentPublisher)
    {
        currentPublisher = PlatformContext.ConfigurationTable.pubid ?? "";
        var recorded = Preferences.GetString(BEFORE_PUBLISHER_KEY);
        if (string.IsNullOrWhiteSpace(recorded))
            return currentPublisher.Equals("quenra", StringComparison.OrdinalIgnoreCase)
                ? PublisherTransferState.NotInitializedQuenra
                : PublisherTransferState.NotInitialized;
        // This comparison respects case, unlike the one for "quenra" above.
        return recorded == currentPublisher ? PublisherTransferState.PublisherMatched : PublisherTransferState.PublisherNotMatched;
    }

    public static void DeleteConsent()
    {
        Debugger.Info("PublisherTransfer.DeleteConsent");
        // The enum's member names are themselves the preference keys, so renaming a member would
        // leave its old entry behind.
        foreach (var old in Enum.GetNames<Platform.CONSENT_DEPRECATED>()) Preferences.DeleteKey(old);
        Platform.SetConsentAgree(Platform.CONSENT.TOS_Agreed, false);
        Platform.SetConsentAgree(Platform.CONSENT.Targeting_Ads_Agreed, false);
    }
}

/*
 * Sells two bundles through the shared offer popup: a timed mega sale with its own badge, and a
 * starter pack that notes its first opening. Each `Ask` fills in an `Offer`, and the base popup
 * does the buying. The mega sale's badge and popup both take the time left from `MegaSaleManager`,
 * so they count down to the same end.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Monetization.Store;

namespace Glintmoor.Game.Monetization.Offers;

public sealed class MegaSaleBundlePopup : OfferPopup<MegaSaleBundlePopup>
{
    public static Task<bool> Ask() => Ask(new(MegaSaleManager.BundleID, "iap", "Mega Bundle", "img_starter", "bg_megasalebundle")
    {
        Seal = "1000%",
        Left = static () => MegaSaleManager.Left,
        HasSeconds = true,
    });
}

public sealed class MegaSaleBadge() : BadgeHandler("img_starter", "Mega sale")
{
    public override void UpdateActivation()
    {
        IsShown = MegaSaleManager.IsMegaSalePromotionTime();
        CountDown(static () => MegaSaleManager.Left, hasSeconds: true);
    }

    protected override void OnClickBadge() => Flow.Run(MegaSaleBundlePopup.Ask);
}

/// <summary>Another bundle for new players. Nothing in the game opens it.</summary>
public sealed class StarterPackPopup : OfferPopup<StarterPackPopup>
{
    const string EndKey = "STARTER_PACK_END_TIME", ShownKey = "STARTER_PACK_SHOWED", BoughtKey = "STARTER_PACK_BUY";
    const int Days = 3;

    public static Task<bool> Ask()
    {
        // Written on the first opening only, so later openings don't move the end: first opened
        // Monday noon, it stays Thursday noon.
        if (!Preferences.HasKey(EndKey))
            Preferences.SetString(EndKey, World.Current.Clock.Now.AddDays(Days).ToString("yyyyMMddHHmmss", CultureInfo.InvariantCulture));
        Preferences.SetInt(ShownKey, 1);
        return Ask(new("starterpack", "StarterPackPopup", "Starter Pack", "img_starter", "bg_starterbundle"));
    }

    internal static void OnBought(string where) => Preferences.SetInt(BoughtKey, 1);
}

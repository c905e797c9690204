/*
 * Pictures the offers that run for a limited time, then the store's list as a paying player sees
 * it. The clock, the season's data and the start of the sales are set first, and only then is each
 * popup asked for, pictured and closed. Closing matters, since the next offer and the store button
 * both need the lobby free.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Offers;
using Glintmoor.Game.Monetization.Store;

namespace Glintmoor.Tour;

/// <summary>Everything that's offered for a while.</summary>
static class OfferStops
{
    /// <summary>
    /// Pairs a picture's name with the call that opens its popup. The offers are shown in this
    /// order.
    /// </summary>
    static readonly (string Name, Func<Task<bool>> Ask)[] offers =
    [
        ("starter", static () => PackagePromotionPopup.AskStarter()),
        ("weekend", PackagePromotionPopup.AskWeekend),
        ("episode", static () => EpisodeBundlePopup.Ask()),
        ("mega", MegaSaleBundlePopup.Ask),
        ("pack", StarterPackPopup.Ask),
        ("season", SeasonNormalBundlePurchasePopup.Ask),
        ("chain", SeasonSerialBundlePurchasePopup.Ask),
        ("news", SeasonNewsPopup.Ask),
    ];

    [Stop("offers", 43)]
    static void Offers(Visitor visitor)
    {
        visitor.InLobby(30);
        visitor.Run(static () =>
        {
            World.Current.Clock.Shift += TimeSpan.FromDays(5);
            Resources.Replace("Sorvik/SeasonEvent", """
                [{"index":1,"name":"Blossom","startDate":"2026-01-01","endDate":"2026-02-20","unlockLevel":5,
                "normalBundleTitle":"Blossom Bundle","normalBundleID":"brightemeraldbundle","normalBundleHarrowby":"season_iap",
                "serialBundleID":["brightcrystalbundle","brightamethystbundle","brightrubybundle","brightsapphirebundle"],
                "serialBundleHarrowby":"season_chain"}]
                """);
            // Has to follow the replacement: a reset before it would still meet the old season.
            SorvikManager.Instance.Reset();
            MegaSaleManager.SetMegaSalePromotionStartTime();
            EpisodeBundleSystem.StartToShowBundle(2);
        });
        // Each check calls Init again, until a call returns a task that is already complete. A
        // task that failed or is still running doesn't end the wait.
        visitor.WaitFor(static () => SeasonManager.Instance.Init().IsCompletedSuccessfully);
        visitor.Rest();
        visitor.Photograph("lobby");
        foreach (var (name, ask) in offers)
        {
            // The task is started and not awaited, since the popup's answer comes only with the
            // Close press below.
            visitor.Run(() => Flow.Run(ask));
            visitor.Wait(3.5);
            visitor.Photograph(name);
            visitor.Press("Close");
        }
        // A player who has paid before sees another list.
        visitor.Run(static () => DataManager.IsRich = true);
        // Opened only after IsRich is set, so that the list is built for a payer.
        visitor.Press("Plus");
        visitor.Wait(1);
        visitor.Photograph("payer");
        visitor.Press("MoreOffers");
        visitor.Wait(.6);
        visitor.Photograph("payer-long");
        visitor.Press("Home");
        visitor.Wait(1);
        visitor.Later(TimeSpan.FromDays(2));
        visitor.Rest();
        visitor.Press("Plus");
        visitor.Wait(1);
        visitor.Photograph("payer-monday");
        visitor.Press("MoreOffers");
        visitor.Wait(.6);
        visitor.Photograph("payer-monday-long");
    }
}

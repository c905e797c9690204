// No player gets here: the game's offers don't write this log.
using Glintmoor.Game.Analytics.CommonLog;

namespace Glintmoor.Game.Monetization.Store;

/// <summary>Ends the log of an offer with the result of its purchase.</summary>
public static class ChanceInfoEx
{
    public static void EndProcessWith(this ChanceInfoLogger logger, PurchaseOutput output) =>
        logger.EndProcessWith(output.ok ? "success" : output.reason.ToString());
}

/*
 * Shows the running season pass as a banner, with its title, time left and notice read from
 * `PremiumPassManager`; a tap opens the pass.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Season;

/// <summary>The pass in the events tab.</summary>
public sealed class PremiumPassBanner()
    : EventBanner(new("Glint Pass", "Collect stars, open gifts", "ticket-premium", 10) { Card = "bg_banner_purple" })
{
    static PremiumPassManager pass => PremiumPassManager.Instance;

    public override bool CheckActivation() => pass.IsRun;
    // `Waiting` is 0 unless the pass is open, so an unopened one gives no notice.
    protected override bool UpdateNotify => pass.Waiting > 0;
    protected override string Title => $"Glint Pass Season {PremiumPassManager.CurrentSeason}";
    protected override Func<TimeSpan> Left => static () => pass.Left;
    protected override void OnTap() => Flow.Run(PremiumPassStatus.Open);
}

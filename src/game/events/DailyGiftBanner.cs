using Glintmoor.Engine;
using Glintmoor.Game.Monetization.Rewards;

namespace Glintmoor.Game.Events;

/// <summary>The events tab's banner for the daily chests that open for a video.</summary>
public sealed class DailyGiftBanner()
    : EventBanner(new("Daily Gift", "A chest for each video", "img_RedChest_small") { Card = "bg_banner_blue" })
{
    public override bool IsAvailable => DailyRewardBoxPopup.IsOpen;
    protected override bool UpdateNotify => true;
    protected override Func<TimeSpan> Left => static () => Midnight.Left;
    protected override string WhyClosed => "Please try again tomorrow";
    protected override void OnTap() => Flow.Run(DailyRewardBoxPopup.AskLater);
}

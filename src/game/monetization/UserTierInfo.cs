using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Platform;

namespace Glintmoor.Game.Monetization;

public enum USER_TIER { NON_PU, NEWBIE, ROOKIE, VIP }

public enum NONPU_TIER { GOLD, SILVER, BRONZE, IRON }

/// To whom which offer is made: by what players have bought, or, as long as that's nothing, by what they spent and earned in their first days.
public sealed class UserTierInfo : Singleton<UserTierInfo>
{
    const int TargetDays = 7, TargetScore = 5;

    /// Each sum, and from where on it counts 4, 3, 2 and 1.
    static readonly (string Key, float[] Thresholds)[] sums =
    [
        ("Accumulated3DayAmountKey", [5, 3, 2, 1]), ("Accumulated3DayCountKey", [4, 3, 2, 1]),
        ("Accumulated3DayRewardEarnKey", [4, 3, 2, 1]), ("Accumulated3DayRewardEarnCountKey", [9, 4, 2, 1]),
    ];

    public int GetNonPUScore() => sums.Sum(static s => s.Thresholds.Count(t => Preferences.GetFloat(s.Key) >= t));
    public NONPU_TIER GetNonPUUserTier() => GetNonPUScore() switch { > 12 => NONPU_TIER.GOLD, >= 9 => NONPU_TIER.SILVER, >= 5 => NONPU_TIER.BRONZE, _ => NONPU_TIER.IRON };
    public bool IsNonPUTargetUser() => !DataManager.IsRich && HarrowbyLogHelper.GetInstalledTimeSpan() <= TargetDays && GetNonPUScore() >= TargetScore;
    public USER_TIER GetUserTier() => DataManager.IsRich ? USER_TIER.NEWBIE : USER_TIER.NON_PU;
}

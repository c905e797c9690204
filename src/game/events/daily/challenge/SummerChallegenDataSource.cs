/*
 * Supplies the figures of the weekend challenge: who may play, fifteen levels in three phases of
 * five, and the table of rewards. WeekendRun hands an instance to ChallengeManager and reads
 * MaxLevel and PhaseLength back from it.
 */
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Events.Daily.Challenge;

/// <summary>The weekend challenge: fifteen levels on Saturday and Sunday, for players who know the game.</summary>
public sealed class SummerChallegenDataSource : IChallengeDataSource
{
    public const int LastLevelBefore = 15;

    public string EventName => "WEEKEND";
    /// <summary>
    /// The comparison is strict: a player whose highest level is 15 isn't in yet, one with 16 is.
    /// </summary>
    public bool IsInEvent => DataManager.PlayedMaxLevel > LastLevelBefore && PackSaleHelper.IsWeekendDay;
    public int MaxLevel => 15;
    public int PhaseLength => 5;
    public int MaxTryCount => 999;
    public int LevelVariantCount => 3;
    public int TryRecoverHour => 3;
    public int CoinAmountLv1 => 50;
    public int CoinAmountLv2 => 150;

    public void ReadyRewards()
    {
        ChallengeManager.Reward first = new(30, 0, 0, 0, 1, 1, 0), second = new(60, 1, 0, 0, 0, 0, 1), third = new(100, 1, 1, 1, 0, 0, 0);
        // The list is static, so without this a second call would append the three phases again.
        ChallengeManager.Rewards.Clear();
        // One row for each phase. Within a row, the numbers at the same index add up to 1, as in
        // .8 + .2 + 0.
        ChallengeManager.Rewards.AddRange(
        [
            [first with { value = [.8f, .6f, .4f] }, first with { value = [.2f, .3f, .4f] }, first with { value = [0, .1f, .2f] }],
            [second with { value = [.6f, .5f, .4f] }, second with { value = [.3f, .3f, .3f] }, second with { value = [.1f, .2f, .3f] }],
            [third with { value = [.5f, .4f, .3f] }, third with { value = [.3f, .3f, .3f] }, third with { value = [.2f, .3f, .4f] }],
        ]);
    }
}

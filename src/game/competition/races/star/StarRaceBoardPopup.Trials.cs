/*
 * Builds two test buttons, which exist only while Profile.IsEnableCheat is set. The first pays the
 * prize for the current place through the reward's own transaction, bypassing StarRace.ClaimAsync,
 * so the race's claim state stays as it was. The second creates a user, reports a cleared level
 * with stars for it, then reloads the race and redraws the board.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;

namespace Glintmoor.Game.Competition.Races.Star;

/// <summary>Buttons for developers: one gives a prize without a race, the other adds a player to the table.</summary>
public sealed partial class StarRaceBoardPopup
{
    static readonly int[] levels = [50, 150, 250, 450, 850];

    protected override Element[] ForDevelopers => !Profile.IsEnableCheat ? [] :
    [
        new Row
        {
            Bottom = -64, Spacing = 12,
            Children =
            [
                new Button("Prize", ButtonStyle.Secondary) { Width = 150, Height = 60, Clicked = () => Flow.Run(OnClickDebugGetReward) },
                new Button("Dummy", ButtonStyle.Secondary) { Width = 150, Height = 60, Clicked = () => Flow.Run(() => OnClickAddDummy()) },
            ],
        },
    ];

    async Task OnClickDebugGetReward()
    {
        if (StarRace.GetRewardByDayOfWeek(Place) is { } reward)
        {
            reward.DoTransaction();
            await Fly(reward);
        }
        await Leave();
    }

    async Task OnClickAddDummy()
    {
        if (Table is { } table) await OnClickAddDummy(table.Tier);
    }

    public async Task OnClickAddDummy(int tier)
    {
        // An empty root path means the production database, so this check comes before any write.
        if (TeamDBController.Instance.RootRefPath.Length == 0)
        {
            Debugger.Info("DO NOT ADD DUMMY\nIN PRODUCTION DB!!");
            return;
        }
        // Without a table the tier is null, which also ends here.
        if (!Profile.IsEnableCheat || Table?.Tier != tier) return;
        var id = Guid.NewGuid().ToString();
        await TeamDBController.Instance.CreateDummyUser(id, "dummy");
        // Tier 1 gives level 150, reported as cleared with 151 next; a tier outside the array
        // gives 0.
        var level = levels.ElementAtOrDefault(tier);
        await CommonAPI.RequestClearStage(id, level, level + 1, World.Effects.Range(1, 11));
        await StarRace.ReadyAsync(true, false, true);
        DisplayReward(Table);
    }

    public void DisplayReward(StarRushTable? table)
    {
        // The board may have been closed during the requests.
        if (Object.IsActive && Place > 0) Refresh();
    }
}

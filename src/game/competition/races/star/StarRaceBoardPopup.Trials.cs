using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;

namespace Glintmoor.Game.Competition.Races.Star;

/// For developers: a prize without a race, and more company at the table.
public sealed partial class StarRaceBoardPopup
{
    static readonly int[] levels = [50, 150, 250, 450, 850];

    async Task OnClickDebugGetReward()
    {
        VoskSoundHelper.Play("button_click");
        var reward = StarRace.GetRewardByDayOfWeek(Place);
        reward?.DoTransaction();
        await HandleRewardGet(reward);
    }

    async Task OnClickAddDummy()
    {
        if (manager.CurrStarRush is { } table) await OnClickAddDummy(table.Tier);
    }

    public async Task OnClickAddDummy(int tier)
    {
        if (TeamDBController.Instance.RootRefPath.Length == 0)
        {
            Debugger.Info("DO NOT ADD DUMMY\nIN PRODUCTION DB!!");
            return;
        }
        if (!Profile.IsEnableCheat || manager.CurrStarRush?.Tier != tier) return;
        var id = Guid.NewGuid().ToString();
        await TeamDBController.Instance.CreateDummyUser(id, "dummy");
        var level = levels.ElementAtOrDefault(tier);
        await CommonAPI.RequestClearStage(id, level, level + 1, World.Effects.Range(1, 11));
        await StarRace.ReadyAsync(true, false, true);
        DisplayReward(manager.CurrStarRush);
    }

    public void DisplayReward(StarRushTable? table)
    {
        if (!Object.IsActive || Place < 1) return;
        rewardDisplay.Display(Place);
        ListUpdate();
    }
}

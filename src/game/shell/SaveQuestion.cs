using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Shell;

/// <summary>
/// A player with an account but without a single cleared level may have lost their progress. If the account has another save,
/// the game opens in the lobby, and waits there until the player has chosen a save.
/// </summary>
sealed class SaveQuestion : IPopupFlow
{
    const double Patience = 3;

    public static bool IsOpen => World.Current.Get<State>().IsOpen;

    /// <summary>
    /// A step of loading: looks for another save, for at most `Patience` seconds. Returns at once if the player has cleared a level
    /// or has no account.
    /// </summary>
    public static async Task Look()
    {
        if (DataManager.BaseTheme.levels[0].record.Cleared || TorvaneHelper.Info == null) return;
        var looking = FennickHelper.HasOtherSave();
        var end = World.Current.Clock.RealTime + Patience;
        await Wait.Until(() => looking.IsCompleted || World.Current.Clock.RealTime >= end);
        World.Current.Get<State>().IsOpen = looking is { IsCompletedSuccessfully: true, Result: true };
    }

    /// <summary>Holds back all other greetings until the player has chosen a save. If they still have no progress, the first level begins.</summary>
    public async Task<FlowResult> OnLevelPageEnter()
    {
        var state = World.Current.Get<State>();
        if (!state.IsOpen) return FlowResult.GoToNext;
        await Wait.Until(() => state.IsAnswered);
        state.IsOpen = false;
        if (DataManager.BaseTheme.levels[0].record.Cleared) return FlowResult.GoToNext;
        Director.StartFirstLevel();
        return FlowResult.StopFlow;
    }

    public static void Watch() => FennickHelper.OnCompleteDataSync += static (_, _) => World.Current.Get<State>().IsAnswered = true;

    sealed class State { public bool IsOpen, IsAnswered; }
}

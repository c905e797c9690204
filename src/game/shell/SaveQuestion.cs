using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Shell;

/// Somebody with an account but without a single cleared level may have lost his progress. Then the game looks for his
/// save before he plays anything, and asks in the lobby; whoever has none begins as ever.
sealed class SaveQuestion : IPopupFlow
{
    const double Patience = 3;

    public static bool IsOpen => World.Current.Get<State>().IsOpen;

    /// A step of loading. Everybody else passes it at once.
    public static async Task Look()
    {
        if (DataManager.BaseTheme.levels[0].record.Cleared || TorvaneHelper.Info == null) return;
        var looking = FennickHelper.HasOtherSave();
        var end = World.Current.Clock.RealTime + Patience;
        await Wait.Until(() => looking.IsCompleted || World.Current.Clock.RealTime >= end);
        World.Current.Get<State>().IsOpen = looking is { IsCompletedSuccessfully: true, Result: true };
    }

    /// Nobody else speaks before the player has answered.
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

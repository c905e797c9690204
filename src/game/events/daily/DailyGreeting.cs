using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Daily;

/// What a new day brings greets the player one at a time: at each visit to the lobby one of them, the next at the next visit.
public static class DailyGreeting
{
    /// Whoever shows something right now asks. True for the first of a visit.
    public static bool Take()
    {
        var state = World.Current.Get<State>();
        if (state.Visit == LevelPage.Visits) return false;
        state.Visit = LevelPage.Visits;
        return true;
    }

    sealed class State { public int Visit = -1; }
}

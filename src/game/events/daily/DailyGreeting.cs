using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Daily;

/// What a new day brings greets the player one at a time: at each visit to the lobby one of them, the next at the next visit.
public static class DailyGreeting
{
    /// In a lobby that's never left it counts as another visit after so long.
    const double Visit = 60;
    const double Pause = 5;

    static State state => World.Current.Get<State>();

    /// Whoever shows something right now asks. True for the first of a visit.
    public static bool Take()
    {
        if (state.Visit == LevelPage.Visits) return false;
        (state.Visit, state.Time) = (LevelPage.Visits, World.Current.Clock.RealTime);
        return true;
    }

    /// For what can't wait for the next visit: true once he rests in the lobby and nobody else has just greeted him.
    public static async Task<bool> TakeAtRest(Func<bool> isDue)
    {
        for (; ; await Wait.RealSeconds(Pause))
        {
            await LobbyRest.Come();
            if (!isDue()) return false;
            if (World.Current.Clock.RealTime > state.Time + Visit) state.Visit = -1;
            if (Take()) return true;
        }
    }

    sealed class State
    {
        public int Visit = -1;
        public double Time;
    }
}

using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Daily;

/// <summary>Spreads the popups of a new day: at most one opens in each visit to the lobby, the next one in the next visit.</summary>
public static class DailyGreeting
{
    // Seconds in the lobby after which a player who never leaves it counts as visiting it again.
    const double Visit = 60;
    const double Pause = 5;

    static State state => World.Current.Get<State>();

    /// <summary>Must be asked right before a daily popup opens. Returns true only once in each visit.</summary>
    public static bool Take()
    {
        if (state.Visit == LevelPage.Visits) return false;
        (state.Visit, state.Time) = (LevelPage.Visits, World.Current.Clock.RealTime);
        return true;
    }

    /// <summary>
    /// For popups that can't wait for the next visit. Returns true as soon as the player rests in the lobby
    /// and no other popup has just greeted them, or false once `isDue` returns false.
    /// </summary>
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

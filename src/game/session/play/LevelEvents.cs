using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Session.Play;

/// <summary>What features show between a win and its stars. It has to be short: the player waits for the stars.</summary>
public static class Interludes
{
    public static IList<Func<ClearInfo, Task>> BeforeClear => World.Current.Get<State>().BeforeClear;

    internal static async Task Play(ClearInfo win)
    {
        foreach (var interlude in BeforeClear)
            try { await interlude(win); }
            catch (Exception e) when (e is not OperationCanceledException) { Log.Exception(e); }
    }

    sealed class State { public readonly List<Func<ClearInfo, Task>> BeforeClear = []; }
}

/// <summary>Tells features when a level begins and how it ends. If a listener throws, that's logged, and the others are still called.</summary>
public static class LevelEvents
{
    static State state => World.Current.Get<State>();

    public static event Action<Level, GameMode> Begun { add => state.Begun += value; remove => state.Begun -= value; }

    /// <summary>Raised while the win is being saved: what a listener changes now is stored together with the stars, or not at all.</summary>
    public static event Action<ClearInfo> Won { add => state.Won += value; remove => state.Won -= value; }

    /// <summary>Once the player has given up, also in the middle of the level.</summary>
    public static event Action<Level, GameMode, GameEndReason> Lost { add => state.Lost += value; remove => state.Lost -= value; }

    /// <summary>
    /// Raised when a level is won or lost, also if the player continues after a loss, and for levels of the automatic player.
    /// What a win brings is already granted.
    /// </summary>
    public static event Action<Level, GameEndReason> Ended { add => state.Ended += value; remove => state.Ended -= value; }

    public static void TellBegun(Level level, GameMode mode) => Each(state.Begun, hear => hear(level, mode));
    public static void TellWon(ClearInfo win) => Each(state.Won, hear => hear(win));
    public static void TellLost(Level level, GameMode mode, GameEndReason reason) => Each(state.Lost, hear => hear(level, mode, reason));

    public static void TellEnded(Level level, GameEndReason reason) => Each(state.Ended, hear => hear(level, reason));

    static void Each<T>(T? listeners, Action<T> tell) where T : Delegate
    {
        foreach (var listener in listeners?.GetInvocationList() ?? []) World.Guard(() => tell((T)listener));
    }

    sealed class State
    {
        public Action<Level, GameMode>? Begun;
        public Action<ClearInfo>? Won;
        public Action<Level, GameMode, GameEndReason>? Lost;
        public Action<Level, GameEndReason>? Ended;
    }
}

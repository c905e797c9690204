using Glintmoor.Engine;

namespace Glintmoor.Game.Session.Play;

/// Where a challenge's level stands, counted from 1.
public readonly record struct PhasePlace(int Phase, int Step)
{
    public override string ToString() => $"Phase {Phase} - {Step}";
}

/// The challenge to which levels may belong: phases of some levels each, and whoever loses one begins the phase anew.
public interface IPhasedRun
{
    /// Of the level that's next, or being played.
    PhasePlace Place { get; }
    int PhaseLength { get; }

    /// The level was lost, or given up before its end.
    void GiveUp(bool isLost);

    /// The player has paid coins in one of its levels.
    void CountCoins(int coins);
}

/// What levels know of the running challenge. Who runs it puts it here.
public static class PhasedRun
{
    public static IPhasedRun? Current { get => World.Current.Get<State>().Current; set => World.Current.Get<State>().Current = value; }

    /// The one to which the level on the board belongs, if it does.
    public static IPhasedRun? Played => PlayPage.Mode == GameMode.Challenge ? Current : null;

    sealed class State { public IPhasedRun? Current; }
}

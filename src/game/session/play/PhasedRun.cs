using Glintmoor.Engine;

namespace Glintmoor.Game.Session.Play;

/// Where a challenge's level stands, counted from 1.
public readonly record struct PhasePlace(int Phase, int Step)
{
    public override string ToString() => $"Phase {Phase} - {Step}";
}

/// A challenge that consists of phases with some levels each. A player who loses a level starts its phase again.
public interface IPhasedRun
{
    /// Of the level that's next, or being played.
    PhasePlace Place { get; }
    int PhaseLength { get; }

    /// The level was lost, or given up before its end.
    void GiveUp(bool isLost);

    /// Called when the player has paid coins in one of the challenge's levels.
    void CountCoins(int coins);
}

/// Gives levels access to the running challenge. The feature that runs it sets `Current`.
public static class PhasedRun
{
    public static IPhasedRun? Current { get => World.Current.Get<State>().Current; set => World.Current.Get<State>().Current = value; }

    /// The challenge to which the level on the board belongs, or null.
    public static IPhasedRun? Played => PlayPage.Mode == GameMode.Challenge ? Current : null;

    sealed class State { public IPhasedRun? Current; }
}

using Glintmoor.Engine;

namespace Glintmoor.Game.Session.Play;

/// <summary>Where a challenge's level stands, counted from 1.</summary>
public readonly record struct PhasePlace(int Phase, int Step)
{
    public override string ToString() => $"Phase {Phase} - {Step}";
}

/// <summary>A challenge that consists of phases with some levels each. A player who loses a level starts its phase again.</summary>
public interface IPhasedRun
{
    /// <summary>Where the level stands that is being played or comes next.</summary>
    PhasePlace Place { get; }
    int PhaseLength { get; }

    /// <summary>The level was lost, or given up before its end.</summary>
    void GiveUp(bool isLost);

    /// <summary>Called when the player has paid coins in one of the challenge's levels.</summary>
    void CountCoins(int coins);
}

/// <summary>Gives levels access to the running challenge. The feature that runs it sets `Current`.</summary>
public static class PhasedRun
{
    public static IPhasedRun? Current { get => World.Current.Get<State>().Current; set => World.Current.Get<State>().Current = value; }

    /// <summary>The challenge to which the level on the board belongs, or null.</summary>
    public static IPhasedRun? Played => PlayPage.Mode == GameMode.Challenge ? Current : null;

    sealed class State { public IPhasedRun? Current; }
}

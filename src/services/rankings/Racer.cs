using Glintmoor.Services.People;

namespace Glintmoor.Services.Rankings;

/// <summary>What is kept of a player who races.</summary>
public sealed class Racer
{
    /// <summary>The player's account.</summary>
    public string Id { get; set; } = "";
    public Habits Habits { get; set; } = new();

    /// <summary>The present race, or the last one.</summary>
    public Race? Race { get; set; }

    /// <summary>Races that begin in the future, since the clock was ahead. See `Rounds`.</summary>
    public List<Race> Waiting { get; set; } = [];
    public int Races { get; set; }

    /// <summary>Expected first places less those won, and the same for prizes, from -2 to 2. `Draw` adjusts the player's next chances with them.</summary>
    public double Firsts { get; set; }
    public double Prizes { get; set; }
}

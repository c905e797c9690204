using Glintmoor.Services.People;

namespace Glintmoor.Services.Rankings;

/// What is kept of a player who races.
public sealed class Racer
{
    /// The player's account.
    public string Id { get; set; } = "";
    public Habits Habits { get; set; } = new();

    /// The present race, or the last one.
    public Race? Race { get; set; }

    /// Races that begin in the future, since the clock was ahead. See `Rounds`.
    public List<Race> Waiting { get; set; } = [];
    public int Races { get; set; }

    /// Expected first places less those won, and the same for prizes, from -2 to 2. `Draw` adjusts the player's next chances with them.
    public double Firsts { get; set; }
    public double Prizes { get; set; }
}

using Glintmoor.Services.People;

namespace Glintmoor.Services.Rankings;

/// What is kept of a player who races.
public sealed class Racer
{
    /// His account.
    public string Id { get; set; } = "";
    public Habits Habits { get; set; } = new();

    /// The present race, or the last one.
    public Race? Race { get; set; }

    /// Those that begin only later.
    public List<Race> Waiting { get; set; } = [];
    public int Races { get; set; }

    /// How many firsts and prizes fortune owes him; too many are a minus.
    public double Firsts { get; set; }
    public double Prizes { get; set; }
}

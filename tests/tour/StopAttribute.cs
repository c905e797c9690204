namespace Glintmoor.Tour;

/// Marks a method that walks to a screen of the game and photographs it. Stops are visited by ascending number.
[AttributeUsage(AttributeTargets.Method)]
public sealed class StopAttribute(string name, int number = 100, params string[] arguments) : Attribute
{
    public string Name { get; } = name;
    public int Number { get; } = number;

    /// The arguments with which the game is started for this stop.
    public string[] Arguments { get; } = arguments;

    /// Visited only when asked for by name.
    public bool OnDemand { get; init; }
}

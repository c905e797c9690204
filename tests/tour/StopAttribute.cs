namespace Glintmoor.Tour;

/// <summary>Marks a method that walks to a screen of the game and photographs it. Stops are visited by ascending number.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class StopAttribute(string name, int number = 100, params string[] arguments) : Attribute
{
    public string Name { get; } = name;
    public int Number { get; } = number;

    /// <summary>The arguments with which the game is started for this stop.</summary>
    public string[] Arguments { get; } = arguments;

    /// <summary>Visited only when asked for by name.</summary>
    public bool OnDemand { get; init; }
}

namespace Glintmoor.Engine.Ui;

/// <summary>How fast players can react, in seconds. A click that comes sooner was meant for what was there before.</summary>
public static class Haste
{
    /// <summary>Clicks within this time of each other belong together, as in a double click.</summary>
    public const double Row = .4;

    /// <summary>The least time that a player needs to read something new on the screen.</summary>
    public const double Reads = .7;
}

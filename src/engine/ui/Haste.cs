namespace Glintmoor.Engine.Ui;

/// How fast players can react, in seconds. A click that comes sooner was meant for what was there before.
public static class Haste
{
    /// Clicks within this time of each other belong together, as in a double click.
    public const double Row = .4;

    /// The least time that a player needs to read something new on the screen.
    public const double Reads = .7;
}

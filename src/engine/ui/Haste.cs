namespace Glintmoor.Engine.Ui;

/// How fast people are, in seconds: what comes faster than they could have seen the answer isn't meant for it.
public static class Haste
{
    /// A click so soon after another one belongs to it: a double click, or more of them.
    public const double Row = .4;

    /// Nobody has read sooner what has just come.
    public const double Reads = .7;
}

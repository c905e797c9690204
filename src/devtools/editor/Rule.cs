namespace Glintmoor.Game.Devtools.Editor;

/// One thing that can be set: a number, a switch (0 or 1), or a choice among names.
sealed record Rule(string Title, string Icon, Func<int> Get, Action<int> Set)
{
    public int Most { get; init; } = 9999;
    public int Least { get; init; }
    public int Step { get; init; } = 1;
    public bool IsSwitch { get; init; }

    /// Nothing to set, but to press.
    public bool IsButton { get; init; }
    /// Whether it means anything now; otherwise it stays pale and untouched.
    public Func<bool>? Applies { get; init; }
    public string Caption { get; init; } = "{0}";
    public Func<int, string>? Names { get; init; }
}

/// A heading, or a handful of rules side by side.
sealed record RuleLine(string Heading, Rule[] Rules)
{
    /// Gets the switches once they're there.
    public Action<Engine.Ui.Toggle[]>? Made { get; init; }
}

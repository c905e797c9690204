namespace Glintmoor.Game.Devtools.Editor;

/// <summary>One thing that can be set: a number, a switch (0 or 1), or a choice among names.</summary>
sealed record Rule(string Title, string Icon, Func<int> Get, Action<int> Set)
{
    public int Most { get; init; } = 9999;
    public int Least { get; init; }
    public int Step { get; init; } = 1;
    public bool IsSwitch { get; init; }

    /// <summary>Whether the rule is a button: it has no value, and a click calls `Set`.</summary>
    public bool IsButton { get; init; }
    /// <summary>Whether the rule has a meaning now. If not, it's shown pale and can't be changed. Null means that it always has.</summary>
    public Func<bool>? Applies { get; init; }
    public string Caption { get; init; } = "{0}";
    public Func<int, string>? Names { get; init; }
}

/// <summary>A heading, or a handful of rules side by side.</summary>
sealed record RuleLine(string Heading, Rule[] Rules)
{
    /// <summary>Called with the line's switches once they're made.</summary>
    public Action<Engine.Ui.Toggle[]>? Made { get; init; }
}

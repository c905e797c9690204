namespace Glintmoor.Engine.Ui;

/// <summary>How a text looks. Widths and distances are in parts of the letter size.</summary>
public sealed record TextStyle
{
    /// <summary>The round display face; otherwise the one for reading.</summary>
    public bool IsHeading { get; init; } = true;
    /// <summary>A shipped face by its file's name, tried before all others. Languages that share their letters differ in how they write them.</summary>
    public string? Face { get; init; }

    /// <summary>
    /// True for the game's own sentences, which may contain a player's name. Their words keep their face and order, whatever script
    /// the name is written in.
    /// </summary>
    public bool IsEnglish { get; init; }
    public float Size { get; init; } = 24;
    public Color Top { get; init; } = Color.White;
    public Color Bottom { get; init; } = Color.White;
    public float Outline { get; init; }
    public Color OutlineColor { get; init; }
    public float Shadow { get; init; }

    /// <summary>From one line to the next.</summary>
    public float Leading { get; init; } = 1.22f;

    public TextStyle At(float size) => this with { Size = size };
    public TextStyle In(Color color) => this with { Top = color, Bottom = color };

    // Light text with a dark outline on colour, dark text without one on cream.
    public static readonly TextStyle Title = new() { Size = 46, Bottom = "#ffeec0", Outline = .1f, OutlineColor = "#4d0a3c", Shadow = .08f };
    public static readonly TextStyle Praise = Title with { Size = 72, Top = "#fffbe0", Bottom = "#ffc23a" };
    public static readonly TextStyle Number = new() { Size = 36, Bottom = "#ffe9a8", Outline = .1f, OutlineColor = "#1d1145", Shadow = .07f };
    public static readonly TextStyle Label = new() { Size = 20, Outline = .09f, OutlineColor = "#1d1145" };
    public static readonly TextStyle Button = new() { Size = 36, Bottom = "#f4ffd8", Outline = .1f, OutlineColor = "#0b4630", Shadow = .07f };
    public static readonly TextStyle ButtonBlue = Button with { OutlineColor = "#0d2366" };
    public static readonly TextStyle ButtonRed = Button with { OutlineColor = "#6d0f2e", Bottom = "#ffe9e0" };
    public static readonly TextStyle ButtonGold = Button with { OutlineColor = "#5a2a0c", Bottom = "#fff4d0" };
    public static readonly TextStyle ButtonGrey = Button with { Top = "#e8e4f0", Bottom = "#e8e4f0", OutlineColor = "#4a4568" };
    public static readonly TextStyle Heading = new() { Size = 26, Top = "#5a2a6e", Bottom = "#4a1f5e" };
    public static readonly TextStyle Body = new() { IsHeading = false, Size = 20, Top = "#6a4468", Bottom = "#6a4468" };
    public static readonly TextStyle BodyOnDark = new() { IsHeading = false, Size = 20, Top = "#e9e2ff", Bottom = "#e9e2ff" };
}

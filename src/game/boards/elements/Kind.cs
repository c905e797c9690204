using Glintmoor.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// What players learn to know in one level of the road.
/// <param name="Name">as levels, drafts and the review call it</param>
/// <param name="From">the level that shows it first</param>
/// <param name="Picture">how the help shows it</param>
/// <param name="Help">what players read of it there</param>
public sealed record Novelty(string Name, int From, string Picture, string Help);

/// Everything that is told of one kind of piece or panel.
/// <param name="Id">its number in the level files</param>
/// <param name="Code">its name in the levels' texts; without one it can't be laid there</param>
/// <param name="Title">one of them, as the level editor calls it</param>
public abstract record Kind(int Id, string? Code, string Title)
{
    /// One for each layer, the last layer first. Some panels have one for each group or state instead.
    public string[] Pictures { get; init; } = [];

    /// For kinds with a colour, in place of the pictures: their name before the colour's letter.
    public string? InColors
    {
        get;
        init => (field, Pictures) = (value, [.. BoardViews.Letters.Select(letter => $"{value}_{letter}")]);
    }

    /// Makes its view from a picture; the ordinary one is nothing but that.
    public Func<string, SceneObject>? View { get; init; }

    /// An effect that belongs to it, made of the parts in BoardEffects. Its class shows it by its name, with EffectManager.ShowEffect.
    public (string Name, Func<SceneObject> Make)? Effect { get; init; }

    /// What destroying one is worth.
    public int Score { get; init; }

    /// Several kinds may share one.
    public Novelty? New { get; init; }

    /// The editor's own pictures of it, where the board's don't do.
    public string? Brush { get; init; }

    /// The templates of its views.
    public virtual IEnumerable<string> Views => Pictures;

    /// A colour's letter may follow its code, and a number.
    public bool HasColor => InColors != null;
    public abstract bool HasNumber { get; }
}

/// What a piece does without a line of code.
[Flags]
public enum Can
{
    Fall = 1,

    /// Lines of its colour take it.
    Match = 2,

    /// Hits reach it.
    Break = 4,

    /// So do matches beside it.
    BreakBeside = 8,

    /// Nothing but matches beside it.
    BreakOnlyBeside = Break | BreakBeside | 16,

    /// Lines of a certain shape make it.
    BeMade = 32,

    /// A shuffle deals it anew.
    BeShuffled = 64,

    /// A butterfly may come in its place.
    GiveWay = 128,

    /// Shards take its place at once. Everything else swells and is gone.
    Burst = 256,

    /// Its end may bring matches, so a cascade that breaks it doesn't get new ones for ever.
    FeedCascades = 512,
}

public sealed record PieceKind(int Id, string? Code, string Title, Func<PieceDefinition> Make, Can Can) : Kind(Id, Code, Title)
{
    /// What making one is worth.
    public int Made { get; init; }

    /// Lies over its picture.
    public string? Cover { get; init; }

    /// It counts down from the number behind its code.
    public bool CountsDown { get; init; }

    /// The goal for which it counts. Levels call goal and rule of spawning by the name under which players get to know the kind.
    public BLOCKER_TYPE? Goal { get; init; }

    /// How the goal shows it, if not like the board.
    public string? GoalPicture { get; init; }

    public override bool HasNumber => CountsDown;
    public override IEnumerable<string> Views => Cover == null ? Pictures : Pictures.Select(picture => $"{picture} in {Cover}");
}

public sealed record PanelKind(int Id, string? Code, string Title, Func<PanelDefinition> Make) : Kind(Id, Code, Title)
{
    /// It's seen in front of the piece.
    public bool IsInFront { get; init; }

    /// It's seen around the piece, which is therefore smaller.
    public bool IsAround { get; init; }

    /// The plain floor shows behind it.
    public bool HasFloor { get; init; } = true;

    /// A piece can lie there.
    public bool HoldsPiece { get; init; }

    /// It holds that piece fast.
    public bool IsHolding => HoldsPiece && IsInFront;

    /// Pieces fall past it.
    public bool IsPassed { get; init; }

    /// Whatever players do, no piece will ever lie there.
    public bool IsLasting { get; init; }

    /// The ids of its four cells from the bottom left: right, up, up and right.
    public int[]? Quarters { get; init; }

    /// How many layers, states or groups there are.
    public int Most => HasColor ? 1 : Math.Max(1, Pictures.Length);
    public override bool HasNumber => Most > 1;
}

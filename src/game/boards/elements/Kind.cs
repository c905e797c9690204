using Glintmoor.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// Something new that players meet in a certain level, and how the help explains it.
/// <param name="Name">its name in levels, drafts and the review</param>
/// <param name="From">the level that shows it first</param>
/// <param name="Picture">name of its picture in the help</param>
/// <param name="Help">its explanation in the help</param>
public sealed record Novelty(string Name, int From, string Picture, string Help);

/// Describes one kind of piece or panel. `Kinds` lists them all.
/// <param name="Id">its number in the level files</param>
/// <param name="Code">its name in the levels' texts; null for kinds that aren't placed by a name of their own</param>
/// <param name="Title">its name in the level editor, in the singular</param>
public abstract record Kind(int Id, string? Code, string Title)
{
    /// Names of its pictures: one for each layer, the last layer first. Some panels have one for each group or state instead.
    public string[] Pictures { get; init; } = [];

    /// Sets `Pictures` for kinds with colours: "block" stands for "block_r", "block_y" and so on.
    public string? InColors
    {
        get;
        init => (field, Pictures) = (value, [.. BoardViews.Letters.Select(letter => $"{value}_{letter}")]);
    }

    /// Creates its view from a picture's name. Null for the usual view, which is only the picture.
    public Func<string, SceneObject>? View { get; init; }

    /// An effect of its own, made of the parts in `BoardEffects`. Its class shows it by its name, with `EffectManager.ShowEffect`.
    public (string Name, Func<SceneObject> Make)? Effect { get; init; }

    /// Points for destroying one.
    public int Score { get; init; }

    /// What players read where they meet the kind for the first time. Several kinds may share one.
    public Novelty? New { get; init; }

    /// Name of its picture in the level editor, if that isn't the board's. For kinds with colours, without the colour's letter.
    public string? Brush { get; init; }

    /// The templates of its views.
    public virtual IEnumerable<string> Views => Pictures;

    /// Whether a colour's letter may follow its code in the levels' texts. `HasNumber` tells the same for a number.
    public bool HasColor => InColors != null;
    public abstract bool HasNumber { get; }
}

/// What a piece can do without code of its own.
[Flags]
public enum Can
{
    Fall = 1,

    /// Lines of its colour destroy it.
    Match = 2,

    /// Hits destroy it.
    Break = 4,

    /// Matches in a neighbouring cell hit it, too.
    BreakBeside = 8,

    /// Only matches in a neighbouring cell hit it.
    BreakOnlyBeside = Break | BreakBeside | 16,

    /// Lines of a certain shape make it.
    BeMade = 32,

    /// A shuffle gives it a new colour.
    BeShuffled = 64,

    /// A new butterfly may take its place.
    GiveWay = 128,

    /// It disappears at once behind flying shards. All other pieces swell and shrink away.
    Burst = 256,

    /// Destroying it may cause new matches, so only a few may appear during one cascade. Otherwise it might never end.
    FeedCascades = 512,
}

public sealed record PieceKind(int Id, string? Code, string Title, Func<PieceDefinition> Make, Can Can) : Kind(Id, Code, Title)
{
    /// Points for making one.
    public int Made { get; init; }

    /// Name of a picture that lies over its own, such as the ice.
    public string? Cover { get; init; }

    /// It counts down with each move, from the number after its code in the level's text.
    public bool CountsDown { get; init; }

    /// The goal for which it counts. Levels name this goal, and the rule by which new pieces appear, with the `Name` of `New`.
    public BLOCKER_TYPE? Goal { get; init; }

    /// Name of its picture in the goal, if that isn't the board's.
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

    /// It holds its piece in place, as cages and chains do.
    public bool IsHolding => HoldsPiece && IsInFront;

    /// Pieces fall past it.
    public bool IsPassed { get; init; }

    /// Whatever players do, no piece will ever lie there.
    public bool IsLasting { get; init; }

    /// For an object over four cells: their ids, lower left, lower right, upper left and upper right.
    public int[]? Quarters { get; init; }

    /// How many layers, states or groups there are.
    public int Most => HasColor ? 1 : Math.Max(1, Pictures.Length);
    public override bool HasNumber => Most > 1;
}

using Glintmoor.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>Something new that players meet in a certain level, and how the help explains it.</summary>
/// <param name="Name">its name in levels, drafts and the review</param>
/// <param name="From">the level that shows it first</param>
/// <param name="Picture">name of its picture in the help</param>
/// <param name="Help">its explanation in the help</param>
public sealed record Novelty(string Name, int From, string Picture, string Help);

/// <summary>Describes one kind of piece or panel. `Kinds` lists them all.</summary>
/// <param name="Id">its number in the level files</param>
/// <param name="Code">its name in the levels' texts; null for kinds that aren't placed by a name of their own</param>
/// <param name="Title">its name in the level editor, in the singular</param>
public abstract record Kind(int Id, string? Code, string Title)
{
    /// <summary>Names of its pictures: one for each layer, the last layer first. Some panels have one for each group or state instead.</summary>
    public string[] Pictures { get; init; } = [];

    /// <summary>Sets `Pictures` for kinds with colours: "block" stands for "block_r", "block_y" and so on.</summary>
    public string? InColors
    {
        get;
        init => (field, Pictures) = (value, [.. BoardViews.Letters.Select(letter => $"{value}_{letter}")]);
    }

    /// <summary>Creates its view from a picture's name. Null for the usual view, which is only the picture.</summary>
    public Func<string, SceneObject>? View { get; init; }

    /// <summary>An effect of its own, made of the parts in `BoardEffects`. Its class shows it by its name, with `EffectManager.ShowEffect`.</summary>
    public (string Name, Func<SceneObject> Make)? Effect { get; init; }

    /// <summary>Points for destroying one.</summary>
    public int Score { get; init; }

    /// <summary>What players read where they meet the kind for the first time. Several kinds may share one.</summary>
    public Novelty? New { get; init; }

    /// <summary>Name of its picture in the level editor, if that isn't the board's. For kinds with colours, without the colour's letter.</summary>
    public string? Brush { get; init; }

    /// <summary>The templates of its views.</summary>
    public virtual IEnumerable<string> Views => Pictures;

    /// <summary>Whether a colour's letter may follow its code in the levels' texts. `HasNumber` tells the same for a number.</summary>
    public bool HasColor => InColors != null;
    public abstract bool HasNumber { get; }
}

/// <summary>What a piece can do without code of its own.</summary>
[Flags]
public enum Can
{
    Fall = 1,

    /// <summary>Lines of its colour destroy it.</summary>
    Match = 2,

    /// <summary>Hits destroy it.</summary>
    Break = 4,

    /// <summary>Matches in a neighbouring cell hit it, too.</summary>
    BreakBeside = 8,

    /// <summary>Only matches in a neighbouring cell hit it.</summary>
    BreakOnlyBeside = Break | BreakBeside | 16,

    /// <summary>Lines of a certain shape make it.</summary>
    BeMade = 32,

    /// <summary>A shuffle gives it a new colour.</summary>
    BeShuffled = 64,

    /// <summary>A new butterfly may take its place.</summary>
    GiveWay = 128,

    /// <summary>The piece disappears at once behind flying shards. All others swell and shrink away.</summary>
    Burst = 256,

    /// <summary>Destroying it may cause new matches, so only a few may appear during one cascade. Otherwise it might never end.</summary>
    FeedCascades = 512,
}

public sealed record PieceKind(int Id, string? Code, string Title, Func<PieceDefinition> Make, Can Can) : Kind(Id, Code, Title)
{
    /// <summary>Points for making one.</summary>
    public int Made { get; init; }

    /// <summary>Name of a picture that lies over its own, such as the ice.</summary>
    public string? Cover { get; init; }

    /// <summary>Whether the piece counts down with each move, from the number after its code in the level's text.</summary>
    public bool CountsDown { get; init; }

    /// <summary>The goal for which it counts. Levels name this goal, and the rule by which new pieces appear, with the `Name` of `New`.</summary>
    public BLOCKER_TYPE? Goal { get; init; }

    /// <summary>Name of its picture in the goal, if that isn't the board's.</summary>
    public string? GoalPicture { get; init; }

    public override bool HasNumber => CountsDown;
    public override IEnumerable<string> Views => Cover == null ? Pictures : Pictures.Select(picture => $"{picture} in {Cover}");
}

public sealed record PanelKind(int Id, string? Code, string Title, Func<PanelDefinition> Make) : Kind(Id, Code, Title)
{
    /// <summary>Whether the panel is seen in front of the piece.</summary>
    public bool IsInFront { get; init; }

    /// <summary>Whether the panel is seen around the piece, which is therefore smaller.</summary>
    public bool IsAround { get; init; }

    /// <summary>Whether the plain floor shows behind the panel.</summary>
    public bool HasFloor { get; init; } = true;

    /// <summary>Whether a piece can lie in the panel's cell.</summary>
    public bool HoldsPiece { get; init; }

    /// <summary>Whether the panel holds its piece in place, as cages and chains do.</summary>
    public bool IsHolding => HoldsPiece && IsInFront;

    /// <summary>Whether pieces fall past the panel.</summary>
    public bool IsPassed { get; init; }

    /// <summary>True if no piece will ever lie in the panel's cell, whatever players do.</summary>
    public bool IsLasting { get; init; }

    /// <summary>For an object over four cells: their ids, lower left, lower right, upper left and upper right.</summary>
    public int[]? Quarters { get; init; }

    /// <summary>How many layers, states or groups there are.</summary>
    public int Most => HasColor ? 1 : Math.Max(1, Pictures.Length);
    public override bool HasNumber => Most > 1;
}

using Glintmoor.Game.Devtools.Editor;

namespace Glintmoor.Levels;

/// <summary>What a level should be like, by its theme and number.</summary>
public sealed record Wish(int Number, double Wins)
{
    /// <summary>The first level of the newer wave, in which every level that ends in 9 is a treat.</summary>
    public const int FirstTreated = 101;

    // For each level of a ten: how many percent more or less often it's won than usual.
    static readonly int[] wave = [15, 8, 3, -2, 0, -5, 2, -15, 12, 0], earlyWave = [6, 3, 0, -2, -2, -5, -2, -17, 8, -4];

    // Usual percentage of wins in the first hundred levels, by tens, from gentle to demanding.
    static readonly int[] early = [98, 92, 80, 80, 70, 70, 64, 64, 60, 60];

    // Percentages of wins for the five boards of a weekend's row. A loss costs all lanterns, so only the last is a hurdle.
    static readonly int[] lanterns = [97, 95, 91, 85, 77];

    // The kind that each row of five boards is about. None of them needs an explanation.
    static readonly string[] weekends =
    [
        "stones", "compasses",
        "cages", "curtains", "scrolls", "ice", "butterflies", "belts", "books", "covered compasses", "gems", "shelves", "plates",
        "crystals", "smoke", "portals", "scrolls", "gems", "taps", "ice", "trees", "time bombs", "lamps", "pots", "funnels", "cases",
    ];

    public bool IsOnRoad { get; init; }
    public bool IsHard { get; init; }
    public bool IsSuperHard { get; init; }

    /// <summary>An easy level after a hard one: four colours, or special jewels that lie ready.</summary>
    public bool IsTreat { get; init; }

    /// <summary>Whether a kind is new in this level.</summary>
    public bool IsFirst { get; init; }

    /// <summary>The only kind that the level may hold beside stones. Null allows any.</summary>
    public string? Only { get; init; }
    public int FewestMoves { get; init; } = 16;
    public int MostMoves { get; init; } = 35;

    /// <summary>Of the wins, how many have two stars, and how many three.</summary>
    public (double Two, double Three) Stars { get; init; } = (.7, .3);

    /// <summary>Whether the level needn't be demanding: lessons, treats, the first twenty, and the weekends.</summary>
    public bool IsFree => !IsOnRoad || Number <= 20 || IsFirst || IsTreat;

    /// <summary>Whether some counter has to move with at least every other move, as in all newer levels.</summary>
    public bool HasPace => IsOnRoad && Number >= FirstTreated;

    /// <summary>Whether the level must not drag at its end, nor its counters stand still for long. The first twenty teach, and may take their time.</summary>
    public bool IsBrisk => !IsOnRoad || Number > 20;
    public int Difficulty => Wins >= .65 ? 1 : Wins >= .48 ? 2 : 3;

    public static Wish Of(string? theme, int number) =>
        number < 1 || theme == LevelTexts.Drafts ? new(0, .55) : theme == LevelLibrary.Weekends ? AtWeekend(number) : OnRoad(number);

    static Wish OnRoad(int number)
    {
        var (isSuperHard, isFirst) = (number % 50 == 0 || number == 75, LevelKinds.All.Any(k => k.From == number));
        return new(number, WinsOnRoad(number, isFirst, isSuperHard))
        {
            IsOnRoad = true, IsSuperHard = isSuperHard, IsHard = isSuperHard || number % 10 == 8, IsFirst = isFirst,
            IsTreat = number >= FirstTreated && number % 10 == 9, Stars = number <= 20 ? (.9, .6) : (.7, .3),
            MostMoves = number >= FirstTreated ? 25 : 35,
        };
    }

    static double WinsOnRoad(int number, bool isFirst, bool isSuperHard) => number switch
    {
        8 => .88,
        16 => .96,
        < 10 => .98,
        50 or 75 => .42,
        100 => .36,
        < FirstTreated => Math.Min(98, early[(number - 1) / 10] + earlyWave[(number - 1) % 10]) / 100d,
        _ when isFirst => .9,
        _ when isSuperHard => .38,
        _ => (55 + wave[(number - 1) % 10]) / 100d,
    };

    // A weekend has three rows of five boards.
    static Wish AtWeekend(int number)
    {
        var (five, step) = Math.DivRem(number - 1, lanterns.Length);
        return new(number, lanterns[step] / 100d) { Only = weekends[five % weekends.Length], FewestMoves = 12, MostMoves = 22 };
    }
}

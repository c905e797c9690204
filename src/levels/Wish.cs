namespace Glintmoor.Levels;

/// How a level of this number should feel: the part of its games that the automatic player wins.
public static class Wish
{
    /// From the first level of a ten to its last.
    static readonly int[] wave = [15, 8, 3, -2, 0, -5, 2, -15, 12, 0], earlyWave = [6, 3, 0, -2, -2, -5, -2, -17, 8, -4];

    /// The episodes before the new ones, from gentle to demanding.
    static readonly int[] early = [98, 92, 80, 80, 70, 70, 64, 64, 60, 60];

    public const int FirstWave = 101;

    public static bool IsSuperHard(int number) => number % 50 == 0 || number == 75;
    public static bool IsHard(int number) => number % 10 == 8 || IsSuperHard(number);
    public static bool IsTreat(int number) => number >= FirstWave && number % 10 == 9;

    /// A kind that is new gets a board of its own.
    public static bool IsFirst(int number) => LevelKind.All.Any(k => k.From == number);

    public static double Wins(int number) => number switch
    {
        8 => .88,
        16 => .96,
        < 10 => .98,
        50 or 75 => .42,
        100 => .36,
        < FirstWave => Math.Min(98, early[(number - 1) / 10] + earlyWave[(number - 1) % 10]) / 100d,
        _ when IsFirst(number) => .9,
        _ when IsSuperHard(number) => .38,
        _ => (55 + wave[(number - 1) % 10]) / 100d,
    };

    /// Three times five boards a weekend; each five begin gently, and a loss costs all lanterns.
    public static double WinsAtWeekend(int number) => ((number - 1) % 15) switch
    {
        < 10 and var at => .95 - .25 * (at % 5) / 4,
        var at => .9 - .3 * (at % 5) / 4,
    };

    /// Of the wins, how many have two stars, and how many three.
    public static (double Two, double Three) Stars(int number) => number <= 20 ? (.9, .6) : (.7, .3);
}

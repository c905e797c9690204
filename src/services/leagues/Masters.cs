using Glintmoor.Services.People;

namespace Glintmoor.Services.Leagues;

/// <summary>
/// Invented players past the last level. They win as often as before, and a share
/// of their wins, different for each, are levels of the league.
/// </summary>
public sealed class Masters(Rivals rivals)
{
    const double Least = .03, Most = .6;

    static double Share(Rival rival) => Least * Math.Pow(Most / Least, (Dice.Mix(Dice.Hash(rival.Id)) >> 11) / (double)(1UL << 53));
    public static double PerDay(Rival rival) => rival.WinsPerDay * Share(rival);

    public bool IsOne(Rival rival, DateTimeOffset at) => rivals.Level(rival, at) >= rivals.Levels;

    /// <summary>All trophies since the rival's first day.</summary>
    public int Trophies(Rival rival, DateTimeOffset at) => (int)(rivals.Wins(rival, at) * Share(rival));

    public DateTimeOffset When(Rival rival, int trophies) => rivals.When(rival, (int)Math.Ceiling(trophies / Share(rival)));
}

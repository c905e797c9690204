namespace Glintmoor.Services.People;

/// <summary>How far a rival has come by a moment.</summary>
public readonly record struct Progress(Rival Rival, int Level, int Stars);

/// <summary>
/// Newcomers: more invented players, some of whom begin every day. Most play for some weeks
/// and stop at a level of their own; after `Stay` days they are forgotten.
/// </summary>
public sealed partial class Rivals
{
    const int PerDay = 12, Stay = 84, Guests = PerDay * (Stay + 1);
    const int Least = 4, Usual = 62;

    /// <summary>All invented players on the boards: the permanent ones, and the newcomers of the last weeks.</summary>
    public IEnumerable<Progress> Board(DateTimeOffset at)
    {
        foreach (var rival in All) yield return new(rival, Level(rival, at), StarCount(rival, at));
        var last = (int)((at - Beginning).TotalDays * PerDay);
        for (var i = last; i > last - PerDay * Stay; i--)
            if (Newcomer(i, at) is { Level: > 0 } newcomer) yield return newcomer;
    }

    Progress Newcomer(int order, DateTimeOffset at)
    {
        var number = Count + Guests + order;
        var begun = Beginning.AddDays((order + dice.Chance(number, 10)) / PerDay);
        var eagerness = dice.Chance(number, 1);
        var (country, _, zone) = Country(dice.Chance(number, 3));
        var rival = new Rival(
            number,
            IdOf(number),
            names.Value[Count + (order % Guests + Guests) % Guests],
            IsNear(number) ? "" : country,
            WinsPerDay: 3 + 22 * eagerness * eagerness,
            Skill: .2 + .6 * dice.Chance(number, 4),
            Evening: dice.Chance(number, 5),
            Progress: 1)
        {
            Zone = zone,
        };
        var reach = Math.Min(Levels, Least - Usual * Math.Log(1 - dice.Chance(number, 11)));
        var wins = rival.WinsPerDay * (DaysPlayed(rival, at) - DaysPlayed(rival, begun));
        var level = (int)(reach * (1 - Math.Exp(-wins / reach)));
        return new(rival, level, StarCount(rival, level, 0));
    }
}

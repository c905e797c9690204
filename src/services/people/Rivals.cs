using System.Globalization;
using System.Reflection;

namespace Glintmoor.Services.People;

/// <summary>
/// An invented player, with a name, a country and their own way of playing. Without a country they live
/// wherever the real player does. `Progress` is the part of their wins that are on new levels.
/// </summary>
public sealed record Rival(
    int Number, string Id, string Name, string Country, double WinsPerDay, double Skill, double Evening, double Progress)
{
    /// <summary>Hours by which their clock is ahead of UTC, so that they sleep when it's night where they live.</summary>
    public int Zone { get; init; }

    /// <summary>Whether they had cleared all levels on the first day.</summary>
    public bool IsVeteran { get; init; }
}

/// <summary>
/// The invented players. What they have done by a moment is computed from the moment alone: nothing of it
/// is stored or runs in the background, and the same question always gets the same answer.
/// </summary>
public sealed partial class Rivals
{
    public const int Count = 2000;

    // Shares of the rivals: those who live in the player's own country, whichever it is, and the veterans.
    const double Near = .25, Veterans = .15;

    // How many levels each rival had cleared on the first day.
    const int FirstLevels = 16;
    const double Effort = 1.05;

    /// <summary>The rivals' first day.</summary>
    public static readonly DateTimeOffset Beginning = new(2025, 9, 1, 0, 0, 0, TimeSpan.Zero);
    static readonly (string Name, int Weight, int Zone)[] countries =
    [
        ("US", 24, -6),
        ("DE", 12, 1),
        ("GB", 9, 0),
        ("FR", 9, 1),
        ("JP", 8, 9),
        ("KR", 7, 9),
        ("BR", 7, -3),
        ("ES", 6, 1),
        ("IT", 6, 1),
        ("CA", 4, -5),
        ("MX", 3, -6),
        ("PL", 3, 1),
        ("NL", 2, 1),
    ];

    const int SittingsPerDay = 3;
    const double SittingLength = .04;

    readonly Dice dice;

    // Only made when a rival is asked for.
    readonly Lazy<string[]> names;
    readonly Lazy<Rival[]> all;
    readonly Lazy<Dictionary<string, Rival>> byId;

    /// <summary>How many levels the game has.</summary>
    public int Levels { get; }

    /// <summary>How many levels the game had when it was built.</summary>
    public static int BuiltLevels => int.Parse(
        typeof(Rivals).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().Single(static a => a.Key == "Levels").Value!,
        CultureInfo.InvariantCulture);

    public Rivals(ulong seed, int? levels = null)
    {
        (dice, Levels) = (new Dice(seed), levels ?? BuiltLevels);
        names = new(() => Names.Make(Count + Guests, seed));
        all = new(() => [.. names.Value.Take(Count).Select(Make)]);
        byId = new(() => All.ToDictionary(static r => r.Id));
    }

    public IReadOnlyList<Rival> All => all.Value;
    public Rival? Find(string id) => byId.Value.GetValueOrDefault(id);

    Rival Make(string name, int number)
    {
        // Most play a little each day, few a lot, and one in six whenever they can.
        var eagerness = dice.Chance(number, 1);
        var wins = number % 6 == 5 ? 25 + 95 * eagerness : 2 + 16 * eagerness * eagerness * eagerness;
        var (country, _, zone) = Country(dice.Chance(number, 3));
        return new(
            number,
            IdOf(number),
            name,
            IsNear(number) ? "" : country,
            WinsPerDay: wins,
            Skill: .2 + .6 * dice.Chance(number, 4),
            Evening: dice.Chance(number, 5),
            Progress: .02 + .2 * dice.Chance(number, 6))
        {
            Zone = zone,
            IsVeteran = dice.Chance(number, 7) < Veterans,
        };
    }

    string IdOf(int number) => $"{dice.Bits(number, 2):x16}_rival";
    bool IsNear(int number) => dice.Chance(number, 9) < Near;

    /// <summary>Returns which rivals live in a country: at least a quarter of all. If too few belong there, some without a country are added.</summary>
    public Predicate<Rival> LivingIn(string? country)
    {
        var weight = countries.Where(c => Countries.IsSame(country, c.Name)).Sum(static c => c.Weight);
        var own = weight / (double)countries.Sum(static c => c.Weight) * (1 - Near);
        return r => r.Country.Length > 0 ? Countries.IsSame(country, r.Country) : dice.Chance(r.Number, 9) >= own;
    }

    static (string Name, int Weight, int Zone) Country(double at)
    {
        var left = at * countries.Sum(static c => c.Weight);
        return countries.First(c => (left -= c.Weight) < 0);
    }

    // ---- What they have done ----

    /// <summary>How often the rival has won by a moment. Never falls as time goes on.</summary>
    public int Wins(Rival rival, DateTimeOffset at) => (int)Math.Floor(rival.WinsPerDay * DaysPlayed(rival, at));

    /// <summary>How many of the rival's wins were on new levels. The others are replays.</summary>
    public int NewWins(Rival rival, DateTimeOffset at) => (int)(Wins(rival, at) * rival.Progress);

    /// <summary>The rival's level. Only new wins raise it, and each further level takes more of them.</summary>
    public int Level(Rival rival, DateTimeOffset at) => rival.IsVeteran ? Levels : Level(FirstLevels + NewWins(rival, at));

    int Level(double effort) => Math.Min(Levels, (int)(Effort * Levels * (1 - Math.Exp(-effort / Levels))));

    /// <summary>The stars that the rival won between two moments.</summary>
    public int Stars(Rival rival, DateTimeOffset from, DateTimeOffset to)
    {
        var stars = 0;
        for (var (win, last) = (Wins(rival, from), Wins(rival, to)); win < last; win++) stars += Grade(rival, win);
        return stars;
    }

    int Grade(Rival rival, int win) =>
        dice.Chance(rival.Number, 1_000_000 + win) is var luck && luck < rival.Skill ? 3 : luck < rival.Skill + .25 ? 2 : 1;

    // How far the rival's play has come, in average days since the beginning. It only grows during sittings, and
    // more in some weeks and days than in others, but each `EvenWeeks` weeks bring the same.
    double DaysPlayed(Rival rival, DateTimeOffset at)
    {
        var days = Days(rival, at);
        var (week, day) = ((int)(days / 7), (int)days % 7);
        double sum = 0, before = 0, today = 0;
        for (var d = 0; d < 7; d++)
        {
            var weight = DayWeight(rival, week * 7 + d);
            sum += weight;
            if (d < day) before += weight;
            if (d == day) today = weight;
        }
        var part = (before + today * Played(rival, week * 7 + day, days - (int)days)) / sum;
        var first = week - week % EvenWeeks;
        (sum, before) = (0, 0);
        for (var w = first; w < first + EvenWeeks; w++)
        {
            var weight = WeekWeight(rival, w);
            sum += weight;
            before += w < week ? weight : w == week ? weight * part : 0;
        }
        return 7 * (first + EvenWeeks * before / sum);
    }

    // `EvenWeeks` weeks together always bring the same. Single weeks differ from January 2027 on, so that no race under way jumps.
    const int EvenWeeks = 8, FirstUneven = 9 * EvenWeeks;

    // How much the rival plays in a week, compared with other weeks. Newcomers play the same in each.
    double WeekWeight(Rival rival, int week) =>
        rival.Number < Count && week >= FirstUneven ? .5 + dice.Chance(rival.Number, 200_000 + week) : 1;

    // How much the rival plays on a day, compared with other days.
    double DayWeight(Rival rival, int day) => .15 + dice.Chance(rival.Number, 100_000 + day);

    // The part of a day's play that is over at a time of day. Both go from 0 to 1.
    double Played(Rival rival, int day, double time)
    {
        var played = 0.0;
        for (var s = 0; s < SittingsPerDay; s++) played += Math.Clamp((time - Start(rival, day, s)) / SittingLength, 0, 1) / SittingsPerDay;
        return played;
    }

    // When a sitting begins, as a part of the rival's own day. Never late at night.
    double Start(Rival rival, int day, int sitting) =>
        .27 + .2 * sitting + .12 * rival.Evening + .1 * dice.Chance(rival.Number, 500_000 + day * SittingsPerDay + sitting);

    static double Days(Rival rival, DateTimeOffset at) => Math.Max(0, (at - Beginning).TotalDays + rival.Zone / 24.0);

    /// <summary>When the rival sits down to play on the day, in their own time zone, that holds the moment.</summary>
    public IEnumerable<DateTimeOffset> Sittings(Rival rival, DateTimeOffset at)
    {
        var day = (int)Days(rival, at);
        for (var s = 0; s < SittingsPerDay; s++) yield return Beginning.AddDays(day + Start(rival, day, s) - rival.Zone / 24.0);
    }

    public static TimeSpan Sitting => TimeSpan.FromDays(SittingLength);

    /// <summary>Whether the rival is awake: it's between 7 and 23 o'clock where they live.</summary>
    public static bool IsUp(Rival rival, DateTimeOffset at) => at.ToUniversalTime().AddHours(rival.Zone).Hour is >= 7 and < 23;
}

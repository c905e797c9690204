using System.Numerics;

namespace Glintmoor.Services.Rivals;

/// Somebody who plays the game, though only here. He has a name, a country, and his own way of playing.
public sealed record Rival(int Number, string Id, string Name, string Country, double WinsPerDay, double Skill, double Evening, double Progress);

/// The invented players. What they have done by a moment follows from the moment alone: nothing runs while nobody looks,
/// after a week they have played on for a week, and the same question always gets the same answer.
public sealed class Rivals
{
    public const int Count = 1200;
    const int Levels = 720;

    /// Of a hundred groups so many are easy ones, chosen among so many for each place.
    const int Easy = 53, Choice = 50;

    /// Before it nobody had played.
    static readonly DateTimeOffset beginning = new(2025, 9, 1, 0, 0, 0, TimeSpan.Zero);
    static readonly (string Country, int Weight)[] countries = [("US", 24), ("DE", 12), ("GB", 9), ("FR", 9), ("JP", 8), ("KR", 7), ("BR", 7), ("ES", 6), ("IT", 6), ("CA", 4), ("MX", 3), ("PL", 3), ("NL", 2)];

    readonly ulong seed;
    readonly Rival[] all;
    readonly Dictionary<string, Rival> byId;

    public Rivals(ulong seed)
    {
        this.seed = seed;
        var names = Names.Make(Count, seed);
        all = [.. names.Select(Make)];
        byId = all.ToDictionary(static r => r.Id);
    }

    public IReadOnlyList<Rival> All => all;
    public Rival? Find(string id) => byId.GetValueOrDefault(id);

    Rival Make(string name, int number)
    {
        // Most play a little each day, few a lot.
        var eagerness = Chance(number, 1);
        return new(number, $"{Bits(number, 2):x16}_rival", name, Country(Chance(number, 3)), 2 + 16 * eagerness * eagerness * eagerness, .2 + .6 * Chance(number, 4), Chance(number, 5), .02 + .2 * Chance(number, 6));
    }

    static string Country(double at)
    {
        var left = at * countries.Sum(static c => c.Weight);
        return countries.First(c => (left -= c.Weight) < 0).Country;
    }

    // ---- What they have done ----

    /// How often he has won until then. It never falls.
    public int Wins(Rival rival, DateTimeOffset at) => (int)Math.Floor(rival.WinsPerDay * DaysPlayed(rival, at));

    /// How far he has come. Like others he plays many levels more than once.
    public int Level(Rival rival, DateTimeOffset at) => Math.Min(Levels, 15 + (int)(Wins(rival, at) * rival.Progress));

    /// The stars of the levels that he won between these moments.
    public int Stars(Rival rival, DateTimeOffset from, DateTimeOffset to)
    {
        var stars = 0;
        for (var (win, last) = (Wins(rival, from), Wins(rival, to)); win < last; win++) stars += Grade(rival, win);
        return stars;
    }

    int Grade(Rival rival, int win) => Chance(rival.Number, 1_000_000 + win) is var luck && luck < rival.Skill ? 3 : luck < rival.Skill + .25 ? 2 : 1;

    /// Each week brings as much as the others, but its days differ, and within a day he plays in a few sittings.
    double DaysPlayed(Rival rival, DateTimeOffset at)
    {
        var days = Math.Max(0, (at - beginning).TotalDays);
        var (week, day) = ((int)(days / 7), (int)days % 7);
        double sum = 0, before = 0, today = 0;
        for (var d = 0; d < 7; d++)
        {
            var weight = .15 + Chance(rival.Number, 100_000 + week * 7 + d);
            sum += weight;
            if (d < day) before += weight;
            if (d == day) today = weight;
        }
        return 7 * (week + (before + today * Played(rival, week * 7 + day, days - (int)days)) / sum);
    }

    /// Which part of a day's play lies behind him at that time of day. Nobody plays all night.
    double Played(Rival rival, int day, double time)
    {
        const int sittings = 3;
        const double length = .04;
        var played = 0.0;
        for (var s = 0; s < sittings; s++)
        {
            var start = .27 + .2 * s + .12 * rival.Evening + .1 * Chance(rival.Number, 500_000 + day * sittings + s);
            played += Math.Clamp((time - start) / length, 0, 1) / sittings;
        }
        return played;
    }

    // ---- Whom a player meets ----

    /// Opponents for somebody who wins so many stars a day. Most groups are an easy one for him, some aren't.
    public Rival[] Against(string player, double starsPerDay, int count, DateTimeOffset at)
    {
        var wanted = Math.Clamp(starsPerDay, 4, 40);
        var turn = Hash(player) ^ (ulong)at.ToUnixTimeSeconds();
        var strength = wanted * ((int)(Mix(turn) % 100) < Easy ? .75 : 1.2);
        return [.. all.OrderBy(r => Math.Abs(StarsPerDay(r) - strength)).Take(Choice * count).OrderBy(r => Mix(turn + (ulong)r.Number)).Take(count)];
    }

    static double StarsPerDay(Rival rival) => rival.WinsPerDay * (3 * rival.Skill + 2 * .25 + Math.Max(0, .75 - rival.Skill));

    // ---- Chance that knows no order ----

    double Chance(int number, int what) => (Bits(number, what) >> 11) / (double)(1UL << 53);
    ulong Bits(int number, int what) => Mix(seed + Mix((ulong)number << 32 | (uint)what));

    static ulong Mix(ulong x)
    {
        x = (x ^ x >> 30) * 0xbf58476d1ce4e5b9;
        x = (x ^ x >> 27) * 0x94d049bb133111eb;
        return BitOperations.RotateLeft(x ^ x >> 31, 17) + 0x9e3779b97f4a7c15;
    }

    static ulong Hash(string text) => text.Aggregate(14695981039346656037UL, static (hash, letter) => (hash ^ letter) * 1099511628211);
}

using Glintmoor.Services.People;
using Glintmoor.Services.Teams.Book;

namespace Glintmoor.Services.Chests;

/// <summary>A member's line in a chest's list. `Since` is when they brought their last trophy.</summary>
public sealed record Share(string Id, int Trophies, long Since);

/// <summary>How a chest fills. Each win brings a trophy, hard levels more of them, and after the last goal nothing counts any more.</summary>
public sealed class Filling(Rivals rivals)
{
    const int HardEvery = 5, SuperHardEvery = 15;

    // How many trophies a number of new levels brings. An invented player's replays
    // bring none, or those who play all day would fill the chest alone.
    static int Trophies(int levels) => levels + levels / HardEvery + levels / SuperHardEvery;

    DateTimeOffset When(Rival rival, int levels)
    {
        var wins = (int)(levels / rival.Progress);
        while ((int)(wins * rival.Progress) < levels) wins++;
        return rivals.When(rival, wins);
    }

    static DateTimeOffset Time(long at) => DateTimeOffset.FromUnixTimeMilliseconds(at);
    public static long Ms(DateTimeOffset at) => at.ToUnixTimeMilliseconds();

    public int Of(Helper helper, long at) =>
        rivals.Find(helper.Id) is not { } rival
            ? helper.Trophies
            : Math.Max(0, Trophies(Math.Min(helper.Until ?? int.MaxValue, rivals.NewWins(rival, Time(at)))) - Trophies(helper.From));

    public int Total(TeamChest chest, long at) => chest.Helpers.Sum(h => Of(h, at));

    /// <summary>When the chest was full, otherwise the end of its week.</summary>
    public static long End(TeamChest chest) => chest.IsFull ? chest.Opened[^1] : Ms(new Week(chest.Week).End);

    /// <summary>Adds to `Opened` the goals that were reached since the last call, each with its own moment.</summary>
    public void Look(TeamChest chest, long now)
    {
        var at = Math.Min(now, End(chest));
        while (!chest.IsFull && Total(chest, at) >= chest.Goals[chest.Opened.Count])
            chest.Opened.Add(When(chest, chest.Goals[chest.Opened.Count], chest.Seen, at));
        chest.Seen = Math.Max(chest.Seen, Math.Min(at, End(chest)));
    }

    long When(TeamChest chest, int goal, long before, long after)
    {
        while (before < after)
        {
            var middle = before + (after - before) / 2;
            if (Total(chest, middle) >= goal) after = middle;
            else before = middle + 1;
        }
        return after;
    }

    /// <summary>
    /// The list of members: most trophies first, then who had them earlier. Members who
    /// have left stay in it, or others would move up to their places.
    /// </summary>
    public Share[] Shares(TeamChest chest, Team team, long now)
    {
        var at = Math.Min(now, End(chest));
        var known = chest.Helpers.Select(h => Share(h, at)).Where(s => s.Trophies > 0 || team.Find(s.Id) != null);
        var late = team.Members.Where(m => chest.Find(m.Id) == null).Select(static m => new Share(m.Id, 0, m.Since));
        return [.. known.Concat(late).OrderByDescending(static s => s.Trophies).ThenBy(static s => s.Since)];
    }

    Share Share(Helper helper, long at)
    {
        var trophies = Of(helper, at);
        var updated = trophies == 0 || rivals.Find(helper.Id) is not { } rival
            ? helper.Updated
            : Math.Min(at, Ms(When(rival, rivals.NewWins(rival, Time(at)))));
        return new(helper.Id, trophies, updated);
    }
}

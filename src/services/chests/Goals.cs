namespace Glintmoor.Services.Chests;

/// <summary>
/// How many trophies open the three boxes, given what the invented members are going to bring. With players who keep their
/// pace the first box opens within a day and the last one in two weeks of three; without them it stays closed.
/// </summary>
public static class Goals
{
    public const double FullOfAll = .67;
    const double Pull = .5, FirstDay = 14 / 24.0, OfFirstDay = .4, Middle = .45;

    // The last goal counts on this share of what the players should bring by the end: a lucky team needs less.
    static readonly (double From, double To) lucky = (.45, .72), unlucky = (1.35, 1.7);

    /// <param name="others">what the invented members will have brought by a moment</param>
    /// <param name="pace">the players' trophies a day</param>
    /// <param name="owed">full chests that the team was due but didn't have; less than 0 if it had more</param>
    /// <param name="failed">last week's last goal, if it was missed: the new one is no higher, unless the others reach it anyway</param>
    public static List<int> For(
        Week week, DateTimeOffset now, Func<DateTimeOffset, int> others, double pace, double owed, ulong turn, int failed = int.MaxValue)
    {
        var (luck, share) = (Part(turn), Part(Dice.Mix(turn)));
        var (from, to) = luck < Math.Clamp(FullOfAll + owed * Pull, .08, .95) ? lucky : unlucky;
        var last = others(week.End) + Math.Max(TeamChest.Boxes, pace * (week.End - now).TotalDays * (from + (to - from) * share));
        last = Math.Min(last, Math.Max(failed, others(week.End) + TeamChest.Boxes));
        var first = Math.Min(last * .4, others(week.Start.AddDays(FirstDay)) + Math.Max(1, pace * OfFirstDay));
        List<int> goals = [Nice(first), Nice(first + (last - first) * Middle), Nice(last)];
        for (var i = 1; i < goals.Count; i++) goals[i] = Math.Max(goals[i], goals[i - 1] + 1);
        return goals;
    }

    static double Part(ulong bits) => (bits >> 11) / (double)(1UL << 53);

    // Rounds a goal, from 40 on to a multiple of 5.
    static int Nice(double goal) => Math.Max(1, goal < 40 ? (int)Math.Round(goal) : 5 * (int)Math.Round(goal / 5));
}

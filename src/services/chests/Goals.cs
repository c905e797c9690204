namespace Glintmoor.Services.Chests;

/// What opens the three boxes. It's known what the invented members will bring; with a player who keeps his pace, the first box opens
/// within a day and the last one in two weeks of three. Without him it stays closed.
public static class Goals
{
    public const double FullOfAll = .67;
    const double Pull = .5, FirstDay = 14 / 24.0, OfFirstDay = .4, Middle = .45;

    /// Of what the players should bring until the end: a team that's lucky needs less.
    static readonly (double From, double To) lucky = (.45, .72), unlucky = (1.35, 1.7);

    /// <param name="others">what the invented members will have brought by a moment</param>
    /// <param name="pace">the players' trophies a day</param>
    /// <param name="owed">full chests that fortune owes them</param>
    /// <param name="failed">so much they didn't bring in the week before: no more is asked for now, but for what the others bring anyway</param>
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

    /// Large ones are round.
    static int Nice(double goal) => Math.Max(1, goal < 40 ? (int)Math.Round(goal) : 5 * (int)Math.Round(goal / 5));
}

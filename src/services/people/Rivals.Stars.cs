namespace Glintmoor.Services.People;

public sealed partial class Rivals
{
    const double Best = .985;
    const int Patience = 6;

    /// <summary>The stars of a rival's wins, from win number `from` up to `to`.</summary>
    public int Stars(Rival rival, int from, int to)
    {
        var stars = 0;
        for (var win = from; win < to; win++) stars += Grade(rival, win);
        return stars;
    }

    /// <summary>How many stars a win of the rival brings on average.</summary>
    public static double StarsPerWin(Rival rival) => 3 * rival.Skill + 2 * Math.Min(.25, 1 - rival.Skill) + Math.Max(0, .75 - rival.Skill);

    /// <summary>The stars of all the rival's levels. Replays bring some that they had missed, but never all.</summary>
    public int StarCount(Rival rival, DateTimeOffset at)
    {
        var level = Level(rival, at);
        return StarCount(rival, level, Math.Max(0, Wins(rival, at) - level));
    }

    static int StarCount(Rival rival, int level, int again)
    {
        var first = (StarsPerWin(rival) - 1) / 2;
        return level + (int)(2 * level * (first + (Best - first) * again / (again + Patience * level + 1)));
    }
}

namespace Glintmoor.Services.Rivals;

public sealed partial class Rivals
{
    /// The stars of his wins, from one number to another.
    public int Stars(Rival rival, int from, int to)
    {
        var stars = 0;
        for (var win = from; win < to; win++) stars += Grade(rival, win);
        return stars;
    }

    /// What a win of his is usually worth.
    public static double StarsPerWin(Rival rival) => 3 * rival.Skill + 2 * Math.Min(.25, 1 - rival.Skill) + Math.Max(0, .75 - rival.Skill);
}

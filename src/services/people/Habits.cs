namespace Glintmoor.Services.People;

/// How a real player plays of late: the moments of his wins, as far as a service hears of them.
public sealed class Habits
{
    const int Most = 400;

    /// Whoever stops for longer has ended his sitting.
    static readonly long pause = (long)TimeSpan.FromMinutes(45).TotalMilliseconds;
    static readonly long night = (long)TimeSpan.FromHours(8).TotalMilliseconds, day = 3 * night;

    /// In milliseconds.
    public List<long> Wins { get; set; } = [];

    public void Note(int count, DateTimeOffset at)
    {
        Wins.AddRange(Enumerable.Repeat(at.ToUnixTimeMilliseconds(), Math.Min(count, Most)));
        if (Wins.Count > Most) Wins.RemoveRange(0, Wins.Count - Most);
    }

    /// Since the last win nobody has counted. As if he had only slept in between: whole days and shorter breaks are left out.
    public void Resume(DateTimeOffset at)
    {
        var gap = at.ToUnixTimeMilliseconds() - Wins.LastOrDefault();
        var slept = gap % day < night ? 0 : gap % day;
        for (var i = 0; i < Wins.Count; i++) Wins[i] += gap - slept;
    }

    /// How long his next wins should take him: as long as they did whenever
    /// he had played so much at one go as now. None: nobody knows him yet.
    public TimeSpan? Next(int wins, DateTimeOffset at)
    {
        var now = at.ToUnixTimeMilliseconds();
        if (Wins.Count <= wins) return null;
        List<(int Played, long Took)> known = [];
        for (int i = 0, played = 0; i < Wins.Count; i++)
        {
            played = i > 0 && Wins[i] - Wins[i - 1] < pause ? played + 1 : 1;
            if (i + wins < Wins.Count) known.Add((played, Wins[i + wins] - Wins[i]));
        }
        var soFar = 0;
        for (var (i, next) = (Wins.Count - 1, now); i >= 0 && next - Wins[i] < pause; next = Wins[i--]) soFar++;
        // Newer ones first: habits change.
        known.Reverse();
        long[] alike = [.. known.OrderBy(k => Math.Abs(k.Played - Math.Max(1, soFar))).Take(7).Select(static k => k.Took).Order()];
        return TimeSpan.FromMilliseconds(alike[alike.Length / 2]);
    }
}

namespace Glintmoor.Services.People;

/// <summary>When a real player has won of late, as far as a service is told. From this follows how fast they play.</summary>
public sealed class Habits
{
    const int Most = 400;

    // A longer break ends a sitting.
    static readonly long pause = (long)TimeSpan.FromMinutes(45).TotalMilliseconds;
    static readonly long night = (long)TimeSpan.FromHours(8).TotalMilliseconds, day = 3 * night;

    /// <summary>Moments in milliseconds, the oldest first.</summary>
    public List<long> Wins { get; set; } = [];

    public void Note(int count, DateTimeOffset at)
    {
        Wins.AddRange(Enumerable.Repeat(at.ToUnixTimeMilliseconds(), Math.Min(count, Most)));
        if (Wins.Count > Most) Wins.RemoveRange(0, Wins.Count - Most);
    }

    /// <summary>
    /// Called when wins are noted again after a gap. Moves the earlier ones closer, as if the
    /// player had at most slept in between: whole days and shorter breaks are left out.
    /// </summary>
    public void Resume(DateTimeOffset at)
    {
        var gap = at.ToUnixTimeMilliseconds() - Wins.LastOrDefault();
        var slept = gap % day < night ? 0 : gap % day;
        for (var i = 0; i < Wins.Count; i++) Wins[i] += gap - slept;
    }

    /// <summary>
    /// How long the player's next wins should take: as long as earlier ones did
    /// after an equally long time at play. Null if too few are known.
    /// </summary>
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
        // Among equals the newer ones go first, since habits change.
        known.Reverse();
        long[] alike = [.. known.OrderBy(k => Math.Abs(k.Played - Math.Max(1, soFar))).Take(7).Select(static k => k.Took).Order()];
        return TimeSpan.FromMilliseconds(alike[alike.Length / 2]);
    }
}

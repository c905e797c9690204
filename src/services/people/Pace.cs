namespace Glintmoor.Services.People;

/// <summary>How many stars a player wins, hour by hour, over the last weeks. The league notes trophies in it.</summary>
public sealed class Pace
{
    const int Remembered = 28, Asked = 6;

    public sealed class Hour
    {
        public long Number { get; set; }
        public int Stars { get; set; }
    }

    public List<Hour> Hours { get; set; } = [];

    static long NumberOf(DateTimeOffset at) => at.ToUnixTimeSeconds() / 3600;

    public void Note(int stars, DateTimeOffset at)
    {
        var number = NumberOf(at);
        if (Hours.Count > 0 && Hours[^1].Number == number) Hours[^1].Stars += stars;
        else Hours.Add(new Hour { Number = number, Stars = stars });
        Hours.RemoveAll(h => h.Number < number - 24 * Remembered);
    }

    /// <summary>How many stars the player is likely to win between two moments: as many as in the same hours of earlier days. Null for a beginner.</summary>
    public double? Expect(DateTimeOffset now, DateTimeOffset end)
    {
        var (from, length) = (NumberOf(now), Math.Max(1, (int)Math.Round((end - now).TotalHours)));
        // If the clock was ahead, some hours are noted that are still to come.
        Hour[] known = [.. Hours.Where(h => h.Number <= from)];
        if (known.Length == 0) return null;
        List<int> sums = [];
        for (var days = (length + 23) / 24; days < Remembered && sums.Count < Asked && from - 24 * days >= known[0].Number; days++)
            sums.Add(Between(from - 24 * days, length));
        if (sums.Count > 0) return sums.Average();
        return known.Sum(static h => h.Stars) * (double)length / Math.Max(12, from - known[0].Number);
    }

    int Between(long from, int length) => Hours.Sum(h => h.Number >= from && h.Number < from + length ? h.Stars : 0);
}

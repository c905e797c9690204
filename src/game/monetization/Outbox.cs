using System.Text.Json.Serialization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Monetization;

/// What wins bring to a season that a service counts, be it a race or a chest. It lies on the disk with the win that brought it, and leaves
/// the list once the service has it: exactly once, whatever gets lost on the way. A service that takes totals needs none of this.
/// <param name="mostAtOnce">so many points the service takes with one call</param>
/// <param name="look">asks how the season stands, and then calls <see cref="Deliver"/>; false where nobody answers</param>
public sealed class Outbox(string key, int mostAtOnce, Func<Outbox.Season?> season, Func<Task<bool>> look)
{
    const int MostWins = 400;

    /// How it stands, as far as it's known.
    /// <param name="Since">what was won earlier doesn't count in it</param>
    /// <param name="Arrived">so many of the player's points are there</param>
    /// <param name="Send">tells of new points: whether they were taken, or nothing where the answer got lost</param>
    public sealed record Season(string Id, bool IsOpen, long Since, int Arrived, Func<int, Task<bool?>> Send);

    // On the disk seasons and points have the names that they had when only the team chest knew them.
    sealed record Won(long At, [property: JsonPropertyName("Trophies")] int Points);

    /// <param name="Count">the first so many wins of the list, with these points, are on their way to that season</param>
    /// <param name="Before">so many points had arrived earlier</param>
    sealed record Sending(
        [property: JsonPropertyName("Chest")] string Season,
        int Count,
        [property: JsonPropertyName("Trophies")] int Points,
        int Before);

    sealed record Unsent(List<Won> Wins, Sending? Way = null);

    bool isDelivering;

    /// So many have arrived since somebody last set it back.
    public int News { get; set; }

    Unsent? Waiting
    {
        get => PrefsUtil.GetObject<Unsent>(key);
        set
        {
            if (value is { Wins.Count: > 0 }) PrefsUtil.SetObject(key, value);
            else Preferences.DeleteKey(key);
        }
    }

    /// Comes within the win's own write.
    public void Add(int points)
    {
        var waiting = Waiting ?? new([]);
        var now = ServerTime.Instance.GetServerTime().ToTimestamp();
        if (waiting.Wins.Count < MostWins) Waiting = waiting with { Wins = [.. waiting.Wins, new(now, points)] };
        _ = season() is { IsOpen: true } ? Deliver() : look();
    }

    /// Nobody wants what still waits.
    public void Clear() => Waiting = null;

    /// One after another, until all are there or nobody answers. The next win, or the next look, goes on with it.
    public async Task Deliver()
    {
        if (isDelivering) return;
        isDelivering = true;
        try
        {
            while (Waiting is { } wins && await Advance(wins)) { }
        }
        finally { isDelivering = false; }
    }

    async Task<bool> Advance(Unsent waiting)
    {
        if (waiting.Way is { } way)
        {
            // The answer got lost: how the season stands now tells whether they have arrived.
            if (!await look() || season() is not { } now) return false;
            Settle(way, way.Season != now.Id || now.Arrived >= way.Before + way.Points);
            return true;
        }
        if (season() is not { IsOpen: true } open) return false;
        List<Won> wins = [.. waiting.Wins.Where(w => w.At >= open.Since)];
        var (count, points) = (0, 0);
        while (count < wins.Count && (count == 0 || points + wins[count].Points <= mostAtOnce)) points += wins[count++].Points;
        way = new(open.Id, count, points, open.Arrived);
        Waiting = new(wins, way);
        if (count == 0 || !await Preferences.Saved() || await open.Send(points) is not { } isTaken) return false;
        Settle(way, isTaken);
        return isTaken;
    }

    void Settle(Sending way, bool hasArrived)
    {
        if (Waiting is not { } waiting) return;
        Waiting = new(hasArrived ? waiting.Wins[Math.Min(way.Count, waiting.Wins.Count)..] : waiting.Wins);
        if (hasArrived) News += way.Points;
    }
}

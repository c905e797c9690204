using System.Text.Json.Serialization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Monetization;

/// <summary>
/// Sends points that wins bring to a season that a service counts, such as a race or a chest. They're saved together with the win,
/// and deleted once the service has them, so each arrives exactly once, even if an answer gets lost.
/// </summary>
/// <param name="mostAtOnce">how many points the service takes with one call</param>
/// <param name="look">asks the service for the season's state, and then calls <see cref="Deliver"/>; false if it doesn't answer</param>
public sealed class Outbox(string key, int mostAtOnce, Func<Outbox.Season?> season, Func<Task<bool>> look)
{
    const int MostWins = 400;

    /// <summary>The state of a season, as far as it's known.</summary>
    /// <param name="Since">time of its start: earlier wins don't count</param>
    /// <param name="Arrived">how many of the player's points the service has</param>
    /// <param name="Send">sends new points to the service; returns whether it took them, or null if the answer got lost</param>
    public sealed record Season(string Id, bool IsOpen, long Since, int Arrived, Func<int, Task<bool?>> Send);

    // The names on the disk are still those from the time when only the team chest used this class.
    sealed record Won(long At, [property: JsonPropertyName("Trophies")] int Points);

    // Count: how many wins, from the start of the list, were sent with this call
    // Before: how many points the service had before it
    sealed record Sending(
        [property: JsonPropertyName("Chest")] string Season,
        int Count,
        [property: JsonPropertyName("Trophies")] int Points,
        int Before);

    sealed record Unsent(List<Won> Wins, Sending? Way = null);

    bool isDelivering;

    /// <summary>How many points have arrived since this was last set to 0.</summary>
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

    /// <summary>Adds the points of a win. Has to be called while the win is being saved, so that both are stored together.</summary>
    public void Add(int points)
    {
        var waiting = Waiting ?? new([]);
        var now = ServerTime.Instance.GetServerTime().ToTimestamp();
        if (waiting.Wins.Count < MostWins) Waiting = waiting with { Wins = [.. waiting.Wins, new(now, points)] };
        _ = season() is { IsOpen: true } ? Deliver() : look();
    }

    /// <summary>Deletes the points that still wait, as when the player has left the team for which they were.</summary>
    public void Clear() => Waiting = null;

    /// <summary>
    /// Sends the waiting points in one call after another, until all have arrived or the service doesn't answer. Then the next win
    /// or the next `look` goes on with them.
    /// </summary>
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
            // The last call's answer got lost. The season's state tells whether its points have arrived.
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

namespace Glintmoor.Services.Foundation;

/// <summary>A race or a season of one player, who is paid for it once.</summary>
public interface IRound
{
    DateTimeOffset Start { get; }
    bool IsPaid { get; }
}

/// <summary>
/// Chooses a player's present round, even after the clock was wrong: a round that begins in the future
/// is set aside until then, so it neither blocks the player nor loses what they have won.
/// </summary>
public static class Rounds
{
    // Smaller jumps don't count: clocks are set right by seconds, and by hours where two systems share a machine.
    static readonly TimeSpan usual = TimeSpan.FromDays(1);

    /// <summary>
    /// Returns the round that counts now. If `last` begins only later, it goes to `waiting`.
    /// Rounds come back from there in their time, once the one before is paid.
    /// </summary>
    public static T? Present<T>(T? last, List<T> waiting, DateTimeOffset now) where T : class, IRound
    {
        bool HasBegun(T round) => round.Start <= now + usual;
        if (last != null && !HasBegun(last))
        {
            if (!last.IsPaid) waiting.Add(last);
            last = null;
        }
        if (last is { IsPaid: false } || waiting.Where(HasBegun).MinBy(static r => r.Start) is not { } due) return last;
        waiting.Remove(due);
        return due;
    }
}

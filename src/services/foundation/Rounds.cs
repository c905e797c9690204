namespace Glintmoor.Services.Foundation;

/// A race or a season of one player, who is paid for it once.
public interface IRound
{
    DateTimeOffset Start { get; }
    bool IsPaid { get; }
}

/// Follows a clock that was wrong, or has been set right since: nobody is kept
/// out until its date has come, and what he has won waits for its own time.
public static class Rounds
{
    /// So much is nothing unusual: clocks are set right by seconds, and by hours where two systems share a machine.
    static readonly TimeSpan usual = TimeSpan.FromDays(1);

    /// The one that counts now. Those that begin only later wait; each comes back in its time, once the one before it is paid.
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

namespace Glintmoor.Services;

/// <summary>With `Late`, `Lost` and `Damaged` the service has done what it was asked, and only the answer suffers. With the others it's never called.</summary>
public enum Fault { Late, Lost, Damaged, Refused, Expired, Failed }

/// <summary>Failures on request, so that what players read about them can be seen.</summary>
public sealed class Faults
{
    static readonly TimeSpan never = TimeSpan.FromDays(20);
    readonly List<Wish> wishes = [];

    /// <summary>Makes the next `times` calls fail whose path begins with `path`. `seconds` only counts for `Late`, `reason` for `Failed`.</summary>
    public void Next(Fault kind, string path = "/", int times = 1, double seconds = 20, string reason = "Something went wrong")
    {
        lock (wishes) wishes.Add(new Wish(kind, path, times, TimeSpan.FromSeconds(seconds), reason));
    }

    public void Clear()
    {
        lock (wishes) wishes.Clear();
    }

    internal Wish? Take(string path)
    {
        lock (wishes)
        {
            var at = wishes.FindIndex(w => path.StartsWith(w.Path, StringComparison.OrdinalIgnoreCase));
            if (at < 0) return null;
            var wish = wishes[at];
            if (wish.Times > 1) wishes[at] = wish with { Times = wish.Times - 1 };
            else wishes.RemoveAt(at);
            return wish;
        }
    }

    internal sealed record Wish(Fault Kind, string Path, int Times, TimeSpan Late, string Reason)
    {
        public TimeSpan? Delay => Kind switch { Fault.Late => Late, Fault.Lost => never, _ => null };

        public object? Instead => Kind switch
        {
            Fault.Expired => Result.Failure(Refusal.BadKey),
            Fault.Failed => Result.Failure(Reason),
            _ => null,
        };
    }
}

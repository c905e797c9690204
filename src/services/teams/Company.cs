using Glintmoor.Services.People;
using Glintmoor.Services.Teams.Book;
using Glintmoor.Services.Teams.Chat;

namespace Glintmoor.Services.Teams;

/// <summary>
/// What the invented members of teams do: talk, greet, answer, join, and let others join. Each deed is a stored `Plan` with its time. The
/// next call carries out all that are due, in order and at their own times, as if the services had always been running.
/// </summary>
public sealed partial class Company
{
    const int Second = 1000, Minute = 60 * Second, Hour = 60 * Minute;
    const long Day = 24L * Hour;

    readonly Store store;
    readonly TeamBook book;
    readonly Rivals rivals;
    readonly Rooms rooms;
    readonly Members members;
    readonly Func<DateTimeOffset> now;
    long nextDue, lastLook = long.MaxValue;

    enum Deed { Chat, Say, Decide, Come, GiveLife, AskLives }

    sealed class Plan
    {
        public long Id { get; set; }
        public long Due { get; set; }
        public Deed Deed { get; set; }
        public string Team { get; set; } = "";
        public string Who { get; set; } = "";

        /// <summary>Whom the plan is for. A line to say also has its occasion, and a number that it may name.</summary>
        public string To { get; set; } = "";
        public string Occasion { get; set; } = "";
        public int Number { get; set; }
    }

    public Company(Store store, TeamBook book, Rivals rivals, Rooms rooms, Members members, Func<DateTimeOffset> now)
    {
        this.store = store;
        this.book = book;
        this.rivals = rivals;
        this.rooms = rooms;
        this.members = members;
        this.now = now;
        store.Undone += () => Volatile.Write(ref nextDue, 0);
    }

    public Action<Team, Message, string>? Give { get; set; }

    Engine.Table<Plan> Plans => store.All<Plan>("plans");

    // ---- Time ----

    /// <summary>Whether a plan is due, or the clock was put back.</summary>
    public bool IsDue => now().ToUnixTimeMilliseconds() is var at && (at >= Volatile.Read(ref nextDue) || at < Volatile.Read(ref lastLook));

    /// <summary>Carries out the plans that have become due since the last call.</summary>
    public void Advance()
    {
        if (book.Moment != null || !IsDue) return;
        // Stays 0 if a plan fails, so that the next call tries again.
        Volatile.Write(ref nextDue, 0);
        if (book.Now < Volatile.Read(ref lastLook)) rooms.Wake();
        Volatile.Write(ref lastLook, book.Now);
        Wake();
        Volatile.Write(ref nextDue, Live(book.Now, () => Plans.FindAll().MinBy(static p => p.Due)));
    }

    // Plans that lie this far ahead were made while the clock was wrong. They become due now, or members would be silent until then.
    void Wake()
    {
        var (now, farthest) = (book.Now, book.Now + Rooms.Memory);
        foreach (var plan in Plans.Find(p => p.Due > farthest).ToArray())
        {
            plan.Due = now;
            Plans.Update(plan);
        }
    }

    // Carries out one plan after another, each at its own time. Returns when the next is due.
    long Live(long end, Func<Plan?> next)
    {
        var before = book.Moment;
        try
        {
            while (next() is { } plan)
            {
                if (plan.Due > end) return plan.Due;
                Plans.Delete(plan.Id);
                book.Moment = plan.Due;
                if (book.Find(plan.Team) is { } team) Do(plan, team, end);
            }
            return long.MaxValue;
        }
        finally { book.Moment = before; }
    }

    void Add(Plan plan, Team team, double after)
    {
        plan.Team = team.Id;
        plan.Due = book.Now + (long)after;
        Plans.Insert(plan);
        if (plan.Due < Volatile.Read(ref nextDue)) Volatile.Write(ref nextDue, plan.Due);
    }

    // Random numbers from 0 to 1, which only depend on the team, the moment, and `what` they decide.
    double Luck(Team team, int what) => book.Dice.Chance(team.Number, Salt(book.Now, what));
    double Luck(Team team, int what, double from, double to) => from + (to - from) * Luck(team, what);
    static int Salt(long moment, int what) => (int)Dice.Mix((ulong)moment * 64 + (ulong)what);

    void Do(Plan plan, Team team, long end)
    {
        switch (plan.Deed)
        {
            case Deed.Chat: Chat(plan, team, end); break;
            case Deed.Say: Say(plan, team); break;
            case Deed.Decide: Decide(team, plan.Who); break;
            case Deed.Come: Come(team, plan.Number); break;
            case Deed.GiveLife when rooms.Open(team.Id, plan.To, Rooms.Hearts) is { } request && team.Find(plan.Who) is { } giver:
                giver.Helps++;
                book.Keep(team);
                Give?.Invoke(team, request, plan.Who);
                break;
            case Deed.AskLives: AskLives(team, plan); break;
        }
    }

    DateTimeOffset Moment => DateTimeOffset.FromUnixTimeMilliseconds(book.Now);
    IEnumerable<Rival> Invented(Team team) => team.Members.Select(m => book.Rival(m.Id)).OfType<Rival>();
}

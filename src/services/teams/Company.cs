using System.Text.RegularExpressions;
using Glintmoor.Services.Chat;
using Glintmoor.Services.Rivals;

namespace Glintmoor.Services.Teams;

/// What the invented members do: they talk, greet, answer, knock and open. Whatever they are going to do is a plan with its
/// moment, and at the next call all that is due happens in its order, at its own time. So it never matters whether somebody watched.
public sealed partial class Company
{
    const int Second = 1000, Minute = 60 * Second, Hour = 60 * Minute;
    const long Day = 24L * Hour, Pause = 8 * Minute;

    /// So many lines go by before one comes again.
    const int Fresh = 110;

    readonly Store store;
    readonly TeamBook book;
    readonly Rivals.Rivals rivals;
    readonly Rooms rooms;
    readonly Members members;
    readonly Func<DateTimeOffset> now;
    readonly Talk talk = new(TeamBook.Text("talk.txt"), TeamBook.Text("answers.txt"));
    long nextDue;

    enum Deed { Chat, Say, Decide, Come, GiveLife, AskLives }

    sealed class Plan
    {
        public long Id { get; set; }
        public long Due { get; set; }
        public Deed Deed { get; set; }
        public string Team { get; set; } = "";
        public string Who { get; set; } = "";

        /// To whom, on which occasion, and with which number.
        public string To { get; set; } = "";
        public string Occasion { get; set; } = "";
        public int Number { get; set; }
    }

    public Company(Store store, TeamBook book, Rivals.Rivals rivals, Rooms rooms, Members members, Func<DateTimeOffset> now)
    {
        (this.store, this.book, this.rivals, this.rooms, this.members, this.now) = (store, book, rivals, rooms, members, now);
        store.Undone += () => Volatile.Write(ref nextDue, 0);
    }

    public Action<Team, Message, string>? Give { get; set; }

    LiteDB.ILiteCollection<Plan> Plans => store.All<Plan>("plans");

    // ---- Time ----

    public bool IsDue => now().ToUnixTimeMilliseconds() >= Volatile.Read(ref nextDue);

    /// Lets happen what should have happened since the last call.
    public void Advance()
    {
        if (book.Moment != null || !IsDue) return;
        var end = book.Now;
        // Until it's through nobody may rely on it.
        Volatile.Write(ref nextDue, 0);
        Plans.EnsureIndex(static p => p.Due);
        try
        {
            while (true)
            {
                var next = Plans.Query().OrderBy(static p => p.Due).Limit(1).FirstOrDefault();
                if (next == null || next.Due > end)
                {
                    Volatile.Write(ref nextDue, next?.Due ?? long.MaxValue);
                    return;
                }
                Plans.Delete(next.Id);
                book.Moment = next.Due;
                if (book.Find(next.Team) is { } team) Do(next, team, end);
            }
        }
        finally { book.Moment = null; }
    }

    void Add(Plan plan, Team team, double after)
    {
        plan.Team = team.Id;
        plan.Due = book.Now + (long)after;
        Plans.Insert(plan);
        if (plan.Due < Volatile.Read(ref nextDue)) Volatile.Write(ref nextDue, plan.Due);
    }

    /// Chance that depends on the moment alone.
    double Luck(Team team, int what) => book.Dice.Chance(team.Number, HashCode(book.Now, what));
    double Luck(Team team, int what, double from, double to) => from + (to - from) * Luck(team, what);
    static int HashCode(long moment, int what) => (int)Dice.Mix((ulong)moment * 64 + (ulong)what);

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

    // ---- Talk among themselves ----

    /// A player comes in: now it matters what was said here before.
    public void Open(Team team)
    {
        if (Plans.Exists(p => p.Team == team.Id && p.Deed == Deed.Chat)) return;
        book.Keep(team);
        Add(new Plan { Deed = Deed.Chat }, team, -Rooms.Memory);
        Advance();
    }

    void Chat(Plan plan, Team team, long end)
    {
        if (book.Rival(plan.Who) is { } speaker && team.Find(speaker.Id) != null)
        {
            // He lets others finish.
            if (rooms.Last(team.Id, 1).Any(m => m.At > book.Now - Pause) || Plans.Exists(p => p.Team == team.Id && p.Deed == Deed.Say))
            {
                Add(plan, team, Pause);
                return;
            }
            Speak(team, speaker);
        }
        // After a long silence only what can still be read is made up for.
        var after = Math.Max(book.Now, end - Rooms.Memory);
        var (due, who) = NextTalk(team, after);
        if (due / Day != book.Now / Day) rooms.Sweep(team.Id);
        Add(new Plan { Deed = Deed.Chat, Who = who }, team, due - book.Now);
    }

    /// They write while they play, some ten lines a day in a large team.
    (long, string) NextTalk(Team team, long after)
    {
        var people = Invented(team).ToArray();
        var part = people.Length == 0 ? 0 : Math.Min(.4, (2 + 4.4 * people.Length / Team.Capacity) / (3 * people.Length));
        var best = (Due: after + Day / 2, Who: "");
        var at = DateTimeOffset.FromUnixTimeMilliseconds(after);
        foreach (var person in people)
            foreach (var start in rivals.Sittings(person, at).Concat(rivals.Sittings(person, at.AddDays(1))))
            {
                var moment = start.ToUnixTimeMilliseconds();
                var length = (.3 + book.Dice.Chance(person.Number, HashCode(moment, 2))) * 50 * Minute;
                if (moment + 2 * Hour < after || moment > best.Due) continue;
                // Who has got on has something to tell.
                var hasWon = rivals.Level(person, start + Rivals.Rivals.Sitting) > rivals.Level(person, start);
                if (book.Dice.Chance(person.Number, HashCode(moment, 1)) >= part * (hasWon ? 3 : .7)) continue;
                moment += hasWon ? Hour + (long)length / 6 : (long)length;
                if (moment > after && moment < best.Due) best = (moment, person.Id);
            }
        return best;
    }

    /// Of what he has just done, or of whatever comes to his mind.
    void Speak(Team team, Rival speaker)
    {
        var (level, before) = (rivals.Level(speaker, Moment), rivals.Level(speaker, Moment.AddMinutes(-75)));
        var luck = Luck(team, 3);
        var occasion = level > before && luck < .85 ? "won" : level >= Rivals.Rivals.Levels && luck < .2 ? "all" : level == rivals.Level(speaker, Moment.AddDays(-2)) && level < Rivals.Rivals.Levels && luck < .4 ? "stalled" : luck < .5 ? Season(Moment) : "chat";
        Say(team, speaker, occasion, "", level);
    }

    static string Season(DateTimeOffset at)
    {
        // It holds wherever somebody lives.
        if (at.DayOfWeek == DayOfWeek.Saturday && at.Hour >= 14 || at.DayOfWeek == DayOfWeek.Sunday && at.Hour < 10) return "weekend";
        var (early, late) = ((at.AddDays(-3).Month - 1) / 3, (at.AddDays(3).Month - 1) / 3);
        return early != late ? "chat" : early switch { 0 => "frost", 1 => "blossom", 2 => "harvest", _ => "lantern" };
    }

    // ---- Saying something ----

    void Say(Plan plan, Team team)
    {
        var who = book.Rival(plan.Who);
        if (who == null || team.Find(who.Id) == null || plan.To.Length > 0 && team.Find(plan.To) == null) return;
        Say(team, who, plan.Occasion, plan.To, plan.Number);
    }

    /// What fits the occasion, is true for him, and wasn't said here for a while.
    void Say(Team team, Rival speaker, string occasion, string to, int number)
    {
        var used = rooms.Recent(team.Id, Fresh);
        var isReply = int.TryParse(occasion, out var asked);
        var isPersonal = talk.IsPersonal(occasion);
        (Saying Saying, string Text)? Choose(IEnumerable<Saying> sayings)
        {
            var honest = sayings.Select(s => (Saying: s, Text: Fill(s.Text, team, speaker, to, number)!)).Where(static s => s.Text != null);
            // What he tells of himself never changes.
            if (isPersonal) honest = honest.OrderBy(s => book.Dice.Bits(speaker.Number, s.Saying.Number)).Take(1);
            // The number he named is more than a number.
            return honest.Where(s => !used.Contains(s.Saying.Number)).OrderByDescending(s => number > 0 && s.Text.Contains($"{number}")).ThenBy(s => book.Dice.Bits(team.Number, HashCode(book.Now, 64 + s.Saying.Number))).Cast<(Saying, string)?>().FirstOrDefault();
        }
        var chosen = Choose(isReply ? talk.Find(asked)!.Replies : talk.For(occasion));
        // Nobody leaves a player without an answer.
        if (chosen == null && to.Length > 0 && !book.IsInvented(to))
        {
            var wasPersonal = isPersonal;
            isPersonal = false;
            chosen = (wasPersonal ? Choose(talk.For("again")) : null) ?? Choose(talk.For("more"));
        }
        if (chosen is not var (saying, text)) return;
        rooms.Post(team, new Message { User = speaker.Id, Name = speaker.Name, Text = text, Line = saying.Number });
        if (saying.Replies.Count > 0 && to.Length == 0) Reply(team, speaker, saying);
        else if (occasion == "won" && Luck(team, 4) < .35) Later(team, Another(team, speaker), "cheer", speaker.Id, number, Luck(team, 5, 1, 9) * Minute);
    }

    void Reply(Team team, Rival speaker, Saying saying)
    {
        var count = Luck(team, 6) < .35 ? 2 : 1;
        var others = Around(team).Where(r => r != speaker).Take(count).ToArray();
        for (var i = 0; i < others.Length; i++) Later(team, others[i], saying.Number.ToString(), "", 0, Luck(team, 7 + i, 1 + 5 * i, 5 + 6 * i) * Minute);
    }

    void Later(Team team, Rival? who, string occasion, string to, int number, double after)
    {
        if (who != null) Add(new Plan { Deed = Deed.Say, Who = who.Id, Occasion = occasion, To = to, Number = number }, team, after);
    }

    /// Those who are awake, whoever plays just now first.
    IEnumerable<Rival> Around(Team team) => Invented(team).OrderByDescending(r => rivals.Sittings(r, Moment).Any(s => s <= Moment && s + Rivals.Rivals.Sitting > Moment) ? 2 : Rivals.Rivals.IsUp(r, Moment) ? 1 : 0)
        .ThenBy(r => book.Dice.Bits(r.Number, HashCode(book.Now, 9)));

    Rival? Another(Team team, Rival speaker) => Around(team).FirstOrDefault(r => r != speaker);

    [GeneratedRegex(@"\{(\w+)\}")] private static partial Regex Gaps();

    /// Nothing if he couldn't say so truthfully.
    string? Fill(string text, Team team, Rival speaker, string to, int number)
    {
        var level = rivals.Level(speaker, Moment);
        var leader = team.Members.Find(static m => m.Rank == Rank.Leader)!.Id;
        string Find(string gap) => gap switch
        {
            "player" => book.NameOf(to),
            "level" => $"{level}",
            "next" => level < Rivals.Rivals.Levels ? $"{level + 1}" : "",
            "all" => level >= Rivals.Rivals.Levels ? $"{level}" : "",
            "number" => number > 0 ? $"{number}" : "",
            "past" => number is > 0 && number <= level ? $"{number}" : "",
            "ahead" => number > level && number <= Rivals.Rivals.Levels ? $"{number}" : "",
            "leader" => leader != speaker.Id && leader != to ? book.NameOf(leader) : "",
            "you" => leader == to ? book.NameOf(to) : "",
            "I" => leader == speaker.Id ? "I" : "",
            "team" => team.Name,
            "count" => $"{team.Members.Count}",
            "land" => Countries.Names.GetValueOrDefault(speaker.Country, ""),
            _ => "",
        };
        return Gaps().Matches(text).All(m => Find(m.Groups[1].Value).Length > 0) ? Gaps().Replace(text, m => Find(m.Groups[1].Value)) : null;
    }

    // ---- With players ----

    /// Somebody answers what a player has written, within a minute.
    public void Heard(Team team, Message message)
    {
        if (Invented(team).FirstOrDefault() == null) return;
        var (occasion, number) = talk.Understand(message.Text);
        var named = Invented(team).Where(r => Talk.Names(message.Text, r.Name)).ToArray();
        var people = named.Concat(Partners(team)).Concat(Around(team)).Distinct().ToArray();
        // Two players who talk with each other are left alone.
        var before = rooms.Last(team.Id, 2).FirstOrDefault(m => m.Id != message.Id);
        if (named.Length == 0 && before is { Type: Rooms.Normal } && before.User != message.User && !book.IsInvented(before.User) && before.At > book.Now - 2 * Minute && !message.Text.Contains('?')) return;
        // Who has been there knows more about it.
        if (number > 0) people = [.. people.OrderByDescending(r => named.Contains(r) ? 2 : rivals.Level(r, Moment) >= number ? 1 : 0)];
        // Who writes much at once gets an answer to the last of it.
        foreach (var old in Plans.Find(p => p.Team == team.Id && p.Deed == Deed.Say && p.To == message.User).OrderByDescending(static p => p.Due).Skip(1).ToArray()) Plans.Delete(old.Id);
        var after = Luck(team, 10, 6, 18) + message.Text.Length * .1;
        Later(team, people[0], occasion, message.User, number, after * Second);
        if (people.Length > 1 && Luck(team, 11) < .25) Later(team, people[1], occasion, message.User, number, (after + Luck(team, 12, 8, 20)) * Second);
    }

    /// Whoever he has just talked with.
    IEnumerable<Rival> Partners(Team team) => rooms.Last(team.Id, 6).Where(m => m.At > book.Now - 10 * Minute && m.Type == Rooms.Normal && team.Find(m.User) != null).Select(m => book.Rival(m.User)).OfType<Rival>();

    public void Joined(Team team, string id)
    {
        var others = Around(team).Where(r => r.Id != id).ToArray();
        if (book.Rival(id) is { } rival) Later(team, rival, "new", "", 0, Luck(team, 13, 5, 30) * Second);
        // A large team doesn't greet all at once.
        var count = others.Length == 0 ? 0 : Luck(team, 14) < .5 && others.Length > 1 ? 2 : 1;
        for (var i = 0; i < count; i++) Later(team, others[i], "welcome", id, 0, Luck(team, 15 + i, 6 + 16 * i, 18 + 20 * i) * Second);
    }

    /// His level is to be seen, so round ones are noticed.
    public void Rose(Team team, string id, int from, int to)
    {
        const int step = 50;
        if (from > 0 && to / step > from / step) Later(team, Around(team).FirstOrDefault(), "milestone", id, to / step * step, Luck(team, 17, 10, 45) * Second);
    }

    public void Promoted(Team team, string id, Rank rank)
    {
        if (rank != Rank.CoLeader) return;
        if (book.Rival(id) is { } rival) Later(team, rival, "promoted", "", 0, Luck(team, 18, 8, 40) * Second);
        else Later(team, Around(team).FirstOrDefault(), "congratulations", id, 0, Luck(team, 18, 8, 40) * Second);
    }

    // ---- At the door ----

    /// An invented leader looks up from his game within forty seconds, wherever the player is by then.
    public void Knocked(Team team, string id) => Add(new Plan { Deed = Deed.Decide, Who = id }, team, Luck(team, 19, 5, 40) * Second);

    /// Somebody else leads from now on, and may find people waiting.
    public void Led(Team team)
    {
        foreach (var id in team.Waiting) Knocked(team, id);
    }

    void Decide(Team team, string id)
    {
        var leader = team.Members.Find(static m => m.Rank == Rank.Leader)!;
        if (!team.Waiting.Contains(id) || !book.IsInvented(leader.Id)) return;
        if (TeamBook.IsFamily(team) || team.IsFull || book.TeamOf(id).Length > 0)
        {
            members.Refuse(team, id);
            return;
        }
        Open(team);
        members.Enter(team, id);
        rooms.Note(team, "accept", id, $"{book.NameOf(id)} was accepted to the team by {book.NameOf(leader.Id)}!");
        Joined(team, id);
    }

    /// A founder isn't alone for long.
    public void Founded(Team team)
    {
        Open(team);
        Add(new Plan { Deed = Deed.Come, Number = 1 }, team, Luck(team, 20, 10, 45) * Second);
    }

    void Come(Team team, int count)
    {
        const int most = 27, patience = 3;
        var leader = team.Members.Find(static m => m.Rank == Rank.Leader)!;
        var isAsking = team.IsClosed && !book.IsInvented(leader.Id);
        if (team.Members.Count >= most || isAsking && team.Waiting.Count(book.IsInvented) >= patience)
        {
            Add(new Plan { Deed = Deed.Come, Number = count }, team, 3 * Hour);
            return;
        }
        if (book.Free(team.Country, count).FirstOrDefault(r => rivals.Level(r, Moment) >= team.RequiredLevel && !team.Barred.Contains(r.Id) && !team.Refused.Contains(r.Id) && !team.Waiting.Contains(r.Id)) is { } rival)
        {
            if (isAsking)
            {
                members.Ask(team, rival.Id);
                rooms.Post(team, new Message { Type = Rooms.Joining, User = rival.Id, Name = rival.Name, Text = $"{rival.Name} wants to join the team!" });
            }
            else
            {
                members.Enter(team, rival.Id);
                rooms.Note(team, "join", rival.Id, $"{rival.Name} joined the team!");
                Joined(team, rival.Id);
            }
        }
        // The second after minutes, the twentieth after two weeks.
        var next = team.Created + 14 * Day * Math.Pow((count + 1) / 20.0, 3) * Luck(team, 21, .85, 1.15);
        Add(new Plan { Deed = Deed.Come, Number = count + 1 }, team, Math.Max(5 * Minute, next - book.Now));
    }

    // ---- On request ----

    /// Somebody in each team that has players writes this now.
    public void Prompt(string text)
    {
        foreach (var team in book.All().Where(book.HasPlayers))
            if (Around(team).FirstOrDefault() is { } speaker) rooms.Post(team, new Message { User = speaker.Id, Name = speaker.Name, Text = text });
    }

    /// The next who wants to join a founded team comes now.
    public void Hurry()
    {
        foreach (var plan in Plans.Find(static p => p.Deed == Deed.Come).ToArray())
        {
            plan.Due = book.Now;
            Plans.Update(plan);
        }
        Volatile.Write(ref nextDue, 0);
        Advance();
    }

    // ---- Lives ----

    public void Asked(Team team, Message request)
    {
        var after = 0.0;
        foreach (var (giver, i) in Around(team).Take(5).Select(static (r, i) => (r, i)))
            Add(new Plan { Deed = Deed.GiveLife, Who = giver.Id, To = request.User }, team, after += Luck(team, 22 + i, 15, 60) * Second * (1 + 4 * i));
    }

    /// Only whose game knows lives is asked for some.
    public void KnowsHearts(string player)
    {
        if (book.Find(book.TeamOf(player)) is not { HasHearts: false } team) return;
        team.HasHearts = true;
        book.Keep(team);
        Add(new Plan { Deed = Deed.AskLives }, team, Luck(team, 28, 1, 5) * Minute);
    }

    void AskLives(Team team, Plan plan)
    {
        if (Around(team).FirstOrDefault() is { } asker)
        {
            if (rooms.Open(team.Id, asker.Id, Rooms.Hearts) is { } earlier) rooms.Delete(team, earlier);
            rooms.Post(team, new Message { Type = Rooms.Hearts, User = asker.Id, Name = asker.Name, Text = $"{asker.Name} asking for lives!" });
        }
        Add(plan, team, Luck(team, 29, 5, 15) * Hour);
    }
}

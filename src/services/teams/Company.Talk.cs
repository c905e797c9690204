using Glintmoor.Services.People;
using Glintmoor.Services.Teams.Book;
using Glintmoor.Services.Teams.Chat;

namespace Glintmoor.Services.Teams;

/// <summary>When invented members talk, among themselves and with players.</summary>
public sealed partial class Company
{
    const long Pause = 8 * Minute;

    // Id of the team for which `Open` makes up the talk of the past, else empty.
    string opened = "";

    /// <summary>Called before a player joins a team: makes up what its members have talked about until now.</summary>
    public void Open(Team team)
    {
        if (Plans.Find(p => p.Team == team.Id && p.Deed == Deed.Chat).Any()) return;
        book.Keep(team);
        var since = Math.Max(rooms.LastHeard(team.Id), book.Now - Rooms.Memory);
        opened = team.Id;
        Add(new Plan { Deed = Deed.Chat }, team, since - book.Now);
        Live(book.Now, () => Plans.Find(p => p.Team == team.Id).MinBy(static p => p.Due));
        opened = "";
    }

    void Chat(Plan plan, Team team, long end)
    {
        if (book.Rival(plan.Who) is { } speaker && team.Find(speaker.Id) != null)
        {
            // The speaker lets others finish first.
            if (rooms.LastHeard(team.Id) > book.Now - Pause || Plans.Find(p => p.Team == team.Id && p.Deed == Deed.Say).Any())
            {
                Add(plan, team, Pause);
                return;
            }
            Speak(team, speaker);
        }
        // Without a player in the team nobody reads the chat, so the talk ends here.
        if (!book.HasPlayers(team) && opened != team.Id) return;
        // After a long silence, only as much is made up as the chat still shows.
        var after = Math.Max(book.Now, end - Rooms.Memory);
        var (due, who) = NextTalk(team, after);
        if (due / Day != book.Now / Day) rooms.Sweep(team.Id);
        Add(new Plan { Deed = Deed.Chat, Who = who }, team, due - book.Now);
    }

    // Returns when a member speaks next, and who. They write while they play, some ten lines a day in a large team.
    (long, string) NextTalk(Team team, long after)
    {
        var people = Invented(team).ToArray();
        var part = people.Length == 0 ? 0 : Math.Min(.4, (2 + 4.4 * people.Length / Team.Capacity) / (3 * people.Length));
        var best = (Due: after + Day / 2, Who: "");
        // After `patience` some member speaks in any case. The more there are, the sooner somebody breaks the silence.
        var patience = after + 4 * Hour + 60L * Hour / Math.Max(1, people.Length);
        var at = DateTimeOffset.FromUnixTimeMilliseconds(after);
        foreach (var person in people)
        {
            // Some write a lot, others hardly ever.
            var zeal = .2 + 2.4 * Math.Pow(book.Dice.Chance(person.Number, 35), 2);
            foreach (var start in rivals.Sittings(person, at).Concat(rivals.Sittings(person, at.AddDays(1))))
            {
                var moment = start.ToUnixTimeMilliseconds();
                var length = (.3 + book.Dice.Chance(person.Number, Salt(moment, 2))) * 50 * Minute;
                if (moment + 2 * Hour < after || moment > best.Due) continue;
                var luck = book.Dice.Chance(person.Number, Salt(moment, 1)) / part / zeal;
                var isLate = moment > patience;
                if (luck >= 3 && !isLate) continue;
                // A member who has just reached a new level has something to tell.
                var hasWon = rivals.Level(person, start + Rivals.Sitting) > rivals.Level(person, start);
                if (!hasWon && luck >= .7 && !isLate) continue;
                moment += hasWon ? Hour + (long)length / 6 : (long)length;
                if (moment > after && moment < best.Due) best = (moment, person.Id);
            }
        }
        return best;
    }

    // How far back members look for their own news: a bit longer than a sitting.
    static readonly TimeSpan Lately = TimeSpan.FromMinutes(75);

    // The speaker tells of what they have just done, or of something else.
    void Speak(Team team, Rival speaker)
    {
        var (level, before) = (rivals.Level(speaker, Moment), rivals.Level(speaker, Moment - Lately));
        var (hasWon, isThrough) = (level > before, level >= rivals.Levels);
        (string Occasion, double Weight)[] subjects =
        [
            ("relief", hasWon && DaysAt(speaker, Moment - Lately) > 1 ? 5 : 0),
            ("run", level - before > 2 ? 2 : 0),
            ("won", hasWon ? 3 : 0),
            ("stalled", !hasWon && !isThrough && DaysAt(speaker, Moment) > 1 ? 2.5 : 0),
            ("lost", !hasWon && !isThrough ? .8 : 0),
            ("all", isThrough ? 1 : 0),
            (OfTheHour(speaker), 1.5),
            (Season(Moment), .8),
            ("chat", 2.5),
        ];
        var inTurn = subjects
            .Select((s, i) => (s.Occasion, Place: s.Weight > 0 ? -Math.Log(1 - Luck(team, 40 + i)) / s.Weight : double.MaxValue))
            .Where(static s => s.Occasion.Length > 0 && s.Place < double.MaxValue)
            .OrderBy(static s => s.Place);
        foreach (var (occasion, _) in inTurn)
            if (Say(team, speaker, occasion, "", level)) return;
    }

    // An occasion that belongs to certain hours, or an empty text. The hour has to fit the player's clock, too.
    string OfTheHour(Rival speaker)
    {
        var (own, his) = (Moment.ToUniversalTime().AddHours(speaker.Zone), TimeZoneInfo.ConvertTime(Moment, TimeZoneInfo.Local));
        bool Both(Func<DateTimeOffset, bool> fits) => fits(own) && fits(his);
        if (Both(static t => t.Hour is >= 5 and < 9)) return "dawn";
        if (Both(static t => t.Hour is >= 20 and < 24)) return "dusk";
        if (Both(static t => t.DayOfWeek == DayOfWeek.Monday && t.Hour < 14)) return "monday";
        if (Both(static t => t.DayOfWeek == DayOfWeek.Friday && t.Hour >= 14)) return "friday";
        return "";
    }

    static string Season(DateTimeOffset at)
    {
        // In these hours it's weekend in every time zone.
        if (at.DayOfWeek == DayOfWeek.Saturday && at.Hour >= 14 || at.DayOfWeek == DayOfWeek.Sunday && at.Hour < 10) return "weekend";
        var (early, late) = ((at.AddDays(-3).Month - 1) / 3, (at.AddDays(3).Month - 1) / 3);
        return early != late ? "chat" : early switch { 0 => "frost", 1 => "blossom", 2 => "harvest", _ => "lantern" };
    }

    // ---- With players ----

    /// <summary>Called when a player has written something. An invented member answers within a minute.</summary>
    public void Heard(Team team, Message message)
    {
        if (Invented(team).FirstOrDefault() == null) return;
        var (occasion, number) = Talk.Understand(message.Text, rivals.Levels);
        var named = Invented(team).Where(r => Teams.Talk.Names(message.Text, r.Name)).ToArray();
        var people = named.Concat(Partners(team)).Concat(Around(team)).Distinct().ToArray();
        // Two players who talk with each other are left alone.
        var before = rooms.Last(team.Id, 2).FirstOrDefault(m => m.Id != message.Id);
        var isWithAnother = before is { Type: Rooms.Normal }
            && before.User != message.User
            && !book.IsInvented(before.User)
            && before.At > book.Now - 2 * Minute;
        if (isWithAnother && named.Length == 0 && !message.Text.Contains('?')) return;
        // If the message asks about a level, teammates who have reached it answer first, after those it names.
        if (number > 0) people = [.. people.OrderByDescending(r => named.Contains(r) ? 2 : rivals.Level(r, Moment) >= number ? 1 : 0)];
        if (occasion == "greeting" && named.Length == 0) people = Greeting(team, message.User, people);
        // A player who writes several messages at once only gets answers to the last ones.
        var answers = Plans.Find(p => p.Team == team.Id && p.Deed == Deed.Say && p.To == message.User);
        foreach (var old in answers.OrderByDescending(static p => p.Due).Skip(1).ToArray()) Plans.Delete(old.Id);
        // Reading and typing take their time, and not everybody looks at once.
        var after = Math.Min(56, Luck(team, 10, 14, 44) + message.Text.Length * .15);
        Later(team, people[0], occasion, message.User, number, after * Second);
        if (people.Length > 1 && Luck(team, 11) < .25)
            Later(team, people[1], occasion, message.User, number, (after + Luck(team, 12, 8, 20)) * Second);
    }

    // Orders those who may answer a greeting, so that nobody says hello twice: welcomes still to
    // come are dropped, and members who have already welcomed the player come last.
    Rival[] Greeting(Team team, string player, Rival[] people)
    {
        Plans.DeleteMany(p => p.Team == team.Id && p.Deed == Deed.Say && p.Occasion == "welcome" && p.To == player);
        var done = rooms.Last(team.Id, 10)
            .Where(m => m.At > book.Now - 10 * Minute && Talk.Find(m.Line)?.Occasion == "welcome")
            .Select(static m => m.User)
            .ToHashSet();
        return [.. people.OrderBy(r => done.Contains(r.Id))];
    }

    // Members who have taken part in the talk of the last ten minutes.
    IEnumerable<Rival> Partners(Team team) => rooms.Last(team.Id, 6)
        .Where(m => m.At > book.Now - 10 * Minute && m.Type == Rooms.Normal && team.Find(m.User) != null)
        .Select(m => book.Rival(m.User))
        .OfType<Rival>();

    public void Joined(Team team, string id)
    {
        var others = Around(team).Where(r => r.Id != id).ToArray();
        if (book.Rival(id) is { } rival)
        {
            var (greeting, to) = others.Length == 0 ? ("first", team.Members[0].Id) : ("new", "");
            Later(team, rival, greeting, to, 0, Luck(team, 13, 5, 30) * Second);
        }
        // At most two members welcome a newcomer.
        var count = others.Length == 0 ? 0 : Luck(team, 14) < .5 && others.Length > 1 ? 2 : 1;
        for (var i = 0; i < count; i++) Later(team, others[i], "welcome", id, 0, Luck(team, 15 + i, 6 + 16 * i, 18 + 20 * i) * Second);
    }

    /// <summary>Called when a player's level has risen. Teammates can see it, so one of them notices every fiftieth.</summary>
    public void Rose(Team team, string id, int from, int to)
    {
        const int step = 50;
        if (from > 0 && to / step > from / step)
            Later(team, Around(team).FirstOrDefault(), "milestone", id, to / step * step, Luck(team, 17, 10, 45) * Second);
    }

    public void Promoted(Team team, string id, Rank rank)
    {
        if (rank != Rank.CoLeader) return;
        if (book.Rival(id) is { } rival) Later(team, rival, "promoted", "", 0, Luck(team, 18, 8, 40) * Second);
        else Later(team, Around(team).FirstOrDefault(), "congratulations", id, 0, Luck(team, 18, 8, 40) * Second);
    }
}

using System.Text.RegularExpressions;
using Glintmoor.Services.People;
using Glintmoor.Services.Teams.Book;
using Glintmoor.Services.Teams.Chat;

namespace Glintmoor.Services.Teams;

/// <summary>How invented members choose their words.</summary>
public sealed partial class Company
{
    // How many messages pass before the same line may come again.
    const int Fresh = 110;

    readonly Lazy<Talk> words = new(static () => new Talk(TeamBook.Text("talk.txt"), TeamBook.Text("answers.txt")));
    Talk Talk => words.Value;

    void Say(Plan plan, Team team)
    {
        var who = book.Rival(plan.Who);
        if (who == null || team.Find(who.Id) == null || plan.To.Length > 0 && team.Find(plan.To) == null) return;
        Say(team, who, plan.Occasion, plan.To, plan.Number);
    }

    // Writes a line that fits the occasion, is true for the speaker, and wasn't
    // said in this team for a while. Returns false if there's none.
    bool Say(Team team, Rival speaker, string occasion, string to, int number)
    {
        var asked = int.TryParse(occasion, out var line) ? Talk.Find(line) : null;
        var isPlayer = to.Length > 0 && !book.IsInvented(to);
        (Saying Saying, string Text)? Choose(string about, int fresh)
        {
            var recent = rooms.Last(team.Id, fresh).Where(m => Talk.Find(m.Line) != null).ToArray();
            var used = recent.Select(m => Saying.Core(Vary(Talk.Find(m.Line)!, m.User, m.At))).ToHashSet();
            var numbers = recent.Select(static m => m.Line).ToHashSet();
            var isOld = rivals.Level(speaker, Moment) >= 120;
            bool IsDue(Saying s) =>
                to.Length > 0 || asked != null || !s.IsMemorable || book.Dice.Bits(team.Number, 1000 + s.Number) % 5 == 0;
            var honest = (asked?.Replies ?? Talk.For(about))
                .Where(s => !(s.IsNaive && isOld) && IsDue(s))
                .Select(s => (Saying: s, Text: Vary(s, speaker.Id, book.Now)))
                .Where(s => Fill(s.Text, team, speaker, to, number) != null);
            // What members tell of themselves doesn't change, and isn't what another has just said.
            if (Talk.IsPersonal(about))
                honest = honest.Where(s => !recent.Any(m => m.Line == s.Saying.Number && m.User != speaker.Id))
                    .OrderBy(s => book.Dice.Bits(speaker.Number, s.Saying.Number))
                    .Take(1);
            var (saying, text) = honest
                .Where(s => !numbers.Contains(s.Saying.Number) && !used.Contains(Saying.Core(s.Text)))
                .OrderByDescending(s => isPlayer && number > 0 && Named().IsMatch(s.Text))
                .ThenBy(s => book.Dice.Bits(team.Number, Salt(book.Now, 64 + s.Saying.Number)))
                .FirstOrDefault();
            if (saying == null) return null;
            var mood = asked == null ? Talk.Mood(about) : [];
            var written = new Voice(book.Dice, speaker.Number).Write(text, mood, Salt(book.Now, 30));
            return (saying, Fill(written, team, speaker, to, number)!);
        }
        // Help in a crisis may be repeated at once. And a player always gets an answer, if need be one that was given not long ago.
        var chosen = Choose(occasion, occasion == "crisis" ? 0 : Fresh);
        if (chosen == null && isPlayer)
            chosen = (Talk.IsPersonal(occasion) ? Choose("again", Fresh) : Choose(occasion, 10)) ?? Choose("more", 10);
        if (chosen is not var (saying, text)) return false;
        rooms.Post(team, new Message { User = speaker.Id, Name = speaker.Name, Text = text, Line = saying.Number });
        if (saying.Replies.Count > 0 && to.Length == 0) Reply(team, speaker, saying, saying.Text.Contains("{next}") ? number + 1 : number);
        else if (occasion is "won" or "relief" or "run" && Luck(team, 4) < .35)
            Later(team, Another(team, speaker), "cheer", speaker.Id, number, Luck(team, 5, 1, 9) * Minute);
        return true;
    }

    [GeneratedRegex(@"\{(past|ahead)\}")] private static partial Regex Named();

    string Vary(Saying saying, string speaker, long at) => saying.Vary(book.Dice.Bits(book.Rival(speaker)?.Number ?? 0, Salt(at, 36)));

    void Reply(Team team, Rival speaker, Saying saying, int number)
    {
        // Not every line gets an answer, and some members read it late.
        var count = Luck(team, 6) is var luck && luck < .3 ? 2 : luck < .85 || saying.Text.Contains('?') ? 1 : 0;
        var others = Around(team).Where(r => r != speaker && Rivals.IsUp(r, Moment)).Take(count).ToArray();
        var after = 0.0;
        for (var i = 0; i < others.Length; i++)
        {
            after += AnswerAfter(Luck(team, 7 + i)) * Minute;
            Later(team, others[i], saying.Number.ToString(), "", number, after);
        }
    }

    // Minutes until an answer. Many members still have the chat open, the others come by later.
    static double AnswerAfter(double luck) => luck < .45 ? .25 + 2 * luck : 1.2 + 20 * Math.Pow(luck - .45, 2);

    void Later(Team team, Rival? who, string occasion, string to, int number, double after)
    {
        if (who != null) Add(new Plan { Deed = Deed.Say, Who = who.Id, Occasion = occasion, To = to, Number = number }, team, after);
    }

    // The invented members: first those who play just now, then those who are awake. Members who have said good night count as asleep.
    IEnumerable<Rival> Around(Team team)
    {
        var asleep = rooms.Last(team.Id, 30)
            .Where(m => m.At > book.Now - 7 * Hour && Talk.Find(m.Line)?.Occasion == "dusk")
            .Select(static m => m.User)
            .ToHashSet();
        int Nearness(Rival rival) =>
            asleep.Contains(rival.Id) ? 0
            : rivals.Sittings(rival, Moment).Any(s => s <= Moment && s + Rivals.Sitting > Moment) ? 2
            : Rivals.IsUp(rival, Moment) ? 1
            : 0;
        return Invented(team).OrderByDescending(Nearness).ThenBy(r => book.Dice.Bits(r.Number, Salt(book.Now, 9)));
    }

    Rival? Another(Team team, Rival speaker) => Around(team).FirstOrDefault(r => r != speaker);

    // How many days the rival has been at the same level, 20 at most.
    int DaysAt(Rival rival, DateTimeOffset at)
    {
        const int most = 20;
        var (days, level) = (0, rivals.Level(rival, at));
        while (days < most && rivals.Level(rival, at.AddDays(-days - 1)) == level) days++;
        return days;
    }

    // The invented member with the highest level, or null if the player is further than all of them.
    Rival? BestOf(Team team, string player)
    {
        var best = Invented(team).MaxBy(r => rivals.Level(r, Moment));
        return best != null && rivals.Level(best, Moment) >= book.LevelOf(player, book.Now) ? best : null;
    }

    // Fills the gaps in a line. Null if the speaker couldn't say it truthfully.
    string? Fill(string text, Team team, Rival speaker, string to, int number)
    {
        var level = rivals.Level(speaker, Moment);
        var leader = team.Members.Find(static m => m.Rank == Rank.Leader)!.Id;
        var clock = speaker.Country is "US" or "CA" or "GB" or "MX" ? "h:mm tt" : "H:mm";
        string Find(string gap) => gap switch
        {
            "player" => book.NameOf(to),
            "level" => $"{level}",
            "next" => level < rivals.Levels ? $"{level + 1}" : "",
            "all" => level >= rivals.Levels ? $"{level}" : "",
            "days" => DaysAt(speaker, Moment) is > 1 and var days ? $"{days}" : "",
            "took" => DaysAt(speaker, Moment - Lately) is > 1 and var days ? $"{days}" : "",
            "run" => level - rivals.Level(speaker, Moment - Lately) is > 2 and var run ? $"{run}" : "",
            "name" => speaker.Name,
            "time" => Moment.AddHours(speaker.Zone).ToString(clock, System.Globalization.CultureInfo.InvariantCulture).ToLowerInvariant(),
            "number" => number > 0 ? $"{number}" : "",
            "past" => number is > 0 && number <= level ? $"{number}" : "",
            "ahead" => number > level && number <= rivals.Levels ? $"{number}" : "",
            "faster" => book.LevelOf(to, book.Now) > level ? book.NameOf(to) : "",
            "leader" => leader != speaker.Id && leader != to ? book.NameOf(leader) : "",
            "you" => leader == to ? book.NameOf(to) : "",
            "me" => leader == speaker.Id ? "I" : "",
            "best" => BestOf(team, to) is { } best && best != speaker ? best.Name : "",
            "team" => team.Name,
            "count" => $"{team.Members.Count}",
            "land" => speaker.Country.Length == 0 ? "around here" : Countries.Names.GetValueOrDefault(speaker.Country, ""),
            _ => "",
        };
        return Saying.Gap().Matches(text).All(m => Find(m.Value[1..^1]).Length > 0)
            ? Saying.Gap().Replace(text, m => Find(m.Value[1..^1]))
            : null;
    }
}

using System.Text.RegularExpressions;
using Glintmoor.Services.Chat;
using Glintmoor.Services.Rivals;

namespace Glintmoor.Services.Teams;

/// How they find their words.
public sealed partial class Company
{
    /// So many lines go by before one comes again.
    const int Fresh = 110;

    readonly Lazy<Talk> words = new(static () => new Talk(TeamBook.Text("talk.txt"), TeamBook.Text("answers.txt")));
    Talk Talk => words.Value;

    void Say(Plan plan, Team team)
    {
        var who = book.Rival(plan.Who);
        if (who == null || team.Find(who.Id) == null || plan.To.Length > 0 && team.Find(plan.To) == null) return;
        Say(team, who, plan.Occasion, plan.To, plan.Number);
    }

    /// What fits the occasion, is true for him, and wasn't said here for a while.
    void Say(Team team, Rival speaker, string occasion, string to, int number)
    {
        // Some things can't be said too often.
        var used = occasion == "crisis" ? [] : rooms.Recent(team.Id, Fresh);
        var isReply = int.TryParse(occasion, out var asked);
        var isPersonal = Talk.IsPersonal(occasion);
        (Saying Saying, string Text)? Choose(IEnumerable<Saying> sayings)
        {
            var honest = sayings.Select(s => (Saying: s, Text: Fill(s.Text, team, speaker, to, number)!)).Where(static s => s.Text != null);
            // What he tells of himself never changes.
            if (isPersonal) honest = honest.OrderBy(s => book.Dice.Bits(speaker.Number, s.Saying.Number)).Take(1);
            // The number he named is more than a number.
            return honest.Where(s => !used.Contains(s.Saying.Number)).OrderByDescending(s => number > 0 && s.Text.Contains($"{number}")).ThenBy(s => book.Dice.Bits(team.Number, Salt(book.Now, 64 + s.Saying.Number))).Cast<(Saying, string)?>().FirstOrDefault();
        }
        var chosen = Choose(isReply ? Talk.Find(asked)!.Replies : Talk.For(occasion));
        // Nobody leaves a player without an answer.
        if (chosen == null && to.Length > 0 && !book.IsInvented(to))
        {
            var wasPersonal = isPersonal;
            isPersonal = false;
            chosen = (wasPersonal ? Choose(Talk.For("again")) : null) ?? Choose(Talk.For("more"));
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
        .ThenBy(r => book.Dice.Bits(r.Number, Salt(book.Now, 9)));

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
            "faster" => book.LevelOf(to, book.Now) > level ? book.NameOf(to) : "",
            "leader" => leader != speaker.Id && leader != to ? book.NameOf(leader) : "",
            "you" => leader == to ? book.NameOf(to) : "",
            "I" => leader == speaker.Id ? "I" : "",
            "best" => Invented(team).MaxBy(r => rivals.Level(r, Moment)) is { } best && best != speaker && rivals.Level(best, Moment) >= book.LevelOf(to, book.Now) ? best.Name : "",
            "team" => team.Name,
            "count" => $"{team.Members.Count}",
            "land" => Countries.Names.GetValueOrDefault(speaker.Country, ""),
            _ => "",
        };
        return Gaps().Matches(text).All(m => Find(m.Groups[1].Value).Length > 0) ? Gaps().Replace(text, m => Find(m.Groups[1].Value)) : null;
    }
}

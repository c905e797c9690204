/*
 * Plays a scripted chat against the services and prints the log that a player would read at the
 * end. The services read their clock from `time`, so assigning that variable moves them through
 * the story: joining a week before the end, talking during the last two days, reading at the end.
 * The steps depend on this order, since the player must be a member before entering and the log is
 * requested last. Bad arguments end with 2, a missing or refusing team with 1.
 */
using System.Globalization;
using Glintmoor.Services;
using Glintmoor.Services.Tests;

// Prints what a player reads in a team's chat:
//     ./talk [--team="Moss and Marbles"] [--date=2027-03-05T19:00] [--lines=50] ["What the player writes" ...]
// The player has been there for a week, and writes these lines one after another during the last two days.
if (Array.Find(args, static a => a.StartsWith("--") && a.Split('=', 2) is not ["--team" or "--date" or "--lines", not ""]) is { } unknown)
{
    // An option with an empty value, such as `--team=`, ends up here too, because the pattern asks
    // for a name and a non-empty rest.
    Console.Error.WriteLine($"Nobody knows '{unknown}'. Write --team=NAME, --date=2027-03-05T19:00 or --lines=50, without a space.");
    return 2;
}
// Skips two dashes, the name and the equals sign: `--team=` has 4 + 3 characters. The first of
// several equal options counts, and a missing one gives null.
string? Value(string name) => args.FirstOrDefault(a => a.StartsWith($"--{name}="))?[(name.Length + 3)..];
string[] said = [.. args.Where(static a => !a.StartsWith("--"))];
if (said.Length == 0) said = ["Hi everyone!", "What level are you on?", "I'm stuck on 48, any tips?", "Finally did it!", "Good night"];
if (!DateTime.TryParse(Value("date") ?? "2027-03-05T21:30", CultureInfo.InvariantCulture, out var end) || end.Year is < 1900 or > 9000
        || !int.TryParse(Value("lines") ?? "50", CultureInfo.InvariantCulture, out var lines))
{
    Console.Error.WriteLine("Write a date like --date=2027-03-05T19:00, and a number of lines like --lines=50.");
    return 2;
}
var time = new DateTimeOffset(end).AddDays(-7);

using var services = new GlintmoorServices(new ServicesOptions { Now = () => time });
using var player = new Player(services);
var found = player.Ask("/teams/list", new { country = "", search = Value("team") ?? "Moss and Marbles" })["teams"]!.AsArray();
if (found.Count == 0)
{
    Console.Error.WriteLine("There is no such team.");
    return 1;
}
var team = (string)found[0]!["_id"]!;
player.Try("/teams/members/create", new { teamId = team, name = "Robin", score1 = 200, score2 = 0 });
// In a closed team a member has to accept the player first.
time = time.AddMinutes(1);
// An empty member list counts as a refusal too.
if (player.Read(team)["members"]!.AsArray().All(m => (string?)m != player.Id))
{
    Console.Error.WriteLine("They don't let him in.");
    return 1;
}
player.Enter(team);
player.Say(team, "Robin joined the team!", "s", "join");
foreach (var (text, moment) in said.Zip(said.Select((_, i) => MomentOf(i)).Order()))
{
    // The moments are sorted apart from the texts, because moving lines out of the night can
    // change their order.
    time = moment;
    using var line = player.Again();
    line.Enter(team);
    line.Say(team, text);
}
time = new DateTimeOffset(end);
using var last = player.Again();
last.Enter(team);
last.Tell("chatlog", new { teamId = team });
// Takes the newest `chatlog` answer, or an empty log if none came.
var log = last.Listen().LastOrDefault(static n => (string?)n[0] == "chatlog")?[1]!.AsArray() ?? [];
foreach (var message in log.TakeLast(lines))
{
    var at = DateTimeOffset.Parse((string)message!["createdAt"]!, CultureInfo.InvariantCulture).ToLocalTime();
    var who = (string?)message["type"] == "n" ? $"{message["userName"]}: " : "* ";
    Console.WriteLine(FormattableString.Invariant($"{at:ddd HH:mm}  {who}{message["context"]}"));
}
return 0;

DateTimeOffset MomentOf(int line)
{
    // Five lines fall 1.6, 1.2, 0.8, 0.4 and 0 days before the end. With an end at 21:30, the
    // third lands at 02:15:46 and is moved to 10:15:46.
    var daysBefore = 2 * (said.Length - 1 - line) / (double)said.Length;
    var moment = new DateTimeOffset(end).AddDays(-daysBefore).AddMinutes(-3).AddSeconds(line * 23 % 60);
    // The player sleeps at night.
    return moment.Hour switch
    {
        < 8 => moment.AddHours(8),
        > 21 => moment.AddHours(-3),
        _ => moment,
    };
}

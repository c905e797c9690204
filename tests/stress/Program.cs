using System.Globalization;
using Glintmoor.Stress;

// kills COUNT      plays, kills the game at any moment and checks what is left
// choices COUNT    kills the game while the save of the player's account replaces a lost one
// claims COUNT     kills the game while it claims prizes, and loses answers of the services in as many other games
// texts COUNT      kills the program while it writes a level's text
// damage COUNT     damages saves and starts from them
// lives COUNT      lets this many players spend an hour in the game; "lives 1 17" is player 17 alone
// play FOLDER SEED is what gets killed
// A mistyped count explains the commands, and doesn't stand for 100.
if (args is [not ("play" or "choose" or "claim" or "write"), ..] && !args.Skip(1).All(static a => uint.TryParse(a, out _))) args = [];
var count = args.Length > 1 && int.TryParse(args[1], CultureInfo.InvariantCulture, out var number) ? number : 100;
var first = args.Length > 2 && int.TryParse(args[2], CultureInfo.InvariantCulture, out var from) ? from : 0;
switch (args.FirstOrDefault())
{
    case "play": return Victim.Play(args[1], int.Parse(args[2], CultureInfo.InvariantCulture));
    case "kills": return Report(Kills.Run(count, Environment.ProcessorCount / 2));
    case "choose": return Victim.Choose(args[1]);
    case "choices": return Report(Choices.Run(count, Environment.ProcessorCount / 2));
    case "claim": return Victim.Claim(args[1]);
    case "claims": return Report(Claims.Run(count, Environment.ProcessorCount / 2));
    case "write": return Texts.Write(args[1]);
    case "texts": return Report(Texts.Run(count));
    case "damage": return Report(Damage.Run(count));
    case "lives": return Report(Lives.Run(first, count, Environment.ProcessorCount / 2));
    default:
        Console.WriteLine("./stress kills COUNT | choices COUNT | claims COUNT | texts COUNT | damage COUNT | lives COUNT");
        return 1;
}

static int Report(Outcome outcome)
{
    Console.WriteLine(outcome.Summary);
    foreach (var problem in outcome.Problems.Take(20)) Console.WriteLine(problem);
    return outcome.Problems.Count == 0 ? 0 : 1;
}

namespace Glintmoor.Stress
{
    public sealed record Outcome(string Summary, IReadOnlyList<string> Problems);
}

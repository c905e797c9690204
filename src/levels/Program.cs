using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Levels;

const string usage = """
    levels build                 compiles all levels under assets/levels
    levels play 1-20 [--plays N] lets the automatic player try them, N times each
    levels stars 1-20            measures the scores for the stars and writes them into the texts
    levels sheet [FOLDER]        draws all boards in one picture, "levels.png"
    levels soak [N]              tries the rules on N random boards and tells what went wrong
    levels hurry [N]             an impatient player tries the whole game N times and tells what went wrong
    """;

using var world = new World();
return world.Run(() => args switch
{
    ["build"] => Build(),
    ["play", var range, .. var rest] => Play(range, Plays(rest, 50)),
    ["stars", var range, .. var rest] => SetStars(range, Plays(rest, 200)),
    ["soak", .. var rest] => Tell("boards", Trial.Soak, rest),
    ["hurry", .. var rest] => Tell("games", ImpatientPlayer.Play, rest),
    _ => Explain(),
});

static int Explain()
{
    Console.Error.WriteLine(usage);
    return 2;
}

static int Build()
{
    var library = LevelLibrary.Read(Assets.Folder("levels"));
    foreach (var error in library.Errors) Console.Error.WriteLine(error);
    if (library.Errors.Count > 0) return 1;
    var target = Assets.Folder("built");
    library.Write(target);
    File.WriteAllText(Path.Combine(target, "leveldata.stamp"), "");
    Console.WriteLine($"{library.Themes.Sum(t => t.Levels.Length)} levels");
    return 0;
}

static int Plays(string[] rest, int usual) => rest is ["--plays", var count] ? int.Parse(count) : usual;

static IEnumerable<(int Number, LevelText Level, Outcome[] Outcomes)> Try(string range, int plays)
{
    var ends = range.Split('-').Select(int.Parse).ToArray();
    var levels = LevelLibrary.Read(Assets.Folder("levels")).Themes.SelectMany(t => t.Levels).ToArray();
    for (var number = ends[0]; number <= Math.Min(ends[^1], levels.Length); number++)
    {
        var level = levels[number - 1];
        yield return (number, level, Trial.Play(DataBuilder.Encode(level.Board), number, plays));
    }
}

static int Play(string range, int plays)
{
    Console.WriteLine(Trial.Heading);
    foreach (var (number, _, outcomes) in Try(range, plays)) Console.WriteLine(Trial.Describe(number, outcomes));
    return 0;
}

static int SetStars(string range, int plays)
{
    foreach (var (number, level, outcomes) in Try(range, plays))
    {
        if (Trial.Stars(outcomes) is not { } stars)
        {
            Console.WriteLine($"{number,4} was never won");
            continue;
        }
        level.WriteStars(stars);
        Console.WriteLine($"{number,4} {string.Join(' ', stars)}");
    }
    return 0;
}

static int Tell(string what, Func<int, string[]> attempt, string[] rest)
{
    var count = rest is [var given] ? int.Parse(given) : 10_000;
    var troubles = attempt(count);
    foreach (var trouble in troubles) Console.WriteLine(trouble);
    Console.WriteLine($"{count} {what}, {troubles.Length} in trouble");
    return troubles.Length == 0 ? 0 : 1;
}

using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Levels;

const string usage = """
    levels build                 compiles all levels under assets/levels
    levels play 1-20 [--plays N] lets the automatic player try them, N times each
    levels soak [N]              tries the rules on N random boards and tells what went wrong
    """;

using var world = new World();
return world.Run(() => args switch
{
    ["build"] => Build(),
    ["play", var range, .. var rest] => Play(range, rest is ["--plays", var count] ? int.Parse(count) : 50),
    ["soak", .. var rest] => Soak(rest is [var count] ? int.Parse(count) : 10_000),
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

static int Play(string range, int plays)
{
    var ends = range.Split('-').Select(int.Parse).ToArray();
    var levels = LevelLibrary.Read(Assets.Folder("levels")).Themes.SelectMany(t => t.Levels).ToArray();
    Console.WriteLine("level    won   left  shuffles   score of 10 %, 50 %, 85 %");
    for (var number = ends[0]; number <= Math.Min(ends[^1], levels.Length); number++)
        Console.WriteLine(Trial.Describe(number, Trial.Play(DataBuilder.Encode(levels[number - 1].Board), number, plays)));
    return 0;
}

static int Soak(int boards)
{
    var troubles = Trial.Soak(boards);
    foreach (var trouble in troubles) Console.WriteLine(trouble);
    Console.WriteLine($"{boards} boards, {troubles.Length} in trouble");
    return troubles.Length == 0 ? 0 : 1;
}

/*
 * Picks a command by the first word of the command line and runs it inside `World.Run`, whose
 * result becomes the exit code. The commands here end with 0 when all went well, 1 when levels or
 * games had trouble, and 2 when the input couldn't be used. Wrong input is thrown as a
 * `LevelException` from wherever it is noticed and caught in one place, where only its message is
 * printed.
 */
using Glintmoor.Engine;
using Glintmoor.Levels;
using Glintmoor.Levels.Making;

const string usage = """
    levels build                  compiles all levels under assets/levels
    levels play WHICH [--plays N] lets the automatic player try them, N times each, and tells why it loses
                                  (--newcomer: one who overlooks most moves)
    levels check WHICH            tells which rules they break (--plays 0 only reads)
    levels fit WHICH [--wins N]   finds moves, stars and difficulty for the wished share of wins, and writes them into the texts
    levels make 101-200           drafts levels from src/levels/drawings; what somebody has written stays, unless --over is there
    levels refill 101-200         keeps names and outlines, and finds something new for them
    levels stars WHICH            measures the stars alone
    levels run NAME WHICH         has the whole game play them by itself and leaves a table
                                  (PlayCount=3: each so often; MoveMultiplier=1: with so many times their moves)
    levels table                  writes what each level asks for, and what lies on its board
    levels sheet [FOLDER]         draws all boards, a picture for each hundred
    levels soak [N]               tries the rules on N random boards and tells what went wrong
    levels hurry [N]              an impatient player tries the whole game N times and tells what went wrong

    WHICH is 21, 1-20, 1,5-9,700- (from there to the last), summerchallenge/1-15, or level files;
    for 'run' a list of the road's numbers. --seed N tries other games than the usual ones.
    """;

using var world = new World();
return world.Run(() =>
{
    // The commands enumerate their levels inside this block, so errors from lazy reading are
    // caught as well. Other kinds of exceptions pass through with their stack trace, as they point
    // to a mistake in the program.
    try
    {
        // The names given to `Arguments` are the only options a command accepts: "stars 21 --wins
        // 50" is refused. Surplus words after "build" or "table" match no pattern and bring up the
        // usage.
        return args switch
        {
            ["build"] => Build(),
            ["play", .. var rest] => Measuring.Play(new(rest, "--plays", "--seed", "--newcomer!")),
            ["check", .. var rest] => Measuring.Check(new(rest, "--plays", "--seed")),
            ["fit", .. var rest] => Measuring.Fit(new Arguments(rest, "--plays", "--wins")),
            ["stars", .. var rest] => Measuring.Stars(new(rest, "--plays")),
            ["make", .. var rest] =>
                Make(new(rest, "--cores", "--seed", "--over!"), static (maker, numbers, said) => maker.Make(numbers, said.Has("--over"))),
            ["refill", .. var rest] => Make(new(rest, "--cores", "--seed"), static (maker, numbers, _) => maker.Refill(numbers)),
            ["run", var group, var which, .. var more] => Unattended.Run(group, which, more),
            ["table"] => Unattended.Table(),
            ["soak", .. var rest] => Tell("boards", Trial.Soak, rest),
            ["hurry", .. var rest] => Tell("games", ImpatientPlayer.Play, rest),
            _ => Explain(usage),
        };
    }
    catch (Exception e) when (e is LevelException or IOException or UnauthorizedAccessException) { return Explain(e.Message); }
});

// Returns the exit code so that it can stand as a result in the switch.
static int Explain(string text)
{
    Console.Error.WriteLine(text);
    return 2;
}

static int Build()
{
    var library = LevelLibrary.Read(Assets.Folder("levels"));
    // All errors are shown at once, and a single one stops the build before anything is written.
    foreach (var error in library.Errors) Console.Error.WriteLine(error);
    if (library.Errors.Count > 0) return 1;
    var target = Assets.Folder("built");
    library.Write(target);
    // The stamp comes last: if writing the levels throws, it isn't renewed.
    File.WriteAllText(Path.Combine(target, "leveldata.stamp"), "");
    Console.WriteLine($"{library.Themes.Sum(t => t.Levels.Length)} levels");
    return 0;
}

static int Make(Arguments said, Action<Maker, int[], Arguments> make)
{
    if (said.Words.Length == 0) throw new LevelException("Which levels? '140-160', or some numbers.");
    var failed = 0;
    // A `Maker` works on one theme, so words of the same theme are joined: "101-110 150" is one
    // call with eleven numbers. Grouping reads all words first, so a bad one throws before the
    // first maker starts.
    foreach (var theme in said.Words.Select(Arguments.Levels).GroupBy(w => w.Theme))
    {
        var maker = new Maker(
            Path.Combine(AppContext.BaseDirectory, "drawings"),
            theme.Key,
            said.Number("--cores", System.Environment.ProcessorCount),
            said.Number("--seed", 1));
        make(maker, [.. theme.SelectMany(w => w.Numbers)], said);
        failed += maker.Failed;
    }
    return failed == 0 ? 0 : 1;
}

static int Tell(string what, Func<int, string[]> attempt, string[] rest)
{
    if (rest.Length > 1) throw new LevelException($"How many {what}? A number is enough.");
    // Only the start of a range counts: "500-900" makes 500 attempts.
    var count = rest is [var given] ? Arguments.Range(given).First : 10_000;
    var troubles = attempt(count);
    foreach (var trouble in troubles) Console.WriteLine(trouble);
    Console.WriteLine($"{count} {what}, {troubles.Length} in trouble");
    return troubles.Length == 0 ? 0 : 1;
}

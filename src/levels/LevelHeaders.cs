/*
 * Turns a level's header line, already split into words, into fields of a Level.GameData. Take
 * chooses by the first word and hands the others to a helper, which reads its numbers through
 * Legend and writes straight into the level. Lines for one level build on the same object: goals
 * add up from line to line, while a repeated "colors" or "flask" replaces what was there. Whatever
 * can't be read ends in a LevelException whose message is meant for the writer of the level.
 */
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Levels;

/// <summary>The header lines: moves, stars, colours, goals, and what appears during play.</summary>
static class LevelHeaders
{
    /// <summary>
    /// The weight that TakeColors gives to a colour written without one. Colours that all leave it
    /// out are therefore equally likely.
    /// </summary>
    public const int EvenWeight = 20;

    /// <summary>
    /// Expects at least one word, the header's name in its exact case; an empty array fails at the
    /// first line.
    /// </summary>
    public static void Take(Level.GameData level, string[] words)
    {
        var rest = words[1..];
        switch (words[0])
        {
            case "author": level.author = string.Join(' ', rest); break;
            case "moves": level.allowedMoves = Number(rest, 0); break;
            case "difficulty": level.difficulty = Difficulty(Number(rest, 0)); break;
            case "stars": level.scoreToReach = [.. rest.Select(Legend.Number)]; break;
            case "hard": level.isHardLevel = true; break;
            // Sets both flags, so that code which looks only at isHardLevel, such as
            // LevelLibrary.WriteTables, counts these levels as hard, too.
            case "superhard": level.isHardLevel = level.isSuperHardLevel = true; break;
            case "colors": TakeColors(level, rest); break;
            case "goal": TakeGoal(level, rest); break;
            case "spawn": TakeSpawn(level, rest); break;
            case "columns": level.defaultSpawnColumn = Columns(rest); break;
            case "blockercolumns": level.blockerSpawnColumn = Columns(rest); break;
            case "keycolumns": level.treasureSpawnColumn = Columns(rest); break;
            case "fuse": level.defaultFallBackTime = Number(rest, 0); break;
            // A flat list of kind, weight, kind, weight, which LevelKinds.In walks in steps of
            // two. Only the kind of a piece is kept, not its colour.
            case "mix": level.specificBlockGenerate = [.. Pairs(rest, static name => Made(name).Kind)]; break;
            case "flask": TakeFlask(level, rest); break;
            case "tree":
                // A missing name goes on as an empty one, so that it is looked up like other names
                // instead of failing on the index.
                var grown = Made(rest.ElementAtOrDefault(0) ?? "");
                level.blockSpreaderGeneratePiece = grown.Kind;
                // Shifts the colours 1 to 6 to 0 to 5, and uses 6 for both 0 and 7: 3 becomes 2, 0
                // becomes 6.
                level.blockSpreaderGenerateColor = grown.Color is 0 or 7 ? 6 : grown.Color - 1;
                break;
            case "rule": LevelRest.Take(level, rest); break;
            // Has to stand before the default case, or a grid's name with more words behind it
            // would be reported as unknown.
            case var grid when LevelText.grids.Contains(grid): throw new LevelException($"'{grid}' stands alone in its line.");
            default: throw new LevelException($"'{words[0]}' is no header and no grid.");
        }
    }

    static void TakeColors(Level.GameData level, string[] words)
    {
        // Starts from zeros, so colours that the line doesn't name get no weight. Two colours
        // without weights give 20 and 20, and 0 for the other four.
        level.normalProbability = new int[6];
        foreach (var word in words)
        {
            var (color, weight) = Legend.Amount(word, EvenWeight);
            // A colour that is named twice keeps its last weight, unlike in a goal, where that is
            // an error.
            level.normalProbability[color] = weight;
        }
    }

    static void TakeGoal(Level.GameData level, string[] words)
    {
        // From here on, words[0] is the goal's name and words[1] its number.
        var name = words.ElementAtOrDefault(0) ?? "";
        switch (name)
        {
            case "jewels":
                level.isClearNormalBlockGame = true;
                foreach (var word in words[1..])
                {
                    // A colour without a number counts as 0, which Wanted then refuses.
                    var (color, count) = Legend.Amount(word, 0);
                    // The counts live in the level, so this also finds a colour that an earlier
                    // "goal jewels" line has set.
                    if (level.numToGet![color] > 0) throw new LevelException($"A second goal for the colour '{word[0]}'.");
                    level.numToGet[color] = Wanted(count);
                }
                break;
            // This goal and those down to "scrolls" only set a flag; they take no number.
            case "stones": level.isClearUnderLayerGame = true; break;
            case "smoke": level.isClearIncreaserGame = true; break;
            case "cages": level.isClearCageGame = true; break;
            case "ice": level.isClearIceBrickGame = true; break;
            case "metal": level.isClearMetalBrickGame = true; break;
            case "coloredbooks": level.isClearColorMatchBlocker = true; break;
            case "bombs": level.isClearMoveBombGame = true; break;
            case "flasks": level.isClearRandomChangerGame = true; break;
            case "curtains": level.isClearSpiderWebGame = true; break;
            case "scrolls": level.isClearMagicScrollGame = true; break;
            case "books": (level.isClearFixedMultiBlocker, level.fixedMultiBlockerTargetCount) = (true, Wanted(Number(words, 1))); break;
            case "butterflies": (level.isClearClimberGame, level.climberTargetCount) = (true, Wanted(Number(words, 1))); break;
            // Keys and gems share one flag and differ by their place in sinkers, which is also
            // their place in Treasures.
            case "keys": (level.isCollectSinkerGame, level.sinkers![0]) = (true, Wanted(Number(words, 1))); break;
            case "gems": (level.isCollectSinkerGame, level.sinkers![1]) = (true, Wanted(Number(words, 1))); break;
            // Other names are looked up among the Blockers, and their index there is the index in
            // level.blockers.
            default: (level.isClearBlockerGame, level.blockers![Blocker(name)]) = (true, Wanted(Number(words, 1))); break;
        }
    }

    // With a goal of 0 the level would be won before the first move.
    static int Wanted(int count) => count > 0 ? count : throw new LevelException("A goal needs a number from 1 on.");

    /// <summary>Names of what can be collected, by their index in the level data. An empty name stands for a kind with a goal line of its own.</summary>
    public static readonly string[]
        Treasures = ["keys", "gems"],
        Blockers = [.. Enumerable.Range(0, (int)BLOCKER_TYPE.MAX_COUNT).Select(static type => Kinds.For((BLOCKER_TYPE)type)?.New?.Name ?? "")];

    /// <summary>
    /// The index equals the BLOCKER_TYPE, as Blockers is built by counting through that enum. The
    /// check for an empty name is needed because kinds without a name have "" in the list, which a
    /// search would find.
    /// </summary>
    static int Blocker(string name) => name.Length > 0 && Array.IndexOf(Blockers, name) is >= 0 and var at
        ? at
        : throw new LevelException($"'{name}' can't be collected.");

    // Reads a header such as "spawn compasses every 3 most 2 least 1 turn 1 covered".
    static void TakeSpawn(Level.GameData level, string[] words)
    {
        var name = words.ElementAtOrDefault(0) ?? "";
        // Gives the number behind a rule's word, wherever it stands, or the default if the word is
        // missing. Index 0 is the name of what appears, so it doesn't count as a rule.
        int Value(string word, int otherwise) => Array.IndexOf(words, word) is > 0 and var at ? Number(words, at + 1) : otherwise;
        string[] rules = name switch
        {
            "butterflies" => ["every", "most"],
            "keys" => ["every", "most", "turn"],
            "compasses" => ["every", "most", "least", "turn", "covered"],
            _ => ["every", "most", "least", "turn"],
        };
        // Rules and numbers alternate, so each odd index must hold a rule. "covered" has no number
        // and has to come last: in "compasses covered every 3" the 3 would land on index 3 and be
        // refused.
        if (words.Where((_, i) => i % 2 == 1).FirstOrDefault(w => !rules.Contains(w)) is { } odd)
            throw new LevelException($"'spawn {name}' has no '{odd}', only {string.Join(", ", rules)}.");
        // Rules left out count as 1: "keys every 3" gives an interval of 3, at most 1 on screen
        // and 1 at a time.
        var every = Value("every", 1);
        var most = Value("most", 1);
        var least = Value("least", 1);
        var turn = Value("turn", 1);
        switch (name)
        {
            case "keys":
                level.sinkerEnable = true;
                level.sinkerGenerateInterval = every;
                level.sinkerMaxOnScreen = most;
                level.sinkerGenerateCount = turn;
                break;
            case "bombs":
                level.moveBombEnable = true;
                level.moveBombGenerateInterval = every;
                level.moveBombMaxNumber = most;
                level.moveBombMinNumber = least;
                level.moveBombGenerateCount = turn;
                break;
            case "flasks":
                level.randomchangerEnable = true;
                level.randomchangerGenerateInterval = every;
                level.randomchangerMaxNumber = most;
                level.randomchangerMinNumber = least;
                level.randomChangerGenerateCount = turn;
                break;
            // Sets only the pace. LevelKinds.In tells from climberSpawn, not from these fields,
            // whether butterflies appear.
            case "butterflies":
                level.climberGenerateInterval = every;
                level.climberMaxOnScreen = most;
                break;
            default:
                var type = Blocker(name);
                // Replaces the whole entry of this type. Kinds.For can't be null here, since
                // Blocker only accepts names that were taken from such a kind.
                level.blockerInfos![type] = new ImpressionInfo
                {
                    enable = true, interval = every, maxCount = most, minCount = least, spawnCount = turn,
                    spawnType = words.Contains("covered") ? PieceIds.CoveredCompass : Kinds.For((BLOCKER_TYPE)type)!.Id,
                };
                break;
        }
    }

    static void TakeFlask(Level.GameData level, string[] words)
    {
        // GetNames sorts by value, so an index here equals the enum's value as long as the values
        // run from 0 without gaps. LevelKinds.In relies on that when it casts the index back.
        var names = Enum.GetNames<MysteryHelper.OutTypeName>();
        int Outcome(string name) => Array.FindIndex(names, n => n.Equals(name, StringComparison.OrdinalIgnoreCase)) is >= 0 and var at
            ? at
            : throw new LevelException($"No flask gives '{name}'.");
        // Outcomes that the line doesn't name stay at 0 and are ruled out.
        var weights = new int[MysteryHelper.OutTypeCount];
        // Becomes an array because the loop needs indices: "cage 3 web1 2" gives the outcome Cage,
        // 3, the outcome Web1, 2.
        var pairs = Pairs(words, Outcome).ToArray();
        for (var i = 0; i < pairs.Length; i += 2) weights[pairs[i]] = pairs[i + 1];
        level.randomchangerConvertProbability = weights;
    }

    // A piece that appears during play, unlike '0' in the grid.
    static Cell Made(string name) =>
        Legend.Piece(name) is { Kind: not Legend.Vacant } piece ? piece : throw new LevelException($"'{name}' is no piece.");

    /// <summary>
    /// Returns names and weights in one flat row, the names converted by the given function. An odd
    /// number of words fails at the call itself, but a bad word only when the row is enumerated.
    /// </summary>
    static IEnumerable<int> Pairs(string[] words, Func<string, int> first)
    {
        if (words.Length % 2 != 0) throw new LevelException("Each name needs its weight.");
        return words.Select((word, i) => i % 2 == 0 ? first(word) : Legend.Number(word));
    }

    static int Difficulty(int number) => number is >= 1 and <= 3 ? number : throw new LevelException("Difficulties go from 1 to 3.");

    static int[] Columns(string[] words) => [.. words.Select(Column)];

    /// <summary>
    /// Levels count columns from 1, the level data from 0: "1" becomes 0 and "9" becomes 8.
    /// </summary>
    static int Column(string word) =>
        Legend.Number(word) is >= 1 and <= 9 and var column ? column - 1 : throw new LevelException("Columns go from 1 to 9.");

    /// <summary>
    /// Checks the index first, so that a line which ends too early gets a message of its own.
    /// </summary>
    static int Number(string[] words, int at) =>
        at < words.Length ? Legend.Number(words[at]) : throw new LevelException("A number is missing.");
}

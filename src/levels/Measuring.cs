/*
 * Measures levels by letting an automatic player try them, and compares the results with what the
 * text of each level wishes for. A command's words and options are first parsed by `Arguments`;
 * `Choose` then turns the words into levels, `Series.Play` plays them, and the numbers are printed
 * or written back with `level.Write`. `Fit` also changes `allowedMoves` on the board in memory,
 * and `SetStars` reads it from there, so the moves have to be settled before the stars. The
 * commands return exit codes, and input they can't use ends in a `LevelException`.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Devtools.Solver;

namespace Glintmoor.Levels;

/// <summary>The commands that play, check and adjust levels, for designers.</summary>
public static class Measuring
{
    /// <summary>
    /// Games per level when --plays is missing: `judged` for checking and for fitting a single
    /// `LevelText`, `fitted` for the fit and stars commands.
    /// </summary>
    const int judged = 200, fitted = 400;

    // The first seed for measuring. Drafts were chosen by games with lower seeds, which would flatter them.
    const int fresh = 100_001;

    public static int Play(Arguments said)
    {
        var (plays, seed) = (said.Number("--plays", 50), said.Number("--seed", 1));
        // `Choose` is lazy, so the array makes it resolve every word here: a bad one throws before
        // the table's head is printed.
        var chosen = Choose(said).ToArray();
        Console.WriteLine(
            "level     won  wish  moves  left  shuffles  hopeless  exploded  close   "
            + "still  row  last  wait   few  stuck  drags  cell   2 stars 3 stars   lost by");
        // Distances between won and wished shares, as fractions: 62% won where 55% is wished adds
        // .07.
        var off = new List<double>();
        foreach (var level in chosen)
        {
            var series = Series.Play(level.Board, plays, seed, true, isNewcomer: said.Has("--newcomer"));
            var moves = level.Board.allowedMoves;
            var (two, three) = series.Stars(moves, level.Board.scoreToReach!);
            var (still, row, leftovers) = series.Pace(moves);
            var lost = string.Join(", ", series.LostBy(moves).Where(g => g.Share > 0).Select(g => $"{g.Goal} {g.Share:P0}"));
            // A kind is only mentioned when its share is at least a tenth, which keeps rare cases
            // out of the row.
            var sleepers = series.Asleep(moves).Where(static s => s.Share >= .1);
            var asleep = string.Concat(sleepers.Select(static s => $", {s.Kind} asleep {s.Share:P0}"));
            Console.WriteLine(
                $"{Label(level),-8}{series.WinsWith(moves),5:P0} {level.Wish.Wins,5:P0} {moves,5} {series.MovesLeft(moves),6:F1} "
                + $"{series.Shuffles(moves),8:F2} {series.Hopeless,9:P0} {series.Exploded(moves),9:P0} {series.Close(moves),8:P0} "
                + $"{still,7:P0} {row,4:F1} {leftovers,5:F1} {series.Wait(moves),5:F1} "
                + $"{series.Few(moves),5:F2} {series.Stuck(moves),6:P0} {series.Drags(moves),6:P0} {series.Last(moves).Share,5:P0} {two,9:P0} {three,7:P0}   "
                + $"{lost}{asleep}   {series.Trouble}");
            off.Add(Math.Abs(series.WinsWith(moves) - level.Wish.Wins));
        }
        // Distances of .04, .08 and .25 give "2 of 3" and 25% as the furthest. A single level gets
        // no summary, as its row already shows both shares.
        if (off.Count > 1)
            Console.WriteLine($"{off.Count(o => o <= .1)} of {off.Count} within ten points of their wish, the furthest {off.Max():P0} off");
        return 0;
    }

    /// <summary>Finds the moves for the wished share of wins, then the stars and the difficulty that follow.</summary>
    public static int Fit(Arguments said)
    {
        var failed = 0;
        // The levels are taken from `Choose` one at a time, so those of the first words are
        // already fitted and written when a later word turns out to be wrong. A level that can't
        // be won is counted, and the rest still get their turn.
        foreach (var level in Choose(said))
        {
            // The wish becomes a whole percentage because options are integers: .625 gives 62, as
            // `Math.Round` takes halves to the even number, and then .62. `Number` checks this
            // usual value too, so a wish that rounds to 0 is refused like "--wins 0".
            var wins = said.Number("--wins", (int)Math.Round(level.Wish.Wins * 100), most: 100) / 100d;
            if (!Fit(level, wins, said.Number("--plays", fitted))) failed++;
        }
        return failed == 0 ? 0 : 1;
    }

    /// <summary>
    /// For callers with a level at hand. The result is dropped, so a level that no game wins shows
    /// only in the printed line.
    /// </summary>
    public static void Fit(LevelText level) => Fit(level, level.Wish.Wins, judged);

    // Returns false, and changes nothing, if no number of moves wins a game.
    static bool Fit(LevelText level, double wins, int plays)
    {
        // If the number of moves doesn't change, the first series is enough.
        var series = Series.Play(level.Board, plays, fresh, true);
        // With `int.MaxValue` moves the limit plays no part, so a share of 0 means that not one
        // game of the series was ever won, and no number of moves could help.
        if (series.WinsWith(int.MaxValue) == 0)
        {
            Console.WriteLine($"{Label(level),-8} no game was won, left alone");
            return false;
        }
        var moves = series.MovesFor(wins);
        // The board must have its new moves before the second series, and both series start from
        // the same seed. Without the replay the stars would come from games played under the old
        // number.
        if (moves != level.Board.allowedMoves)
        {
            level.Board.allowedMoves = moves;
            series = Series.Play(level.Board, plays, fresh, true);
        }
        level.Write("moves", $"{moves}");
        level.Write("difficulty", $"{level.Wish.Difficulty}");
        SetStars(level, series);
        return true;
    }

    /// <summary>
    /// Measures with the moves the level already has and writes nothing but the stars.
    /// </summary>
    public static int Stars(Arguments said)
    {
        foreach (var level in Choose(said)) SetStars(level, Series.Play(level.Board, said.Number("--plays", fitted), fresh, true));
        return 0;
    }

    static void SetStars(LevelText level, Series series)
    {
        var moves = level.Board.allowedMoves;
        var stars = series.StarsFor(moves, level.Wish.Stars);
        // `stars` is null when there are too few wins to derive them from; the text then keeps the
        // stars it had.
        if (stars != null) level.Write("stars", string.Join(' ', stars));
        var found = stars == null ? "too few wins for stars" : string.Join(' ', stars);
        Console.WriteLine($"{Label(level),-8} {moves} moves, {series.WinsWith(moves):P0} won, {found}");
    }

    /// <summary>Tells for each level which rules it breaks.</summary>
    public static int Check(Arguments said)
    {
        // Zero is allowed for --plays here and means reading without playing. `broken` counts
        // levels, while `isWrong` notes faults of whole episodes, which the closing line doesn't
        // count but the exit code does.
        var (plays, seed, broken, isWrong) = (said.Number("--plays", judged, 0), said.Number("--seed", 1), 0, false);
        var chosen = Choose(said).ToArray();
        foreach (var theme in chosen.GroupBy(l => Path.GetDirectoryName(l.File)))
        {
            // The folder's name serves as the theme's id, so the review gets all levels of that
            // theme, even if only a few were chosen. For a folder that is no theme it gets an
            // empty array.
            var review = new Review(Theme(Path.GetFileName(theme.Key)!));
            foreach (var level in theme)
            {
                string[] faults = [.. review.Read(level.Wish, new(level)), .. plays > 0 ? Judge(level, plays, seed) : []];
                if (faults.Length > 0) Console.WriteLine($"{Label(level),-8} {string.Join("; ", faults)}");
                broken += faults.Length > 0 ? 1 : 0;
            }
            // Numbers start at 1, so 1 is subtracted before dividing: levels 1 to `Review.Episode`
            // form group 0, and the next one opens group 1. Episodes of which only a part was
            // chosen are passed over below.
            var episodes = theme.Where(l => l.Wish.IsOnRoad).GroupBy(l => (l.Number - 1) / Review.Episode);
            foreach (var episode in episodes.Where(e => e.Count() == Review.Episode))
            {
                var (first, last) = (episode.Min(l => l.Number), episode.Max(l => l.Number));
                foreach (var fault in review.ReadEpisode(first))
                {
                    Console.WriteLine($"{first}-{last}  {fault}");
                    isWrong = true;
                }
            }
        }
        Console.WriteLine($"{chosen.Length} levels, {broken} break a rule");
        return broken == 0 && !isWrong ? 0 : 1;
    }

    /// <summary>
    /// Lazy: the games are played when `Check` spreads the result into its array.
    /// </summary>
    static IEnumerable<string> Judge(LevelText level, int plays, int seed)
    {
        const double most = .1;
        var (series, moves) = (Series.Play(level.Board, plays, seed), level.Board.allowedMoves);
        // The brief series is a quarter as long: 200 plays give 51. The added 1 keeps it from
        // being empty when fewer than 4 are asked for.
        foreach (var fault in Review.Judge(level.Wish, series, moves).Concat(Review.FindBrief(level, plays / 4 + 1, seed)))
            yield return fault;
        // A level may miss its wish by ten points either way: 75% won where 60% is wished is a
        // fault, 65% isn't.
        if (Math.Abs(series.WinsWith(moves) - level.Wish.Wins) > most)
            yield return $"{series.WinsWith(moves):P0} won, not {level.Wish.Wins:P0}";
    }

    // ---- Choosing ----

    static string Label(LevelText level) => Path.GetFileNameWithoutExtension(level.File);

    /// <summary>The levels of a theme, each once.</summary>
    public static LevelText[] Theme(string name)
    {
        // An unknown name yields a default entry whose `Levels` is null, which becomes an empty
        // array below.
        var levels = LevelLibrary.Read(Assets.Folder("levels")).Themes.FirstOrDefault(t => t.Theme.id == name).Levels;
        return [.. levels?.DistinctBy(l => l.File) ?? []];
    }

    // Finds the levels that are named: "21", "1-20", "summerchallenge/1-15", or files.
    static IEnumerable<LevelText> Choose(Arguments said)
    {
        if (said.Words.Length == 0) throw new LevelException("Which levels? '21', '1-20', 'summerchallenge/1-15' or files.");
        // An existing file goes before a number, so a file called "21" in the working directory
        // hides level 21.
        foreach (var word in said.Words)
            if (File.Exists(word))
            {
                // The folder says whether it's a draft, a weekend or the road.
                var text = LevelText.Read(Path.GetFullPath(word));
                if (text.Errors.Count > 0) throw new LevelException(string.Join('\n', text.Errors));
                yield return text;
            }
            else
            {
                var (theme, numbers) = Arguments.Levels(word);
                // The levels come in the theme's order, not in that of the list, and numbers the
                // theme lacks are skipped. Only a word that finds nothing is an error.
                LevelText[] found = [.. Theme(theme).Where(l => numbers.Contains(l.Number))];
                if (found.Length == 0) throw new LevelException($"There is no level '{word}'.");
                foreach (var text in found) yield return text;
            }
    }
}

/// <summary>The arguments of a command: words, and options with a number. Options that `known` marks with "!" have no number.</summary>
public sealed class Arguments
{
    /// <summary>
    /// An option without a number holds 1, and one still waiting for its number holds -1.
    /// </summary>
    readonly Dictionary<string, int> options = [];

    public Arguments(IEnumerable<string> said, params string[] known)
    {
        var words = new List<string>();
        string? option = null;
        // `option` remembers which option awaits a number, so "1-20 --plays 30" gives the word
        // "1-20" and 30 for --plays. If the number never comes, the -1 stays and fails the range
        // check in `Number`.
        foreach (var word in said)
            if (!word.StartsWith("--") && option == null) words.Add(word);
            else if (!word.StartsWith("--")) (options[option!], option) = (Whole(word), null);
            else if (known.Contains(word + "!")) options[word] = 1;
            else if (known.Contains(word)) options[option = word] = -1;
            else throw new LevelException($"There is no option '{word}'.");
        Words = [.. words];
    }

    public bool Has(string option) => options.ContainsKey(option);
    public string[] Words { get; }
    public int Number(string option, int usual, int least = 1, int most = int.MaxValue) =>
        options.GetValueOrDefault(option, usual) is var number && number >= least && number <= most
            ? number
            : throw new LevelException($"'{option}' needs a number from {least} {(most == int.MaxValue ? "on" : $"to {most}")}.");

    /// <summary>Reads "summerchallenge/1-15", or "1-15" for the regular levels. The list is written as for automatic runs.</summary>
    public static (string Theme, int[] Numbers) Levels(string word)
    {
        // Only the first slash separates, and a word without one belongs to the road.
        var (theme, list) = word.Split('/', 2) is [var named, var rest] ? (named, rest) : (LevelLibrary.Road, word);
        // `ReadLevels` gets the theme's size as a function, for lists with an open end like
        // "700-". `IsList` lets these pass because an empty end has no character that isn't a
        // digit.
        var numbers = IsList(list) ? SolverManager.ReadLevels(list, () => Measuring.Theme(theme).Length) : [];
        return numbers.Count > 0
            ? (theme, [.. numbers])
            : throw new LevelException($"'{word}' is neither a number, a list like '1-20,30', nor a file.");
    }

    /// <summary>Whether all of a list can be read. An automatic run skips the rest: "145-l47" would be all levels from 145 on.</summary>
    public static bool IsList(string text) =>
        text.Split(',')
            .Select(static part => part.Split('-'))
            .All(static ends => ends.Length <= 2 && ends.All(static end => end.Trim().All(char.IsAsciiDigit)));

    /// <summary>
    /// Stricter than `IsList`: both ends need digits, so "700-" is refused. A single "5" gives (5,
    /// 5), since its first and last part are the same.
    /// </summary>
    public static (int First, int Last) Range(string word)
    {
        var ends = word.Split('-');
        return ends.Length <= 2 && ends.All(end => end.Length > 0 && end.All(char.IsAsciiDigit))
            ? (Whole(ends[0]), Whole(ends[^1]))
            : throw new LevelException($"'{word}' is neither a number, a range like '1-20', nor a file.");
    }

    /// <summary>
    /// Numbers too large for an int, like 3000000000, fail to parse and are refused like words.
    /// </summary>
    static int Whole(string word) =>
        int.TryParse(word, out var number) && number >= 0 ? number : throw new LevelException($"'{word}' is no number.");
}

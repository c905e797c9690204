using Glintmoor.Engine;

namespace Glintmoor.Levels;

/// What a designer asks for levels by their numbers or files.
static class Measuring
{
    const int judged = 200, fitted = 300;

    /// A level, and its number on the road; 0 for those of other themes.
    sealed record Chosen(string Label, int Number, LevelText Text, double Wish)
    {
        public int Moves => Text.Board.allowedMoves;
        public Series Play(int plays, int seed, bool withBonus = false) => Series.Play(Text.Board, plays, seed, withBonus);
    }

    public static int Play(Arguments said)
    {
        var (plays, seed) = (said.Number("plays", 50), said.Number("seed", 1));
        var chosen = Choose(said).ToArray();
        Console.WriteLine("level     won  wish  moves  left  shuffles  hopeless  exploded  close   2 stars 3 stars   lost by");
        var off = new List<double>();
        foreach (var level in chosen)
        {
            var (series, moves) = (level.Play(plays, seed, true), level.Moves);
            var (two, three) = series.Stars(moves, level.Text.Board.scoreToReach!);
            var lost = string.Join(", ", series.LostBy(moves).Where(g => g.Share > 0).Select(g => $"{g.Goal} {g.Share:P0}"));
            Console.WriteLine($"{level.Label,-8}{series.WinsWith(moves),5:P0} {level.Wish,5:P0} {moves,5} {series.MovesLeft(moves),6:F1} {series.Shuffles(moves),8:F2} {series.Hopeless,9:P0} {series.Exploded(moves),9:P0} {series.Close(moves),8:P0} {two,8:P0} {three,7:P0}   {lost}   {series.Trouble}");
            off.Add(Math.Abs(series.WinsWith(moves) - level.Wish));
        }
        if (off.Count > 1) Console.WriteLine($"{off.Count(o => o <= .1)} of {off.Count} within ten points of their wish, the furthest {off.Max():P0} off");
        return 0;
    }

    /// Finds the moves for the wished share of wins, then the stars and the difficulty that follow.
    public static int Fit(Arguments said)
    {
        foreach (var level in Choose(said)) Fit(level, said.Number("wins", (int)Math.Round(level.Wish * 100)) / 100d, said.Number("plays", fitted));
        return 0;
    }

    public static void Fit(int number, string file) => Fit(new($"{number}", number, LevelText.Read(file), Wish.Wins(number)), Wish.Wins(number), fitted);

    static void Fit(Chosen level, double wish, int plays)
    {
        var moves = level.Play(plays, 1).MovesFor(wish);
        level.Text.Write("moves", $"{moves}");
        level.Text.Board.allowedMoves = moves;
        level.Text.Write("difficulty", $"{(wish >= .65 ? 1 : wish >= .48 ? 2 : 3)}");
        SetStars(level, plays);
    }

    public static int Stars(Arguments said)
    {
        foreach (var level in Choose(said)) SetStars(level, said.Number("plays", fitted));
        return 0;
    }

    static void SetStars(Chosen level, int plays)
    {
        var series = level.Play(plays, 1, true);
        var stars = series.StarsFor(level.Moves, Wish.Stars(level.Number));
        if (stars != null) level.Text.Write("stars", string.Join(' ', stars));
        Console.WriteLine($"{level.Label,-8} {level.Moves} moves, {series.WinsWith(level.Moves):P0} won, {(stars == null ? "too few wins for stars" : string.Join(' ', stars))}");
    }

    /// Tells for each level which rules it breaks.
    public static int Check(Arguments said)
    {
        var (plays, seed, broken) = (said.Number("plays", judged, 0), said.Number("seed", 1), 0);
        var chosen = Choose(said).ToArray();
        var review = new Review(Road());
        foreach (var level in chosen)
        {
            string[] faults = [.. level.Number > 0 ? review.Read(level.Number) : [], .. plays > 0 ? Judge(level, plays, seed) : []];
            if (faults.Length > 0) Console.WriteLine($"{level.Label,-8} {string.Join("; ", faults)}");
            broken += faults.Length > 0 ? 1 : 0;
        }
        foreach (var first in chosen.Where(l => l.Number > 0).Select(l => (l.Number - 1) / 20 * 20 + 1).Distinct())
            foreach (var fault in review.ReadEpisode(first)) Console.WriteLine($"{first}-{first + 19}  {fault}");
        Console.WriteLine($"{chosen.Length} levels, {broken} break a rule");
        return 0;
    }

    static IEnumerable<string> Judge(Chosen level, int plays, int seed)
    {
        const double most = .1;
        var series = level.Play(plays, seed);
        foreach (var fault in Review.Judge(level.Number, series, level.Moves)) yield return fault;
        if (Math.Abs(series.WinsWith(level.Moves) - level.Wish) > most) yield return $"{series.WinsWith(level.Moves):P0} won, not {level.Wish:P0}";
    }

    // ---- Choosing ----

    public static LevelText[] Road() => LevelLibrary.Read(Assets.Folder("levels")).Themes[0].Levels;

    /// "21", "1-20", "summerchallenge/1-15", or files.
    static IEnumerable<Chosen> Choose(Arguments said)
    {
        if (said.Words.Length == 0) throw new LevelException("Which levels? '21', '1-20', 'summerchallenge/1-15' or files.");
        var themes = LevelLibrary.Read(Assets.Folder("levels")).Themes;
        foreach (var word in said.Words)
        {
            if (File.Exists(word))
            {
                var text = LevelText.Read(word);
                foreach (var error in text.Errors) Console.Error.WriteLine(error);
                if (text.Errors.Count == 0) yield return new(Path.GetFileNameWithoutExtension(word), text.Number, text, text.Number > 0 ? Wish.Wins(text.Number) : .55);
                continue;
            }
            var parts = word.Split('/');
            var theme = themes.FirstOrDefault(t => t.Theme.id == (parts.Length == 2 ? parts[0] : LevelLibrary.Road));
            if (theme.Levels == null) throw new LevelException($"There is neither a theme nor a file '{word}'.");
            var isRoad = theme.Theme == themes[0].Theme;
            var (first, last) = Arguments.Range(parts[^1]);
            foreach (var text in theme.Levels.DistinctBy(l => l.File))
                if (text.Number is var number && number >= first && number <= last) yield return new($"{number}", isRoad ? number : 0, text, isRoad ? Wish.Wins(number) : Wish.WinsAtWeekend(number));
        }
    }
}

/// What stands behind a command: words, and options that may have a number.
sealed class Arguments
{
    readonly Dictionary<string, int> options = [];

    public Arguments(IEnumerable<string> said, params string[] known)
    {
        var words = new List<string>();
        string? option = null;
        foreach (var word in said)
            if (option != null && !word.StartsWith("--")) (options[option], option) = (Whole(word), null);
            else if (!word.StartsWith("--")) words.Add(word);
            else if (!known.Contains(word[2..])) throw new LevelException($"There is no option '{word}'.");
            else options[option = word[2..]] = -1;
        Words = [.. words];
    }

    public bool Has(string option) => options.ContainsKey(option);
    public string[] Words { get; }
    public int Number(string option, int usual, int least = 1) =>
        options.GetValueOrDefault(option, usual) is var number && number >= least ? number : throw new LevelException($"'--{option}' needs a number from {least} on.");

    public static (int First, int Last) Range(string word)
    {
        var ends = word.Split('-');
        return ends.Length <= 2 && ends.All(end => end.Length > 0 && end.All(char.IsAsciiDigit)) ? (Whole(ends[0]), Whole(ends[^1])) : throw new LevelException($"'{word}' is neither a number, a range like '1-20', nor a file.");
    }

    static int Whole(string word) => int.TryParse(word, out var number) && number >= 0 ? number : throw new LevelException($"'{word}' is no number.");
}

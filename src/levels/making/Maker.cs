using Glintmoor.Game.Boards.Elements;
using System.Collections.Concurrent;
using Glintmoor.Engine;

namespace Glintmoor.Levels.Making;

/// <summary>Drafts many levels for each number, lets the automatic player judge them, and keeps the best.</summary>
public sealed class Maker
{
    // For each number there are up to `rounds` rounds of `tries` drafts. After
    // `glance` games a draft is given up, or judged by `games` more.
    const int rounds = 12, tries = 48, glance = 12, games = 80;

    // So many good drafts are enough to choose from.
    const int enough = 2;

    // The names of the texts have three digits.
    const int most = 999;

    // Boards with less `LevelFace.Room` mostly need shuffles.
    const int narrow = 36;

    sealed record Judged(string[] Text, double Score, string Notes);

    readonly Drawing[] outlines, scenes;
    readonly Recipe[] recipes;
    readonly Review review;
    readonly string folder;
    readonly int cores, seed;
    readonly ConcurrentDictionary<Drawing, Place[]> places = new();
    readonly ConcurrentDictionary<string, int> refusals = new();

    /// <summary>For how many numbers no draft was written: none was good enough, or somebody has changed the text meanwhile.</summary>
    public int Failed { get; private set; }

    /// <summary>With another seed other drafts come out.</summary>
    public Maker(string drawings, string theme, int cores, int seed)
    {
        review = new(Measuring.Theme(theme));
        folder = Path.Combine(Assets.Folder("levels"), theme);
        if (!Directory.Exists(folder)) throw new LevelException($"There is no theme '{theme}'.");
        this.cores = cores;
        this.seed = seed;
        outlines = Drawing.Read(Path.Combine(drawings, "outlines.txt"));
        scenes = Drawing.Read(Path.Combine(drawings, "scenes.txt"));
        recipes = Recipe.Read(Path.Combine(drawings, "recipes.txt"));
        var errors = new ConcurrentBag<string>();
        Parallel.ForEach(recipes, recipe =>
        {
            try { recipe.Kinds = Probe(recipe); }
            catch (LevelException e) { errors.Add(e.Message); }
        });
        if (!errors.IsEmpty) throw new LevelException(string.Join('\n', errors));
    }

    // Drafts a recipe until a level comes out, to see which kinds it holds. Throws if none does.
    IReadOnlySet<string> Probe(Recipe recipe)
    {
        var (chance, error) = (new RandomSource(1), "it finds no place");
        for (var i = 0; i < 400; i++)
        {
            if (Sketch(chance, recipe, outlines) is not { } draft) continue;
            var text = LevelText.Read("draft", draft.Text(new(0, 0)));
            if (text.Errors.Count == 0) return LevelKinds.In(text.Board);
            error = text.Errors[0];
        }
        throw new LevelException($"The recipe '{recipe.Words[0]}' gives no level: {error}");
    }

    Draft? Sketch(RandomSource chance, Recipe recipe, IReadOnlyList<Drawing> from, string name = "")
    {
        for (var tries = 0; tries < 8; tries++)
        {
            var fitting = places.GetOrAdd(chance.Pick(from), PlacesIn).Where(p => recipe.Fits(p.Cells)).ToArray();
            if (fitting.Length == 0) continue;
            // Takes the place with more cells for the letter 'a': more to do mostly makes better levels.
            var (place, other) = (chance.Pick(fitting), chance.Pick(fitting));
            if (other.Cells.GetValueOrDefault('a') > place.Cells.GetValueOrDefault('a')) place = other;
            var draft = new Draft(chance, place.Outline, place.Scene, recipe) { Name = name };
            if (draft.Fill()) return draft;
        }
        return null;
    }

    // A scene on an outline, and how many cells each letter has there.
    sealed record Place(Drawing Outline, Drawing Scene, Dictionary<char, int> Cells);

    Place[] PlacesIn(Drawing outline)
    {
        var lowered = from scene in scenes from lower in new[] { 0, -1, 1 } select scene.Lowered(lower);
        var fitting = lowered.Where(outline.Holds).Concat(outline.Natural());
        return [.. fitting.Select(scene => new Place(outline, scene, outline.Count(scene)))];
    }

    static string Opening(string idea) => string.Join(' ', idea.Split(' ').Take(3));

    /// <summary>Writes the best draft for each number. Levels that a designer has written or changed stay, unless `over` is set.</summary>
    public void Make(int[] numbers, bool over)
    {
        Array.Sort(numbers);
        foreach (var number in numbers)
            if (number is < 1 or > most) throw new LevelException($"There can't be a level {number}, only 1 to {most}.");
            else if (number > 1 && !numbers.Contains(number - 1) && !File.Exists(FileOf(number - 1)))
                throw new LevelException($"Level {number - 1} is missing before {number}.");
        foreach (var number in numbers)
        {
            var file = FileOf(number);
            string[] old = File.Exists(file) ? File.ReadAllLines(file) : [];
            if (!over && old.Length > 0 && !Signature.IsUntouched(old)) Console.WriteLine($"{number}: somebody's own, left alone");
            else if (Find(number, FreeOutlines(number)) is { } text) Write(number, old, Signature.Sign(text));
            // The next ones would leave a gap, which stops the build.
            else if (!File.Exists(file)) break;
        }
        Explain();
    }

    // Outlines that none of the hundred levels before has and, if enough of them remain, none of the next hundred either.
    Drawing[] FreeOutlines(int number)
    {
        const int enough = 6;
        var next = Enumerable.Range(number + 1, Review.Memory - 1).Select(n => review[n]).OfType<Review.Entry>().ToArray();
        Drawing[] free = [.. outlines.Where(o => !Recent(number, Review.Memory).Any(e => e.Face.HasOutline(o.Floor)))];
        Drawing[] lasting = [.. free.Where(o => !next.Any(e => e.Face.HasOutline(o.Floor)))];
        return lasting.Length < enough ? free : lasting;
    }

    /// <summary>Makes levels anew within their outlines, and keeps their names.</summary>
    public void Refill(int[] numbers)
    {
        if (!numbers.Any(n => review[n] != null)) throw new LevelException($"There is no level {numbers[0]}.");
        foreach (var number in numbers)
            if (review[number]?.Text is { } old && Find(number, [Drawing.Of(old)], old.Name) is { } text) Write(number, old.Lines, text);
        Explain();
    }

    string FileOf(int number) => Path.Combine(folder, $"{number:D3}.txt");
    Wish WishFor(int number) => Wish.Of(Path.GetFileName(folder), number);

    void Write(int number, IReadOnlyList<string> old, string[] text)
    {
        if (!LevelWriter.Replace(FileOf(number), old, text))
        {
            Console.WriteLine($"{number}: changed meanwhile, left alone");
            Failed++;
            return;
        }
        Measuring.Fit(LevelText.Read(FileOf(number)));
        review[number] = new(LevelText.Read(FileOf(number)));
    }

    void Explain()
    {
        foreach (var (why, count) in refusals.OrderByDescending(r => r.Value).Take(20)) Console.WriteLine($"{count,6} {why}");
    }

    string[]? Find(int number, Drawing[] free, string name = "")
    {
        var wish = WishFor(number);
        var wanted = wish.IsOnRoad ? Wanted(wish) : "";
        var good = new ConcurrentBag<Judged>();
        for (var round = 0; round < rounds && good.Count < enough; round++)
        {
            // The last three rounds do without the wanted kind.
            var now = round < rounds - 3 ? wanted : "";
            Parallel.For(0, tries, new ParallelOptions { MaxDegreeOfParallelism = cores }, i =>
            {
                if (good.Count >= enough) return;
                var chance = new RandomSource((ulong)(((seed * 1000 + number) * rounds + round) * tries + i + 1));
                if (Try(wish, chance, now, free, name) is { } judged) good.Add(judged);
            });
        }
        var best = good.MaxBy(j => j.Score);
        if (best == null) Failed++;
        Console.WriteLine($"{number}: {best?.Notes ?? "none"}");
        return best?.Text;
    }

    // The kind that a level should hold, or an empty text. The episode's newest kind comes in its first
    // levels and then again and again; between them one that hasn't been seen for long.
    string Wanted(Wish wish)
    {
        const int absence = 36;
        var number = wish.Number;
        var place = (number - 1) % 20;
        if (place is < 6 or 8 or 11 or 14 or 17 && LevelKinds.NewIn(number) is { } newest) return newest.Name;
        int Since(Novelty kind) =>
            Enumerable.Range(1, 60).FirstOrDefault(back => review[number - back]?.Kinds.Contains(kind.Name) == true, 60);
        var known = LevelKinds.All.Where(k => k.From < number && recipes.Any(r => Suits(r, wish, k.Name))).ToArray();
        return known.MaxBy(Since) is { } longest && Since(longest) > absence ? longest.Name : "";
    }

    static bool Suits(Recipe recipe, Wish wish, string wanted = "") => wish.Only is { } only
        ? recipe.Kinds.Contains(only) && recipe.Kinds.All(k => k == only || k == "stones")
        : recipe.IsTreat == wish.IsTreat && recipe.From <= wish.Number && (wanted.Length == 0 || recipe.Kinds.Contains(wanted));

    IEnumerable<Review.Entry> Recent(int number, int levels) =>
        Enumerable.Range(1, levels - 1).Select(back => review[number - back]).OfType<Review.Entry>();

    Judged? Try(Wish wish, RandomSource chance, string wanted, Drawing[] free, string name)
    {
        Judged? No(string why)
        {
            refusals.AddOrUpdate(why, 1, (_, n) => n + 1);
            return null;
        }

        // Leaves out recipes whose idea was used in the last levels, as far as there are others.
        var fitting = new[] { 16, 9, 5, 2 }
            .Select(levels => Recent(wish.Number, levels).Select(e => Opening(e.Text.Idea)).ToHashSet())
            .Select(recent => recipes.Where(r => Suits(r, wish, wanted) && !recent.Contains(Opening(r.Idea))).ToArray())
            .Append([.. recipes.Where(r => Suits(r, wish))])
            .FirstOrDefault(found => found.Length > 0);
        if (fitting == null) return No("no recipe suits so early a level");
        // Recipes with later kinds are chosen more often.
        var recipe = fitting.OrderBy(r => r.From).ElementAt(Math.Max(chance.Range(0, fitting.Length), chance.Range(0, fitting.Length)));
        if (Sketch(chance, recipe, free, name) is not { } draft) return No("no scene fits");
        if (wish is { IsOnRoad: true, Number: > 80 } && chance.Range(0, 6) == 0) draft.Colors = "rygbpo";

        draft.Moves = wish.MostMoves - 5;
        var text = LevelText.Read("draft", draft.Text(wish));
        if (text.Errors.Count > 0) return No("the compiler refuses it");
        var entry = new Review.Entry(text);
        if (entry.Face.Room < narrow) return No("too narrow");
        if (review.Read(wish, entry).FirstOrDefault(fault => name.Length == 0 || !fault.StartsWith("it has the outline")) is { } seen)
            return No(seen.Split(" level ")[0]);

        var moves = 0;
        for (var look = 0; ; look++)
        {
            if (look == 0 && Series.Play(text.Board, glance / 3, games, cores: 1, patience: 20).Shuffles(20) > .25)
                return No("shuffles at once");
            var quick = Series.Play(text.Board, glance, cores: 1, patience: wish.MostMoves + 5);
            if (quick.Trouble.Length > 0) return No(quick.Trouble.Split('\n')[0]);
            moves = quick.WinsWith(wish.MostMoves + 5) < wish.Wins ? Series.Patience : quick.MovesFor(wish.Wins);
            if (quick.DeadStarts > 0 || quick.Shuffles(Math.Min(moves, 30)) > .1) return No("dead starts or shuffles");
            // With more layers a level takes more moves, with fewer it takes less.
            if (look == 2 || moves >= wish.FewestMoves + 2 && moves < wish.MostMoves || !draft.Thicken(moves < wish.MostMoves ? 1 : -1))
                break;
            text = LevelText.Read("draft", draft.Text(wish));
        }
        if (moves > wish.MostMoves + 1) return No("too hard");
        if (moves < wish.FewestMoves - 3) return No("too little to do");

        // A goal for jewels fills up levels that are too short. Its number grows or shrinks until it's right.
        var wantsJewels = moves < wish.FewestMoves + 2 || !wish.IsTreat && chance.Range(0, 3) == 0;
        if (wantsJewels && text.Goals.Contains("jewels")) return No("too short");
        var (length, rate) = (Math.Max(moves, wish.FewestMoves + 3), draft.Colors.Length == 6 ? 1.3 : 1.6);
        for (var step = 0; step < 3; step++)
        {
            if (wantsJewels) draft.Jewels = $"{chance.Pick(draft.Colors.ToCharArray())}{(int)(length * rate)}";
            text = LevelText.Read("draft", draft.Text(wish));
            if (text.Errors.Count > 0) return No("the compiler refuses it");
            if (step == 0 && Series.Play(text.Board, games / 3, glance + 1, cores: 1).Shuffles(moves) > .06) return No("shuffles");
            var series = Series.Play(text.Board, games, cores: 1);
            moves = draft.Moves = series.MovesFor(wish.Wins);
            if (moves < wish.FewestMoves && wantsJewels)
            {
                rate *= 1.2;
                continue;
            }
            if (moves < wish.FewestMoves || moves > wish.MostMoves - 2) return No("too short or too long");
            if (Math.Abs(series.WinsWith(moves) - wish.Wins) > .06) return No("a move is worth too much");
            if (Review.Judge(wish, series, moves).ToArray() is { Length: > 0 } faults)
            {
                if (!wantsJewels || !faults.All(f => f.StartsWith("jewels decide")))
                    return No(faults[0].TrimStart("0123456789., %".ToCharArray()));
                rate *= series.LostByJewels(moves) > .5 ? .82 : 1.15;
                continue;
            }
            var plain = new LevelFace(text.Board).PlainPart;
            // Neither the shortest levels nor the longest are the best.
            var score = series.Close(moves) - .04 * Math.Abs(moves - (wish.FewestMoves + wish.MostMoves - 5) / 2)
                + 2 * Math.Min(plain, .5)
                + .3 * chance.Value;
            var wins = series.WinsWith(moves);
            var look = $"{moves} moves, {wins:P0} won of {wish.Wins:P0}, {series.Close(moves):P0} close: {draft.Name}";
            return new(draft.Text(wish), score, look);
        }
        return No("jewels decide too much or nothing");
    }
}

/// <summary>The last line of a drafted level. It tells whether a designer has changed the text since.</summary>
public static class Signature
{
    const string sign = "# made by machine ";

    public static string[] Sign(string[] text) => [.. text, "", sign + Hash(text)];

    public static bool IsUntouched(string[] text) =>
        text.Length > 0 && text[^1].StartsWith(sign) && text[^1][sign.Length..] == Hash(text[..^1]);

    // Leaves out blanks, and lines with measured numbers.
    static string Hash(string[] text)
    {
        static bool IsMeasured(string line) => line.StartsWith("moves") || line.StartsWith("stars") || line.StartsWith("difficulty");
        var kept = text.Where(static l => l.Trim().Length > 0 && !IsMeasured(l))
            .Select(static l => string.Join(' ', l.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)));
        var hash = System.Security.Cryptography.SHA256.HashData(System.Text.Encoding.UTF8.GetBytes(string.Join('\n', kept)));
        return Convert.ToHexStringLower(hash)[..8];
    }
}

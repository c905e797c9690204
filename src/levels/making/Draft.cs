/*
 * Builds the text of a level from an outline, a scene and a recipe. `Fill` lays the recipe's codes
 * on the cells where the scene has their letter, then places its forms by `Put`, mostly on cells
 * that are still free. Everything lands in named grids of nine by nine codes that the methods
 * share, where "." means nothing. `Thicken` may then change the layers, and `Text` writes the
 * grids out with the headers. Call `Fill` once and before the other two, since grids and extra
 * lines pile up.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Levels.Making;

/// <summary>A level in the making: a recipe on the cells of a scene, within an outline.</summary>
public sealed class Draft(RandomSource chance, Drawing outline, Drawing scene, Recipe recipe)
{
    const int size = 9;
    /// <summary>
    /// The grids that `Text` writes, in this order. A grid under a name that isn't listed here
    /// would never reach the text.
    /// </summary>
    static readonly string[] order = ["panels", "pieces", "stones", "portals", "belts", "scrolls", "marks"];

    /// <summary>
    /// Only "panels" is there from the start, as `CanMove` and `CountOf` look it up directly.
    /// `Grid` adds the others when they are first asked for.
    /// </summary>
    readonly Dictionary<string, string[,]> grids = new() { ["panels"] = Plain() };
    /// <summary>
    /// Header lines that keys and butterflies need. `Text` puts them after the recipe's own
    /// headers.
    /// </summary>
    readonly List<string> extra = [];

    public Recipe Recipe => recipe;

    /// <summary>Made from the recipe's words and the outline's name, unless it's set before.</summary>
    public string Name { get; set; } = "";
    public int Moves { get; set; } = 30;
    /// <summary>
    /// Set it before `Fill`, as `Lay` writes the letters into the codes. It mustn't be empty, for
    /// its length is a divisor there.
    /// </summary>
    public string Colors { get; set; } = "rygbp";

    /// <summary>An extra goal, mostly for levels that would be too short: a colour's letter and a number, as in "r40". Empty for none.</summary>
    public string Jewels { get; set; } = "";

    /// <summary>Puts everything into the grids. Returns false if something finds no place.</summary>
    public bool Fill()
    {
        // Comes before anything is laid, because the name's length shifts the colours in `Lay`.
        if (Name.Length == 0) Name = $"The {chance.Pick(recipe.Words)} {outline.Name}";
        // Letters go first, so that the forms see what is taken. One alternative of a code, parted
        // by '|', is picked for all cells of the letter. Codes for different grids lie on top of
        // each other; in the same grid the later one wins.
        foreach (var (letter, part) in recipe.Letters)
            foreach (var code in part.Codes) Lay([.. Cells(letter)], chance.Pick(code.Split('|')));
        // Each form has up to 24 tries, and the first that works ends them. A form that fails in
        // all of them ends the filling.
        return recipe.Forms.All(form => Enumerable.Range(0, 24).Any(_ => Put(form)));
    }

    void Lay((int Y, int X)[] cells, string code)
    {
        // Codes that begin with a digit are stones, such as "2". Only "0" is left to the legend,
        // like the codes that begin otherwise.
        var grid = Grid(char.IsDigit(code[0]) && code != "0" ? "stones" : Legend.IsPanel(code) ? "panels" : "pieces");
        // An underscore is any colour, the same on both sides.
        foreach (var (y, x) in cells)
        {
            // `Math.Min` gives a column and its mirror image the same number. In row 2, columns 1
            // and 7 both come to 10 + 3; with a name of 9 letters that's 22, and 22 % 5 = 2 is 'g'
            // in "rygbp".
            var color = Colors[(y * 5 + Math.Min(x, size - 1 - x) * 3 + Name.Length) % Colors.Length];
            grid[y, x] = code.Replace('_', color);
        }
    }

    /// <summary>One layer more, or less, on everything that has layers; false when nothing changes.</summary>
    public bool Thicken(int by)
    {
        var changed = false;
        foreach (var name in new[] { "panels", "stones" })
        {
            if (!grids.TryGetValue(name, out var grid)) continue;
            for (var i = 0; i < size * size; i++)
            {
                var code = grid[i / size, i % size];
                // Either three characters with the layers last, as in "bk2", or a lone digit from
                // 1 to 3.
                var hasLayers = code is ['s' or 'b' or 'c' or 'm', 'm' or 'k' or 'g' or 'u' or 't', _] or [>= '1' and <= '3'];
                // Layers stay within 1 to 3: by 1, "bk2" becomes "bk3" but "bk3" stays. The last
                // layer is never taken off, so a goal keeps its cells.
                if (!hasLayers || code[^1] - '0' + by is not (>= 1 and <= 3 and var layers)) continue;
                grid[i / size, i % size] = $"{code[..^1]}{layers}";
                changed = true;
            }
        }
        return changed;
    }

    // ---- Shapes ----

    bool Put(string form) => form switch
    {
        "taps" => PutSquares("panels", "tap", "tap"),
        "shelves" => PutSquares("panels", "shelf", "shelf"),
        "trees" => PutSquares("panels", "tree", "tree"),
        "plates" => PutSquares("belts", "@", "%"),
        "belt" => PutBelt(chance.Range(0, 2)),
        "ring" => PutBelt(2),
        "scrolls" => PutScrolls(),
        "keys" => PutKeys(),
        "butterflies" => PutButterflies(),
        "portals" => PutPortals(),
        "switches" => PutPair("sw1") && PutPair("sw1"),
        "cases" => PutPair("case_"),
        "moulds" => PutPair("mould_"),
        "gems" => PutPair("gem"),
        "funnels" => PutPair("in", above: false),
        "mixers" => PutPair("mix", above: false),
        "specials" => PutPair(chance.Pick(["h", "v", "bomb", "x"])) && PutPair(chance.Pick(["h", "v", "bomb"])),
        _ => throw new LevelException($"'{form}' in the recipe '{recipe.Words[0]}' is no shape."),
    };

    bool PutSquares(string grid, string left, string right)
    {
        // The right square begins at 7 - x, as it's two cells wide: columns 1 and 2 are mirrored
        // by 6 and 7.
        var (y, x) = (chance.Range(1, 7), chance.Range(0, 4));
        (int Y, int X, string Code)[] cells =
        [
            .. from a in new[] { 0, 1 }
               from b in new[] { 0, 1 }
               from side in new[] { (X: x, Code: left), (X: 7 - x, Code: right) }
               select (y + a, side.X + b, side.Code),
        ];
        // With x = 3 the squares would share column 4. All eight cells are checked before the
        // first is written.
        if (x == 3 || !cells.All(c => IsFree(c.Y, c.X))) return false;
        foreach (var c in cells) Grid(grid)[c.Y, c.X] = c.Code;
        return true;
    }

    // Puts something on both sides. What takes falling pieces needs free floor `above` it, what makes pieces needs it below.
    bool PutPair(string code, bool above = true)
    {
        // The column is 0 to 3, so a pair never meets in the middle. The rows leave room for the
        // neighbour at `next`.
        var (y, x, next) = (chance.Range(above ? 3 : 2, above ? 9 : 7), chance.Range(0, 4), above ? -1 : 1);
        (int Y, int X)[] cells = [(y, x), (y, size - 1 - x)];
        if (!cells.All(c => IsFree(c.Y, c.X) && IsFree(c.Y + next, c.X))) return false;
        Lay(cells, code);
        return true;
    }

    // Lays a belt: a row (0), two rows against each other (1), or a ring (2).
    bool PutBelt(int shape)
    {
        // A sketch, copied into the real grid only when the whole belt fits, so a refused belt
        // leaves nothing behind.
        var belts = new string[size, size];
        if (shape == 2)
        {
            var (left, top, bottom) = (chance.Range(0, 3), chance.Range(0, 4), chance.Range(5, 9));
            var right = size - 1 - left;
            // Each side leaves its last corner to the next one, so every corner is written once
            // and the arrows run clockwise.
            for (var x = left; x < right; x++) (belts[top, x], belts[bottom, x + 1]) = (">", "<");
            for (var y = top; y < bottom; y++) (belts[y, right], belts[y + 1, left]) = ("v", "^");
        }
        else
        {
            var y = chance.Range(2, 6);
            foreach (var (row, arrow) in shape == 1 ? new[] { (y, ">"), (y + 2, "<") } : [(y, ">")])
            {
                // The belt takes all the floor of its row, which must be at least five cells
                // without a gap. Cells 0-3 and 5-8 are 8 cells that span 9, and are refused.
                var run = Enumerable.Range(0, size).Where(x => IsFloor(row, x)).ToArray();
                if (run.Length < 5 || run[^1] - run[0] != run.Length - 1) return false;
                foreach (var x in run) belts[row, x] = arrow;
            }
        }
        // Asks `CanMove` rather than `IsFree`, so a belt may run beneath pieces that are already
        // laid.
        for (var i = 0; i < size * size; i++)
            if (belts[i / size, i % size] != null && !CanMove(i / size, i % size)) return false;
        for (var i = 0; i < size * size; i++)
            if (belts[i / size, i % size] is { } arrow) Grid("belts")[i / size, i % size] = arrow;
        return true;
    }

    bool PutScrolls()
    {
        if (chance.Range(0, 3) == 0)
        {
            // One time in three it's a single row, centred: `first` = 2 covers columns 2 to 6.
            var (row, first) = (chance.Range(1, 8), chance.Range(1, 4));
            if (Enumerable.Range(first, size - 2 * first).Any(x => !IsFree(row, x))) return false;
            for (var x = first; x < size - first; x++) Grid("scrolls")[row, x] = ">";
            return true;
        }
        // Otherwise two mirrored columns of three to five cells, within rows 1 to 7.
        var (column, top, length) = (chance.Range(0, 4), chance.Range(1, 4), chance.Range(3, 6));
        (int Y, int X)[] cells =
        [
            .. from y in Enumerable.Range(top, length)
               from side in new[] { column, size - 1 - column }
               select (y, side),
        ];
        if (!cells.All(c => IsFree(c.Y, c.X))) return false;
        foreach (var (y, side) in cells) Grid("scrolls")[y, side] = "^";
        return true;
    }

    // Keys begin high up on both sides. Wherever one could come to rest, it is collected: none gets stuck.
    bool PutKeys()
    {
        var rows = Enumerable.Range(0, size).ToArray();
        bool IsOpen(int x)
        {
            // A column is open if it has more than four floor cells, a single foot, which means no
            // gap, and nothing in it that stops a falling piece.
            var height = rows.Count(y => IsFloor(y, x));
            var feet = rows.Count(y => IsFloor(y, x) && !IsFloor(y + 1, x));
            return height > 4 && feet == 1 && rows.Count(y => CanMove(y, x)) == height;
        }
        var open = rows.Where(IsOpen).ToArray();
        if (open.Length < 4) return false;
        // Picks the open columns a quarter of the way in from either end: of nine, those at 2 and
        // 6; of four, the inner two.
        foreach (var x in new[] { open[open.Length / 4], open[^(open.Length / 4 + 1)] })
        {
            var top = rows.First(y => IsFloor(y, x));
            if (!IsFree(top, x)) return false;
            Grid("pieces")[top, x] = "key";
        }
        // Marks feet in all columns, not just the open ones, and also those above a gap.
        for (var i = 0; i < size * size; i++)
            if (CanMove(i / size, i % size) && !IsFloor(i / size + 1, i % size)) Grid("marks")[i / size, i % size] = "key";
        // The text counts columns from 1, the grids from 0.
        extra.AddRange(["spawn      keys every 2 most 3", $"keycolumns {string.Join(' ', open.Select(x => x + 1))}"]);
        return true;
    }

    bool PutButterflies()
    {
        // A column without floor gives -1, which the test for a foot below row 4 drops together
        // with the short columns.
        var feet = Enumerable.Range(0, size)
            .Select(x => (X: x, Y: Enumerable.Range(0, size).LastOrDefault(y => IsFloor(y, x), -1)))
            .Where(f => f.Y > 4 && IsFree(f.Y, f.X))
            .ToArray();
        if (feet.Length < 3) return false;
        foreach (var (x, y) in feet) Grid("marks")[y, x] = "fly";
        extra.Add("spawn      butterflies every 2 most 3");
        return true;
    }

    // What reaches the foot of some columns comes out at the top of others.
    bool PutPortals()
    {
        var columns = Enumerable.Range(0, size)
            .Select(x => (X: x, Rows: Enumerable.Range(0, size).Where(y => IsFloor(y, x)).ToArray()))
            .Where(c => c.Rows.Length > 2)
            .ToArray();
        var (ins, outs) = (columns.Where(c => c.X < 4).ToArray(), columns.Where(c => c.X > 4).ToArray());
        var pairs = Math.Min(3, Math.Min(ins.Length, outs.Length));
        if (pairs < 2) return false;
        for (var i = 0; i < pairs; i++)
        {
            // Pairs go from the outside in: on a full board the foot of column 0 leads to the top
            // of column 8, then 1 to 7 and 2 to 6. The middle column takes no part.
            var (from, to) = (ins[i], outs[^(i + 1)]);
            if (!IsFree(from.Rows[^1], from.X) || !IsFree(to.Rows[0], to.X)) return false;
            (Grid("portals")[from.Rows[^1], from.X], Grid("portals")[to.Rows[0], to.X]) = ($"i{i + 1}", $"o{i + 1}");
        }
        return true;
    }

    // ---- Cells ----

    static string[,] Plain()
    {
        var grid = new string[size, size];
        for (var i = 0; i < size * size; i++) grid[i / size, i % size] = ".";
        return grid;
    }

    /// <summary>
    /// Adds a grid when it's missing, so don't call it, or `CanMove`, while walking through
    /// `grids`. Grids that stay empty are left out by `Text`.
    /// </summary>
    string[,] Grid(string name) => grids.TryGetValue(name, out var grid) ? grid : grids[name] = Plain();
    bool IsFloor(int y, int x) => y is >= 0 and < size && x is >= 0 and < size && outline[y, x] == '#';
    /// <summary>
    /// Stones and marks don't count, as they share a cell with other things.
    /// </summary>
    bool IsFree(int y, int x) => IsFloor(y, x) && grids.All(g => g.Key is "stones" or "marks" || g.Value[y, x] == ".");
    bool CanMove(int y, int x) =>
        IsFloor(y, x) && grids["panels"][y, x] is "." && Grid("scrolls")[y, x] == "." && Grid("portals")[y, x] == ".";
    IEnumerable<(int Y, int X)> Cells(char letter) =>
        from y in Enumerable.Range(0, size)
        from x in Enumerable.Range(0, size)
        where scene[y, x] == letter && IsFloor(y, x)
        select (y, x);

    // ---- Text ----

    // Completes a header: "goal compasses *" asks for all that are on the board, "goal keys 4-6" for 4 to 6.
    // Only the latter is remembered, as `Thicken` changes how many there are.
    string Count(string header) => header.EndsWith('*') ? CountAnew(header)
        : counted.TryGetValue(header, out var known) ? known
        : counted[header] = CountAnew(header);

    /// <summary>
    /// By the header as the recipe has it. Without this, each call of `Text` would draw another
    /// number from the range.
    /// </summary>
    readonly Dictionary<string, string> counted = [];

    string CountAnew(string header)
    {
        var words = header.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        // A count has no '-', so the next step leaves it alone.
        if (words is ["goal", var name, "*"]) words[2] = $"{CountOf(name)}";
        if (words is ["goal", _, var range] && range.Contains('-'))
        {
            var (least, most) = Arguments.Range(range);
            words[2] = $"{chance.Range(least, most + 1)}";
        }
        return $"{words[0],-10} {string.Join(' ', words[1..])}";
    }

    int CountOf(string name)
    {
        // A code such as "bk3" counts as three books, so `Thicken` changes the sum.
        if (name == "books") return grids["panels"].Cast<string>().Where(static c => c.StartsWith("bk")).Sum(static c => c[2] - '0');
        var asked = Kinds.Pieces.FirstOrDefault(k => k.New?.Name == name)
            ?? throw new LevelException($"'goal {name} *' can't be counted, for no piece has that name.");
        // A compass under its cover counts like any other.
        return Grid("pieces").Cast<string>().Select(static code => Kinds.Piece(Legend.Piece(code).Kind))
            .Count(kind => kind == asked || kind?.Goal is { } goal && goal == asked.Goal);
    }

    // The outline's name, as it's written in the level's idea.
    string Place => $"the {(outline.Name.StartsWith("The ") ? outline.Name[4..] : outline.Name).ToLowerInvariant()}";

    public string[] Text(Wish wish)
    {
        List<string> text = [$"# {Name}", $"# {recipe.Idea.Replace("{it}", Place)}", "author     Moth", $"moves      {Moves}"];
        // A recipe with its own line of colours replaces this one, though `Lay` still takes its
        // letters from `Colors`.
        if (!recipe.Headers.Any(h => h.StartsWith("colors"))) text.Add($"colors     {string.Join(' ', Colors.ToCharArray())}");
        text.AddRange([.. recipe.Headers.Where(h => h.StartsWith("goal")).Select(Count)]);
        if (Jewels.Length > 0) text.Add($"goal       jewels {Jewels}");
        text.AddRange([.. recipe.Headers.Where(h => !h.StartsWith("goal")).Select(Count), .. extra]);
        if (wish.IsHard) text.Add(wish.IsSuperHard ? "superhard" : "hard");
        // Panels are written even when they're plain, because their rows show the outline.
        foreach (var name in order)
            if (grids.TryGetValue(name, out var grid) && (name == "panels" || grid.Cast<string>().Any(c => c != ".")))
                text.AddRange(["", name, .. Rows(grid)]);
        return [.. text];
    }

    IEnumerable<string> Rows(string[,] grid)
    {
        // Cells off the floor become "-" here, whatever the grid holds. Codes are padded to the
        // longest one so that columns line up.
        var codes = Enumerable.Range(0, size * size).Select(i => IsFloor(i / size, i % size) ? grid[i / size, i % size] : "-").ToArray();
        var width = codes.Max(c => c.Length);
        return codes.Chunk(size).Select(row => string.Join(' ', row.Select(c => c.PadRight(width))).TrimEnd());
    }
}

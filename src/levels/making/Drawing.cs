using Glintmoor.Game.Data;

namespace Glintmoor.Levels.Making;

/// <summary>
/// A drawing of nine rows from a text file. In an outline '#' is floor; in a scene each
/// letter stands for what a recipe puts there. Rows of five are mirrored.
/// </summary>
public sealed record Drawing(string Name, string[] Rows)
{
    const int size = 9;

    /// <summary>Blocks with an empty line between them: a name, then the rows.</summary>
    public static Drawing[] Read(string file) =>
        [.. Blocks(file).Select(block => new Drawing(block[0], [.. block[1..].Select(Whole)]).Checked())];

    internal static IEnumerable<string[]> Blocks(string file) =>
        string.Join('\n', File.ReadLines(file).Select(static line => line.TrimEnd()))
            .Split("\n\n", StringSplitOptions.RemoveEmptyEntries)
            .Select(b => b.Split('\n', StringSplitOptions.RemoveEmptyEntries))
            .Where(static b => b.Length > 0);

    /// <summary>The outline of a level that's there already.</summary>
    public static Drawing Of(LevelText level) =>
        new(level.Name, [.. level.Board.panels!.Select(p => p is PanelIds.Hole or PanelIds.Wall ? '.' : '#').Chunk(size).Select(row => new string(row))]);

    static string Whole(string row) => row.Length == size ? row : row + string.Concat(row[..^1].Reverse());

    Drawing Checked() => Rows.Length == size && Rows.All(r => r.Length == size)
        ? this
        : throw new LevelException($"The drawing '{Name}' isn't nine rows of five or nine cells.");

    public char this[int y, int x] => Rows[y][x];

    public IEnumerable<bool> Floor => Rows.SelectMany(row => row.Select(c => c == '#'));

    public Drawing Lowered(int by) => this with
    {
        Rows = [.. Enumerable.Range(0, size).Select(y => y - by is >= 0 and < size and var from ? Rows[from] : new string('.', size))],
    };

    bool IsMirrored => Rows.All(row => row.SequenceEqual(row.Reverse()));

    /// <summary>Whether a scene fits into this outline: hardly a cell may be cut off, and a slanted scene would look crooked in a mirrored outline.</summary>
    public bool Holds(Drawing scene)
    {
        const double least = .93;
        if (IsMirrored && !scene.IsMirrored) return false;
        var marked = Enumerable.Range(0, size * size).Where(i => scene[i / size, i % size] != '.').ToArray();
        return marked.Count(i => this[i / size, i % size] == '#') >= marked.Length * least;
    }

    /// <summary>How many cells each letter of a scene has on the floor of this outline.</summary>
    public Dictionary<char, int> Count(Drawing scene) =>
        Enumerable.Range(0, size * size)
            .Where(i => this[i / size, i % size] == '#')
            .GroupBy(i => scene[i / size, i % size])
            .ToDictionary(g => g.Key, g => g.Count());

    /// <summary>Scenes that follow from the outline itself: its core with a heart within it, and the lowest cells of its columns.</summary>
    public IEnumerable<Drawing> Natural()
    {
        var core = Shrunk(Rows);
        var heart = Shrunk(core);
        yield return new("Core", Drawn((y, x) => heart[y][x] == '#' ? 'a' : core[y][x] == '#' ? 'b' : '.'));
        yield return new("Feet", Drawn((y, x) => Rows[y][x] == '#' && Depth(y, x) < 2 ? 'a' : '.'));

        int Depth(int y, int x) => Enumerable.Range(y + 1, size - 1 - y).Count(below => Rows[below][x] == '#');
    }

    // The rows without the cells at their rim.
    static string[] Shrunk(string[] rows)
    {
        int[] around = [-1, 0, 1];
        bool IsFloor(int y, int x) => y is >= 0 and < size && x is >= 0 and < size && rows[y][x] == '#';
        return Drawn((y, x) => around.All(a => around.All(b => IsFloor(y + a, x + b))) ? '#' : '.');
    }

    static string[] Drawn(Func<int, int, char> cell) =>
        [.. Enumerable.Range(0, size).Select(y => string.Concat(Enumerable.Range(0, size).Select(x => cell(y, x))))];
}

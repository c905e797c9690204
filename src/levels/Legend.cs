using System.Globalization;
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Levels;

/// What one code of a grid says: a kind, a colour (0 for the bag's, 1 to 6 for a fixed one) and a number.
public readonly record struct Cell(int Kind, int Color = 0, int Number = 0);

/// The short codes of the grids. A code is a name, then a colour letter where the kind has colours, then a number where it has one.
public static class Legend
{
    public const string Colors = "rygbpo";

    /// Codes of pieces that have no kind of their own.
    public const int Vacant = -1;

    [Flags]
    enum Has { Nothing, Color = 1, Number = 2, Square = 4 }

    static readonly Dictionary<string, (int Kind, Has Has)> panels = new()
    {
        ["."] = (0, 0),
        ["-"] = (1, 0),
        ["wall"] = (2, 0),
        ["in"] = (3, 0),
        ["mix"] = (4, 0),
        ["bk"] = (6, Has.Number),
        ["sm"] = (7, Has.Number),
        ["ch"] = (8, Has.Number),
        ["cg"] = (9, Has.Number),
        ["tap"] = (BurstTap, Has.Square),
        ["cb"] = (26, Has.Color),
        ["tile"] = (27, 0),
        ["tree"] = (Tree, Has.Square),
        ["sw"] = (Switch, Has.Number),
        ["shelf"] = (Shelf, Has.Square),
        ["gem"] = (34, 0),
        ["case"] = (35, Has.Color),
        ["mould"] = (55, Has.Color),
        ["cu"] = (66, Has.Number),
        ["lamp"] = (Lamp, Has.Number),
        ["mt"] = (68, Has.Number),
    };

    static readonly Dictionary<string, (int Kind, Has Has)> pieces = new()
    {
        ["."] = (0, 0), ["-"] = (0, 0), ["0"] = (Vacant, 0), [""] = (0, Has.Color),
        ["h"] = (1, Has.Color), ["v"] = (2, Has.Color), ["bomb"] = (3, Has.Color), ["*"] = (4, 0), ["x"] = (5, Has.Color),
        ["key"] = (8, 0), ["time"] = (14, Has.Color | Has.Number), ["fly"] = (19, Has.Color), ["flask"] = (20, Has.Color),
        ["cmp"] = (26, 0), ["cmp2"] = (27, 0), ["pot"] = (28, 0), ["cry"] = (29, 0), ["helm"] = (37, 0),
        ["ice"] = (41, Has.Color), ["ice2"] = (42, Has.Color), ["iceh"] = (43, Has.Color), ["icev"] = (44, Has.Color),
    };

    public const int BurstTap = 22, Tree = 30, Switch = 31, Shelf = 33, Scroll = 65, Lamp = 67, Key = 8;

    /// The kinds that fill four cells, and their ids from the bottom left: right, up, up and right.
    public static IReadOnlyDictionary<int, int[]> Squares { get; } = new Dictionary<int, int[]>
    {
        [BurstTap] = [22, 23, 24, 25], [Tree] = [Tree, Tree, Tree, Tree], [Shelf] = [Shelf, Shelf, Shelf, Shelf],
    };

    public static Cell Panel(string code) => Read(panels, code, "panel");
    public static Cell Piece(string code) => Read(pieces, code, "piece");

    /// Such a panel's colour isn't the piece's.
    public static bool HasColor(int panel) => panels.Values.Any(p => p.Kind == panel && p.Has.HasFlag(Has.Color));

    /// Which of the two grids a code belongs to.
    public static bool IsPanel(string code) => panels.Keys.Any(name => name.Length > 1 && code.StartsWith(name));

    static Cell Read(Dictionary<string, (int Kind, Has Has)> codes, string code, string what)
    {
        if (codes.TryGetValue(code, out var plain) && code.Length > 0)
            return new(plain.Kind, 0, codes == panels && plain.Has.HasFlag(Has.Number) ? 1 : 0);
        var name = code.TrimEnd('0', '1', '2', '3', '4', '5', '6', '7', '8', '9');
        var digits = code[name.Length..];
        var color = 0;
        // The last letter may be a colour, where the name before it takes one.
        var letter = name.Length > 0 ? ("?" + Colors).IndexOf(name[^1]) : -1;
        if (letter >= 0 && codes.TryGetValue(name[..^1], out var colored) && colored.Has.HasFlag(Has.Color))
        {
            name = name[..^1];
            color = letter == 0 ? 7 : letter;
        }
        var isKnown = codes.TryGetValue(name, out var kind) && (name.Length > 0 || color > 0);
        if (!isKnown || digits.Length > 0 && !kind.Has.HasFlag(Has.Number)) throw new LevelException($"'{code}' is no {what}.");
        var number = digits.Length > 0 ? Number(digits) : kind.Has.HasFlag(Has.Number) && codes == panels ? 1 : 0;
        if (codes == panels && kind.Has.HasFlag(Has.Number) && (number < 1 || number > MostOf(kind.Kind)))
            throw new LevelException($"'{code}' has a number outside 1 to {MostOf(kind.Kind)}.");
        return new(kind.Kind, color, number);
    }

    // ---- The other way ----

    public static string WritePanel(Cell cell) => Write(panels, cell);
    public static string WritePiece(Cell cell) => cell.Kind == Vacant ? "0" : Write(pieces, cell);

    /// The first name of a kind, then its colour and its number.
    static string Write(Dictionary<string, (int Kind, Has Has)> codes, Cell cell)
    {
        var isPlain = codes == pieces && cell is { Kind: 0, Color: 0 };
        bool IsMeant((int Kind, Has Has) code) =>
            code.Kind == cell.Kind && (isPlain || codes == panels || cell.Kind != 0 || code.Has.HasFlag(Has.Color));
        var (name, kind) = codes.First(c => IsMeant(c.Value));
        var color = kind.Has.HasFlag(Has.Color) && cell.Color > 0 ? ("?" + Colors)[cell.Color % 7].ToString() : "";
        return name + color + (kind.Has.HasFlag(Has.Number) && cell.Number > 0 ? cell.Number : "");
    }

    public static int MostOf(int panel) => panel == Lamp ? 2 : Kinds.SkinCount(panel);

    /// "r25": a colour and how many.
    public static (int Color, int Count) Amount(string word, int otherwise)
    {
        var color = word.Length == 0 ? -1 : Colors.IndexOf(word[0]);
        if (color < 0) throw new LevelException($"'{word}' begins with none of the colours {Colors}.");
        if (word.Length > 1 && Colors.Contains(word[1]))
            throw new LevelException($"Colours stand apart: '{string.Join(' ', word.ToCharArray())}'.");
        return (color, word.Length == 1 ? otherwise : Number(word[1..]));
    }

    /// Sums of what levels hold stay far below the largest number there is.
    public static int Number(string word)
    {
        if (word.Length == 0 || !word.All(char.IsAsciiDigit)) throw new LevelException($"'{word}' is no number.");
        var isRead = int.TryParse(word, NumberStyles.None, CultureInfo.InvariantCulture, out var number);
        return isRead && number <= largest ? number : throw new LevelException($"'{word}' is too large.");
    }

    const int largest = 1_000_000;
}

/// Something in a level that can't be.
public sealed class LevelException(string problem) : Exception(problem);

/*
 * Checks which special piece a match creates, which cells each special clears alone or in a pair,
 * and how cleared jewels are counted. Layouts are texts whose last row is y 0, with p for purple,
 * and the constants are the piece numbers that Put takes. A test settles the board, drags or hits,
 * and calls Clear, after which emptied cells still show as gaps. Rows expands the short shapes
 * into the full text that Gaps returns.
 */
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Tests.Boards;

/// <summary>Pieces with a power: which line makes which, what each one clears, and what two of them do together.</summary>
public class SpecialTests
{
    const int Row = 1, Column = 2, Bomb = 3, Rainbow = 4, X = 5, SmallBomb = 6, SmallX = 7;

    /// <summary>
    /// Reads one digit for each coordinate, which is enough for nine by nine cells: "21" is x 2, y
    /// 1.
    /// </summary>
    static (int, int) Cell(string place) => (place[0] - '0', place[1] - '0');

    /// <summary>
    /// The jewel is dragged from the first place to the second, where the new piece must appear;
    /// null means that the cell ends up empty. In "four in a row", (2, 1) drops between (1, 0) and
    /// (3, 0), and the line piece made runs across the match. The row of five that also has three
    /// in its column shows that five wins over the T shape.
    /// </summary>
    public static TheoryData<string, string[], string, string, Type?> Shapes => new()
    {
        { "three", ["..p......", "pp......."], "21", "20", null },
        { "four in a row", ["..p......", "pp.p....."], "21", "20", typeof(VerticalPiece) },
        { "four in a column", ["p........", ".p.......", "p........", "p........"], "12", "02", typeof(HorizontalPiece) },
        { "five in a row", ["..p......", "pp.pp...."], "21", "20", typeof(SpecialFive) },
        { "five in a row, three in the column", ["..p......", "pp.pp....", "..p......", "..p......"], "23", "22", typeof(SpecialFive) },
        { "a corner", ["..p......", "..p......", "pp.p....."], "30", "20", typeof(BombPiece) },
        { "a T", ["..p......", ".p.p.....", "..p......", "..p......"], "23", "22", typeof(XPiece) },
        { "a T on its side", ["..p......", "pp.p.....", "..p......"], "31", "21", typeof(XPiece) },
    };

    [Theory]
    [MemberData(nameof(Shapes))]
    public void The_shape_of_a_match_makes_the_piece(string shape, string[] rows, string from, string to, Type? made)
    {
        using var game = TestGame.Start(TestGame.Calm(rows));
        game.Settle();
        game.Drag(Cell(from), Cell(to));
        game.Clear();
        var (x, y) = Cell(to);
        // GetType compares the exact class, so a derived piece would not do, and an empty cell
        // gives null.
        Assert.Equal((shape, made), (shape, game[x, y].PD?.GetType()));
    }

    /// <summary>
    /// The cells that one special clears, or two together. The first of two
    /// is dragged from the left onto the second, in the middle of the board.
    /// </summary>
    public static TheoryData<string, int[], string> Blasts => new()
    {
        { "row", [Row], "||||xxxxxxxxx" },
        { "column", [Column], "....x....*9" },
        { "bomb", [Bomb], "||....x....|...xxx...|..xxxxx..|...xxx...|....x...." },
        { "X", [X], "x.......x|.x.....x.|..x...x..|...x.x...|....x....|...x.x...|..x...x..|.x.....x.|x.......x" },
        { "small bomb", [SmallBomb], "|||....x....|...xxx...|....x...." },
        { "small X", [SmallX], "||..x...x..|...x.x...|....x....|...x.x...|..x...x.." },
        { "row and row", [Row, Row], "....x....|....x....|....x....|....x....|xxxxxxxxx|....x....|....x....|....x....|....x...." },
        { "row and column", [Row, Column], "....x....|....x....|....x....|....x....|xxxxxxxxx|....x....|....x....|....x....|....x...." },
        { "row and bomb", [Row, Bomb], "...xxx...|...xxx...|...xxx...|xxxxxxxxx|xxxxxxxxx|xxxxxxxxx|...xxx...|...xxx...|...xxx..." },
        { "bomb and bomb", [Bomb, Bomb], "|....x....|...xxx...|..xxxxx..|.xxxxxxx.|..xxxxx..|...xxx...|....x...." },
        { "X and row", [X, Row], "x...x...x|.x..x..x.|..x.x.x..|...xxx...|xxxxxxxxx|...xxx...|..x.x.x..|.x..x..x.|x...x...x" },
        { "X and bomb", [X, Bomb], "x...x...x|.x..x..x.|..x.x.x..|...xxx...|xxxxxxxxx|...xxx...|..x.x.x..|.x..x..x.|x...x...x" },
        { "X and X", [X, X], "x...x...x|.x..x..x.|..x.x.x..|...xxx...|xxxxxxxxx|...xxx...|..x.x.x..|.x..x..x.|x...x...x" },
        { "rainbow and rainbow", [Rainbow, Rainbow], "xxxxxxxxx*9" },
    };

    [Theory]
    [MemberData(nameof(Blasts))]
    public void Each_power_clears_its_shape(string power, int[] kinds, string shape)
    {
        // The last kind always lands on the centre, so a single special and the second of a pair
        // share (4, 4) as the middle of the expected shape. The colours differ, so that the pair
        // can't count as a match of one colour.
        var level = TestGame.Calm().Put(4, 4, kinds[^1], 'p');
        if (kinds.Length > 1) level.Put(3, 4, kinds[0], 'o');
        using var game = TestGame.Start(level);
        game.Settle();
        // A pair needs the swap to combine, whereas a single special is set off by a hit where it
        // stands.
        if (kinds.Length > 1) game.Drag((3, 4), (4, 4));
        else game.Run(() => game[4, 4].Hit());
        game.Clear();
        Assert.Equal((power, Rows(shape)), (power, game.Gaps()));
    }

    // Nine rows from a short text. Rows that it leaves out are untouched, and "*9" repeats one for all.
    static string Rows(string shape)
    {
        // For "....x....*9" the first nine characters are repeated, which gives a full column.
        var rows = shape.EndsWith("*9") ? [.. Enumerable.Repeat(shape[..9], 9)] : shape.Split('|');
        // Empty entries and rows past the end both become nine dots. "||||xxxxxxxxx" splits into
        // five entries, of which only the fifth, y 4, is marked.
        return string.Join('\n', Enumerable.Range(0, 9).Select(i => rows.ElementAtOrDefault(i) is { Length: > 0 } row ? row : "........."));
    }

    /// <summary>A rainbow clears the colour of the jewel with which it's swapped.</summary>
    [Fact]
    public void A_rainbow_takes_every_jewel_of_a_colour()
    {
        using var game = TestGame.Start(TestGame.Calm("p.......p", "..p......").Put(4, 4, Rainbow).Put(5, 4, color: 'p'));
        game.Settle();
        game.Drag((4, 4), (5, 4));
        game.Clear();
        // Top down, the fifth row holds the two swapped cells, the eighth the jewels at (0, 1) and
        // (8, 1), and the last the one at (2, 0).
        Assert.Equal(Rows("||||....xx...|||x.......x|..x......"), game.Gaps());
    }

    /// <summary>
    /// Both line kinds expect only the base class, so the converted lines may run either way.
    /// </summary>
    [Theory]
    [InlineData(Row, typeof(LinePiece)), InlineData(Column, typeof(LinePiece))]
    [InlineData(Bomb, typeof(RainbowBombPiece)), InlineData(X, typeof(RainbowXPiece))]
    public void A_rainbow_turns_the_colour_of_a_special_into_its_like_and_sets_all_off(int kind, Type like)
    {
        var level = TestGame.Calm("p.......p", "..p......").Put(4, 4, Rainbow).Put(5, 4, kind, 'p');
        // Index 4 is purple, the same index at which JewelMatchCounts is read below. The goal of
        // 50 lies far above the 4 jewels cleared, so it isn't reached.
        level.numToGet = [0, 0, 0, 0, 50, 0];
        using var game = TestGame.Start(level);
        game.Settle();
        game.Drag((4, 4), (5, 4));
        // The converted pieces exist only between the change and the burst, so they have to be
        // looked at before Clear.
        game.Wait(.5);
        (int X, int Y)[] converted = [(0, 1), (8, 1), (2, 0), (5, 4)];
        Assert.All(converted, c => Assert.IsAssignableFrom(like, game[c.X, c.Y].PD));
        game.Clear();
        Assert.All(converted, c => Assert.False(game[c.X, c.Y].IsFilled));
        // Three purple jewels and the cell at (5, 4) make 4, even where the blasts of the
        // converted pieces overlap.
        Assert.Equal(converted.Length, game.GM.JewelMatchCounts[4]);
    }

    /// <summary>Jewels are counted once, also where the piece in the middle of the match is a special itself.</summary>
    [Theory]
    [InlineData(0, 4), InlineData(Row, 3)]
    public void A_match_counts_each_jewel_once(int moved, int jewels)
    {
        // Replaces the purple jewel at (2, 1) with the kind under test; 0 keeps it an ordinary
        // one.
        var level = TestGame.Calm("..p......", "pp.p.....").Put(2, 1, moved, 'p');
        level.numToGet = [0, 0, 0, 0, 50, 0];
        using var game = TestGame.Start(level);
        game.Settle();
        game.Drag((2, 1), (2, 0));
        game.Clear();
        // The drag makes four in a row. With an ordinary jewel all 4 count; with a row special
        // only the other 3 do, and its blast along the same row must not count them again.
        Assert.Equal(jewels, game.GM.JewelMatchCounts[4]);
    }
}

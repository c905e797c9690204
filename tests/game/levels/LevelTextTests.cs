/*
 * Checks the text format of the levels, both reading and writing, and then the levels of the game
 * itself. Small texts are pieced together from Header and Grid and go through the local Read,
 * which gives a LevelText; its Errors are looked at before its Board is compared with plain arrays
 * of 81 cells. Other tests change a text, read a folder as a library or count what random boards
 * contain. The last ones hold real levels against the tutorial scripts and let them run untouched.
 * Reading a library or making a board scene needs a World that has been entered.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Levels;
using Level = Glintmoor.Game.Data.Level;

namespace Glintmoor.Game.Tests.Levels;

public class LevelTextTests
{
    const string Header = "moves 20\nstars 100 200 300\ngoal jewels r10\n";

    static LevelText Read(string text) => LevelText.Read("a.txt", text.Split('\n'));

    // Nine rows of plain cells; "3 5 CODE" puts a code into the third row, fifth place.
    static string Grid(string name, params string[] puts)
    {
        var cells = Enumerable.Repeat(".", 81).ToArray();
        // Rows and places count from 1 in a put and from 0 in the array: "2 2 bk3" goes to (2 - 1)
        // * 9 + 2 - 1 = 10. A later put on the same cell replaces the earlier one.
        foreach (var put in puts.Select(p => p.Split(' '))) cells[(int.Parse(put[0]) - 1) * 9 + int.Parse(put[1]) - 1] = put[2];
        return name + "\n" + string.Join('\n', cells.Chunk(9).Select(row => string.Join(' ', row))) + "\n";
    }

    [Fact]
    public void A_text_becomes_a_board()
    {
        var text = Read(Header
            + "goal keys 1\ncolors r30 y g b\n"
            + Grid("panels", "1 1 -", "2 2 bk3", "5 5 tap", "5 6 tap", "6 5 tap", "6 6 tap", "7 1 cbb")
            + Grid("pieces", "1 2 r", "1 3 key", "1 4 timeg7", "1 5 ?", "1 6 0", "1 7 hb")
            + Grid("stones", "9 9 3")
            + Grid("marks", "9 3 key")
            + Grid("belts", "9 4 >", "9 5 >", "9 6 >", "3 1 @", "3 2 @", "4 1 @", "4 2 @")
            + Grid("scrolls", "3 8 v", "4 8 v"));
        Assert.Empty(text.Errors);
        var board = text.Board;
        // 'r30' keeps its number, the colours without one get 20 each, and the two that aren't
        // named get 0.
        Assert.Equal([30, 20, 20, 20, 0, 0], board.normalProbability!);
        // Index 10 is row 2, place 2, where 'bk3' is split into the panel 6 and the strength 3.
        // Likewise 'cbb' at index 54 becomes the panel 26 and the colour 4.
        Assert.Equal((1, 6, 3, 26, 4), (board.panels![0], board.panels[10], board.strengths![10], board.panels[54], board.colors![54]));
        // The same word 'tap' stands in four cells, and each gets its number by its place in the
        // square: 24 and 25 above, 22 and 23 below.
        Assert.Equal([24, 25, 22, 23], new[] { 40, 41, 49, 50 }.Select(i => board.panels[i]));
        Assert.Equal([0, 8, 14, 0, 0, 1], board.pieces![1..7]);
        Assert.Equal([1, 0, 3, 7, 0, 4], board.colors[1..7]);
        // The 7 of 'timeg7' goes into fallBackTime, '0' clears startPieces for its cell, and a
        // stone written as 3 is stored as 2.
        Assert.Equal((7, false, 2), (board.fallBackTime![3], board.startPieces![5], board.backlayers![80]));
        Assert.Equal([2, 0], board.sinkerGoal!);
        Assert.Equal("""{"Type":"BEGIN","In":"LEFT","Out":"RIGHT","ImageType":"DEFAULT","PortalIndex":0}""", board.conveyorInfos![75]);
        // '@' gives no direction. The four cells are joined to a ring, whose corner at row 3,
        // place 1 is entered from below and left to the right, so it runs clockwise.
        Assert.Equal(
            """{"Type":"MIDDLE","In":"DOWN","Out":"RIGHT","ImageType":"PLATE_CLOCKWISE","PortalIndex":0}""",
            board.conveyorInfos[18]);
        Assert.Equal("""{"Type":"END","Dir":"DOWN"}""", board.magicScrollInfos![34]);
    }

    [Fact]
    public void Old_rules_stand_on_a_line_each()
    {
        // The spaces are those that LevelWriter puts out. Whole lines are compared below, so any
        // other spacing here would fail.
        string[] rules = ["rule       scoreEndsGame", "rule       specialPieces 0 2", "rule       bonusTypeIndex 3"];
        var text = Read(Header + string.Join('\n', rules));
        Assert.Empty(text.Errors);
        Assert.Equal(rules, LevelWriter.Write("", "", text.Board).Where(static l => l.StartsWith("rule")));
    }

    [Fact]
    public void Indented_lines_are_changed_where_they_stand()
    {
        string[] text = ["# A Name", "\tmoves 12", "\tstars 100 200 300", "goal jewels r10"];
        var file = Path.GetTempFileName();
        File.WriteAllLines(file, text);
        var level = LevelText.Read(file);
        level.Write("moves", "20");
        // The text has no 'difficulty' yet, so a line is added, and it has to come right after
        // 'moves' instead of at the end.
        level.Write("difficulty", "2");
        Assert.Equal([text[0], "moves      20", "difficulty 2", .. text[2..]], File.ReadAllLines(file));
        File.Delete(file);
        var after = LevelText.Read("", ["moves 20", .. text[2..]]).Board;
        // Change works on the lines in memory, where 'moves' is still 12. The tab before 'stars'
        // shows that lines without a change are passed on as they were.
        Assert.Equal([text[0], "moves      20", .. text[2..]], LevelWriter.Change(text, level.Board, after));
    }

    public static TheoryData<string, int, string> Mistakes => new()
    {
        { "moves 20\nstars 100 200 300\n", 1, "Without a goal" },
        { "moves 20\nstars 300 200 300\ngoal jewels r1", 2, "three scores" },
        { Header + "colors r y b", 4, "Too few colours" },
        { Header + "colors r90 y g b", 4, "too much of one" },
        { Header + "mix . 1 key 2\n" + Grid("panels", "1 4 mix"), 4, "At least half" },
        { Header + "colors y g b p", 3, "'jewels r' can't be reached: the header 'colors' leaves" },
        { Header + "colors rygb", 4, "Colours stand apart: 'r y g b'" },
        { Header + "colors green", 4, "'green' is none of the colours" },
        { Header + "goal keys 1", 4, "'keys' can't be reached: nothing collects them" },
        { Header + "goal compasses 4\n" + Grid("pieces", "5 5 cmp"), 4, "the board has 1 of 4, and no 'spawn compasses'" },
        { "moves 20\nstars 100 200 300\ngoal jewels r900", 3, "more than so many moves bring" },
        { Header + "moves 30", 4, "A second line of 'moves'" },
        { Header + "fuse 99999999999", 4, "'99999999999' is too large" },
        { Header + "panels\n. . . . . . . . .\n\n. . . . . . . . .", 6, "without an empty line" },
        { Header + "goal jewels y1 g1 b1 p1", 4, "5 places" },
        { Header + "goal dragons 3", 4, "'dragons' can't be collected" },
        { Header + "spawn butterflies every 1 most 4 turn 2", 4, "'spawn butterflies' has no 'turn', only every, most" },
        { Header + "wind 3", 4, "'wind' is no header" },
        { Header + "author J\uFFFDrg", 4, "save the text as UTF-8" },
        { Header + "flask 99 5", 4, "No flask gives '99'" },
        { Header + "difficulty 4", 4, "from 1 to 3" },
        { Header + "tree 0", 4, "'0' is no piece" },
        { Header + "spawn bombs every 2", 4, "need their moves: a header 'fuse'" },
        { Header + "goal stones\ngoal stones", 5, "A second line of 'goal stones'" },
        { Header + "goal jewels b5 r20", 4, "A second goal for the colour 'r'" },
        { Header + "goal books 0", 4, "a number from 1 on" },
        { Header + "goal jewels b", 4, "a number from 1 on" },
        { Header + "panels\n. . .", 5, "Row 1 of the panels has 3 cells" },
        { Header + "panels # the floor", 4, "stands alone" },
        { Header + Grid("panels", "2 3 zz"), 6, "'zz' is no panel" },
        { Header + Grid("panels", "2 3 bk6"), 6, "outside 1 to 5" },
        { Header + Grid("panels", "9 9 tap"), 13, "isn't whole" },
        { Header + Grid("panels", "4 4 bk1") + Grid("pieces", "4 4 key"), 18, "where none can" },
        { Header + Grid("panels", "4 4 -") + Grid("pieces", "4 4 r"), 18, "where there is no cell" },
        { Header + Grid("panels", "4 4 sw1"), 8, "Switch funnel 1 is alone" },
        { Header + Grid("panels", "9 3 wall") + Grid("marks", "9 3 fly"), 23, "No butterfly" },
        { Header + Grid("panels", "9 3 tile") + Grid("marks", "9 3 fly"), 23, "No butterfly" },
        { Header + Grid("panels", [.. Enumerable.Range(1, 9).Select(x => $"4 {x} wall")]), 9, "No jewel ever falls to this cell" },
        { Header + Grid("portals", "9 3 i1", "1 3 o1"), 1, "No jewel ever falls to this cell in column 3" },
        { Header + Grid("portals", "9 3 i1"), 13, "one way in and one way out" },
        { Header + Grid("portals", "9 3 i0"), 13, "from 1 on" },
        { Header + Grid("panels", "7 3 -") + Grid("portals", "6 3 i1", "1 4 o1"), 20, "would take the jewel as well" },
        { Header + Grid("belts", "3 3 >", "3 5 <", "3 4 ^", "2 4 ^"), 7, "Two belts" },
        { Header + Grid("belts", "3 3 >"), 7, "at least two cells" },
        { Header + Grid("belts", "3 3 >4", "3 4 >"), 7, "Belt 4 needs" },
        { Header + Grid("panels", [.. Enumerable.Range(1, 9).Select(x => $"1 {x} wall")]), 1, "No column lets new jewels in" },
    };

    [Theory]
    [MemberData(nameof(Mistakes))]
    public void A_mistake_is_shown_where_it_stands(string text, int line, string problem)
    {
        // Single fails on a second error too, so each text must be right in everything else and
        // its mistake may not draw others after it.
        var error = Assert.Single(Read(text).Errors);
        Assert.StartsWith($"a.txt({line}): error LEVEL:", error);
        Assert.Contains(problem, error);
    }

    [Theory]
    [InlineData("003", "Level 002 is missing")]
    [InlineData("2", "has a name like '021.txt'")]
    public void A_gap_between_the_levels_is_found(string second, string problem)
    {
        using var world = new World();
        using var inside = world.Enter();
        var folder = Directory.CreateTempSubdirectory();
        try
        {
            var theme = folder.CreateSubdirectory("moor").FullName;
            // Header alone is a whole level, so only the name of the second file is left to
            // complain about: '003' leaves a gap after 001, and '2' hasn't three digits.
            foreach (var name in new[] { "001", second }) File.WriteAllText(Path.Combine(theme, name + ".txt"), Header);
            File.WriteAllText(Path.Combine(theme, "theme.txt"), "episode 2 Lantern Gate");
            Assert.Contains(problem, Assert.Single(LevelLibrary.Read(folder.FullName).Errors));
        }
        finally { folder.Delete(true); }
    }

    /// <summary>`RandomLevels` must try everything that the checks allow: each kind on at least one board of twenty.</summary>
    [Fact]
    public void Random_boards_hold_every_kind()
    {
        const int boards = 400;
        var (source, panels, pieces) = (new RandomLevels(5), new Dictionary<int, int>(), new Dictionary<int, int>());
        for (var i = 0; i < boards; i++)
        {
            var board = source.Next();
            // Distinct counts a kind once for each board, however often it lies there. The bounds
            // below therefore mean boards: at least 400 / 20 = 20 and at most 400.
            foreach (var kind in board.panels!.Distinct()) panels[kind] = panels.GetValueOrDefault(kind) + 1;
            foreach (var kind in board.pieces!.Distinct()) pieces[kind] = pieces.GetValueOrDefault(kind) + 1;
        }
        // A kind that never came isn't in the dictionary and counts as 0, so it fails the range
        // instead of being passed over.
        void Occur(IEnumerable<Kind> kinds, Dictionary<int, int> seen, int[] besides) => Assert.All(
            kinds.Select(static k => k.Id).Except(besides),
            kind => Assert.InRange(seen.GetValueOrDefault(kind), boards / 20, boards));
        Occur(Kinds.Panels, panels, besides: [PanelIds.PortalIn, PanelIds.PortalOut]);
        Occur(Kinds.Pieces, pieces, besides: [PieceIds.RainbowBomb, PieceIds.RainbowCross]);
    }

    [Fact]
    public void Every_lesson_finds_what_it_speaks_of()
    {
        using var world = new World();
        using var inside = world.Enter();
        var road = LevelLibrary.Read(Assets.Folder("levels")).Themes[0].Levels;
        for (var number = 1; number <= road.Length; number++)
            foreach (var phase in TutorialScripts.Find(number)?.Phases ?? [])
            {
                var board = road[number - 1].Board;
                // Y counts from the bottom row, but the board starts at the top: X 2, Y 0 gives 8
                // * 9 + 2 = 74, the third place of row 9. A phase without cells gives an empty
                // array, which passes the next check.
                int[] cells = [.. (phase.blks ?? []).Select(static cell => (8 - cell.Y) * 9 + cell.X)];
                Assert.All(cells, cell => Assert.False(board.panels![cell] is PanelIds.Hole or PanelIds.Wall, $"Level {number} has no cell {cell}."));
                Assert.True(phase.shows is not { } thing || Holds(board, cells, thing, phase.showsAround), $"Level {number}: {phase.shows?.Name}");
                Assert.True(phase.jewels.Length == 0 || HasJewels(board, cells, phase.jewels), $"Level {number}: {phase.jewels}");
            }
    }

    /// <summary>
    /// With isAround one of the cells is enough, and without cells the answer is no. Otherwise all
    /// the cells must hold the thing or, if there are none, any cell of the whole board.
    /// </summary>
    static bool Holds(Level.GameData board, int[] cells, Novelty thing, bool isAround)
    {
        bool Has(int cell) => Kinds.At(board, cell).Contains(thing);
        return isAround ? cells.Any(Has) : cells.Length > 0 ? cells.All(Has) : Enumerable.Range(0, 81).Any(Has);
    }

    /// <summary>
    /// Letters belong to the cells in their order, and equal letters must lie on one colour: 'aab'
    /// on the colours 1, 1, 3 gives two pairs for two letters and passes, while 1, 2, 3 gives three
    /// pairs and fails. A capital also needs a number above 0 in numToGet. Zip stops at the shorter
    /// side, so the lengths are compared as well.
    /// </summary>
    static bool HasJewels(Level.GameData board, int[] cells, string letters)
    {
        var colors = cells.Zip(letters, (cell, letter) => (Letter: letter, Color: board.colors![cell])).Distinct().ToList();
        return cells.Length == letters.Length
            && colors.All(c => c.Color is > 0 and < 7 && (char.IsLower(c.Letter) || board.numToGet![c.Color - 1] > 0))
            && colors.Select(static c => c.Letter).Distinct().Count() == colors.Count;
    }

    [Fact]
    public void No_level_moves_before_the_player_does()
    {
        using var world = new World(new WorldOptions { Seed = 3 });
        using var inside = world.Enter();
        var manager = BoardScene.Make();
        foreach (var file in Directory.GetFiles(Path.Combine(Assets.Folder("levels"), "grassland"), "???.txt"))
        {
            manager.Reset(new Level(LevelText.Read(file).Board));
            manager.StartGame();
            world.Tick(200);
            // Nobody swaps anything during the ticks, so a score would come from the board itself,
            // as when jewels match from the start.
            Assert.True(manager.Score == 0, file);
        }
    }
}

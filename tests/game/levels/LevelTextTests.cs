using Glintmoor.Engine;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Levels;
using Level = Glintmoor.Game.Data.Level;

namespace Glintmoor.Game.Tests.Levels;

public class LevelTextTests
{
    const string Header = "moves 20\nstars 100 200 300\ngoal jewels r10\n";

    static LevelText Read(string text) => LevelText.Read("a.txt", text.Split('\n'));

    /// Nine rows of plain cells; "3 5 CODE" puts a code into the third row, fifth place.
    static string Grid(string name, params string[] puts)
    {
        var cells = Enumerable.Repeat(".", 81).ToArray();
        foreach (var put in puts.Select(p => p.Split(' '))) cells[(int.Parse(put[0]) - 1) * 9 + int.Parse(put[1]) - 1] = put[2];
        return name + "\n" + string.Join('\n', cells.Chunk(9).Select(row => string.Join(' ', row))) + "\n";
    }

    [Fact]
    public void A_text_becomes_a_board()
    {
        var text = Read(Header + "goal keys 1\ncolors r30 y g b\n" + Grid("panels", "1 1 -", "2 2 bk3", "5 5 tap", "5 6 tap", "6 5 tap", "6 6 tap", "7 1 cbb")
            + Grid("pieces", "1 2 r", "1 3 key", "1 4 timeg7", "1 5 ?", "1 6 0", "1 7 hb") + Grid("stones", "9 9 3") + Grid("marks", "9 3 key")
            + Grid("belts", "9 4 >", "9 5 >", "9 6 >", "3 1 @", "3 2 @", "4 1 @", "4 2 @") + Grid("scrolls", "3 8 v", "4 8 v"));
        Assert.Empty(text.Errors);
        var board = text.Board;
        Assert.Equal([30, 20, 20, 20, 0, 0], board.normalProbability!);
        Assert.Equal((1, 6, 3, 26, 4), (board.panels![0], board.panels[10], board.strengths![10], board.panels[54], board.colors![54]));
        Assert.Equal([24, 25, 22, 23], new[] { 40, 41, 49, 50 }.Select(i => board.panels[i]));
        Assert.Equal([0, 8, 14, 0, 0, 1], board.pieces![1..7]);
        Assert.Equal([1, 0, 3, 7, 0, 4], board.colors[1..7]);
        Assert.Equal((7, false, 2), (board.fallBackTime![3], board.startPieces![5], board.backlayers![80]));
        Assert.Equal([2, 0], board.sinkerGoal!);
        Assert.Equal("""{"Type":"BEGIN","In":"LEFT","Out":"RIGHT","ImageType":"DEFAULT","PortalIndex":0}""", board.conveyorInfos![75]);
        Assert.Equal("""{"Type":"MIDDLE","In":"DOWN","Out":"RIGHT","ImageType":"PLATE_CLOCKWISE","PortalIndex":0}""", board.conveyorInfos[18]);
        Assert.Equal("""{"Type":"END","Dir":"DOWN"}""", board.magicScrollInfos![34]);
    }

    public static TheoryData<string, int, string> Mistakes => new()
    {
        { "moves 20\nstars 100 200 300\n", 1, "Without a goal" },
        { "moves 20\nstars 300 200 300\ngoal jewels r1", 2, "three scores" },
        { Header + "colors r y b", 4, "Too few colours" },
        { Header + "colors r90 y g b", 4, "too much of one" },
        { Header + "mix . 1 key 2\n" + Grid("panels", "1 4 mix"), 4, "At least half" },
        { Header + "colors y g b p", 3, "'jewels r' can't be reached" },
        { Header + "goal keys 1", 4, "'keys' can't be reached" },
        { Header + "goal jewels r1 y1 g1 b1 p1", 4, "5 places" },
        { Header + "goal dragons 3", 4, "'dragons' can't be collected" },
        { Header + "wind 3", 4, "'wind' is no header" },
        { Header + "panels\n. . .", 5, "Row 1 of the panels has 3 cells" },
        { Header + Grid("panels", "2 3 zz"), 6, "'zz' is no panel" },
        { Header + Grid("panels", "2 3 bk6"), 6, "outside 1 to 5" },
        { Header + Grid("panels", "9 9 tap"), 13, "isn't whole" },
        { Header + Grid("panels", "4 4 bk1") + Grid("pieces", "4 4 key"), 18, "where none can" },
        { Header + Grid("portals", "3 3 i1"), 7, "one way in and one way out" },
        { Header + Grid("belts", "3 3 >", "3 5 <", "3 4 ^", "2 4 ^"), 7, "Two belts" },
        { Header + Grid("belts", "3 3 >"), 7, "at least two cells" },
        { Header + Grid("belts", "3 3 >4", "3 4 >"), 7, "Belt 4 needs" },
        { Header + Grid("panels", [.. Enumerable.Range(1, 9).Select(x => $"1 {x} wall")]), 1, "No column lets new jewels in" },
    };

    [Theory]
    [MemberData(nameof(Mistakes))]
    public void A_mistake_is_shown_where_it_stands(string text, int line, string problem)
    {
        var error = Assert.Single(Read(text).Errors);
        Assert.StartsWith($"a.txt({line}): error LEVEL:", error);
        Assert.Contains(problem, error);
    }

    [Fact]
    public void A_gap_between_the_levels_is_found()
    {
        using var world = new World();
        using var inside = world.Enter();
        var folder = Directory.CreateTempSubdirectory();
        try
        {
            var theme = folder.CreateSubdirectory("moor").FullName;
            foreach (var name in new[] { "001", "003" }) File.WriteAllText(Path.Combine(theme, name + ".txt"), Header);
            File.WriteAllText(Path.Combine(theme, "theme.txt"), "episode 2 Lantern Gate");
            Assert.Contains("Level 002 is missing", Assert.Single(LevelLibrary.Read(folder.FullName).Errors));
        }
        finally { folder.Delete(true); }
    }

    /// They come from the checks alone, and try everything there is.
    [Fact]
    public void Random_boards_hold_every_kind()
    {
        const int boards = 400;
        var (source, panels, pieces) = (new RandomLevels(5), new Dictionary<int, int>(), new Dictionary<int, int>());
        for (var i = 0; i < boards; i++)
        {
            var board = source.Next();
            foreach (var kind in board.panels!.Distinct()) panels[kind] = panels.GetValueOrDefault(kind) + 1;
            foreach (var kind in board.pieces!.Distinct()) pieces[kind] = pieces.GetValueOrDefault(kind) + 1;
        }
        Assert.All(Kinds.KnownPanels.Except([56, 57]), kind => Assert.InRange(panels.GetValueOrDefault(kind), boards / 20, boards));
        Assert.All(Kinds.KnownPieces.Except([6, 7]), kind => Assert.InRange(pieces.GetValueOrDefault(kind), boards / 20, boards));
    }

    /// What the lessons of these levels point at. The same letter is the same colour; a colon begins the next lesson's cells.
    [Theory]
    [InlineData(1, "a36 a56 a45 b46")]
    [InlineData(2, "a27 a37 b47 a57 a46 a48 c84 d85 c86 c87 c75 c65")]
    [InlineData(3, "a28 a38 a58 a68 a47 b48")]
    public void The_first_lessons_find_their_jewels(int level, string cells)
    {
        var board = LevelText.Read(Path.Combine(Assets.Folder("levels"), "grassland", $"{level:D3}.txt")).Board;
        var colors = cells.Split(' ').Select(c => (c[0], board.colors![(8 - (c[2] - '0')) * 9 + c[1] - '0'])).Distinct().ToList();
        Assert.All(colors, c => Assert.InRange(c.Item2, 1, 6));
        Assert.Equal(colors.Select(c => c.Item1).Distinct().Count(), colors.Count);
    }

    [Fact]
    public void No_level_moves_before_the_player_does()
    {
        using var world = new World(new WorldOptions { Seed = 3 });
        using var inside = world.Enter();
        var manager = BoardScene.Make();
        foreach (var file in Directory.GetFiles(Path.Combine(Assets.Folder("levels"), "grassland"), "0*.txt"))
        {
            manager.Reset(new Level(LevelText.Read(file).Board));
            manager.StartGame();
            world.Tick(200);
            Assert.True(manager.Score == 0, file);
        }
    }
}

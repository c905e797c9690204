/*
 * Checks the sheet client and the catalogue's export against services that keep their data in a
 * temporary folder. Service and world are built on the same folder, and the world reaches the
 * services through services.Net, so a test can ask through the client and then read the written
 * files directly. Sheet calls are tasks that Get brings to an end by ticking the world. The later
 * tests save a small catalogue, pack it into the game's file, and export it as a table whose rows
 * are compared cell by cell.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools.Sheets;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Devtools;

public sealed class SheetTests : IDisposable
{
    /// <summary>
    /// Shared by the services and the world; the tests also look below it for the CSV files.
    /// </summary>
    readonly string home = Directory.CreateTempSubdirectory("glintmoor-sheets").FullName;
    readonly GlintmoorServices services;
    readonly World world;

    public SheetTests()
    {
        services = new(new ServicesOptions { Folder = home });
        world = new World(new WorldOptions { DataFolder = home, Net = services.Net, Services = services.Settings });
    }

    /// <summary>
    /// The world goes first because it was built on the services' Net and Settings, and the folder
    /// goes last, when its two users are gone.
    /// </summary>
    public void Dispose()
    {
        world.Dispose();
        services.Dispose();
        Directory.Delete(home, true);
    }

    /// <summary>
    /// Blocking on the task would stop the thread that has to tick the world, so the loop ticks
    /// until the task is complete. GetResult then rethrows the task's own exception, unwrapped,
    /// which the ThrowsAny checks rely on.
    /// </summary>
    T Get<T>(Func<GoogleSheetManager, Task<T>> ask) => world.Run(() =>
    {
        var answer = ask(new("plays"));
        while (!answer.IsCompleted) World.Current.Tick();
        return answer.GetAwaiter().GetResult();
    });

    [Fact]
    public void Every_order_does_what_it_says()
    {
        // The name is full of characters with a meaning elsewhere: # and & in a URL, /../ in a
        // path, the quote in CSV and JSON. A step that forgets to escape it would miss the sheet
        // or leave the folder.
        const string name = "Glintmoor:20261223#1&a/../b@\"me\"", other = "second";
        Assert.False(Get(s => s.HasSheet(name)));
        // CreateSheetIfNotExist meets a sheet that is already there and must accept it, whereas a
        // second CreateSheet has to throw.
        _ = (Get(s => s.CreateSheet(name)), Get(s => s.CreateSheetIfNotExist(name)), Get(s => s.CreateSheetIfNotExist(other)));
        // Rows count from 1, so an empty sheet has 0 as its last row and 1 as its first empty one.
        Assert.Equal((true, 0, 1), (Get(s => s.HasSheet(name)), Get(s => s.GetLastRow(name)), Get(s => s.GetFirstEmptyRow(name))));
        Assert.ThrowsAny<Exception>(() => Get(s => s.CreateSheet(name)));
        // Starts at row 2, column 2, so the six values fill columns 2 to 4 of rows 2 and 3; the
        // null is read back as an empty string.
        Get(s => s.SetRange(name, 2, 2, new[,] { { "a", "b,\"c\"", null }, { "d\ne", "ü", "f" } }));
        // A text that begins with = must come back as written and not as a computed 2.
        Get(s => s.SetRow(name, 1, 1, ["=1+1 & %", null, "h"]));
        Get(s => s.SetColumn(name, 2, 1, ["i", "j"]));
        // Nothing is written to row 4, yet it has to appear as a blank row because row 5 is in
        // use.
        Get(s => s.SetValue(name, 5, 1, "k"));
        Get(s => s.SetColor(name, 1, 1, 3, 1, "#ffcc00"));
        string[,] whole =
        {
            { "=1+1 & %", "", "h", "" },
            { "i", "a", "b,\"c\"", "" },
            { "j", "d\ne", "ü", "f" },
            { "", "", "", "" },
            { "k", "", "", "" },
        };
        // The widest row ends at column 4, with "f", and the shorter rows are padded to that
        // width.
        Assert.Equal(whole, Get(s => s.GetDataRange(name)));
        // Row 2, column 3, then two rows and two columns.
        Assert.Equal(new[,] { { "b,\"c\"", "" }, { "ü", "f" } }, Get(s => s.GetRange(name, 2, 3, 2, 2)));
        Assert.Equal(["j", "d\ne"], Get(s => s.GetRow(name, 3, 1, 2))!);
        Assert.Equal(["i", "j", ""], Get(s => s.GetColumn(name, 2, 1, 3))!);
        Assert.Equal(("k", 5), (Get(s => s.GetValue(name, 5, 1))!.value, Get(s => s.GetLastRow(name))));
        Assert.Equal([name, other], Get(s => s.GetSheetNames())!);
        var files = Directory.GetFiles(Path.Combine(home, "services", "sheets"), "*", SearchOption.AllDirectories);
        // The direct parent is still "plays", so the /../ in the name has not moved a file to
        // another folder.
        Assert.All(files, f => Assert.Equal("plays", Path.GetFileName(Path.GetDirectoryName(f))));
        Get(s => s.DeleteSheetIfExist(name));
        Assert.Equal([other], Get(s => s.GetSheetNames())!);
        // Accepts no answer or an empty range, but not a cell with an empty string.
        Assert.Null(Get(s => s.GetDataRange("second"))?.Cast<string>().FirstOrDefault());
    }

    [Fact]
    public void An_answer_that_cannot_be_read_is_none_and_a_refusal_is_a_failure()
    {
        Get(s => s.CreateSheet("a"));
        // One damaged answer for each of the next two calls: SetRow turns it into null, HasSheet
        // into an exception.
        services.Faults.Next(Fault.Damaged, "/macros", times: 2);
        Assert.Null(Get(s => s.SetRow("a", 1, 1, ["x"])));
        Assert.ThrowsAny<Exception>(() => Get(s => s.HasSheet("a")));
        Assert.ThrowsAny<Exception>(() => Get(s => s.GetRow("nowhere", 1, 1, 1)));
        Assert.ThrowsAny<Exception>(() => Get(s => s.GetRow("a", 0, 1, 1)));
        // 1000 times 2,000,000,000 cells is far beyond an int, so the size has to be refused
        // rather than wrap around.
        Assert.ThrowsAny<Exception>(() => Get(s => s.GetRange("a", 1, 1, 1000, 2_000_000_000)));
    }

    // ---- The catalogue and its table ----

    sealed class Boards(params Level.GameData[] boards) : Level.IGameDataLoader
    {
        /// <summary>
        /// The index counts from 1 and the theme is ignored; with no text version to offer,
        /// LoadFromText returns null.
        /// </summary>
        public Level.GameData? LoadFromBinary(string themeId, int index) => boards[index - 1];
        public Level.GameData? LoadFromText(string themeId, int index) => null;
    }

    /// <summary>
    /// Builds a new Root at each use, so a test may change its copy. The null among the levels is
    /// deliberate input for the table.
    /// </summary>
    static Root Catalogue => new()
    {
        gameData = new GameData { key = "game" },
        themes = [new Theme
        {
            key = "road",
            id = "road",
            levels = [new Level { key = "road.1" }, null!, new Level { key = "road.3" }],
            episodes = [new Episode { key = "one", count = "3" }],
        }],
    };

    [Fact]
    public void The_catalogue_is_the_same_as_text_and_as_the_games_file() => world.Run(() =>
    {
        // With no catalogue saved yet, packing must leave no file behind.
        PackageManager.GenerateBinary();
        Assert.False(File.Exists(PackageManager.BinaryFile));
        var root = Catalogue;
        root.themes[0].levels = [.. root.themes[0].levels.Where(static l => l != null)];
        PackageManager.SaveDataRoot(root);
        PackageManager.SaveMaxLevel(120);
        // The answer is the number of levels left, 2, and not the saved 120, which turns up below
        // as the episode's count in place of "3".
        Assert.Equal(2, new PackageManager().LoadMaxLevel());
        PackageManager.GenerateBinary();
        var packed = File.ReadAllBytes(PackageManager.BinaryFile);
        var read = DataBuilder.Decode<Root>(packed).themes.Single();
        Assert.Equal(("road", "120", "road.3"), (read.id, read.episodes[0].count, read.levels[1].key));
        Assert.True(packed.Length > DataBuilder.Encode(DataBuilder.Decode<Root>(packed)).Length);
        Assert.Equal("Root.bin.bytes", Path.GetFileName(PackageManager.BinaryFile));
        Assert.Single(Directory.GetFiles(Path.GetDirectoryName(PackageManager.BinaryFile)!));
    });

    [Fact]
    public void The_table_has_a_row_for_each_level_and_54_columns()
    {
        static int[] All(int value) => [.. Enumerable.Repeat(value, 81)];
        // Three of the four probabilities are above zero, hence Color=3. The zero in numToGet is
        // skipped, so 8 becomes the second mission.
        var plain = new Level.GameData
        {
            author = "Wren",
            panels = All(0),
            pieces = All(0),
            backlayers = All(-1),
            scoreToReach = [1, 2, 3],
            allowedMoves = 20,
            normalProbability = [10, 0, 10, 5],
            isClearNormalBlockGame = true,
            numToGet = [12, 0, 8],
        };
        var rich = new Level.GameData
        {
            panels = All(1),
            pieces = All(0),
            backlayers = All(-1),
            scoreToReach = [1, 2, 3],
            isHardLevel = true,
            isClearIceBrickGame = true,
            isClearUnderLayerGame = true,
        };
        // Clears columns 2 to 6 and rows 1 to 7 of the 9 by 9 board, which gives the expected
        // width of 5 and height of 7.
        for (var i = 0; i < 81; i++)
            if (i % 9 is >= 2 and <= 6 && i / 9 is >= 1 and <= 7) rich.panels[i] = 0;
        rich.pieces[20] = 41;
        rich.pieces[21] = 42;
        rich.pieces[22] = 1;
        rich.panels[23] = 22;
        rich.backlayers[20] = 2;
        rich.backlayers[21] = 0;
        (rich.portalTypes, rich.conveyorInfos) = ([1, 2, 1], ["", "{\"ImageType\":\"PLATE_CLOCKWISE\"}", "{}"]);
        world.Run(() =>
        {
            Level.SetGameDataLoader(new Boards(plain, rich));
            PackageManager.SaveDataRoot(Catalogue);
        });
        // Get serves here just to tick the world while the export runs; its sheet client is not
        // used.
        Get(async _ =>
        {
            await PackageManager.AsyncExportLevelsToSpreadSheet();
            return true;
        });
        var text = File.ReadAllLines(Path.Combine(home, "services", "sheets", "levels", "default.csv"));
        // The titles and three more lines, as many as the catalogue has level slots with the null
        // one counted.
        Assert.Equal(4, text.Length);
        Assert.All(text, static line => Assert.Equal(54, line.Split(',').Length));
        var titles = text[0].Split(',');
        // Leaves out empty cells, so the expected text also states which columns must stay empty.
        string Row(int row)
        {
            var cells = titles.Zip(text[row].Split(',')).Where(static c => c.Second.Length > 0);
            return string.Join(' ', cells.Select(static c => $"{c.First}={c.Second}"));
        }
        Assert.Equal(
            "Level=1 Author=Wren Hard=false Star1=1 Star2=2 Star3=3 Move=20 Color=3 Board_Width=9 Board_Height=9 "
                + "Mission1_name=NORMAL_PIECE Mission1_Count=12 Mission2_name=NORMAL_PIECE Mission2_Count=8",
            Row(1));
        // The two mission counts repeat the board's own totals. The 4 shades fit backlayers 2 and
        // 0 counted as (2+1)+(0+1), with -1 as none. Two of the three portal types are 1, and the
        // empty conveyor text counts for nothing while "{}" counts as a normal one.
        Assert.Equal(
            "Level=2 Hard=true Star1=1 Star2=2 Star3=3 Move=0 Color=0 Board_Width=5 Board_Height=7 "
                + "Mission1_name=NORMAL_SHADE Mission1_Count=4 Mission2_name=MOVABLE_MATCH_LOCK Mission2_Count=3 "
                + "LINE_PIECE=1 NORMAL_SHADE=4 ENTRANCE_PORTAL=2 CLOCKWISE_CONVEYOR=1 NORMAL_CONVEYOR=1 HIT_ALL_PIECE=1 "
                + "MOVABLE_MATCH_LOCK=3",
            Row(2));
    }
}

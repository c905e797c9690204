/*
 * Checks that the level editor and the text form of a level agree: a board that is loaded, painted
 * or changed can be written and read back without loss, or its fault is marked. The tests that
 * open the editor work on copies. `Copy` puts the chosen texts into a temporary folder,
 * `LevelDesk.Lend` points the editor there, and only then is the page opened. Brushes are used by
 * setting `LEHelper.CurrentItem`, entering cells and ending the stroke. The outcome is then read
 * from the cells, from the page's `Sheet` and `Faults`, or from the saved files.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Devtools.Editor;
using Glintmoor.Game.Shell;
using Glintmoor.Levels;
using static Glintmoor.Game.Boards.Engine.ConveyorControl;
using Level = Glintmoor.Game.Data.Level;

namespace Glintmoor.Game.Tests.Levels;

/// <summary>
/// xUnit makes a new instance for each test, so no test sees the world or the folder of another.
/// </summary>
public sealed class LevelEditorTests : IDisposable
{
    readonly World world = new(new WorldOptions { Seed = 5, Arguments = ["--developer"] });
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory();

    public void Dispose()
    {
        // The world goes first, so that nothing in it still works with the folder when that is
        // deleted.
        world.Dispose();
        folder.Delete(true);
    }

    /// <summary>
    /// The pattern leaves out files with longer names. What remains is named by number, which the
    /// saving test relies on when it parses the names.
    /// </summary>
    static string[] Texts => [.. Directory.GetFiles(Assets.Folder("levels"), "???.txt", SearchOption.AllDirectories)];

    // Opens the editor's page with copies of `levels`.
    LevelEditorPage Open(params string[] levels)
    {
        Copy(levels);
        return Open();
    }

    void Copy(string[] levels)
    {
        foreach (var level in levels)
        {
            // The path below `levels` is kept, because the folder's name is the theme's id:
            // "grassland/021.txt" stays in "grassland".
            var copy = Path.Combine(folder.FullName, "levels", Path.GetRelativePath(Assets.Folder("levels"), level));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            // This throws if the copy already exists, so a test copies a text once.
            File.Copy(level, copy);
        }
    }

    /// <summary>
    /// Opens the page on whatever `Copy` has put into the folder before. The callers run it inside
    /// a world.
    /// </summary>
    LevelEditorPage Open()
    {
        Startup.Prepare(with: Toolbox.Bring);
        // The folder has to be lent before the page is made and entered, or the editor would start
        // without the copies.
        LevelDesk.Lend(Path.Combine(folder.FullName, "levels"));
        var page = Templates.Make("LevelEditorPage", null)!.Require<LevelEditorPage>();
        // The page comes straight from its template and not by way of a page change, so the test
        // itself tells it that it's being entered.
        page.OnWillEnter(null);
        return page;
    }

    [Fact]
    public void Each_board_can_be_said_anew()
    {
        using var inside = world.Enter();
        foreach (var file in Texts)
        {
            var old = LevelText.Read(file);
            // Both sides of the comparison are brought into the normal form, so two ways to store
            // the same board don't count as a difference.
            var text = LevelWriter.Write(old.Name, old.Idea, LevelEditorPage.Normal(old.Board));
            // The board is read from the text just written. The path only says which level it is.
            var read = LevelText.Read(file, text);
            Assert.True(read.Errors.Count == 0, string.Join('\n', read.Errors));
            Assert.True(LevelEditorPage.CompareLevelGameData(LevelEditorPage.Normal(old.Board), LevelEditorPage.Normal(read.Board)), file);
        }
    }

    [Fact]
    public void Opening_and_saving_a_level_leaves_its_text_alone() => world.Run(() =>
    {
        var page = Open(Texts);
        foreach (var file in Texts)
        {
            var (theme, number) = (Path.GetFileName(Path.GetDirectoryName(file))!, int.Parse(Path.GetFileNameWithoutExtension(file)));
            page.Load(theme, number);
            // Loading alone mustn't count as a change, even if the board was brought into another
            // form on the way.
            Assert.False(page.IsChanged, file);
            page.Save();
            var copy = Path.Combine(folder.FullName, "levels", theme, Path.GetFileName(file));
            // Bytes are compared, not lines, so changed line ends or a changed encoding would be
            // found, too.
            Assert.True(File.ReadAllBytes(file).AsSpan().SequenceEqual(File.ReadAllBytes(copy)), file);
        }
    });

    [Fact]
    public void Saving_changes_only_the_lines_whose_meaning_does() => world.Run(() =>
    {
        const int number = 51;
        var page = Open([.. Texts.Where(t => t.Contains("grassland"))]);
        var file = Path.Combine(folder.FullName, "levels", "grassland", $"{number:D3}.txt");
        var before = File.ReadAllLines(file);
        page.Load("grassland", number);
        Paint(page, "Key", (4, 4));
        Paint(page, "Cage", (4, 4), (5, 4));
        page.winningConditions.allowedMoves++;
        page.Idea = "Each move turns them.";
        page.Save();
        var after = File.ReadAllLines(file);
        // Lines are compared by their place, so this also relies on saving to add no line. Cells 4
        // and 5 of the row, counted from 0, have got the cage, and cell 4 has got the key.
        Assert.Equal(
            ["# Each move turns them.", "moves      29", "- . . . cg1 cg1 . . -", "-   cmp .   .   key .   .   cmp -"],
            after.Where((line, i) => line != before[i]));
        Assert.False(page.IsChanged);

        // A board that the build would refuse isn't saved. It stays on the screen with its fault marked.
        Paint(page, "Way in", (2, 0));
        page.Save();
        Assert.Equal(after, File.ReadAllLines(file));
        // Cells are numbered by rows of nine, beginning with the row y = 8. So 74 is 8 * 9 + 2,
        // which is the cell (2, 0) that was just painted.
        Assert.Contains(page.Faults, f => f.Cell == 74);
        // The way in now has its way out. Without it the draft saved below would have an error.
        Paint(page, "Way out", (5, 8));

        // A draft that somebody has given a name isn't one of the editor's.
        var drafts = Directory.CreateDirectory(Path.Combine(folder.FullName, "drafts")).FullName;
        File.Copy(file, Path.Combine(drafts, "fox.txt"));
        page.SaveNew();
        // The editor has moved on to the new draft. It gets number 1, since "fox.txt" takes up no
        // number.
        Assert.Equal((LevelTexts.Drafts, 1, false), (page.conditions.themeID, page.LevelIdx, page.IsChanged));
        Assert.Single(LevelTexts.Current!.Shelves[^1].Levels);
        // The drafts lie beside `levels` and not in it, so the library that is read from there
        // knows nothing of them.
        Assert.Equal("grassland", Assert.Single(LevelLibrary.Read(Path.Combine(folder.FullName, "levels")).Themes).Theme.id);
        Assert.Empty(LevelText.Read(Path.Combine(drafts, "001.txt")).Errors);

        // Once the only draft has been moved into its theme, other levels can still be chosen.
        File.Delete(Path.Combine(drafts, "001.txt"));
        ((Button)page.Object.FindAnywhere("Levels")!).Click();
        Assert.True(page.Object.FindAnywhere("Pages")!.Parent!.Active);
    });

    [Fact]
    public void What_cannot_be_saved_is_told_and_stays_on_the_screen() => world.Run(() =>
    {
        var said = "";
        Shortcut.Said += text => said = text;
        // "021.txt" is the only copy, and it's loaded below as level 1. The number is the level's
        // place among those that are there, not the name of its file.
        var page = Open([.. Texts.Where(static t => t.EndsWith("021.txt") && t.Contains("grassland"))]);
        // A file stands where the drafts' folder would have to be, so a new draft can't be
        // written.
        File.WriteAllText(Path.Combine(folder.FullName, "drafts"), "no folder");
        page.Load("grassland", 1);
        page.Idea = "Something new.";
        page.SaveNew();
        Assert.StartsWith("It can't be saved:", said);
        // After the failure the page still holds the old level with its unsaved change, so nothing
        // the user has done is lost.
        Assert.Equal(("grassland", 1, true), (page.conditions.themeID, page.LevelIdx, page.IsChanged));

        // A text with a damaged line is neither changed nor opened. One that only breaks a rule is, to be mended here.
        var file = Path.Combine(folder.FullName, "levels", "grassland", "021.txt");
        var whole = File.ReadAllLines(file);
        // The last row now has three cells instead of nine. The message below names that line,
        // counted from 1, hence `damaged.Length`.
        string[] damaged = [.. whole[..^1], ". . ."];
        File.WriteAllLines(file, damaged);
        page.Save();
        Assert.Equal(damaged, File.ReadAllLines(file));
        Assert.StartsWith($"It can't be saved: 021.txt({damaged.Length}): ", said);
        page.Reload();
        // `Reload` has refused the damaged text. Otherwise the idea from the file would stand
        // here.
        Assert.Equal("Something new.", page.Idea);
        File.WriteAllLines(file, whole);
        LevelText.Read(file).Write("moves", "0");
        page.Reload();
        Assert.Equal("moves", page.Faults[0].About);
    });

    [Fact]
    public void Boards_are_compared_and_brought_into_one_form()
    {
        using var inside = world.Enter();
        Level.GameData Board(Action<Level.GameData>? change = null)
        {
            var board = new Level.GameData { panelInfos = [], blockerInfos = [], givenTime = 120 };
            change?.Invoke(board);
            return board;
        }
        // Another key, null in place of an empty `panelInfos` and a tiny difference in time don't
        // make another board.
        var same = Board(static b => (b.key, b.panelInfos, b.givenTime) = ("other", null, 120.00001f));
        Assert.True(LevelEditorPage.CompareLevelGameData(Board(), same));
        // For `blockerInfos`, unlike `panelInfos`, null and empty are different.
        Assert.False(LevelEditorPage.CompareLevelGameData(Board(), Board(static b => b.blockerInfos = null)));
        Assert.False(LevelEditorPage.CompareLevelGameData(Board(), Board(static b => b.givenTime = 120.001f)));

        // Two numbers more than there are blocker types: 3 + (MAX_COUNT - 3) + 2. The normal form
        // has to cut off just the 6 and the 7.
        int[] tooMany = [4, 0, 9, .. new int[(int)BLOCKER_TYPE.MAX_COUNT - 3], 6, 7];
        var old = LevelEditorPage.Normal(Board(b =>
        {
            b.effectAbsorberEnable = true;
            b.effectAbsorberGenerateInterval = 7;
            b.blockers = tooMany;
            b.specificBlockGenerate = [0, 5, 8, 1];
        }));
        // The old switch for the absorber is turned off, and its setting has moved into the first
        // of the `blockerInfos` with the same interval of 7.
        Assert.Equal((false, true, 7), (old.effectAbsorberEnable, old.blockerInfos![0].enable, old.blockerInfos[0].interval));
        Assert.Equal(tooMany[..^2], old.blockers!);
        Assert.Equal([0, 5, 8, 1], old.specificBlockGenerate!);
        Assert.Equal(3, LevelEditorPage.GetMissionCount(new Level(new Level.GameData
        {
            isClearUnderLayerGame = true,
            isClearNormalBlockGame = true,
            numToGet = [10, 0, 5, 0, 0, 0],
            blockers = [3],
        })));
    }

    /// <summary>
    /// Paints the cells in one stroke, in the given order. The order matters for belts, which run
    /// the way they are painted. The brush is found by its exact title.
    /// </summary>
    static void Paint(LevelEditorPage page, string brush, params (int X, int Y)[] cells)
    {
        LEHelper.CurrentItem = page.tools.Find(t => t.Title == brush);
        foreach (var (x, y) in cells) LEHelper.At(x, y)!.OnPointerEnter(new());
        page.EndStroke();
    }

    // Opens the editor with an empty board: nothing but floor.
    LevelEditorPage OpenFloor()
    {
        // Some level has to be there to be opened. Its content doesn't matter, as it's cleared at
        // once.
        var page = Open([.. Texts.Where(static t => t.EndsWith("001.txt") && t.Contains("grassland"))]);
        page.Clear();
        Paint(page, "Floor", [.. page.cells.Select(static c => (c.X, c.Y))]);
        return page;
    }

    [Fact]
    public void A_belt_that_ends_right_behind_its_beginning_is_closed() => world.Run(() =>
    {
        var page = OpenFloor();
        (int X, int Y)[] way = [(3, 3), (4, 3), (4, 4), (3, 4), (2, 4), (2, 3)];
        Paint(page, "Belt", way);
        // The last cell lies beside the first, so the ring has neither beginning nor end. The cell
        // (2, 3) is entered from (2, 4) and left towards (3, 3), which is UP and RIGHT.
        Assert.All(way, static at => Assert.Equal(TYPE.MIDDLE, LEHelper.At(at.X, at.Y)!.Conveyor!.Type));
        Assert.Equal((DIRECTION.UP, DIRECTION.RIGHT), (LEHelper.At(2, 3)!.Conveyor!.In, LEHelper.At(2, 3)!.Conveyor!.Out));
    });

    [Fact]
    public void What_does_not_fit_at_the_edge_removes_nothing() => world.Run(() =>
    {
        var page = OpenFloor();
        // The cage and the belt are what a brush could wrongly remove before it finds that it has
        // no room.
        Paint(page, "Cage", (8, 4));
        Paint(page, "Belt", (0, 4), (0, 5));
        var before = page.Sheet.Board;
        Paint(page, "Tap", (8, 4));
        Paint(page, "Plate, left", (0, 4));
        Assert.True(LevelEditorPage.CompareLevelGameData(before, page.Sheet.Board));
    });

    [Fact]
    public void The_wheel_changes_what_lies_under_the_mouse() => world.Run(() =>
    {
        var page = OpenFloor();
        void Turn(LECell cell, int steps, Key held = Key.None)
        {
            Input.Current.Report(new(InputKind.KeyDown, Key: held));
            Input.Current.Report(new(InputKind.PointerMove, ((Element)cell.Object).Bounds.Center));
            // One event for each step, as a real wheel reports it. A positive step is a negative
            // turn in the event.
            for (var i = 0; i < Math.Abs(steps); i++) Input.Current.Report(new(InputKind.Wheel, new(0, -Math.Sign(steps))));
            // The key is still down during these ticks, so the editor sees it together with the
            // wheel.
            World.Current.Tick(2);
            Input.Current.Report(new(InputKind.KeyUp, Key: held));
            World.Current.Tick();
        }

        // A bomb in a portal: the wheel changes the portal's number, and with Alt the bomb's moves.
        Paint(page, "Time bomb", (0, 0));
        Paint(page, "Way in", (0, 0));
        var bomb = LEHelper.At(0, 0)!;
        var moves = bomb.fallbackTime;
        foreach (var (steps, held, expected) in new[]
        {
            (2, Key.None, (3, moves)), (-9, Key.None, (1, moves)), (2, Key.Alt, (1, moves + 2)), (-99, Key.Alt, (1, 0)),
        })
        {
            // Each row goes on from the one before. The portal goes from 1 to 3, and nine steps
            // back stop at 1. The bomb's moves rise by two, and then stop at 0.
            Turn(bomb, steps, held);
            Assert.Equal(expected, (bomb.portalIndex, bomb.fallbackTime));
        }

        // A belt's end gets a number with Control. Turned to the beginning of another belt, it joins them.
        Paint(page, "Belt", (1, 4), (2, 4), (3, 4));
        // This belt begins right beside the end of the first one. As it's a stroke of its own, the
        // two stay separate.
        Paint(page, "Belt", (3, 5), (3, 6), (3, 7));
        var (end, beginning) = (LEHelper.At(3, 4)!, LEHelper.At(3, 5)!);
        Turn(end, 1, Key.Control);
        Assert.Equal((TYPE.END, 1), (end.Conveyor!.Type, end.Conveyor.PortalIndex));
        Paint(page, "Time bomb", (3, 4));
        var (belt, fuse) = (end.conveyorInfo, end.fallbackTime);
        // With a bomb on the belt's end, the wheel belongs to the bomb: its fuse grows by one and
        // the belt stays as it was.
        Turn(end, 1);
        Assert.Equal((belt, fuse + 1), (end.conveyorInfo, end.fallbackTime));
        Paint(page, "Any", (3, 4));
        // The bomb is gone, so the wheel reaches the belt again. The joined ends become middle
        // pieces, and the number given with Control is dropped.
        Turn(end, 1);
        Assert.Equal((TYPE.MIDDLE, 0, TYPE.MIDDLE), (end.Conveyor.Type, end.Conveyor.PortalIndex, beginning.Conveyor!.Type));
        Assert.DoesNotContain(page.Faults, static f => f.About == "belts");

        // The list of rules scrolls on when it has brought a number under the mouse.
        var board = page.Sheet.Board;
        page.Object.GetAllInChildren<TabBar>()[0].Selected = 4;
        World.Current.Tick();
        var title = ((Element)page.Object.FindAnywhere("Two stars")!).Bounds;
        Input.Current.Report(new(InputKind.PointerMove, new(title.Center.X, title.Top + 10)));
        // The mouse stays in place while the list moves below it. If a number under it took the
        // wheel, the board would differ afterwards.
        for (var i = 0; i < 30; i++)
        {
            Input.Current.Report(new(InputKind.Wheel, new(0, -1)));
            World.Current.Tick(5);
        }
        Assert.True(LevelEditorPage.CompareLevelGameData(board, page.Sheet.Board));
    });

    [Fact]
    public void The_editor_asks_before_it_drops_changes()
    {
        Copy([.. Texts.Where(static t => t.Contains("grassland"))]);
        using var game = new WholeGame
        {
            Arguments = "LevelEditor=21",
            BeforeStart = () => LevelDesk.Lend(Path.Combine(folder.FullName, "levels")),
        }.Open();
        game.UntilAt(nameof(LevelEditorPage));
        var page = LevelEditorPage.Instance!;
        Assert.Equal(21, page.LevelIdx);
        Turn(Key.PageDown);
        Assert.Equal(22, page.LevelIdx);
        (page.Title, page.Idea) = ("New", "Something new.");
        Turn(Key.PageUp);
        // The page has unsaved changes, so the key doesn't lead to another level yet.
        Assert.Equal(22, page.LevelIdx);

        // Meanwhile somebody else writes into the text. The editor takes that over, and asks where both have changed the same.
        var file = Path.Combine(folder.FullName, "levels", "grassland", "022.txt");
        var text = File.ReadAllLines(file);
        (text[0], text[1]) = ("# Else", "# Something else.");
        File.WriteAllLines(file, text);
        LevelText.Read(file).Write("moves", "34");
        var others = File.ReadAllLines(file);
        // Closing the game is held back as well while there are unsaved changes.
        Assert.True(game.Run(static () => ApplicationEvents.Current.AsksBeforeClosing?.Invoke()));
        game.Until(() => !page.IsPaintable);
        game.Press("KeepThem");
        // Name and idea were changed on both sides, hence "name, and 1 more". The moves were
        // changed only in the file, so they aren't asked about.
        game.Until(static () => WholeGame.Texts.Contains("This was changed in the file, too: name, and 1 more."));
        game.Press("KeepThem");
        game.Until(static () => WholeGame.Texts.Contains("Level 22 is saved."));
        Assert.Equal(34, page.winningConditions.allowedMoves);
        // `Except` leaves the lines that the first foreign text didn't have: the editor's name and
        // idea, and the 34 moves taken over from the file.
        Assert.Equal(["# New", "# Something new.", "moves      34"], File.ReadAllLines(file).Except(text));

        // Who wrote over somebody's text once is asked again if the same text comes back.
        File.WriteAllLines(file, others);
        page.Idea = "Something else again.";
        game.Run(page.Save);
        game.Until(() => !page.IsPaintable);
        game.Press("Close");
        game.Press("Back");
        game.Press("Drop");
        game.UntilAt(nameof(LevelPage));
        Assert.False(game.Run(() => page.IsChanged));
        // The changes were dropped, so the file still holds what the other one wrote.
        Assert.Equal(others, File.ReadAllLines(file));
        Assert.Empty(game.Errors);

        void Turn(Key key)
        {
            Input.Current.Report(new(InputKind.KeyDown, Key: key));
            game.Tick(2);
            Input.Current.Report(new(InputKind.KeyUp, Key: key));
            game.Tick(2);
        }
    }

    /// <summary>After each stroke the text says what's on the screen, or the fault is marked where it is.</summary>
    [Fact]
    public void Whatever_is_painted_can_be_said_or_is_marked()
    {
        const int painters = 4, strokes = 2500;
        // The painters share these copies. They can, because `Paint` loads levels but saves none.
        Copy([.. Texts.Where(t => t.Contains("grassland"))]);
        var sound = 0;
        Parallel.For(0, painters, painter =>
        {
            // Each painter has its own world and its own fixed seed, so a failure comes again at
            // the same stroke.
            using var own = new World(new WorldOptions { Seed = (ulong)painter, Arguments = ["--developer"] });
            Interlocked.Add(ref sound, own.Run(() => Paint(new Random(painter), strokes)));
        });
        // At least 3333 of the 10000 strokes must leave a level without fault. With fewer, the way
        // through the text and back would hardly be tested.
        Assert.InRange(sound, painters * strokes / 3, painters * strokes);
    }

    // Paints at random. Returns after how many strokes the level had no fault.
    int Paint(Random chance, int strokes)
    {
        var (page, sound) = (Open(), 0);
        for (var i = 0; i < strokes; i++)
        {
            // Takes a fresh level at the start and every 200 strokes, and about one time in three
            // when there are faults. Otherwise one fault could last for the rest of the run.
            if (page.Faults.Count > 0 && chance.Next(3) == 0 || i % 200 == 0) page.Load("grassland", chance.Next(1, 721));
            var item = page.tools[chance.Next(page.tools.Count)];
            if (item.Event_btn_index.Length > 0) item.Choose(item.Event_btn_index[chance.Next(item.Event_btn_index.Length)]);
            LEHelper.CurrentItem = item;
            var (x, y, isErasing) = (chance.Next(9), chance.Next(9), chance.Next(6) == 0);
            for (var left = chance.Next(1, 12); left > 0; left--)
            {
                var cell = LEHelper.At(x, y)!;
                if (isErasing) cell.TrackingEraser();
                else cell.OnPointerEnter(new());
                // Goes on to a cell nearby, also diagonally, and sometimes jumps, as a fast mouse does.
                (x, y) = (Math.Clamp(x + chance.Next(-1, 2), 0, 8), Math.Clamp(y + chance.Next(-1, 2), 0, 8));
                if (chance.Next(20) == 0) x = chance.Next(9);
            }
            page.EndStroke();
            Assert.All(page.cells, c => Assert.Equal(c.conveyorInfo.Length > 0, c.IsConveyor));
            // The picture of an end is shown on a belt's beginning or end, and nowhere else.
            Assert.All(page.cells, c => Assert.Equal(c.Conveyor is { Type: not TYPE.MIDDLE }, ShowsEnd(c)));
            var sheet = page.Sheet;
            var read = LevelText.Read("", LevelWriter.Write(sheet.Name, sheet.Idea, sheet.Board));
            if (read.Problems.Count == 0)
            {
                sound++;
                // What the reader accepts, the editor mustn't mark, and below the other way round:
                // the same faults, at the same cells, in the same order.
                Assert.Empty(page.Faults);
                Assert.True(
                    LevelEditorPage.CompareLevelGameData(sheet.Board, LevelEditorPage.Normal(read.Board)),
                    $"Stroke {i} with {item.Title}: {Difference(sheet.Board, LevelEditorPage.Normal(read.Board))}");
                continue;
            }
            Assert.Equal(read.Problems.Select(p => (p.Text, p.Cell)), page.Faults.Select(f => (f.Text, f.Cell)));
            // A fault with a negative cell belongs to no place on the board. For the others, the
            // marked cell must really have what the fault is about.
            foreach (var fault in page.Faults.Where(f => f.Cell >= 0))
                Assert.True(IsAbout(LEHelper.At(fault.Cell % 9, 8 - fault.Cell / 9)!, fault.About), $"{fault}");
        }
        return sound;
    }

    static bool ShowsEnd(LECell cell) => cell.Object.FindAnywhere("ConveyorPortal")!.Children.Any(static way => way.Active);

    /// <summary>
    /// Tells whether the cell has something of the kind that the fault names. Kinds that aren't
    /// listed pass, as there's nothing to check them by.
    /// </summary>
    static bool IsAbout(LECell cell, string grid) => grid switch
    {
        "belts" => cell.IsConveyor,
        "portals" => cell.IsPortal,
        "scrolls" => cell.IsMagicScroll,
        "stones" => cell.backlayers >= 0,
        "marks" => cell.hasTreaserGoal || cell.hasPenguinSpawn,
        _ => true,
    };

    /// <summary>
    /// Names the fields that differ, for the message of a failed test. Values are compared as JSON,
    /// so lists count by their content. This is stricter than `CompareLevelGameData`, so it may
    /// also name fields that the comparison lets pass, such as `key`.
    /// </summary>
    static string Difference(Level.GameData a, Level.GameData b) => string.Join("; ",
        from field in typeof(Level.GameData).GetFields()
        let x = Json.Write(field.GetValue(a)) let y = Json.Write(field.GetValue(b))
        where x != y select $"{field.Name}: {x} / {y}");
}

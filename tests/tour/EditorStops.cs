/*
 * Drives the level editor by mouse and wheel, from an empty board to a level that the game can
 * play. `Editor` builds the board, sets goals, tries and saves the level, then meets it again in
 * the running game, in the levels' tool and after a restart; each step needs the result of the one
 * before. The look and monkey stops start in the editor instead, one for close pictures and one
 * for random input. Brushes and cells are found through the game's own elements, so the strokes
 * follow the layout.
 */
using System.Diagnostics;
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Data.Bundles;
using Glintmoor.Game.Devtools.Editor;
using Glintmoor.Game.Session.Play;
using Glintmoor.Levels;

namespace Glintmoor.Tour;

/// <summary>A developer draws a level with the mouse alone, tries it, saves it, and finds it in the game. The levels' texts are copies.</summary>
static class EditorStops
{
    /// <summary>
    /// The level that is edited. The name of its text file and the start argument after the restart
    /// are made from this number too, so all of them stay the same level.
    /// </summary>
    const int Number = 102;

    [Stop("editor", 300, "--developer")]
    static void Editor(Visitor visitor)
    {
        var folder = Directory.CreateTempSubdirectory();
        try
        {
            var texts = Path.Combine(folder.FullName, "levels");
            Copy(Assets.Folder("levels"), texts);
            // Lends the editor the copied folder before the game starts, so that `Save` writes
            // there and not into the assets.
            visitor.Run(() => LevelDesk.Lend(texts));
            visitor.StartGame();
            new Robot(visitor).Arrive();
            visitor.Enter(Number);
            visitor.Press("EditLevel");
            visitor.UntilAt("LevelEditorPage");
            visitor.Wait(1);
            visitor.Photograph("opened");
            Build(visitor);
            SetGoals(visitor);
            TryAndSave(visitor);
            MeetAgain(visitor, texts);
        }
        finally { folder.Delete(true); }
    }

    // All leaves of the editor's palette, and all its rules, from close up.
    [Stop("editor-look", 301, "--developer", "LevelEditor=480", OnDemand = true)]
    static void Look(Visitor visitor)
    {
        visitor.Run(static () => LevelDesk.Lend());
        visitor.StartGame();
        visitor.UntilAt("LevelEditorPage");
        visitor.Wait(1);
        foreach (var leaf in new[] { "Jewels", "Finds", "Obstacles", "Floor" })
        {
            visitor.Press(leaf);
            visitor.Photograph(leaf.ToLowerInvariant());
        }
        visitor.Press("Finds");
        // A long press on a brush opens its variants, from which the next step picks one.
        Hold(visitor, "Time bomb");
        visitor.Photograph("bomb");
        visitor.Press("Variant 3");
        Paint(visitor, (3, 3), (3, 5));
        visitor.Press("Back");
        visitor.Wait(.5);
        visitor.Photograph("leaving");
        visitor.Press("Close");
        visitor.Wait(.5);
        visitor.Press("Rules");
        // The wheel acts on what is under the pointer, so the pointer has to rest on the list
        // before it is turned.
        visitor.Hover("List");
        for (var page = 1; page < 8; page++)
        {
            visitor.Photograph($"rules{page}");
            for (var i = 0; i < 8; i++) visitor.Wheel(-1);
            visitor.Wait(.5);
        }
    }

    // A developer who presses anything, with both buttons and the wheel.
    [Stop("editor-monkey", 302, "--developer", "LevelEditor=21", OnDemand = true)]
    static void Monkey(Visitor visitor)
    {
        // The fixed seed repeats the same choices and places in each run, so a problem can be met
        // again.
        var (folder, chance) = (Directory.CreateTempSubdirectory(), new Random(3));
        Copy(Assets.Folder("levels"), Path.Combine(folder.FullName, "levels"));
        visitor.Run(() => LevelDesk.Lend(Path.Combine(folder.FullName, "levels")));
        visitor.StartGame();
        visitor.UntilAt("LevelEditorPage");
        // Ends at the first problem, so the input that led to it is the last that was given.
        for (var i = 0; i < 4000 && visitor.Problems.Count == 0; i++)
        {
            // The upper bounds are exclusive: x runs from 0 to 639 and y from 0 to 1135.
            Vector2 Place() => new(chance.Next(640), chance.Next(1136));
            // Out of eight, a stroke with the second button, a turn of the wheel and a long press
            // get one chance each, a stroke over three places gets two, and a plain click the
            // other three.
            switch (chance.Next(8))
            {
                case 0: visitor.Draw([Place(), Place()], Input.SecondaryButton); break;
                // Turns 0 or 1 into -1 or 1, so the wheel always moves by one step, up or down.
                case 1: visitor.Wheel(chance.Next(2) * 2 - 1); break;
                case 2: visitor.Hold(Place(), .6); break;
                case 3 or 4: visitor.Draw([Place(), Place(), Place()]); break;
                default: visitor.Draw([Place()]); break;
            }
            // Random presses can leave the editor. It is opened again, but only once no change of
            // page is under way, as the current page may not be final before.
            if (visitor.Run(static () => !PageManager.IsChanging && PageManager.CurrentPage?.GetName() != "LevelEditorPage"))
            {
                visitor.Run(static () => PageManager.Change("LevelEditorPage"));
                visitor.UntilAt("LevelEditorPage");
            }
            if (i % 500 == 0) visitor.Photograph($"{i}");
        }
        folder.Delete(true);
    }

    static void Copy(string from, string to)
    {
        foreach (var file in Directory.EnumerateFiles(from, "*", SearchOption.AllDirectories))
        {
            // Keeps the path below `from`, so subfolders such as `grassland` are found in the copy
            // under the same names. `File.Copy` doesn't overwrite, so the target has to be new.
            var copy = Path.Combine(to, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }

    static void Build(Visitor visitor)
    {
        // From nothing: floor first, row by row.
        visitor.Press("Rules");
        visitor.Photograph("rules");
        visitor.Press("Clear");
        visitor.Press("Leaf/Floor");
        // One stroke for each row, from x 0 to 8, makes a floor of 9 by 9 cells. The other brushes
        // need it to be there.
        for (var y = 0; y < 9; y++) Paint(visitor, (0, y), (8, y));
        visitor.Press("Belt");
        // The stroke ends on the cell where it began, which closes the belt into a ring around (4,
        // 4).
        Paint(visitor, (3, 3), (5, 3), (5, 5), (3, 5), (3, 3));
        visitor.Press("Panel_Plate_Clockwise(Spinner)");
        Paint(visitor, (1, 1));
        visitor.Press("Way in");
        Paint(visitor, (0, 0));
        // Taken while the portal has a way in but no way out yet.
        visitor.Photograph("fault");
        visitor.Press("Way out");
        Paint(visitor, (8, 8));
        // The wheel gives both ends of the portal another number.
        visitor.Wheel(-1);
        // Painting has left the pointer on (8, 8), so the first turn worked there. For the way in
        // it must be moved to (0, 0), and the turn must go in the same direction or the two
        // numbers would differ.
        visitor.Hover(Places(visitor, [(0, 0)])[0]);
        visitor.Wheel(-1);
        visitor.Press("Obstacles");
        visitor.Press("Leaf/Scroll");
        Paint(visitor, (1, 7), (1, 4));
        visitor.Press("Bookshelf");
        Paint(visitor, (6, 1));
        visitor.Press("Cage");
        Hold(visitor, "Cage");
        visitor.Photograph("variants");
        visitor.Press("Variant 2");
        Paint(visitor, (4, 8), (7, 8));
        // Takes back the right half of the stroke above: of the cells from 4 to 7, those at 4 and
        // 5 keep their cage.
        Erase(visitor, (7, 8), (6, 8));
        visitor.Photograph("board");
        visitor.Save(visitor.Look(1280, 720), "wide");
        visitor.Save(visitor.Look(1024, 1366), "tablet");
    }

    // Two goals in place of the old one, each with a few presses.
    static void SetGoals(Visitor visitor)
    {
        visitor.Press("Rules");
        visitor.Hover("List");
        for (var i = 0; i < 5; i++) visitor.Wheel(-1);
        visitor.Wait(.4);
        Set(visitor, "Curtains");
        Set(visitor, "Scrolls");
        // Held for over a second instead of clicked, so that the number goes on rising.
        visitor.Hold(More(visitor, "Books"), 1.1);
        visitor.Photograph("goals");
    }

    static void Set(Visitor visitor, string rule) => visitor.Press($"{rule}/Switch");
    /// <summary>
    /// Gives a point near the right end of the rule's number, 14 units in from the edge: a box that
    /// ends at 600 gives x 586. The pattern `is var` matches anything and serves only to name the
    /// box.
    /// </summary>
    static Vector2 More(Visitor visitor, string rule) =>
        visitor.Run(() => visitor.Find($"{rule}/Number")!.Bounds is var box ? new Vector2(box.Right - 14, box.Center.Y) : default);

    static void TryAndSave(Visitor visitor)
    {
        visitor.Press("Try");
        new Robot(visitor).Move();
        // The board has to come to rest before the trial is ended.
        new Robot(visitor).WaitForBoard();
        visitor.Photograph("tried");
        visitor.Press("EndTrial");
        visitor.Press("Save");
        visitor.Wait(.3);
        visitor.Press("Levels");
        visitor.Wait(.5);
        visitor.Photograph("saved");
    }

    // Finds the new level in the running game, in the levels' tool, and after a restart with what has been built from the texts.
    static void MeetAgain(Visitor visitor, string texts)
    {
        visitor.Enter(Number);
        visitor.Photograph("in-game");

        string[] call = [typeof(LevelDesk).Assembly.Location, "play", Path.Combine(texts, "grassland", $"{Number}.txt"), "--plays", "6"];
        var game = Process.Start(new ProcessStartInfo("dotnet", call) { RedirectStandardOutput = true })!;
        // Reads the output to its end before waiting for the exit. The other way round, the tool
        // could fill the pipe and wait for a reader while this waits for the tool.
        var result = game.StandardOutput.ReadToEnd();
        game.WaitForExit();
        // The number must open a line of the output and be followed by a space, so 102 within a
        // longer number or in the middle of a line doesn't count.
        if (game.ExitCode != 0 || !result.Contains($"\n{Number} "))
            throw new InvalidOperationException($"The levels' tool doesn't know the new level: {result}");

        // What the build makes of the texts reaches this player as a newer bundle would.
        var (built, home) = (texts + "-built", texts + "-player");
        // Builds in a world of its own, which is gone again before the restarted game comes up.
        using (var builder = new World()) builder.Run(() => LevelLibrary.Read(texts).Write(built));
        Directory.CreateDirectory(Path.Combine(home, "AssetBundleCaches"));
        File.Copy(
            Path.Combine(built, "AssetBundle", "Android", LevelDataLoader.Bundle),
            Path.Combine(home, "AssetBundleCaches", LevelDataLoader.Bundle));
        // This player's home lies in the temporary folder. The visitor is disposed when the method
        // returns, before `Editor` deletes that folder.
        using var next = visitor.Restart(home, "--developer", $"--level={Number}");
        // Has to be set before the game starts, so that the copied bundle is the one it reads its
        // levels from.
        next.Run(static () => AssetBundleVersionHelper.SetUserVersion(LevelDataLoader.Bundle, 2));
        next.StartGame();
        next.UntilAt("PlayPage");
        new Robot(next).WaitForBoard();
        next.Photograph();
        // Checks for both goals that `SetGoals` switched on, the scrolls and a count above zero. A
        // missing definition fails the pattern as well.
        if (next.Run(static () => GorvUtils.GM.Definition is not { isClearMagicScrollGame: true, fixedMultiBlockerTargetCount: > 0 }))
            throw new InvalidOperationException("After a restart the level is the old one.");
    }

    static void Paint(Visitor visitor, params (int X, int Y)[] cells) => visitor.Draw(Places(visitor, cells));
    static void Erase(Visitor visitor, params (int X, int Y)[] cells) => visitor.Draw(Places(visitor, cells), Input.SecondaryButton);
    /// <summary>
    /// Turns cells into the centres of their elements on the screen, in the given order, as that
    /// order is the path of the stroke. A cell outside the board has no element and throws.
    /// </summary>
    static Vector2[] Places(Visitor visitor, (int X, int Y)[] cells) =>
        visitor.Run(() => cells.Select(c => ((Element)LEHelper.At(c.X, c.Y)!.Object).Bounds.Center).ToArray());

    static void Hold(Visitor visitor, string brush)
    {
        // Found in the game first, as `Hold` takes a point and not a name. The press is long
        // enough to open the variants instead of just choosing the brush.
        var place = visitor.Run(() => visitor.Find(brush)!.Bounds.Center);
        visitor.Hold(place, .7);
    }
}

/*
 * Turns a board into the text that `LevelText.Read` understands, and edits an existing text with
 * as few changed lines as possible. `Headers` and `Cells` describe a board as header values and as
 * grids of 81 codes each. `Change` takes these descriptions of the old and the new board, compares
 * them and touches only the lines where they differ, while `Clash` compares three such
 * descriptions. The codes and keys have to match what `LevelText`, `LevelShapes` and
 * `LevelHeaders` read, or a text would no longer give the same board. At the end, `Put` and
 * `Replace` bring lines or text into a file.
 */
using System.Text;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools.Editor;
using static Glintmoor.Game.Boards.Engine.ConveyorControl;

namespace Glintmoor.Levels;

/// <summary>Writes a board as a level's text. In an existing text, only those lines change whose meaning does.</summary>
public static class LevelWriter
{
    /// <summary>Writes a new text. Name and idea are its first two remarks.</summary>
    public static string[] Write(string name, string idea, Level.GameData board) => Change([$"# {name}", $"# {idea}"], null, board);

    /// <summary>Changes a text wherever `after` differs from `before`, which is null for a new text. Everything else in it stays.</summary>
    public static string[] Change(IReadOnlyList<string> text, Level.GameData? before, Level.GameData after)
    {
        // Without an old board no header was there before, so each header of the new board counts
        // as changed and gets written.
        var (was, now) = (before == null ? [] : Headers(before), Headers(after));
        // A new text is compared with a blank board, so a grid that says nothing beyond plain
        // cells is left out.
        var (wasCells, cells) = (Cells(before ?? LevelText.Blank()), Cells(after));
        // A header that wasn't there gives null here, which differs even from the empty value of a
        // header such as 'goal stones'.
        var changed = now.Where(h => was.GetValueOrDefault(h.Key) != h.Value).Select(h => h.Key).ToList();
        var gone = was.Keys.Except(now.Keys).ToHashSet();
        List<string> lines = [];
        // `foot` is the index below the last header, where new headers go. Until the first grid,
        // remarks move it down too, so a text without headers gets them below its remarks.
        var (written, found, foot) = (new HashSet<string>(), new HashSet<string>(), 0);
        for (var i = 0; i < text.Count; i++)
        {
            var words = text[i].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words is [var grid] && LevelText.grids.Contains(grid))
            {
                found.Add(grid);
                lines.Add(text[i]);
                // The nine rows are taken with the loop's own index, so the head of a grid must be
                // followed by all its rows. A text that `LevelText` found whole has them.
                for (var row = 0; row < 9; row++)
                    lines.Add(ChangeRow(text[++i], wasCells[grid].AsSpan(row * 9, 9), cells[grid].AsSpan(row * 9, 9)));
                continue;
            }
            // The key is built as `LevelText.TakeHeader` does it: 'goal', 'spawn' and 'rule'
            // include their second word. Remarks and empty lines get an empty key, which is no
            // header, so they are copied as they are.
            var key = words.Length == 0 || words[0][0] == '#' ? ""
                : words[0] is "goal" or "spawn" or "rule" && words.Length > 1 ? $"{words[0]} {words[1]}"
                : words[0];
            // Jewels may have several goal lines. If their goal changed, the first line takes the
            // whole new value and the others are dropped here.
            if (gone.Contains(key) || changed.Contains(key) && !written.Add(key)) continue;
            lines.Add(changed.Contains(key) ? Line(key, now[key]) : text[i]);
            if (key.Length > 0 || found.Count == 0 && words.Length > 0) foot = lines.Count;
        }
        // What is left are changed headers that had no line in the text.
        foreach (var key in changed.Except(written))
        {
            // A new goal goes below the others, a 'spawn' or a 'rule' likewise, and everything else below all headers.
            var like = key.Contains(' ')
                ? lines.FindLastIndex(l => l.StartsWith(key[..(key.IndexOf(' ') + 1)], StringComparison.Ordinal))
                : -1;
            // With goals at indexes 3 and 4, a new goal goes to index 5. The foot moves down by
            // one in either case, to stay below all headers.
            lines.Insert(like < 0 ? foot : like + 1, Line(key, now[key]));
            foot++;
        }
        // Without a line for them, the scores for stars followed from the old board. They have to be written now to stay the same.
        var hasStars = lines.Any(static l => l.TrimStart().StartsWith("stars", StringComparison.Ordinal));
        // `LevelText.Read` fills in a proposal when the stars are missing, so the board has scores
        // even if the text has none.
        if (text.Count > 0 && !hasStars && !lines.SequenceEqual(text) && now.TryGetValue("stars", out var stars))
            lines.Insert(foot, Line("stars", stars));
        foreach (var grid in LevelText.grids.Where(g => !found.Contains(g) && !cells[g].SequenceEqual(wasCells[g])))
        {
            // A cell without a panel has '-' in the other grids as well. A cell that is the same
            // on both boards gets '.', since the text without this grid already led to it.
            string Code(int i) =>
                grid != "panels" && cells["panels"][i] == "-" ? "-" : cells[grid][i] == wasCells[grid][i] ? "." : cells[grid][i];
            lines.AddRange(["", grid, .. Rows([.. Enumerable.Range(0, 81).Select(Code)])]);
        }
        return [.. lines];
    }

    /// <summary>Names the first thing that differs between all three levels, and counts the others. Null if there's none.</summary>
    public static string? Clash(LevelSheet before, LevelSheet one, LevelSheet other)
    {
        // A clash needs three different values for one key. If the moves were 20 and are now 25
        // and 30, that's one; if both levels say 25, or only one of them changed, it isn't. A
        // missing header counts as a value of its own.
        Dictionary<string, string>[] all = [Said(before), Said(one), Said(other)];
        var keys = all.SelectMany(static said => said.Keys).Distinct();
        string[] found = [.. keys.Where(key => all.Select(said => said.GetValueOrDefault(key)).Distinct().Count() == all.Length)];
        return found.Length > 1 ? $"{found[0]}, and {found.Length - 1} more" : found.FirstOrDefault();
    }

    // All that a text would say of a level.
    static Dictionary<string, string> Said(LevelSheet level)
    {
        var said = new Dictionary<string, string>(Headers(level.Board)) { ["name"] = level.Name, ["idea"] = level.Idea };
        // Cells are named by column and row counted from 0 at the bottom left, as in
        // `LevelText.PutMark`: cell 0, the top left one, is (0,8).
        foreach (var (grid, codes) in Cells(level.Board))
            foreach (var (i, code) in codes.Index()) said[$"{grid} at ({i % 9},{8 - i / 9})"] = code;
        return said;
    }

    /// <summary>Replaces the first two remarks, or adds new ones at the top.</summary>
    public static string[] Rename(string[] text, string name, string idea)
    {
        // Only remarks at the very top count. With a single one, that one is replaced and the
        // second is added, and no other line is lost.
        var remarks = text.TakeWhile(static l => l.StartsWith('#')).Count();
        return [$"# {name}", $"# {idea}", .. text[Math.Min(2, remarks)..]];
    }

    /// <summary>
    /// The first word is padded to ten characters, so what follows starts in the same column for
    /// 'moves' and for 'goal'. Trimming removes the blanks behind a header without a value.
    /// </summary>
    static string Line(string key, string value) =>
        (key.IndexOf(' ') is var cut and > 0 ? $"{key[..cut],-10} {key[(cut + 1)..]} {value}" : $"{key,-10} {value}").TrimEnd();

    static IEnumerable<string> Rows(string[] codes)
    {
        // All columns are as wide as the longest code in the grid.
        var width = codes.Max(c => c.Length);
        return codes.Chunk(9).Select(row => string.Join(' ', row.Select(c => c.PadRight(width))).TrimEnd());
    }

    // Codes that stay the same keep their place in the line.
    static string ChangeRow(string line, ReadOnlySpan<string> before, ReadOnlySpan<string> after)
    {
        // An unchanged row is returned as it stands, with its own spacing.
        if (before.SequenceEqual(after)) return line;
        // `at` walks through the old line while the new one is built. The line must hold nine
        // codes, or the walk would run beyond its end.
        var (row, at) = (new StringBuilder(), 0);
        for (var i = 0; i < 9; i++)
        {
            while (char.IsWhiteSpace(line[at])) row.Append(line[at++]);
            var end = at;
            while (end < line.Length && !char.IsWhiteSpace(line[end])) end++;
            // An unchanged cell keeps the code from the text and not the one from the board, as
            // the text may spell the same thing in another way.
            var (old, code) = (line[at..end], before[i] == after[i] ? line[at..end] : after[i]);
            row.Append(code);
            at = end;
            // Blanks make up for a shorter code, so that the codes behind it stay in their
            // columns.
            for (var missing = old.Length - code.Length; missing > 0; missing--) row.Append(' ');
            // A longer code replaces the blanks behind it, all but one.
            for (var more = code.Length - old.Length; more > 0 && at + 1 < line.Length && line[at] == ' ' && line[at + 1] == ' '; more--)
                at++;
        }
        return row.ToString().TrimEnd();
    }

    // ---- Cells ----

    static Dictionary<string, string[]> Cells(Level.GameData board)
    {
        string[] All(Func<int, string> code) => [.. Enumerable.Range(0, 81).Select(code)];
        // Marks are stored as pairs of column and row, the row counted from the bottom. The pair
        // 2, 8 becomes (8 - 8) * 9 + 2, cell 2 in the top row. This reverses `LevelText.PutMark`.
        var marks = new Dictionary<int, string>();
        foreach (var (places, mark) in new[] { (board.sinkerGoal, "key"), (board.climberSpawn, "fly") })
            for (var i = 0; i + 1 < places?.Length; i += 2) marks[(8 - places[i + 1]) * 9 + places[i]] = mark;
        // `Change` looks up each name in `LevelText.grids` here, so a grid added there needs an
        // entry too.
        return new()
        {
            ["panels"] = All(i => Panel(board, i)),
            ["pieces"] = All(i => Piece(board, i)),
            ["stones"] = All(i => board.backlayers![i] < 0 ? "." : $"{board.backlayers[i] + 1}"),
            ["portals"] = All(i => Portal(board, i)),
            ["belts"] = All(i => Belt(board.conveyorInfos![i])),
            ["scrolls"] = All(i => Scroll(board, i)),
            ["marks"] = All(i => marks.GetValueOrDefault(i, ".")),
        };
    }

    /// <summary>
    /// A scroll is written as plain floor, because `LevelShapes.UnrollScrolls` accepts nothing else
    /// below its arrows. The three numbers after `Tap` get the same code, since `JoinSquares` wants
    /// four equal codes for a large object.
    /// </summary>
    static string Panel(Level.GameData board, int i) => board.panels![i] switch
    {
        PanelIds.Scroll => ".",
        > PanelIds.Tap and <= PanelIds.Tap + 3 => "tap",
        var kind => Legend.WritePanel(new(kind, board.colors![i], board.strengths![i])),
    };

    static string Piece(Level.GameData board, int i)
    {
        if (board.startPieces?[i] == false) return "0";
        // Panel and piece share one colour per cell. If the panel has it, the piece is written
        // without, as `LevelText.PutPiece` refuses a colour on both.
        var color = Kinds.Panel(board.panels![i]) is { HasColor: true } ? 0 : board.colors![i];
        return Legend.WritePiece(new(board.pieces![i], color, board.fallBackTime?[i] ?? 0));
    }

    static string Portal(Level.GameData board, int i) =>
        board.portalTypes?[i] is > 0 and var type ? $"{(type == 1 ? 'i' : 'o')}{board.portalIndices?[i] ?? 0}" : ".";

    static string Scroll(Level.GameData board, int i)
    {
        // The panel decides: a scroll's info left in a cell that now has another panel is ignored.
        if (board.panels![i] != PanelIds.Scroll || board.magicScrollInfos?[i] is not { Length: > 0 } scroll) return ".";
        // The direction is enough, as `UnrollScrolls` finds begin, middle and end from the
        // neighbours.
        return LevelShapes.Arrow((int)InfoText.Read<MagicScrollPanel.Info>(scroll)!.Dir);
    }

    /// <summary>
    /// Only the way out is written; `LevelShapes.LayBelts` finds the way in and the type from the
    /// neighbouring arrows. An end that leads right with portal 2 becomes '&gt;2'. Each quarter of
    /// a plate gets the plate's sign.
    /// </summary>
    static string Belt(string text)
    {
        if (text.Length == 0) return ".";
        var info = ConvertToPanelInfo(text);
        return info.ImageType switch
        {
            IMAGE_TYPE.PLATE_CLOCKWISE => "@",
            IMAGE_TYPE.PLATE_COUNTERCLOCKWISE => "%",
            _ => LevelShapes.Arrow((int)info.Out) + (info.PortalIndex > 0 ? info.PortalIndex : ""),
        };
    }

    // ---- Headers ----

    // A level without the header 'colors' has all six, each with this weight.
    const int OtherwiseWeight = 100;

    /// <summary>
    /// A header is left out where its value is what a text without it would mean, so `Change`
    /// removes its line when a value returns to that.
    /// </summary>
    static Dictionary<string, string> Headers(Level.GameData board)
    {
        Dictionary<string, string> headers = [];
        // The value is worked out even if it isn't said, so the callers have to cope with null in
        // it.
        void Say(string key, string value, bool isSaid = true)
        {
            if (isSaid) headers[key] = value;
        }
        Say("author", board.author ?? "", !string.IsNullOrEmpty(board.author));
        Say("moves", $"{board.allowedMoves}");
        if (board.normalProbability is { } weights)
        {
            // Colours with weight 0 are left out, and those with the even weight are written
            // without a number.
            var colors = weights.Index().Where(static w => w.Item > 0).Select(static w =>
                w.Item == LevelHeaders.EvenWeight ? $"{Legend.Colors[w.Index]}" : $"{Legend.Colors[w.Index]}{w.Item}");
            Say("colors", string.Join(' ', colors), weights.Any(static w => w != OtherwiseWeight));
        }
        foreach (var (goal, count) in Goals(board)) Say($"goal {goal}", count);
        Say("stars", string.Join(' ', board.scoreToReach ?? []), board.scoreToReach?.Length > 0);
        // At most one of the two is said, and 'superhard' wins. When a level goes from one to the
        // other, the old line is gone and a new one is added.
        Say(board.isSuperHardLevel ? "superhard" : "hard", "", board.isHardLevel || board.isSuperHardLevel);
        Say("difficulty", $"{board.difficulty}", board.difficulty != 1);
        foreach (var (kind, rule) in Spawns(board)) Say($"spawn {kind}", rule);
        // The board counts columns from 0 and the text from 1: 0, 4 and 8 become '1 5 9'.
        foreach (var (key, columns) in new[]
        {
            ("columns", board.defaultSpawnColumn),
            ("keycolumns", board.treasureSpawnColumn),
            ("blockercolumns", board.blockerSpawnColumn),
        })
            Say(key, string.Join(' ', columns?.Select(c => c + 1) ?? []), columns?.Length > 0);
        Say("fuse", $"{board.defaultFallBackTime}", board.defaultFallBackTime > 0);
        // The list alternates between a piece and its number, so a single entry makes no pair and
        // isn't said.
        var mixed = board.specificBlockGenerate ?? [];
        Say("mix", string.Join(' ', mixed.Select((n, i) => i % 2 == 0 ? Legend.WritePiece(new(n)) : $"{n}")), mixed.Length > 1);
        if (board.randomchangerConvertProbability is { } potions)
        {
            // Outcomes with probability 0 aren't named, but they still make the header necessary
            // if they differ from the default.
            var given = potions.Index().Where(static p => p.Item > 0);
            var outcomes = given.Select(static p => $"{(MysteryHelper.OutTypeName)p.Index} {p.Item}");
            Say("flask", string.Join(' ', outcomes), potions.Any(static w => w != MysteryHelper.DefaultProbability));
        }
        // The tree's colours count from 0, and 6 stands for none. In a cell 0 is none and colours
        // start at 1, so 0 becomes 1 and 6 becomes 0.
        var (grown, color) = (board.blockSpreaderGeneratePiece, board.blockSpreaderGenerateColor);
        Say("tree", Legend.WritePiece(new(grown, color == 6 ? 0 : color + 1)), grown > 0 || color > 0);
        // `easyProbability` gets a line only if it differs from the normal weights.
        foreach (var (name, value) in LevelRest.Write(board))
            if (name != nameof(board.easyProbability) || !board.easyProbability!.SequenceEqual(board.normalProbability ?? []))
                Say($"rule {name}", value);
        return headers;
    }

    static IEnumerable<(string, string)> Goals(Level.GameData board)
    {
        // These goals have no count. Their empty value still makes a header, because the key alone
        // says it.
        foreach (var (has, goal) in new[]
        {
            (board.isClearUnderLayerGame, "stones"),
            (board.isClearIncreaserGame, "smoke"),
            (board.isClearCageGame, "cages"),
            (board.isClearIceBrickGame, "ice"),
            (board.isClearMetalBrickGame, "metal"),
            (board.isClearColorMatchBlocker, "coloredbooks"),
            (board.isClearMoveBombGame, "bombs"),
            (board.isClearRandomChangerGame, "flasks"),
            (board.isClearSpiderWebGame, "curtains"),
            (board.isClearMagicScrollGame, "scrolls"),
        })
            if (has) yield return (goal, "");
        if (board.isClearFixedMultiBlocker) yield return ("books", $"{board.fixedMultiBlockerTargetCount}");
        if (board.isClearClimberGame) yield return ("butterflies", $"{board.climberTargetCount}");
        // Counts and names go together by index. Kinds with no name or a count of 0 are skipped.
        foreach (var (has, counts, names) in new[]
        {
            (board.isCollectSinkerGame, board.sinkers, LevelHeaders.Treasures),
            (board.isClearBlockerGame, board.blockers, LevelHeaders.Blockers),
        })
            for (var i = 0; has && i < counts?.Length; i++)
                if (counts[i] > 0 && names[i].Length > 0) yield return (names[i], $"{counts[i]}");
        if (board.isClearNormalBlockGame)
        {
            // All colours go into one line, each letter followed by its count.
            var jewels = board.numToGet!.Index().Where(static n => n.Item > 0).Select(static n => $"{Legend.Colors[n.Index]}{n.Item}");
            yield return ("jewels", string.Join(' ', jewels));
        }
    }

    static IEnumerable<(string, string)> Spawns(Level.GameData board)
    {
        // Keys have no least number, so they don't use `Rule`.
        if (board.sinkerEnable)
            yield return ("keys", $"every {board.sinkerGenerateInterval} most {board.sinkerMaxOnScreen} turn {board.sinkerGenerateCount}");
        if (board.moveBombEnable)
            yield return Rule(
                "bombs",
                board.moveBombGenerateInterval, board.moveBombMaxNumber,
                board.moveBombMinNumber, board.moveBombGenerateCount);
        if (board.randomchangerEnable)
            yield return Rule(
                "flasks",
                board.randomchangerGenerateInterval, board.randomchangerMaxNumber,
                board.randomchangerMinNumber, board.randomChangerGenerateCount);
        // Butterflies have no switch of their own: either number above 0 is enough to write them.
        if (board.climberGenerateInterval > 0 || board.climberMaxOnScreen > 0)
            yield return ("butterflies", $"every {board.climberGenerateInterval} most {board.climberMaxOnScreen}");
        // The index of an info is also that of its name in `LevelHeaders.Blockers`; kinds without
        // a name are skipped.
        for (var i = 0; i < board.blockerInfos?.Length; i++)
            if (board.blockerInfos[i] is { enable: true } info && LevelHeaders.Blockers[i] is { Length: > 0 } name)
                yield return Rule(
                    name, info.interval, info.maxCount, info.minCount, info.spawnCount, info.spawnType == PieceIds.CoveredCompass ? " covered" : "");

        static (string, string) Rule(string name, int every, int most, int least, int turn, string more = "") =>
            (name, $"every {every} most {most} least {least} turn {turn}{more}");
    }

    // ---- Files ----

    /// <summary>Writes a new file and renames it: even after a crash there's the old text or the new one, never a part.</summary>
    public static void Put(string file, string text)
    {
        // The process number keeps two programs from writing to the same temporary file. It lies
        // beside the target, so that renaming doesn't have to move it to another drive.
        var next = $"{file}.{System.Environment.ProcessId}";
        using (var stream = new FileStream(next, FileMode.Create))
        {
            stream.Write(Encoding.UTF8.GetBytes(text));
            // The bytes must be on the disk before the file is renamed, or a crash could leave the
            // final name with only a part of the text. The stream is closed before the move as
            // well.
            stream.Flush(true);
        }
        File.Move(next, file, true);
    }

    /// <summary>Writes lines in place of `old`. If the file holds others by now, it stays as it is, and false is returned.</summary>
    public static bool Replace(string file, IReadOnlyList<string> old, IEnumerable<string> lines)
    {
        // A missing file counts as one without lines, so an empty `old` allows a new file. Line
        // ends don't matter in this comparison.
        if (!(File.Exists(file) ? File.ReadAllLines(file) : []).SequenceEqual(old)) return false;
        Put(file, lines);
        return true;
    }

    /// <summary>Keeps the line ends that the file has.</summary>
    public static void Put(string file, IEnumerable<string> lines)
    {
        // A new file gets '\n' as line ends, with one at its end. In an existing file a single
        // '\r\n' is enough to use it for all lines, and the last line ends only if it did before.
        var old = File.Exists(file) ? File.ReadAllText(file) : "\n";
        var text = string.Join(old.Contains("\r\n") ? "\r\n" : "\n", lines)
            + (old.EndsWith('\n') ? old.Contains("\r\n") ? "\r\n" : "\n" : "");
        // An unchanged text isn't written, so the file isn't touched.
        if (text != old) Put(file, text);
    }
}

using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools.Solver;

namespace Glintmoor.Levels;

/// <summary>The text of a level: header lines, then grids of nine rows, the top one first.</summary>
public sealed class LevelText
{
    internal static readonly string[] grids = ["panels", "pieces", "stones", "portals", "belts", "scrolls", "marks"];

    // The line of each header and of each row of a grid, to name it in errors.
    readonly Dictionary<string, int> lines = [];
    readonly Dictionary<string, string[]> cells = [];

    LevelText(string file, string[] lines)
    {
        (File, Lines) = (file, lines);
        Board.difficulty = 1;
    }

    public string File { get; }
    public IReadOnlyList<string> Lines { get; }

    /// <summary>The level's number, which is the name of its file; 0 for other files.</summary>
    public int Number => int.TryParse(Path.GetFileNameWithoutExtension(File), out var number) ? number : 0;
    public Wish Wish => Wish.Of(Path.GetFileName(Path.GetDirectoryName(File)), Number);
    public Level.GameData Board { get; } = Blank();
    public int Difficulty => Board.difficulty;
    public List<string> Errors { get; } = [];

    /// <summary>Whether all lines could be read. A text that is whole can still break a rule, such as a portal without its other end.</summary>
    public bool IsWhole { get; private set; }

    /// <summary>The same as `Errors`, with what each is about, for the level editor.</summary>
    public List<LevelProblem> Problems { get; } = [];

    /// <summary>The first two remarks: what the level is called, and its idea in one sentence.</summary>
    public string Name { get; private set; } = "";
    public string Idea { get; private set; } = "";

    /// <summary>What each goal line asks for, in their order.</summary>
    public List<string> Goals { get; } = [];

    public static LevelText Read(string file) => Read(file, System.IO.File.ReadAllLines(file));

    public static LevelText Read(string file, string[] text)
    {
        var level = new LevelText(file, text);
        var remarks = text.TakeWhile(line => line.StartsWith('#')).Select(line => line[1..].Trim()).ToArray();
        (level.Name, level.Idea) = (remarks.ElementAtOrDefault(0) ?? "", remarks.ElementAtOrDefault(1) ?? "");
        // Such a letter would be lost when a tool writes the text.
        if (Array.FindIndex(text, static line => line.Contains('\uFFFD')) is >= 0 and var unread)
            level.Complain(unread, new("A letter can't be read: save the text as UTF-8.", ""));
        for (var at = 0; at < text.Length; at++)
        {
            var words = text[at].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || words[0][0] == '#') continue;
            var line = at;
            level.Try(line, () =>
            {
                if (words.Length == 1 && grids.Contains(words[0])) at = level.TakeGrid(words[0], text, line);
                else level.TakeHeader(words, line);
            });
        }
        level.PutCells();
        level.Board.scoreToReach ??= Proposal(level.Board);
        level.IsWhole = level.Errors.Count == 0;
        if (level.IsWhole)
            foreach (var problem in LevelChecks.Find(level.Board)) level.Complain(level.LineOf(problem), problem);
        return level;
    }

    /// <summary>Changes a header's line in the file, or adds one below the moves. Null removes the line.</summary>
    public void Write(string header, string? value)
    {
        var text = System.IO.File.ReadAllLines(File).ToList();
        var at = text.FindIndex(line => line.TrimStart().Split((char[]?)null)[0] == header);
        var line = $"{header,-10} {value}".TrimEnd();
        if (value == null && at >= 0) text.RemoveAt(at);
        else if (value != null && at >= 0) text[at] = line;
        else if (value != null) text.Insert(text.FindIndex(l => l.TrimStart().StartsWith("moves")) + 1, line);
        LevelWriter.Put(File, text);
    }

    // The scores for one, two and three stars in a level without them, until they are measured.
    static int[] Proposal(Level.GameData board)
    {
        var (one, two, three) = StarScoreCalculator.GetScores(board, .2f, .35f);
        return [one, two, three];
    }

    /// <summary>81 plain cells, without a rule or a goal.</summary>
    public static Level.GameData Blank()
    {
        static T[] All<T>(T value) => [.. Enumerable.Repeat(value, 81)];
        return new Level.GameData
        {
            panels = All(0),
            strengths = All(1),
            backlayers = All(-1),
            pieces = All(0),
            colors = All(0),
            panelInfos = All(""),
            conveyorInfos = All(""),
            isMaxMovesGame = true,
            numToGet = new int[6],
            sinkers = new int[2],
            blockers = new int[(int)BLOCKER_TYPE.MAX_COUNT],
            blockerInfos = [.. Enumerable.Range(0, (int)BLOCKER_TYPE.MAX_COUNT).Select(_ => new ImpressionInfo())],
        };
    }

    // ---- Lines ----

    void TakeHeader(string[] words, int line)
    {
        // A goal, a 'spawn' or a 'rule' has a line for each thing that it names, and jewels may have several.
        var key = words[0] is "goal" or "spawn" or "rule" ? $"{words[0]} {words.ElementAtOrDefault(1)}" : words[0];
        if (!lines.TryAdd(key, line) && key != "goal jewels") throw new LevelException($"A second line of '{key}'.");
        if (words is ["goal", var goal, ..])
        {
            Goals.Add(goal);
            lines["goal"] = lines[key] = line;
        }
        LevelHeaders.Take(Board, words);
    }

    // Returns the grid's last line.
    int TakeGrid(string name, string[] text, int head)
    {
        string[] Codes(int line) => text[line].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        if (!cells.TryAdd(name, new string[81])) throw new LevelException($"A second grid of {name}.");
        for (var row = 0; row < 9; row++)
        {
            var line = head + 1 + row;
            var codes = line < text.Length ? Codes(line) : [];
            if (codes.Length != 9)
            {
                cells.Remove(name);
                var fault = codes.Length == 0
                    ? $"Row {row + 1} of the {name} is missing: a grid has nine rows, without an empty line."
                    : $"Row {row + 1} of the {name} has {codes.Length} cells, not 9.";
                Complain(Math.Min(line, text.Length - 1), new(fault, name));
                // An empty line between its rows doesn't end a grid.
                bool GoesOn() => Codes(line).Length > 0 || line + 1 < text.Length && Codes(line + 1).Length == 9;
                while (line < text.Length && GoesOn()) line++;
                return line;
            }
            codes.CopyTo(cells[name], row * 9);
            lines[$"{name} {row}"] = line;
        }
        return head + 9;
    }

    // ---- Cells ----

    void PutCells()
    {
        Each("panels", (i, code) =>
        {
            var cell = Legend.Panel(code);
            Board.panels![i] = cell.Kind;
            Board.strengths![i] = Math.Max(1, cell.Number);
            Board.colors![i] = cell.Color;
        });
        Each("pieces", PutPiece);
        Each("stones", (i, code) => Board.backlayers![i] = code is "." or "-" ? -1 : Legend.Number(code) - 1);
        Each("portals", PutPortal);
        Each("marks", PutMark);
        Whole("panels", () => LevelShapes.JoinSquares(Board));
        Whole("panels", () => LevelShapes.NumberSwitches(Board));
        Whole("belts", () => LevelShapes.LayBelts(Board, cells.GetValueOrDefault("belts")));
        Whole("scrolls", () => LevelShapes.UnrollScrolls(Board, cells.GetValueOrDefault("scrolls")));
    }

    void PutPiece(int i, string code)
    {
        var cell = Legend.Piece(code);
        if (cell.Kind == Legend.Vacant)
        {
            Board.startPieces ??= [.. Enumerable.Repeat(true, 81)];
            Board.startPieces[i] = false;
            return;
        }
        if (cell.Color > 0 && Board.colors![i] > 0) throw new LevelException($"'{code}' stands on a panel that has a colour of its own.");
        Board.pieces![i] = cell.Kind;
        if (cell.Color > 0) Board.colors![i] = cell.Color;
        if (cell.Number > 0) (Board.fallBackTime ??= new int[81])[i] = cell.Number;
    }

    void PutPortal(int i, string code)
    {
        if (code is "." or "-") return;
        if (code[0] is not ('i' or 'o')) throw new LevelException($"'{code}' is neither a portal in (i1) nor out (o1).");
        (Board.portalTypes ??= new int[81])[i] = code[0] == 'i' ? 1 : 2;
        (Board.portalIndices ??= new int[81])[i] = Legend.Number(code[1..]) is > 0 and var pair
            ? pair
            : throw new LevelException("Portals are numbered from 1 on.");
    }

    void PutMark(int i, string code)
    {
        int[] place = [i % 9, 8 - i / 9];
        switch (code)
        {
            case "." or "-": break;
            case "key": Board.sinkerGoal = [.. Board.sinkerGoal ?? [], .. place]; break;
            case "fly": Board.climberSpawn = [.. Board.climberSpawn ?? [], .. place]; break;
            default:
                throw new LevelException($"'{code}' marks nothing; 'key' is where keys are collected, 'fly' where butterflies come from.");
        }
    }

    void Each(string grid, Action<int, string> put)
    {
        if (!cells.TryGetValue(grid, out var codes)) return;
        for (var i = 0; i < 81; i++)
        {
            var at = i;
            Try(lines[$"{grid} {i / 9}"], () => put(at, codes[at]), new("", grid, at));
        }
    }

    void Whole(string grid, Action put) => Try(lines.GetValueOrDefault($"{grid} 0"), put);

    // ---- Complaints ----

    void Try(int line, Action action, LevelProblem? about = null)
    {
        try { action(); }
        catch (LevelException e) { Complain(line, (about ?? new("", "")) with { Text = e.Message }); }
        catch (CellException e) { Complain(LineOf(e.Problem), e.Problem); }
    }

    int LineOf(LevelProblem problem) =>
        lines.GetValueOrDefault(
            problem.Cell >= 0 && cells.ContainsKey(problem.About) ? $"{problem.About} {problem.Cell / 9}" : problem.About);

    // Notes a problem. In `Errors` it's written as compilers do it, so that editors can jump to the line.
    void Complain(int line, LevelProblem problem)
    {
        Problems.Add(problem);
        Errors.Add($"{File}({line + 1}): error LEVEL: {problem.Text}");
    }
}

/// <summary>What is wrong, the header or grid that it's about, and the cell if it's one.</summary>
public sealed record LevelProblem(string Text, string About, int Cell = -1);

public sealed class CellException(LevelProblem problem) : Exception(problem.Text)
{
    public LevelProblem Problem { get; } = problem;
}

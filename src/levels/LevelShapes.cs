using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;
using static Glintmoor.Game.Boards.Engine.ConveyorControl;

namespace Glintmoor.Levels;

/// <summary>Things that span several cells: large objects, switches, belts and scrolls. The level data tells for each cell which part of them it is.</summary>
public static class LevelShapes
{
    const string Arrows = "<v>^";
    static readonly int[] steps = [-1, 9, 1, -9];

    /// <summary>Finds the cell that lies beside another in a direction; -1 beyond the edge.</summary>
    public static int Beside(int cell, DIRECTION to) => to switch
    {
        DIRECTION.LEFT when cell % 9 == 0 => -1,
        DIRECTION.RIGHT when cell % 9 == 8 => -1,
        _ => cell + steps[(int)to] is >= 0 and < 81 and var next ? next : -1,
    };

    public static string Arrow(int way) => Arrows[way].ToString();

    static DIRECTION Opposite(DIRECTION d) => (DIRECTION)(((int)d + 2) % 4);

    // ---- Objects of two by two cells ----

    /// <summary>Makes a large object of four cells with the same code. The first one from the top left takes its three neighbours.</summary>
    public static void JoinSquares(Level.GameData level)
    {
        var taken = new bool[81];
        var written = (int[])level.panels!.Clone();
        for (var i = 0; i < 81; i++)
        {
            if (taken[i] || Kinds.Panel(written[i])?.Quarters == null) continue;
            int[] parts = i % 9 < 8 && i < 72 ? [i + 9, i + 10, i, i + 1] : [];
            if (parts.Length == 0 || parts.Any(p => taken[p] || written[p] != written[i]))
                throw new CellException(new("Something of two by two cells isn't whole here.", "panels", i));
            PutSquare(level, i + 9, written[i]);
            foreach (var part in parts) taken[part] = true;
        }
    }

    /// <summary>Puts a large object by its bottom left cell.</summary>
    public static void PutSquare(Level.GameData level, int root, int kind)
    {
        int[] parts = [root, root + 1, root - 9, root - 8], quarters = Kinds.Panel(kind)!.Quarters!;
        for (var p = 0; p < 4; p++)
        {
            level.panels![parts[p]] = quarters[p];
            level.strengths![parts[p]] = 1;
            level.panelInfos![parts[p]] = kind == PanelIds.Tap ? "" : $$"""{"Index":{{p}}}""";
        }
    }

    /// <summary>Numbers the cells of each group of switches as they are read. Pieces go round a group in this order.</summary>
    public static void NumberSwitches(Level.GameData level)
    {
        var counts = new int[16];
        for (var i = 0; i < 81; i++)
            if (level.panels![i] == PanelIds.Switch)
                level.panelInfos![i] = $$"""{"GroupIndex":{{level.strengths![i]}},"Index":{{counts[level.strengths[i]]++}}}""";
    }

    // ---- Belts ----

    /// <summary>Arrows carry to the next cell, "@" and "%" are quarters of a plate that turns with the clock or against it.</summary>
    public static void LayBelts(Level.GameData level, string[]? codes)
    {
        if (codes == null) return;
        LayPlates(level, codes);
        var ways = codes.Select((code, i) => Way(code, i)).ToArray();
        for (var i = 0; i < 81; i++)
        {
            if (ways[i] is not { } way) continue;
            var before = Enumerable.Range(0, 4)
                .Select(d => (DIRECTION)d)
                .Where(d => Beside(i, d) is >= 0 and var from && ways[from] == Opposite(d))
                .ToList();
            if (before.Count > 1) throw new CellException(new("Two belts run into one cell.", "belts", i));
            var next = Beside(i, way);
            var goesOn = next >= 0 && ways[next] is { } following && following != Opposite(way);
            if (before.Count == 0 && !goesOn) throw new CellException(new("A belt needs at least two cells.", "belts", i));
            if (!goesOn && way != Opposite(before[0]))
                throw new CellException(new("A belt ends straight on, not with a bend.", "belts", i));
            var type = before.Count == 0 ? TYPE.BEGIN : goesOn ? TYPE.MIDDLE : TYPE.END;
            var portal = codes[i].Length > 1 ? Legend.Number(codes[i][1..]) : 0;
            if (portal > 0 && type == TYPE.MIDDLE)
                throw new CellException(new("Only the ends of a belt have a portal number.", "belts", i));
            Put(level, i, type, before.Count == 0 ? Opposite(way) : before[0], way, IMAGE_TYPE.DEFAULT, portal);
        }
    }

    static DIRECTION? Way(string code, int cell) => code[0] switch
    {
        '.' or '-' or '@' or '%' when code.Length == 1 => null,
        var c when Arrows.IndexOf(c) is >= 0 and var way => (DIRECTION)way,
        _ => throw new CellException(new($"'{code}' is no belt; arrows {Arrows}, '@' and '%' are.", "belts", cell)),
    };

    static void LayPlates(Level.GameData level, string[] codes)
    {
        var taken = new bool[81];
        for (var i = 0; i < 81; i++)
        {
            if (codes[i] is not ("@" or "%") || taken[i]) continue;
            int[] parts = i % 9 < 8 && i < 72 ? [i + 1, i, i + 9, i + 10] : [];
            if (parts.Length == 0 || parts.Any(p => taken[p] || codes[p] != codes[i]))
                throw new CellException(new("A plate isn't whole here.", "belts", i));
            foreach (var part in parts) taken[part] = true;
            PutPlate(level, i + 9, codes[i] == "@");
        }
    }

    /// <summary>Puts a turning plate by its bottom left cell.</summary>
    public static void PutPlate(Level.GameData level, int root, bool clockwise)
    {
        int[] parts = [root - 8, root - 9, root, root + 1];
        var plate = clockwise ? IMAGE_TYPE.PLATE_CLOCKWISE : IMAGE_TYPE.PLATE_COUNTERCLOCKWISE;
        for (var p = 0; p < 4; p++)
        {
            var (here, next) = ((DIRECTION)p, (DIRECTION)((p + 1) % 4));
            var (from, to) = clockwise ? (here, next) : (next, here);
            Put(level, parts[p], TYPE.MIDDLE, from, to, plate, 0);
        }
    }

    static void Put(Level.GameData level, int cell, TYPE type, DIRECTION from, DIRECTION to, IMAGE_TYPE image, int portal) =>
        level.conveyorInfos![cell] =
            $$"""{"Type":"{{type}}","In":"{{from}}","Out":"{{to}}","ImageType":"{{image}}","PortalIndex":{{portal}}}""";

    // ---- Scrolls ----

    /// <summary>A scroll lies straight, and its arrows point to the end that rolls up first.</summary>
    public static void UnrollScrolls(Level.GameData level, string[]? codes)
    {
        if (codes == null) return;
        for (var i = 0; i < 81; i++)
        {
            if (codes[i] is "." or "-") continue;
            if (codes[i].Length != 1 || Arrows.IndexOf(codes[i][0]) is var way && way < 0)
                throw new CellException(new($"'{codes[i]}' is no part of a scroll; arrows {Arrows} are.", "scrolls", i));
            if (level.panels![i] != PanelIds.Floor) throw new CellException(new("A scroll needs plain floor.", "scrolls", i));
            bool IsPart(DIRECTION d) => Beside(i, d) is >= 0 and var at && codes[at] == codes[i];
            var type = !IsPart((DIRECTION)way) ? "END" : IsPart(Opposite((DIRECTION)way)) ? "MIDDLE" : "BEGIN";
            PutScroll(level, i, type, (DIRECTION)way);
        }
    }

    public static void PutScroll(Level.GameData level, int cell, string type, DIRECTION way)
    {
        level.panels![cell] = PanelIds.Scroll;
        level.magicScrollInfos ??= [.. Enumerable.Repeat("", 81)];
        level.magicScrollInfos[cell] = $$"""{"Type":"{{type}}","Dir":"{{way}}"}""";
    }
}

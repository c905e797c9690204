using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Levels;

/// <summary>What a player sees of a level at a glance: its outline, and what lies on it.</summary>
public sealed class LevelFace
{
    // Outlines that differ in fewer cells look the same.
    const int least = 3;
    readonly bool[] floor, open;
    readonly string[] marks;

    public LevelFace(Level.GameData level)
    {
        floor = [.. level.panels!.Select(p => p is not (PanelIds.Hole or PanelIds.Wall))];
        marks = [.. Enumerable.Range(0, 81).Select(i => Mark(level, i))];
        open = [.. Enumerable.Range(0, 81).Select(IsOpen)];

        bool IsOpen(int i) => LevelChecks.HasFloor(level, i)
            && Kinds.Panel(level.panels![i]) is { IsHolding: false }
            && Kinds.Piece(level.pieces![i]) is { Cover: null } piece && (piece.Can & (Can.Match | Can.BeMade)) != 0;
    }

    static string Mark(Level.GameData level, int i)
    {
        var (panel, piece, belt) = (level.panels![i], level.pieces![i], level.conveyorInfos![i]);
        return (panel is PanelIds.Floor or PanelIds.Hole or PanelIds.Wall ? "" : $"{panel}")
            + (piece == PieceIds.Jewel ? "" : $"p{piece}")
            + (level.backlayers![i] < 0 ? "" : "s")
            + (belt.Length == 0 ? "" : "b")
            + (level.portalTypes?[i] > 0 ? "o" : "");
    }

    public bool HasOutlineOf(LevelFace other) => HasOutline(other.floor);
    public bool HasOutline(IEnumerable<bool> cells) => floor.Zip(cells).Count(c => c.First != c.Second) < least;

    /// <summary>In how many places three jewels can lie in a line at the start. Boards with few of them often have to be shuffled.</summary>
    public int Room
    {
        get
        {
            bool IsOpen(int first, int step) => open[first] && open[first + step] && open[first + 2 * step];
            var across = Enumerable.Range(0, 81).Count(i => i % 9 < 7 && IsOpen(i, 1));
            var upright = Enumerable.Range(0, 63).Count(i => IsOpen(i, 9));
            return across + upright;
        }
    }

    /// <summary>From 0 to 1: half for the outline, half for what lies on it.</summary>
    public double Likeness(LevelFace other)
    {
        int shared = 0, either = 0, same = 0, marked = 0;
        for (var i = 0; i < 81; i++)
        {
            if (floor[i] && other.floor[i]) shared++;
            if (floor[i] || other.floor[i]) either++;
            if (marks[i] + other.marks[i] == "") continue;
            marked++;
            if (marks[i] == other.marks[i]) same++;
        }
        return (double)shared / either / 2 + (marked == 0 ? 0 : (double)same / marked / 2);
    }

    /// <summary>The part of the floor on which only plain jewels lie. It should be about half.</summary>
    public double PlainPart => floor.Where((isFloor, i) => isFloor && marks[i] is "" or "s").Count() / (double)floor.Count(f => f);
}

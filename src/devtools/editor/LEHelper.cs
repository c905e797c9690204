using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using static Glintmoor.Game.Boards.Engine.ConveyorControl;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>What the editor's cells share: the current brush, the list of all cells, and the paths that are being drawn.</summary>
public static class LEHelper
{
    static State state => World.Current.Get<State>();

    /// <summary>One step each, in the order of the belts' directions: left, down, right, up.</summary>
    public static readonly Point[] direction = [new(-1, 0), new(0, -1), new(1, 0), new(0, 1)];

    public static LEItem? CurrentItem { get => state.CurrentItem; set => state.CurrentItem = value; }
    public static List<LECell> Cells => state.Cells;
    public static LECell? SelectedCell { get => state.SelectedCell; set => state.SelectedCell = value; }

    /// <summary>The cells of the belt that is being drawn, in the order of drawing. `magicScrollList` holds those of a scroll.</summary>
    public static List<LECell> conveyorList => state.Conveyor;
    public static List<LECell> magicScrollList => state.MagicScroll;

    public static LECell? At(int x, int y) => x is >= 0 and < LevelEditorPage.BoardWidth && y is >= 0 and < LevelEditorPage.BoardWidth
        ? Cells.ElementAtOrDefault(x + y * LevelEditorPage.BoardWidth)
        : null;
    public static LECell? Beside(LECell cell, int way) => At(cell.X + direction[way].x, cell.Y + direction[way].y);

    // The direction from one cell to its neighbour, or -1 if they aren't neighbours.
    static int Way(LECell from, LECell to) => Array.IndexOf(direction, to.PT - from.PT);

    public static int GetConveyorDirection(int index, bool isIn) => Way(conveyorList[index], conveyorList[index + (isIn ? -1 : 1)]);

    // ---- Drawing a path ----

    /// <summary>
    /// Paints the next cell of a path. If a fast pointer has skipped a corner, that is added. If the pointer goes back to a cell
    /// of the path, all cells after that are removed.
    /// </summary>
    public static void Follow(LECell cell)
    {
        var isBelt = CurrentItem!.Type == LEItem.TYPE.CONVEYOR;
        var path = isBelt ? conveyorList : magicScrollList;
        // Once it's back on its first cell a belt is closed, and there's nothing more to draw.
        if (path.Count > 0 && path[^1] == cell || path.Count > 4 && path[0] == path[^1]) return;
        if (path.IndexOf(cell) is >= 0 and var at && (at > 0 || path.Count < 4 || !isBelt))
        {
            foreach (var late in path[(at + 1)..]) late.Remove();
            path.RemoveRange(at + 1, path.Count - at - 1);
            return;
        }
        if (path.Count > 0 && Way(path[^1], cell) < 0)
        {
            if (At(cell.X, path[^1].Y) is { } corner && Way(path[^1], corner) >= 0 && Way(corner, cell) >= 0 && !path.Contains(corner))
                Add(corner);
            else EndDrawing();
        }
        Add(cell);

        void Add(LECell next)
        {
            if (!path.Contains(next)) next.UpdateCell();
            path.Add(next);
            // Drawn after each cell, so that the developer sees the path grow.
            if (isBelt) LayConveyor();
            else LayMagicScroll();
        }
    }

    public static void EndDrawing()
    {
        EndConveyorDrawing();
        EndMagicScrollDrawing();
    }

    // Gives each cell of the drawn belt its ways in and out.
    static void LayConveyor()
    {
        var isRing = conveyorList.Count > 4 && conveyorList[0] == conveyorList[^1];
        var last = conveyorList.Count - (isRing ? 2 : 1);
        for (var k = 0; k <= last && last > 0; k++)
        {
            var (from, to) = (k > 0 ? GetConveyorDirection(k, true) : -1, k < last || isRing ? GetConveyorDirection(k, false) : -1);
            if (k == 0) from = isRing ? Way(conveyorList[0], conveyorList[last]) : (to + 2) % 4;
            if (to < 0) to = (from + 2) % 4;
            conveyorList[k].DrawConveyor(new Info
            {
                Type = isRing ? TYPE.MIDDLE : k == 0 ? TYPE.BEGIN : k == last ? TYPE.END : TYPE.MIDDLE,
                In = (DIRECTION)from,
                Out = (DIRECTION)to,
            });
        }
    }

    public static void EndConveyorDrawing()
    {
        LayConveyor();
        if (conveyorList.Count == 1) conveyorList[0].KeepConveyor();
        if (conveyorList.Count > 3 && conveyorList[0] != conveyorList[^1]) Close(conveyorList[0], conveyorList[^1]);
        conveyorList.Clear();
    }

    // Joins a belt's end and beginning if the end lies right behind the beginning.
    static void Close(LECell first, LECell last)
    {
        if (first.Conveyor is not { } begin || last.Conveyor is not { } end || Beside(first, (int)begin.In) != last) return;
        first.DrawConveyor(begin with { Type = TYPE.MIDDLE });
        last.DrawConveyor(end with { Type = TYPE.MIDDLE, Out = (DIRECTION)Way(last, first) });
    }

    public static int GetMagicScrollDirection()
    {
        var (from, to) = (magicScrollList[0], magicScrollList[1]);
        return to.X < from.X ? 0 : to.X > from.X ? 2 : to.Y < from.Y ? 1 : 3;
    }

    // Draws the scroll as far as its path is straight, and returns the number of these cells.
    static int LayMagicScroll()
    {
        var path = magicScrollList;
        if (path.Count == 1) path[0].DrawMagicScroll(new(MagicScrollPanel.TYPE.END, MagicScrollPanel.DIRECTION.UP));
        if (path.Count < 2) return path.Count;
        var (way, length) = (GetMagicScrollDirection(), 1);
        while (length < path.Count && path[length] == Beside(path[length - 1], way)) length++;
        for (var k = 0; k < length; k++)
        {
            var part = k == 0 ? MagicScrollPanel.TYPE.BEGIN : k == length - 1 ? MagicScrollPanel.TYPE.END : MagicScrollPanel.TYPE.MIDDLE;
            path[k].DrawMagicScroll(new(part, (MagicScrollPanel.DIRECTION)way));
        }
        return length;
    }

    /// <summary>Removes the cells of the path that don't lie in line with its beginning.</summary>
    public static void EndMagicScrollDrawing()
    {
        foreach (var bent in magicScrollList[LayMagicScroll()..]) bent.Remove();
        magicScrollList.Clear();
    }

    sealed class State
    {
        public readonly List<LECell> Cells = [], Conveyor = [], MagicScroll = [];
        public LEItem? CurrentItem;
        public LECell? SelectedCell;
    }
}

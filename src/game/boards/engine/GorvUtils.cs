using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>The board that is being played, and methods that fit views to its cells.</summary>
public static class GorvUtils
{
    static State state => World.Current.Get<State>();

    public static GameManager GM { get => state.GM!; set => state.GM = value; }
    public static bool HasGM => state.GM.Exists();

    sealed class State { public GameManager? GM; }

    /// <summary>
    /// Scales the view to one cell. Its click area is a square that also covers half of the gap around
    /// the cell and a little more, so that no click gets lost between two cells.
    /// </summary>
    public static void autoScaleRatio(SceneObject view, float ratio)
    {
        view.Scale = new Vector2(GetScaleRatio(view, ratio));
        if (view.Get<Collider>() is not { } collider) return;
        var size = findObjectBounds(view);
        var side = Math.Max(size.X, size.Y);
        collider.Box = Box.Around(default, new(side * (1.001f + GameManager.BOARD_PADDING)));
    }

    public static void autoScale(SceneObject view, float scale) => autoScaleRatio(view, scale);
    public static void autoScalePadded(SceneObject view) => autoScaleRatio(view, 1);

    /// <summary>The scale that fits the view, without changing it.</summary>
    public static float GetScaleRatio(SceneObject view, float ratio)
    {
        var size = findObjectBounds(view);
        return GameManager.Size / Math.Max(Math.Max(size.X, size.Y), 1e-7f) * ratio;
    }

    // The view's size without its scale: that of `FitSize` if it has one, otherwise that of its first picture.
    static Vector2 findObjectBounds(SceneObject view)
    {
        if (view.Get<FitSize>() is { } given) return given.Size;
        if (view.GetInChildren<Picture>() is { } picture) return picture.LocalBounds.Size;
        Log.Error($"'{view}' has nothing to be seen that could be fitted to a cell.");
        return new(1);
    }

    /// <summary>How many whole columns at the left and right edge, and whole rows at the top and bottom, are empty.</summary>
    public static (int Left, int Right, int Top, int Bottom) GetEmptyCountsFromBoard()
    {
        bool Column(int x) => Enumerable.Range(0, 9).All(y => GM[x, y]!.PND is EmptyPanel);
        bool Row(int y) => Enumerable.Range(0, 9).All(x => GM[x, y]!.PND is EmptyPanel);
        static int Count(Func<int, bool> isEmpty)
        {
            var count = 0;
            while (count < 8 && isEmpty(count)) count++;
            return count;
        }
        return (Count(Column), Count(i => Column(8 - i)), Count(i => Row(8 - i)), Count(Row));
    }

    /// <summary>The size for reports: 9 less the difference between the empty edges. A smaller board in the middle counts as 9 by 9.</summary>
    public static (int Width, int Height) GetBoardSize()
    {
        var (left, right, top, bottom) = GetEmptyCountsFromBoard();
        return (9 - Math.Abs(left - right), 9 - Math.Abs(bottom - top));
    }
}

/// <summary>For views made of several parts: the size that is fitted to a cell.</summary>
public sealed class FitSize(Vector2 size) : Component
{
    public Vector2 Size { get; } = size;
}

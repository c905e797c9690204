using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards;

/// <summary>The board with its floor, frame and camera, as a level's page holds it.</summary>
public static class BoardScene
{
    const float cell = GameManager.Size * (1 + GameManager.BOARD_PADDING), cellOnStage = 68;

    // Where the middle of the grid stands on the stage.
    static readonly Vector2 middle = new(320, 580);

    // The area in which panels and pieces are visible: new pieces slide in from under the frame.
    static Box Cells => Box.Around(new Vector2(4 * GameManager.BOARD_PADDING * GameManager.Size), new(cell * 9 + .04f));

    /// <summary>Creates the board below `parent`, or at the top of the world.</summary>
    public static GameManager Make(SceneObject? parent = null)
    {
        BoardViews.Register();
        var camera = Cameras.Main;
        camera.HalfHeight = Camera.Stage.Y / 2 / (cellOnStage / cell);
        camera.Survives = true;
        if (camera.World == null) World.Current.Add(camera);
        var board = new Visual
        {
            Name = "GameManager",
            Children = [new BoardOutline { Name = "Bound", Z = 20 }, new Visual { Name = "Cells", Cutout = new Cutout { Box = Cells } }],
        };
        // The gaps grow with the index, so the grid's middle lies a little off the origin.
        board.Position = (middle - Camera.Stage / 2) / camera.PixelsPerUnit - new Vector2(4 * GameManager.BOARD_PADDING * GameManager.Size);
        var manager = new GameManager { Bound = board.Children[0] as IBoardBound, CellLayer = board.Children[1] };
        (parent ?? World.Current.Root).Add(board);
        board.Add(manager);
        return manager;
    }
}

/// <summary>The frame around the cells of any shape: one tile on every point where four cells meet.</summary>
public sealed class BoardOutline : Visual, IBoardBound
{
    const float pitch = GameManager.Size * (1 + GameManager.BOARD_PADDING);
    readonly List<(Sprite Sprite, Vector2 Place, int Turn)> tiles = [];

    public void SetBlockPositions(IReadOnlyList<Point> cells)
    {
        tiles.Clear();
        var there = cells.ToHashSet();
        for (var y = -1; y < GameManager.HEIGHT; y++)
            for (var x = -1; x < GameManager.WIDTH; x++)
            {
                if (Choose(Has(x, y + 1), Has(x + 1, y + 1), Has(x + 1, y), Has(x, y)) is not var (name, turn)) continue;
                if (SpriteCacheHelper.Get(name) is not { } sprite) continue;
                var place = new Vector2(x + .5f - 4, y + .5f - 4) * pitch;
                tiles.Add((sprite, place + new Vector2(4 * GameManager.BOARD_PADDING * GameManager.Size), turn));
            }

        bool Has(int x, int y) => there.Contains(new(x, y));
    }

    // The tile for a point, and how many quarters it's turned counterclockwise. The
    // arguments tell which of the cells around the point exist.
    static (string, int)? Choose(bool upperLeft, bool upperRight, bool lowerRight, bool lowerLeft)
    {
        var corners = (upperLeft ? 8 : 0) | (upperRight ? 4 : 0) | (lowerRight ? 2 : 0) | (lowerLeft ? 1 : 0);
        return corners switch
        {
            0 => null,
            15 => ("outline-fill", 0),
            3 => ("outline-edge", 0), 6 => ("outline-edge", 1), 12 => ("outline-edge", 2), 9 => ("outline-edge", 3),
            2 => ("outline-corner", 0), 4 => ("outline-corner", 1), 8 => ("outline-corner", 2), 1 => ("outline-corner", 3),
            7 => ("outline-inner", 0), 14 => ("outline-inner", 1), 13 => ("outline-inner", 2), 11 => ("outline-inner", 3),
            10 => ("outline-diagonal", 0),
            _ => ("outline-diagonal", 1),
        };
    }

    protected override void Draw(Painter painter)
    {
        foreach (var (sprite, place, turn) in tiles)
        {
            var (sin, cos) = turn switch { 1 => (1f, 0f), 2 => (0, -1), 3 => (-1, 0), _ => (0, 1) };
            Vector2 right = new Vector2(cos, sin) * (pitch / 2), up = new Vector2(-sin, cos) * (pitch / 2);
            painter.Sprite(sprite, new Corners(place - right - up, place - right + up, place + right + up, place + right - up), Tint);
        }
    }
}

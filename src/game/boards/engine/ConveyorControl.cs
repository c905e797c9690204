using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>Reads the records of belts and turning plates: from where each cell gets its piece, and to where it passes it on.</summary>
public static class ConveyorControl
{
    public enum TYPE { BEGIN, MIDDLE, END }
    public enum DIRECTION { LEFT, DOWN, RIGHT, UP }
    public enum IMAGE_TYPE { DEFAULT, PLATE_CLOCKWISE, PLATE_COUNTERCLOCKWISE }

    static readonly JsonSerializerOptions json = new()
    {
        Converters = { new JsonStringEnumConverter() },
        PropertyNameCaseInsensitive = true,
    };

    public sealed record Info
    {
        public TYPE Type { get; init; }

        /// <summary>The side from which pieces come.</summary>
        public DIRECTION In { get; init; }

        /// <summary>The side to which pieces leave.</summary>
        public DIRECTION Out { get; init; }
        public IMAGE_TYPE ImageType { get; init; }

        /// <summary>Pieces that leave at a belt's end come in again at the beginning with the same number; with 0, that's the belt's own beginning.</summary>
        public int PortalIndex { get; init; }
    }

    public static Info ConvertToPanelInfo(string text) => JsonSerializer.Deserialize<Info>(text, json) ?? new Info();

    static Info InfoOf(Board cell)
    {
        if (cell.ConveyorInfo == null) Debugger.Assert(false, $"Conveyor error : {cell.GM.CurrentLevel?.GlobalIndex}");
        return cell.ConveyorInfo ?? new Info();
    }

    public static TYPE GetType(Board cell) => InfoOf(cell).Type;
    public static DIRECTION GetIn(Board cell) => InfoOf(cell).In;
    public static DIRECTION GetOut(Board cell) => InfoOf(cell).Out;

    public static Board? GetNeighbor(Board cell, DIRECTION direction) => direction switch
    {
        DIRECTION.LEFT => cell.Left, DIRECTION.DOWN => cell.Bottom, DIRECTION.RIGHT => cell.Right, _ => cell.Top,
    };

    public static Board? GetPrev(Board cell) => InfoOf(cell) is { Type: not TYPE.BEGIN } info ? GetNeighbor(cell, info.In) : null;
    public static Board? GetNext(Board cell) => InfoOf(cell) is { Type: not TYPE.END } info ? GetNeighbor(cell, info.Out) : null;
    public static Vector2 GetInPosition(Board cell) => GetNeighborPosition(cell, InfoOf(cell).In);
    public static Vector2 GetOutPosition(Board cell) => GetNeighborPosition(cell, InfoOf(cell).Out);

    /// <summary>The middle of the plate that turns under the cell; null for a belt.</summary>
    public static Vector2? GetHub(Board cell)
    {
        var info = InfoOf(cell);
        if (info.ImageType == IMAGE_TYPE.DEFAULT) return null;
        if (GetNeighbor(cell, info.In) is not { } from || GetNeighbor(cell, info.Out) is not { } to) return null;
        return (from.Position + to.Position) / 2;
    }

    static Vector2 GetNeighborPosition(Board cell, DIRECTION direction) => cell.Position + GameManager.Size * direction switch
    {
        DIRECTION.LEFT => new Vector2(-1, 0), DIRECTION.DOWN => new(0, -1), DIRECTION.RIGHT => new(1, 0), _ => new(0, 1),
    };
}

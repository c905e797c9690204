using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic.Utility;

/// <summary>Converts positions of the world to those on a canvas.</summary>
public static class UiConvertUtils
{
    /// <summary>Finds the first `T` in the whole tree to which `transform` belongs.</summary>
    public static T? GetHighestComponentInHierarchy<T>(SceneObject transform) where T : class
    {
        while (transform.Parent is { } up) transform = up;
        return transform.GetInChildren<T>();
    }

    /// <summary>The size of an element's canvas, divided by that of the stage for which screens are drawn.</summary>
    public static Vector2 GetCanvasRealSizeRatio(Element rectangle) =>
        (rectangle.GetInParents<Canvas>()?.Size ?? Camera.Stage) / Camera.Stage;

    /// <summary>Where a point of the world lies on a canvas; the point itself without one.</summary>
    public static Vector2 ConvertToUiPosition(Vector2 worldPos, Canvas? upperParentCanvas)
    {
        if (upperParentCanvas.Exists())
        {
            var place = upperParentCanvas.ToLocal((upperParentCanvas.Camera ?? Cameras.Main).ToScreen(worldPos));
            return AdjustUiPositionToRealCanvasSize(upperParentCanvas, place);
        }
        Log.Error("ConvertToUiPosition needs a canvas.");
        return worldPos;
    }

    public static Vector2 AdjustUiPositionToRealCanvasSize(Element rectangle, Vector2 uiPos) => uiPos / GetCanvasRealSizeRatio(rectangle).Y;
}

public static class UiRectExtension
{
    public static Box GetBounds(this Element rectangle) => Box.Between(rectangle.WorldCorners.BottomLeft, rectangle.WorldCorners.TopRight);
}

public static class MeshTextExtension
{
    public static void SetSortingOrder(this Label text, int order) => text.Order = order;
    public static int GetSortingOrder(this Label text) => text.Order;
}

public static class TextureExtension
{
    /// <summary>Cuts off all transparent edges. One pixel remains of an empty picture.</summary>
    public static Bitmap Trim(this Bitmap texture)
    {
        bool IsSeen(int x, int y) => texture.Pixels[(y * texture.Width + x) * 4 + 3] > 0;
        var rows = Enumerable.Range(0, texture.Height)
            .Where(y => Enumerable.Range(0, texture.Width).Any(x => IsSeen(x, y)))
            .DefaultIfEmpty(0)
            .ToArray();
        var columns = Enumerable.Range(0, texture.Width).Where(x => rows.Any(y => IsSeen(x, y))).DefaultIfEmpty(0).ToArray();
        var left = columns[0];
        var top = rows[0];
        var width = columns[^1] - columns[0] + 1;
        var height = rows[^1] - rows[0] + 1;
        var part = new Bitmap(width, height, new byte[width * height * 4]);
        for (var y = 0; y < height; y++)
            texture.Pixels.AsSpan(((top + y) * texture.Width + left) * 4, width * 4).CopyTo(part.Pixels.AsSpan(y * width * 4));
        return part;
    }
}

public static class TransformExtension
{
    /// <summary>Sets the layer of an object and of everything below it.</summary>
    public static void ChangeLayersRecursively(this SceneObject transform, SortingLayer layer)
    {
        foreach (var visual in transform.GetAllInChildren<Visual>(inactiveToo: true)) visual.Layer = layer;
    }

    public static void ChangeLayersRecursively(this SceneObject transform, string name) =>
        transform.ChangeLayersRecursively(Enum.Parse<SortingLayer>(name));

    /// <summary>The names of all objects from the topmost parent down to this one, as in "Canvas/Button/Icon". The world's root is left out.</summary>
    public static string GetFullName(this SceneObject transform) =>
        transform.Parent is { } parent && parent != transform.World?.Root ? $"{parent.GetFullName()}/{transform.Name}" : transform.Name;

    public static void SetDefault(this SceneObject transform) =>
        (transform.Position, transform.Scale, transform.Rotation) = (default, Vector2.One, 0);
}

/*
 * Fills a page with buttons made by the grid's template and places them row by row around the
 * offset; a repeated Reset keeps the buttons it has and makes only those still missing.
 */
using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>How the buttons on a `PackagePage` are laid out.</summary>
public sealed record PackageGrid(int Columns, int Rows, Vector2 Cell, Vector2 Gap, Vector2 Offset, Func<SceneObject> Template);

/// <summary>One page of level buttons, centred, the first row on top.</summary>
public sealed class PackagePage : Component
{
    public List<SceneObject> levels { get; } = [];
    public int packageWidth { get; private set; }
    public int packageHeight { get; private set; }

    public SceneObject? this[int index] => index >= 0 && index < levels.Count ? levels[index] : null;

    public void Reset(PackageGrid scroller)
    {
        (packageWidth, packageHeight) = (scroller.Columns, scroller.Rows);
        while (levels.Count < packageWidth * packageHeight)
        {
            var made = scroller.Template();
            Object.Add(made);
            levels.Add(made);
        }
        var count = new Vector2(packageWidth, packageHeight);
        // Half the size of the whole grid: three columns and two rows of 100 by 100, with gaps of
        // 10, give (160, 105).
        var corner = (scroller.Cell * count + scroller.Gap * (count - Vector2.One)) / 2;
        for (var i = 0; i < packageWidth * packageHeight; i++)
        {
            // In that grid, index 4 is column 1, row 1, with its middle at (160, 160) counted from
            // the top left. Turning y upwards then puts it at (0, -55) from the offset.
            var place = new Vector2(i % packageWidth, i / packageWidth) * (scroller.Cell + scroller.Gap) + scroller.Cell / 2;
            levels[i].Position = scroller.Offset + new Vector2(place.X - corner.X, corner.Y - place.Y);
        }
    }
}

namespace Glintmoor.Engine.Ui;

/// <summary>Shows nothing of its children outside its own rectangle, and doesn't let the pointer reach them there.</summary>
public class Clip : Element
{
    readonly Cutout cutout = new() { Box = default };

    /// <summary>How far children are also shown beyond the left and right edge.</summary>
    public float Overhang { get; init; }

    /// <summary>How much at the upper or lower edge is covered by something else: children aren't shown there.</summary>
    public float CoveredAbove { get; set; }
    public float CoveredBelow { get; set; }

    public override Cutout? Cutout
    {
        get
        {
            var box = LocalBounds;
            cutout.Box = new(
                box.X - Overhang, box.Y + CoveredBelow, box.Width + 2 * Overhang, box.Height - CoveredAbove - CoveredBelow);
            return cutout;
        }
        set { }
    }
}

namespace Glintmoor.Engine.Ui;

/// Shows nothing of its children outside its own rectangle, and doesn't let the pointer reach them there.
public class Clip : Element
{
    readonly Cutout cutout = new() { Box = default };

    /// Children are seen this far beyond its left and right edge.
    public float Overhang { get; init; }

    public override Cutout? Cutout
    {
        get
        {
            var box = LocalBounds;
            cutout.Box = box with { X = box.X - Overhang, Width = box.Width + 2 * Overhang };
            return cutout;
        }
        set { }
    }
}

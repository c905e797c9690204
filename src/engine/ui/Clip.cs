namespace Glintmoor.Engine.Ui;

/// Shows nothing of its children outside its own rectangle, and doesn't let the pointer reach them there.
public class Clip : Element
{
    readonly Cutout cutout = new() { Box = default };

    public override Cutout? Cutout
    {
        get
        {
            cutout.Box = LocalBounds;
            return cutout;
        }
        set { }
    }
}

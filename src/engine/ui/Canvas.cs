namespace Glintmoor.Engine.Ui;

/// The root of a screen: the whole stage, in stage units. One inside another keeps its place in the order,
/// unless it names a layer or an order of its own, which then counts against everything.
public class Canvas : Element
{
    public Canvas() => Pivot = default;

    public override bool IsOnStage => true;

    /// Switched off, nothing of it is drawn or touched while its objects live on.
    public bool Enabled { get => IsShown; set => IsShown = value; }

    protected override void Settle()
    {
        if (Parent is Element) base.Settle();
        else Put(default, Engine.Camera.Stage);
    }
}

namespace Glintmoor.Engine.Ui;

/// <summary>
/// The root of a screen: as large as the stage, in stage units. A canvas inside another is drawn in its place there,
/// unless it sets its own `Layer` or `Order`, which is then compared with those of all visuals.
/// </summary>
public class Canvas : Element
{
    public Canvas() => Pivot = default;

    public override bool IsOnStage => true;

    /// <summary>False hides the canvas, and no click reaches it, but its objects stay active.</summary>
    public bool Enabled { get => IsShown; set => IsShown = value; }

    protected override void Settle()
    {
        if (Parent is Element) base.Settle();
        else Put(default, Engine.Camera.Stage);
    }
}

using System.Numerics;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>Tells an exhibit what the mouse does on its stage. Positions count from the stage's middle.</summary>
public sealed class Touch : Element, IPointerDown, IPointerUp, IDrag
{
    public Touch()
    {
        TakesTouch = true;
        Size = Exhibit.Stage;
    }

    /// <summary>Called at the press. `Dragged` is called then, too, and while the button is held.</summary>
    public Action<Vector2>? Pressed { get; init; }
    public Action<Vector2>? Dragged { get; init; }
    public Action? Released { get; init; }

    public void OnPointerDown(PointerEvent e)
    {
        Pressed?.Invoke(ToLocal(e.Position));
        Dragged?.Invoke(ToLocal(e.Position));
    }

    public void OnDrag(PointerEvent e) => Dragged?.Invoke(Vector2.Clamp(ToLocal(e.Position), -Size / 2, Size / 2));
    public void OnPointerUp(PointerEvent e) => Released?.Invoke();
}
